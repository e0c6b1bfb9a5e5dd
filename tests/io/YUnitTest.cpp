/*
 * Checks the conversions between numbers and the text that edit fields show. In a YUnit, show
 * formats a value and read gives a value back, or nothing when it cannot make sense of the text.
 * One test sends values through both and back, one gives read the spellings that people type, and
 * one compares the YFormat functions with exact strings.
 */
#include "io/YUnit.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/YStringList.h"

// Confirming an edit field without a change must not change the value.
TEST(Unit, ReadsBackWhatItShows) {
    struct {
        const char* name;
        const YUnit& unit;
        double minimum, maximum;
        // Mostly half a step of the last digit, as a fixed amount or as a share of the value.
        // Decibels with one decimal may be off by 0.05 dB, a factor of 10^(0.05/20) = 1.0058,
        // hence 0.006. Pan drops its fraction instead of rounding, so it needs a whole percent,
        // 0.01.
        double absolute, relative;  // what the printed digits leave open
    } cases[] = {
        {"percent", YUnit::Percent, -1, 2, 0.0005, 0}, {"time", YUnit::TimeMs, 0, 10, 0.0005, 0},
        {"decibels", YUnit::Decibels, 0, 4, 0, 0.006}, {"squared decibels", YUnit::SquaredDecibels, 0, 2, 0, 0.003},
        {"hertz", YUnit::Hertz, 0.1, 20000, 0, 0.005}, {"logarithm of hertz", YUnit::Log10Hertz, 1.3, 4.3, 0.0022, 0},
        {"pan", YUnit::Pan, -1, 1, 0.01, 0},           {"degrees", YUnit::Degrees, -1, 1, 0.5 / 360, 0},
        {"note", YUnit::Note, 0, 127, 0.5, 0},         {"shape", YUnit::Shape, 0, 15, 0.005, 0},
    };
    for (const auto& [name, unit, minimum, maximum, absolute, relative] : cases) {
        for (int i = 0; i <= 1000; i++) {
            const double value = minimum + (maximum - minimum) * i / 1000;
            const YString text = unit.show(value);
            const auto read = unit.read(text);
            ASSERT_TRUE(read) << name << ": " << text;
            ASSERT_NEAR(*read, value, absolute + relative * std::abs(value) + 1e-9) << name << ": " << text;
            // The first round may lose digits but the second may not, or confirming a field again
            // and again would move the value.
            ASSERT_NEAR(*unit.read(unit.show(*read)), *read, 1e-9) << name << " drifts from " << text;
        }
    }
}

TEST(Unit, ReadsWhatPeopleType) {
    struct {
        const YUnit& unit;
        YString text;
        // Times are held in seconds and degrees in turns, so a bare 250 means milliseconds and
        // gives 0.25, as does 90 degrees. A mix of shapes is a position between neighbours: 25% of
        // the second one gives 5.25. SquaredDecibels divides by 40 where Decibels divides by 20,
        // so -12 dB gives 10^(-12/40) = 0.501187.
        double value;
    } cases[] = {
        {YUnit::Hertz, u"12.5 kHz", 12500},
        {YUnit::Hertz, u"440", 440},
        {YUnit::Pan, u"30% left", -0.3},
        {YUnit::Pan, u"-30", -0.3},
        {YUnit::Pan, u"Center", 0},
        {YUnit::Decibels, u"silence", 0},
        {YUnit::Decibels, u"-6", 0.501187},
        {YUnit::SquaredDecibels, u"-12 dB", 0.501187},
        {YUnit::Decibels, u"-2,5 dB", 0.749894},
        {YUnit::Percent, u",5", 0.005},
        {YUnit::Percent, u"1,500.0", 0.01},
        {YUnit::TimeMs, u"250", 0.25},
        {YUnit::TimeMs, u"1 s", 1},
        {YUnit::TimeMs, u"0,5 sec", 0.5},
        {YUnit::TimeMs, u"20 msec", 0.02},
        {YUnit::TimeMs, u"50000us", 0.05},
        {YUnit::TimeMs, u"50000 \u00b5s", 0.05},
        {YUnit::TimeMs, u"50000 \u03bcs", 0.05},
        {YUnit::Degrees, u"90", 0.25},
        {YUnit::Note, u"c#5", 61},
        {YUnit::Note, u"61", 61},
        {YUnit::Shape, u"75% Sine, 25% Harmonics", 5.25},
        {YUnit::Shape, u"noise", 14},
    };
    // A refused text becomes -1e9, far from the expected values, so it fails the comparison and
    // the loop goes on.
    for (const auto& [unit, text, value] : cases)
        EXPECT_NEAR(unit.read(text).value_or(-1e9), value, 1e-5) << text;
    // Common number parsers such as strtod accept nan, which would then spread through all later
    // arithmetic.
    for (const YUnit* unit : {&YUnit::Percent, &YUnit::Decibels, &YUnit::Hertz, &YUnit::Pan, &YUnit::Note})
        for (const YString& text : YStringList{u"", u"loud", u"nan", u"-"})
            EXPECT_FALSE(unit->read(text)) << text;
    // Zero hertz has no finite logarithm to return.
    EXPECT_FALSE(YUnit::Log10Hertz.read(u"0 Hz"));
}

TEST(Unit, ShowsAsManyDigitsAsMatter) {
    struct {
        // Pan cuts -0.999 down to 99%, yet 0.29 * 100 is 28.999999999999996 as a double and must
        // still show 29%. 450 Hz lies 1200 * log2(450 / 440) = 38.9 cents above A4. Shapes beyond
        // either end show the first or the last name.
        YString shown, expected;
    } cases[] = {
        {YFormatPercent(0.005), u"0.50%"},
        {YFormatPercent(0.5), u"50.0%"},
        {YFormatDecibels(1), u"0.00 dB"},
        {YFormatDecibels(10), u"20.0 dB"},
        {YFormatDecibelsNoUnit(0.5), u"-6.02"},
        {YFormatDecibels(5e-51), u"silence"},
        {YFormatFrequency(0.000001), u"0 Hz"},
        {YFormatFrequency(0.5), u"0.5000 Hz"},
        {YFormatFrequency(-50), u"-50.0 Hz"},
        {YFormatFrequency(999.5), u"1000 Hz"},
        {YFormatFrequency(10000), u"10.0 kHz"},
        {YFormatNoteWithCents(440), u"A4 (0 cents)"},
        {YFormatNoteWithCents(450), u"A4 (+39 cents)"},
        {YFormatNoteWithCents(0), u""},
        {YFormatNote(60), u"C5"},
        {YFormatPan(0.004), u"0% right"},
        {YFormatPan(-0.999), u"99% left"},
        {YFormatPan(0.29), u"29% right"},
        {YFormatDegrees(0), u"0\u00b0 (0%)"},
        {YFormatDegrees(0.25), u"90\u00b0 (25.0%)"},
        {YFormatShapeMix(-3), u"Exponencial"},
        {YFormatShapeMix(2.996), u"Sine power 4"},
        {YFormatShapeMix(99), u"Mess"},
        {YFormatTimeMs(0.00005), u"0.050 ms"},
        {YFormatTimeMs(0.0005), u"0.50 ms"},
        {YFormatTimeMs(0.005), u"5.0 ms"},
        {YFormatTimeMs(0.0125), u"13 ms"},
    };
    for (const auto& [shown, expected] : cases)
        EXPECT_EQ(shown, expected);
}
