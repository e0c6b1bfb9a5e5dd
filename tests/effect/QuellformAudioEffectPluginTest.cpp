/*
 * Plays synthetic signals through the whole effect and checks what comes out: exact samples,
 * levels in dB, the latency, the display or the stored state. Play sets the effect up anew and
 * starts the signal at sample 0, while GoOn continues both without a set-up, so tests that follow
 * the sound over time call GoOn after Play. Levels of steady sines are read late in the output,
 * after the latency of up to 8192 samples and the settling.
 */
#include "effect/QuellformAudioEffectPlugin.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <ranges>

#include "effect/EffectFixture.h"
#include "io/YMemoryStream.h"

namespace {

using P = QuellformParameter;

YXMLItem PlainSettingsWith(std::initializer_list<std::pair<YString, YString>> changes) {
    YXMLItem settings = EffectFixture::MakePlainSettings();
    for (const auto& [name, value] : changes)
        settings.SetAttribute(name, value);
    return settings;
}

// The window must hold whole periods, or the mean energy of the sine is off. At 375 Hz a period
// has 48000 / 375 = 128 samples, so the 1280 samples hold ten; check this for any other frequency.
double GainOfSine(const YXMLItem& settings, double amplitude, double frequency = 375) {
    EffectFixture host;
    host.Load(settings);
    return host.GainBetween(host.Play(host.Sine(frequency, amplitude), 32000), 30000, 31280, amplitude);
}

// How far the levels of equal hits, one each beat from now on, lie apart, in dB.
double GetSpreadOfHits(EffectFixture& host, const EffectFixture::Signal& signal, int hits, int beat, int length) {
    // A silent hit has a level of minus infinity, which makes the spread infinite and fails the
    // callers' limits.
    double quietest = 100, loudest = -100;
    for (int hit = 0; hit < hits; hit++) {
        // GoOn takes up where the last call ended, so the Play before it decides where in the beat
        // the windows lie. Only differences between these levels count.
        const double level = host.GainBetween(host.GoOn(signal, beat), 0, length, 1);
        quietest = std::min(quietest, level);
        loudest = std::max(loudest, level);
    }
    return loudest - quietest;
}

// Every attribute and sub-item of `expected` is there, too.
void ExpectHolds(const YXMLItem& item, const YXMLItem& expected) {
    for (const YAttribute& attribute : expected.GetAttributes())
        EXPECT_EQ(item.GetAttribute(attribute.name), attribute.value) << attribute.name.ToUtf8();
    // Counts the matches per name, so that the second Point of `expected` is compared with the
    // second Point of `item`. Sub-items of one name must thus keep their order.
    std::map<std::string, size_t> met;
    for (const auto& subItem : expected.GetSubItems()) {
        const std::string name = subItem->GetName().ToUtf8();
        std::vector<const YXMLItem*> twins;
        for (const auto& candidate : item.GetSubItems())
            if (candidate->GetName() == subItem->GetName())
                twins.push_back(candidate.get());
        ASSERT_GT(twins.size(), met[name]) << name;
        ExpectHolds(*twins[met[name]++], *subItem);
    }
}

}  // namespace

TEST(Effect, DelaysByItsLatencyAndChangesNothingWhenOff) {
    for (auto [quality, latency] :
         {std::pair(YString(u"Low"), 2048), {YString(u"Medium"), 4096}, {YString(u"High"), 8192}}) {
        EffectFixture host;
        host.Load(PlainSettingsWith({{u"parameterProcessor1", u"0"}, {u"parameterqualityEnum", quality}}));
        host.effect.InitProcessing(2, host.kSampleRate);
        host.effect.UpdateProcessing();
        ASSERT_EQ(host.effect.GetLatency(), latency);
        // One pulse shows both delay and gain. With High it comes out at 20000 + 8192 = 28192,
        // well inside the 40000 samples.
        const auto output = host.Play([](int i) { return i == 20000 ? 0.9f : 0.0f; }, 40000);
        for (int i = 0; i < 40000; i++)
            ASSERT_NEAR(output[i], i == 20000 + latency ? 0.9 : 0, 1e-6) << i;
    }
}

