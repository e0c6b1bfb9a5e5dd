/*
 * Opens a colour editor in its own window at a click and follows it while it is open. Each change
 * there goes through TakeColor, which sets the button's colour and notifies, so owners see it at
 * once.
 */
#include "windows/YColorSelectButton.h"

#include "controls/YDialogButtons.h"
#include "controls/YWindowRecord.h"
#include "windows/YColorEditor.h"

YColorSelectButton::YColorSelectButton(YControl* parent, YString name, const YValueRef<YColor>& color)
    : YColorButton(parent, std::move(name), color) {}

YColorSelectButton::~YColorSelectButton() = default;

void YColorSelectButton::Click(YPoint point) {
    YColorButton::Click(point);
    // Kept by value for the closing handler, since the button's own colour changes with every move
    // in the editor.
    const YColor before = GetColor();
    editor_ = std::make_unique<YColorEditor>(nullptr, GetName() + u"Editor", before);
    YColorEditor& editor = *editor_;
    editor.SetControlType(YControlType::Window);
    editor.MakeTopLevelWindow(this, YTranslate(u"Select a color"));
    editor.SetCaptionType(YCaptionType::Normal);
    editor.SetCaptionButtons({.maximise = false, .minimise = false});
    editor.MoveLayoutToFront(YOkCancelButtons(editor).layout);
    editor.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { TakeColor(editor_->GetColor()); });
    editor.onClosed.AddHandler(this, [this, before](const YOnNotifyParams&) {
        // Any way of closing other than OK brings the earlier colour back, and the owner hears of
        // it like of any change.
        const bool isAccepted = editor_->GetWindowRecord().modalResult == static_cast<int>(YModalValue::Ok);
        TakeColor(isAccepted ? editor_->GetColor() : before);
    });
    editor.ShowModeless();
}

void YColorSelectButton::TakeColor(YColor color) {
    SetColor(color);
    PostNotify();
}
