/*
 * Drives the VST3 adapter in the ways of various hosts, and checks what reaches the plugin and
 * what the host hears back. The fixture gives a plugin to an adapter and connects it to YVst3Host,
 * which notes edits and restarts and whose timer fires only when a test calls onTimer. Tests call
 * the adapter's entry points, send blocks through Play and look at the result behind the adapter
 * with plugin_. After StartWithoutLoop there is no timer, so news has to come within a call of the
 * host or from another thread. The host's lock, thread id and counters show which of them it was.
 */
#include "host/YAudioPluginVST3Adapter.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <thread>

#include "host/TestCreation.h"
#include "signal/YVectorFloats.h"
#include "tools/host/YHostEventList.h"
#include "tools/host/YHostParameterChanges.h"
#include "tools/host/YHostStream.h"

using namespace Vst3;
using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::Not;

namespace {

// A host that notes what it is told, with an event loop that the test turns.
class YVst3Host final : public YObjectWith<IRunLoop, IComponentHandler> {
public:
    tresult registerEventHandler(IEventHandler*, int) override { return kResultOk; }
    tresult unregisterEventHandler(IEventHandler*) override { return kResultOk; }
    // The interval is ignored and the handler just kept, so a test decides when time passes. Null
    // in timer means that nothing is registered.
    tresult registerTimer(ITimerHandler* handler, std::uint64_t) override { return timer = handler, kResultOk; }
    tresult unregisterTimer(ITimerHandler*) override { return timer = nullptr, kResultOk; }

    tresult beginEdit(std::uint32_t id) override { return Hear("begin", id); }
    tresult performEdit(std::uint32_t id, double value) override { return values.push_back(value), Hear("move", id); }
    tresult endEdit(std::uint32_t id) override { return Hear("end", id); }
    // Counts in restarts before it tries the lock and in answers after it. A test that holds the
    // lock can thus wait for the beginning of a call, and after letting go for its end.
    tresult restartComponent(std::int32_t what) override {
        Hear("restart", what);
        caller = std::this_thread::get_id();
        restarts++;
        // The limit turns a deadlock into a failed expectation: whoever can't get the lock in ten
        // seconds sets hasWaited, which stays set, and goes on.
        const std::unique_lock guard(lock, std::chrono::seconds(10));
        hasWaited = hasWaited || !guard;
        answers++;
        return kResultOk;
    }

    ITimerHandler* timer = nullptr;
    std::vector<std::string> heard;
    std::vector<double> values;           // of all moves
    std::atomic<std::thread::id> caller;  // of the last restart
    std::atomic<int> restarts = 0;
    std::atomic<int> answers = 0;
    std::atomic<bool> hasWaited = false;  // in vain for its own lock
    std::timed_mutex lock;

private:
    // Ids and flags appear as decimal numbers, so an edit of id 0x7FFF begins with "begin 32767".
    tresult Hear(const std::string& what, std::uint32_t number) {
        heard.push_back(what + " " + std::to_string(number));
        return kResultOk;
    }
};

class VST3Adapter : public testing::Test {
protected:
    VST3Adapter() {
        YOwnedAudioPlugin plugin = CreatePlugin();
        // The adapter takes the plugin over in the next step. This pointer serves to look inside
        // and is good only as long as the adapter lives.
        plugin_ = plugin.get();
        adapter_ = YRef<Vst3::YPluginBase>::Adopt(new YAudioPluginVST3Adapter(std::move(plugin)));
        // The host comes in twice, here as the context that offers the event loop and then as the
        // handler that hears of edits.
        adapter_->initialize(static_cast<IRunLoop*>(host_.Get()));
        adapter_->setComponentHandler(host_.Get());
    }

    // Starts the same adapter again with no context, so it finds no event loop. The plugin inside
    // stays the same one, and plugin_ remains usable.
    void StartWithoutLoop() {
        adapter_->terminate();
        adapter_->initialize(nullptr);
        adapter_->setComponentHandler(host_.Get());
    }