TEST(Effect, CompressesAndExpandsByItsRatio) {
    const YXMLItem expander = PlainSettingsWith({{u"Expander1", u"1"}});
    const YXMLItem limitedExpander = PlainSettingsWith({{u"Expander1", u"1"}, {u"parameterrange1", u"10"}});
    // The gains fit a threshold near -33.93 dB and the ratio 2 : 1. Amplitude 0.5 is -6.02 dB,
    // 27.91 dB above it, and half of that is taken off. At 0.05 the level is 20 dB lower, so 10 dB
    // less is taken off. The expander lowers 0.005, which is -46.02 dB, by its full 12.09 dB below
    // the threshold, unless the range stops it at 10.
    struct {
        const char* name;
        YXMLItem settings;
        double amplitude;
        double gain;
    } cases[] = {
        {"compressor far above", PlainSettingsWith({}), 0.5, -13.956},
        {"compressor above", PlainSettingsWith({}), 0.05, -3.956},
        {"compressor below", PlainSettingsWith({}), 0.005, 0},
        {"expander", expander, 0.005, -12.087},
        {"expander with a range", limitedExpander, 0.005, -10},
    };
    for (const auto& [name, settings, amplitude, gain] : cases)
        EXPECT_NEAR(GainOfSine(settings, amplitude), gain, 0.05) << name;
}

// Changes parameters, a flag, a shape and curve points, each of which has to survive the way
// through the settings. Noise depends on the sample number alone, so both effects hear the same
// input and must agree exactly.
TEST(Effect, SoundsTheSameAfterLoadingItsState) {
    EffectFixture first;
    first.effect.GetParameter(P::Threshold1).value = 0.2;
    first.effect.GetParameter(P::GateGroup).value = 1;
    first.effect.expander2 = true;
    first.effect.attackShape = YDynamicsProcessorFollower::Shape::Custom;
    first.effect.GetFollower().customAttack.points[1].y = 2;
    first.effect.equalizer.envelope.points[1].y = -6;
    YXMLItem settings(u"settings");
    first.effect.InitProcessing(2, 48000);
    first.effect.UpdateProcessing();
    first.effect.StoreSettings(settings);
    first.effect.StoreSettings(settings);  // twice into one element adds nothing

    EffectFixture second;
    second.Load(settings);
    const std::vector<float> output = first.Play(EffectFixture::Noise(), 48000);
    EXPECT_EQ(second.Play(EffectFixture::Noise(), 48000), output);
    EXPECT_EQ(second.Play(EffectFixture::Noise(), 48000), output) << "played again";
    YXMLItem again(u"settings");
    // Stored once here but twice into `settings`, so equal counts show that the second store added
    // no sub-items.
    second.effect.StoreSettings(again);
    EXPECT_EQ(again.GetSubItems().size(), settings.GetSubItems().size());
}

