#pragma once

#include <functional>
#include <vector>

#include "controls/YAxis.h"

// Which rows of a list are in view and where each of them stands. It knows neither rows nor windows: it is told the
// area, the columns and the heights, and Update takes them over.
//
// Rows of one height fill the view line by line. Rows of different heights go down each column, and one that does not
// fit begins the next; only the last column shows a part of a row.
class YListGeometry {
public:
    YRect area;
    int rowCount = 0;
    int columnCount = 1;  // 0: there is no room for one
    int columnWidth = 1;
    int rowHeight = 1;                 // of all rows; 0: each has its own
    std::function<int(int)> heightOf;  // answers at least 1

    void Update();  // goes back as far as the last row leaves room
    void ScrollTo(int first);
    void ScrollToShow(int row);  // as little as needed

    int GetFirst() const { return first_; }
    int GetVisibleCount() const { return visibleCount_; }  // the rows that have room, at least in part
    int GetWholeCount() const { return wholeCount_; }      // a page
    int GetLastPosition() const;                           // of a scroll bar that counts rows
    int GetLineStep() const { return rowHeight ? std::max(1, columnCount) : 1; }  // to the row below
    YRect GetRowRect(int row) const;                                              // empty when it is not in view
    int GetRowAt(YPoint point) const;                                             // the nearest; -1 without rows

private:
    // Rows of different heights from one of them on.
    struct View {
        std::vector<YRect> places;
        int wholeCount = 0;
        bool holdsRest = false;  // all rows to the last one, and each of them whole
    };
    View Fill(int first) const;
    void UpdateLines();
    void UpdateColumns();
    int GetRowInColumns(YPoint point, int column) const;

    int first_ = 0;
    int visibleCount_ = 0;
    int wholeCount_ = 0;
    std::vector<YRect> places_;  // of rows of different heights
};
