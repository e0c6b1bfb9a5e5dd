/*
 * Translates between a host's flat list of parameters, with positions from 0 to 1, and the fields
 * of the equalizer's bands. A table has one row of functions for each property, and the parameter
 * number selects both band and row. Host changes are written to the band under the lock and the
 * filters are updated, while ramps move a separate copy of the band. In the other direction,
 * SendBandAutomation reports positions that differ from known_, which SetParameter and
 * OnStateLoaded keep up to date.
 */
#include "sixbands/YEqualizerAutomation.h"

#include <cmath>

#include "core/YStringFormatRef.h"
#include "plugin/YParameterUnits.h"

namespace {

using FilterType = YAudioFilters::FilterType;

constexpr int kProperties = YEqualizerAutomation::kProperties;
constexpr int kHighestType = YEnumCount<FilterType> - 1;
// Bands store the logarithm of their frequency, so equal steps of position are equal musical
// intervals: 0.5 is about 632 Hz.
const double kLowest = std::log10(20.0);
const double kHighest = std::log10(20000.0);

// A number that a band holds in a range of its own.
double GetShare(double value, double from, double to) { return (value - from) / (to - from); }

// Unreadable text stays empty, while a number outside the range moves to its nearer end: a gain of
// 30 dB would be 1.125 and becomes 1.
std::optional<double> ReadShare(std::optional<double> value, double from, double to) {
    return value ? std::optional(std::clamp(GetShare(*value, from, to), 0.0, 1.0)) : std::nullopt;
}

// Compares the text with the names that the table shows, so whatever `show` writes can be read
// back.
std::optional<double> ReadType(const YString& text) {
    for (int i = 0; i <= kHighestType; i++)
        if (YSameName(text, YFilterTypeText(static_cast<FilterType>(i), 1, u" ")))
            return static_cast<double>(i) / kHighestType;
    return {};
}

// Describes one property through functions without state. `set` and `get` undo each other except
// where `set` rounds, as for switches and types.
struct Property {
    std::u16string_view name;
    bool isInterpolated;
    double (*get)(const YBandPoint& band);  // positions from 0 to 1
    void (*set)(YBandPoint& band, double position);
    YString (*show)(const YBandPoint& band);
    std::optional<double> (*read)(const YString& text);
};

// Rows must follow the order of the enum in the header, because its numbers select them. A missing
// row would leave null function pointers.
const Property kTable[kProperties] = {
    {u"Enable", false, [](const YBandPoint& band) { return band.enabled ? 1.0 : 0.0; },
     [](YBandPoint& band, double position) { band.enabled = position >= 0.5; },
     [](const YBandPoint& band) { return YString(band.enabled ? u"On" : u"Off"); },
     [](const YString& text) {
         const std::optional<bool> isOn = YReadSwitch(text);
         return isOn ? std::optional(*isOn ? 1.0 : 0.0) : std::nullopt;
     }},
    {u"Frequency", true, [](const YBandPoint& band) { return GetShare(band.x, kLowest, kHighest); },
     [](YBandPoint& band, double position) { band.x = std::lerp(kLowest, kHighest, position); },
     [](const YBandPoint& band) { return YFormatFrequencyFromLog10(band.x); },
     [](const YString& text) { return ReadShare(YUnit::Log10Hertz.read(text), kLowest, kHighest); }},
    {u"Gain", true, [](const YBandPoint& band) { return GetShare(band.y, -24, 24); },
     [](YBandPoint& band, double position) { band.y = std::lerp(-24.0, 24.0, position); },
     [](const YBandPoint& band) { return YParameterUnits::GainDecibels.show(band.y); },
     [](const YString& text) { return ReadShare(YParameterUnits::GainDecibels.read(text), -24, 24); }},
    {u"Q", true, [](const YBandPoint& band) { return band.width; },
     [](YBandPoint& band, double position) { band.width = position; },
     [](const YBandPoint& band) { return YString::FromDouble(YBandPoint::ToQ(band.width), 6); },
     [](const YString& text) {
         // No ReadShare is needed, because ToWidth clamps Q itself and already returns a position.
         const std::optional<double> q = YReadNumber(text);
         return q ? std::optional(YBandPoint::ToWidth(*q)) : std::nullopt;
     }},
    {u"Type", false, [](const YBandPoint& band) { return static_cast<double>(band.type) / kHighestType; },
     [](YBandPoint& band, double position) {
         // Rounds to the nearest type. Cutting off the decimals could turn a position that came
         // from i / kHighestType into type i - 1 through a rounding error.
         band.type = static_cast<FilterType>(static_cast<int>(std::floor(position * kHighestType + 0.5)));
     },
     [](const YBandPoint& band) { return YFilterTypeText(band.type, 1, u" "); }, ReadType},
    {u"Harmonics", true, [](const YBandPoint& band) { return GetShare(band.harmonicDepth, -1, 1); },
     [](YBandPoint& band, double position) { band.harmonicDepth = 2 * position - 1; },
     [](const YBandPoint& band) { return YFormatPercent(band.harmonicDepth); },
     [](const YString& text) { return ReadShare(YUnit::Percent.read(text), -1, 1); }},
    {u"Harmonics semitones", true, [](const YBandPoint& band) { return GetShare(band.harmonicSemitones, 1, 48); },
     [](YBandPoint& band, double position) { band.harmonicSemitones = std::lerp(1.0, 48.0, position); },
     [](const YBandPoint& band) { return YFormat(u"{0.02}", band.harmonicSemitones); },
     [](const YString& text) { return ReadShare(YReadNumber(text), 1, 48); }},
};

// With seven properties, place 16 is property 2, the gain, of band 2, which the host sees as band
// 3.
const Property& GetProperty(int place) { return kTable[place % kProperties]; }

}  // namespace

