/*
 * Converts the stored numbers of a band into frequency and Q, tells which settings its filter type
 * uses, and moves the band to and from XML.
 */
#include "sixbands/YBandPoint.h"

#include <cmath>

namespace {

constexpr double kNarrowest = 20;  // Q
constexpr double kWidest = 0.05;
constexpr int kHighestOrder = 9;

}  // namespace

double YBandPoint::GetFrequency() const { return std::pow(10, x); }

double YBandPoint::ToQ(double width) { return kNarrowest - (kNarrowest - kWidest) * std::pow(width, 0.25); }

// Undoes ToQ: width 0.0625 has the fourth root 0.5 and gives Q 10.025, which leads back to 0.0625.
// Clamping q keeps the result within 0 to 1.
double YBandPoint::ToWidth(double q) {
    return std::pow((kNarrowest - std::clamp(q, kWidest, kNarrowest)) / (kNarrowest - kWidest), 4);
}

bool YBandPoint::HasWidth() const {
    using YAudioFilters::FilterType;
    return type != FilterType::LowPass6 && type != FilterType::HighPass6;
}

bool YBandPoint::HasOrder() const {
    using YAudioFilters::FilterType;
    // Relies on the order of the enumerators: types with an order must stand together from LowPass
    // to HighPass6.
    return type >= FilterType::LowPass && type <= FilterType::HighPass6;
}

void YBandPoint::ResetShape() {
    // Saves just the base part, so a field added to YBandPoint is reset without further code.
    const YPullPoint place = *this;
    *this = {};
    static_cast<YPullPoint&>(*this) = place;
}

void YBandPoint::Serialize(YXMLArchive& archive) {
    YPullPoint::Serialize(archive);
    // Documents hold Q, not the width. A missing attribute falls back to the present width.
    if (archive.IsSaving())
        archive.GetItem().SetAttribute(u"q", YString::FromDouble(ToQ(width), 6));
    else
        width = ToWidth(archive.GetItem().GetAttributeDouble(u"q", ToQ(width)));
    archive.ValueAlways(u"type", type, type);
    archive.Value(u"Order", order, 0);
    // A document may hold any number, so the range is enforced after reading.
    if (!archive.IsSaving())
        order = std::clamp(order, 0, kHighestOrder);
    archive.Value(u"Harmonics.Depth", harmonicDepth, 0);
    archive.Value(u"Harmonics.MaxCount", harmonicCount, kHarmonics);
    archive.Value(u"Harmonics.Semitones", harmonicSemitones, 12);
    archive.Value(u"Harmonics.Linear", linearHarmonics, false);
    archive.Value(u"L", left, true);
    archive.Value(u"R", right, true);
    archive.Sub(u"Harmonics", [this](YXMLArchive& item) { item.Values(u"Item", std::span(harmonicsOn), true); });
}