TEST(Effect, KeepsEveryKeyOfItsDocuments) {
    // The values stand here in the form in which StoreSettings writes them, because the comparison
    // is made attribute by attribute, with the points of a curve in order.
    constexpr char kDocument[] =
        R"xml(<settings AttackMode="Slow" DynamicsPsychoAcousticPrefiltering="1" EnabledCustomShape="1"
        EnabledSideChain="1" Expander1="1" Expander2="1" LastThreshold="-12.5" LinkChannels="0.5" LookAheadDelay="3"
        ReleaseMode="Custom (logarithmic)" ShowEqualizerGraph="1" ShowThresholdGraph="1" SideChain="1"
        SideChainEqEnabled="1" SideChainPlay="1" SideChainSecondaryChannel="1" ThreePhaseFiltering="1" TrueRMS="0"
        parameterattack="0.25" parameterqualityEnum="Low">
        <graph><Point x="0.1" Flags="13"/><Point x="1" y="0.5" Flags="13"/></graph>
        <SideChainEq><Graph><point x="2" y="3" type="Notch"/></Graph></SideChainEq>
        <CustomShapes><CustomAttackShape><Point y="1" Flags="13"/><Point x="1" y="3" Flags="13"/></CustomAttackShape>
        <CustomReleaseShape><Point y="2" Flags="13"/><Point x="1" y="1" Flags="13"/></CustomReleaseShape></CustomShapes>
        <Equalizer><Point x="2" y="-3" Flags="13"/><Point x="4" y="-6" Flags="13"/></Equalizer>
        <ThresholdGraph><Point x="2" y="-30" Flags="13"/><Point x="4" y="-20" Flags="13"/></ThresholdGraph></settings>)xml";
    YMemoryStream stream;
    stream.Write(kDocument, sizeof(kDocument) - 1);
    stream.Seek(0);
    YXMLItem settings;
    settings.Load(stream);
    EffectFixture host;
    host.Load(settings);
    YXMLItem stored(u"settings");
    host.effect.StoreSettings(stored);
    ExpectHolds(stored, settings);
}

TEST(Effect, KeepsItsLevelWhenAStateLacksCurvesOrHasBrokenOnes) {
    EffectFixture host;
    // Leaves a curve of -20 dB in the effect before the load. The settings have no Equalizer item,
    // so a load that kept the old curve would show a gain of -20 instead of 0.
    host.effect.equalizer.envelope.SetLine(-20, -20);
    YXMLItem settings = PlainSettingsWith({{u"parameterProcessor1", u"0"}});
    host.Load(settings);
    EXPECT_NEAR(host.GainBetween(host.Play(host.Sine(375, 0.05), 32000), 30000, 31280, 0.05), 0, 0.05);
    YXMLItem& point = settings.GetOrAddSubItem(u"Equalizer").AddSubItem(u"Point");
    point.SetAttribute(u"Type", u"99");
    point.SetAttribute(u"x", u"nan");
    settings.GetOrAddSubItem(u"Equalizer").AddSubItem(u"Point").SetAttribute(u"x", u"4");
    EXPECT_NEAR(GainOfSine(settings, 0.05), 0, 0.05);
}

TEST(Effect, RecoversFromSamplesThatAreNoNumbers) {
    EffectFixture host;
    host.Load(PlainSettingsWith({{u"parameterrmslength", u"0.1"}}));
    const auto sine = host.Sine(375, 0.5);
    host.Play(sine, 48000);
    const auto broken = host.GoOn([&](int i) { return i % 2 ? NAN : INFINITY; }, 512);
    EXPECT_THAT(broken, testing::Each(testing::Truly([](float x) { return std::isfinite(x); })));
    // These are finite, but 3e38 lies close under the largest float, about 3.4e38, so their
    // squares and sums overflow if they are formed in float.
    for (float loud : {3e38f, 1e10f})
        host.GoOn([=](int i) { return i % 2 ? loud : -loud; }, 512);
    const auto after = host.GoOn(sine, 96000);
    EXPECT_NEAR(host.GainBetween(after, 90000, 91280, 0.5), -13.956, 0.05);
}

TEST(Effect, ListensToTheSideChain) {
    EffectFixture host;
    // The fixture sets only the first two input pointers and leaves the others null, which stands
    // for the unconnected side chain.
    host.Load(PlainSettingsWith({{u"SideChain", u"1"}}));
    // Without a connected side chain the detector hears silence, so nothing is compressed.
    const auto output = host.Play(host.Sine(375, 0.5), 32000);
    EXPECT_EQ(host.effect.GetDescription().maxInputBuses, 2);
    EXPECT_NEAR(host.GainBetween(output, 30000, 31280, 0.5), 0, 0.05);
}

