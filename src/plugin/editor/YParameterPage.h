#pragma once

#include <map>

#include "plugin/editor/YParameterGrid.h"
#include "plugin/editor/YParameterRow.h"

class YParameterColumns;

// The groups and rows of one panel. It only knows the records; what a change means is decided by its owner.
class YParameterPage : public YEventTarget {
public:
    using Panel = YParameterInfo::Panel;

    // Fills the place, which may have layouts already. The records stay where they are as long as the page.
    YParameterPage(YControl& place, std::span<YParameterInfo> records, YEditorMode mode, Panel panel);

    std::function<void(int index, YControl& control)> onChange;  // the user has changed a record

    YParameterRow* Find(int index);  // null for a record without a row
    std::map<int, YParameterRow>& GetRows() { return rows_; }

private:
    bool IsShown(const YParameterInfo& record) const;
    std::vector<int> GetOrder() const;
    void AddGroup(int index, int place, bool beginsColumn);
    void AddRow(int index);
    YControl& AddLabel(const YParameterInfo& record, YControl& control);
    YParameterGrid::LabelPlace GetLabelPlace() const;
    void OnChanged(int index);

    YControl& place_;
    std::span<YParameterInfo> records_;
    YEditorMode mode_;
    Panel panel_;
    YParameterColumns* columns_;
    YParameterGrid::Labels labels_ = std::make_shared<std::vector<const YControl*>>();
    YControl* group_ = nullptr;  // that takes the next row
    YParameterGrid* grid_ = nullptr;
    std::map<int, YParameterRow> rows_;
};
