/*
 * Places controls in a table whose rows grow on demand. A cursor of column_ and row_ tells where
 * the next control goes, and each row holds one pointer per column, set only in the cell where a
 * control starts. Measuring and arranging first find row heights, then column widths, and then the
 * heights of plastic rows, which depend on these widths. The results for rows are stored in the
 * rows themselves and are overwritten by each pass, while those for columns live only during the
 * call.
 */
#include "controls/YLayoutGrid.h"

#include "controls/YControl.h"

YLayoutGrid::YLayoutGrid(YControl& owner, int columns, int rows) : YLayout(owner), columnCount_(std::max(1, columns)) {
    // New rows get columnCount_ cells, so the column count has to be set before this.
    SetRowCount(rows);
}

YLayoutGrid::Row& YLayoutGrid::GetNextRow() {
    if (row_ >= GetRowCount())
        SetRowCount(row_ + 1);
    return rows_[row_];
}

void YLayoutGrid::Add(YControl& control) {
    while (IsTaken(GetNextRow(), column_))  // a row that was removed has moved the next cell back
        NextCell();
    // The last call of GetNextRow in the loop has made sure that this row exists.
    SetCell(column_, row_, control);
    SkipCells(1);
}

void YLayoutGrid::Add(YControl& control, int columns, int rows) {
    // SetCell resets both spans to 1, so they are set after this. Add has already moved the cursor
    // by one cell; for 3 columns, 2 more are skipped.
    Add(control);
    control.placing.columns = columns;
    control.placing.rows = rows;
    SkipCells(columns - 1);
}

void YLayoutGrid::SetCell(int column, int row, YControl& control) {
    if (YControl* present = rows_[row].cells[column])
        RemoveControl(*present);
    // This has to come before AddControl, which would otherwise call Remove on this grid. That can
    // erase a row that has become empty, and the row index would then point to another one.
    if (control.GetLayout() == this) {  // it moves; the row that it leaves stays
        std::ranges::replace(rows_[GetRowOf(control)].cells, &control, nullptr);
        RemoveControl(control);
    }
    rows_[row].cells[column] = &control;
    AddControl(control);
    control.placing.columns = control.placing.rows = 1;
}

void YLayoutGrid::AddRow() {
    // The cursor goes just past the last row, and GetNextRow creates the row there. Cells that
    // were free further up are no longer filled by Add.
    row_ = GetRowCount();
    column_ = 0;
    GetNextRow();
}

int YLayoutGrid::NextCell() {
    GetNextRow();
    const int column = column_ + 1;
    column_ = column % columnCount_;
    row_ += column_ == 0;
    // Answers the column before it wraps: from the last of 3 columns it gives 3, while the cursor
    // stands at column 0 of the next row. That row is only created when it is needed.
    return column;
}

void YLayoutGrid::SkipCells(int count) {
    for (; count > 0; count--)
        NextCell();
}

bool YLayoutGrid::IsTaken(const Row& row, int column) const {
    // A control covers cells to its right that hold null themselves. One in column 1 with a span
    // of 2 reaches up to 3, so column 2 is taken and column 3 is free.
    for (int i = 0; i <= column; i++)
        if (row.cells[i] && i + GetColumnSpan(*row.cells[i], i) > column)
            return true;
    return false;
}

int YLayoutGrid::GetRowOf(const YControl& control) const {
    const auto holds = [&](const Row& row) { return std::ranges::count(row.cells, &control) > 0; };
    // Answers GetRowCount() when no row holds the control; Remove relies on this.
    return static_cast<int>(std::ranges::find_if(rows_, holds) - rows_.begin());
}

void YLayoutGrid::Remove(YControl& control) {
    RemoveControl(control);
    const int row = GetRowOf(control);
    if (row == GetRowCount())
        return;
    std::ranges::replace(rows_[row].cells, &control, nullptr);
    // A row disappears with its last control, and the rows below move up. The cursor then goes
    // back one row, but not above the first.
    if (std::ranges::count(rows_[row].cells, nullptr) < columnCount_)
        return;
    rows_.erase(rows_.begin() + row);
    row_ = std::max(0, row_ - 1);
}

void YLayoutGrid::SetColumnCount(int count) {
    columnCount_ = std::max(1, count);
    for (Row& row : rows_) {
        // Controls in the columns that are cut off leave the layout first, since their cells are
        // about to go. When the count grows, this loop does nothing and the new cells are null.
        for (size_t column = columnCount_; column < row.cells.size(); column++)
            if (row.cells[column])
                RemoveControl(*row.cells[column]);
        row.cells.resize(columnCount_);
    }
    if (column_ >= columnCount_) {
        column_ = 0;
        row_++;
    }
}

