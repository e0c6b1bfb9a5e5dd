#include "controls/YButton.h"
#include "controls/YEdit.h"
#include "controls/YKeyboardControl.h"
#include "controls/YWindowRecord.h"

// The keys stand over this edit and type into a copy of it; the text comes back when they are closed.
void YEdit::ShowKeyboard() {
    auto keyboard = std::make_unique<YKeyboardControl>(nullptr, u"Keyboard", GetFilter(), IsMultiLine());
    auto& copy = keyboard->AddChild<YEdit>(u"Edit", YString(), false);
    CopySettingsTo(copy);
    keyboard->target = &copy;
    keyboard->GetTop().Add(copy);
    auto& close = keyboard->AddChild<YButton>(u"Close", YButton::Kind::Close);
    close.options.tabStop = false;
    keyboard->GetBottom().Add(close);

    keyboard->MakeTopLevelWindow(this, YTranslate(u"Keyboard"));
    keyboard->SetCaptionType(YCaptionType::None);
    YWindowOptions& how = keyboard->GetWindowOptions();
    how.savesFile = false;
    how.centred = false;
    how.movesByDragArea = false;
    how.closesWhenInactive = true;
    keyboard->PrepareShow();
    const YPoint corner = GetScreenOrigin();
    keyboard->SetScreenPosition({corner.x + (GetSize().width - keyboard->GetSize().width) / 2, corner.y});

    keyboard->onClosed.AddHandler(this, [this, &copy](const YOnNotifyParams&) {
        copy.CopySettingsTo(*this);
        PostNotify();
    });
    copy.SetFocus();
    keyboard->ShowModeless();
    keyboard_ = std::move(keyboard);
}
