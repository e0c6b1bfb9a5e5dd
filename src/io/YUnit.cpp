/*
 * Turns numbers into texts with a unit and such texts back into numbers. Each YUnit pairs a
 * formatter with a reader that undoes its scaling, so a value survives the round trip except for
 * the decimals that the text drops. The readers look for words or letters of the unit to choose a
 * scale and leave the digits to YReadNumber. An empty optional means that the text held no value,
 * which callers must tell apart from 0.
 */
#include "io/YUnit.h"

#include <algorithm>
#include <cmath>

#include "core/YStringFormatRef.h"
#include "core/YStringScanRef.h"

namespace {

constexpr std::u16string_view kNoteNames[] = {u"C",  u"C#", u"D",  u"D#", u"E",  u"F",
                                              u"F#", u"G",  u"G#", u"A",  u"A#", u"B"};
constexpr std::u16string_view kSilence = u"silence";
constexpr std::u16string_view kCenter = u"center";
constexpr double kMinFrequency = 0.00001;  // shown as "0 Hz"

bool IsNearZero(double value) { return std::abs(value) < 1e-50; }
double RoundHalfUp(double value) { return std::floor(value + 0.5); }
YString Decimals(double value, int decimals) { return YString::FromDouble(value, decimals); }
YString Rounded(double value) { return Decimals(RoundHalfUp(value), 0); }

std::optional<double> ReadScaled(const YString& text, double scale) {
    const auto number = YReadNumber(text);
    return number ? std::optional(*number * scale) : std::nullopt;
}

std::optional<double> ReadPercent(const YString& text) { return ReadScaled(text, 0.01); }
std::optional<double> ReadTimeMs(const YString& text) {
    const auto has = [&](std::u16string_view unit) { return text.FindNoCase(unit) >= 0; };
    // Microseconds come first, because "us" has an "s" and no "m" and would pass for seconds
    // below.
    if (has(u"us") || has(u"micro") || has(u"\u00b5") || has(u"\u03bc"))  // there are two signs for it
        return ReadScaled(text, 1e-6);
    // "2 s" gives 2, while "2 ms" and a bare "2" give 0.002.
    return ReadScaled(text, has(u"s") && !has(u"m") ? 1 : 0.001);
}
std::optional<double> ReadDegrees(const YString& text) { return ReadScaled(text, 1 / 360.0); }

std::optional<double> ReadDecibels(const YString& text) {
    if (YSameName(text.TrimmedCopy(), kSilence))
        return 0;
    const auto decibels = YReadNumber(text);
    // Amplitude is 10 to the power of dB / 20, so "-20 dB" gives 0.1.
    return decibels ? std::optional(std::pow(10, *decibels * 0.05)) : std::nullopt;
}

// The value is the root of the amplitude: 0.5 stands for 0.25 and shows as "-12.0 dB". The reader
// takes the root again.
YString ShowSquaredDecibels(double value) { return YFormatDecibels(value * value); }

std::optional<double> ReadSquaredDecibels(const YString& text) {
    const auto amplitude = ReadDecibels(text);
    return amplitude ? std::optional(std::sqrt(*amplitude)) : std::nullopt;
}

std::optional<double> ReadFrequency(const YString& text) {
    return ReadScaled(text, text.FindNoCase(u"k") >= 0 ? 1000 : 1);
}

std::optional<double> ReadLog10Frequency(const YString& text) {
    const auto hertz = ReadFrequency(text);
    // Zero and negative hertz have no logarithm, so they count as no value instead of yielding an
    // infinity or NaN.
    return hertz && *hertz > 0 ? std::optional(std::log10(*hertz)) : std::nullopt;
}

std::optional<double> ReadPan(const YString& text) {
    if (YSameName(text.TrimmedCopy(), kCenter))
        return 0;
    const auto pan = ReadPercent(text);
    // The sign comes from the word: "30% left" gives -0.3, and "-30% left" gives the same. Without
    // "left" the number keeps its own sign.
    return pan && text.FindNoCase(u"left") >= 0 ? std::optional(-std::abs(*pan)) : pan;
}

// The limits keep the cast to int in range, and -1 makes YFormatNote return an empty text.
YString ShowNote(double note) { return YFormatNote(static_cast<int>(std::clamp(RoundHalfUp(note), -1.0, 1e6))); }

// Splits the text at its first digit: "C#5" gives the name "C#" and the octave 5, so 5 * 12 + 1 =
// 61. The whole name has to match, which keeps "C" apart from "C#". A bare "60" has an empty name,
// matches no note and is read as the note number itself.
std::optional<double> ReadNote(const YString& text) {
    const YString name = text.TrimmedCopy();
    const int digits = static_cast<int>(std::min(name.View().find_first_of(u"0123456789"), name.View().size()));
    const auto number = YReadNumber(name.Mid(digits, name.GetLength()));
    for (int semitone = 0; number && semitone < 12; semitone++)
        if (YSameName(name.Mid(0, digits), kNoteNames[semitone]))
            return *number * 12 + semitone;
    return YReadNumber(name);
}

std::optional<double> FindShape(std::u16string_view name) {
    for (size_t i = 0; i < std::size(YSignalShapeNames); i++)
        if (YSameName(name, YSignalShapeNames[i]))
            return static_cast<double>(i);
    return {};
}

std::optional<double> ReadShape(const YString& text) {
    if (const auto shape = FindShape(text.TrimmedCopy()))
        return shape;
    double firstPercent = 0;
    double nextPercent = 0;
    YString firstName;
    YString nextName;
    YStringScanRef scan(u"{0}% {1}, {2}% {3}", text);
    scan.ReadDouble(firstPercent).ReadString(firstName).ReadDouble(nextPercent).ReadString(nextName);
    const auto first = FindShape(firstName);
    return first ? std::optional(*first + nextPercent * 0.01) : YReadNumber(text);
}

}  // namespace

