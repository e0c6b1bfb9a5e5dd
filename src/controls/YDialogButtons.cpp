/*
 * Builds rows of dialog buttons: each constructor adds a layout at the bottom of the window, puts
 * its buttons into both and makes the first one the default.
 */
#include "controls/YDialogButtons.h"

#include "controls/YLayoutSide.h"

namespace {

// The row stands apart from what the dialog asks.
YLayout& AddRow(YControl& window) {
    constexpr int kDistance = 7;
    auto& row = window.AddLayout<YLayoutBottom>();
    row.extraSpace = window.ScaleY(kDistance);
    return row;
}

YButton& AddButton(YControl& window, YLayout& layout, const YString& name, YButton::Kind kind) {
    YButton& button = window.AddChild<YButton>(name, kind);
    button.options.usesParentHelp = true;  // what it ends or keeps
    layout.Add(button);
    return button;
}

}  // namespace

// The order of the members counts: layout is declared before ok, whose AddButton already uses it.
// Without withCancel, cancel stays null.
YOkCancelButtons::YOkCancelButtons(YControl& window, bool withCancel)
    : layout(AddRow(window)), ok(AddButton(window, layout, u"okbutton", YButton::Kind::Ok)) {
    ok.placing.minimalClientSize.height = 20;
    ok.MakeDefault();
    if (withCancel)
        cancel = &AddButton(window, layout, u"cancelbutton", YButton::Kind::Cancel);
}

YCloseButtonBar::YCloseButtonBar(YControl& window)
    : layout(AddRow(window)), close(AddButton(window, layout, u"closebutton", YButton::Kind::Close)) {
    close.MakeDefault();
}
