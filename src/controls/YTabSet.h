#pragma once

#include "controls/YRepeaterButton.h"
#include "controls/YScrollBar.h"

// A row of tabs, of which one is selected. Each may have a page that is only visible then; the pages stand in a layout
// of their owner. Tabs that don't fit are scrolled, or all share the width.
class YTabSet : public YControl {
public:
    struct Tab {
        YContentDataRef content;
        YControl* page = nullptr;             // outlives the tab set, or leaves the tab before
        std::optional<YValueRef<bool>> isOn;  // a mark at the right end of the tab that switches this on and off
        int width = 0;                        // of the content before scaling; 0: its own
    };

    explicit YTabSet(YControl* parent, YString name = {}, bool fitsAll = false);

    // The first tab is selected until another one is.
    Tab& AddTab(YContentDataRef content, YControl* page = nullptr, int width = 0);
    int GetTabCount() const { return static_cast<int>(tabs_.size()); }
    Tab& GetTab(int index) { return *tabs_[index]; }  // changes show after InvalidateMinimalSizes
    void SetFitsAll(bool fitsAll);

    int GetSelected() const { return Limit(selected_.Get()); }
    void Select(int index);                              // as the user does: notifies when it is another tab
    void SetSelectedValue(const YValueRef<int>& index);  // where the selection is kept; see YValueRef::Take
    YEvent<YOnItemParams<int>> onSwitched;               // the mark of this tab was clicked; posted

    YRect GetTabRect(int index) const;
    int HitTest(YPoint point) const;  // -1: no tab
    void ScrollToTab(int index);
    void ShowMenu();  // of all tabs, at the pointer; a click by the right button opens it unless all tabs fit

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {!fitsAll_, !fitsAll_}; }
    void UpdateVisibleRect() override;
    void Actualise() override;  // shows the page of the selected tab
    void Paint(YDrawer& drawer) override;
    bool PreviewSystemEvent(YControl* next, const YSystemEvent& event) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    struct Sides {
        int left;
        int right;
        int overlap;
    };
    Sides GetSides() const;
    int Limit(int index) const { return std::clamp(index, 0, std::max(0, GetTabCount() - 1)); }
    YRect GetContentRect(int index) const;
    YRect GetMarkRect(int index) const;  // empty: it has none
    YRepeaterButton& AddArrow(const YString& name, YStdIcon icon, YSide side, int step);
    void ScrollBy(int step);
    void ScrollTo(int offset);
    void ShowArrows();
    void MeasureTabs();
    void Store(int index);
    void Press(YPoint point);
    void PaintTab(YDrawer& drawer, int index);

    std::vector<std::unique_ptr<Tab>> tabs_;
    std::vector<int> widths_;  // of their contents, in pixels
    YValueRef<int> selected_;
    int hovered_ = -1;
    int offset_ = 0;  // by which the tabs are moved to the left
    bool fitsAll_;
    YRepeaterButton& back_;
    YRepeaterButton& forward_;
    std::unique_ptr<YControl> menu_;
};
