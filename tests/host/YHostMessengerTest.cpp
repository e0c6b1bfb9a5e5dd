/*
 * Puts a YHostMessenger between a plugin and a small host that logs what it is told, to settle
 * which side wins when both change a value. The fixture's helpers act as a hand on a control or as
 * a MIDI controller, and the host's own changes enter by ChangeByHost, ChangeByBlock or
 * ChangeByWindow. Reports leave when a YEditorCall ends, so helpers open one and tests read the
 * log after it. Echoes and repeated old values must not undo a newer one, but a host that says
 * something new must be followed.
 */
#include "host/YHostMessenger.h"

#include <gmock/gmock.h>

#include <deque>

#include "adapter/Player.h"
#include "core/YArrayQueue.h"
#include "host/TestCreation.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int kGain = 7;

// A host that notes what it is told, and hands every edit back some calls later.
class Host : public YHostMessenger {
public:
    explicit Host(YAudioPlugin& plugin) : YHostMessenger(plugin, plugin.GetParameterCount()) { plugin.host = this; }
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}

    using YHostMessenger::BeginBlock;
    using YHostMessenger::ChangeByBlock;
    using YHostMessenger::ChangeByHost;
    using YHostMessenger::ChangeByWindow;
    using YHostMessenger::LoadState;
    using YHostMessenger::SaveState;
    using YHostMessenger::TakeHeard;

    // Returns the oldest edits first and keeps the newest ones, as many as delay says: with five
    // queued and a delay of 3, two go back. A delay of 0 empties the queue.
    void HandBack(size_t delay) {
        for (; edits_.size() > delay; edits_.pop_front())
            ChangeByHost(kGain, edits_.front());
    }

    std::vector<double> answers;  // while it is told of an edit
    std::vector<std::string> heard;
    double gain = -1;  // as it knows it

private:
    void TellBegin(int index) override { heard.push_back("begin " + std::to_string(index)); }
    void TellMove(int index, double position) override {
        heard.push_back("move " + std::to_string(index));
        // The echo goes through float, as the cast narrows it, so what comes back may differ
        // slightly from the double that was sent.
        if (index == kGain)
            edits_.push_back(static_cast<float>(gain = position));
        for (const double answer : answers)
            ChangeByHost(index, answer);
    }
    void TellEnd(int index) override { heard.push_back("end " + std::to_string(index)); }
    void TellValues() override {
        heard.push_back("values");
        gain = ReadParameter(kGain);
    }
    void TellLatency() override { heard.push_back("latency"); }
    void TellChange() override { heard.push_back("change"); }
    void TellSize(YAudioPluginEditor::Size size) override { heard.push_back("size " + std::to_string(size.width)); }

    std::deque<double> edits_;
};

class HostMessenger : public testing::Test {
protected:
    HostMessenger() { plugin_->SetEditorOpen(true); }
    // host_ is declared after plugin_ and so is destroyed before it. The plugin must let go of the
    // pointer first, or it would outlive the host it points to.
    ~HostMessenger() override { plugin_->host = nullptr; }

    // What a control does in one call of the host.
    void Move(double position) {
        const Host::YEditorCall call(host_);
        plugin_->SetParameter(kGain, position);
        plugin_->SendAutomation(kGain, position);
    }
    // Controller 1 moves the multiparameter, and that the gain.
    void ConnectGain() {
        auto& plugin = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(*plugin_);
        plugin.multiParameters[0].Edit([&](YMultiParameterSettings& settings) {
            settings.targets[0].enabled = true;
            settings.targets[0].Init(plugin, kGain);
        });
        knob_ = plugin.multiParameters[0].GetValueParameter().GetFirstIndex();
        plugin.controllers.Attach(plugin.GetParameterID(knob_));
        plugin.Start();
        { const Host::YEditorCall call(host_); }
        // Connecting may itself cause reports. The empty call above lets them out, so that each
        // test starts with an empty log.
        host_.heard.clear();
    }
    void TurnController(double value) { plugin_->ProcessMIDIController(0, 0, 0, 1, value); }
    std::vector<std::string> TakeHeardAtRest() {
        // Changes by MIDI are reported once they have stopped moving, so this waits and then makes
        // an empty call in which the report can leave.
        std::this_thread::sleep_for(std::chrono::milliseconds(250));
        { const Host::YEditorCall call(host_); }
        return std::exchange(host_.heard, {});
    }
    void Hold(bool isHeld) {
        const Host::YEditorCall call(host_);
        isHeld ? host_.BeginEdit(kGain) : host_.EndEdit(kGain);
    }

    TestHome home_;
    YOwnedAudioPlugin plugin_ = CreatePlugin();
    Host host_{*plugin_};
    int knob_ = -1;
};

}  // namespace

