/*
 * Checks the tested plug-ins against what VST 2 hosts do, properly or not. The fixture loads a
 * plug-in and keeps a reference to its record, so tests can call the dispatcher and the functions
 * of the record directly. Other tests fetch the entry function themselves and make bare effects
 * with the small hosts DeafHost and Scanner. The later tests send meaningless arguments and long
 * random sequences, where the plug-in must neither crash nor leave its ranges.
 */
#include <algorithm>
#include <cmath>
#include <cstring>
#include <random>

#include "hosted/TestedPlugins.h"
#include "hosted/YTestSound.h"
#include "tools/host/YHostedVst2Plugin.h"

// What hosts rely on in a VST 2.4 plug-in, and what a broken one may send.

using namespace Vst2;

namespace {

class Vst2Conformance : public testing::TestWithParam<std::string> {
protected:
    // Takes the opcode as a plain number, so that tests can also send some that EffectOpcode
    // doesn't name.
    std::intptr_t Call(int opcode, int index = 0, std::intptr_t value = 0, void* pointer = nullptr, float option = 0) {
        return plugin_.Call(static_cast<EffectOpcode>(opcode), index, value, pointer, option);
    }

    YHostedVst2Plugin plugin_{GetParam()};
    // Refers into plugin_, which must therefore be declared first.
    AEffect& record_ = *plugin_.Record();
};

INSTANTIATE_TEST_SUITE_P(Plugins, Vst2Conformance, testing::ValuesIn(TestedPlugins()), PluginName);

// Says 0 even when asked for its version, by which an entry function knows that there is no real
// host.
std::intptr_t DeafHost(AEffect*, std::int32_t, std::int32_t, std::intptr_t, void*, float) { return 0; }

// Knows its version and nothing else, as a scanner does. No effect is known to it yet.
std::intptr_t Scanner(AEffect* effect, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float) {
    // The plug-in may call before its effect exists, so null is allowed. An effect that is passed
    // must already be filled in.
    if (effect) {
        EXPECT_EQ(effect->hostData[0], 0);
        EXPECT_EQ(effect->magic, kEffectMagic);
    }
    return opcode == static_cast<int>(HostOpcode::Version) ? kVersion : 0;
}

}  // namespace

TEST_P(Vst2Conformance, FillsItsRecord) {
    EXPECT_NE(record_.uniqueID, 0);
    EXPECT_NE(record_.process, record_.processReplacing);
    EXPECT_TRUE(record_.flags & kCanReplacing);
    EXPECT_TRUE(record_.flags & kProgramChunks);
    // The flag and the function must agree: a host that trusts the flag would otherwise call a
    // null pointer.
    EXPECT_EQ(record_.processDoubleReplacing != nullptr, (record_.flags & kCanDoubleReplacing) != 0);
    EXPECT_EQ(Call(58), 2400);
    EXPECT_EQ(Call(26, 0, 5), 1) << "One host sends the parameter as the value";
}

TEST_P(Vst2Conformance, HasTwoEntriesThatAskForAHost) {
    const YPluginLibrary library(GetParam());
    for (const char* name : {"VSTPluginMain", "main"}) {
        const auto entry = library.Find<EntryFunction>(name);
        ASSERT_TRUE(entry) << name;
        EXPECT_EQ(entry(DeafHost), nullptr);
        AEffect* effect = entry(Scanner);
        ASSERT_TRUE(effect);
        EXPECT_EQ(effect->uniqueID, record_.uniqueID);
        effect->dispatcher(effect, static_cast<int>(EffectOpcode::Close), 0, 0, nullptr, 0);
    }
}

// Some hosts ask before they open, open twice, or switch on without a rate.
TEST_P(Vst2Conformance, TakesTheOrderOfEachHost) {
    const std::vector<std::vector<int>> orders = {{35, 0, 45, 12, 71},
                                                  {22, 77, 43, 10, 11, 0, 2, 35, 22, 10, 11, 0, 69},
                                                  {10, 11, 22, 0, 58, 10, 11, 67, 2, 68},
                                                  {0, 2, 5, 10, 11, 12, 35, 71}};
    const YPluginLibrary library(GetParam());
    for (const std::vector<int>& order : orders) {
        // A fresh effect for each order, so that no order profits from what an earlier one has set
        // up.
        AEffect* effect = library.Find<EntryFunction>("VSTPluginMain")(Scanner);
        ASSERT_TRUE(effect);
        char text[256] = {};
        const auto call = [&](int opcode) {
            // These two opcodes write a text and need room for it; the others get null.
            const bool pointer = opcode == 45 || opcode == 5;
            // Opcode 11 gets 256 as its value, the size of the block played below. Some orders
            // leave it out, and the block must work even then.
            return effect->dispatcher(effect, opcode, 0, opcode == 11 ? 256 : 1, pointer ? text : nullptr, 48000);
        };
        for (int opcode : order)
            call(opcode);
        std::vector<float> channel(256, 0.25f);
        // All inputs and outputs point to the same samples, so the effect overwrites its input
        // while it works.
        std::vector<float*> inputs(effect->numInputs, channel.data()), outputs(effect->numOutputs, channel.data());
        effect->processReplacing(effect, inputs.data(), outputs.data(), 256);  // all in one place
        for (float* row : inputs)
            EXPECT_EQ(row, channel.data()) << "The tables are the host's";
        // Closes the effect, so it must be the last call.
        call(1);
    }
}