std::optional<double> YReadNumber(const YString& text) {
    const std::u16string_view view = text;
    size_t at = std::min(view.find_first_not_of(u" \t"), view.size());
    if (at < view.size() && (view[at] == u'-' || view[at] == u'+'))
        at++;
    // Half of the world writes "2,5".
    const size_t comma = view.find(u'.') == view.npos ? view.find(u',') : view.npos;
    // Lets ".5" and ",5" through as well as "0.5". A comma counts only if the text has no point at
    // all, so the one in "1,234.5" is not taken for a decimal sign.
    if (at < view.size() && (view[at] == u'.' || at == comma))
        at++;
    // Demands a digit here, so that a word gives nothing rather than some number.
    if (at >= view.size() || view[at] < u'0' || view[at] > u'9')
        return {};
    std::u16string written(view);
    if (comma != view.npos)
        written[comma] = u'.';
    const double number = YString(written).ToDouble();
    return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<bool> YReadSwitch(const YString& text) {
    const YString word = text.TrimmedCopy();
    if (YSameName(word, u"On") || YSameName(word, u"Off"))
        return YSameName(word, u"On");
    const std::optional<double> number = YReadNumber(word);
    // Any number but 0 means on; a text that is neither a switch word nor a number gives nothing.
    return number ? std::optional(*number != 0) : std::nullopt;
}

// constinit has these pairs ready before any dynamic initialization, so global objects in other
// files can point to them.
constinit const YUnit YUnit::Percent = {YFormatPercent, ReadPercent};
constinit const YUnit YUnit::TimeMs = {YFormatTimeMs, ReadTimeMs};
constinit const YUnit YUnit::Decibels = {YFormatDecibels, ReadDecibels};
constinit const YUnit YUnit::SquaredDecibels = {ShowSquaredDecibels, ReadSquaredDecibels};
constinit const YUnit YUnit::Hertz = {YFormatFrequency, ReadFrequency};
constinit const YUnit YUnit::Log10Hertz = {YFormatFrequencyFromLog10, ReadLog10Frequency};
constinit const YUnit YUnit::Pan = {YFormatPan, ReadPan};
constinit const YUnit YUnit::Degrees = {YFormatDegrees, ReadDegrees};
constinit const YUnit YUnit::Note = {ShowNote, ReadNote};
constinit const YUnit YUnit::Shape = {YFormatShapeMix, ReadShape};

// Small shares get a second decimal: 0.005 shows as "0.50%", 0.5 as "50.0%".
YString YFormatPercent(double fraction) { return Decimals(fraction * 100, std::abs(fraction) < 0.01 ? 2 : 1) + u"%"; }

YString YFormatTimeMs(double seconds) {
    const double size = std::abs(seconds);
    const double milliseconds = seconds * 1000;
    if (IsNearZero(seconds))
        return u"0 ms";
    if (size >= 0.01)
        return Rounded(milliseconds) + u" ms";
    // The smaller the time, the more decimals: 0.0025 s shows as "2.5 ms", 0.00005 s as "0.050
    // ms".
    return Decimals(milliseconds, size < 0.0001 ? 3 : size < 0.001 ? 2 : 1) + u" ms";
}

YString YFormatDecibelsNoUnit(double amplitude) {
    if (IsNearZero(amplitude))
        return YString::FromConstant(kSilence);
    // The sign of the amplitude is dropped, as a logarithm needs a positive number; 0.5 and -0.5
    // both give -6.02.
    const double decibels = 20 * std::log10(std::abs(amplitude));
    return Decimals(decibels, std::abs(decibels) < 10 ? 2 : 1);
}

YString YFormatDecibels(double amplitude) {
    const YString number = YFormatDecibelsNoUnit(amplitude);
    return IsNearZero(amplitude) ? number : number + u" dB";
}

// Keeps about the same precision at any size: 15000 shows as "15.0 kHz", 440 as "440 Hz", 50 as
// "50.0 Hz" and 5 as "5.00 Hz".
YString YFormatFrequency(double hertz) {
    const double size = std::abs(hertz);
    if (size < kMinFrequency)
        return u"0 Hz";
    if (size >= 10000)
        return Decimals(hertz * 0.001, 1) + u" kHz";
    if (size >= 100)
        return Rounded(hertz) + u" Hz";
    return Decimals(hertz, size < 1 ? 4 : size < 10 ? 2 : 1) + u" Hz";
}

YString YFormatFrequencyFromLog10(double log10OfHertz) { return YFormatFrequency(std::pow(10, log10OfHertz)); }

// Names the note of 440 Hz A4, as tuners do; the same note counts as 69 in MIDI, which YFormatNote calls A5.
YString YFormatNoteWithCents(double hertz) {
    // 57 is 4 * 12 + 9, the A of octave 4. 450 Hz gives about 57.39, which is A4 and 39 cents.
    const double note = 12 * std::log2(hertz / 440) + 57;
    // 0 Hz gives minus infinity and a negative frequency NaN; neither may reach the casts to int
    // below.
    if (!std::isfinite(note) || note < -1200)
        return {};
    const double nearest = RoundHalfUp(note);
    // Rounds down where an int division would round towards 0: note -1 becomes octave -1 and
    // semitone 11, not semitone -1, which would lie outside the table.
    const int octave = static_cast<int>(std::floor(nearest / 12));
    const int semitone = static_cast<int>(nearest) - octave * 12;
    return YFormat(u"{0}{1} ({2+} cents)", kNoteNames[semitone], octave,
                   static_cast<int>(RoundHalfUp((note - nearest) * 100)));
}

YString YFormatPan(double pan) {
    if (IsNearZero(pan))
        return YString::FromConstant(kCenter);
    constexpr double kTolerance = 1e-5;  // 0.29 is a little less than 29 % in binary
    // Cuts off instead of rounding: 0.299 shows as "29% right".
    return Decimals(std::floor(std::abs(pan) * 100 + kTolerance), 0) + (pan < 0 ? u"% left" : u"% right");
}

YString YFormatDegrees(double turns) {
    if (IsNearZero(turns))
        return u"0\u00b0 (0%)";
    // The degrees stand first because the reader takes the first number: 0.25 shows as 90 and
    // 25.0%, and 90 / 360 gives 0.25 again.
    return Rounded(turns * 360) + u"\u00b0 (" + Decimals(turns * 100, 1) + u"%)";
}

YString YFormatNote(int note) {
    return note < 0 ? YString() : YString(kNoteNames[note % 12]) + YString::FromInteger(note / 12);
}

YString YFormatShapeMix(double position) {
    constexpr int kLast = static_cast<int>(std::size(YSignalShapeNames)) - 1;
    // Written so that NaN fails the comparison and ends up as 0, which the cast below can take.
    position = position > 0 ? std::min<double>(position, kLast) : 0;
    // Stops one before the last shape so that first + 1 stays inside the table. Position 15
    // becomes shape 14 with 100 percent of the next one, and so shows "Mess" alone.
    const int first = std::min(static_cast<int>(position), kLast - 1);
    const int percent = static_cast<int>(RoundHalfUp((position - first) * 100));
    if (percent == 0 || percent == 100)
        return YString::FromConstant(YSignalShapeNames[percent ? first + 1 : first]);
    return YFormat(u"{0}% {1}, {2}% {3}", 100 - percent, YSignalShapeNames[first], percent,
                   YSignalShapeNames[first + 1]);
}
