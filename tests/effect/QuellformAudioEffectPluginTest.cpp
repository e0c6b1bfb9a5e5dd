#include "effect/QuellformAudioEffectPlugin.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "effect/EffectFixture.h"

namespace {

using P = QuellformParameter;

YXMLItem PlainSettingsWith(std::initializer_list<std::pair<YString, YString>> changes) {
    YXMLItem settings = EffectFixture::MakePlainSettings();
    for (const auto& [name, value] : changes)
        settings.SetAttribute(name, value);
    return settings;
}

double GainOfSine(const YXMLItem& settings, double amplitude, double frequency = 375) {
    EffectFixture host;
    host.Load(settings);
    return host.GainBetween(host.Play(host.Sine(frequency, amplitude), 32000), 30000, 31280, amplitude);
}

}  // namespace

TEST(Effect, DelaysByItsLatencyAndChangesNothingWhenOff) {
    for (auto [quality, latency] : {std::pair(YString(u"Low"), 2048), {YString(u"Medium"), 4096}, {YString(u"High"), 8192}}) {
        EffectFixture host;
        host.Load(PlainSettingsWith({{u"parameterProcessor1", u"0"}, {u"parameterqualityEnum", quality}}));
        host.effect.InitProcessing(2, host.kSampleRate);
        host.effect.UpdateProcessing();
        ASSERT_EQ(host.effect.GetLatency(), latency);
        const auto output = host.Play([](int i) { return i == 20000 ? 0.9f : 0.0f; }, 40000);
        for (int i = 0; i < 40000; i++)
            ASSERT_NEAR(output[i], i == 20000 + latency ? 0.9 : 0, i == 20000 + latency ? 1e-3 : 1e-5) << i;
    }
}

TEST(Effect, CompressesAndExpandsByItsRatio) {
    const YXMLItem expander = PlainSettingsWith({{u"Expander1", u"1"}});
    const YXMLItem limitedExpander = PlainSettingsWith({{u"Expander1", u"1"}, {u"parameterrange1", u"10"}});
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

TEST(Effect, SoundsTheSameAfterLoadingItsState) {
    EffectFixture first;
    first.effect.GetParameter(P::Threshold1).value = 0.2;
    first.effect.GetParameter(P::GateGroup).value = 1;
    first.effect.expander2 = true;
    first.effect.attackShape = YDynamicsProcessorFollower::Shape::Custom;
    first.effect.follower.customAttack.points[1].y = 2;
    first.effect.equalizer.envelope.points[1].y = -6;
    YXMLItem settings(u"settings");
    first.effect.InitProcessing(2, 48000);
    first.effect.UpdateProcessing();
    first.effect.StoreSettings(settings);
    first.effect.StoreSettings(settings);  // twice into one element adds nothing

    EffectFixture second;
    second.Load(settings);
    unsigned noise = 1;
    std::vector<float> input(48000);
    for (float& sample : input)
        sample = static_cast<float>(noise = noise * 1664525 + 1013904223) / 4.3e9f - 0.5f;
    const auto signal = [&](int i) { return input[i]; };
    EXPECT_EQ(first.Play(signal, 48000), second.Play(signal, 48000));
    YXMLItem again(u"settings");
    second.effect.StoreSettings(again);
    EXPECT_EQ(again.GetSubItems().size(), settings.GetSubItems().size());
}

TEST(Effect, KeepsItsLevelWhenAStateLacksCurvesOrHasBrokenOnes) {
    YXMLItem settings = PlainSettingsWith({{u"parameterProcessor1", u"0"}});
    EXPECT_NEAR(GainOfSine(settings, 0.05), 0, 0.05);
    YXMLItem& point = settings.GetOrAddSubItem(u"Equalizer").AddSubItem(u"Point");
    point.SetAttribute(u"Type", u"99");
    point.SetAttribute(u"x", u"nan");
    settings.GetOrAddSubItem(u"Equalizer").AddSubItem(u"Point").SetAttribute(u"x", u"4");
    EXPECT_NEAR(GainOfSine(settings, 0.05), 0, 0.05);
}

TEST(Effect, RecoversFromSamplesThatAreNoNumbers) {
    EffectFixture host;
    host.Load(EffectFixture::MakePlainSettings());
    const auto sine = host.Sine(375, 0.5);
    host.Play(sine, 48000);
    const auto broken = host.GoOn([&](int i) { return i % 2 ? NAN : INFINITY; }, 512);
    EXPECT_THAT(broken, testing::Each(testing::Truly([](float x) { return std::isfinite(x); })));
    host.GoOn([](int i) { return i % 2 ? 3e38f : -3e38f; }, 512);
    const auto after = host.GoOn(sine, 96000);
    EXPECT_NEAR(host.GainBetween(after, 90000, 91280, 0.5), -13.956, 0.05);
}

TEST(Effect, ListensToTheSideChain) {
    YXMLItem settings = PlainSettingsWith({{u"SideChain", u"1"}});
    EffectFixture host;
    host.Load(settings);
    // Without a connected side chain the detector hears silence, so nothing is compressed.
    const auto output = host.Play(host.Sine(375, 0.5), 32000);
    EXPECT_EQ(host.effect.GetDescription().maxInputBuses, 2);
    EXPECT_NEAR(host.GainBetween(output, 30000, 31280, 0.5), 0, 0.05);
}
