#pragma once

#include "lists/YMenu.h"

class YMenuBar;

// A word in a menu bar. It opens its menu, or is chosen itself when it has none.
class YMenuBarEntry : public YObject {
public:
    explicit YMenuBarEntry(YContentDataRef content) : content(std::move(content)) {}
    YMenuBarEntry(YContentDataRef content, std::unique_ptr<YMenu> menu);
    YMenuBarEntry(YContentDataRef content, YMenu& menu);  // that belongs to somebody else, and may end at any time

    YContentDataRef content;
    bool isEnabled = true;
    YEvent<YOnNotifyParams> onChosen;  // posted, with the entry as sender

    YMenu* GetMenu() const;

private:
    friend class YMenuBar;
    std::unique_ptr<YMenu> ownMenu_;
    std::weak_ptr<YMenu> menu_;
    int width_ = 0;  // of its content
};

struct YOnMenuParams : YOnNotifyParams {
    YMenuBarEntry* entry = nullptr;
    YMenu* menu = nullptr;  // null for an entry without one
    YMenuItem* item = nullptr;
};

// The bar at the top of a window whose words open menus.
class YMenuBar : public YControl {
public:
    explicit YMenuBar(YControl* parent, YString name = {});
    ~YMenuBar() override;

    YEvent<YOnMenuParams> onMenuChosen;  // posted, after the event of what was chosen

    YMenuBarEntry& AddEntry(std::unique_ptr<YMenuBarEntry> entry);
    int GetEntryCount() const { return entries_.GetCount(); }
    YMenuBarEntry& GetEntry(int index) { return *entries_[index]; }
    YRect GetEntryRect(int index) const;
    int GetActiveEntry() const { return active_; }  // the highlighted one; -1: none
    void SetActiveEntry(int index);

    YSize MeasureContent() override;
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    void LoadFromXml(const YXMLItem& item) override;  // with the entries and menus that stand in its element

private:
    YOwnList<YMenuBarEntry> entries_;
    int active_ = -1;
    bool isOpen_ = false;  // the menu of the active entry is shown
};