TEST(Effect, ReleasesAlikeWhileSomethingElseIsAutomated) {
    // Loud for half a second, then about 30 dB softer, so the blocks also cover a release in
    // progress, which a needless restart would disturb.
    const auto signal = [](int i) { return EffectFixture::Sine(375, i < 24000 ? 0.9 : 0.03)(i); };
    std::vector<float> outputs[2];
    for (bool automated : {false, true}) {
        EffectFixture host;
        host.Load(PlainSettingsWith({{u"parameterrelease", u"1"}, {u"parameterreleasemodeEnum", u"Automatic fast"}}));
        host.Play(signal, 512);
        for (int block = 0; block < 100; block++) {
            // No parameter changes here, so this call must leave the running release as it is. The
            // outputs are compared exactly, so not even rounding may differ.
            if (automated)
                host.effect.UpdateProcessing();
            const std::vector<float> output = host.GoOn(signal, 512);
            outputs[automated].insert(outputs[automated].end(), output.begin(), output.end());
        }
    }
    EXPECT_EQ(outputs[0], outputs[1]);
}

// As after a bypass: nothing of what was set up or heard before is left.
TEST(Effect, BeginsAnewAsItIsSetUp) {
    constexpr int kSecond = 48000;
    // Repeats each second from phase zero. `used` has played 48000 samples before the comparison,
    // so its next sample, number 48000, equals sample 0 of `fresh`.
    const auto burst = [](int i) { return EffectFixture::Sine(375, i % kSecond < 12000 ? 0.9 : 0.03)(i % kSecond); };
    for (const YString& mode : {YString(u"Manual"), YString(u"Automatic"), YString(u"Opto")}) {
        EffectFixture fresh, used;
        const YXMLItem settings = PlainSettingsWith({{u"parameterreleasemodeEnum", mode},
                                                     {u"parameterrelease", u"0.5"},
                                                     {u"parameterresolution", u"0.05"},
                                                     {u"parameterlookahead", u"0.5"}});
        fresh.Load(settings);
        used.Load(PlainSettingsWith({{u"parameterqualityEnum", u"Low"}, {u"parameterrelease", u"0.01"}}));
        used.Play(burst, kSecond);
        used.Load(settings);
        // The new settings take effect first, then the old sound is dropped. GoOn follows, because
        // Play would call InitProcessing and hide what these two calls leave behind.
        used.effect.UpdateProcessing();
        used.effect.ForgetSound();
        EXPECT_EQ(used.GoOn(burst, kSecond), fresh.Play(burst, kSecond)) << mode.ToUtf8();
    }
}

TEST(Effect, TurnsDownTheDeepestBass) {
    const YXMLItem quiet = PlainSettingsWith({{u"parameterProcessor1", u"0"}, {u"parameteroutputgain", u"-24"}});
    const YXMLItem gate = PlainSettingsWith({{u"parameterGate", u"1"}, {u"parametergatethreshold", u"1"}});
    for (YXMLItem settings : {quiet, gate}) {
        settings.SetAttribute(u"parameterqualityEnum", u"Low");
        for (double hertz : {0.0, 30.0, 375.0}) {
            EffectFixture host;
            host.Load(settings);
            // 7639.437 is 48000 / (2 * pi), so this is a cosine at `hertz`. At 0 it is a constant
            // 0.5, where a sine would be silent.
            const auto wave = [=](int i) { return static_cast<float>(0.5 * std::cos(hertz * i / 7639.437)); };
            const std::vector<float> output = host.Play(wave, 48000);
            // An output gain of -24 dB turns 0.5 into 0.0315, just under this limit. The skipped
            // half second covers latency and settling.
            EXPECT_LT(std::ranges::max(output | std::views::drop(24000)), 0.032) << hertz;
        }
    }
}

