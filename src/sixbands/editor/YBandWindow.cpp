/*
 * Builds the window for the settings of one band and keeps it in step with the equalizer. The
 * controls hold references made by Bind, or a pair of functions, that read and write the band by
 * its number, so an edit goes straight to the equalizer. The constructor adds the types, the
 * general values and the harmonics, and then calls Actualise. Later calls of Actualise bring in
 * changes from elsewhere and grey out what the chosen type does not use.
 */
#include "sixbands/editor/YBandWindow.h"

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YPanel.h"
#include "controls/YSTML.h"
#include "controls/YTracker.h"
#include "core/YStringFormatRef.h"
#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "plugin/YParameterUnits.h"
#include "sixbands/editor/YBandWindowHelp.h"

using YAudioFilters::FilterType;

namespace {

// The band stores a width from 0 to 1, but the user sees and types a Q. Text that is no number
// gives nothing instead of a width.
const YUnit kQ{[](double width) { return YFormat(u"{0;.2}", YBandPoint::ToQ(width)); },
               [](const YString& text) {
                   const std::optional<double> q = YReadNumber(text);
                   return q ? std::optional(YBandPoint::ToWidth(*q)) : std::nullopt;
               }};

// Hands the same value back, so that a default can be set in the middle of an argument list.
template <class Value, class Default>
std::unique_ptr<Value> WithDefault(std::unique_ptr<Value> value, Default usual) {
    value->SetDefault(usual);
    return value;
}

YPanel& AddPanel(YControl& parent, const YString& name, const YString& caption, const YString& help) {
    auto& panel = parent.AddChild<YPanel>(name);
    panel.SetCaption(YTranslate(caption), YCaptionType::Normal);
    panel.SetHelp(YTranslate(help));
    // The parent must already have a layout, as the panel goes into the one added last.
    parent.GetLayouts().back()->Add(panel);
    return panel;
}

}  // namespace

YEqualizerBase::YBandWindow::YBandWindow(YControl& owner, YSharedEqualizer& equalizer, const YBandPictures& pictures,
                                         int band)
    : YWindow(&owner, u"EqBandSettings", YFormat(YTranslate(u"Band {0} settings"), band + 1)),
      equalizer_(equalizer),
      pictures_(pictures),
      band_(band),
      clipboard_({u"EqBand", YTranslate(u"Equalizer band"), {u"yeqb"}},
                 equalizer.Bind(band, [](YBandPoint& point) -> YBandPoint& { return point; })) {
    options.savesChildren = false;  // the band is stored with the equalizer
    SetCaptionButtons({.maximise = false, .minimise = false});
    SetHelp(YTranslate(YBandWindowHelp::kWindow));
    clipboard_.AttachToControl(*this);
    // Has to come before AddTypes, which puts its panel into the last layout of the window. The
    // container for the settings gets its own layout before its panels for the same reason.
    AddLayout<YLayoutHorizontal>();
    AddTypes();
    auto& settings = AddChild<YContainer>(u"settings");
    GetLayouts().back()->Add(settings);
    settings.AddLayout<YLayoutVertical>();
    AddGeneral(settings);
    AddHarmonics(settings);
    // Stands last because it uses width_, gain_ and order_, which AddGeneral sets, and gives the
    // type buttons their content.
    Actualise();
}

void YEqualizerBase::YBandWindow::AddTypes() {
    constexpr int kWidth = 130;  // for the steepest slope
    auto& panel = AddChild<YPanel>(u"bandtype");
    panel.placing.ratio.width = 0;
    GetLayouts().back()->Add(panel);
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    grid.fillsHeight = true;
    // Reads the type from the equalizer whenever it is asked, so the buttons share no copy that
    // could grow old.
    const YValueRef<int> type([this] { return static_cast<int>(equalizer_.CopyBands()[band_].type); },
                              [this](int chosen) {
                                  equalizer_.ChangeBand(
                                      band_, [=](YBandPoint& band) { band.type = static_cast<FilterType>(chosen); });
                              });
    const auto group = std::make_shared<YRadioGroup>(type);
    // The number of a button is the number of its type. ShowTypes relies on types_ having the same
    // order.
    for (int i = 0; i < YEnumCount<FilterType>; i++) {
        auto& button = panel.AddChild<YButton>(YString::FromInteger(i), YContentDataRef());
        button.placing.minimalClientSize.width = kWidth;
        button.switchable = true;
        button.SetRadioGroup(group, i);
        // The first click of the two has already chosen the type, so the second only needs to
        // close the window.
        button.OnMouseClick(YMouseClick::LeftDouble).AddHandler(this, [this](const YOnClickParams&) {
            CloseWindow(static_cast<int>(YModalValue::Ok));
        });
        // There are nine types: the first takes a row of its own, and the other eight fill four
        // rows of two.
        grid.Add(button, i == 0 ? 2 : 1);
        types_.push_back(&button);
    }
}