// A move without a hold brings its own begin and end. Within a hold, the doubled begin and the
// doubled end still give one pair around both moves.
TEST_F(HostMessenger, AHeldControlIsOneEdit) {
    Move(0.1);
    EXPECT_THAT(host_.heard, ElementsAre("begin 7", "move 7", "end 7")) << "a turn of the wheel";
    host_.heard.clear();
    Hold(true);
    Hold(true);
    Move(0.2);
    Move(0.3);
    Hold(false);
    Hold(false);
    EXPECT_THAT(host_.heard, ElementsAre("begin 7", "move 7", "move 7", "end 7"));
}

// Of the two automations in one call just one move is told. The edit also comes before latency and
// size, though those were reported earlier.
TEST_F(HostMessenger, EverythingLeavesAtTheEndOfTheCall) {
    {
        const Host::YEditorCall call(host_);
        host_.ReportLatency();
        host_.ChangeEditorSize(800, 600);
        plugin_->SendAutomation(kGain, 0.2);
        plugin_->SendAutomation(kGain, 0.3);
        EXPECT_THAT(host_.heard, IsEmpty());
    }
    EXPECT_THAT(host_.heard, ElementsAre("begin 7", "move 7", "end 7", "latency", "size 800"));
}

// Each step adds 0.01 to what the plugin holds, so an echo that took effect would drag the next
// step back too. With a delay of 10, step 11 gets back about 0.21 while the gain is near 0.31.
// Fifty steps from 0.2 must end at 0.7.
TEST_F(HostMessenger, OldValuesThatComeBackMoveNothing) {
    for (const size_t delay : {0, 1, 3, 10, 30}) {
        plugin_->SetParameter(kGain, 0.2);
        Hold(true);
        double last = 0.2;
        for (int step = 1; step <= 50; step++) {
            Move(plugin_->GetParameter(kGain) + 0.01);  // as relative drags do
            host_.HandBack(delay);
            EXPECT_GT(plugin_->GetParameter(kGain), last) << delay;
            last = plugin_->GetParameter(kGain);
        }
        Hold(false);
        // Hands back the remaining echoes one at a time after the release: for a delay of 3 the
        // queue shrinks to 2, 1 and 0. For 0 the loop doesn't run, as nothing is left.
        for (size_t left = delay; left-- > 0;) {
            host_.HandBack(left);
            EXPECT_NEAR(plugin_->GetParameter(kGain), 0.7, 1e-6) << delay;
        }
        host_.ChangeByHost(kGain, 0.1);  // it has heard everything and means something else
        EXPECT_NEAR(plugin_->GetParameter(kGain), 0.1, 1e-6) << delay;
    }
}

TEST_F(HostMessenger, WhatTheHostSaysOnceIsHeardLater) {
    Move(0.5);
    // 0.25 matches no edit that was sent, so it can't be an echo. It is kept aside until
    // TakeHeard(true) asks for it, half a second has passed, or a block begins offline; the three
    // parts of this test take one way each.
    host_.ChangeByHost(kGain, 0.25);
    host_.TakeHeard(false);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.5, 1e-6);
    host_.TakeHeard(true);  // the state is saved
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);
    host_.ChangeByHost(kGain, 0.5);  // the edit's echo: what the host said before was older
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.5, 1e-6);

    Move(0.5);
    host_.ChangeByHost(kGain, 0.25);
    std::this_thread::sleep_for(std::chrono::milliseconds(550));
    host_.TakeHeard(false);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);

    Move(0.5);
    host_.ChangeByHost(kGain, 0.25);
    plugin_->isOffline = true;  // where half a second may be a minute of sound
    host_.BeginBlock();
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);
}

TEST_F(HostMessenger, AProjectKeepsTheNewestEditThoughAnOldOneComesBack) {
    Hold(true);
    for (const double position : {0.3, 0.4, 0.5})
        Move(position);
    // 0.3 is the first edit coming back. Unlike a value that was never sent, it must not be kept
    // as the host's wish, or saving would bring it up in place of 0.5.
    host_.ChangeByHost(kGain, 0.3);
    Hold(false);
    host_.SaveState();
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.5, 1e-6);
}

TEST_F(HostMessenger, WhatTheHostAnswersToAnEditMovesNothing) {
    // These arrive inside TellMove, while the edit is still being told. So even 0.25, which is no
    // echo, is dropped, and TakeHeard(true) finds nothing to apply.
    host_.answers = {0.5, 0.25};
    Move(0.5);
    host_.TakeHeard(true);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.5, 1e-6);
}

