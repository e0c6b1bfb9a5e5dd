/*
 * Assigns controls to the cells of a table and places them between the bars. cells_ runs row by
 * row, so cell i stands in column i % column count and row i / column count, and its length has to
 * equal columns times rows. For a layout MeasureTracks finds the least size of each track from its
 * cells, Fit shares out the length, and GetSpan gives the pixels in which a control is placed.
 */
#include "controls/YSplitterGrid.h"

#include "controls/YControl.h"
#include "style/YStyle.h"

void YSplitterGrid::SetDimensions(int columnCount, int rowCount) {
    columnCount = std::max(0, columnCount);
    rowCount = std::max(0, rowCount);
    std::vector<YControl*> before(static_cast<size_t>(columnCount) * rowCount);
    // After the swap before holds the old table and cells_ the new, empty one.
    before.swap(cells_);
    for (size_t i = 0; i < before.size(); i++) {
        const int column = static_cast<int>(i) % columns.GetCount(), row = static_cast<int>(i) / columns.GetCount();
        // A control keeps its column and row though its index changes: from 3 to 2 columns, column
        // 1 of row 1 moves from index 4 to 3.
        if (column < columnCount && row < rowCount)
            cells_[row * columnCount + column] = before[i];
        else if (before[i])
            RemoveControl(*before[i]);
    }
    // The counts change last, because the loop reads the old table by the old number of columns.
    columns.SetCount(columnCount);
    rows.SetCount(rowCount);
}

void YSplitterGrid::SetCell(int column, int row, YControl* control) {
    if (column < 0 || row < 0 || column >= columns.GetCount() || row >= rows.GetCount())
        YRaise(u"Index out of range.");
    YControl*& cell = cells_[row * columns.GetCount() + column];
    if (control == cell)
        return;
    // Remove also sets the cell to null, which is all that a null control asks for.
    if (cell)
        Remove(*cell);
    if (!control)
        return;
    AddControl(*control);
    cell = control;
    // The newest control decides for its whole column and row, and replaces the weights that
    // earlier ones gave them.
    columns[column].weight = control->placing.ratio.width;
    rows[row].weight = control->placing.ratio.height;
}

void YSplitterGrid::Add(YControl& control) {
    const auto empty = std::ranges::find(cells_, nullptr);
    if (empty == cells_.end())
        YRaise(u"Index out of range.");
    const int index = static_cast<int>(empty - cells_.begin());
    SetCell(index % columns.GetCount(), index / columns.GetCount(), &control);
}

void YSplitterGrid::Remove(YControl& control) {
    RemoveControl(control);
    std::ranges::replace(cells_, &control, nullptr);
}

int YSplitterGrid::GetBarSize(YAxis axis) const {
    return GetOwner().GetStyle().GetMetric(axis == YAxis::X ? YStdMetric::VSplitterSize : YStdMetric::HSplitterSize);
}

void YSplitterGrid::MeasureTracks() {
    // Starts again from 1, as the loop below can only raise a track; otherwise it would stay wide
    // after its controls shrank or left.
    for (const YAxis axis : {YAxis::X, YAxis::Y})
        for (int i = 0; i < TracksAlong(axis).GetCount(); i++)
            TracksAlong(axis)[i].minimal = 1;
    for (size_t i = 0; i < cells_.size(); i++) {
        const YSize size = cells_[i] ? cells_[i]->GetMinimalSize() : YSize{};
        int& width = columns[static_cast<int>(i) % columns.GetCount()].minimal;
        int& height = rows[static_cast<int>(i) / columns.GetCount()].minimal;
        width = std::max(width, size.width + 1);
        height = std::max(height, size.height + 1);
    }
}

void YSplitterGrid::Measure(YLayoutNeeds& needs, YMeasure) {
    MeasureTracks();
    needs.required = needs.required.Raised(
        {columns.GetMinimalLength(GetBarSize(YAxis::X)), rows.GetMinimalLength(GetBarSize(YAxis::Y))});
    needs.ClearSpares();
}

YRect YSplitterGrid::Arrange(const YRect& area) {
    // Minimal sizes are taken anew, so the result does not depend on an earlier Measure.
    MeasureTracks();
    for (const YAxis axis : {YAxis::X, YAxis::Y})
        TracksAlong(axis).Fit(YAlong(area, axis).Length(), GetBarSize(axis));
    for (size_t i = 0; i < cells_.size(); i++) {
        const YSpan x = columns.GetSpan(static_cast<int>(i) % columns.GetCount(), GetBarSize(YAxis::X));
        const YSpan y = rows.GetSpan(static_cast<int>(i) / columns.GetCount(), GetBarSize(YAxis::Y));
        if (cells_[i])
            cells_[i]->PlaceInRect(YRect{x.first, y.first, x.last, y.last}.MovedBy(area.TopLeft()));
    }
    return {};
}

YAxes YSplitterGrid::GetAdaptFlags() const {
    YAxes axes;
    // One visible control with a ratio above zero is enough to flag a direction; hidden ones do
    // not count.
    for (const YControl* control : controls_)
        if (control->IsVisible())
            axes = axes | YAxes{control->placing.ratio.width > 0, control->placing.ratio.height > 0};
    return axes;
}
