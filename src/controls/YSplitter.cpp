/*
 * Lets the user resize the columns and rows of a grid by dragging the bars between them. FindBars
 * turns the pointer's position into at most one bar per direction, kept in hovered_ for the look
 * and in dragged_ from press to release. Drag then moves the bars in cells_ and requests a layout,
 * which places the controls. SaveState writes the track sizes and RestoreState reads them as
 * weights of the tracks that exist, so the dimensions have to be set before a state is restored.
 */
#include "controls/YSplitter.h"

#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

YSplitter::YSplitter(YControl* parent, YString name, bool isFramed)
    : YPanel(parent, std::move(name), isFramed), cells_(AddLayout<YSplitterGrid>()) {
    if (!isFramed)
        SetControlType(YControlType::NoBackground);
    options.showsHover = true;
    options.leavesFeedbackToParent = false;
    options.isHelpSection = true;
}

void YSplitter::SetDimensions(int columns, int rows) {
    const YWindowWriter lock(*this);
    // A bar held during the change may be gone afterwards, and Drag would then index beyond the
    // tracks.
    dragged_ = {};
    cells_.SetDimensions(columns, rows);
    RequestLayout();
}

void YSplitter::SetCellControl(int column, int row, YControl* control) {
    const YWindowWriter lock(*this);
    if (control)
        control->ComputeMinimalSizes();
    cells_.SetCell(column, row, control);
}

void YSplitter::FillCells() {
    const int count = GetColumnCount() * GetRowCount();
    // With 3 columns child 4 lands in column 1 of row 1. Children beyond the last cell get none,
    // and cells beyond the last child stay as they are.
    for (int i = 0; i < count && i < static_cast<int>(GetChildren().size()); i++)
        SetCellControl(i % GetColumnCount(), i / GetColumnCount(), GetChildren()[i].get());
}

void YSplitter::Paint(YDrawer& drawer) {
    // PaintBars leaves the highlight of its last bar in the drawer, so the state is put back for
    // whatever is drawn next.
    const YDrawState state = drawer.GetState();
    PaintBars(drawer, YAxis::X, dragged_.column, hovered_.column);
    PaintBars(drawer, YAxis::Y, dragged_.row, hovered_.row);
    drawer.SetState(state);
}

// Only what the pointer could drag lights up.
void YSplitter::PaintBars(YDrawer& drawer, YAxis axis, int dragged, int hovered) const {
    YDrawState state = drawer.GetState();
    const YSplitterTracks& tracks = cells_.TracksAlong(axis);
    const YRect area = GetFullClientRect();
    const int size = cells_.GetBarSize(axis);
    for (int i = 0; i + 1 < tracks.GetCount(); i++) {
        // Spans count from the first track's start. In an area that starts at 2, a track ending at
        // 49 puts its bar at 2 + 49 + 1 = 52.
        const int start = YAlong(area, axis).first + tracks.GetSpan(i, size).last + 1;
        state.highlighted = i == hovered || i == dragged;
        drawer.SetState(state);
        GetStyle().PaintSplitter(drawer, YWithSpan(area, axis, {start, start + size - 1}), axis, i == dragged);
    }
}

YSplitter::Bars YSplitter::FindBars(YPoint point) const {
    const YRect area = GetFullClientRect();
    if (!area.Contains(point))
        return {};
    // Both directions are searched, so where two bars cross both are found, and a drag from there
    // moves both.
    return {cells_.columns.FindBar(point.x - area.left, cells_.GetBarSize(YAxis::X)),
            cells_.rows.FindBar(point.y - area.top, cells_.GetBarSize(YAxis::Y))};
}

// Sees the pointer on its way to the children, too.
bool YSplitter::PreviewSystemEvent(YControl* next, const YSystemEvent& event) {
    // With a child as next the pointer is not on a bar, so a lit one goes out here;
    // ProcessSystemEvent need not see that move.
    if (event.kind == Kind::MouseMove)
        Change(hovered_, next ? Bars{} : FindBars(event.point - GetWindowPosition()));
    return YPanel::PreviewSystemEvent(next, event);
}