    // Plays one block of at most 64 frames in place: the same bus is input and output, so the
    // sound overwrites what was fed. With 0 frames only the changes of parameters arrive. output_
    // takes the peak of the first channel.
    void Play(int frames, IParameterChanges* input, IParameterChanges* output, IEventList* events = nullptr) {
        float samples[2][64];
        // The two rows lie one after the other, so a single span of 128 samples fills both.
        std::ranges::fill(std::span(samples[0], 128), input_);
        float* channels[] = {samples[0], samples[1]};
        AudioBusBuffers bus{.numChannels = 2, .channelBuffers32 = channels};
        ProcessData data{.processMode = mode_,
                         .numSamples = frames,
                         .numInputs = 1,
                         .numOutputs = 1,
                         .inputs = &bus,
                         .outputs = &bus,
                         .inputParameterChanges = input,
                         .outputParameterChanges = output,
                         .outputEvents = events};
        adapter_->process(data);
        output_ = YGetAbsolutePeak(samples[0]);
    }

    // Sets parameter 0, the quality, to 0 from within a block on a thread of its own, as a host
    // with a separate sound thread does. The join makes sure that the block is over on return, but
    // a report that it has caused may still be on its way.
    void PlayLowQuality() {
        std::jthread([this] {
            YHostParameterChanges input;
            input.Add(0, 0, 0);
            Play(64, &input, nullptr);
        }).join();
    }

    // Polls for up to 5 seconds, 500 times 10 ms, and leaves as soon as the count isn't zero. It
    // then wants exactly one call, so the counter must have been 0 before the step under test.
    static void WaitFor(const std::atomic<int>& calls) {
        for (int i = 0; i < 500 && calls == 0; i++)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_EQ(calls, 1);
    }

    // Members go in reverse order, so adapter_, the last one, is released while the host and the
    // home still exist.
    TestHome home_;
    YRef<YVst3Host> host_ = YRef<YVst3Host>::Adopt(new YVst3Host);
    YAudioPlugin* plugin_;
    ProcessMode mode_ = ProcessMode::Realtime;
    float input_ = 0;   // each sample of the next block
    float output_ = 0;  // the highest one of the last
    YRef<Vst3::YPluginBase> adapter_;
};

}  // namespace

// The user's edits are recorded, those of the sound come with the block.
TEST_F(VST3Adapter, TellsItsHostOfEditsWhereItListens) {
    YHostParameterChanges output;
    // The fixture was set up on this thread, so this edit counts as the user's and has to wait for
    // the timer. The one from the other thread belongs to the sound and leaves with the next
    // block.
    plugin_->SendAutomation(2, 0.5);
    std::thread([this] { plugin_->SendAutomation(3, 0.25); }).join();
    Play(64, nullptr, &output);
    ASSERT_EQ(output.getParameterCount(), 1);
    EXPECT_EQ(output.getParameterData(0)->getParameterId(), 3u);
    EXPECT_THAT(host_->heard, IsEmpty());

    std::thread([this] { plugin_->SetBypass(true); }).join();
    // Edit 2 has waited since before the block and comes first. The bypass counts as the user's
    // edit even though another thread has set it, so it is recorded too and doesn't go into a
    // block.
    host_->timer->onTimer();
    EXPECT_THAT(host_->heard, ElementsAre("begin 2", "move 2", "end 2", "begin 32767", "move 32767", "end 32767"));
}

// Audacity is one. It hands the value back.
TEST_F(VST3Adapter, TellsAHostThatOnlyHearsEditsOfANewState) {
    constexpr int kGain = 7, kController = YAudioPluginVST3Adapter::kFirstController;
    auto& controllers = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(*plugin_).controllers;
    // Puts controller 0, which has the id 10000, in charge of the gain. If the adapter took the
    // value that the host hands back for a movement of that controller, the gain would leave 0.4.
    controllers.controllers[controllers.Attach(plugin_->GetParameterID(kGain))].source = 0;
    plugin_->SetParameter(kGain, 0.4);
    double known = adapter_->getParamNormalized(kController);
    for (int i = 0; i < 3; i++) {
        plugin_->host->ReportChange();
        host_->timer->onTimer();
        ASSERT_THAT(std::exchange(host_->heard, {}), ElementsAre("begin 10000", "move 10000", "end 10000"));
        const double told = host_->values.back();
        // A host may ignore an edit that changes nothing. The value told must therefore differ
        // from the last one by more than the 1e-6 steps to which it is rounded below.
        EXPECT_GT(std::abs(told - std::exchange(known, told)), 1e-5);
        YHostParameterChanges input;
        input.Add(kController, 0, std::round(told * 1e6) / 1e6);
        Play(64, &input, nullptr);
        EXPECT_NEAR(plugin_->GetParameter(kGain), 0.4, 1e-6);
    }
}