// With their slopes, which the order decides.
void YEqualizerBase::YBandWindow::ShowTypes(int order) {
    // Stores the new order and compares it with the old one in one step. Actualise calls this each
    // time, and the contents are built again only when the order differs.
    if (std::exchange(shownOrder_, order) == order)
        return;
    for (size_t i = 0; i < types_.size(); i++) {
        const auto type = static_cast<FilterType>(i);
        YSTMLImageTable images;
        images.Insert(0, pictures_.Get(type));
        // Orders count from 0, so order 0 is passed as 1, just as AddBand makes one section for
        // it.
        const YString text = u"<tr><td autosize=1><img number=0><td><b>" + YFilterTypeText(type, order + 1, u"<p><i>");
        types_[i]->SetContent(YContentDataRef::FromDrawer(std::make_unique<YSTML>(text, false, std::move(images))));
    }
}

YControlValue& YEqualizerBase::YBandWindow::AddValue(YControl& panel, const YString& name, const YString& label,
                                                     const YString& help, std::unique_ptr<YValue> value) {
    YControlValue& control = YAddLabeledValue(panel, YLabeledValueKind::Tracker,
                                              YContentDataRef::FromText(YTranslate(label)), name, std::move(value));
    control.SetHelp(YTranslate(help));
    // Noted here so that EndDrags and Actualise reach each value without knowing it by name.
    values_.push_back(&control);
    return control;
}

void YEqualizerBase::YBandWindow::AddGeneral(YControl& parent) {
    constexpr int kOrders = 10, kSlope = 12;  // dB per octave of each
    YPanel& panel = AddPanel(parent, u"General", u"General", YBandWindowHelp::kGeneral);
    panel.placing.ratio.height = 0;
    auto invert =
        std::make_unique<YCaptionButton>(u"InvertGain", YContentDataRef::FromText(YTranslate(u"Invert gain")));
    invert->help = YTranslate(YBandWindowHelp::kInvertGain);
    invert->onClick.AddHandler(this, &YBandWindow::InvertGain);
    panel.AddCaptionButton(std::move(invert));

    // The limits are those of the graph, so a value typed here can't put the point outside its
    // ranges.
    const YGraphRanges ranges = equalizer_.GetRanges();
    AddValue(panel, u"freq", u"Frequency", YBandWindowHelp::kFrequency,
             std::make_unique<YValueFrequencyLog>(equalizer_.Bind(band_, &YBandPoint::x), ranges.minX, ranges.maxX));
    // This and the two pointers below are kept because Actualise enables these controls according
    // to the type.
    width_ = &AddValue(
        panel, u"Q", u"Q", YBandWindowHelp::kWidth,
        WithDefault(std::make_unique<YValueNumber<double>>(equalizer_.Bind(band_, &YBandPoint::width), 0, 1, &kQ),
                    YBandPoint().width));
    gain_ = &AddValue(
        panel, u"Gain", u"Gain", YBandWindowHelp::kGain,
        WithDefault(std::make_unique<YValueNumber<double>>(equalizer_.Bind(band_, &YBandPoint::y), ranges.minY,
                                                           ranges.maxY, &YParameterUnits::GainDecibels),
                    0));
    YStringList slopes;
    // The place in the list is the order: the first entry, 12 dB/oct, stands for order 0, and
    // order 2 shows 36 dB/oct.
    for (int i = 1; i <= kOrders; i++)
        slopes.Add(YFormat(u"{0} dB/oct", i * kSlope));
    order_ = &AddValue(panel, u"Order", u"Order", YBandWindowHelp::kOrder,
                       std::make_unique<YValueList>(equalizer_.Bind(band_, &YBandPoint::order), std::move(slopes)));
}

