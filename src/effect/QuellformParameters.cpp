/*
 * Builds the list of records that describes the effect's parameters to the plugin: names, help,
 * ranges, starting values, units and layout. A Table holds one record for each place of
 * QuellformParameter; the Add functions each fill the places of their group, and ArrangePanels
 * then adds how they are laid out. MakeQuellformParameters runs these steps, sets a few flags,
 * hides some records by edition and moves the list out. YRatioUnit joins ShowRatio and ReadRatio,
 * which turn a ratio into text and back.
 */
#include "effect/QuellformParameters.h"

#include "effect/QuellformHelp.h"
#include "plugin/YParameterUnits.h"

namespace {

using P = QuellformParameter;
using Scale = YParameterInfo::Scale;

// SetChoice takes a starting value that counts from 0 in such a list, so 2 is "High" here. Moving
// a name changes what a number means.
constexpr std::u16string_view kQualityNames[] = {u"Low", u"Medium", u"High"};
constexpr std::u16string_view kShapeModeNames[] = {u"Linear", u"Squared", u"Logarithmic"};
constexpr std::u16string_view kReleaseModeNames[] = {u"Manual",   u"Automatic", u"Automatic fast",
                                                     u"Linear 1", u"Linear 2",  u"Opto"};

// Below 1 the scale is mirrored, not reciprocal: 0.5 is written as "1 : 1.50", since 2 - 0.5 =
// 1.5. ReadRatio undoes exactly this, so both must change together.
YString ShowRatio(double ratio) {
    if (ratio >= kInfiniteRatioValue)
        return u"Infinity";
    return ratio >= 1 ? YFormat(u"{0.2} : 1", ratio) : YFormat(u"1 : {0.2}", 2 - ratio);
}

// Takes what ShowRatio writes, and also a plain number or a ratio without its first half. Empty
// when no number can be read.
std::optional<double> ReadRatio(const YString& text) {
    if (YSameName(text, u"Infinity"))
        return kInfiniteRatioValue;
    const int colon = text.FindChar(u':');
    // Without a colon, or without a number behind it, this is 0, which leads to the plain number
    // below.
    const double second = colon < 0 ? 0 : YReadNumber(text.Mid(colon + 1, text.GetLength())).value_or(0);
    // A missing first half counts as 1 only if the second is above 1: ": 1.5" becomes 1 : 1.5,
    // while ": 0.5" leaves 0 here.
    const double first = YReadNumber(text).value_or(second > 1 ? 1 : 0);  // as in ":2"
    // "3" has no second half and is read as the ratio 3. This also keeps 0 from being a divisor
    // below.
    if (first <= 0 || second <= 0)
        return YReadNumber(text);
    // "4 : 2" gives 4 / 2 = 2, and "1 : 1.5" gives 2 - 1.5 / 1 = 0.5, the value that ShowRatio
    // writes that way.
    return first < second ? 2 - second / first : first / second;
}

// Fills the records by their places.
class Table {
public:
    // All records exist from the start, so the places can be filled in any order, and one that
    // nobody fills still keeps those behind it where they are.
    Table() : records_(static_cast<size_t>(P::Count)) {}

    YParameterInfo& operator[](P place) { return records_[static_cast<size_t>(place)]; }
    // Moves the records out, so this comes last: afterwards the table has none left to index.
    std::vector<YParameterInfo> Take() { return std::move(records_); }

    // For every parameter that comes to the list: it stands last for hosts and belongs to no group's presets, and its
    // row stands behind the given one.
    void PutNew(P parameter, P rowBefore) {
        constexpr int kOrderKey = 74;
        YParameterInfo& record = (*this)[parameter];
        record.orderKey = kOrderKey;
        record.endsGroup = true;
        record.rowBefore = static_cast<int>(rowBefore);
    }

