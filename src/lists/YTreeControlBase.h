#pragma once

#include <optional>

#include "controls/YControl.h"
#include "lists/YListGeometry.h"
#include "lists/YTreeItem.h"

class YScrollBar;

// Everything that trees share, whatever their items are. Use a YTreeControlT.
//
// One item is selected, at first the one in the first row. An item has a row while all items above it are open. The
// root may be hidden; its children have rows all the same.
class YTreeControlBase : public YControl {
public:
    explicit YTreeControlBase(YControl* parent, YString name = {});

    // Plain data. Whoever changes it in an open window calls Actualise.
    bool itemChecks = false;  // items that have a check box show it
    bool showsRoot = true;
    int minVisibleRows = 2;  // the room that it asks for

    // Posted, when the user or a caller that notifies changed something.
    YEvent<YOnNotifyParams> onSelectionChanged;
    YEvent<YOnItemParams<YTreeItem*>> onItemCheckChanged;
    YEvent<YOnItemParams<YTreeItem*>> onItemOpenChanged;
    YEvent<YOnNotifyParams> onScrolled;

    void SetItemHeight(int height);  // unscaled; without one the style decides

    // Changes items of the tree in any way. What is selected or in view below that item moves up to it before, so that
    // everything below it may go. Afterwards the rows are taken anew.
    void ChangeItems(YTreeItem& above, const std::function<void()>& change);
    void RemoveItem(YTreeItem& item, bool notify = false);  // the one before it is selected in its place

    void SetSelected(YTreeItem* item, bool notify = false);  // doesn't scroll
    void SetOpen(YTreeItem& item, bool open);                // and shows as many of its children as have room
    void ToggleOpen(YTreeItem& item) { SetOpen(item, !item.isOpen); }
    void ToggleCheck(YTreeItem& item);
    void EnsureVisible(YTreeItem& item);  // opens what is above it and scrolls as little as needed
    void SetFirstVisible(YTreeItem& item);

    // Rows count from the first one of the tree, in view or not.
    int GetRowCount() const { return static_cast<int>(rows_.size()); }
    int GetRowOf(const YTreeItem* item) const;  // -1 when it has none
    YRect GetItemRect(const YTreeItem& item) const { return geometry_.GetRowRect(GetRowOf(&item)); }  // empty: unseen
    const YListGeometry& GetGeometry() const { return geometry_; }

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    void Actualise() override;  // after any change of items
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

protected:
    YTreeItem* GetRoot() const { return root_.get(); }
    void SetRoot(std::unique_ptr<YTreeItem> root);
    YTreeItem* GetSelected() const { return selected_; }
    YTreeItem* GetFirstVisible() const { return firstVisible_; }
    YTreeItem* GetItemAtRow(int row) const;  // null when there is none
    YTreeItem* GetItemAt(YPoint point) const;
    virtual int GetRowHeight() const;  // pixels

private:
    // Where the parts of a row are.
    struct Places {
        int line;  // the middle of the line that leads down to it
        YRect expander;
        YRect checkBox;
        int content;  // from here to the end of the row
    };
    Places GetPlaces(const YTreeItem& item, const YRect& row) const;
    bool HasCheckBox(const YTreeItem& item) const { return itemChecks && item.hasCheckBox; }

    void ListRows(YTreeItem& item);
    void UpdateRows();
    void UpdateView();
    void Scroll(const std::function<void()>& scroll);
    void OpenAbove(const YTreeItem& item);
    void LeaveBranch(const YTreeItem& branch, YTreeItem* next);
    void InvalidateItem(const YTreeItem* item) { InvalidateRect(geometry_.GetRowRect(GetRowOf(item))); }

    void PaintItem(YDrawer& drawer, const YRect& row, const YTreeItem& item);
    void PaintLines(YDrawer& drawer, const YRect& row, const YTreeItem& item, const Places& places) const;

    // YTreeControlInput.cpp
    enum class Part { None, Row, Expander, CheckBox };
    Part GetPartAt(YPoint point) const;
    void Press(const YSystemEvent& event, YPoint point);
    void SelectRow(int row);
    bool ProcessKey(const YSystemEvent& event);

    // YTreeControlState.cpp
    bool SaveItem(YTreeItem& item, YXMLItem& state) const;
    void ClearItem(YTreeItem& item);
    void RestoreItem(YTreeItem& item, const YXMLItem& state);

    std::unique_ptr<YTreeItem> root_;
    YTreeItem* selected_ = nullptr;
    YTreeItem* firstVisible_ = nullptr;
    std::vector<YTreeItem*> rows_;  // in a window that has a size
    YListGeometry geometry_;
    YScrollBar* scrollBar_ = nullptr;
    std::optional<int> itemHeight_;
};