void YEqualizerBase::YBandWindow::AddHarmonics(YControl& parent) {
    // A fresh band supplies the defaults, so they are written down in one place only.
    const YBandPoint usual;
    YPanel& panel = AddPanel(parent, u"Harmonics", u"Harmonics", YBandWindowHelp::kHarmonics);
    auto linear = std::make_unique<YCaptionButton>(u"Linear", YContentDataRef::FromText(YTranslate(u"Linear")));
    linear->help = YTranslate(YBandWindowHelp::kLinear);
    linear->switchable = true;
    linear->switched = equalizer_.Bind(band_, &YBandPoint::linearHarmonics);
    panel.AddCaptionButton(std::move(linear));

    // A negative depth turns the sign at each harmonic: with -0.5 a gain of 6 dB is followed by -3
    // and then 1.5 dB.
    AddValue(panel, u"Depth", u"Depth", YBandWindowHelp::kDepth,
             WithDefault(std::make_unique<YValuePercents>(equalizer_.Bind(band_, &YBandPoint::harmonicDepth), -1, 1),
                         usual.harmonicDepth));
    // From 1 to 48 semitones the ratio in AddBand runs from about 1.06 to 16, so it stays above 1
    // and the harmonics rise.
    auto semitones =
        std::make_unique<YValueNumber<double>>(equalizer_.Bind(band_, &YBandPoint::harmonicSemitones), 1, 48);
    semitones->SetTemplate(u"{0.02}");
    AddValue(panel, u"Semitones", u"Semitones", YBandWindowHelp::kSemitones,
             WithDefault(std::move(semitones), usual.harmonicSemitones));
    AddValue(panel, u"maxcount", u"Maximal count", YBandWindowHelp::kMaximalCount,
             WithDefault(std::make_unique<YValueNumber<int>>(equalizer_.Bind(band_, &YBandPoint::harmonicCount), 1,
                                                             YBandPoint::kHarmonics),
                         usual.harmonicCount));
    AddHarmonicSwitches(panel);
}

void YEqualizerBase::YBandWindow::AddHarmonicSwitches(YControl& parent) {
    constexpr int kColumns = 8;
    auto& panel = parent.AddChild<YContainer>(u"Harmonics");
    panel.SetHelp(YTranslate(YBandWindowHelp::kSwitches));
    // The cast is not checked: the last layout of the panel must be a YLayoutGrid at this point.
    // Neither AddPanel nor AddHarmonics adds one itself, so keep this call after the values.
    static_cast<YLayoutGrid&>(*parent.GetLayouts().back()).Add(panel, 2);
    auto& grid = panel.AddLayout<YLayoutGrid>(kColumns);
    for (int i = 0; i < YBandPoint::kHarmonics; i++) {
        // The index is captured by value, as the reference is used long after the loop has ended.
        const YValueRef<bool> isOn =
            equalizer_.Bind(band_, [i](YBandPoint& point) -> bool& { return point.harmonicsOn[i]; });
        // Labels count from 1 and names from 0. The box labelled 1 switches harmonicsOn[0], the
        // first harmonic above the band itself.
        auto& box = panel.AddChild<YCheckBox>(
            YString::FromInteger(i), YContentDataRef::FromText(YString::FromInteger(i + 1)), YCheckedWhen(isOn));
        grid.Add(box);
    }
}

void YEqualizerBase::YBandWindow::InvertGain() {
    // Zero is kept as it is, since negating it would give a negative zero.
    equalizer_.ChangeBand(band_, [](YBandPoint& band) { band.y = band.y == 0 ? 0 : -band.y; });
}

// Ends a drag on whichever value has one, so the caller need not know which control is held.
void YEqualizerBase::YBandWindow::EndDrags() {
    for (YControlValue* value : values_)
        value->EndDrag();
}

void YEqualizerBase::YBandWindow::Actualise() {
    // One copy serves the whole method, so the slopes and the enabled controls belong to the same
    // state of the band.
    const YBandPoint band = equalizer_.CopyBands()[band_];
    ShowTypes(band.order);
    // These depend on the type, so they have to be set again after a change of type, wherever it
    // came from.
    width_->SetEnabled(band.HasWidth());
    gain_->SetEnabled(band.HasGain());
    order_->SetEnabled(band.HasOrder());
    for (YControlValue* value : values_)
        value->Actualise();
    Invalidate();
}
