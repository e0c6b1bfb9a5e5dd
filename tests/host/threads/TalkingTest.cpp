/*
 * Runs a plugin behind its VST adapter with three threads at once: one makes sound and sends
 * automation, one acts as the host, and the main thread begins and ends edits. They share the same
 * 30 parameters so that they collide. The test passes if nothing hangs or breaks and every edit
 * that was begun has also ended.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "core/YRandom.h"
#include "host/TestCreation.h"
#include "host/YAudioPluginVSTAdapter.h"

using namespace Vst2;

namespace {

std::atomic<int> begins, moves, ends;

std::intptr_t Listen(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t, void*, float value) {
    switch (static_cast<HostOpcode>(opcode)) {
        case HostOpcode::Version:
            return kVersion;
        case HostOpcode::BeginEdit:
            begins++;
            break;
        case HostOpcode::Automate:
            moves++;
            // Sets the value again from inside the plugin's own notification, so a lock held
            // during the callback that setParameter also needs could block here.
            effect->setParameter(effect, index, value);
            break;
        case HostOpcode::EndEdit:
            ends++;
            break;
        default:
            break;
    }
    return 0;
}

}  // namespace

TEST(Talking, EverybodyTalksAtOnce) {
    const TestHome home;
    YOwnedAudioPlugin owned = CreatePlugin();
    // Taken before the owner is moved into the adapter, which holds the plugin from then on.
    YAudioPlugin& plugin = *owned;
    YAudioPluginVSTAdapter adapter(Listen, kFullEdition, std::move(owned));
    AEffect* const record = adapter.Record();
    plugin.SetEditorOpen(true);

    std::atomic<bool> goesOn = true;
    std::thread sound([&] {
        std::vector<float> silence(256), output(256);
        float* inputs[] = {silence.data(), silence.data(), silence.data(), silence.data()};
        float* outputs[] = {output.data(), output.data()};
        while (goesOn) {
            plugin.SendAutomation(YRandom::Draw() % 30, YRandom::Draw01());
            record->processReplacing(record, inputs, outputs, 256);
        }
    });
    std::thread host([&] {
        while (goesOn) {
            record->setParameter(record, YRandom::Draw() % 30, static_cast<float>(YRandom::Draw01()));
            void* state = nullptr;
            const auto size = record->dispatcher(record, static_cast<int>(EffectOpcode::GetChunk), 0, 0, &state, 0);
            // About one time in ten the state just fetched is loaded again, while the other
            // threads keep changing values.
            if (YRandom::Draw() % 10 == 0)
                record->dispatcher(record, static_cast<int>(EffectOpcode::SetChunk), 0, size, state, 0);
        }
    });
    const auto hold = [&](int index, bool isHeld) {
        const YHostMessenger::YEditorCall call(adapter);
        isHeld ? plugin.host->BeginEdit(index) : plugin.host->EndEdit(index);
        // Sent after EndEdit as well, so some moves fall outside a hold and need a begin and end
        // of their own.
        plugin.SendAutomation(index, YRandom::Draw01());
    };
    for (int i = 0; i < 3000; i++) {
        hold(i % 30, true);
        hold(i % 30, false);
    }
    goesOn = false;
    sound.join();
    host.join();
    { const YHostMessenger::YEditorCall last(adapter); }
    // Without any moves, begins and ends could agree at zero. The counts are compared after both
    // threads have joined and a last call has let out what was waiting.
    EXPECT_GT(moves, 0);
    EXPECT_EQ(begins, ends);
}
