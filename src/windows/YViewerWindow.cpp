/*
 * Makes the button row first, then a viewer that takes over the content and becomes the window's
 * client control.
 */
#include "windows/YViewerWindow.h"

YViewerWindow::YViewerWindow(YControl* owner, YString name, YContentDataRef content, const YString& caption)
    : YWindow(owner, std::move(name), caption.IsEmpty() ? YTranslate(u"Information") : caption),
      buttons(*this, false),
      viewer(AddChild<YViewer>(u"viewer", std::move(content), true)) {
    viewer.SetControlType(YControlType::NoBackground);
    SetClientControl(&viewer);
}
