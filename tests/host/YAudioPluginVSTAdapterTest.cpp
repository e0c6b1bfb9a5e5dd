/*
 * Runs the VST2 adapter against YVst2Host, which notes edits, display updates and MIDI and answers
 * the adapter's questions about version, name, process level and time. The fixture gives a plugin
 * to an adapter and then works through the AEffect record as a host does, while plugin_ shows what
 * has arrived behind it. The callback is a plain function that finds its host in a static pointer,
 * so a YVst2Host must exist before an adapter is made. Tests of the editor open it on a
 * TestDesktop, and some turn a main loop to see what happens without further calls from the host.
 */
#include "host/YAudioPluginVSTAdapter.h"

#include <gmock/gmock.h>

#include <cstring>

#include "effect/QuellformParameters.h"
#include "gui/TestDesktop.h"
#include "host/TestCreation.h"
#include "plugin/editor/YEditorInHost.h"
#include "plugin/editor/YPluginParameters.h"
#include "window/MainLoop.h"

using namespace Vst2;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A host that notes what it is told.
class YVst2Host {
public:
    YVst2Host() { current_ = this; }

    static std::intptr_t Call(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t, void* pointer,
                              float value) {
        return current_->Answer(effect, static_cast<HostOpcode>(opcode), index, pointer, value);
    }

    std::vector<std::string> heard;
    VstTimeInfo time{};
    int version = kVersion;
    ProcessLevel level = ProcessLevel::Realtime;
    std::string name = "Host";
    int release = 0;

private:
    std::intptr_t Answer(AEffect* effect, HostOpcode opcode, int index, void* pointer, float value) {
        const std::string parameter = std::to_string(index);
        switch (opcode) {
            case HostOpcode::Version:
                return version;
            case HostOpcode::GetCurrentProcessLevel:
                return static_cast<std::intptr_t>(level);
            case HostOpcode::GetProductString:
                std::strcpy(static_cast<char*>(pointer), name.c_str());
                return 1;
            case HostOpcode::GetVendorVersion:
                return release;
            case HostOpcode::UpdateDisplay:
                heard.push_back("display");
                break;
            case HostOpcode::GetTime:
                return reinterpret_cast<std::intptr_t>(&time);
            case HostOpcode::BeginEdit:
                heard.push_back("begin " + parameter);
                break;
            case HostOpcode::EndEdit:
                heard.push_back("end " + parameter);
                break;
            // The answers come from within the callback, while the adapter's own call is still
            // open. A move to 0.25 returns as 0.75 and then as 0.25.
            case HostOpcode::Automate:
                heard.push_back("move " + parameter);
                for (const float answer : {1 - value, value})  // as some do; the first one isn't meant
                    effect->setParameter(effect, index, answer);
                break;
            // One call makes one entry, however many events it brings, so that a test can tell a
            // bundle from single messages.
            case HostOpcode::ProcessEvents: {
                const VstEvents& events = *static_cast<VstEvents*>(pointer);
                std::string notes = "midi";
                for (int i = 0; i < events.numEvents; i++)
                    notes += " " + std::to_string(AsMidiEvent(events.events[i])->midiData[1]);
                heard.push_back(notes);
                break;
            }
            default:
                break;
        }
        return 0;
    }

    static inline YVst2Host* current_ = nullptr;
};

// Searches depth first. A YPluginParameters panel answers for its whole branch, even with null,
// and the search goes on with its neighbours. Null at the end means that no panel has the record,
// which FindThreshold doesn't expect: it needs an open editor.
const YControl* FindParameter(const YControl& control, int record) {
    if (const auto* panel = dynamic_cast<const YPluginParameters*>(&control))
        return panel->GetControl(record);
    for (const auto& child : control.GetChildren())
        if (const YControl* found = FindParameter(*child, record))
            return found;
    return nullptr;
}

class VSTAdapter : public testing::Test {
protected:
    VSTAdapter() {
        YOwnedAudioPlugin plugin = CreatePlugin();
        plugin_ = plugin.get();
        adapter_ = std::make_unique<YAudioPluginVSTAdapter>(YVst2Host::Call, kFullEdition, std::move(plugin));
        // The plugin has moved into the adapter, and the record comes from it. Neither pointer may
        // be used after adapter_.reset().
        record_ = adapter_->Record();
    }

