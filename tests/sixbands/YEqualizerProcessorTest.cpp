/*
 * Checks which filters the processor makes from its bands and cuts, and that its settings survive
 * a document. Settings are plain fields, and SetRate or UpdateFilters turns them into the sections
 * and cuts that the tests then read. Frequencies are kept as the logarithm to base 10 of hertz and
 * gains in dB.
 */
#include "sixbands/YEqualizerProcessor.h"

#include <gtest/gtest.h>

namespace {

using YAudioFilters::FilterType;

// Frequencies and gains of all sections that one band makes.
std::vector<std::pair<int, double>> SectionsOf(const std::function<void(YBandPoint&)>& configure,
                                               double gainScale = 1) {
    YEqualizerProcessor equalizer;
    // The band at index 3 is on by default, and no other is, so all sections come from it.
    YBandPoint& band = equalizer.bands.points[3];
    band.x = 2;  // 100 Hz
    band.y = 6;
    configure(band);
    // Filters are made here, so configure has to run before. Half of this rate is 1000 Hz, which
    // ends a series of octaves from 100 Hz at 800 Hz.
    equalizer.SetRate(2000, gainScale);
    std::vector<std::pair<int, double>> sections;
    for (const YAudioFilters::Filter& section : equalizer.GetSections())
        sections.emplace_back(std::lround(section.GetFrequency()), section.GetGain());
    return sections;
}

}  // namespace

TEST(Equalizer, AddsHarmonicsAndOrdersToABand) {
    using Sections = std::vector<std::pair<int, double>>;
    EXPECT_EQ(SectionsOf([](YBandPoint&) {}), (Sections{{100, 6}}));
    // With a depth of 0.5 each octave gets half the gain of the one below it: 6, 3, 1.5 and 0.75
    // dB.
    EXPECT_EQ(SectionsOf([](YBandPoint& band) { band.harmonicDepth = 0.5; }),
              (Sections{{100, 6}, {200, 3}, {400, 1.5}, {800, 0.75}}));
    EXPECT_EQ(SectionsOf([](YBandPoint& band) { band.harmonicDepth = 0.5; }, 0.5),
              (Sections{{100, 3}, {200, 1.5}, {400, 0.75}, {800, 0.375}}));
    // A scale of 0 leaves no section at all rather than flat ones.
    EXPECT_EQ(SectionsOf([](YBandPoint&) {}, 0), Sections{});
    // Three linear harmonics of 100 Hz lie at 200, 300 and 400 Hz. Entry 1 is the one at 300 Hz,
    // which is off, and a depth of 1 keeps the full 6 dB.
    EXPECT_EQ(SectionsOf([](YBandPoint& band) {
                  band.harmonicDepth = 1;
                  band.linearHarmonics = true;
                  band.harmonicCount = 3;
                  band.harmonicsOn[1] = false;
              }),
              (Sections{{100, 6}, {200, 6}, {400, 6}}));
    // The order counts the sections added to the first one: 1 + 2 = 3.
    EXPECT_EQ(SectionsOf([](YBandPoint& band) {
                  band.type = FilterType::LowPass;
                  band.order = 2;
              }).size(),
              3u);
}

TEST(Equalizer, CutsWhatCanBeHeard) {
    const struct {
        double low, high;
        bool cuts;
    } cases[] = {{21, 19999, true}, {20.9, 19999.1, false}};
    // A cut at the edge of hearing has no filter, and its getter returns null. For the low cut the
    // limit lies between 20.9 and 21 Hz, for the high cut between 19999 and 19999.1 Hz.
    for (const auto& [low, high, cuts] : cases) {
        YEqualizerProcessor equalizer;
        equalizer.lowCut = std::log10(low);
        equalizer.highCut = std::log10(high);
        equalizer.SetRate(48000);
        EXPECT_EQ(equalizer.GetLowCut() != nullptr, cuts) << low;
        EXPECT_EQ(equalizer.GetHighCut() != nullptr, cuts) << high;
    }
}

TEST(Equalizer, LetsOneBandBeHeardAlone) {
    YEqualizerProcessor equalizer;
    equalizer.lowCut = 3;
    equalizer.bands.points[3].y = 6;
    equalizer.SetRate(48000);
    EXPECT_TRUE(equalizer.GetLowCut());
    equalizer.autoListen = true;
    equalizer.focusBand = 3;
    // The fields set above reach the filters with this call.
    equalizer.UpdateFilters();
    EXPECT_FALSE(equalizer.GetLowCut());
    const double frequency = equalizer.bands.points[3].GetFrequency();
    EXPECT_LT(equalizer.GetSections()[0].GetMagnitude(20, 48000), 0.05);
    // The band keeps its gain of 6 dB, a factor of 10^(6 / 20) = 10^0.3, or about 2, while what
    // lies far from it is gone.
    EXPECT_NEAR(equalizer.GetSections()[0].GetMagnitude(frequency, 48000), std::pow(10, 0.3), 1e-6);

    // An all-pass lets everything through; what it adds is what it turns round.
    equalizer.bands.points[3].type = FilterType::AllPass;
    equalizer.UpdateFilters();
    ASSERT_EQ(equalizer.GetSections().size(), 1u);
    // Far below its centre an all-pass returns its input, so the difference between the two is
    // near 0. At the centre it returns the input negated, and the difference is 1 - (-1) = 2.
    EXPECT_LT(equalizer.GetSections()[0].GetMagnitude(20, 48000), 0.06);
    EXPECT_NEAR(equalizer.GetSections()[0].GetMagnitude(frequency, 48000), 2, 1e-6);
}

TEST(Equalizer, KeepsItsBandsInDocuments) {
    YEqualizerProcessor first;
    first.lowCut = 2;
    first.lowCutType = YHighPassType{3};
    YBandPoint& band = first.bands.points[2];
    band.enabled = true;
    band.y = -4;
    band.width = 0.25;
    band.type = FilterType::Notch;
    band.order = 2;
    band.harmonicsOn[15] = false;
    YXMLItem item;
    YXMLArchive save(item, YXMLArchive::Mode::Save);
    first.Serialize(save);
    // The type is stored by its name, with 12 dB per octave for each step: 3 * 12 = 36.
    EXPECT_EQ(item.GetAttribute(u"HighPassType"), YString(u"HP 36"));

    YEqualizerProcessor second;
    // Differs from the stored 2, so the check below shows that loading replaces it.
    second.lowCut = 1.5;
    YXMLArchive load(item, YXMLArchive::Mode::Load);
    second.Serialize(load);
    const YBandPoint& loaded = second.bands.points[2];
    EXPECT_TRUE(loaded.enabled && !loaded.harmonicsOn[15] && loaded.type == FilterType::Notch);
    EXPECT_NEAR(loaded.width, 0.25, 1e-6);
    EXPECT_EQ(second.lowCut, 2);

    // What somebody has tampered with stays within its limits.
    YXMLItem* point = item.FindSubItem(u"Graph")->FindSubItem(u"point");
    // The first point is the first band, and the archive reads the changed item when it is used
    // again. The order is held at 9, and a Q above 20 ends at width 0 instead of below it.
    point->SetAttribute(u"Order", u"1000000");
    point->SetAttribute(u"type", u"LowPass");
    point->SetAttribute(u"enabled", u"1");
    point->SetAttribute(u"q", u"39.95");
    second.Serialize(load);
    EXPECT_EQ(second.bands.points[0].order, 9);
    EXPECT_EQ(second.bands.points[0].width, 0);
}
