#pragma once

#include "controls/YContentData.h"
#include "core/YEvent.h"
#include "io/YValueRef.h"

class YControl;
class YXMLItem;

// A further button in the caption bar of a control. It is no control itself: the style shows a YButton for it and
// reads everything here whenever it prepares the control.
class YCaptionButton : public YEventTarget {
public:
    YCaptionButton(YString name, YContentDataRef content) : name(std::move(name)), content(std::move(content)) {}

    YString name;  // under which a switched state is saved
    YContentDataRef content;
    std::optional<YContentDataRef> switchedContent;
    YString help;
    bool isVisible = true;
    bool isEnabled = true;
    bool isBeforeText = false;  // in the bar, else behind it
    bool switchable = false;
    bool unswitchable = false;
    YValueRef<bool> switched;

    YEvent<YOnItemParams<YCaptionButton*>> onClick;  // called at once; the sender is the control with the caption

    // Called by the button in the caption bar, with its new state.
    void OnStyleButtonClick(YControl& captioned, bool isSwitched);
    void RestoreState(const YXMLItem& item);
};