TEST_F(VST3Adapter, ReportsANewLatencyOnTheThreadOfTheHost) {
    plugin_->SetParameter(0, 0);  // another quality
    adapter_->setActive(true);    // after this the host asks by itself
    host_->timer->onTimer();
    EXPECT_THAT(host_->heard, IsEmpty());
    plugin_->SetParameter(0, 1);
    // The new latency is found on another thread here. That thread must not call the host itself,
    // so nothing is heard until the timer runs on the thread of the test.
    std::thread([this] { plugin_->InitProcessing(); }).join();
    EXPECT_THAT(host_->heard, IsEmpty());
    host_->timer->onTimer();
    // In VST3 8 is the flag for a changed latency and 4 the one for changed parameter values.
    EXPECT_THAT(host_->heard, ElementsAre("restart 8"));
}

// Many hosts offer their loop only with the frame of an editor.
TEST_F(VST3Adapter, ReportsANewLatencyWithoutALoop) {
    StartWithoutLoop();
    for (const int latency : {2048, 8192}) {
        const double quality = latency == 2048 ? 0 : 1;
        adapter_->setParamNormalized(0, quality);
        // The report has to come within setParamNormalized, as no timer could bring it later. More
        // than one is allowed, but the same quality a second time must be silent.
        EXPECT_THAT(std::exchange(host_->heard, {}), AllOf(Not(IsEmpty()), Each("restart 8")));
        adapter_->setParamNormalized(0, quality);
        EXPECT_THAT(host_->heard, IsEmpty());
        EXPECT_EQ(adapter_->getLatencySamples(), latency);
    }
}

// Some play for minutes and call nothing else.
TEST_F(VST3Adapter, ReportsALatencyThatCameWithTheSound) {
    StartWithoutLoop();
    PlayLowQuality();
    // The block has run on a thread that is gone by now, so the test can't know when the report
    // comes and has to wait for it.
    WaitFor(host_->restarts);
    EXPECT_EQ(adapter_->getLatencySamples(), 2048u);

    YHostParameterChanges input;
    input.Add(0, 0, 1);
    Play(64, &input, nullptr);
    EXPECT_EQ(host_->restarts, 1) << "a bounce on the other thread keeps its length";
}

// It wants the lock for its answer to the new latency, too.
TEST_F(VST3Adapter, EndsWhileItsHostHoldsALock) {
    StartWithoutLoop();
    {
        // With the lock taken, the report from the other thread gets as far as restarts and then
        // stands still in the host. Both terminate and the release of the adapter must return
        // without waiting for it, or neither side could go on until the ten seconds are over.
        const std::lock_guard ending(host_->lock);
        PlayLowQuality();
        WaitFor(host_->restarts);
        adapter_->terminate();
        adapter_ = {};
        EXPECT_FALSE(host_->hasWaited);
    }
    // The stuck call gets the lock now. Waiting for its end also keeps the host alive until the
    // other thread has left it.
    WaitFor(host_->answers);
}

// Ardour 7 loads its presets so, and hands back what they have changed before the lock is free. An effect that it
// analyses also plays on this thread.
TEST_F(VST3Adapter, LoadsPresetsWhileItsHostHoldsALock) {
    StartWithoutLoop();
    YHostStream presets[2];
    // Ends with quality 1, so that the first round below, which loads quality 0, already changes
    // the latency.
    for (const int quality : {0, 1}) {
        adapter_->setParamNormalized(0, quality);
        adapter_->getState(&presets[quality]);
    }
    // Quality alternates and the editor changes after two rounds, so four rounds cover each
    // pairing: 0 and 1 without an editor, then 0 and 1 with one. Twenty rounds do so five times,
    // and each one brings another latency than the last.
    for (int i = 0; i < 20; i++) {
        const int quality = i % 2;
        const bool hasEditor = i % 4 > 1;
        plugin_->SetEditorOpen(hasEditor);
        Play(64, nullptr, nullptr);
        // Reset before the lock is taken, so that WaitFor below counts just the report of this
        // round.
        host_->restarts = host_->answers = 0;
        {
            const std::lock_guard loading(host_->lock);
            presets[quality].seek(0, 0, nullptr);
            ASSERT_EQ(adapter_->setState(&presets[quality]), kResultOk);
            // The values go back unchanged while the lock is held. A report from within one of
            // these calls would wait for a lock that its own thread holds.
            for (int parameter = 0; parameter < 10; parameter++)
                adapter_->setParamNormalized(parameter, adapter_->getParamNormalized(parameter));
        }
        if (hasEditor) {
            // With an open editor the report waits for the editor's next call, which the tick
            // stands for after the lock is free. Without an editor another thread brings it, and
            // may stand in the host until the block above ends.
            EXPECT_EQ(host_->restarts, 0);
            const YHostMessenger::YEditorCall tick(static_cast<YAudioPluginVST3Adapter&>(*adapter_));
        }
        WaitFor(host_->answers);
        ASSERT_FALSE(host_->hasWaited);
        EXPECT_EQ(adapter_->getLatencySamples(), quality ? 8192u : 2048u);
    }
}

