/*
 * Keeps the list of graphs, places the plot and the zoomers, and saves and restores state. The
 * graphs are not owned: each one holds a pointer back to the editor, and adding and removing keep
 * list and pointer in step. The zoomers hold the true position of the view, and view_ is a copy of
 * it in which y counts upwards. A change of view therefore goes to the zoomers first, then
 * TakeView reads it back, tells the graphs and asks for a repaint.
 */
#include "graphs/editor/YGraphEditor.h"

#include "controls/YLayoutCorner.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YOverlayPainter.h"
#include "io/YUnit.h"

namespace {

// Pixels before scaling.
constexpr int kLabelHeight = 17;
constexpr int kSmallestHeight = 30;
constexpr double kSmallestView = 1e-8;  // of the range
constexpr YSize kRoomToWork{96, 96};    // that a plot wants beyond its smallest size

// State is stored under the graph's place in the list, so it reaches the right graph only if the
// graphs are added in the same order again.
YString NameOfGraph(size_t index) { return u"graph" + YString::FromInteger(static_cast<int64_t>(index)); }

}  // namespace

YGraphEditor::YGraphEditor(YControl* parent, YString name)
    : YControl(parent, std::move(name)),
      zoomerX_(AddChild<YZoomer>(u"ZoomerX", YAxis::X, 0.0, 1.0, YZoomButtons(), kSmallestView)),
      zoomerY_(AddChild<YZoomer>(u"ZoomerY", YAxis::Y, 0.0, 1.0, YZoomButtons(), kSmallestView)) {
    SetControlType(YControlType::Control);
    auto& layout = AddLayout<YLayoutCorner>();
    layout.AddToEdge(YSide::Bottom, zoomerX_);
    layout.AddToEdge(YSide::Right, zoomerY_);
    // Moving a zoomer by hand thus ends in the same place as SetView does.
    for (YZoomer* zoomer : {&zoomerX_, &zoomerY_})
        zoomer->onNotify.AddHandler(this, &YGraphEditor::TakeView);
    for (YGraphAxis* axis : {&xAxis, &yAxis, &rightAxis})
        axis->text = YFormatPercent;
    yAxis.labelSpacing = rightAxis.labelSpacing = 30;
    rightAxis.hasLabels = false;
    ApplyStyleDefaultSize();
}

// The graphs may live longer than the editor. Their pointers to it are cleared here, so that their
// destructors don't call an editor that is gone.
YGraphEditor::~YGraphEditor() { RemoveAllGraphs(); }

void YGraphEditor::AddGraph(YGraph& graph, bool takeRanges) {
    const YWindowWriter lock(*this);
    graphs_.push_back(&graph);
    graph.editor_ = this;
    // The graph is already in the list, so a size of 1 means that it is the first. A later one
    // leaves the axes alone even if it asks.
    if (takeRanges && graphs_.size() == 1) {
        const YGraphRanges ranges = graph.GetRanges();
        xAxis.from = ranges.minX;
        xAxis.to = ranges.maxX;
        yAxis.from = ranges.minY;
        yAxis.to = ranges.maxY;
    }
    // The flag is read here only to create the painter; setting it afterwards would leave the
    // graph without one, while PaintGraphs skips it.
    if (graph.isOverlay)
        graph.overlayPainter = &AddChild<YGraph::YOverlayPainter>(*this, graph);
    graph.UpdateMapping(*this);
    RequestLayout();
}

// The destructor of YGraph comes here too, when the derived part of the graph is already gone, so
// nothing here may rely on its overridden methods.
void YGraphEditor::RemoveGraph(YGraph& graph) {
    const YWindowWriter lock(*this);
    if (YControl* painter = std::exchange(graph.overlayPainter, nullptr))
        DeleteChild(*painter);
    graph.editor_ = nullptr;
    std::erase(graphs_, &graph);
    Invalidate();
}

void YGraphEditor::RemoveAllGraphs() {
    const YWindowWriter lock(*this);
    // RemoveGraph erases from the list, which would break a loop that iterates over it.
    while (!graphs_.empty())
        RemoveGraph(*graphs_.back());
}

YString YGraphEditor::GetPointText(YPointF units) const {
    return pointText ? pointText(units) : xAxis.text(units.x) + u"\n" + yAxis.text(units.y);
}

YGraphEditor::Margins YGraphEditor::GetMargins() const {
    // With labels at the left and below only, the margins are 41, 5, 5 and 17 from left to bottom,
    // before scaling.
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
    // Overlay painters get more than the plot: everything up to the top and right edges of the
    // client area, and 2 pixels beyond the plot at the left and below.
    const YRect overlay{plot_.left - 2, client.top, client.right, plot_.bottom + 2};
    for (const YGraph* graph : graphs_)
        if (YControl* painter = graph->overlayPainter) {
            painter->SetPosition(overlay.TopLeft());
            painter->SetSize(YSizeOf(overlay));
        }
    // Comes last, because graphs may read the new plot_ when they are told.
    UpdateMappings();
}

