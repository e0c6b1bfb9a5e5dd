/*
 * Tests the drawn curves: the equalizer, the threshold and the shape that replaces the transfer
 * curve of the processors. Some tests compute the gain of a shape directly; others play noise or a
 * sine through an effect and compare levels or samples. Points are changed in place, and onChange
 * or the next UpdateProcessing makes the effect take note. Settings are stored and loaded, often
 * into a second effect, to show that a project sounds the same when it is opened again. The axes
 * of a shape carry the roots of levels, so a level in dB stands at 10^(dB / 40).
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "effect/EffectFixture.h"
#include "effect/YTransferCurve.h"

namespace {

using P = QuellformParameter;

// Anything that a document can hold, with the ends in place.
void DrawAtRandom(YEnvelope& curve, double lowest, double highest, std::minstd_rand& random) {
    std::uniform_real_distribution<double> share;
    const auto draw = [&](double from, double to) { return std::lerp(from, to, share(random)); };
    // Sets the two end points; up to four more go in between at any x, which is why the points are
    // sorted before they are normalized.
    curve.SetLine(draw(lowest, highest), draw(lowest, highest));
    for (int i = random() % 5; i > 0; i--)
        curve.points.insert(curve.points.end() - 1, {.x = draw(curve.minX, curve.maxX), .y = draw(lowest, highest)});
    for (YEnvelope::Point& point : curve.points) {
        point.c = draw(-1, 1);
        point.cx = draw(-1, 1);
        point.smoothX1 = random() % 2 ? draw(0, 1) : 0;
        point.type = static_cast<YEnvelopePointType>(random() % YEnumCount<YEnvelopePointType>);
        point.smoothingType = static_cast<YEnvelopeSmoothingType>(random() % 2);
    }
    curve.SortPointsByX();
    curve.NormalizePoints();
}

double GetEnergy(const std::vector<float>& samples) {
    double energy = 0;
    for (float sample : samples)
        energy += static_cast<double>(sample) * sample;
    return energy;
}

// In dB.
double GetGainOfShape(const YEnvelope& shape, double level) {
    YEnvelopeComputer computer;
    YEnvelope curve;
    YBuildDrawnTransferCurve(shape, YTransferMode::Logarithmic, computer, curve);
    YTransferGain transfer;
    transfer.Build(curve, YTransferMode::Logarithmic);
    const auto amplitude = static_cast<float>(std::pow(10, level / 20));
    float gain = 0;
    transfer.Compute({&gain, 1}, {&amplitude, 1});
    // A gain of 0 becomes minus infinity, which passes a check against an upper limit but not one
    // for nearness.
    return 20 * std::log10(gain);
}

}  // namespace

TEST(DrawnCurves, NeverBreakTheSoundAndAnEqualizerOnlyTurnsDown) {
    constexpr int kDocuments = 40;
    constexpr int kSamples = 8192;
    const auto noise = EffectFixture::Noise();
    for (int document = 0; document < kDocuments; document++) {
        std::minstd_rand random(document + 140);  // some of these overshoot
        EffectFixture host(1);
        QuellformAudioEffectPlugin& effect = host.effect;
        effect.GetParameter(P::Quality).value = 0;
        // With this processor off and the equalizer at 0 dB or lower, the noise mustn't gain
        // energy.
        effect.GetParameter(P::Processor1Group).value = 0;
        effect.GetParameter(P::ShapeMode).value = random() % 3;
        DrawAtRandom(effect.equalizer.envelope, -80, 0, random);
        effect.equalizer.onChange.CallHandlers();
        std::vector<float> output = host.Play(noise, kSamples);
        // Measures the second stretch, so that the start of the sound plays no part.
        const double heard = GetEnergy(host.GoOn(noise, kSamples));
        std::vector<float> input(kSamples);
        std::generate(input.begin(), input.end(), [&, i = 0]() mutable { return noise(i++); });
        EXPECT_LE(heard, 1.01 * GetEnergy(input)) << document;

        DrawAtRandom(effect.threshold.envelope, -80, 0, random);
        DrawAtRandom(effect.customShape.envelope, 0, 1, random);
        effect.customShapeOn = true;
        // The effect plays the curves as a saved document brings them back, not as they were
        // drawn.
        YXMLItem settings(u"settings");
        effect.StoreSettings(settings);
        host.Load(settings);
        output = host.Play(noise, kSamples);
        // The comparison is false for NaN, so this catches broken numbers as well as runaway ones.
        ASSERT_THAT(output, testing::Each(testing::Truly([](float x) { return std::abs(x) < 1e4f; }))) << document;
    }
}

TEST(DrawnCurves, WithOnePointOrNoneSoundTheSameAfterLoading) {
    const auto noise = EffectFixture::Noise();
    using Curve = QuellformAudioEffectPlugin::Curve;
    for (Curve QuellformAudioEffectPlugin::*const curve :
         {&QuellformAudioEffectPlugin::equalizer, &QuellformAudioEffectPlugin::threshold,
          &QuellformAudioEffectPlugin::customShape})
        for (const bool hasPoint : {false, true}) {
            EffectFixture host;
            QuellformAudioEffectPlugin& effect = host.effect;
            effect.customShapeOn = curve == &QuellformAudioEffectPlugin::customShape;
            YEnvelope& drawn = (effect.*curve).envelope;
            drawn.points.clear();
            if (hasPoint)
                drawn.points.push_back({.x = drawn.maxX / 2, .y = std::lerp(drawn.minY, drawn.maxY, 0.3)});
            (effect.*curve).onChange.CallHandlers();
            const std::vector<float> before = host.Play(noise, 16384);
            YXMLItem settings(u"settings");
            effect.StoreSettings(settings);
            EffectFixture other;
            other.Load(settings);
            // One point stays alone, but an empty curve comes back with two; the sound has to
            // match all the same, sample for sample.
            EXPECT_EQ((other.effect.*curve).envelope.points.size(), hasPoint ? 1u : 2u);
            EXPECT_TRUE(other.Play(noise, 16384) == before) << hasPoint;
        }
}

// The pencil takes over what the processors do. A drawn shape ends at 0 dB.
TEST(DrawnCurves, TakenOverFromProcessorsSoundLikeThemAndTheSameTomorrow) {
    const struct {
        double mode, ratio, knee;
    } cases[] = {{2, 0.5, 0}, {2, 0.5, 0.25}, {1, 0.7, 0}, {0, 0.7, 0}, {2, 4, 0.25}};
    constexpr double kTop = 6.65;  // the level of a tone that the detector sees at 0 dB
    for (const auto& [mode, ratio, knee] : cases)
        for (const double dB : {-30, -15, 0}) {
            const auto tone = EffectFixture::Sine(1000, std::pow(10, dB / 20));
            const auto getLevel = [&](EffectFixture& host) {
                // The level of the output is that of the input plus the gain, taken from sample
                // 16000 on to leave out the start.
                return dB + EffectFixture::GainBetween(host.Play(tone, 24000), 16000, 24000, std::pow(10, dB / 20));
            };
            EffectFixture host;
            host.Load(EffectFixture::MakePlainSettings());
            host.effect.GetParameter(P::ShapeMode).SetValue(mode);
            host.effect.GetParameter(P::Ratio1).SetValue(ratio);
            host.effect.GetParameter(P::Knee1).SetValue(knee);
            const double processors = getLevel(host);
            // From now on the shape takes over the curve of the processors, so their level had to
            // be measured first.
            host.effect.customShapeOn = true;
            const double drawn = getLevel(host);
            // The shape ends at 0 dB, so louder results of the processors are compared with kTop.
            EXPECT_NEAR(drawn, std::min(processors, kTop), 0.3) << mode << " " << ratio << " " << dB;
            YXMLItem settings(u"settings");
            host.effect.StoreSettings(settings);
            EffectFixture other;
            other.Load(settings);
            EXPECT_NEAR(getLevel(other), drawn, 1e-6) << mode << " " << ratio << " " << dB;
        }
}

// The release modes compare with it.
TEST(DrawnCurves, TakenOverFromProcessorsKeepTheirThreshold) {
    constexpr YTransferProcessor compressor{.threshold = 0.01, .ratio = 2, .knee = 0.25, .range = 96};
    constexpr YTransferProcessor expander{.threshold = 0.01, .ratio = 2, .knee = 0.25, .range = 96, .expander = true};
    constexpr YTransferProcessor highest{.threshold = 1, .ratio = 2, .knee = 0.25, .range = 96, .expander = true};
    // Without processors the threshold is 1e-7. The tolerance is relative, so this small value is
    // checked as strictly as 1.
    const struct {
        std::vector<YTransferProcessor> processors;
        double threshold;
    } cases[] = {{{compressor}, 0.01}, {{expander}, 0.01}, {{highest}, 1}, {{}, 1e-7}};
    for (const auto& [processors, threshold] : cases) {
        YEnvelope curve, shape;
        // The way goes from processors to a curve, from there to a shape and back to a curve; the
        // last step returns the threshold it finds, which must be the one that went in.
        YBuildTransferCurve(processors, nullptr, curve);
        YTakeCurveAsShape(curve, YTransferMode::Logarithmic, shape);
        YEnvelopeComputer computer;
        EXPECT_NEAR(YBuildDrawnTransferCurve(shape, YTransferMode::Logarithmic, computer, curve), threshold,
                    1e-4 * threshold);
    }
}

TEST(DrawnCurves, AShapeThatWasJustTakenOverIsHeardWhenAHostMovesIt) {
    EffectFixture host;
    host.Load(EffectFixture::MakePlainSettings());
    host.Play(EffectFixture::Sine(1000, 0.1), 512);
    host.effect.customShapeOn = true;
    host.effect.UpdateProcessing();
    // Changes the points without calling onChange, so the next UpdateProcessing has to find the
    // change by itself.
    for (YEnvelope::Point& point : host.effect.customShape.envelope.points)
        point.y = 0;
    host.effect.UpdateProcessing();
    const auto output = host.GoOn(EffectFixture::Sine(1000, 0.1), 48000);
    EXPECT_LT(EffectFixture::GainBetween(output, 30000, 48000, 0.1), -60);
}

TEST(DrawnCurves, AShapeWithALiftedLeftEndSoundsAsItIsDrawn) {
    // At -100 dB x is 10^(-100 / 40) = 0.00316, so y is 0.02 + 0.98 * 0.00316 = 0.0231. That is 40
    // * log10(0.0231) = -65.46 dB, a gain of 34.54 dB. With a start of 0, y equals x and the gain
    // is 0.
    struct {
        double start;  // of the line to (1, 1), over the roots of the levels
        double dB;
        double gain;
    } cases[] = {
        {0.02, -100, 34.54}, {0.02, -60, 8.30}, {0.02, -20, 0.74}, {0, -100, 0}, {0, -20, 0},
    };
    for (const auto& [start, dB, expected] : cases) {
        YEnvelope shape;
        shape.SetLine(start, 1);
        EXPECT_NEAR(GetGainOfShape(shape, dB), expected, 0.1) << start << " at " << dB << " dB";
    }
}

TEST(DrawnCurves, AStepInASmoothShapeChangesNothingBesideIt) {
    const auto toRoot = [](double dB) { return std::pow(10, dB / 40); };
    constexpr auto kSmooth = YEnvelopePointType::SmoothByPoints;
    for (const double step : {-20.0, -60.0, -84.0, -96.0}) {
        YEnvelope shape;
        shape.points = {{.type = kSmooth}};
        // Two points share the x of the step: the gain is 0 on its left side and 6 dB on its
        // right.
        for (const auto& [level, gain] : {std::pair(-12, 0), {0, 0}, {0, 6}, {10, 6}})
            shape.points.push_back({.x = toRoot(step + level), .y = toRoot(step + level + gain), .type = kSmooth});
        shape.points.push_back({.x = 1, .y = 1});
        shape.NormalizeForDocument();
        // The tolerance is less than half of the 6 dB, so the two sides can't be confused. With
        // the step at -20 dB, a level of -19 dB must gain between 3.5 and 8.5 dB.
        for (const double distance : {-6, -1, 1, 6})
            EXPECT_NEAR(GetGainOfShape(shape, step + distance), distance < 0 ? 0 : 6, 2.5) << step << " " << distance;
    }
}

TEST(DrawnCurves, ASmoothShapeLeavesQuietSoundQuiet) {
    using Type = YEnvelopePointType;
    // At -60 dB x is 0.0316, between the first two points of the first case, where a straight line
    // would give a gain of 0 dB. The limit of -4 dB demands that the smooth curve runs below that
    // line. The limits of 20 dB only bound how far a curve may swing up.
    struct {
        Type type;
        std::vector<std::pair<double, double>> places;  // over the roots of the levels
        double dB;
        double highest;  // gain
    } cases[] = {
        {Type::SmoothBySegments, {{0, 0}, {0.1, 0.1}, {1, 0.5}}, -60, -4},
        {Type::SmoothBySegments, {{0, 0}, {0.1, 0.1}, {1, 0.5}}, -90, -30},
        {Type::SmoothByPoints, {{0, 0}, {0.1, 0.1}, {1, 0.5}}, -60, -8},
        {Type::SmoothByPoints, {{0, 0}, {3e-4, 3e-4}, {0.3, 0.3}, {0.5, 0}, {1, 0.7}}, -60, 20},  // silent at -12 dB
        {Type::SmoothByPoints, {{0, 0}, {3e-4, 3e-4}, {0.1, 0.1}, {1, 0}}, -90, 20},
    };
    for (const auto& [type, places, dB, highest] : cases) {
        YEnvelope shape;
        for (const auto& [x, y] : places)
            shape.points.push_back({.x = x, .y = y, .type = type});
        EXPECT_LE(GetGainOfShape(shape, dB), highest) << places.size() << " points at " << dB << " dB";
    }
}

TEST(DrawnCurves, AThresholdKeepsItsShapeWhenAProjectIsSavedWhilePartOfItIsOutOfSight) {
    // The curve moves with the parameter, by 40 * log10 of the ratio of its values. From 0.1 to 1
    // that is 40 dB, so the line from -60 to -20 dB stands at -20 to 20 dB when it is saved.
    const struct {
        double drawnAt, savedAt;  // values of the parameter
        double start, end;        // dB
    } cases[] = {
        {0.1, 1, -60, -20}, {1, 0.01, -160, 0}, {0.01, 1, -80, 80},  // a hand can draw as far
    };
    for (const auto& [drawnAt, savedAt, start, end] : cases) {
        EffectFixture host;
        QuellformAudioEffectPlugin& effect = host.effect;
        effect.InitProcessing(2, host.kSampleRate);
        const auto moveThreshold = [&](double value) {
            effect.GetParameter(P::Threshold1).SetValue(value);
            effect.UpdateProcessing();
        };
        moveThreshold(drawnAt);
        // Drawn only once the parameter stands at drawnAt, since a later move would shift the
        // line.
        effect.threshold.envelope.SetLine(start, end);
        moveThreshold(savedAt);
        YXMLItem settings(u"settings");
        effect.StoreSettings(settings);
        effect.LoadSettings(settings);
        // Moving back undoes the shift; had saving or loading cut the curve off, its ends would
        // come back elsewhere.
        moveThreshold(drawnAt);
        EXPECT_NEAR(effect.threshold.envelope.points[0].y, start, 1e-6);
        EXPECT_NEAR(effect.threshold.envelope.points[1].y, end, 1e-6);
    }
}

TEST(DrawnCurves, AThresholdIsTheSameInEachProjectThatIsSavedAgain) {
    QuellformAudioEffectPlugin effect(kFullEdition);
    effect.InitProcessing(2, EffectFixture::kSampleRate);
    const auto reopen = [&] {
        YXMLItem settings(u"settings");
        effect.StoreSettings(settings);
        effect.LoadSettings(settings);
        return effect.threshold.envelope.points[1].y;
    };
    for (double threshold = 0.01; threshold < 1; threshold += 0.01) {
        effect.threshold.envelope.SetLine(-60, 0);
        effect.GetParameter(P::Threshold1).SetValue(threshold);
        effect.UpdateProcessing();
        const double level = reopen();
        // The first reopening may still round the level; from then on it has to stay exactly the
        // same, or it would creep with each save.
        EXPECT_EQ(reopen(), level) << threshold;
    }
}

TEST(DrawnCurves, ACapturedThresholdStandsWhereTheSoundWas) {
    EffectFixture host;
    QuellformAudioEffectPlugin& effect = host.effect;
    host.Play(EffectFixture::Noise(), 512);
    QuellformAudioEffectPlugin::Bands levels{};
    // The first 512 bands are silent and get the lowest level, -80 dB; the rest have 0.1, which is
    // -20 dB.
    std::fill(levels.begin() + 512, levels.end(), 0.1f);
    effect.SetThresholdCurve(levels);
    effect.UpdateProcessing();
    const std::vector<YEnvelope::Point>& points = effect.threshold.envelope.points;
    ASSERT_EQ(points.size(), 1024u);
    EXPECT_EQ(points.front().y, -80);
    EXPECT_NEAR(points.back().y, -20, 1e-5);
    // The value 1 is 0 dB. The capture had put the parameter at -50 dB, so the curve rises by 50
    // dB, from -20 to 30.
    effect.GetParameter(P::Threshold1).value = 1;
    effect.UpdateProcessing();
    EXPECT_NEAR(points.back().y, 30, 1e-5) << "it moves with the threshold of -50 dB";
}

TEST(DrawnCurves, ACapturedThresholdCatchesEachTone) {
    for (const double hertz : {110, 1100, 3300, 7700, 15400}) {
        EffectFixture host;
        const auto set = [&](P place, double value) { host.effect.GetParameter(place).SetValue(value); };
        set(P::Smoothness, 0);
        set(P::Naturality, 0);
        host.effect.GetDescription().state->editorOpen = true;
        host.effect.StartCapture(64);
        const auto tone = EffectFixture::Sine(hertz, 0.01);
        host.Play(tone, 48000);
        QuellformAudioEffectPlugin::Bands levels = host.effect.GetCapture();
        // Divides by the number given to StartCapture, which turns sums into means.
        for (float& level : levels)
            level /= 64;
        host.effect.SetThresholdCurve(levels);
        // An expander turns down what lies below the threshold. The capture puts the threshold at
        // the tone, and 11 dB more, a factor of 1.88 on the parameter, must leave the tone well
        // below it.
        host.effect.expander1 = true;
        set(P::Ratio1, 4);
        set(P::Threshold1, host.effect.GetParameter(P::Threshold1).value * std::pow(10, 11 / 40.0));
        EXPECT_LT(host.GainBetween(host.Play(tone, 48000), 24000, 48000, 0.01), -20) << hertz;
    }
}

TEST(DrawnCurves, OnlyTheCapturedSettingsGetTheirThresholdBack) {
    EffectFixture host;
    host.Play(EffectFixture::Noise(), 512);
    YParameterInfo& threshold = host.effect.GetParameter(P::Threshold1);
    const auto store = [&] {
        YXMLItem settings(u"settings");
        host.effect.StoreSettings(settings);
        return settings;
    };
    threshold.SetValue(std::pow(10, -70 / 40.0));  // where silence is captured
    const YXMLItem preset = store();
    threshold.SetValue(0.3);
    host.effect.SetThresholdCurve({});
    const YXMLItem captured = store();
    // The preset was stored before the capture, so although its threshold is one that a capture
    // could set, there is nothing to give back.
    host.effect.LoadSettings(preset);
    EXPECT_FALSE(host.effect.ResetCurves(false, true));

    EffectFixture tomorrow;
    tomorrow.Play(EffectFixture::Noise(), 512);
    tomorrow.effect.LoadSettings(captured);
    // The threshold from before the capture travels in the settings, so another effect can restore
    // 0.3. Doing so uses it up, and a second reset finds nothing.
    EXPECT_TRUE(tomorrow.effect.ResetCurves(false, true));
    EXPECT_EQ(tomorrow.effect.GetParameter(P::Threshold1).value, 0.3);
    EXPECT_FALSE(tomorrow.effect.ResetCurves(false, true)) << "nothing was captured since";
}

TEST(DrawnCurves, AThresholdThatIsSetForALevelCurveStays) {
    EffectFixture host;
    host.Play(EffectFixture::Noise(), 512);
    host.effect.SetThresholdCurve({});
    // Once the captured curve is drawn over and a new threshold is set, a reset mustn't bring back
    // the one from before the capture.
    host.effect.threshold.envelope.SetLine(-40, -40);
    host.effect.threshold.onChange.CallHandlers();
    host.effect.GetParameter(P::Threshold1).SetValue(0.2);
    host.effect.UpdateProcessing();
    EXPECT_FALSE(host.effect.ResetCurves(false, true));
}

TEST(DrawnCurves, ACapturedThresholdTakesNothingAwayByItself) {
    // One level lies below the -80 dB that silence gets, one just above it and one far above.
    for (const double noise : {-90, -75, -50}) {
        EffectFixture host;
        host.effect.GetParameter(QuellformParameter::Processor1Group).SetValue(0);
        host.Play(EffectFixture::Noise(), 512);
        QuellformAudioEffectPlugin::Bands levels;
        levels.fill(static_cast<float>(std::pow(10, noise / 20)));
        host.effect.SetThresholdCurve(levels);
        const std::vector<float> output = host.Play(EffectFixture::Sine(375, 0.5), 48000);
        // These 1280 samples are ten whole periods of 375 Hz at 48000 Hz, so no cut period skews
        // the level.
        EXPECT_NEAR(host.GainBetween(output, 30000, 31280, 0.5), 0, 0.05) << noise;
    }
}

TEST(DrawnCurves, AShapeLeavesOnlyThoseParametersOnThatAreHeard) {
    for (const double tempGain : {0, 6})
        for (const P moved :
             {P::GateGroup, P::Processor1Group, P::Threshold1, P::Ratio1, P::Knee1, P::Range1, P::Processor2Group}) {
            EffectFixture host;
            host.effect.customShapeOn = true;
            host.effect.customShape.envelope.points[1].y = 0.5;
            host.effect.threshold.envelope.points[1].y = -20;
            host.effect.GetParameter(P::TempGain).SetValue(tempGain);
            const auto tone = EffectFixture::Sine(1000, 0.5);
            const std::vector<float> before = host.Play(tone, 24000);
            YParameterInfo& parameter = host.effect.GetParameter(moved);
            // Goes to an end of the range where the parameter doesn't stand yet, so that one that
            // counts makes a difference.
            parameter.SetValue(parameter.value == parameter.minimum ? parameter.maximum : parameter.minimum);
            // Equal samples are possible only if Play starts afresh each time; enabled has to be
            // true exactly when the output differs.
            EXPECT_EQ(parameter.enabled, host.Play(tone, 24000) != before)
                << parameter.name << ", " << tempGain << " dB";
        }
}