TEST_F(HostMessenger, TheSlowestAutomationMovesAndReachesItsEnds) {
    // A step of 2e-7 is far below the tolerance. Were small differences dropped by comparing with
    // the last value told, the gain would stay at 0.5 and fail after a few steps; it may lag, but
    // must catch up.
    for (double position = 0.5; position < 0.50001; position += 2e-7) {
        host_.ChangeByBlock(kGain, position);
        EXPECT_NEAR(plugin_->GetParameter(kGain), position, 1.1e-6);
    }
    for (const double end : {0, 1}) {
        // Starts 5e-7 from the end, a distance small enough to be ignored elsewhere. The end
        // itself must still be reached exactly, hence EXPECT_EQ.
        host_.ChangeByBlock(kGain, std::abs(end - 5e-7));
        host_.ChangeByBlock(kGain, end);
        EXPECT_EQ(plugin_->GetParameter(kGain), end);
    }
}

TEST_F(HostMessenger, AnAutomationGoesOnAfterAHandThatSetWhatItSays) {
    // Automation, hand and answer all say 0.5. None of these may leave the messenger waiting for
    // an echo that would swallow the 0.6 that follows.
    host_.ChangeByBlock(kGain, 0.5);
    Hold(true);
    Move(0.5);
    host_.ChangeByWindow(kGain, 0.5);  // the host's answer
    Hold(false);
    host_.ChangeByBlock(kGain, 0.6);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.6, 1e-6);
}

TEST_F(HostMessenger, TheHostReadsOnceWhatMidiHasMoved) {
    ConnectGain();
    for (int i = 1; i <= 50; i++) {
        TurnController(i / 50.0);
        // A call after every turn gives the messenger 50 chances to report, and it must use none
        // while the value moves. At rest a single "values" covers them all, with the gain at 50 /
        // 50 = 1.
        const Host::YEditorCall call(host_);
    }
    EXPECT_THAT(host_.heard, IsEmpty()) << "it still moves";
    EXPECT_THAT(TakeHeardAtRest(), ElementsAre("values"));
    EXPECT_EQ(host_.gain, 1);
    EXPECT_THAT(TakeHeardAtRest(), IsEmpty());

    TurnController(0.5);
    // Taking hold doesn't wait for rest: the pending value is told before the edit begins, so the
    // host doesn't start from an outdated one.
    Hold(true);  // which must not find the old value
    EXPECT_THAT(host_.heard, ElementsAre("values", "begin 7"));
    EXPECT_EQ(host_.gain, plugin_->GetParameter(kGain));
}

// Else each time that a song is played would count as a change of the project.
TEST_F(HostMessenger, WhatTheHostHasMovedItselfWaitsForAHand) {
    ConnectGain();
    // The host moves the multiparameter, which takes the gain along to 0.8. That change stays
    // unreported even at rest and is told when a hand begins an edit.
    host_.ChangeByBlock(knob_, 0.8);
    ASSERT_NEAR(plugin_->GetParameter(kGain), 0.8, 1e-6);
    EXPECT_THAT(TakeHeardAtRest(), IsEmpty());
    Hold(true);
    EXPECT_THAT(host_.heard, ElementsAre("values", "begin 7"));
}

TEST_F(HostMessenger, WhatTheHostHasReadMovesNothingBack) {
    ConnectGain();
    host_.ChangeByBlock(kGain, 0.1);
    host_.ChangeByWindow(kGain, 0.1);
    TurnController(0.4);
    ASSERT_THAT(TakeHeardAtRest(), ElementsAre("values"));
    host_.TakeHeard(true);
    EXPECT_EQ(plugin_->GetParameter(kGain), host_.gain);
    TurnController(0.6);
    // The host repeats the 0.4 it has read, while the controller is already at 0.6. A repetition
    // is no wish, so 0.6 stays. After 0.2 from the host, the same 0.4 is a change and counts.
    host_.ChangeByBlock(kGain, host_.gain);
    host_.ChangeByWindow(kGain, host_.gain);
    host_.TakeHeard(true);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.6, 1e-6);
    host_.ChangeByBlock(kGain, 0.2);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.2, 1e-6);
    host_.ChangeByBlock(kGain, host_.gain);  // this time it means it
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.4, 1e-6);
}

TEST_F(HostMessenger, InABounceTheHostMeansWhatItSays) {
    ConnectGain();
    TurnController(0.4);
    Hold(true);  // the host reads that first
    Move(0.5);
    Hold(false);
    plugin_->isOffline = true;
    // 0.4 is what the host read before the edit to 0.5, so it could pass for an old value. Offline
    // it is applied at once instead.
    host_.ChangeByHost(kGain, 0.4);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.4, 1e-6);
}

