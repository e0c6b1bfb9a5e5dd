#include "sixbands/editor/YEqualizerEditor.h"

#include "io/YUnit.h"
#include "plugin/YParameterUnits.h"
#include "sixbands/editor/YBandWindow.h"

namespace {

constexpr int kGainStep = 6;  // dB

}  // namespace

YEqualizerEditor::YEqualizerEditor(YControl* parent, YString name, YEqualizerProcessor& equalizer, YLock& lock,
                                   YEqualizerAutomation* automation)
    : YGraphEditor(parent, std::move(name)),
      equalizer_(equalizer, lock),
      automation_(automation),
      pictures_(*this),
      frequencies_(equalizer.bands.minX, equalizer.bands.maxX),
      gains_(equalizer.bands.minY, equalizer.bands.maxY, kGainStep),
      areas_(equalizer.bands.minX, equalizer.bands.maxX) {
    constexpr int kAreaOpacity = 60;
    xAxis.text = YFormatFrequencyFromLog10;
    xAxis.renderer = &frequencies_;
    yAxis.text = YParameterUnits::GainDecibels.show;
    yAxis.renderer = &gains_;
    showsPointerValue = true;

    AddGraph(bands_, true);
    AddCut(lowCut_, &YEqualizerBase::lowCut);
    AddCut(highCut_, &YEqualizerBase::highCut);
    AddGraph(listening_);
    response_.color = YStdColor::Blue;
    response_.look = {.lineWidth = 2, .areaOpacity = kAreaOpacity};
    AddGraph(response_);
    AddGraph(areas_);

    bands_.onPointClick.AddHandler(this, [this](const YOnItemParams<int>& params) { OpenBandWindow(params.item); });
    equalizer_.onBandChange.AddHandler(this, [this](const YOnItemParams<int>& params) {
        if (automation_)
            automation_->SendBandAutomation(params.item);
        Actualise();
    });
    equalizer.onMoved.AddHandler(this, &YEqualizerEditor::Actualise);
    FollowLoad();
}

YEqualizerEditor::~YEqualizerEditor() = default;

void YEqualizerEditor::AddCut(YLineGraphVertical& line, std::optional<double> YEqualizerBase::*cut) {
    line.value = {[=, this] {
                      return equalizer_.Read([=](const YEqualizerProcessor& equalizer) {
                          return (equalizer.*cut).value_or(equalizer.bands.minX);
                      });
                  },
                  [=, this](double frequency) {
                      equalizer_.Change([=](YEqualizerProcessor& equalizer) { equalizer.*cut = frequency; });
                  }};
    line.color = YStdColor::Highlight;
    line.isVisible =
        equalizer_.Read([=](const YEqualizerProcessor& equalizer) { return (equalizer.*cut).has_value(); });
    AddGraph(line);
}

// The old one closes first, so that the new one finds the place where the user left it. It doesn't block the equalizer.
void YEqualizerEditor::OpenBandWindow(int band) {
    if (bandWindow_)
        bandWindow_->CloseAll();
    bandWindow_.reset();
    bandWindow_ = std::make_unique<YEqualizerBase::YBandWindow>(*this, equalizer_, pictures_, band);
    bandWindow_->ShowWindow();
    bandWindow_->ActivateWindow();
}

void YEqualizerEditor::EndDrags() {
    bands_.EndDrag();
    lowCut_.EndDrag();
    highCut_.EndDrag();
    listening_.EndDrag();
    if (bandWindow_)
        bandWindow_->EndDrags();
}

void YEqualizerEditor::FollowLoad() {
    EndDrags();
    const YXMLItem areas = equalizer_.Read([](const YEqualizerProcessor& equalizer) { return equalizer.GetAreas(); });
    YXMLArchive archive(areas);
    areas_.Serialize(archive);
    Actualise();
}

void YEqualizerEditor::Actualise() {
    Invalidate();
    if (bandWindow_)
        bandWindow_->Actualise();
}

bool YEqualizerEditor::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind == YSystemEvent::Kind::Hidden)  // no release will come any more
        EndDrags();
    return YGraphEditor::ProcessSystemEvent(event);
}