    // Takes up to 512 frames, the length of the buffers. The inputs keep what a test has put there
    // and are zero otherwise.
    void Play(int frames) {
        std::vector<float*> inputs, outputs;
        for (std::vector<float>& channel : inputs_)
            inputs.push_back(channel.data());
        for (std::vector<float>& channel : outputs_)
            outputs.push_back(channel.data());
        record_->processReplacing(record_, inputs.data(), outputs.data(), frames);
    }

    std::intptr_t Call(EffectOpcode opcode, void* pointer = nullptr) {
        return record_->dispatcher(record_, static_cast<std::int32_t>(opcode), 0, 0, pointer, 0);
    }
    // Follows the order of a host: it asks for the size, makes a window that fits and hands it
    // over as the parent. True only if the effect answers with 1.
    bool OpenEditor(TestDesktop& desktop) {
        ERect* size = nullptr;
        Call(EffectOpcode::EditGetRect, &size);
        const std::uintptr_t window = desktop.user.MakeHostWindow({0, 0, size->right, size->bottom});
        return Call(EffectOpcode::EditOpen, reinterpret_cast<void*>(window)) == 1;
    }
    YPoint FindThreshold() const {  // on the screen
        const auto& editor = static_cast<YEditorInHost&>(*plugin_->GetEditor());
        return FindParameter(editor.GetWindow(), static_cast<int>(QuellformParameter::Threshold1))->GetScreenOrigin();
    }

    TestHome home_;
    YVst2Host host_;
    YAudioPlugin* plugin_;
    std::unique_ptr<YAudioPluginVSTAdapter> adapter_;
    AEffect* record_;
    std::vector<std::vector<float>> inputs_{4, std::vector<float>(512)};
    std::vector<std::vector<float>> outputs_{2, std::vector<float>(512)};
};

}  // namespace

TEST_F(VSTAdapter, KnowsItsDelayAlsoWhenItBeginsWithSettingsOfTheUser) {
    // Another plugin, made afterwards, begins with these settings. Its delay must be in the record
    // as soon as the adapter exists, as some hosts read it just once.
    plugin_->SetDefaultSettingsToCurrent();
    YAudioPluginVSTAdapter next(YVst2Host::Call, kFullEdition, CreatePlugin());
    EXPECT_EQ(next.Record()->initialDelay, 8192);
}

TEST_F(VSTAdapter, TellsItsHostOfEditsAfterTheBlock) {
    plugin_->SetParameter(2, 0.25);
    // Two edits of one parameter before a block make a single report, and -1 names no parameter
    // and is left out.
    plugin_->SendAutomation(2, 0.5);
    plugin_->SendAutomation(2, 0.25);
    plugin_->SendAutomation(-1, 0.5);
    EXPECT_THAT(host_.heard, IsEmpty());
    Play(64);
    EXPECT_THAT(host_.heard, ElementsAre("begin 2", "move 2", "end 2"));
    // The host has answered the move with 0.75 and then 0.25. Neither may leave the parameter
    // anywhere but at the value that was sent last.
    EXPECT_NEAR(plugin_->GetParameter(2), 0.25, 1e-6);
    record_->setParameter(record_, 2, 0.75f);  // the next one counts again
    EXPECT_NEAR(plugin_->GetParameter(2), 0.75, 1e-6);
    host_.heard.clear();
    // A value that the host itself has set is not sent back to it.
    Play(64);
    EXPECT_THAT(host_.heard, IsEmpty());
}

