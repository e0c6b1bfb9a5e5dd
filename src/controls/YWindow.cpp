/*
 * Builds a control without a parent and makes it a top-level window.
 */
#include "controls/YWindow.h"

YWindow::YWindow(YControl* owner, YString name, const YString& caption) : YControl(nullptr, std::move(name)) {
    MakeTopLevelWindow(owner, caption);
}