// Another effect, which changes nothing, hears the output and shows the level that it has there.
TEST(Effect, ShowsTheSoundThatGoesOutAndWhatTookIt) {
    const struct {
        const char* name;
        YXMLItem settings;
    } cases[] = {
        {"each band", PlainSettingsWith({{u"parameterusemaximum", u"0"}, {u"parametersmooth", u"0.05"}})},
        {"naturality", PlainSettingsWith({{u"parameterusemaximum", u"0"}, {u"parameterprocessingsmooth", u"0.1"}})},
        {"the loudest band", PlainSettingsWith({})},
        {"side chain", PlainSettingsWith({{u"SideChain", u"1"}})},
    };
    constexpr double kEqualizer = -6;
    for (const auto& [name, settings] : cases) {
        EffectFixture host, listener;
        const auto getDisplay = [](EffectFixture& fixture) {
            QuellformAudioEffectPlugin::Display display;
            fixture.effect.CopyDisplay(display);
            return display;
        };
        host.Load(settings);
        host.Play(EffectFixture::Noise(), 512);  // the threshold curve takes its place
        listener.Load(settings);
        // The listener must not alter what it hears, so its processor is off. The other settings
        // stay equal, so that its bands match those of the host.
        listener.effect.sideChain = false;
        listener.effect.GetParameter(P::Processor1Group).SetValue(0);
        host.effect.GetParameter(P::InputGain).SetValue(12);
        host.effect.GetParameter(P::OutputGain).SetValue(-3);
        host.effect.equalizer.envelope.SetLine(kEqualizer, kEqualizer);
        host.effect.threshold.envelope.SetLine(-30, -50);
        for (EffectFixture* fixture : {&host, &listener})
            fixture->effect.GetDescription().state->editorOpen = true;
        const std::vector<float> output = host.Play(EffectFixture::Sine(375, 0.5), 96000);
        listener.Play([&](int i) { return output[i]; }, 96000);

        const auto dB = [](float amplitude) { return 20 * std::log10(amplitude); };
        const auto heard = getDisplay(listener).input, shown = getDisplay(host).output;
        EXPECT_NEAR(dB(std::ranges::max(shown)), dB(std::ranges::max(heard)), 0.2) << name;
        // The gain is read in the band where the sine is loudest, since that band decides the
        // output level.
        const auto loudest = std::ranges::max_element(heard) - heard.begin();
        // Takes out the known gains: +12 at the input, -6 from the equalizer and -3 at the output
        // make +3 dB. What remains is the work of the dynamics, about 0 with the unconnected side
        // chain.
        const double change = EffectFixture::GainBetween(output, 90000, 91280, 0.5) - kEqualizer - 12 + 3;
        EXPECT_NEAR(dB(getDisplay(host).gain[loudest]), change, 0.2) << name;
    }
}

TEST(Effect, CapturesFramesOfTheAnalysis) {
    EffectFixture host;
    host.Play(EffectFixture::Noise(), 48000);
    host.effect.StartCapture(64);
    // 28800 samples are 600 ms or 60 frames, so 4 of the 64 are still to come. The next 4800
    // samples bring 10 more, and the count must stop at zero.
    host.GoOn(EffectFixture::Noise(), 28800);
    EXPECT_GT(host.effect.GetFramesToCapture(), 0);
    host.GoOn(EffectFixture::Noise(), 4800);  // a frame each 10 ms
    EXPECT_EQ(host.effect.GetFramesToCapture(), 0);
}

// 122,880 samples later all frames lie alike.
TEST(Effect, TheFirstHitSoundsLikeTheSameOneLater) {
    constexpr int kLater = 122880;
    // Starts at its full level in sample 0. After kLater samples it has decayed by exp(-30.7), so
    // the second hit begins out of silence like the first.
    const auto drum = [](int i) {
        const int time = i % kLater;
        return static_cast<float>(0.9 * std::exp(-time / 4000.0) * std::cos(0.05 * time));
    };
    for (const YString& smoothness : {YString(u"0"), YString(u"0.05")}) {
        EffectFixture host;
        host.Load(PlainSettingsWith({{u"parameterusemaximum", u"0"}, {u"parametersmooth", smoothness}}));
        host.Play(EffectFixture::Noise(), 20000);  // nothing of this is left
        const std::vector<float> output = host.Play(drum, kLater + 40960);
        for (int i = 0; i < 40960; i++)
            ASSERT_NEAR(output[i], output[i + kLater], 1e-7) << i;
        // Without this, an output of pure silence would pass as well.
        EXPECT_GT(std::abs(output[8192]), 0.1);
    }
}

