/*
 * Checks filter designs in two ways: by the gain computed from their coefficients and by the sound
 * that comes out of them. A single Filter is designed by type, while the cascades build steeper
 * cuts or a weighting curve from several sections. Designs hold no signal; the caller passes the
 * state to Process and keeps it from block to block. One test ties both ways together by measuring
 * a filtered cosine against the computed gain.
 */
#include "signal/YAudioFilters.h"

#include <gmock/gmock.h>

#include <cmath>

#include "signal/Signals.h"
#include "signal/YIIRCascade.h"

using YAudioFilters::Filter;
using YAudioFilters::FilterType;

static double ToDecibels(double magnitude) { return 20 * std::log10(magnitude); }

TEST(AudioFilters, ReachTheirGainWhereTheyShould) {
    // Half the power: 20 * log10(sqrt(0.5)).
    constexpr double rootHalf = -3.0103;
    struct {
        FilterType type;
        double q, frequency, decibels, tolerance;
    } cases[] = {
        {FilterType::Peak, 2, 1000, 6, 1e-9},
        {FilterType::Peak, 2, 1, 0, 1e-3},
        {FilterType::LowShelf, 0.7071, 1, 6, 1e-3},
        {FilterType::LowShelf, 0.7071, 1000, 3, 1e-3},
        {FilterType::LowShelf, 0.7071, 23999, 0, 1e-3},
        {FilterType::HighShelf, 0.7071, 1, 0, 1e-3},
        {FilterType::HighShelf, 0.7071, 1000, 3, 1e-3},
        {FilterType::HighShelf, 0.7071, 23999, 6, 1e-3},
        {FilterType::LowPass, 2, 1000, 6.0206, 1e-4},  // the gain at the corner is Q
        {FilterType::LowPass, 2, 1, 0, 1e-3},
        {FilterType::HighPass, 0.5, 1000, -6.0206, 1e-4},
        {FilterType::HighPass, 0.5, 23999, 0, 1e-3},
        {FilterType::HighPass, 0.7071, 10, -80, 0.1},  // two decades at 12 dB per octave
        {FilterType::LowPass6, 1, 1, 0, 1e-3},
        {FilterType::LowPass6, 1, 1000, rootHalf, 0.05},
        {FilterType::HighPass6, 1, 1000, rootHalf, 0.05},
        {FilterType::HighPass6, 1, 23999, 0, 1e-3},
        {FilterType::BandPass, 4, 1000, 0, 1e-9},
        {FilterType::BandPass, 1, 10, -40, 0.05},
        {FilterType::Notch, 4, 10, 0, 1e-3},
        {FilterType::AllPass, 1, 700, 0, 1e-9},
        {FilterType::AllPass6, 1, 3000, 0, 1e-9},
    };
    // The designs share a gain of 6 dB and a corner of 1000 Hz. Peaks reach the full gain there,
    // shelves half of it, 3 dB, and the other types must ignore it. The frequencies 1 and 23999 Hz
    // stand for the two ends of the range, just inside 0 and half the rate.
    for (const auto& [type, q, frequency, decibels, tolerance] : cases) {
        Filter filter;
        filter.Design(type, 6, 1000, 48000, q);
        EXPECT_NEAR(ToDecibels(filter.GetMagnitude(frequency, 48000)), decibels, tolerance)
            << "type " << static_cast<int>(type) << " at " << frequency << " Hz";
    }
    Filter notch;
    notch.Design(FilterType::Notch, 0, 1000, 48000, 4);
    // Compared as a plain factor, because the decibels of a gain near 0 run towards minus
    // infinity.
    EXPECT_LT(notch.GetMagnitude(1000, 48000), 1e-9);
}

TEST(AudioFilters, LetEverythingPassAboveHalfTheRate) {
    // Count has to stay the last enumerator, or the types after it would go untested.
    for (int type = 0; type < static_cast<int>(FilterType::Count); type++)
        for (const double corner : {11025.0, 12000.0, 20000.0, 30000.0}) {
            Filter filter;
            filter.Design(static_cast<FilterType>(type), 6, corner, 22050, 0.7);
            std::vector<float> samples = MakeCosine(22050, 440, 22050);
            const std::vector<float> before = samples;
            YIIRFilterState{}.Process(filter, samples, samples);
            // Exact equality asks for a filter that hands samples through untouched, even for a
            // peak with 6 dB; a gain of nearly 1 would not do.
            EXPECT_EQ(samples, before) << "type " << type << " at " << corner << " Hz";
        }
}

TEST(AudioFilters, AnUnknownTypeChangesNothing) {
    Filter filter;
    filter.Design(FilterType::Peak, 6, 1000, 48000, 1);
    // The type has to be rejected before anything is stored: afterwards the frequency is still
    // 1000, not 500, and the peak still gives 6 dB.
    EXPECT_THROW(filter.Design(FilterType::Count, 0, 500, 48000, 1), YException);
    EXPECT_EQ(filter.GetFrequency(), 1000);
    EXPECT_NEAR(ToDecibels(filter.GetMagnitude(1000, 48000)), 6, 1e-9);
}