    void AddProcessor(P group, const YString& number, double threshold, bool on) {
        namespace Help = QuellformHelp;
        // Counts from the group's place, so threshold, ratio, knee and range must follow each
        // group in the enum in this order. For Processor2Group, at(2) is Ratio2.
        const auto at = [&](int offset) -> YParameterInfo& {
            return records_[static_cast<size_t>(group) + static_cast<size_t>(offset)];
        };
        // `on` also picks the help text of the group, so true stands for the first processor and
        // not just for a switch that starts on. The parameters below share one set of help texts.
        at(0).SetGroup(YString(u"Processor ") + number, YString(u"Processor") + number,
                       on ? YString(Help::kProcessor1Group) : YString(Help::kProcessor2Group));
        at(0).SetGroupSwitch(on);
        at(1).SetFloat(u"Threshold", YString(u"threshold") + number, Help::kThreshold1, 0.01, 1, threshold,
                       YUnit::SquaredDecibels, Scale::FourthPower);
        // The upper end is the value that ShowRatio writes as "Infinity"; the lower one reads "1 :
        // 1.50".
        at(2).SetFloat(u"Ratio", YString(u"ratio") + number, Help::kRatio1, 0.5, kInfiniteRatioValue, 1.5, YRatioUnit,
                       Scale::Square);
        at(3).SetFloat(u"Knee size", YString(u"kneesize") + number, Help::kKneesize1, 0, 1, 0.25, YUnit::Percent);
        at(4).SetFloat(u"Range", YString(u"range") + number, Help::kRange1, 1, 96, 96, YParameterUnits::GainDecibels,
                       Scale::FourthPower);
    }

private:
    std::vector<YParameterInfo> records_;
};

void AddSpectrum(Table& table) {
    namespace Help = QuellformHelp;
    table[P::SpectrumGroup].SetGroup(u"Spectrum", u"", Help::kSpectrumGroup);
    table[P::Quality].SetChoice(u"Quality", u"quality", Help::kQuality, kQualityNames, 2);
    table[P::Resolution].SetFloat(u"Resolution", u"resolution", Help::kResolution, 0.001, 0.05, 0.01, YUnit::TimeMs,
                                  Scale::Square);
    // GetRadius in YBandGains.cpp makes a radius of such a share: 0.05 of 1024 bands is 51.2,
    // rounded to 51. Shares below about 0.0025 smooth nothing.
    table[P::Smoothness].SetFloat(u"Smoothness", u"smooth", Help::kSmooth, 0, 0.2, 0.05, YUnit::Percent);
    table[P::Naturality].SetFloat(u"Naturality", u"processingsmooth", Help::kProcessingsmooth, 0, 0.2, 0.05,
                                  YUnit::Percent);
    table[P::Slope].SetFloat(u"Slope", u"slope", Help::kSlope, 0, 6, 3, YParameterUnits::GainDecibels);
    table[P::UseMaximum].SetBool(u"Use maximum frequency", u"usemaximum", Help::kUsemaximum, false);
}

void AddGeneral(Table& table) {
    namespace Help = QuellformHelp;
    const YUnit& dB = YParameterUnits::GainDecibels;
    table[P::GeneralGroup].SetGroup(u"General parameters", u"", Help::kGeneralParametersGroup);
    table[P::InputGain].SetFloat(u"Input gain", u"gain", Help::kGain, -24, 24, 0, dB);
    table[P::OutputGain].SetFloat(u"Output gain", u"outputgain", Help::kOutputgain, -24, 24, 0, dB);
    table[P::TempGain].SetFloat(u"Temp gain", u"subgain", Help::kSubgain, -24, 24, 0, dB);
    table[P::Depth].SetFloat(u"Dry/wet", u"depth", Help::kDepth, 0, 1, 1, YUnit::Percent);
    table[P::ShapeMode].SetChoice(u"Mode", u"shapemode", Help::kShapemode, kShapeModeNames, 2);
}

void AddDetection(Table& table) {
    namespace Help = QuellformHelp;
    table[P::DetectionGroup].SetGroup(u"Dynamic detection", u"", Help::kDynamicDetectionGroup);
    // The follower can work with an attack of 0: ShareOfStep then gives 1, and the envelope goes
    // all the way in one step.
    table[P::Attack].SetFloat(u"Attack", u"attack", Help::kAttack, 0, 1, 0.01, YUnit::TimeMs, Scale::FourthPower);
    table[P::Release].SetFloat(u"Release", u"release", Help::kRelease, 0.001, 5, 0.1, YUnit::TimeMs,
                               Scale::FourthPower);
    table[P::ReleaseMode].SetChoice(u"Release mode", u"releasemode", Help::kReleasemode, kReleaseModeNames, 0);
    table[P::AutoSpeed].SetFloat(u"Auto speed", u"speed", Help::kSpeed, 0.001, 10, 1, YUnit::TimeMs, Scale::Square);
    table[P::PeakHold].SetFloat(u"Peak hold", u"peakhold", Help::kPeakhold, 0, 1, 0, YUnit::TimeMs, Scale::FourthPower);
    // The follower reserves its ring for 0.1 seconds at most. With a higher limit here, that
    // reserve has to grow too, or resizing the ring may allocate.
    table[P::RMSLength].SetFloat(u"RMS length", u"rmslength", Help::kRmslength, 0, 0.1, 0.001,
                                 YParameterUnits::TimeOrPeak, Scale::Square);
    table[P::LookAhead].SetFloat(u"Look-ahead", u"lookahead", Help::kLookahead, 0, 1, 0,
                                 YParameterUnits::TimeOrDisabled, Scale::FourthPower);
}

void AddGate(Table& table) {
    namespace Help = QuellformHelp;
    table[P::GateGroup].SetGroup(u"Gate", u"Gate", Help::kGateGroup);
    table[P::GateGroup].SetGroupSwitch(false);
    table[P::GateThreshold].SetFloat(u"Threshold", u"gatethreshold", Help::kGatethreshold, 0.01, 1, 0.02,
                                     YUnit::SquaredDecibels, Scale::FourthPower);
    table[P::GateSize].SetFloat(u"Size", u"gatesize", Help::kGatesize, 0, 24, 6, YParameterUnits::GainDecibels);
    table[P::GateKnee].SetFloat(u"Knee", u"gateknee", Help::kGateknee, 0, 1, 0.25, YUnit::Percent);
    table[P::GateBottom].SetFloat(u"Bottom", u"gatebottom", Help::kGatebottom, 0, 0.01, 0, YUnit::SquaredDecibels);
}

// Sets only layout fields, so ranges and starting values stay as the Add functions left them.
void ArrangePanels(Table& table) {
    for (P group : {P::GeneralGroup, P::DetectionGroup, P::GateGroup, P::Processor1Group, P::Processor2Group})
        table[group].columns = {1, 2, 1};
    table[P::SpectrumGroup].columns = {1, 2, 2};
    table[P::UseMaximum].columns = {1, 0, 0};
    for (P group : {P::GateGroup, P::Processor2Group})
        table[group].startsColumn = {true, true, true};
    for (P place : {P::InputGain, P::OutputGain, P::Smoothness, P::Naturality, P::Slope, P::Depth, P::Attack,
                    P::Release, P::GateThreshold, P::GateKnee, P::Threshold1, P::Ratio1, P::Threshold2, P::Ratio2})
        table[place].emphasised = true;
}

}  // namespace

