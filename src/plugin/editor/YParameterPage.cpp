/*
 * Builds the groups and rows of one panel from parameter records and reports their edits. The
 * constructor goes through the records in the order from GetOrder; AddGroup sets the current group
 * and grid, and AddRow puts the following rows there. An edit reaches OnChanged, which finds the
 * row by the record's index, lets it take the edit and then calls onChange. Handlers keep the
 * address of the page and, for buttons, that of the record, so neither may move while the controls
 * live.
 */
#include "plugin/editor/YParameterPage.h"

#include <numeric>

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "plugin/editor/YParameterColumns.h"

using Kind = YParameterInfo::Kind;

YParameterPage::YParameterPage(YControl& place, std::span<YParameterInfo> records, YEditorMode mode, Panel panel)
    : place_(place), records_(records), mode_(mode), panel_(panel), columns_(&place.AddLayout<YParameterColumns>()) {
    const auto column = static_cast<size_t>(mode);
    bool beginsColumn = false;
    for (int position = 0; const int index : GetOrder()) {
        const YParameterInfo& record = records_[index];
        if (record.kind == Kind::Group)
            beginsColumn |= record.startsColumn[column];  // also for the next one, while this one is hidden
        // A row joins the group shown last, so the rows of a hidden group have to be hidden
        // themselves.
        const bool isShown = IsShown(record);
        if (isShown && record.kind == Kind::Group)
            AddGroup(index, position, std::exchange(beginsColumn, false));
        else if (isShown && record.kind != Kind::None)
            AddRow(index);
        // Hidden records count too, so a group's name keeps its number when a record before it is
        // hidden or shown.
        position++;
    }
}

bool YParameterPage::IsShown(const YParameterInfo& record) const {
    return !record.hidden && (record.panel == panel_ || record.panel == Panel::Both);
}

// The records in the order of their rows: each one moves as far as it says, once, and then behind the one it names.
std::vector<int> YParameterPage::GetOrder() const {
    const int count = static_cast<int>(records_.size());
    std::vector<int> order(count);
    std::iota(order.begin(), order.end(), 0);
    std::vector<bool> hasMoved(count);
    for (int place = 0; place < count;) {
        const int index = order[place], distance = records_[index].moveDown[static_cast<size_t>(mode_)];
        const auto from = order.begin() + place;
        const auto to = order.begin() + std::clamp(place + distance, 0, count - 1);
        // Each round either marks a record as moved or goes on by one place, so the loop ends. If
        // record 0 moves down by 2, the order 0 1 2 3 becomes 1 2 0 3, and record 1 is looked at
        // next, at the same place.
        if (hasMoved[index] || from == to) {
            place++;
            continue;
        }
        hasMoved[index] = true;
        if (from < to)
            std::rotate(from, from + 1, to + 1);  // another one stands at this place now
        else
            std::rotate(to, from, from + 1);
    }
    // A negative rowBefore leaves the record where it is. Any other must be the index of another
    // record here, or there is no position to insert behind. If 5 and 6 both name 2, the order
    // becomes 2 6 5, because the later one goes directly behind 2.
    for (int index = 0; index < count; index++)
        if (const int rowBefore = records_[index].rowBefore; rowBefore >= 0) {
            std::erase(order, index);
            order.insert(std::ranges::find(order, rowBefore) + 1, index);
        }
    return order;
}

// A name above its choice is as high as a knob.
YParameterGrid::LabelPlace YParameterPage::GetLabelPlace() const {
    return mode_ == YEditorMode::Knobs ? YParameterGrid::LabelPlace::Above : YParameterGrid::LabelPlace::Before;
}

void YParameterPage::AddGroup(int index, int place, bool beginsColumn) {
    YParameterInfo& record = records_[index];
    const YParameterRow row = YParameterRow::MakeGroup(place_, YFormat(u"Group{0}", place), record);
    group_ = &row.GetControl();
    columns_->AddGroup(*group_, beginsColumn);
    // All grids of the page get the same list, which makes the first labels equally wide in every
    // group.
    grid_ = &group_->AddLayout<YParameterGrid>(labels_, GetLabelPlace());
    grid_->SetRowsInLine(record.columns[static_cast<size_t>(mode_)]);
    if (YCaptionButton* button = row.GetCaptionButton())
        button->onClick.AddHandler(this, [this, index](const auto&) { OnChanged(index); });
    rows_.emplace(index, row);
}

void YParameterPage::AddRow(int index) {
    YParameterInfo& record = records_[index];
    if (!group_) {  // rows that stand before any group
        group_ = &place_.AddChild<YContainer>(u"Group");
        columns_->AddGroup(*group_, false);
        grid_ = &group_->AddLayout<YParameterGrid>(labels_, GetLabelPlace());
    }
    // Such a button takes no place in the grid. If the group has no caption, the record goes on as
    // an ordinary row.
    if (record.look == YParameterInfo::Look::CaptionButton && group_->GetCaptionType() != YCaptionType::None) {
        const YParameterRow row = YParameterRow::MakeCaptionButton(*group_, record);
        row.GetCaptionButton()->onClick.AddHandler(this, [this, index](const auto&) { OnChanged(index); });
        rows_.emplace(index, row);
        return;
    }
    const YParameterRow row = YParameterRow::Make(*group_, record, mode_);
    YControl& control = row.GetControl();
    // 0 stays with the present line; any other count begins a new one, even if places are left.
    if (const int count = record.columns[static_cast<size_t>(mode_)])
        grid_->SetRowsInLine(count);
    grid_->AddRow(row.NeedsLabel() ? &AddLabel(record, control) : nullptr, control);
    // A press goes to the record and not through OnChanged. Since onPress is looked up at the
    // press, it may be set after the page is built.
    if (record.kind == Kind::Button)
        static_cast<YButton&>(control).onClick.AddHandler(this, [&record, index](const YOnClickParams&) {
            if (record.onPress)
                record.onPress(index);
        });
    else
        control.onNotify.AddHandler(this, [this, index](const YOnNotifyParams&) { OnChanged(index); });
    rows_.emplace(index, row);
}

YControl& YParameterPage::AddLabel(const YParameterInfo& record, YControl& control) {
    auto& label = group_->AddChild<YStatic>(
        record.identifier + u"Label", YMakeParameterName(record, YContentDataRef::FromText(YTranslate(record.name))));
    label.SetEnabled(record.enabled);
    control.SetTwin(&label);
    return label;
}

void YParameterPage::OnChanged(int index) {
    // Raises for an index without a row; the handlers are attached only where a row is stored.
    YParameterRow& row = rows_.at(index);
    row.TakeEdit();
    if (records_[index].kind == Kind::Group)
        row.Actualise();  // what it holds
    onChange(index, row.GetControl());
}

YParameterRow* YParameterPage::Find(int index) {
    // Null for a record that got no row: a hidden one, one of another panel or one of kind None.
    const auto row = rows_.find(index);
    return row == rows_.end() ? nullptr : &row->second;
}
