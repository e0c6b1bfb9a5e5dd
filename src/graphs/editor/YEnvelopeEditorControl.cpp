#include "graphs/editor/YEnvelopeEditorControl.h"

#include <cmath>

namespace {

std::unique_ptr<YAxisRendererPercents> MakeAxis(double from, double to) {
    constexpr int kStep = 20;
    const auto percent = [](double value) { return static_cast<int>(std::lround(100 * value)); };
    return std::make_unique<YAxisRendererPercents>(percent(from), percent(to), kStep);
}

}  // namespace

YEnvelopeEditorControl::YEnvelopeEditorControl(YControl* parent, YString name, YEnvelope* envelope, YLock* dataLock)
    : YControl(parent, std::move(name)), editor_(AddChild<YGraphEditor>(u"Graph")) {
    SetControlType(YControlType::Empty);
    options.tabStop = false;
    editor_.SetControlType(YControlType::NoBackground);
    editor_.placing.minimalClientSize = {300, 200};
    SetClientControl(&editor_);
    SetEnvelope(envelope, dataLock);
    editor_.AddGraph(graph_, true);
    graph_.onChange.Forward(onNotify);
}

void YEnvelopeEditorControl::SetEnvelope(YEnvelope* envelope, YLock* dataLock) {
    const YWindowWriter lock(*this);
    graph_.SetEnvelope(envelope, dataLock);
    const YGraphRanges ranges = graph_.GetRanges();
    xAxis_ = MakeAxis(ranges.minX, ranges.maxX);
    yAxis_ = MakeAxis(ranges.minY, ranges.maxY);
    editor_.xAxis.renderer = xAxis_.get();
    editor_.yAxis.renderer = yAxis_.get();
    SetEnabled(envelope != nullptr);
    editor_.RequestLayout();
}