// The analysis and the frames that are heard go on in steps of their own, so each hit lies elsewhere between them.
TEST(Effect, EqualHitsComeOutEqual) {
    constexpr int kBeat = 16000, kHits = 24;
    const auto drum = [](int i) {
        const int time = i % kBeat;
        return static_cast<float>(0.9 * std::exp(-time / 4800.0) * std::sin(0.0065 * time));
    };
    for (const double resolution : {0.01, 0.03}) {
        EffectFixture host;
        host.effect.GetParameter(P::Quality).SetValue(0);
        host.effect.GetParameter(P::Ratio1).SetValue(3);
        host.effect.GetParameter(P::Resolution).SetValue(resolution);
        // Two beats go by before anything is measured. Each window then spans a whole beat, so the
        // decay counts as well as the onset.
        host.Play(drum, 2 * kBeat + host.effect.GetLatency());
        EXPECT_LT(GetSpreadOfHits(host, drum, kHits, kBeat, kBeat), 0.8) << resolution;
    }
}

TEST(Effect, EqualSoftHitsBehindLoudOnesComeOutEqual) {
    constexpr int kBeat = 24000, kHits = 8;
    // A beat has four quarters of 6000 samples: a loud hit, a soft hit and two of silence. At i =
    // 30000 `place` is 6000 and `time` is 0, so a soft hit begins.
    const auto hits = [](int i) {
        const int place = i % kBeat, time = i % (kBeat / 4);
        const double amplitude = place < kBeat / 4 ? 0.9 : place < kBeat / 2 ? 0.1 : 0;
        return static_cast<float>(amplitude * std::exp(-time / 1500.0) * std::sin(0.13 * time));
    };
    for (const int releaseMode : {0, 2, 3, 4, 5}) {  // "Automatic" learns for minutes
        EffectFixture host;
        host.effect.GetParameter(P::Quality).SetValue(0);
        host.effect.GetParameter(P::Ratio1).SetValue(3);
        host.effect.GetParameter(P::Release).SetValue(0.3);
        host.effect.GetParameter(P::ReleaseMode).SetValue(releaseMode);
        // The extra quarter moves the windows past the loud hit onto the soft one, and the latency
        // is added because the output lags by it.
        host.Play(hits, 4 * kBeat + kBeat / 4 + host.effect.GetLatency());
        EXPECT_LT(GetSpreadOfHits(host, hits, kHits, kBeat, kBeat / 4), 0.5) << releaseMode;
    }
}

TEST(Effect, ALookAheadIsAsLongAsInOlderProjects) {
    // The expected counts equal the steps in one second, a step being the resolution or half the
    // latency of the quality, whichever is shorter. At quality 0 and 0.05 it is 1024 / 48000 s,
    // which gives 46.9, so 47. At quality 2 and 0.05 the resolution is shorter and gives 20.
    const struct {
        double quality, resolution;
        int samples;
    } cases[] = {{0, 0.01, 100}, {0, 0.02, 50}, {0, 0.05, 47}, {1, 0.05, 23}, {2, 0.016, 63}, {2, 0.05, 20}};
    for (const auto& [quality, resolution, samples] : cases) {
        EffectFixture host;
        host.effect.GetParameter(P::Quality).SetValue(quality);
        host.effect.GetParameter(P::Resolution).SetValue(resolution);
        host.effect.GetParameter(P::LookAhead).SetValue(1);
        // One short block is enough, as the set-up in Play takes the parameters in before
        // GetLookAhead is read.
        host.Play(EffectFixture::Noise(), 512);
        EXPECT_EQ(host.effect.GetLookAhead(), samples) << quality << " at " << resolution;
    }
}