// Some start the effect anew for a new latency. Ardour 7 hands back what automation has changed while its lock is still
// held.
TEST_F(VST3Adapter, TellsWhatMidiHasMovedWithoutALoopUnlessAPresetFollows) {
    StartWithoutLoop();
    YHostStream preset;
    adapter_->getState(&preset);
    for (const bool isLoading : {false, true}) {
        // One entry when no preset follows, an empty list when one does.
        const std::vector<std::string> expected(isLoading ? 0 : 1, "restart 4");
        plugin_->host->ReportMove(7, -1);  // by MIDI
        // The pause sets the movement apart from the calls that follow. The next
        // setParamNormalized has to bring the news, unless setState came first: its lock is still
        // held at that call, and a report would run into it.
        std::this_thread::sleep_for(std::chrono::milliseconds(250));
        std::unique_lock loading(host_->lock, std::defer_lock);
        if (isLoading) {
            loading.lock();
            preset.seek(0, 0, nullptr);
            adapter_->setState(&preset);
        }
        adapter_->setParamNormalized(2, 0.5);
        EXPECT_THAT(std::exchange(host_->heard, {}), ElementsAreArray(expected));
    }
    EXPECT_FALSE(host_->hasWaited);
}

// In Python's thread pools the next file soon follows. JUCE asks for the latency when it prepares an effect, but not
// when it resets it.
TEST_F(VST3Adapter, StartsWithTheQualityThatItsHostHasJustSet) {
    StartWithoutLoop();
    for (const auto& [quality, latency] : {std::pair{0, 2048u}, {1, 8192u}}) {
        adapter_->setParamNormalized(0, quality);
        EXPECT_THAT(std::exchange(host_->heard, {}), AllOf(Not(IsEmpty()), Each("restart 8")));
        adapter_->setActive(true);
        EXPECT_EQ(adapter_->getLatencySamples(), latency);
        YHostParameterChanges input;
        // The block repeats the quality that is already set. Neither it nor setActive may report
        // the latency a second time, or a host that restarts the effect for each report would
        // never get on.
        input.Add(0, 0, quality);
        Play(64, &input, nullptr);
    }
    EXPECT_THAT(host_->heard, IsEmpty());
}

// Audacity 4 calls nothing else.
TEST_F(VST3Adapter, PlaysNoOldSoundWhenItIsSwitchedOnAgain) {
    const auto play = [this](float level) {
        input_ = level;
        float highest = 0;
        // 300 blocks of 64 are 19200 samples, more than the highest latency of 8192, so what went
        // in at the beginning has come out by the end.
        for (int i = 0; i < 300; i++) {
            Play(64, nullptr, nullptr);
            highest = std::max(highest, output_);
        }
        return highest;
    };
    EXPECT_GT(play(0.5f), 0.1f);
    adapter_->setProcessing(false);
    adapter_->setProcessing(true);
    // Up to 8192 samples of the loud sound were still inside when processing stopped. Were they
    // kept, they would come out in these silent blocks.
    EXPECT_LT(play(0), 1e-6f);

    adapter_->setProcessing(false);
    // Changed while processing is off, so the new gain must hold from the very first block,
    // without a glide from the old one.
    plugin_->SetParameter(7, 0);  // the output gain
    adapter_->setProcessing(true);
    EXPECT_LT(play(0.5f), 0.1f) << "nor a moment of the untreated one";
}

