/*
 * Builds the columns and scales of a level meter and keeps them up to date. Process hands a peak
 * to the column of its place, where a YLevelFollower for each bar takes it in; nothing changes on
 * screen until UpdateDisplay reads the followers. Channels reach bars by way of firstChannel_,
 * which a right click can change. The columns belong to the controls they are added to and the
 * meter holds bare pointers, so Forget must be called when they go.
 */
#include "graphs/editor/YPeakMeter.h"

#include <cmath>

#include "controls/YButton.h"
#include "controls/YLayoutClient.h"
#include "controls/YSpacer.h"
#include "controls/YStatic.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YStaticAxis.h"
#include "io/YUnit.h"
#include "lists/YMenu.h"
#include "windows/YWindows.h"

namespace {

constexpr double kRed = 0.9;           // the part of a bar from which on it is loud
constexpr YSize kTextSize = {46, 16};  // for "silence", too

// A scale beside the bars: it leaves room where they have their name and their readout.
template <class Axis>
class Scale : public YContainer {
public:
    Scale(YControl* parent, bool isOnOtherSide, Axis axis) : YContainer(parent), axis_(std::move(axis)) {
        placing.ratio.width = 0;
        options.usesParentHelp = true;
        // These blank texts stand in for the title and the readout of a column, so that the axis
        // lies beside the bars alone.
        AddText<YLayoutTop>(u"name", YStdFont::Bold);
        AddText<YLayoutBottom>(u"Content", YStdFont::Normal);
        // The child gets a pointer, so it must be to the member: the constructor's argument ends
        // with the call.
        auto& shown = AddChild<YStaticAxis>(u"dB", &axis_);
        shown.options.usesParentHelp = true;
        shown.axisStyle.hasTicks = false;
        shown.axisStyle.isOnOtherSide = isOnOtherSide;
        SetClientControl(&shown);
    }

private:
    template <class Layout>
    void AddText(const YString& name, YStdFont font) {
        auto& text = AddChild<YStatic>(name, YContentDataRef::FromText(u" "));
        text.SetFont(font);
        text.options.usesParentHelp = true;
        text.placing.minimalClientSize = kTextSize;
        AddLayout<Layout>().Add(text);
    }
    const Axis axis_;
};

}  // namespace

// The bars of one signal.
class YPeakMeter::Column : public YContainer {
public:
    Column(YControl* parent, YPeakMeter& meter, const YString& name, std::optional<double> reductionFloorDb)
        : YContainer(parent, name), reductionFloorDb_(reductionFloorDb) {
        placing.ratio.width = 0;
        options.usesParentHelp = true;
        if (!name.IsEmpty()) {
            auto& title = AddChild<YStatic>(
                u"name", YContentDataRef::FromText(name, YContentDataRef::kLine | YTextFlags::Centre));
            title.SetFont(YStdFont::Bold);
            title.placing.ratio = {100, 0};
            title.options.usesParentHelp = true;
            AddLayout<YLayoutTop>().Add(title);
        }
        readout_ = &AddChild<YButton>(u"Content", YContentDataRef::FromText(u" "));
        readout_->ShowBackground(false);
        readout_->options.tabStop = false;
        readout_->options.usesParentHelp = true;
        readout_->placing.minimalClientSize = kTextSize;
        readout_->placing.ratio = {100, 0};
        // A click clears the peaks of all columns, with Ctrl held just the one of this column.
        readout_->onClick.AddHandler(this, [this, &meter](const YOnClickParams&) {
            YWindows* windows = YWindows::Get();
            if (windows && windows->GetSystem().GetModifierState().Control())
                ClearPeak();
            else
                meter.ClearPeaks();
        });
        HearRightClick(*readout_, meter);
        AddLayout<YLayoutBottom>().Add(*readout_);

        auto& bars = AddLayout<YLayoutHorizontal>();
        for (int i = 0; i < kMostBars; i++) {
            auto& bar = AddChild<YBarMeter>(YFormat(u"Channel{0}", i));
            bar.options.usesParentHelp = true;
            // Places on a bar end at 1, so a split at 2 is out of reach and gain reduction has no
            // loud part.
            const double split = IsReduction() ? 2 : kRed;
            // The first range is the moving bar, the second the mark of the held level.
            // UpdateDisplay addresses them by these indices, so their order matters.
            bar.AddRange({.split = split});
            bar.AddRange({.split = split});
            HearRightClick(bar, meter);
            bars.Add(bar);
            channels_[i].bar = &bar;
        }
    }

