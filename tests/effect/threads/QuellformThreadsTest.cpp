/*
 * Runs the effect on two threads at once to see that playing, automation, editing and saving do
 * not disturb each other. In one test the second thread plays while the main one edits until the
 * atomic flag tells it to stop; in the other the second thread saves while the main one switches
 * settings. Both threads are joined before the fixture they refer to goes away.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <thread>

#include "effect/EffectFixture.h"

// One thread plays and automates while another one does all that an editor and a host may do meanwhile.
TEST(EffectThreads, AnEditorWorksWhileTheSoundRuns) {
    EffectFixture host;
    QuellformAudioEffectPlugin& effect = host.effect;
    host.Play(EffectFixture::Noise(), 512);
    std::atomic<bool> done = false;

    std::thread audio([&] {
        // The fixed seed repeats the same sequence of parameters and values in each run; only the
        // interleaving of the threads differs.
        std::minstd_rand random(1);
        auto& parameters = effect.GetDescription().parameters;
        for (int block = 0; block < 300; block++) {
            YParameterInfo& parameter = parameters[random() % parameters.size()];
            parameter.value = parameter.GetValueAt(static_cast<double>(random() % 101) / 100);
            effect.RequestUpdate();
            effect.RunPendingUpdate();
            const std::vector<float> output = host.GoOn(EffectFixture::Noise(), 512);
            for (float sample : output)
                ASSERT_TRUE(std::isfinite(sample));
        }
        done = true;
    });

    QuellformAudioEffectPlugin::Display display;
    for (int round = 0; !done; round++) {
        // Every sixteenth round runs with the editor closed.
        effect.GetDescription().state->editorOpen = round % 16 != 15;
        effect.StartCapture(4);
        {
            // The envelope is changed under the effect's lock, and the braces give the lock back
            // before the handlers run.
            YLockGuard guard(effect.GetLock());
            effect.equalizer.envelope.SetLine(-round % 12, 0);
        }
        effect.equalizer.onChange.CallHandlers({});
        effect.GetParameter(QuellformParameter::Ratio1).value = 1 + round % 4;
        effect.expander2 = round % 2;
        effect.attackShape = YDynamicsProcessorFollower::Shape(round % 8);
        effect.UpdateProcessing();
        effect.CopyDisplay(display);
        effect.GetCapture();
        EXPECT_GE(effect.GetPeak(1).fast, 0);
        effect.ProcessUpdate();
        effect.ResetCurves(true, round % 3 == 0);
        YXMLItem settings(u"settings");
        effect.StoreSettings(settings);
        // Loading what was just stored replaces the state in the midst of playing, but leaves
        // three rounds in four to the edits.
        if (round % 4 == 0)
            effect.LoadSettings(settings);
        std::this_thread::yield();
    }
    audio.join();
}

TEST(EffectThreads, SavingChangesNothing) {
    EffectFixture host;
    QuellformAudioEffectPlugin& effect = host.effect;
    host.Play(EffectFixture::Noise(), 512);
    // The drawn line follows the parameter, so it depends on where the parameter stood when it was
    // drawn.
    effect.threshold.envelope.SetLine(-60, -20);  // drawn while the threshold stands at -40 dB
    std::atomic<bool> done = false;
    std::thread saver([&] {
        while (!done) {
            YXMLItem settings(u"settings");
            effect.StoreSettings(settings);
        }
    });
    for (int round = 0; round < 3000; round++) {
        const bool isOn = round % 2;
        effect.sideChain = effect.customShapeOn = isOn;
        effect.GetParameter(QuellformParameter::Threshold1).value = isOn ? 0.3 : 0.1;
        effect.UpdateProcessing();
        // Storing must work on a copy: had it changed the live members even for a moment, some
        // round would find the other value here.
        ASSERT_EQ(effect.sideChain, isOn) << round;
        ASSERT_EQ(effect.customShapeOn, isOn) << round;
    }
    done = true;
    saver.join();
    effect.GetParameter(QuellformParameter::Threshold1).ResetToDefault();
    effect.UpdateProcessing();
    // Back at its default of -40 dB the parameter must bring the line back to -60, with no drift
    // left by 3000 moves.
    EXPECT_NEAR(effect.threshold.envelope.points[0].y, -60, 1e-6);
}