TEST_F(VSTAdapter, TellsEachHostWhatItUnderstands) {
    struct {
        std::string host;
        std::vector<std::string> ofAnEdit, ofAChange;
    } const cases[] = {{"Host", {"begin 2", "move 2", "end 2"}, {"display"}},
                       {"Ardour 8", {"move 2"}, {"display"}},
                       {"Qtractor", {"begin 2", "move 2", "end 2"}, {"display", "begin 0", "move 0", "end 0"}}};
    for (const auto& [host, ofAnEdit, ofAChange] : cases) {
        // The name has to be set before the adapter is made, so that it can ask for it at any
        // time.
        host_.name = host;
        YOwnedAudioPlugin plugin = CreatePlugin();
        YAudioPlugin& sender = *plugin;
        YAudioPluginVSTAdapter adapter(YVst2Host::Call, kFullEdition, std::move(plugin));
        const auto hear = [&] {
            adapter.Record()->dispatcher(adapter.Record(), static_cast<int>(EffectOpcode::EditIdle), 0, 0, nullptr, 0);
            return std::exchange(host_.heard, {});
        };
        // Throws away what the start may have caused, so that the lists below hold nothing but the
        // two steps under test.
        hear();
        sender.SendAutomation(2, 0.5);
        EXPECT_EQ(hear(), ofAnEdit) << host;
        // For Qtractor the change is also told as an edit of parameter 0. The host answers that
        // with 1 - value first, so the quality must be compared afterwards.
        const double quality = sender.GetParameter(0);
        sender.host->ReportChange();
        EXPECT_EQ(hear(), ofAChange) << host;
        EXPECT_EQ(sender.GetParameter(0), quality) << host;
    }
}

// As hosts that restore a state and then every value besides.
TEST_F(VSTAdapter, TakesItsOwnValuesForNoChange) {
    constexpr int kInputGain = 6;
    auto& plugin = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(*plugin_);
    // Lets multi parameter 0 control the input gain. If setParameter took the multi parameter's
    // own value for a movement, it would push the gain away from 0.1.
    plugin.multiParameters[0].Edit([&](YMultiParameterSettings& settings) {
        settings.targets[0].enabled = true;
        settings.targets[0].Init(plugin, kInputGain);
    });
    plugin.SetParameter(kInputGain, 0.1);
    for (int i = 0; i < record_->numParams; i++)
        record_->setParameter(record_, i, record_->getParameter(record_, i));
    EXPECT_NEAR(plugin.GetParameter(kInputGain), 0.1, 1e-6);
}

TEST_F(VSTAdapter, ChangesPresetsWithinTheBlocksOfABounce) {
    host_.level = ProcessLevel::Offline;
    EXPECT_TRUE(ChangesPresetInABlock(*plugin_, [this](int trigger) {
        record_->setParameter(record_, trigger, 1);
        Play(64);
    }));
}

// As hosts that don't know the question whether they work offline.
TEST_F(VSTAdapter, KnowsABounceByItsPace) {
    host_.level = ProcessLevel::Unknown;
    EXPECT_TRUE(ChangesPresetInABlock(*plugin_, [this](int trigger) {
        plugin_->bypass = true;  // or a busy machine takes as long as the sound lasts
        // 87 blocks of 512 are 44544 frames, about a second of sound at 44100 Hz, and they pass in
        // far less time than that. With no answer about the level, this pace is the sign of a
        // bounce.
        for (int frames = 0; frames < 44100; frames += 512)
            Play(512);
        plugin_->bypass = false;
        record_->setParameter(record_, trigger, 1);
        Play(64);
    }));
}

TEST_F(VSTAdapter, SendsTheMidiOfABlockAtOnce) {
    // Both notes are made before the block and must reach the host in one call, in their order.
    for (const std::uint8_t note : {60, 61}) {
        const std::uint8_t message[] = {0x90, note, 127};
        plugin_->GenerateMIDIEvent(0, message);
    }
    Play(64);
    EXPECT_THAT(host_.heard, ElementsAre("midi 60 61"));
}

TEST_F(VSTAdapter, BypassedItDelaysTheSoundByItsLatency) {
    plugin_->bypass = true;
    const int latency = record_->initialDelay;
    ASSERT_GT(latency, 0);
    std::vector<float> sent, heard;
    // 40 blocks of 512 are 20480 samples, which leaves 12288 to compare when the latency is 8192.
    // Samples count from 1 to 1000 and start again, so none is zero and a delay that is off by one
    // shows.
    for (int block = 0; block < 40; block++) {
        for (float& sample : inputs_[0]) {
            sample = static_cast<float>(sent.size() % 1000 + 1);
            sent.push_back(sample);
        }
        Play(512);
        heard.insert(heard.end(), outputs_[0].begin(), outputs_[0].end());
    }
    EXPECT_TRUE(std::equal(heard.begin() + latency, heard.end(), sent.begin()));
}

