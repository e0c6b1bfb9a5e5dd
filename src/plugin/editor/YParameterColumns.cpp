/*
 * Splits the groups into columns in the order they were added. Measure and Arrange both call
 * MakeColumns, which goes by minimal sizes only, so they agree as long as these sizes stay the
 * same. Arrange returns what remains to the right of the columns.
 */
#include "plugin/editor/YParameterColumns.h"

#include "controls/YControl.h"

void YParameterColumns::AddGroup(YControl& group, bool mayBeginColumn) {
    Add(group);
    if (mayBeginColumn)
        beginners_.push_back(&group);
}

void YParameterColumns::Remove(YControl& control) {
    RemoveControl(control);
    // Otherwise MakeColumns could compare with the address of a control that is gone.
    std::erase(beginners_, &control);
}

std::vector<YParameterColumns::Column> YParameterColumns::MakeColumns() const {
    const int space = GetSpace();
    int highest = 0;
    std::vector<Column> columns;
    for (YControl* group : controls_) {
        const YSize size = group->GetMinimalSize();
        // With a space of 10 and a highest column of 100, a column of 50 still takes a group of
        // 40, which makes exactly 100, but is full for one of 41.
        const bool isFull = !columns.empty() && columns.back().size.height + space + size.height > highest;
        // The first group opens a column even if it may not begin one. The height starts at minus
        // one space because each group adds a space before itself.
        if (columns.empty() || (isFull && std::ranges::count(beginners_, group)))
            columns.push_back({{}, {0, -space}});
        Column& column = columns.back();
        column.groups.push_back(group);
        column.size = {std::max(column.size.width, size.width), column.size.height + space + size.height};
        highest = std::max(highest, column.size.height);
    }
    return columns;
}

void YParameterColumns::Measure(YLayoutNeeds& needs, YMeasure) {
    const int space = GetSpace();
    YSize size;
    for (const Column& column : MakeColumns())
        size = {size.width + column.size.width + space, std::max(size.height, column.size.height)};
    needs.used.width += size.width;
    needs.required.width -= size.width;
    needs.spareTop = needs.spareBottom = 0;
    // Must come before the width is raised to 0 below.
    needs.spareLeft = std::clamp(-needs.required.width, 0, space);
    needs.required = needs.required.Raised({0, size.height});
}

YRect YParameterColumns::Arrange(const YRect& area) {
    const int space = GetSpace();
    const std::vector<Column> columns = MakeColumns();
    int free = area.Width() + space, rest = static_cast<int>(columns.size());
    for (const Column& column : columns)
        free -= column.size.width + space;
    int left = area.left;
    for (const Column& column : columns) {
        // Later columns get what rounding leaves: 10 pixels go to three columns as 3, 3 and 4. If
        // width is lacking, nothing is added and the columns run past the right edge.
        const int extra = std::max(0, free / rest--);
        free -= extra;
        const int right = left + column.size.width + extra - 1;
        int top = area.top;
        for (YControl* group : column.groups) {
            const int bottom =
                group == column.groups.back() ? std::max(area.bottom, top) : top + group->GetMinimalSize().height - 1;
            group->PlaceInRect({left, top, right, bottom});
            top = bottom + 1 + space;
        }
        left = right + 1 + space;
    }
    return {left, area.top, area.right, area.bottom};
}
