#include "host/YHostMessenger.h"

#include <gmock/gmock.h>

#include <deque>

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

    using YHostMessenger::ChangeByHost;
    using YHostMessenger::TakeHeard;

    void HandBack(size_t delay) {
        for (; edits_.size() > delay; edits_.pop_front())
            ChangeByHost(kGain, edits_.front());
    }

    std::vector<std::string> heard;

private:
    void TellBegin(int index) override { heard.push_back("begin " + std::to_string(index)); }
    void TellMove(int index, double position) override {
        heard.push_back("move " + std::to_string(index));
        edits_.push_back(static_cast<float>(position));
    }
    void TellEnd(int index) override { heard.push_back("end " + std::to_string(index)); }
    void TellLatency() override { heard.push_back("latency"); }
    void TellChange() override { heard.push_back("change"); }
    void TellSize(YAudioPluginEditor::Size size) override { heard.push_back("size " + std::to_string(size.width)); }

    std::deque<double> edits_;
};

class HostMessenger : public testing::Test {
protected:
    HostMessenger() { plugin_->SetEditorOpen(true); }
    ~HostMessenger() override { plugin_->host = nullptr; }

    // What a control does in one call of the host.
    void Move(double position) {
        const Host::YEditorCall call(host_);
        plugin_->SetParameter(kGain, position);
        plugin_->SendAutomation(kGain, position);
    }
    void Hold(bool isHeld) {
        const Host::YEditorCall call(host_);
        isHeld ? host_.BeginEdit(kGain) : host_.EndEdit(kGain);
    }

    TestHome home_;
    YOwnedAudioPlugin plugin_ = CreatePlugin();
    Host host_{*plugin_};
};

}  // namespace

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
    host_.ChangeByHost(kGain, 0.25);
    host_.TakeHeard(false);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.5, 1e-6);
    host_.TakeHeard(true);  // the state is saved
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);

    Move(0.5);
    host_.ChangeByHost(kGain, 0.25);
    std::this_thread::sleep_for(std::chrono::milliseconds(550));
    host_.TakeHeard(false);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);
}
