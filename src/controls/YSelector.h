#pragma once

#include "controls/YControl.h"
#include "controls/YHeldValue.h"
#include "io/YValueRef.h"

// A strip of texts or pictures of which one is selected. It may show the choices of a value, and then selects its index
// there, too.
class YSelector : public YControl {
public:
    YSelector(YControl* parent, YString name, YHeldValue value = {});

    void SetValue(YHeldValue value);  // the items are its choices; without a value there are none
    void AddItem(YContentDataRef content);
    int GetItemCount() const { return static_cast<int>(items_.size()); }

    int GetSelected() const { return selected_.Get(); }
    void Select(int index);                              // as the user does: notifies when it is another item
    void SetSelectedValue(const YValueRef<int>& index);  // where the selection is kept; see YValueRef::Take

    YAxis axis = YAxis::X;     // along which the items stand
    bool hasGradient = false;  // the selected item, in place of a plain fill
    bool alwaysShowsFocus = false;
    bool hearsEachClick = false;  // one on the selected item notifies, too

    YRect GetItemRect(int index) const;
    int HitTest(YPoint point) const;  // -1: none

    YSize MeasureContent() override;
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    void Actualise() override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint) const override { return {YStdCursor::Link}; }
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;

private:
    int Limit(int index) const;
    bool Store(int index);  // false when it was selected already
    void SetHovered(int index) { Change(hovered_, index); }
    void PaintItem(YDrawer& drawer, int index);

    std::vector<YContentDataRef> items_;
    YHeldValue value_;
    YValueRef<int> selected_;
    int hovered_ = -1;
};
