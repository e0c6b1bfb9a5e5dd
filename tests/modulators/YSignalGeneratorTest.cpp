/*
 * Sets up signal generators, computes their cycle and compares values, harmonics or saved text
 * with what the settings call for. Changing the settings leaves the cycle as it is until
 * ComputeWaveform runs, while LoadFromXml has to leave a finished cycle by itself. Two helpers
 * serve several tests: one moves the settings away from their plain state, the other turns a
 * generator into text, so that two of them can be compared as a whole.
 */
#include "modulators/YSignalGenerator.h"

#include <gtest/gtest.h>

#include <numbers>
#include <random>

#include "core/YException.h"
#include "io/YMemoryStream.h"
#include "modulators/YSignalShapeTable.h"
#include "support/AllocationCount.h"

namespace {

// Gives many settings a value that has an effect, so that a part which allocates, gets lost in
// saving or breaks on bad input can show up in the tests below. A new setting is covered by them
// once it is set here too.
void SwitchEverythingOn(YSignalSettings& settings) {
    settings.shape = 6.5;
    settings.envelopeDepth = settings.stepDepth = settings.customDepth = 0.3;
    settings.customCycle.assign(YSignalCycle::kLength, 0.5f);
    settings.envelope.SetLine(0.5, -1);
    settings.steps.shapes[1] = 20;
    settings.steps.risesFromLowest = false;
    settings.smoothness = 1;
    YSignalOperations& operations = settings.operations;
    operations.phase = operations.skew = operations.fullSkew = operations.halve = -0.3;
    operations.harmonicLevels.fill(0.2);
    operations.harmonicPhases.fill(-0.3);
    operations.transforms = operations.transformsAmplitude = true;
    operations.transform.SetLine(0.7, 0);
    operations.amplitudeTransform.SetLine(0.5, -1);
}

// The text holds what the generator writes, so equal texts mean equal stored settings without a
// comparison field by field.
std::string Save(YSignalGenerator& generator) {
    YXMLItem item(u"generator");
    generator.SaveToXml(item);
    YMemoryStream text;
    item.Save(text, YXMLLayout::Compact);
    return text.ReadAllAsText(true).ToUtf8();
}

}  // namespace

TEST(SignalGenerator, ShapesItsCycle) {
    using Settings = YSignalSettings;
    // Each case starts from a new generator, so the changes do not add up. A phase of 0.25 starts
    // the sine a quarter later, which moves its peak from 0.25 to 0.5; a phase of -0.25 moves it
    // to 0.
    struct {
        const char* name;
        void (*change)(Settings&);
        double phase;
        float value;
    } cases[] = {
        {"sine", [](Settings&) {}, 0.25, 1},
        {"sine", [](Settings&) {}, 0.75, -1},
        {"before the start", [](Settings&) {}, -0.25, -1},
        {"last shape", [](Settings& s) { s.shape = 15; }, 0, YSignalShapeTable::Get(15)[0]},
        {"triangle", [](Settings& s) { s.shape = 1; }, 0.125, 0.5f},
        {"shifted", [](Settings& s) { s.operations.phase = 0.25; }, 0.5, 1},
        {"shifted back", [](Settings& s) { s.operations.phase = -0.25; }, 0, 1},
        {"steps", [](Settings& s) { s.stepDepth = 1; }, 0.2, -1},
        {"drawn", [](Settings& s) { s.envelopeDepth = 1; }, 0.25, 1},
        {"custom", [](Settings& s) { s.customCycle.assign(8192, -1), s.customDepth = 1; }, 0.25, -1},
        {"second harmonic",
         [](Settings& s) {
             // The second magnitude belongs to the harmonic with two periods in the cycle, so its
             // first peak lies at 0.25 / 2 = 0.125.
             s.mode = YSignalGeneratorMode::Harmonics, s.harmonics.magnitudes = {0, 1};
         },
         0.125, 1},
    };
    for (const auto& [name, change, phase, value] : cases) {
        YSignalGenerator generator;
        change(generator.settings);
        generator.ComputeWaveform();
        EXPECT_NEAR(generator.GetValue(phase), value, 1e-3) << name;
    }
}

TEST(SignalGenerator, ComputesWithoutAllocating) {
    YSignalGenerator generator;
    SwitchEverythingOn(generator.settings);
    for (YSignalGeneratorMode mode : {YSignalGeneratorMode::Normal, YSignalGeneratorMode::Harmonics}) {
        generator.settings.mode = mode;
        // Counted after the settings are filled and the mode is set, so that just the computation
        // is measured. Both modes are tried because the mode decides where the cycle comes from.
        const long allocations = AllocationCount();
        generator.ComputeWaveform();
        EXPECT_EQ(AllocationCount(), allocations);
    }
}

