#pragma once

#include "controls/YContentData.h"
#include "core/YObjectSlots8.h"

class YControl;

// One row of a list box or a menu. The box reads and writes its marks; what it shows is up to the kind of row.
class YListRow : public YObject {
public:
    bool isEnabled = true;
    bool isSelected = false;    // counts in a list with several selected rows only
    bool hasCheckBox = true;    // shown while the list has itemChecks
    YObjectSlots8 attachments;  // what the owner of the list hangs on the row

    virtual YContentDataRef GetContent(const YControl& list, bool isCurrent) const = 0;
    // Saved states find the row by it, without regard to case. Rows without text are neither saved nor found.
    virtual YString GetText() const { return {}; }
    virtual YString GetShownText() const { return GetText(); }

    virtual YCheckBoxState GetCheck() const { return check_; }
    virtual void SetCheck(YCheckBoxState state) { check_ = state; }
    // Before a saved state comes back. Rows that keep their check elsewhere leave it alone.
    virtual void ClearState() {
        isSelected = false;
        SetCheck(YCheckBoxState::Off);
    }

private:
    YCheckBoxState check_ = YCheckBoxState::Off;
};