    bool IsReduction() const { return reductionFloorDb_.has_value(); }
    void SetSampleRate(double sampleRate) {
        for (Channel& channel : channels_)
            channel.follower.SetSampleRate(sampleRate);
    }
    void ShowChannels(int count) {
        // The bars are all made in the constructor and merely shown or hidden here, so the
        // pointers in channels_ hold for any count.
        for (int i = 0; i < kMostBars; i++)
            channels_[i].bar->SetVisible(i < count);
    }
    // For gain reduction the peak is a gain, turned round so that more reduction is a higher
    // value: a gain of 0.7 is followed as 0.3. Gains above 1 count as no reduction.
    void Process(int bar, double peak, int samples) {
        constexpr double kSilence = 1e-14;  // what keeps the processor from slowing down is no sound
        const double level = peak < kSilence ? 0 : peak;
        const double value = IsReduction() ? std::max(1 - peak, 0.0) : level;
        channels_[bar].follower.Process(value, samples);
        // One peak serves the whole column. Unlike the followers it doesn't fall by itself.
        peak_ = std::max(peak_, value);
    }
    void Reset() {
        for (Channel& channel : channels_)
            channel.follower.Reset();
        // The highest gain reduction outlasts a reset; ClearPeak is what removes it.
        if (!IsReduction())
            peak_ = 0;
    }
    void ClearPeak() { peak_ = 0; }

    void UpdateDisplay() {
        for (Channel& channel : channels_) {
            const double level = channel.follower.GetLevel(), held = channel.follower.GetHeldLevel();
            // A level fills its bar from the bottom by its square root, which gives quiet sounds
            // more room: 0.25 reaches half the height. Gain reduction hangs from the top down to
            // the place of the gain.
            channel.bar->SetRange(0, IsReduction() ? PlaceOfGain(1 - level) : 0, IsReduction() ? 1 : std::sqrt(level));
            const double mark = IsReduction() ? PlaceOfGain(1 - held) : std::sqrt(held);
            // Equal ends make this range a mark instead of a bar.
            channel.bar->SetRange(1, mark, mark);
        }
        // The text is a gain in decibels in both cases: a reduction value of 0.3 is shown as that
        // of 0.7, about -3.1.
        const YString text = YFormatDecibelsNoUnit(IsReduction() ? 1 - peak_ : peak_);
        if (text != readout_->GetContent()->GetText())
            readout_->SetContent(YContentDataRef::FromText(text, YContentDataRef::kLine | YTextFlags::Centre));
    }

private:
    struct Channel {
        YBarMeter* bar = nullptr;
        YLevelFollower follower;
    };

    // Leads a gain to its height between the floor at 0 and no reduction at 1. With a floor of -20
    // dB, a gain of 0.5 is -6.02 dB and stands at about 0.7. Zero has no logarithm and goes to the
    // bottom. It needs a floor, so call it for gain reduction only.
    double PlaceOfGain(double gain) const {
        return gain > 0 ? std::clamp(1 - 20 * std::log10(gain) / *reductionFloorDb_, 0.0, 1.0) : 0;
    }
    void HearRightClick(YControl& control, YPeakMeter& meter) {
        control.OnMouseClick(YMouseClick::Right).AddHandler(&meter, &YPeakMeter::ShowChannelMenu);
    }

    const std::optional<double> reductionFloorDb_;  // none: it shows levels
    std::array<Channel, kMostBars> channels_;
    YButton* readout_;
    double peak_ = 0;
};

// Both are defined here because the unique_ptr needs the complete YMenu, which the header just
// declares.
YPeakMeter::YPeakMeter() = default;
YPeakMeter::~YPeakMeter() = default;

void YPeakMeter::AddStrip(YControl& panel, bool hasSideChain, bool showsGainReduction) {
    constexpr double kReductionFloorDb = -20;
    // The layout has to be there before the first column, since the methods called below add to
    // the last layout of the panel. Their order is the order on screen.
    auto& strip = panel.AddLayout<YLayoutHorizontal>();
    const auto keepApart = [&] { strip.Add(panel.AddChild<YSpacer>(u"Spacer", YSize{8, 0})); };
    if (showsGainReduction) {
        AddGainReductionScale(panel, kReductionFloorDb);
        AddGainReduction(panel, u"R", kReductionFloorDb);
        keepApart();
    }
    AddScale(panel, false);
    AddLevels(panel, kInput, u"In");
    keepApart();
    if (hasSideChain) {
        AddLevels(panel, kSideChain, u"Side");
        keepApart();
    }
    AddLevels(panel, kOutput, u"Out");
    // Without gain reduction a second scale of levels closes the strip on the right.
    if (!showsGainReduction)
        AddScale(panel, true);
}

void YPeakMeter::AddLevels(YControl& parent, Place place, const YString& name) {
    Add(place, parent.AddChild<Column>(*this, name, std::nullopt));
}

void YPeakMeter::AddGainReduction(YControl& parent, const YString& name, double floorDb) {
    Add(kGainReduction, parent.AddChild<Column>(*this, name, floorDb));
}