TEST_F(VSTAdapter, FollowsTheSongOnlyWhenThePluginWantsTo) {
    host_.time = {.ppqPos = 7, .tempo = 90, .flags = kPpqPosValid | kTempoValid};
    Play(64);
    // The host says 90, but the plugin keeps its own 120 until it asks for the transport.
    EXPECT_EQ(plugin_->transport.tempo, 120);
    plugin_->wantsTransport = true;
    Play(64);
    EXPECT_EQ(plugin_->transport.tempo, 90);
    EXPECT_GE(plugin_->transport.position, 7);
}

// Nothing plays, and the host answers each edit at once with another value.
TEST_F(VSTAdapter, RecordsWhatAHandDragsInTheEditor) {
    TestDesktop desktop;
    const auto idle = [&] {
        desktop.user.Advance(50);
        Call(EffectOpcode::EditIdle);
    };
    ASSERT_TRUE(OpenEditor(desktop));
    idle();

    const YPoint place = FindThreshold();
    const std::string index = std::to_string(plugin_->FindParameterIndex(u"Processor 1 - Threshold"));
    host_.heard.clear();
    // The first drag ends with a release, the second with the editor closing under the pressed
    // button. The host must hear the end of the edit in both cases, or it would go on recording.
    for (const bool isReleased : {true, false}) {
        desktop.user.MoveTo({place.x + 20, place.y + 5});
        desktop.user.Press();
        for (int i = 1; i <= 20; i++) {
            desktop.user.MoveTo({place.x + 20 + i, place.y + 5});
            idle();
        }
        if (isReleased) {
            desktop.user.Release();
            idle();
        } else {
            Call(EffectOpcode::EditClose);
        }
        const std::vector<std::string> heard = std::exchange(host_.heard, {});
        ASSERT_GE(heard.size(), 3u);
        // At most one begin, 21 moves and one end: 20 steps and the press. Several steps may share
        // a move, but nothing else may stand between begin and end.
        EXPECT_LE(heard.size(), 23u);  // the press moves it, too
        EXPECT_EQ(heard.front(), "begin " + index);
        EXPECT_EQ(heard.back(), "end " + index);
        EXPECT_EQ(std::ranges::count(heard, "move " + index), std::ssize(heard) - 2);
    }
    // The desktop is a local and would be gone before the fixture's adapter, whose editor lives on
    // it. So the adapter has to go first.
    adapter_.reset();
}

// As OBS Studio, also where its own GUI is never idle.
TEST_F(VSTAdapter, HasALivingEditorInAHostThatNeverCallsItAgain) {
    TestDesktop desktop;
    MainLoop loop;
    loop.KeepBusy(0);
    const auto drag = [&] {
        const YPoint place = FindThreshold();
        desktop.user.Advance(1000);  // no second click of the last one
        desktop.user.MoveTo({place.x + 20, place.y + 5});
        desktop.user.Press();
        desktop.user.MoveTo({place.x + 30, place.y + 5});
        desktop.user.Release();
        // Forgets what came during the drag. From here on the test makes no call to the effect, so
        // whatever is heard must come through the loop.
        host_.heard.clear();
    };
    const auto hasHeard = [&] { return !host_.heard.empty(); };
    // The second time shows that an editor opened again comes to life like the first.
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(OpenEditor(desktop));
        drag();
        EXPECT_TRUE(loop.RunUntil(hasHeard)) << time;
        Call(EffectOpcode::EditClose);
        // This edit would be told if anything of the closed editor still ran in the loop.
        plugin_->SendAutomation(2, 0.5);
        host_.heard.clear();
        loop.RunForAWhile();
        EXPECT_THAT(host_.heard, IsEmpty()) << "it is closed";
    }
    ASSERT_TRUE(OpenEditor(desktop));
    // Ends with the editor still open. The loop runs on to show that nothing left in it calls the
    // adapter that is gone.
    adapter_.reset();
    loop.RunForAWhile();
}

