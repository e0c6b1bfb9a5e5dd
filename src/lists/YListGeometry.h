#pragma once

#include <functional>

#include "controls/YAxis.h"

// Which rows of a list are in view and where each of them stands. It knows neither rows nor windows: it is told the
// area, the columns and the heights. After a change of those, Update.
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

    void Update();               // brings the first row so far back that the view is full
    bool ScrollTo(int first);    // answers whether that changed anything
    bool ScrollToShow(int row);  // as little as needed

    int GetFirst() const { return first_; }
    int GetVisibleCount() const { return visibleCount_; }  // at least in part
    int GetWholeCount() const { return wholeCount_; }      // a page
    int GetLastPosition() const;                           // of a scroll bar that counts rows
    int GetHeight(int row) const { return rowHeight ? rowHeight : heightOf(row); }
    YRect GetRowRect(int row) const;   // empty when it is not in view
    int GetRowAt(YPoint point) const;  // the nearest one; -1 without rows
private:
    int first_ = 0;
    int visibleCount_ = 0;
    int wholeCount_ = 0;
};