TEST(SignalGenerator, TakesThePeriodOfASound) {
    const auto sound = std::make_shared<YAudioSample>();
    // The tone moves on by 0.01 of a period with each sample, so a period has 100 samples. It
    // starts at an angle of 1, yet the computed cycle must peak at 0.25 like a plain sine: the
    // phase of the recording is not taken over. Its amplitude of 0.5 is scaled up to 1 as well.
    sound->SetUp(1, 44100, {});
    sound->Resize(44100);
    for (int i = 0; i < 44100; i++)
        sound->GetChannel(0)[i] = static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * i * 0.01 + 1));
    YSignalGenerator generator;
    generator.settings.harmonics.sample = sound;
    generator.AnalyseSample();
    generator.ComputeWaveform();
    EXPECT_NE(generator.settings.harmonics.message.ToUtf8().find("a period 100 samples"), std::string::npos)
        << generator.settings.harmonics.message.ToUtf8();
    EXPECT_EQ(generator.settings.harmonics.magnitudes[0], 1);
    EXPECT_LT(generator.settings.harmonics.magnitudes[1], 0.2);
    EXPECT_NEAR(generator.GetValue(0.25), 1, 0.02);
}

TEST(SignalGenerator, TheSameSeedGivesTheSameHarmonics) {
    YSignalHarmonics first;
    first.seed = -5;
    first.noise = first.clean = first.compress = first.harmonize = 0.2;
    first.sharpen = -0.5;
    // Copied before Generate runs, so both start from the same settings and the same seed; the
    // seed is then the one thing that differs in the last comparison.
    YSignalHarmonics second = first;
    first.Generate(1);
    second.Generate(1);
    EXPECT_EQ(first.magnitudes, second.magnitudes);
    EXPECT_EQ(first.phases, second.phases);
    second.seed = 6;
    second.Generate(1);
    EXPECT_NE(first.magnitudes, second.magnitudes);
}

TEST(SignalGenerator, SettingsSurviveSavingAndLoading) {
    YSignalGenerator plain;
    YSignalGenerator changed;
    SwitchEverythingOn(changed.settings);
    YSignalGenerator harmonic;
    harmonic.settings.mode = YSignalGeneratorMode::Harmonics;
    harmonic.AnalyseSample();
    YSignalGenerator loaded;
    // One object loads them in turn, so each load has to replace what the load before has left.
    // The plain settings after the changed ones show whether defaults come back, and the changed
    // ones at the end load over harmonics mode.
    for (YSignalGenerator* generator : {&changed, &plain, &harmonic, &changed}) {
        generator->ComputeWaveform();
        YXMLItem item(u"generator");
        generator->SaveToXml(item);
        loaded.LoadFromXml(item);
        EXPECT_EQ(Save(loaded), Save(*generator));
        // Nobody calls ComputeWaveform on the loaded generator, so this also fails if loading
        // leaves the old cycle in place.
        EXPECT_NEAR(loaded.GetValue(0.1), generator->GetValue(0.1), 1e-5);
    }
}

TEST(SignalGenerator, DamagedSettingsGiveAFiniteCycle) {
    YSignalGenerator source;
    SwitchEverythingOn(source.settings);
    // A fixed seed gives the same damage in each run, so the round printed by a failure can be
    // repeated.
    std::minstd_rand random(1);
    const YString values[] = {u"-1", u"1e300", u"nan", u"99999999999", u"", u"Harmonics"};
    YSignalGenerator generator;
    for (int i = 0; i < 200; i++) {
        source.settings.mode = static_cast<YSignalGeneratorMode>(i % 2);
        YXMLItem item(u"generator");
        source.SaveToXml(item);
        for (const char16_t* name : {u"value", u"Smoothness", u"EnvelopeDepth", u"Mode"})
            if (random() % 2 == 0)
                item.SetAttribute(name, values[random() % std::size(values)]);
        for (const auto& subItem : item.GetSubItems())
            for (const char16_t* name : {u"StepItemCount", u"StepDepth", u"Types1", u"Item0", u"Count", u"Depth",
                                         u"Phase", u"Skew", u"Halve", u"HarmonicPhase2", u"SamplePosition"})
                if (random() % 4 == 0)
                    subItem->SetAttribute(name, values[random() % std::size(values)]);
        // Loading may refuse the damaged settings with a YException, but another type of exception
        // ends the test. The cycle is checked in both cases, since a refused load must not leave
        // broken samples behind either.
        try {
            generator.LoadFromXml(item);
        } catch (const YException&) {
        }
        for (float sample : generator.GetCycle())
            ASSERT_TRUE(std::isfinite(sample)) << i;
    }
}
