#pragma once

#include "lists/YMenu.h"

// A word in a menu bar. It opens its menu, or is chosen itself when it has none.
class YMenuBarEntry : public YObject {
public:
    explicit YMenuBarEntry(YContentDataRef content) : content(std::move(content)) {}
    YMenuBarEntry(YContentDataRef content, std::unique_ptr<YMenu> menu);
    YMenuBarEntry(YContentDataRef content, const YMenu& menu);  // that belongs to somebody else, and may end earlier

    YContentDataRef content;
    bool isEnabled = true;
    YObjectSlots8 attachments;         // what the owner of the bar hangs on it
    YEvent<YOnNotifyParams> onChosen;  // posted, with the entry as sender

    YMenu* GetMenu() const { return menu_.lock().get(); }

private:
    friend class YMenuBar;
    std::unique_ptr<YMenu> ownMenu_;
    std::weak_ptr<YMenu> menu_;
    YSize size_;  // of its content
};

struct YOnMenuParams : YOnNotifyParams {
    YMenuBarEntry* entry = nullptr;
    YMenu* menu = nullptr;      // null for an entry without one
    YMenuItem* item = nullptr;  // that was chosen in it
};

// The bar at the top of a window whose words open menus.
class YMenuBar : public YControl {
public:
    explicit YMenuBar(YControl* parent, YString name = {});
    ~YMenuBar() override;

    YEvent<YOnMenuParams> onMenuChosen;  // posted, after the event of what was chosen

    YMenuBarEntry& AddEntry(std::unique_ptr<YMenuBarEntry> entry);
    template <class... Arguments>
    YMenuBarEntry& Add(Arguments&&... arguments) {
        return AddEntry(std::make_unique<YMenuBarEntry>(std::forward<Arguments>(arguments)...));
    }
    int GetEntryCount() const { return entries_.GetCount(); }
    YMenuBarEntry& GetEntry(int index) const { return *entries_[index]; }
    YRect GetEntryRect(int index) const;
    int GetActiveEntry() const { return active_; }  // the highlighted one; -1: none
    void SetActiveEntry(int index);                 // while a menu is open, it gives way to the one of this entry

    YSize MeasureContent() override;
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    void LoadFromXml(const YXMLItem& item) override;  // with the entries and menus that stand in its element

private:
    YMenu* FindMenu(int index) const;  // of an enabled entry, or null
    int GetEntryAt(YPoint point) const;
    void MeasureEntries(int height);
    void PaintEntry(YDrawer& drawer, int index);

    void OpenMenu();
    void HideMenu();
    void Press(int index);
    bool ProcessKey(const YSystemEvent& event);
    void OnMenuClosed(const YSystemEvent& event);

    YOwnList<YMenuBarEntry> entries_;
    int active_ = -1;
    bool showsMenus_ = false;  // the one of the active entry is open
};