// Its windows follow the automation later.
TEST_F(VST3Adapter, StartsWithWhatHasPlayedLast) {
    for (const double gain : {0.3, 0.4}) {
        YHostParameterChanges input;
        input.Add(7, 0, gain);
        Play(64, &input, nullptr);
    }
    // 0.3 has already been played, so the window only repeats the automation here and sets nothing
    // new. The start must keep 0.4, the value of the last block.
    adapter_->setParamNormalized(7, 0.3);
    adapter_->setActive(true);
    EXPECT_NEAR(plugin_->GetParameter(7), 0.4, 1e-6);
}

// What they say late has already been played, also when the automation goes to and fro between two values.
TEST_F(VST3Adapter, FollowsNoWindowThatIsLateForAnAutomation) {
    for (int i = 0; i < 15; i++) {
        YHostParameterChanges input;
        input.Add(7, 0, i % 2 ? 0.3 : 0.4);
        Play(64, &input, nullptr);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        // The window is one block behind. In round 1 the block brings 0.3 and the window still
        // says 0.4 from round 0, so 0.3 has to stay; in round 2 it is the other way round. Round 0
        // has no earlier value to repeat.
        if (i > 0)
            adapter_->setParamNormalized(7, i % 2 ? 0.4 : 0.3);
        EXPECT_NEAR(plugin_->GetParameter(7), i % 2 ? 0.3 : 0.4, 1e-6);
    }
}

// Python's libraries are such hosts. What another thread told them would wait for a loop that never runs. Soon after a
// block the next one brings what has been set.
TEST_F(VST3Adapter, ReportsALatencyAtOnceToAHostWithOneThread) {
    StartWithoutLoop();
    YHostStream preset;
    adapter_->getState(&preset);
    // Answers whether a restart came on this very thread during the call. The default id belongs
    // to no running thread, so without a report the answer is false.
    const auto isToldBy = [&](auto call) {
        host_->caller = std::thread::id();
        call();
        return host_->caller == std::this_thread::get_id();
    };
    const auto load = [&] {
        // setState reads from where the stream stands, so it has to be wound back before each
        // load.
        preset.seek(0, 0, nullptr);
        adapter_->setState(&preset);
    };
    for (int i = 0; i < 3; i++) {
        EXPECT_TRUE(isToldBy([&] {
            adapter_->setParamNormalized(0, 0);
            Play(64, nullptr, nullptr);
        }));
        EXPECT_EQ(adapter_->getLatencySamples(), 2048u);
        EXPECT_TRUE(isToldBy(load));
        EXPECT_EQ(adapter_->getLatencySamples(), 8192u);
        // Places the setParamNormalized of the next round right behind a block. That round accepts
        // the report from either of its two calls, as long as it comes on this thread.
        Play(64, nullptr, nullptr);
    }

    adapter_->setParamNormalized(0, 0);
    Play(64, nullptr, nullptr);
    // After a fork the child has only the thread that called it. A report left to one of the
    // parent's other threads would never come there.
    const pid_t worker = fork();
    // _exit leaves out the destructors and exit handlers, which are the parent's business, and its
    // code carries the answer. As status starts at -1, a fork that fails also fails the test.
    if (worker == 0)
        _exit(isToldBy(load) ? 0 : 1);
    int status = -1;
    waitpid(worker, &status, 0);
    EXPECT_EQ(status, 0) << "a worker has none of our threads";
}

TEST_F(VST3Adapter, ChangesPresetsWithinTheBlocksOfABounce) {
    // The gain is read as soon as the block with the trigger has returned. Offline the second
    // preset must be there by then, so the gain is 0.75 and no longer 0.25.
    mode_ = ProcessMode::Offline;
    EXPECT_TRUE(ChangesPresetInABlock(*plugin_, [this](int trigger) {
        YHostParameterChanges input;
        input.Add(trigger, 0, 1);
        Play(64, &input, nullptr);
    }));
}

