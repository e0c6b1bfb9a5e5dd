#pragma once

#include "lists/YListBox.h"
#include "lists/YMenuItem.h"

// A menu in a window of its own: behind context menus, drop-down lists and menu bars. It may be shown again and again.
//
//     YMenu menu(this);                                   // over the window of this control
//     menu.Add(YTranslate(u"Copy"), YStdIcon::ClipboardCopy, kCopy);
//     menu.AddSeparator();
//     if (menu.ShowModal() == 1) Act(menu.GetChosenId());
//
// Whoever can't wait calls ShowModeless and keeps the menu; onClosed tells when it has ended. Its window is made when
// it opens first.
class YMenu : public YListBoxT<YMenuItem> {
public:
    explicit YMenu(YControl* owner = nullptr, YString name = {});

    YMenuItem& AddSeparator() { return AddItem(YMenuItem::MakeSeparator()); }

    // At the pointer. ShowModal answers 1 when an entry was chosen, else 2.
    int ShowModal() override;
    void ShowModeless() override;
    // For a menu bar: it hears the keys that the menu does not use, and a MenuClosed event; then it hides the menu.
    void ShowAt(YPoint onScreen, YControl& bar);
    void HideMenus();  // this one and what is open beside it
    bool IsOpen() const { return isOpen_; }

    int GetChosenId() const { return chosenId_; }             // -1: none; stays until it is shown again
    YMenuItem* GetChosenItem() const { return chosenItem_; }  // also one of a sub-menu; null: none

    const std::shared_ptr<YMenu>& GetLink() const { return link_; }  // for a weak_ptr that knows when the menu ends

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {}; }
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    void LoadFromXml(const YXMLItem& item) override;  // with the entries and sub-menus that stand in its element

protected:
    void OnItemClick(const YSystemEvent& event, int index) override;
    void PaintItemContent(YDrawer& drawer, const YContentData& content, const YRect& rect, int index) override;
    int GetRowHeight() const override { return rowHeight_ ? rowHeight_ : YListBoxT::GetRowHeight(); }
    int GetColumnCount() const override { return std::max(columnCount_, YListBoxT::GetColumnCount()); }

private:
    void Prepare(YPoint place);
    YMenu& GetRoot();
    int MeasureArrow() const;  // 0 in a menu without sub-menus

    void Choose();
    void Cancel() { GetRoot().End(2); }
    void End(int result);
    bool IsShown(const YControl* menu);  // the root or one of the sub-menus that are open
    void LoseKeys(const YControl* winner);
    bool ProcessKey(const YSystemEvent& event);
    bool LeaveSubmenu();
    bool EnterSubmenu();

    void ShowSubmenuOf(int index);
    void HideSubmenu();

    const std::shared_ptr<YMenu> link_{this, [](YMenu*) {}};
    std::weak_ptr<YMenu> parent_;   // that shows this one beside one of its rows
    std::weak_ptr<YMenu> submenu_;  // the open one
    YControl* bar_ = nullptr;
    bool isOpen_ = false;  // until something is chosen or it is given up
    int chosenId_ = -1;
    YMenuItem* chosenItem_ = nullptr;

    // As they were measured.
    int arrowSpace_ = 0;
    int rowHeight_ = 0;
    int columnCount_ = 1;
};
