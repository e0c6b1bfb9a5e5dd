/*
 * Implements the common part of forms that post to the maker, and the simplest such form, a note
 * with an e-mail address. A click on OK calls the derived class's Submit(), which fills a
 * YSubmission and hands it to Post(); if that returns true, it calls Finish(), which thanks the
 * user and closes the window. An exception on the way is shown over the window, which stays open
 * with its fields.
 */
#include "adapter/editor/NoteWindow.h"

#include "adapter/editor/YSubmission.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YMultiLineEdit.h"
#include "controls/YStaticMultiLine.h"
#include "core/YEdition.h"
#include "core/YException.h"
#include "windows/YBackgroundJob.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

// Only a reference to the maker is kept, so the maker has to outlive the window.
YSubmissionWindow::YSubmissionWindow(YControl& owner, const YString& name, const YString& caption, const YMaker& maker)
    : YWindow(&owner, name, caption), maker_(maker) {}

void YSubmissionWindow::AddInfo(const YString& text) {
    auto& info = AddChild<YStaticMultiLine>(u"info", text);
    info.placing.isPlastic = true;
    info.options.usesParentHelp = true;
    AddLayout<YLayoutTop>().Add(info);
}

void YSubmissionWindow::AddButtons() {
    const YOkCancelButtons buttons(*this);
    // Without a modal value the click does not close the window, which leaves closing to Finish().
    buttons.ok.modalValue = YModalValue::None;
    buttons.ok.onClick.AddHandler(this, [this](const YOnClickParams&) { YShowFailure(*this, [this] { Submit(); }); });
}

// The lambda holds its own copy of the submission, so the job does not depend on the window's
// fields. After false the window may no longer exist, so callers must return without touching
// members.
bool YSubmissionWindow::Post(YSubmission submission, const YString& action) {
    submission.address = maker_.GetPage(u"/submitnoteprog.php");
    submission.checkCode = YMakeSubmissionCheckCode(maker_);
    const auto post = [submission](const std::stop_token& cancel) { submission.Post(cancel); };
    return YBackgroundJob::Run(*this, {action, post});
}

void YSubmissionWindow::Finish(const YString& thanks) {
    YMessageBoxInformation(YContentDataRef::FromText(thanks), this);
    // The window may disappear while the message is open, so the pointer is looked up before any
    // member is used.
    if (YWindows::Get()->IsRegisteredWindow(this))
        CloseWindow(static_cast<int>(YModalValue::Ok));
}

NoteWindow::NoteWindow(YControl& owner, const YMaker& maker)
    : YSubmissionWindow(owner, u"note", YTranslate(u"Enter your note"), maker),
      email_(AddChild<YEdit>(u"email")),
      text_(AddChild<YMultiLineEdit>(u"text")) {
    constexpr YSize kNoteSize{300, 300};
    SetHelp(
        YTranslate(u"<name>Contact form</name> sends a note to Arvenlab. Give your e-mail address if you would like an "
                   u"answer."));
    email_.options.usesParentHelp = text_.options.usesParentHelp = true;
    AddButtons();
    AddInfo(YTranslate(
        u"You can use this form to contact Arvenlab directly. You can present your notes, opinions, ideas, bugs or "
        u"just anything you want our people to know. This way we would like to improve our software as much as "
        u"possible!"));
    AddLayout<YLayoutGrid>(2);
    AddLabeledRow(YContentDataRef::FromText(YTranslate(u"E-mail")), email_);
    text_.placing.minimalClientSize = kNoteSize;
    SetClientControl(&text_);
    text_.SetFocus();
}

void NoteWindow::Submit() {
    // The exception ends up in the YShowFailure() of AddButtons(). A missing e-mail address is
    // accepted, as an answer is optional.
    if (text_.GetText().IsEmpty())
        throw YException(YTranslate(u"You did not specify any note."));
    const YString subject = (YString(kFullEdition.productName) + u" (prog)").ToUpper();
    if (!Post({.subject = subject, .text = text_.GetText(), .email = email_.GetText()}, YTranslate(u"Contact support")))
        return;
    text_.SetText({});  // the window keeps what was not sent
    Finish(YTranslate(u"Your note has successfully been posted."));
}
