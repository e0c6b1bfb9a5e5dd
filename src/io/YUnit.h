#pragma once

#include <optional>

#include "core/YString.h"

// How a number is shown with its unit and read back. Each unit understands every text that it shows; a bare number
// counts in the unit that people see.
struct YUnit {
    YString (*show)(double value);
    std::optional<double> (*read)(const YString& text);  // nothing when the text holds no value

    static const YUnit Percent;          // a fraction; 1 is "100.0%"
    static const YUnit TimeMs;           // seconds, shown in milliseconds
    static const YUnit Decibels;         // linear amplitude; 0 is "silence"
    static const YUnit SquaredDecibels;  // square root of a linear amplitude
    static const YUnit Hertz;
    static const YUnit Log10Hertz;
    static const YUnit Pan;      // -1 left to 1 right
    static const YUnit Degrees;  // turns
    static const YUnit Note;     // MIDI note number; 60 is "C5"
    static const YUnit Shape;    // position between the signal generator's shapes, 0 to 15
};

std::optional<double> YReadNumber(const YString& text);  // at its start, with a point or a comma
std::optional<bool> YReadSwitch(const YString& text);    // "On", "Off" or a number

// The texts behind the units, for graphs and meters.
YString YFormatPercent(double fraction);
YString YFormatTimeMs(double seconds);
YString YFormatDecibels(double amplitude);
YString YFormatDecibelsNoUnit(double amplitude);
YString YFormatFrequency(double hertz);
YString YFormatFrequencyFromLog10(double log10OfHertz);
YString YFormatNoteWithCents(double hertz);  // "A4 (0 cents)"; empty for what is no frequency
YString YFormatPan(double pan);
YString YFormatDegrees(double turns);
YString YFormatNote(int note);
YString YFormatShapeMix(double position);

inline constexpr std::u16string_view YSignalShapeNames[] = {
    u"Exponencial",    u"Triangle",     u"Sine power 8",     u"Sine power 4", u"Sine square", u"Sine", u"Harmonics",
    u"More harmonics", u"Disharmonics", u"Sine square root", u"Sine 4-root",  u"Rectangle",   u"Saw",  u"Full saw",
    u"Noise",          u"Mess",
};
