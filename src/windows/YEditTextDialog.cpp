/*
 * Builds a window around one edit and lets callers use it in two ways. The blocking function reads
 * the text from the dialog after its modal loop; the modeless one gets it through an event that is
 * posted while the window closes. Both count the text only when the modal result is Ok, which
 * comes from the value that AddButtons gives to the button.
 */
#include "windows/YEditTextDialog.h"

#include "controls/YButton.h"
#include "controls/YKeyboardControl.h"
#include "controls/YLayoutSide.h"
#include "controls/YWindowRecord.h"
#include "windows/YMessageBox.h"
#include "windows/YPointerGuard.h"

YEditTextDialog::YEditTextDialog(YControl* owner, const YTextRequest& request)
    : YWindow(owner, YString(request.isMultiLine ? u"EditDialogMultiLine" : u"EditDialog"), request.caption),
      edit_(AddChild<YEdit>(u"Editor", YString(), false)) {
    constexpr YSize kBorder{5, 5}, kLines{200, 200};
    constexpr char16_t kDot = 0x25CF;
    GetWindowOptions().savesFile = false;  // a secret, or a name that was right once
    SetCaptionButtons({.minimise = false});
    placing.minimalClientSize.width = GetScreenWorkArea().Width() / 4;
    if (request.caption.IsEmpty()) {
        SetCaptionType(YCaptionType::None);
        GetWindowOptions().movesByDragArea = false;
    }

    edit_.SetMultiLine(request.isMultiLine);
    edit_.SetFilter(*request.filter);
    edit_.SetMask(request.isMasked ? kDot : 0);
    edit_.SetText(request.text);
    edit_.placing.border = kBorder;
    if (request.isMultiLine) {
        edit_.placing.minimalClientSize = kLines;
        edit_.placing.ratio.height = 100;
        // Several lines keep their text unselected with the cursor at its end, so the first key
        // adds to them. A single line is selected, so the first key replaces it.
        edit_.SetCursor(request.text.GetLength());
    } else {
        edit_.SelectAll();
    }

    AddButtons(request.hasCancel);
    auto& keyboard = AddChild<YKeyboardControl>(u"Keyboard", *request.filter, request.isMultiLine);
    keyboard.target = &edit_;
    AddLayout<YLayoutBottom>().Add(keyboard);
    AddInfo(request);
    edit_.SetFocus();
    // The keyboard must still be visible while FitsScreen measures, as hidden controls don't
    // count. It is hidden only when the window would be too large with it.
    keyboard.SetVisible(FitsScreen());
}

bool YEditTextDialog::FitsScreen() {
    const YSize before = GetSize();
    ComputeMinimalSizes();
    // Measuring may change the size of the window, so the earlier one is put back.
    SetSize(before);
    // The minimal size equals its limited self only when neither side exceeds the work area. With
    // a work area 1040 high, a minimum of 1100 would be cut and so differ.
    return GetMinimalSize() == GetMinimalSize().Limited(YSizeOf(GetScreenWorkArea()));
}

void YEditTextDialog::AddButtons(bool hasCancel) {
    YLayout& row = AddLayout<YLayoutBottom>();
    const auto add = [&](const YString& name, YStdIcon icon, YModalValue answer) -> YButton& {
        auto& button = AddChild<YButton>(name, YContentDataRef::FromPicture(icon));
        button.modalValue = answer;
        row.Add(button);
        return button;
    };
    add(u"Ok", YStdIcon::Ok, YModalValue::Ok).MakeDefault();
    if (hasCancel)
        add(u"Cancel", YStdIcon::Cancel, YModalValue::Cancel);
}

// The text takes the room that one line leaves; several lines take the room that the text leaves.
void YEditTextDialog::AddInfo(const YTextRequest& request) {
    if (!request.isMultiLine)
        AddLayout<YLayoutBottom>().Add(edit_);
    if (!request.info->IsEmpty()) {
        // This makes the text the client control. For a single line it stays so, above the edit
        // that was added at the bottom.
        YControl& info = YAddMessageText(*this, request.info);
        if (request.isMultiLine)
            AddLayout<YLayoutTop>().Add(info);
    }
    // Comes after YAddMessageText, because the edit takes over the place of the client control
    // that the text got there.
    if (request.isMultiLine)
        SetClientControl(&edit_);
}

YString YEditTextDialog::GetText() const { return edit_.GetText(); }

// Whoever deletes the window when it closes must have heard of the text before.
void YEditTextDialog::OnClosed() {
    // The text travels in the event, so a handler that runs later needn't ask the window for it.
    if (GetWindowRecord().modalResult == static_cast<int>(YModalValue::Ok))
        onText.Post(YGlobalEventProcessor(), {{.sender = this}, GetText()});
    YWindow::OnClosed();
}

std::optional<YString> YShowEditText(YControl* owner, const YTextRequest& request) {
    const YPointerGuard pointer;
    YEditTextDialog dialog(owner, request);
    if (dialog.ShowModal() != static_cast<int>(YModalValue::Ok))
        return {};
    // The dialog has closed but lives until the end of this function, so its edit can still be
    // read.
    return dialog.GetText();
}

std::unique_ptr<YEditTextDialog> YShowEditTextWindow(YControl& owner, const YTextRequest& request,
                                                     std::function<void(const YString&)> onText) {
    const YPointerGuard pointer;
    auto dialog = std::make_unique<YEditTextDialog>(&owner, request);
    // The handler is there before the window is shown, so no Ok can come too early for it.
    dialog->onText.AddHandler(&owner,
                              [onText = std::move(onText)](const YOnStringParams& params) { onText(params.text); });
    dialog->ShowModeless();
    return dialog;
}
