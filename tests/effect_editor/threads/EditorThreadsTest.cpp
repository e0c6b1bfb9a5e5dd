/*
 * Plays noise on a second thread while the test thread moves a threshold, presses buttons, starts
 * captures and loads settings on the same effect. The atomic flag is all that ends the audio loop,
 * so it is set before the join, and the last tick and check run with the sound thread gone.
 */
#include <thread>

#include "effect_editor/EffectEditorFixture.h"

// The sound plays on while the analyser follows it, thresholds and curves are dragged and states are loaded.
TEST(EffectEditorThreads, DrawAndDragBesideTheSound) {
    EffectEditorFixture fixture;
    fixture.effect.GetParameter(QuellformParameter::Processor1Group).SetValue(1);
    fixture.sound.Play(EffectFixture::Noise(), 4096);
    std::atomic<bool> isOver = false;
    std::thread audio([&] {
        while (!isOver)
            fixture.sound.GoOn(EffectFixture::Noise(), 4096);
    });
    fixture.Tick();
    fixture.Drag(fixture.At(1000, -40), fixture.At(1000, -20));
    EXPECT_NEAR(ToDecibels(fixture.effect.GetParameter(QuellformParameter::Threshold1).value), -20, 0.3);
    const YXMLItem settings = EffectFixture::MakePlainSettings();
    // Odd rounds press showequalizer and even ones showthreshold; settings are loaded in rounds 4,
    // 9, 14 and 19.
    for (int round = 0; round < 20; round++) {
        fixture.Press(*fixture.analyser, round % 2 ? u"showequalizer" : u"showthreshold");
        fixture.Tick();
        fixture.Drag(fixture.At(20, 0), fixture.At(30, -30));
        fixture.Press(*fixture.shape, u"customshape");
        fixture.effect.StartCapture(4);
        fixture.Tick();
        if (round % 5 == 4)
            fixture.effect.LoadSettings(settings);
        fixture.Press(*fixture.analyser, u"reset");
    }
    isOver = true;
    audio.join();
    fixture.Tick();
    EXPECT_FALSE(fixture.effect.equalizer.envelope.points.empty());
}
