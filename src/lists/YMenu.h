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
// Whoever can't wait calls ShowModeless and keeps the menu; onClosed tells when it has ended.
class YMenu : public YListBoxT<YMenuItem> {
public:
    explicit YMenu(YControl* owner = nullptr, YString name = {});
    ~YMenu() override;

    YMenuItem& AddSeparator() { return AddItem(YMenuItem::MakeSeparator()); }

    // At the pointer. The first answers 1 when an entry was chosen, else 2.
    int ShowModal() override;
    void ShowModeless() override;
    // For a menu bar: it hears a MenuClosed event at the end and hides the menu itself.
    void ShowAt(YPoint onScreen, YControl& bar);
    void HideMenus();  // this one and what is open below it

    int GetChosenId() const { return chosenId_; }             // -1: none; stays until it is shown again
    YMenuItem* GetChosenItem() const { return chosenItem_; }  // also in a sub-menu; null: none

    // For those who keep a menu that others may delete.
    std::weak_ptr<YMenu> GetLink() const { return link_; }

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {}; }
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    void LoadFromXml(const YXMLItem& item) override;  // with the entries and sub-menus that stand in its element

protected:
    void OnItemClick(const YSystemEvent& event, int index) override;
    void PaintItemContent(YDrawer& drawer, const YContentData& content, const YRect& rect, int index) override;

private:
    std::shared_ptr<YMenu> link_{std::shared_ptr<YMenu>(), this};
    int chosenId_ = -1;
    YMenuItem* chosenItem_ = nullptr;
};