bool YSplitter::ProcessSystemEvent(const YSystemEvent& event) {
    const YPoint point = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
            Change(dragged_, FindBars(point));
            // Keeps the bar from jumping to the pointer: a bar at 100 grabbed at 103 keeps 3, and
            // a pointer at 150 puts its start at 147. The offset between window and client area is
            // part of the difference too, and so cancels out in the drag.
            grabbedAt_ = point - GetStartOf(dragged_);
            return true;
        case Kind::LeftUp:
            Change(dragged_, Bars{});
            return true;
        case Kind::MouseMove:
            if (dragged_ != Bars{})
                Drag(point - grabbedAt_);
            return true;
        case Kind::MouseLeave:
            // Leaving ends the drag where it is; coming back needs a new press.
            Change(dragged_, Bars{});
            Change(hovered_, Bars{});
            [[fallthrough]];
        default:
            return YPanel::ProcessSystemEvent(event);
    }
}

YPoint YSplitter::GetStartOf(Bars bars) const {
    const auto startOf = [&](YAxis axis, int bar) {
        // A direction without a bar counts as 0, which does no harm because Drag skips it.
        return bar < 0 ? 0 : cells_.TracksAlong(axis).GetSpan(bar, cells_.GetBarSize(axis)).last + 1;
    };
    return {startOf(YAxis::X, bars.column), startOf(YAxis::Y, bars.row)};
}

void YSplitter::Drag(YPoint start) {
    const YWindowWriter lock(*this);
    if (dragged_.column >= 0)
        cells_.columns.MoveBar(dragged_.column, start.x, cells_.GetBarSize(YAxis::X));
    if (dragged_.row >= 0)
        cells_.rows.MoveBar(dragged_.row, start.y, cells_.GetBarSize(YAxis::Y));
    // Only the tracks have changed so far. The controls follow when the grid is arranged again.
    RequestLayout();
}

YPointerShape YSplitter::GetCursorAt(YPoint point) const {
    // The held bars decide during a drag, so the shape stays when the pointer runs ahead of a bar
    // that a minimal size has stopped.
    const Bars bars = dragged_ != Bars{} ? dragged_ : FindBars(point);
    if (bars == Bars{})
        return YPanel::GetCursorAt(point);
    return {bars.row < 0 ? YStdCursor::ArrowLR : bars.column < 0 ? YStdCursor::ArrowUD : YStdCursor::Size};
}

// The names differ in their number, and stored windows have them so.
bool YSplitter::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YPanel::SaveState(item);
    for (int i = 0; i < GetRowCount(); i++)
        item.SetAttributeDouble(YFormat(u"row{0}", i), cells_.rows.GetKept(i));
    for (int i = 0; i < GetColumnCount(); i++)
        item.SetAttributeDouble(YFormat(u"columns{0}", i), cells_.columns.GetKept(i));
    return true;
}

void YSplitter::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YPanel::RestoreState(item);
    const auto restore = [&](YSplitterTracks& tracks, std::u16string_view name) {
        // Stored pixels serve as weights, so the proportions survive in a window of another size.
        // A missing entry falls back to what the track has now, and 1 is also the least weight
        // that Fit counts with.
        for (int i = 0; i < tracks.GetCount(); i++)
            tracks[i].weight = std::clamp(item.GetAttributeDouble(YFormat(name, i), tracks.GetKept(i)), 1.0, 1e6);
    };
    restore(cells_.rows, u"row{0}");
    restore(cells_.columns, u"columns{0}");
}

void YSplitter::LoadFromXml(const YXMLItem& item) {
    YPanel::LoadFromXml(item);
    if (item.HasAttribute(u"background"))
        SetControlType(item.GetAttributeInt(u"background") ? YControlType::Control : YControlType::NoBackground);
    // Limited before the cast to int, and to 100 in each direction, so a document can ask for
    // 10000 cells at most.
    SetDimensions(static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"columns", 1), 1, kMostTracks)),
                  static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"rows", 1), 1, kMostTracks)));
}