TEST_P(Vst2Conformance, StaysWithinTheTextsOfItsHost) {
    struct {
        int opcode;
        // The room that the text may take, with its terminating zero.
        std::size_t size;
    } const texts[] = {{5, 25}, {6, 25}, {7, 25}, {8, 64}, {29, 25}, {45, 64}, {47, 64}, {48, 64}};
    for (auto [opcode, size] : texts) {
        // Runs at least once, so a plug-in without parameters is checked too.
        for (int index = 0; index < std::max(record_.numParams, 1); index++) {
            // The filling shows any byte written beyond the limit. With a size of 25, the last 231
            // characters must still be there.
            std::vector<char> text(256, '#');
            Call(opcode, index, 0, text.data());
            EXPECT_LT(std::strlen(text.data()), size) << "opcode " << opcode << ", parameter " << index;
            EXPECT_EQ(std::count(text.begin() + size, text.end(), '#'), 256 - static_cast<int>(size));
        }
    }
}

TEST_P(Vst2Conformance, AlwaysGivesAnEditorRectangle) {
    // Must be set even by a plug-in without an editor, since a host may read it without looking at
    // the result.
    ERect* rect = nullptr;
    const std::intptr_t result = Call(13, 0, 0, &rect);
    ASSERT_TRUE(rect);
    EXPECT_EQ(result, (record_.flags & kHasEditor) ? 1 : 0);
}

TEST_P(Vst2Conformance, SurvivesWhatABrokenHostSends) {
    std::vector<char> room(4096);
    for (int opcode = -1; opcode <= 100; opcode++) {
        if (opcode == 1 || opcode == 14)  // closed at the end, and windows need a display
            continue;
        // Every remaining opcode meets 4 * 4 * 5 = 80 combinations of arguments, first without a
        // pointer and then, except for opcode 24, with room to write.
        for (int index : {0, -1, 1 << 30, -(1 << 30)})
            for (std::intptr_t value : {std::intptr_t{0}, std::intptr_t{-1}, INTPTR_MAX, INTPTR_MIN})
                for (float option : {0.0f, -1.0f, 1e30f, NAN, INFINITY}) {
                    Call(opcode, index, value, nullptr, option);
                    // Cleared before each call, so that what one opcode has written isn't read as
                    // input by the next.
                    std::ranges::fill(room, 0);
                    if (opcode != 24)  // the size of a state can't be checked
                        Call(opcode, index, value, room.data(), option);
                }
    }
    // The first index below and above the valid range, and one far away: setting must do nothing
    // and reading must give 0.
    for (int index : {-1, record_.numParams, 1 << 30})
        for (float value : {0.5f, NAN}) {
            record_.setParameter(&record_, index, value);
            EXPECT_EQ(record_.getParameter(&record_, index), 0);
        }
    for (float value : {-1.0f, 2.0f, NAN, INFINITY}) {
        record_.setParameter(&record_, 0, value);
        const float now = record_.getParameter(&record_, 0);
        // NaN fails both comparisons, so a NaN that was stored would be noticed too.
        EXPECT_TRUE(now >= 0 && now <= 1) << value;
    }
    EXPECT_EQ(record_.dispatcher(nullptr, 0, 0, 0, nullptr, 0), 0);

    std::vector<float> channel(64);
    std::vector<float*> outputs(record_.numOutputs, channel.data());
    // Missing tables, a negative count and a count of zero must each be harmless.
    record_.processReplacing(&record_, nullptr, nullptr, 64);
    record_.processReplacing(&record_, nullptr, outputs.data(), 64);
    record_.processReplacing(&record_, outputs.data(), outputs.data(), -5);
    record_.process(&record_, nullptr, outputs.data(), 0);
}

TEST_P(Vst2Conformance, SurvivesTenThousandCallsInAnyOrder) {
    plugin_.Start(48000, 512);
    // A fixed seed, so a failing sequence comes again in the next run.
    std::mt19937 random(3);
    YTestSound sound(plugin_, 512);
    // Room for four events, of which at most three are used below.
    YEventBlock events(4);
    char text[256];
    // Saved before the loop, as case 8 may come up before case 7 has saved anything.
    std::vector<std::byte> state = plugin_.SaveState();
    for (int i = 0; i < 10000; i++) {
        const int index = static_cast<int>(random() % std::max(record_.numParams, 1));
        switch (random() % 12) {
            case 0:
                Call(10, 0, 0, nullptr, random() % 2 ? 44100 : 96000);
                break;
            case 1:
                Call(11, 0, 512);
                break;
            case 2:
                Call(12, 0, random() % 2);
                break;
            case 3:
                record_.setParameter(&record_, index, static_cast<float>(random() % 1000) / 999);
                break;
            case 4:
                Call(7, index, 0, text);
                break;
            case 5:
                Call(8, index, 0, text);
                break;
            case 6:
                events.Clear();
                for (int event = static_cast<int>(random() % 4); event > 0; event--) {
                    // The first byte lies between 0x80 and 0xEF, so these are messages for a
                    // channel and never system messages, which begin at 0xF0.
                    const std::uint8_t message[] = {static_cast<std::uint8_t>(0x80 + random() % 112),
                                                    static_cast<std::uint8_t>(random() % 128),
                                                    static_cast<std::uint8_t>(random() % 128)};
                    // The place may lie behind the end of the next block, which can be as short as
                    // one frame.
                    events.Add(static_cast<int>(random() % 512), message);
                }
                Call(25, 0, 0, events.Get());
                break;
            case 7:
                // Also requires i to be a multiple of ten, which leaves about 83 saves in 10000
                // steps. The same holds for loading.
                if (i % 10 == 0)
                    state = plugin_.SaveState();
                break;
            case 8:
                if (i % 10 == 0)
                    plugin_.LoadState(state);
                break;
            // Takes 9, 10 and 11, so about a quarter of the steps play sound between the other
            // calls.
            default:
                sound.Play(static_cast<int>(random() % 512) + 1);
                break;
        }
    }
    EXPECT_TRUE(sound.IsClean());
}