// Initialised at compile time, so static objects in other files can use it whatever the order in
// which they are built. The extern declaration in the header gives this const object external
// linkage.
constinit const YUnit YRatioUnit{ShowRatio, ReadRatio};

// Each call builds a new list. The edition changes nothing but the hidden flags: number, order,
// ranges and starting values are the same in both.
std::vector<YParameterInfo> MakeQuellformParameters(const YEdition& edition) {
    Table table;
    AddSpectrum(table);
    AddGeneral(table);
    AddDetection(table);
    AddGate(table);
    table.AddProcessor(P::Processor1Group, u"1", 0.1, true);
    table.AddProcessor(P::Processor2Group, u"2", 0.05, false);
    ArrangePanels(table);
    table[P::InputGain].randomisable = false;
    table[P::OutputGain].randomisable = false;
    table[P::OutputGain].isOutputGain = true;

    // Hidden parameters keep their places and act on the sound, so that projects of both editions sound alike.
    for (P place : {P::Quality, P::AutoSpeed, P::PeakHold, P::RMSLength, P::GateGroup, P::GateThreshold, P::GateSize,
                    P::GateKnee, P::GateBottom, P::Processor2Group, P::Threshold2, P::Ratio2, P::Knee2, P::Range2})
        table[place].hidden = edition.reduced;
    return table.Take();
}
