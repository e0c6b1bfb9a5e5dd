#include "graphs/editor/YGraphEditor.h"

#include "graphs/editor/YOverlayPainter.h"

namespace {

// Pixels before scaling.
constexpr int kMargin = 5, kLabelWidth = 41, kLabelHeight = 17;
constexpr int kSmallestHeight = 30;
constexpr YSize kRoomToWork{96, 96};  // that a plot wants beyond its smallest size

YString NameOfGraph(size_t index) { return u"graph" + YString::FromInteger(static_cast<int64_t>(index)); }

}  // namespace

YGraphEditor::YGraphEditor(YControl* parent, YString name) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::Control);
    yAxis.labelSpacing = rightAxis.labelSpacing = 30;
    rightAxis.hasLabels = false;
    ApplyStyleDefaultSize();
}

YGraphEditor::~YGraphEditor() = default;

void YGraphEditor::AddGraph(YGraph& graph, bool takeRanges) {
    const YWindowWriter lock(*this);
    graphs_.push_back(&graph);
    if (takeRanges && graphs_.size() == 1) {
        const YGraphRanges ranges = graph.GetRanges();
        xAxis.from = ranges.minX;
        xAxis.to = ranges.maxX;
        yAxis.from = ranges.minY;
        yAxis.to = ranges.maxY;
    }
    if (graph.isOverlay)
        graph.overlayPainter = &AddChild<YGraph::YOverlayPainter>(*this, graph);
    graph.UpdateMapping(*this);
    Invalidate();
}

void YGraphEditor::RemoveAllGraphs() {
    const YWindowWriter lock(*this);
    for (YGraph* graph : graphs_)
        if (YControl* painter = std::exchange(graph->overlayPainter, nullptr))
            DeleteChild(*painter);
    graphs_.clear();
    Invalidate();
}

YString YGraphEditor::GetPointText(YPointF units) const {
    return pointText ? pointText(units) : xAxis.text(units.x) + u"\n" + yAxis.text(units.y);
}

YGraphEditor::Margins YGraphEditor::GetMargins() const {
    const int small = ScaleX(kMargin), wide = ScaleX(kLabelWidth);
    return {yAxis.hasLabels ? wide : small, ScaleY(kMargin), rightAxis.hasLabels ? wide : small,
            ScaleY(xAxis.hasLabels ? kLabelHeight : kMargin)};
}

YSize YGraphEditor::MeasureContent() {
    const auto [left, top, right, bottom] = GetMargins();
    return {ScaleX(xAxis.labelSpacing) + left + right, ScaleY(kSmallestHeight) + top + bottom};
}

YSize YGraphEditor::GetAdaptedSize() {
    return MeasureContent() + YSize{ScaleX(kRoomToWork.width), ScaleY(kRoomToWork.height)};
}

void YGraphEditor::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    const auto [left, top, right, bottom] = GetMargins();
    const YRect& client = GetClientRect();
    plot_ = {client.left + left, client.top + top, client.right - right, client.bottom - bottom};
    UpdateMappings();
}

void YGraphEditor::UpdateMappings() {
    for (YGraph* graph : graphs_)
        graph->UpdateMapping(*this);
}

void YGraphEditor::SetView(const YGraphView& view) {
    const YWindowWriter lock(*this);
    view_ = view;
    UpdateMappings();
    Invalidate();
}

double YGraphEditor::PixelToViewX(int x) const {
    return view_.fromX + (view_.toX - view_.fromX) * (x - plot_.left) / (plot_.right - plot_.left);
}

double YGraphEditor::PixelToViewY(int y) const {
    return view_.fromY + (view_.toY - view_.fromY) * (plot_.bottom - y) / (plot_.bottom - plot_.top);
}

double YGraphEditor::Snap(const std::vector<double>& grid, double fraction) {
    if (grid.empty())
        return fraction;
    const auto above = std::ranges::lower_bound(grid, fraction);
    if (above == grid.begin())
        return grid.front();
    if (above == grid.end())
        return grid.back();
    return fraction - above[-1] < *above - fraction ? above[-1] : *above;
}

void YGraphEditor::ShowReadout(YString text, YColor color) {
    readout_ = std::move(text);
    readoutColor_ = color;
}

void YGraphEditor::WriteHelpInfo(YXMLItem& item) const {
    YControl::WriteHelpInfo(item);
    for (const YGraph* graph : graphs_)
        graph->GetHelpText(item);
}

bool YGraphEditor::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    bool hasState = YControl::SaveState(item);
    for (size_t i = 0; i < graphs_.size(); i++) {
        YXMLItem state(NameOfGraph(i));
        item.RemoveSubItemsNamed(state.GetName());
        if (!graphs_[i]->SaveState(state))
            continue;
        item.AddSubItem(std::make_unique<YXMLItem>(std::move(state)));
        hasState = true;
    }
    return hasState;
}

void YGraphEditor::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::RestoreState(item);
    for (size_t i = 0; i < graphs_.size(); i++)
        if (const YXMLItem* state = item.FindSubItem(NameOfGraph(i)))
            graphs_[i]->LoadState(*state);
    UpdateMappings();
}
