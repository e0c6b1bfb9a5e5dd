/*
 * Works out which rows are in view and their rectangles, for two layouts: lines of equally high
 * rows, by plain arithmetic, and columns of rows with different heights, by placing them one after
 * another. Update must run after a change of the public fields, since the questions about places
 * are answered from what it stored. Scrolling sets first_ and runs Update again, which may pull it
 * back.
 */
#include "lists/YListGeometry.h"

void YListGeometry::Update() {
    visibleCount_ = wholeCount_ = 0;
    places_.clear();
    first_ = std::clamp(first_, 0, std::max(0, rowCount - 1));
    if (rowCount > 0 && columnCount > 0)
        rowHeight ? UpdateLines() : UpdateColumns();
}

void YListGeometry::UpdateLines() {
    const int height = std::max(0, area.Height()), wholeLines = height / rowHeight;
    wholeCount_ = columnCount * wholeLines;
    visibleCount_ = wholeCount_ + (height % rowHeight ? columnCount : 0);
    const int lines = (rowCount + columnCount - 1) / columnCount;
    // The first row always begins a line, and scrolling stops when the last line is in view. With
    // height 100, rows of 30, three columns and 20 rows there are 7 lines and 3 whole ones, so
    // first_ is at most 12.
    first_ = std::min(first_ / columnCount, std::max(0, lines - std::max(1, wholeLines))) * columnCount;
}

void YListGeometry::UpdateColumns() {
    View view = Fill(first_);
    // Steps back as long as the view still reaches the last row whole, so no room stays empty at
    // the end while earlier rows could fill it.
    while (view.holdsRest && first_ > 0) {
        View earlier = Fill(first_ - 1);
        if (!earlier.holdsRest)
            break;
        view = std::move(earlier);
        first_--;
    }
    places_ = std::move(view.places);
    wholeCount_ = std::max(1, view.wholeCount);
    visibleCount_ = std::max(wholeCount_, static_cast<int>(places_.size()));
}

YListGeometry::View YListGeometry::Fill(int first) const {
    View view;
    int row = first;
    for (int column = 0; column < columnCount; column++) {
        for (int top = area.top; row < rowCount; row++) {
            // Added in 64 bits, since a very high row could overflow an int. The bottom belongs to
            // the row, hence the -1 here and the +1 for the next top.
            const int height = heightOf(row), bottom = YClampCoordinate(int64_t{top} + height - 1);
            const bool isWhole = bottom <= area.bottom;
            // With an area from 0 to 99, two columns and three rows of 60, row 1 doesn't fit under
            // row 0 and opens the second column; row 2 is then shown there in part.
            if (!isWhole && (column < columnCount - 1 || top > area.bottom))
                break;
            view.places.push_back(YRect::At({area.left + column * columnWidth, top}, columnWidth, height));
            view.wholeCount += isWhole;
            if (!isWhole)
                return view;
            top = bottom + 1;
        }
    }
    view.holdsRest = row == rowCount;
    return view;
}

void YListGeometry::ScrollTo(int first) {
    first_ = first;
    Update();
}

void YListGeometry::ScrollToShow(int row) {
    if (row < first_ || wholeCount_ == 0)
        return ScrollTo(row);
    if (row < first_ + wholeCount_)
        return;
    // Makes the line of the row the last whole one. With three columns, 9 whole rows and row 14,
    // the view begins at 6 and ends with 14.
    if (rowHeight)
        return ScrollTo((row / columnCount + 1) * columnCount - wholeCount_);
    int first = row;
    // Goes back only while the row would still be whole in view.
    while (first > 0 && Fill(first - 1).wholeCount > row - first + 1)
        first--;
    ScrollTo(first);
}

int YListGeometry::GetLastPosition() const {
    if (rowCount == 0)
        return 0;
    const int step = GetLineStep();
    return step == 1 ? rowCount - 1 : (rowCount + step - 1) / step * step;
}

YRect YListGeometry::GetRowRect(int row) const {
    const int place = row - first_;
    if (place < 0 || place >= visibleCount_ || row >= rowCount)
        return {};
    if (!rowHeight)
        return place < static_cast<int>(places_.size()) ? places_[place] : YRect();
    return YRect::At({area.left + place % columnCount * columnWidth, area.top + place / columnCount * rowHeight},
                     columnWidth, rowHeight);
}

int YListGeometry::GetRowAt(YPoint point) const {
    if (rowCount == 0)
        return -1;
    // At least 1 in the divisor and the factor keeps a list without columns or width from dividing
    // by zero.
    const int column = std::clamp((point.x - area.left) / std::max(1, columnWidth), 0, std::max(0, columnCount - 1));
    const int row = rowHeight ? first_ + (point.y - area.top) / rowHeight * std::max(1, columnCount) + column
                              : GetRowInColumns(point, column);
    return std::clamp(row, 0, rowCount - 1);
}

// Beyond the area it goes on counting in rows as high as the first one.
int YListGeometry::GetRowInColumns(YPoint point, int column) const {
    if (point.y < area.top)
        return first_ + (point.y - area.top) / heightOf(first_);
    if (point.y > area.bottom)
        return first_ + visibleCount_ + (point.y - area.bottom) / heightOf(first_);
    // Counts the rows that end before the point. Below the last row of a column this gives the
    // first row of the next one; GetRowAt limits the result to the last row.
    int row = first_;
    for (const YRect& place : places_)
        if (place.left < area.left + column * columnWidth ||
            (place.left == area.left + column * columnWidth && place.bottom < point.y))
            row++;
    return row;
}
