#include "controls/YDialogButtons.h"

#include "controls/YLayoutSide.h"

namespace {

YButton& AddButton(YControl& window, YLayout& layout, const YString& name, YButton::Kind kind) {
    YButton& button = window.AddChild<YButton>(name, kind);
    layout.Add(button);
    return button;
}

}  // namespace

YOkCancelButtons::YOkCancelButtons(YControl& window, bool withCancel)
    : layout(window.AddLayout<YLayoutBottom>()), ok(AddButton(window, layout, u"okbutton", YButton::Kind::Ok)) {
    ok.placing.minimalClientSize.height = 20;
    ok.MakeDefault();
    if (withCancel)
        cancel = &AddButton(window, layout, u"cancelbutton", YButton::Kind::Cancel);
}

YCloseButtonBar::YCloseButtonBar(YControl& window)
    : layout(window.AddLayout<YLayoutBottom>()),
      close(AddButton(window, layout, u"closebutton", YButton::Kind::Close)) {
    close.MakeDefault();
}