// Each change of plot_ or view_ ends here. The scales drop their layout before the graphs are
// told.
void YGraphEditor::UpdateMappings() {
    for (YGraphScale* scale : {&xScale_, &yScale_, &rightScale_})
        scale->Forget();
    for (YGraph* graph : graphs_)
        graph->UpdateMapping(*this);
}

void YGraphEditor::SetZoomable(YAxes zoomable) {
    zoomerX_.SetVisible(zoomable.x);
    zoomerY_.SetVisible(zoomable.y);
}

// A zoomer takes a start and a length, and the vertical one counts from the top. Showing 0.2 to
// 0.5 in y gives it start 0.5 and length 0.3; TakeView turns 0.5 to 0.8 back into 0.2 to 0.5.
void YGraphEditor::SetView(const YGraphView& view) {
    zoomerX_.SetView(view.fromX, view.toX - view.fromX);
    zoomerY_.SetView(1 - view.toY, view.toY - view.fromY);
    TakeView();
}

void YGraphEditor::TakeView() {
    const YWindowWriter lock(*this);
    view_ = {zoomerX_.GetStart(), zoomerX_.GetEnd(), 1 - zoomerY_.GetEnd(), 1 - zoomerY_.GetStart()};
    UpdateMappings();
    Invalidate();
}

// Needs a plot with some width. With a plot from 40 to 240 and a view from 0.5 to 1, pixel 90
// gives 0.5 + 0.5 * 50 / 200 = 0.625. Pixels outside the plot give fractions outside the view.
double YGraphEditor::PixelToViewX(int x) const {
    return view_.fromX + (view_.toX - view_.fromX) * (x - plot_.left) / (plot_.right - plot_.left);
}

// Rows grow downwards and values upwards, so the bottom of the plot gives fromY and its top toY.
double YGraphEditor::PixelToViewY(int y) const {
    return view_.fromY + (view_.toY - view_.fromY) * (plot_.bottom - y) / (plot_.bottom - plot_.top);
}

// Only stores the text. Paint empties it before the graphs paint and draws it after them, so the
// last graph that calls this wins.
void YGraphEditor::ShowReadout(YString text, YColor color) {
    readout_ = std::move(text);
    readoutColor_ = color;
}

void YGraphEditor::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    item.SetAttribute(u"controlname", YTranslate(u"Graph editor"));
    item.SetAttribute(u"control", YTranslate(u"Graph editor will show and edit one or more graphs."));
    const YAxes zoomable = GetZoomable();
    const struct {
        YString text;
        bool applies;
    } lines[] = {
        {u"<control>Zoomers</control> below and on the right control zoom and position of the view.", zoomable.Any()},
        {u"<control>Mouse wheel</control> zooms in or out. Alternatively you can zoom in using <control>Alt + right "
         u"button double click</control> and out using <control>Alt + left button double click</control>. You can also "
         u"use keyboard <control>numbers 0 to 9</control> to quickly set zoom level.",
         zoomable.Both()},
        {u"<control>Drag a rectangle using the left mouse button while holding Alt</control> zooms into the selected "
         u"rectangle if possible.",
         zoomable.Both()},
        {u"<control>Drag using the left mouse button while holding Alt and Ctrl</control> scrolls the view. This is "
         u"not possible when zoomed all the way out.",
         zoomable.Both()},
    };
    for (const auto& [text, applies] : lines)
        if (applies)
            item.AddSubItem(u"controlitem").SetText(YTranslate(text));
    // Graphs of one kind are used alike.
    const auto isTold = [&](const YString& text) {
        return std::ranges::any_of(item.GetSubItems(), [&](const auto& line) { return line->GetText() == text; });
    };
    // Each line added counts in the next search, so a text that several graphs share, or that one
    // graph repeats, appears once.
    for (const YGraph* graph : graphs_) {
        YXMLItem own;
        graph->GetHelpText(own);
        for (const auto& line : own.GetSubItems())
            if (!isTold(line->GetText()))
                item.AddSubItem(u"controlitem").SetText(line->GetText());
    }
}

bool YGraphEditor::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    bool hasState = YControl::SaveState(item);
    for (size_t i = 0; i < graphs_.size(); i++) {
        YXMLItem state(NameOfGraph(i));
        // Removed before the graph is asked, so that one with nothing to save leaves no old entry
        // behind.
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
    // Reads the zoomers again in case the call of the base class has moved them. Graphs without a
    // stored entry have kept what they had.
    TakeView();
}