void YLayoutGrid::SetRowCount(int count) {
    rows_.resize(std::max(0, count), Row{std::vector<YControl*>(columnCount_)});
}

int YLayoutGrid::GetColumnSpan(const YControl& control, int column) const {
    // A span ends at the last column: 5 columns asked for from column 2 of 4 become 2.
    return std::clamp(control.placing.columns, 1, columnCount_ - column);
}

int YLayoutGrid::GetWidthOf(const Columns& columns, int first, int count) const {
    // The gaps between the columns belong to the width: 10, 20 and 30 with a space of 4 give 68.
    int width = (count - 1) * GetSpace();
    for (int column = first; column < first + count; column++)
        width += columns[column].width;
    return width;
}

void YLayoutGrid::MeasureRows(YMeasure measure) {
    for (Row& row : rows_) {
        row.height = row.least = row.weight = 0;
        // A row stays plastic only if all its visible controls of one row are so. One without such
        // controls stays plastic with height 0.
        row.isPlastic = true;
        for (const YControl* control : row.cells) {
            if (!control || !control->IsVisible() || control->placing.rows > 1)
                continue;
            row.isPlastic &= control->placing.isPlastic;
            row.least = std::max(row.least, control->GetMeasuredSize(YMeasure::Minimal).height);
            row.height = std::max(row.height, control->GetMeasuredSize(measure).height);
            if (!fillsHeight || !control->placing.ratio.height)  // the control keeps its height, even above its least
                row.height = std::max(row.height, control->GetMeasuredSize(YMeasure::Current).height);
            row.weight = std::max(row.weight, control->placing.ratio.height);
        }
    }
}

bool YLayoutGrid::MeasureColumns(Columns& columns, YMeasure measure) const {
    struct Spanning {
        int column;
        int count;
        int width;
    };
    std::vector<Spanning> spanning;
    bool isAnyVisible = false;
    for (int column = 0; column < columnCount_; column++)
        for (const Row& row : rows_) {
            YControl* control = row.cells[column];
            if (row.isPlastic || !control || !control->IsVisible())
                continue;
            isAnyVisible = true;
            // A plastic control in an ordinary row derives its width from the row height, so
            // MeasureRows must have run before.
            const int width = control->placing.isPlastic ? control->GetPlasticExtent(YAxis::X, row.height)
                                                         : control->GetMeasuredSize(measure).width;
            const int count = GetColumnSpan(*control, column);
            if (count > 1) {
                spanning.push_back({column, count, width});
                continue;
            }
            columns[column].width = std::max(columns[column].width, width);
            if (!control->placing.isPlastic)
                columns[column].weight = std::max(columns[column].weight, control->placing.ratio.width);
        }
    // Spanning controls come last, because only then is it known how much their columns offer
    // already and which of them have weights.
    for (const auto& [column, count, width] : spanning)
        SpreadWidth(columns, column, count, width);
    return isAnyVisible;
}

// Makes the columns below a control wide enough for it.
void YLayoutGrid::SpreadWidth(Columns& columns, int first, int count, int width) const {
    const auto covered = std::span(columns).subspan(first, count);
    int unweighted = 0;
    int64_t weights = 0;
    for (const Column& column : covered) {
        unweighted += column.weight ? 0 : column.width;
        weights += column.weight;
    }
    const int missing = width - unweighted;
    if (missing <= 0)
        return;
    // Without weights the missing width is added evenly and the first column takes the remainder:
    // 10 over 3 columns gives 4, 3 and 3. With weights only the weighted columns grow: 90 at
    // weights 100 and 200 asks for 30 and 60.
    for (Column& column : covered)
        if (!weights)
            column.width += &column == &covered[0] ? missing - (count - 1) * (missing / count) : missing / count;
        else if (column.weight)
            column.width = std::max(column.width, static_cast<int>(missing * int64_t{column.weight} / weights));
}

// Columns with weights are as wide as these say, and the neediest of them has enough.
void YLayoutGrid::KeepProportions(Columns& columns) const {
    int64_t weights = 0, largest = 0;
    for (const Column& column : columns)
        weights += column.weight;
    // Finds the total at which each weighted column has enough. Widths 50 and 60 with weights 100
    // and 300 ask for 200 and 80, so 200 is shared out as 50 and 150.
    for (const Column& column : columns)
        if (column.weight > 0)
            largest = std::max(largest, column.width * weights / column.weight);
    for (Column& column : columns)
        if (column.weight > 0)
            column.width = static_cast<int>(largest * column.weight / weights);
}

