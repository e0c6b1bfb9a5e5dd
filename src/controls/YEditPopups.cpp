/*
 * Opens the two windows that belong to an edit and brings their results back through onClosed. The
 * edit owns both in menu_ and keyboard_ and keeps them after closing, since the handlers still
 * read from them. Opening another one replaces the former.
 */
#include "controls/YButton.h"
#include "controls/YEdit.h"
#include "controls/YKeyboardControl.h"
#include "controls/YWindowRecord.h"
#include "lists/YMenu.h"

// What an edit opens: its context menu and the keys on the screen.

namespace {

enum MenuId { kCopy, kPaste, kCut, kClear };

}  // namespace

void YEdit::ShowContextMenu() {
    auto menu = std::make_unique<YMenu>(this);
    // The states are those at opening. Copy and Cut look at the selection again when they are
    // chosen.
    const bool hasSelection = !GetSelection().IsEmpty();
    menu->Add(YTranslate(u"Copy"), YStdIcon::ClipboardCopy, kCopy).isEnabled = hasSelection && allowsClipboard;
    menu->Add(YTranslate(u"Paste"), YStdIcon::ClipboardPaste, kPaste).isEnabled = !isReadOnly_ && allowsClipboard;
    menu->Add(YTranslate(u"Cut"), YStdIcon::Delete, kCut).isEnabled = !isReadOnly_ && hasSelection;
    menu->Add(YTranslate(u"Clear"), YStdIcon::Cancel, kClear).isEnabled = !isReadOnly_ && !GetText().IsEmpty();
    // The reference stays valid when the pointer moves into menu_ below, as the menu itself does
    // not move.
    menu->onClosed.AddHandler(this, [this, &menu = *menu](const YOnNotifyParams&) { ActByMenu(menu.GetChosenId()); });
    menu->ShowModeless();
    menu_ = std::move(menu);
}

void YEdit::ActByMenu(int id) {
    switch (id) {
        case kCopy:
            Copy();
            break;
        case kPaste:
            Paste();
            break;
        case kCut:
            Cut();
            break;
        case kClear:
            // SetText notifies nobody, so FinishChange has to follow.
            SetText({});
            FinishChange();
            break;
        default:
            break;
    }
}

// The keys stand over this edit and type into a copy of it; the text comes back when they are closed.
void YEdit::ShowKeyboard() {
    auto keyboard = std::make_unique<YKeyboardControl>(nullptr, u"Keyboard", GetFilter(), IsMultiLine());
    // The last argument denies the copy a keyboard button, or it could open a further keyboard.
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
    // Centred over the edit, with equal tops: for an edit 300 wide and a keyboard 500 wide, x lies
    // 100 left of the edit.
    const YPoint corner = GetScreenOrigin();
    keyboard->SetScreenPosition({corner.x + (GetSize().width - keyboard->GetSize().width) / 2, corner.y});

    // However the window was closed, the text is taken over; there is no way to cancel. The copy
    // lives as long as keyboard_ holds its window.
    keyboard->onClosed.AddHandler(this, [this, &copy](const YOnNotifyParams&) {
        copy.CopySettingsTo(*this);
        PostNotify();
    });
    copy.SetFocus();
    keyboard->ShowModeless();
    keyboard_ = std::move(keyboard);
}