TEST_F(HostMessenger, TheHostKnowsWhatReplacedTheValueThatItHasJustSet) {
    constexpr double kByHost = 0.9;
    auto& plugin = dynamic_cast<YArvenlabAudioEffectPlugin&>(*plugin_);
    plugin.agc = true;
    Player(plugin).PlayTone(10);
    plugin.presetManager.StoreNewPreset(u"Present");
    YXMLItem copied;
    plugin.StorePresetSettings(copied);
    const std::function<void()> loads[] = {[&] { plugin.presetManager.LoadPresetByIndex(0); },
                                           [&] { plugin.SelectState(1); }, [&] { plugin.RestoreSettings(copied); }};
    for (const auto& load : loads) {
        // The host sets the gain in the middle of the load. The hook must be empty again
        // afterwards, or the round would have tested nothing. Whatever value the load leaves, the
        // host must know it.
        duringRehearsal = [&] { host_.ChangeByHost(kGain, kByHost); };
        {
            const Host::YEditorCall call(host_);
            load();
        }
        ASSERT_FALSE(duringRehearsal);
        EXPECT_NE(plugin.GetParameter(kGain), kByHost) << &load - loads;
        EXPECT_EQ(host_.gain, plugin.GetParameter(kGain)) << &load - loads;
        // Resets what this host knows and empties its echoes, so that the next way of loading has
        // to report afresh.
        host_.gain = -1;
        host_.HandBack(0);
    }

    std::thread sound;
    {
        // With the lock held, the other thread's 0.9 has to wait while 0.2 is set and sent. Either
        // may win in the end, as long as host and plugin agree.
        const YLockGuard guard(plugin.locks.state);  // as a blend of states
        sound = std::thread([&] { host_.ChangeByHost(kGain, kByHost); });
        std::this_thread::sleep_for(std::chrono::milliseconds(50));  // until that waits
        plugin.SendChangesToHost([&] { plugin.SetParameter(kGain, 0.2); });
    }
    // Joined after the guard is gone, since the thread can't finish while it waits for that lock.
    sound.join();
    { const Host::YEditorCall call(host_); }
    host_.TakeHeard(true);
    EXPECT_EQ(host_.gain, plugin.GetParameter(kGain));
}

// Some hosts keep six digits of each value and set them all after the state.
TEST_F(HostMessenger, AProjectSoundsAsItWasSaved) {
    ConnectGain();
    auto& knob = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(*plugin_).multiParameters[0];
    // One third becomes 0.333333 when rounded to six digits. That tiny difference must not count
    // as a turn of the knob, which would pull the gain away from the 0.9 set below.
    knob.Edit([](YMultiParameterSettings& settings) { settings.value = 1 / 3.0; });
    for (const YMultiParameterMode mode : {YMultiParameterMode::Normal, YMultiParameterMode::Switch}) {
        knob.Edit([=](YMultiParameterSettings& settings) { settings.mode = mode; });
        plugin_->SetParameter(kGain, 0.9);
        host_.LoadState(host_.SaveState());
        for (int i = 0; i < plugin_->GetParameterCount(); i++)
            host_.ChangeByHost(i, std::round(plugin_->GetParameter(i) * 1e6) / 1e6);
        EXPECT_NEAR(plugin_->GetParameter(kGain), 0.9, 1e-6) << YEnumName(mode);
        EXPECT_FALSE(knob.IsInMotion()) << YEnumName(mode);
    }
}

TEST_F(HostMessenger, AProjectThatCannotBeReadSaysWhy) {
    YMemoryStream foreign;
    // A readable stream with a foreign root element, so it is the content that gets refused.
    // LoadState must both throw and print the reason.
    YXMLItem(u"other").SaveCompressed(foreign);
    testing::internal::CaptureStderr();
    EXPECT_THROW(host_.LoadState(foreign.Span()), YException);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "Quellform can't load its settings: This is not a state of Quellform.\n");
}

TEST_F(HostMessenger, NothingIsReadInABounceOrAfterAState) {
    ConnectGain();
    const std::vector<std::byte> state = host_.SaveState();
    plugin_->isOffline = true;
    TurnController(0.4);
    EXPECT_THAT(TakeHeardAtRest(), IsEmpty());
    plugin_->isOffline = false;
    // Counted after the controller's turn, so that just the load is judged. The turn was not
    // reported during the bounce, and loading must not bring that report up later.
    uint32_t edits = plugin_->userEdits.Get();
    host_.LoadState(state);
    EXPECT_THAT(TakeHeardAtRest(), IsEmpty());
    EXPECT_FALSE(plugin_->userEdits.HasChanged(edits)) << "the project is as it was saved";
}