// Where some columns of a group have a weight and others not, the widest one decides.
void YLayoutGrid::GroupColumns(Columns& columns) const {
    if (columnGroup <= 0 || columnGroup >= columnCount_)
        return;
    for (int first = 0; first < columnGroup; first++) {
        int widest = 0;
        bool hasWeight = false, hasNone = false;
        // Columns at a distance of columnGroup belong together: with 2 in a table of 6, these are
        // 0, 2, 4 and 1, 3, 5.
        for (int column = first; column < columnCount_; column += columnGroup) {
            widest = std::max(widest, columns[column].width);
            (columns[column].weight > 0 ? hasWeight : hasNone) = true;
        }
        for (int column = first; hasWeight && hasNone && column < columnCount_; column += columnGroup)
            if (columns[column].weight > 0)
                columns[column] = {widest, 0};
    }
}

void YLayoutGrid::MeasurePlasticRows(const Columns& columns) {
    for (Row& row : rows_) {
        if (!row.isPlastic)
            continue;
        row.height = 0;
        for (int column = 0; column < columnCount_; column++) {
            YControl* control = row.cells[column];
            if (!control || !control->IsVisible() || control->placing.rows > 1)
                continue;
            const YSize border = 2 * control->placing.border;
            // The border is taken off the width before the height is asked for, and added to the
            // height afterwards: at a width of 100 and a border of 3, the control answers for 94.
            const int width = GetWidthOf(columns, column, GetColumnSpan(*control, column)) - border.width;
            row.height = std::max(row.height, control->GetPlasticExtent(YAxis::Y, width) + border.height);
        }
    }
}

void YLayoutGrid::Measure(YLayoutNeeds& needs, YMeasure measure) {
    Columns columns(columnCount_);
    MeasureRows(measure);
    // Without a visible control in an ordinary row, the needs pass on unchanged.
    if (!MeasureColumns(columns, measure))
        return;
    KeepProportions(columns);
    MeasurePlasticRows(columns);
    GroupColumns(columns);

    const int space = GetSpace();
    int height = 0;
    for (const Row& row : rows_)
        height += row.height > 0 ? row.height + space : 0;
    // The last row has no gap after it: 30 and 20 with a space of 4 add up to 58, which leaves 54.
    height = std::max(0, height - space);
    needs.used.height += height + space;
    needs.required.height -= height + space;
    needs.spareLeft = needs.spareRight = 0;
    // Only the part of the last gap that exceeds the requirement is spare. If 56 were required and
    // 54 + 4 are used, 2 are spare; the requirement is then raised to 0.
    needs.spareTop = std::clamp(-needs.required.height, 0, space);
    needs.required = needs.required.Raised({GetWidthOf(columns, 0, columnCount_), 0});
}

// By the present sizes; hidden controls keep their column open.
void YLayoutGrid::MeasureArrangedColumns(Columns& columns) const {
    for (int column = 0; column < columnCount_; column++) {
        Column& measured = columns[column];
        bool isSpanned = false;
        for (const Row& row : rows_) {
            YControl* control = row.cells[column];
            if (row.isPlastic || !control)
                continue;
            if (GetColumnSpan(*control, column) > 1)
                isSpanned = true;
            else if (control->placing.isPlastic)
                measured.width = std::max(measured.width, control->GetPlasticExtent(YAxis::X, row.height));
            else if (!control->placing.ratio.width)
                measured.width = std::max(measured.width, control->GetMeasuredSize(YMeasure::Current).width);
            else
                measured.weight = std::max(measured.weight, control->placing.ratio.width);
        }
        // An empty column takes a share of the free width if a spanning control starts in it or
        // the column before it has a fixed width. Other empty columns stay at 0.
        const bool fillsGap = isSpanned || (column > 0 && columns[column - 1].width > 0);
        if (!measured.width && !measured.weight && fillsGap)
            measured.weight = 100;
    }
    // A second pass, since SpreadWidth needs the weights of all columns. Spanning controls with a
    // width ratio of their own ask for nothing here.
    for (int column = 0; column < columnCount_; column++)
        for (const Row& row : rows_) {
            YControl* control = row.cells[column];
            if (!control || control->placing.ratio.width || GetColumnSpan(*control, column) <= 1)
                continue;
            const int width = control->placing.isPlastic ? control->GetPlasticExtent(YAxis::X, row.height)
                                                         : control->GetMeasuredSize(YMeasure::Current).width;
            SpreadWidth(columns, column, GetColumnSpan(*control, column), width);
        }
}

void YLayoutGrid::ShareWidth(Columns& columns, int width) const {
    int64_t free = width - (columnCount_ - 1) * GetSpace();
    int64_t weights = 0;
    for (const Column& column : columns) {
        free -= column.weight ? 0 : column.width;
        weights += column.weight;
    }
    for (Column& column : columns) {
        if (column.weight <= 0)
            continue;
        // Dividing what is left by the weights that are left loses no pixel to rounding: 100 over
        // three equal weights gives 33, 33 and 34. A column that is already wider keeps its width,
        // and the later ones share less.
        column.width = std::max(column.width, static_cast<int>(free * column.weight / weights));
        free -= column.width;
        weights -= column.weight;
    }
}