// Or each one would begin with what the user has just heard, and be another file.
TEST_F(VST3Adapter, BeginsEachBounceFromSilence) {
    input_ = 0.5f;
    for (int i = 0; i < 300; i++)
        Play(64, nullptr, nullptr);
    EXPECT_GT(output_, 0.1f);
    input_ = 0;
    // The change of mode alone has to empty the effect, since nothing else happens between the
    // blocks. Otherwise the delayed sound of 0.5 would open the bounce.
    mode_ = ProcessMode::Offline;
    Play(64, nullptr, nullptr);
    EXPECT_LT(output_, 1e-10f);
}

// A ramp that the host also says for its window, 34 blocks later.
TEST_F(VST3Adapter, PlaysAutomationThatTheWindowOfItsHostShowsLater) {
    constexpr int kGain = 7, kBlocks = 200, kLate = 34;
    // At block 34 the curve plays 34 / 200 = 0.17 while the window says 0. After block 199 no
    // changes come, but the window goes on until block 233, and the gain must rest at 0.995 all
    // the while.
    for (int block = 0; block < kBlocks + kLate; block++) {
        if (block >= kLate)
            adapter_->setParamNormalized(kGain, (block - kLate) / 200.0);
        YHostParameterChanges input;
        if (block < kBlocks)
            input.Add(kGain, 0, block / 200.0);
        Play(64, &input, nullptr);
        ASSERT_NEAR(plugin_->GetParameter(kGain), std::min(block, kBlocks - 1) / 200.0, 1e-6) << block;
    }
    // The ramp also passed 0.25, at block 50, but now that it is over the same value counts as a
    // new one. It must be in place once the state is saved, without another block.
    adapter_->setParamNormalized(kGain, 0.25);  // nothing plays any more
    YHostStream state;
    adapter_->getState(&state);
    EXPECT_NEAR(plugin_->GetParameter(kGain), 0.25, 1e-6);
}

// For its window a host may repeat the last value of the curve, when a block has brought the hand's already.
TEST_F(VST3Adapter, FollowsAHandThatEndsAnAutomation) {
    constexpr int kGain = 7;
    const auto play = [this](double value) {
        YHostParameterChanges input;
        input.Add(kGain, 0, value);
        Play(64, &input, nullptr);
    };
    const auto save = [this] {
        YHostStream state;
        adapter_->getState(&state);
        return plugin_->GetParameter(kGain);
    };
    // A movement of the hand, which arrives twice: first from the window and then with a block.
    const auto turn = [&](double value) {
        adapter_->setParamNormalized(kGain, value);
        play(value);
    };
    turn(0.3);  // where the curve begins and stays
    // The second hand ends at 0.6 after 0.8. The window then repeats 0.3 from the curve, which
    // must not undo the last value that the hand has played.
    for (const std::vector<double>& hand : {std::vector{0.8}, {0.8, 0.6}}) {
        play(0.3);
        play(0.3);
        std::ranges::for_each(hand, turn);
        adapter_->setParamNormalized(kGain, 0.3);
        EXPECT_NEAR(save(), hand.back(), 1e-6);
    }
    // The curve leaves 1 behind and ends at 0, so the 1 set next could pass for a late repetition.
    // The save must take it nevertheless.
    for (const double value : {1, 0})
        play(value);
    adapter_->setParamNormalized(kGain, 1);  // as a switch that the hand turns on again; no block comes any more
    EXPECT_EQ(save(), 1);
}

TEST_F(VST3Adapter, RoutesWhatTheHostChanges) {
    // A value above 0.5 switches the bypass on, and 0.5 itself doesn't. Pitch bend goes from the
    // host's 0 to 1 onto -1 to 1, so that 0.5 is the middle, 0.
    struct {
        std::uint32_t id;
        double value;
        std::function<double()> result;
        double expected;
    } const changes[] = {
        {2, 0.8, [this] { return plugin_->GetParameter(2); }, 0.8},
        {0x7FFF, 0.51, [this] { return plugin_->bypass.Get(); }, 1},
        {0x7FFF, 0.5, [this] { return plugin_->bypass.Get(); }, 0},
        {10129, 1, [this] { return plugin_->GetPitchBend(); }, 1},
        {10129, 0.5, [this] { return plugin_->GetPitchBend(); }, 0},
        {10007, 0.25, [this] { return plugin_->GetVolume(); }, 0.25},
    };
    for (const auto& [id, value, result, expected] : changes) {
        // Hosts may send changes in a block without sound. The second point must win there as
        // well, although it lies at sample 10 of a block that has none.
        for (const int frames : {0, 64}) {
            YHostParameterChanges input;
            input.Add(id, 0, 1 - value);
            input.Add(id, 10, value);
            Play(frames, &input, nullptr);
            EXPECT_NEAR(result(), expected, 1e-6) << id << " = " << value;
        }
    }
}