// The slope is the number of sections, each worth 12 dB per octave or 40 dB per decade. A slope of
// 3 thus gives -120 dB at 100 Hz, a decade below the corner. The sections need different Q values,
// since equal ones of -3 dB each would add up at the corner.
TEST(AudioFilters, CutsAreSteepAndMeetAtTheCorner) {
    for (int slope = 1; slope <= 10; slope++) {
        YIIRCascadeLarge cascade;
        cascade.DesignHighCut(1000, 48000, slope);
        EXPECT_EQ(cascade.GetSections().size(), static_cast<size_t>(slope));
        EXPECT_NEAR(ToDecibels(cascade.GetMagnitude(1000, 48000)), -3.0103, 1e-4) << slope;
        cascade.DesignLowCut(1000, 48000, slope);
        EXPECT_NEAR(ToDecibels(cascade.GetMagnitude(1000, 48000)), -3.0103, 1e-4) << slope;
        EXPECT_NEAR(ToDecibels(cascade.GetMagnitude(100, 48000)), -40 * slope, 0.2 * slope) << slope;
    }
    YIIRCascadeLarge gentle;
    // A slope of 0 still makes one section, but a gentler one: -40 dB two decades below the corner
    // is 6 dB per octave.
    gentle.DesignLowCut(1000, 48000, 0);
    EXPECT_EQ(gentle.GetSections().size(), 1u);
    EXPECT_NEAR(ToDecibels(gentle.GetMagnitude(10, 48000)), -40, 0.6);
}

TEST(AudioFilters, WeightingLiftsTheTrebleAndCutsTheBass) {
    // A double pole at 38.05 Hz takes 1 + (38.05 / f)² away; the analogue shelf gives 0.67 dB at 1 kHz.
    YIIRCascadeSmall weighting;
    weighting.DesignWeighting(48000);
    // At 20 Hz the pole leaves 1 / (1 + 3.62), about -13.3 dB; at 100 Hz it takes little more than
    // 1 dB. Higher up the shelf prevails.
    struct {
        double frequency, decibels;
    } cases[] = {{20, -13.25}, {100, -1.13}, {1000, 0.70}, {10000, 4.04}};
    for (const auto& [frequency, decibels] : cases)
        EXPECT_NEAR(ToDecibels(weighting.GetMagnitude(frequency, 48000)), decibels, 0.05) << frequency << " Hz";
}

TEST(AudioFilters, SoundGetsTheGainOfTheCascade) {
    YIIRCascadeLarge cascade;
    cascade.DesignHighCut(2000, 48000, 3);
    for (double frequency : {500.0, 2000.0, 4000.0}) {
        // Fresh states for each tone, so that the ringing of the one before does not reach the
        // measurement.
        YIIRFilterBank10 states{};
        std::vector<float> samples = MakeCosine(9600, frequency, 48000);
        // 77 does not divide 9600, so the last block has 52 samples and the states must carry over
        // between blocks.
        ForEachBlock(9600, 77, [&](int start, int count) {
            const std::span<float> block = std::span(samples).subspan(start, count);
            cascade.Process(states, block, block);
        });
        double energy = 0;  // of whole periods, after the filter has settled
        // These 4800 samples hold 50, 200 or 400 periods. Over whole periods a cosine of amplitude
        // A has the energy A² * 2400, so the root below gives A itself.
        for (int i = 4800; i < 9600; i++)
            energy += samples[i] * samples[i];
        EXPECT_NEAR(std::sqrt(energy / 2400), cascade.GetMagnitude(frequency, 48000), 1e-5) << frequency << " Hz";
    }
}

TEST(AudioFilters, WithoutSectionsTheDestinationStays) {
    YIIRFilterBank10 states{};
    std::vector<float> out = {3, 4};
    // An empty cascade does not even copy its source, so a caller that needs the sound in another
    // array must copy it.
    YIIRCascadeLarge().Process(states, {{1, 2}}, out);
    EXPECT_THAT(out, testing::ElementsAre(3, 4));
}

TEST(AudioFilters, TypesAreNamedWithTheirSlope) {
    struct {
        FilterType type;
        // The order multiplies the slope of the type: 3 * 6 = 18 dB for HighPass6, 1 * 12 for
        // LowPass. A peak shows no slope, whatever its order.
        int order;
        const char16_t* text;
    } cases[] = {{FilterType::Peak, 4, u"Peak"},
                 {FilterType::LowPass, 1, u"Low-pass (12 dB/oct)"},
                 {FilterType::HighPass6, 3, u"High-pass (18 dB/oct)"},
                 {FilterType::AllPass6, 2, u"All-pass (12 dB/oct)"}};
    for (const auto& [type, order, text] : cases)
        EXPECT_EQ(YFilterTypeText(type, order, u" "), text);
    // Parsing ignores upper and lower case, and an unknown name falls back to Peak instead of
    // failing.
    EXPECT_EQ(YEnumParse<FilterType>(u"highpass6"), FilterType::HighPass6);
    EXPECT_EQ(YEnumParse<FilterType>(u"something else"), FilterType::Peak);
}
