#pragma once

#include "controls/YButton.h"

// Rows of dialog buttons at the bottom of a window, which owns them. Build the row before other layouts, so that it
// is the outermost.
struct YOkCancelButtons {
    explicit YOkCancelButtons(YControl& window, bool withCancel = true);

    YLayout& layout;
    YButton& ok;
    YButton* cancel = nullptr;
};

struct YCloseButtonBar {
    explicit YCloseButtonBar(YControl& window);

    YLayout& layout;
    YButton& close;
};
