/*
 * Checks how the fields of the bands become parameters of a host and come back. Each band has a
 * block of kProperties places, so a place is the band's index times that number plus the property.
 * Values travel as positions from 0 to 1: SetParameter writes one into the band, and
 * SendBandAutomation reports to the plugin what was changed elsewhere. While a ramp runs, the
 * filters move and the band keeps the value that was set.
 */
#include "sixbands/YEqualizerAutomation.h"

#include <gmock/gmock.h>

#include <cmath>

#include "plugin/FakePlugin.h"
#include "sixbands/YEqualizerProcessor.h"

namespace {

class Plugin : public FakePlugin {
public:
    void SendAutomation(int index, double position) override { sent.emplace_back(index, position); }
    std::vector<std::pair<int, double>> sent;
};

// The automation is built from the three members above it, so it has to stay the last one.
class EqualizerAutomation : public testing::Test {
protected:
    Plugin plugin;
    YLock lock;
    YEqualizerProcessor equalizer;
    YEqualizerAutomation automation{plugin, equalizer, lock};
};

}  // namespace

TEST_F(EqualizerAutomation, ShowsAndReadsEachProperty) {
    struct {
        int place;  // in the second band
        // Gain runs from -24 to 24 dB, so 0.625 means 0.625 * 48 - 24 = 6 dB. Low-pass is type 3
        // and notch, the last, type 8, hence 3 / 8 = 0.375 and 1.
        double position;
        std::u16string_view name;
        std::u16string_view text;
    } cases[] = {
        {0, 1, u"Enable", u"On"},
        {1, 1, u"Frequency", u"20.0 kHz"},
        {2, 0.625, u"Gain", u"+6.00 dB"},
        {3, 0, u"Q", u"20.000000"},
        {4, 0.375, u"Type", u"Low-pass (12 dB/oct)"},
        {4, 1, u"Type", u"Notch"},
        {5, 0.25, u"Harmonics", u"-50.0%"},
        {6, 11 / 47.0, u"Harmonics semitones", u"12.00"},
    };
    for (const auto& [property, position, name, text] : cases) {
        const int place = YEqualizerAutomation::kProperties + property;
        EXPECT_EQ(automation.GetParameterID(place), u"Equalizer band 2 - " + YString(name) + u" 2");
        EXPECT_EQ(automation.GetParameterValueNameFrom01(place, position), YString(text));
        // A text that cannot be parsed becomes -1, which is far from any position in the table and
        // fails the check.
        EXPECT_NEAR(automation.ParseParameterValueName(place, YString(text)).value_or(-1), position, 1e-6);
        automation.SetParameter(place, position);
        EXPECT_NEAR(automation.GetParameter(place), position, 1e-12) << place;
    }
    // Band 4 is on from the start and the first row has switched on band 2, which makes two
    // sections.
    EXPECT_EQ(equalizer.GetSections().size(), 2u) << "the filters follow";
}

TEST_F(EqualizerAutomation, AnswersWhateverPositionAHostAsksFor) {
    plugin.AddAutomationAdapter(std::make_unique<YEqualizerAutomation>(plugin, equalizer, lock));
    plugin.AssignParameterIndices();
    // The bare property number is the parameter of the first band, whose block begins at 0.
    constexpr int type = YEqualizerAutomation::FilterType;
    // Positions beyond the ends count as the ends, 0 for the peak and 1 for the notch, while NaN
    // gets an empty text.
    for (const auto& [position, text] : {std::pair(-1.0, u"Peak"), {2.0, u"Notch"}, {NAN, u""}})
        EXPECT_EQ(plugin.GetParameterValueNameFrom01(type, position), text) << position;
}

TEST_F(EqualizerAutomation, TellsTheHostOnlyWhatChanged) {
    automation.SetFirstIndex(100);
    automation.SendBandAutomation(1);
    EXPECT_THAT(plugin.sent, testing::IsEmpty());
    equalizer.bands.points[1].y = 12;
    equalizer.bands.points[1].enabled = true;
    // Limited to the gain, this sends 100 + 7 + 2 = 109 with (12 + 24) / 48 = 0.75. The call for
    // the whole band then finds just the switch, 107, still unreported.
    automation.SendBandAutomation(1, YEqualizerAutomation::Gain, YEqualizerAutomation::Gain);
    automation.SendBandAutomation(1);
    EXPECT_THAT(plugin.sent, testing::ElementsAre(std::pair(109, 0.75), std::pair(107, 1.0)));

    // What the host has moved or loaded itself is known to it. So it hears when a hand brings the old value back.
    double& gain = equalizer.bands.points[1].y;
    const std::function<void()> changes[] = {[&] { automation.SetParameter(9, 0.25); },
                                             [&] {
                                                 gain = -12;
                                                 automation.OnStateLoaded();
                                             }};
    // After either change the host knows of -12 dB, so 12 dB must be sent again although 0.75 was
    // also the last value sent. Index 9 in SetParameter is counted without the first index of 100.
    for (const auto& change : changes) {
        plugin.sent.clear();
        change();
        automation.SendBandAutomation(1);
        EXPECT_THAT(plugin.sent, testing::IsEmpty());
        gain = 12;
        automation.SendBandAutomation(1);
        EXPECT_THAT(plugin.sent, testing::ElementsAre(std::pair(109, 0.75)));
    }
}

TEST_F(EqualizerAutomation, LeadsTheFiltersAndKeepsWhatAHandDoesMeanwhile) {
    constexpr int kGain = 3 * YEqualizerAutomation::kProperties + YEqualizerAutomation::Gain;  // of the one that is on
    YBandPoint& band = equalizer.bands.points[3];
    const auto getHeard = [&] { return equalizer.GetSections()[0].GetGain(); };
    automation.SetParameter(kGain, 0.75);
    for (const auto& [position, gain] : {std::pair(0.5, 0.0), {0.625, 6.0}}) {
        // The filters pass through 0 and 6 dB while the band already holds its target of 12 dB.
        automation.SetRampPosition(kGain, position);
        EXPECT_EQ(getHeard(), gain);
        EXPECT_EQ(automation.GetParameter(kGain), 0.75);
    }
    band.y = -6;
    band.width = 0;
    // The end of the ramp takes the filters to what the band holds by now, not to the target of 12
    // dB. So the -6 dB written meanwhile count, and so does the width of 0, which is a Q of 20.
    automation.EndRamp(kGain);
    EXPECT_EQ(getHeard(), -6);
    EXPECT_EQ(equalizer.GetSections()[0].GetQ(), 20);
}