void YPeakMeter::AddScale(YControl& parent, bool isOnOtherSide) {
    auto& scale = parent.AddChild<Scale<YAxisRendererVolumedB>>(isOnOtherSide, YAxisRendererVolumedB(0));
    parent.GetLayouts().back()->Add(scale);
}

void YPeakMeter::AddGainReductionScale(YControl& parent, double floorDb, int step) {
    // A floor of -20 gives a step of 5. For a floor such as -1 the rounding gives 0, which the
    // lower limit below raises to 1.
    if (step <= 0)
        step = static_cast<int>(std::floor(-floorDb / 4 + 0.5));
    auto& scale = parent.AddChild<Scale<YAxisRendererVolumedBValues>>(
        false, YAxisRendererVolumedBValues(floorDb, 0, std::max(step, 1)));
    parent.GetLayouts().back()->Add(scale);
}

void YPeakMeter::Add(Place place, Column& column) {
    column.GetParent()->GetLayouts().back()->Add(column);
    // A place feeds one column; adding another for the same place takes over its levels.
    columns_[place] = &column;
    // The column takes over what was set so far, so sample rate and channel count may be set
    // before or after it is added.
    column.SetSampleRate(sampleRate_);
    column.ShowChannels(GetShownChannels());
}

void YPeakMeter::Forget() {
    // With null pointers the other methods skip the columns, so levels may still arrive. Sample
    // rate, channel count and first channel stay for columns added later.
    columns_.fill(nullptr);
    menu_.reset();
}

void YPeakMeter::SetSampleRate(double sampleRate) {
    sampleRate_ = sampleRate;
    for (Column* column : columns_)
        if (column)
            column->SetSampleRate(sampleRate);
}

void YPeakMeter::SetChannelCount(int count) {
    if (count == channels_)
        return;
    channels_ = count;
    // Keeps the bars filled when channels go: with 10 channels left, a first channel of 5 becomes
    // 2, so that the last eight are shown.
    firstChannel_ = std::clamp(firstChannel_, 0, std::max(count - kMostBars, 0));
    for (Column* column : columns_)
        if (column) {
            column->ShowChannels(GetShownChannels());
            // Another number of visible bars needs another width.
            column->InvalidateMinimalSizes();
        }
}

void YPeakMeter::Process(Place place, int channel, double peak, int samples) {
    // With a first channel of 2, channel 5 goes to bar 3. Channels without a bar are dropped here,
    // so the caller may pass them all.
    const int bar = channel - firstChannel_;
    if (columns_[place] && bar >= 0 && bar < GetShownChannels())
        columns_[place]->Process(bar, peak, samples);
}

void YPeakMeter::UpdateDisplay() {
    for (Column* column : columns_)
        if (column)
            column->UpdateDisplay();
}

void YPeakMeter::Reset() {
    for (Column* column : columns_)
        if (column)
            column->Reset();
}

void YPeakMeter::ClearPeaks() {
    for (Column* column : columns_)
        if (column)
            column->ClearPeak();
}

void YPeakMeter::SetFirstChannel(int channel) {
    firstChannel_ = std::clamp(channel, 0, std::max(channels_ - kMostBars, 0));
    // The followers still hold the levels of the channels shown before, which would appear under
    // the new ones.
    Reset();
}

// Offers each run of neighbouring channels that fills the bars: 10 channels give three items,
// starting at 0, 1 and 2. The item's id is this first channel, while the text counts from 1. The
// menu stays empty when there is a bar for each channel.
void YPeakMeter::FillChannelMenu(YMenu& menu) const {
    const int shown = GetShownChannels();
    for (int first = 0; shown < channels_ && first <= channels_ - shown; first++) {
        YString text = YTranslate(u"Show channels ");
        for (int i = 1; i <= shown; i++)
            text.Append(YFormat(i == 1 ? u"{0}" : u" &amp; {0}", first + i));
        menu.Add(text, first == firstChannel_ ? YStdIcon::CheckBoxOn : YStdIcon::CheckBoxOff, first);
    }
}

void YPeakMeter::ShowChannelMenu() {
    // Any column will do, as it is needed just to find the window that the menu belongs to.
    const auto column = std::ranges::find_if(columns_, [](const Column* c) { return c != nullptr; });
    if (column == columns_.end())
        return;
    // The menu is a member because ShowModeless doesn't wait for the choice; the handler reads it
    // later.
    menu_ = std::make_unique<YMenu>(&(*column)->GetTopLevel());
    FillChannelMenu(*menu_);
    if (menu_->GetItemCount() == 0)
        return;
    menu_->onClosed.AddHandler(this, [this](const YOnNotifyParams&) {
        // Ids start at 0, so a negative one leaves the channels as they are.
        if (menu_->GetChosenId() >= 0)
            SetFirstChannel(menu_->GetChosenId());
    });
    menu_->ShowModeless();
}