YEqualizerAutomation::YEqualizerAutomation(YAudioPlugin& plugin, YEqualizerBase& equalizer, YLock& lock, int orderKey)
    : YAudioPluginAutomation(plugin, {}, YEqualizerBase::kBands * kProperties, orderKey),
      equalizer_(equalizer),
      lock_(lock) {
    // Reads through equalizer_ and lock_, so both must be bound before this.
    OnStateLoaded();
}

// Takes the present positions as known, so that SendBandAutomation reports only what changes
// afterwards.
void YEqualizerAutomation::OnStateLoaded() {
    for (int place = 0; place < GetCount(); place++)
        known_[place] = GetParameter(place);
}

void YEqualizerAutomation::SetParameter(int place, double position) {
    {
        // The block ends before MarkChanged, which therefore runs after this guard has let go of
        // the lock.
        YLockGuard guard(lock_);
        GetProperty(place).set(equalizer_.bands.points[place / kProperties], position);
        equalizer_.UpdateFilters();
        // Reads the position back instead of storing the given one, because `set` may round: 0.7
        // for Enable becomes 1. Otherwise SendBandAutomation would see a difference and send it to
        // the host. GetParameter takes the lock again, so YLock must allow that within one thread.
        known_[place] = GetParameter(place);
    }
    MarkChanged();
}

double YEqualizerAutomation::GetParameter(int place) const {
    YLockGuard guard(lock_);
    return GetProperty(place).get(equalizer_.bands.points[place / kProperties]);
}

YString YEqualizerAutomation::GetParameterName(int place) const {
    const int band = place / kProperties + 1;
    return YFormat(u"Equalizer band {0} - {1} {2}", band, GetProperty(place).name, band);
}

YString YEqualizerAutomation::GetParameterValueNameFrom01(int place, double position) const {
    // A temporary band gives the text the same rounding as a real change, without touching the
    // equalizer or its lock. Position 0.75 of the gain shows 12 dB.
    YBandPoint band;
    GetProperty(place).set(band, position);
    return GetProperty(place).show(band);
}

std::optional<double> YEqualizerAutomation::ParseParameterValueName(int place, const YString& text) const {
    return GetProperty(place).read(text);
}

bool YEqualizerAutomation::IsInterpolated(int place) const { return GetProperty(place).isInterpolated; }

// Only the filters hear of the positions on the way: the band holds the new one, and a hand may change it meanwhile.
void YEqualizerAutomation::SetRampPosition(int place, double position) {
    const int band = place / kProperties;
    YLockGuard guard(lock_);
    // One copy serves all parameters of a band, so simultaneous ramps of frequency and gain add up
    // in it. It is taken at the first position, and later changes to the band don't reach it.
    std::optional<YBandPoint>& moving = equalizer_.rampBands[band];
    if (!moving)
        moving = equalizer_.bands.points[band];
    GetProperty(place).set(*moving, position);
    equalizer_.UpdateFilters();
}

void YEqualizerAutomation::EndRamp(int place) {
    YLockGuard guard(lock_);
    // Drops the copy for the whole band, not just this parameter. Another SetRampPosition starts
    // again from the band's present values.
    equalizer_.rampBands[place / kProperties].reset();
    equalizer_.UpdateFilters();
}

void YEqualizerAutomation::SendBandAutomation(int band, int first, int last) {
    // Both ends are included: band 2 with 1 to 2 covers places 15 and 16.
    for (int place = band * kProperties + first; place <= band * kProperties + last; place++) {
        const double position = GetParameter(place);
        // Stores the new position and compares it with the previous one, so an unchanged value, or
        // one that the host has just set, isn't sent.
        if (known_[place].Exchange(position) != position)
            SendAutomationValue(place, position);
    }
}