// No row gets less than it needs while others have more.
void YLayoutGrid::ShareHeight(int height) {
    // Every occupied row takes off a gap, even the last, so one is added in advance: a height of
    // 100 with two rows and a space of 4 leaves 96.
    int64_t free = height + GetSpace(), weights = 0;
    for (const Row& row : rows_) {
        if (row.weight > 0 || row.height > 0)
            free -= GetSpace() + (row.weight > 0 ? 0 : row.height);
        weights += row.weight;
    }
    const auto isNeedy = [&](const Row& row) { return row.weight > 0 && row.least > free * row.weight / weights; };
    // Fixing a needy row shrinks the shares of the others, so the search starts again from the
    // top. With 90 free, equal weights and least heights of 50, 10 and 10, the first row gets 50
    // and the others 20 each. Each round clears one weight, so the loop ends.
    for (auto needy = rows_.begin(); (needy = std::ranges::find_if(rows_, isNeedy)) != rows_.end();) {
        needy->height = needy->least;
        free -= needy->least;
        weights -= std::exchange(needy->weight, 0);
    }
    for (Row& row : rows_) {
        if (row.weight <= 0)
            continue;
        row.height = static_cast<int>(free * row.weight / weights);
        free -= row.height;
        weights -= row.weight;
    }
}

YRect YLayoutGrid::Arrange(const YRect& area) {
    Columns columns(columnCount_);
    MeasureRows(YMeasure::Current);
    // Comes before the columns are measured, because plastic controls in ordinary rows derive
    // their width from the final row height.
    if (fillsHeight)
        ShareHeight(area.Height());
    MeasureArrangedColumns(columns);
    GroupColumns(columns);
    ShareWidth(columns, area.Width());
    MeasurePlasticRows(columns);

    YPoint corner = area.TopLeft();
    for (int row = 0; row < GetRowCount(); row++) {
        // A row without height takes no gap either, and its controls are not placed.
        if (rows_[row].height <= 0)
            continue;
        PlaceRow(row, corner, columns);
        corner.y += rows_[row].height + GetSpace();
    }
    return {area.left, corner.y, area.right, area.bottom};
}

void YLayoutGrid::PlaceRow(int row, YPoint corner, const Columns& columns) const {
    for (int column = 0; column < columnCount_; column++) {
        if (YControl* control = rows_[row].cells[column]) {
            const int rowCount = std::clamp(control->placing.rows, 1, GetRowCount() - row);
            // A control over several rows also covers the gaps between them: heights of 30 and 20
            // with a space of 4 give 54.
            int height = (rowCount - 1) * GetSpace();
            for (int i = row; i < row + rowCount; i++)
                height += rows_[i].height;
            control->PlaceInRect(
                YRect::At(corner, GetWidthOf(columns, column, GetColumnSpan(*control, column)), height));
        }
        corner.x += columns[column].width + GetSpace();
    }
}

YAxes YLayoutGrid::GetAdaptFlags() const {
    YAxes axes;
    for (const Row& row : rows_)
        for (const YControl* control : row.cells)
            if (control && control->IsVisible())
                axes = axes | (control->GetAdaptFlags() &
                               YAxes{control->placing.ratio.width > 0, control->placing.ratio.height > 0});
    // Extra height is of use only when the grid shares it out among its rows, whatever the
    // controls say.
    return axes & YAxes{true, fillsHeight};
}

void YLayoutGrid::LoadFromXml(const YXMLItem& item) {
    YLayout::LoadFromXml(item);
    // Columns come before rows, so that new rows get the right number of cells. Clamping is done
    // in 64 bits, before the cast could cut off a large number.
    SetColumnCount(static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"columns", columnCount_), 1, 1000)));
    SetRowCount(static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"rows", GetRowCount()), 0, 10000)));
    fillsHeight = item.GetAttributeInt(u"verticalfill", fillsHeight) != 0;
    columnGroup = static_cast<int>(item.GetAttributeInt(u"columnspancount", columnGroup));
}

void YLayoutGrid::LoadControlAttributes(YControl& control, const YXMLItem& item) {
    const YPlacing present = control.placing;
    control.placing.columns = static_cast<int>(item.GetAttributeInt(u"hspan", present.columns));
    control.placing.rows = static_cast<int>(item.GetAttributeInt(u"vspan", present.rows));
    // Add has passed the first cell already. The limit keeps a large span within one row's length:
    // 1000 in a grid of 4 columns skips 3 cells.
    SkipCells(std::min(control.placing.columns - 1, columnCount_ - 1));
}
