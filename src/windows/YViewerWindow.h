#pragma once

#include "controls/YDialogButtons.h"
#include "controls/YViewer.h"
#include "controls/YWindow.h"

// A longer text in a window of its own, with a button to close it. An empty caption is "Information".
class YViewerWindow : public YWindow {
public:
    YViewerWindow(YControl* owner, YString name, YContentDataRef content, const YString& caption = {});

    YOkCancelButtons buttons;  // others may be added to their row
    YViewer& viewer;
};