// Some hosts keep the MIDI controllers among their parameters, and set them to what they have read or known before.
TEST_F(VST3Adapter, KeepsWhatMidiHasMovedWhenItsHostHandsBackTheControllers) {
    constexpr int kGain = 7;
    auto& controllers = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(*plugin_).controllers;
    YMIDIControllerRecord& record = controllers.controllers[controllers.Attach(plugin_->GetParameterID(kGain))];
    for (const int source : {1, 64, kPitchBend}) {
        record.source = source;
        const auto play = [&](double value) {
            YHostParameterChanges input;
            input.Add(10000 + source, 0, value);
            Play(64, &input, nullptr);
        };
        ParameterInfo info{};
        // In the list the controllers come after the plugin's parameters and one further entry,
        // hence the 1.
        adapter_->getParameterInfo(plugin_->GetParameterCount() + 1 + source, info);
        // Includes both ends and the smallest step of a 14-bit controller, 1 / 16383. That step
        // must not be lost among the values that are taken for repetitions.
        for (const double position : {0.7, 0.0, 1 / 16383.0, 1.0, 0.0}) {
            play(position);
            EXPECT_NEAR(plugin_->GetParameter(kGain), position, 1e-6) << source;
            plugin_->SetParameter(kGain, 0.4);  // a hand
            const double read = adapter_->getParamNormalized(info.id);
            EXPECT_EQ(static_cast<float>(read), read) << "hosts that remember a float would always find it changed";
            // What the host has read, the same rounded to six decimals, and the default are no
            // movements of the controller. After the hand has set 0.4, none of them may bring the
            // old position back.
            for (const double known : {read, std::round(read * 1e6) / 1e6, info.defaultNormalizedValue})
                play(known);
            EXPECT_NEAR(plugin_->GetParameter(kGain), 0.4, 1e-6) << source << " at " << position;
        }
    }
}

TEST_F(VST3Adapter, TakesTheArrangementsThatItCan) {
    constexpr SpeakerArrangement kSurround = 0x3F;
    // kResultFalse doesn't mean that nothing has changed: then holds what the adapter has taken
    // instead. Six speakers, the six bits of 0x3F, become stereo where a bus has two channels, but
    // are accepted where it has eight.
    struct {
        SpeakerArrangement input, sideChain, output;
        tresult answer;
        SpeakerArrangement then[3];
        int channelsPerBus = 2;
    } const wishes[] = {
        {kMono, kStereo, kMono, kResultOk, {kMono, kStereo, kMono}},
        {kMono, kEmptyArrangement, kStereo, kResultOk, {kMono, kEmptyArrangement, kStereo}},
        {kSurround, kStereo, kSurround, kResultFalse, {kStereo, kStereo, kStereo}},
        {kEmptyArrangement, kEmptyArrangement, kEmptyArrangement, kResultFalse, {kMono, kEmptyArrangement, kStereo}},
        {kSurround, kStereo, kSurround, kResultOk, {kSurround, kStereo, kSurround}, 8},
        {kRight, kRight, kRight, kResultFalse, {kStereo, kStereo, kStereo}, 8},
    };
    plugin_->inputNames.resize(16);
    for (auto [input, sideChain, output, answer, then, channelsPerBus] : wishes) {
        plugin_->channelsPerBus = channelsPerBus;
        SpeakerArrangement inputs[] = {input, sideChain};
        EXPECT_EQ(adapter_->setBusArrangements(inputs, 2, &output, 1), answer);
        SpeakerArrangement now[3] = {};
        adapter_->getBusArrangement(BusDirection::Input, 0, now[0]);
        adapter_->getBusArrangement(BusDirection::Input, 1, now[1]);
        adapter_->getBusArrangement(BusDirection::Output, 0, now[2]);
        EXPECT_TRUE(std::ranges::equal(now, then)) << input << ", " << sideChain << ", " << output;
        BusInfo info{};
        adapter_->getBusInfo(MediaType::Audio, BusDirection::Input, 1, info);
        EXPECT_GE(info.channelCount, 2) << "Ardour 9 hands over a side chain that was left out";
    }
}