TEST_F(VSTAdapter, LeavesItsEditorToAHostThatCallsIt) {
    TestDesktop desktop;
    MainLoop loop;
    // One EditIdle in the first round is enough to show that the host does the work itself. The
    // second round makes none, so the adapter must remember it after the editor was closed; the
    // edit waits in both rounds, however long the loop runs.
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(OpenEditor(desktop));
        if (time == 0)
            Call(EffectOpcode::EditIdle);
        host_.heard.clear();
        plugin_->SendAutomation(2, 0.5);
        loop.RunForAWhile();
        EXPECT_THAT(host_.heard, IsEmpty()) << time;
        Call(EffectOpcode::EditClose);
    }
    adapter_.reset();
}

TEST_F(VSTAdapter, LeavesRoomForTheButtonsOfItsHost) {
    // A screen 768 high of which 736 are free. Room for 80 leaves an editor of 656, and room for
    // 128 one of 608.
    TestDesktop laptop(
        std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{{{0, 0, 1366, 768}, {0, 0, 1366, 736}}}));
    struct {
        std::string host;
        int release, room;
    } const cases[] = {{"Host", 0x03070300, 80}, {"Audacity", 0x03020400, 80}, {"Audacity", 0x03070300, 128}};
    for (const auto& [host, release, room] : cases) {
        host_.name = host;
        host_.release = release;
        YAudioPluginVSTAdapter adapter(YVst2Host::Call, kFullEdition, CreatePlugin());
        ERect* size = nullptr;
        adapter.Record()->dispatcher(adapter.Record(), static_cast<int>(EffectOpcode::EditGetRect), 0, 0, &size, 0);
        ASSERT_TRUE(size);
        EXPECT_EQ(736 - size->bottom, room) << host << " " << release;
    }
}

// One current host says that it is one of the first, and Kdenlive has no side chain.
TEST_F(VSTAdapter, TakesAsManyChannelsAsTheHostHas) {
    // The plugin offers 16 inputs and 8 outputs each time. A host that calls itself version 2 gets
    // two stereo inputs and one output pair, and the one without a side chain a single pair each
    // way.
    struct {
        std::string host;
        int version, inputs, outputs;
    } const cases[] = {{"Host", 2400, 16, 8}, {"Host", 2, 4, 2}, {"No Organization", 2400, 2, 2}};
    for (const auto& [host, version, inputs, outputs] : cases) {
        host_.name = host;
        host_.version = version;
        YOwnedAudioPlugin plugin = CreatePlugin();
        // Set before the adapter is made, since the channel counts in its record are read right
        // afterwards.
        plugin->channelsPerBus = 8;
        plugin->inputNames.assign(16, u"In");
        plugin->outputNames.assign(8, u"Out");
        YAudioPluginVSTAdapter adapter(YVst2Host::Call, kFullEdition, std::move(plugin));
        EXPECT_EQ(adapter.Record()->numInputs, inputs) << host << version;
        EXPECT_EQ(adapter.Record()->numOutputs, outputs) << host << version;
    }
}

TEST(VSTCreation, GivesTheHostNothingWhenItFails) {
    const TestHome home;
    YVst2Host host;
    testing::internal::CaptureStderr();
    // A failure must end in null and a message, as an exception can't pass through the C interface
    // of a host.
    EXPECT_EQ(YCreateVSTAdapter(YVst2Host::Call, kFullEdition, &FailingEffect), nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Quellform can't start: Error creating plugin.\n");
    // A host that answers 0 for its version isn't accepted, even though the effect itself could be
    // created.
    host.version = 0;
    EXPECT_EQ(YCreateVSTAdapter(YVst2Host::Call, kFullEdition, &CallEffect<kFullEdition>), nullptr);
    // Both failed attempts must have given back their use of the library, or the instance would
    // still be there.
    EXPECT_THROW(YGetModuleInstance(), YException) << "Nobody uses the library";
}