// Ardour hands over both sides of each bus, and those that it hasn't asked for are silent.
TEST_F(VST3Adapter, HearsATrackAndItsSideChainOnBothSides) {
    plugin_->agc = true;  // keeps what is heard
    // Levels stand in the order track left and right, side chain left and right. A mono bus is fed
    // on the left and must be heard on both sides: {1, 0} becomes {1, 1}. kRight is one channel
    // too but stays on its side, so {0, 0.25} remains as it is.
    struct {
        SpeakerArrangement track, sideChain;
        std::vector<float> fed, heard;
    } const cases[] = {
        {kMono, kEmptyArrangement, {1, 0, 0, 0}, {1, 1, 0, 0}},
        {kMono, kStereo, {1, 0, 0.5f, 0.25f}, {1, 1, 0.5f, 0.25f}},
        {kMono, kRight, {1, 0, 0, 0.25f}, {1, 1, 0, 0.25f}},
        {kRight, kEmptyArrangement, {0, 1, 0, 0}, {0, 1, 0, 0}},
        {kStereo, kMono, {1, 0.75f, 0.5f, 0}, {1, 0.75f, 0.5f, 0.5f}},
        {kStereo, kEmptyArrangement, {1, 0.75f, 0.5f, 0.25f}, {1, 0.75f, 0.5f, 0.25f}},  // another host
    };
    for (const auto& [track, sideChain, fed, heard] : cases) {
        SpeakerArrangement inputs[] = {track, sideChain}, output = kStereo;
        adapter_->setBusArrangements(inputs, 2, &output, 1);
        adapter_->setActive(true);
        std::vector<std::vector<float>> sound;
        std::vector<float*> channels;
        // When sound grows, its inner vectors move but their samples stay in place, so the
        // pointers taken here remain good.
        for (const float level : fed)
            channels.push_back(sound.emplace_back(64, level).data());
        AudioBusBuffers buses[] = {{.numChannels = 2, .channelBuffers32 = &channels[0]},
                                   {.numChannels = 2, .channelBuffers32 = &channels[2]}};
        // The output is the first of the input buses, so process overwrites the track. What was
        // heard is therefore read from the plugin and not from these buffers.
        ProcessData data{.numSamples = 64, .numInputs = 2, .numOutputs = 1, .inputs = buses, .outputs = buses};
        adapter_->process(data);
        std::vector<float> last;
        for (const std::vector<float>& channel : plugin_->CopyLastSound(1))
            last.push_back(channel.back());
        EXPECT_EQ(last, heard) << track << ", " << sideChain;
    }
}

TEST_F(VST3Adapter, SendsNotes) {
    // 0x91 is a note-on for channel 1, counted from 0, and velocity 127 becomes 1. The controller
    // message 0xB0 must not turn up among the events, so one event is left of two messages.
    const std::uint8_t on[] = {0x91, 60, 127}, controller[] = {0xB0, 7, 64};
    plugin_->GenerateMIDIEvent(5, on);
    plugin_->GenerateMIDIEvent(6, controller);
    YHostEventList events;
    Play(64, nullptr, nullptr, &events);
    ASSERT_EQ(events.getEventCount(), 1);
    Event event{};
    events.getEvent(0, event);
    EXPECT_EQ(event.type, EventType::NoteOn);
    EXPECT_EQ(event.sampleOffset, 5);
    EXPECT_EQ(event.noteOn.channel, 1);
    EXPECT_EQ(event.noteOn.pitch, 60);
    EXPECT_EQ(event.noteOn.velocity, 1);
    EXPECT_EQ(event.noteOn.noteId, -1);
}

TEST_F(VST3Adapter, StartsAnewAfterItsEnd) {
    const int parameters = adapter_->getParameterCount();
    EXPECT_EQ(adapter_->terminate(), kResultOk);
    // The end has to take the timer back, or the host would go on calling an adapter that has
    // ended.
    EXPECT_EQ(host_->timer, nullptr);
    EXPECT_EQ(adapter_->initialize(static_cast<IRunLoop*>(host_.Get())), kResultOk);
    EXPECT_EQ(adapter_->getParameterCount(), parameters);
    EXPECT_NE(host_->timer, nullptr);
}
