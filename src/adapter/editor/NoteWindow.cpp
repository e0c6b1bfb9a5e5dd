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

NoteWindow::NoteWindow(YControl& owner, const YMaker& maker)
    : YWindow(&owner, u"note", YTranslate(u"Enter your note")),
      maker_(maker),
      email_(AddChild<YEdit>(u"email")),
      text_(AddChild<YMultiLineEdit>(u"text")) {
    constexpr YSize kNoteSize{300, 300};
    SetHelp(
        YTranslate(u"<name>Contact form</name> sends a note to Arvenlab. Give your e-mail address if you would like an "
                   u"answer."));
    email_.options.usesParentHelp = text_.options.usesParentHelp = true;
    const YOkCancelButtons buttons(*this);
    buttons.ok.modalValue = YModalValue::None;
    buttons.ok.onClick.AddHandler(this, [this](const YOnClickParams&) { YShowFailure(*this, [this] { Submit(); }); });

    const YString info = YTranslate(
        u"You can use this form to contact Arvenlab directly. You can present your notes, opinions, ideas, bugs or "
        u"just anything you want our people to know. This way we would like to improve our software as much as "
        u"possible!");
    auto& shownInfo = AddChild<YStaticMultiLine>(u"info", info);
    shownInfo.placing.isPlastic = true;
    shownInfo.options.usesParentHelp = true;
    AddLayout<YLayoutTop>().Add(shownInfo);
    AddLayout<YLayoutGrid>(2);
    AddLabeledRow(YContentDataRef::FromText(YTranslate(u"E-mail")), email_);
    text_.placing.minimalClientSize = kNoteSize;
    SetClientControl(&text_);
    text_.SetFocus();
}

void NoteWindow::Submit() {
    if (text_.GetText().IsEmpty())
        throw YException(YTranslate(u"You did not specify any note."));
    const YSubmission note{.address = maker_.GetPage(u"/submitnoteprog.php"),
                           .checkCode = YMakeSubmissionCheckCode(maker_),
                           .subject = (YString(kFullEdition.productName) + u" (prog)").ToUpper(),
                           .text = text_.GetText(),
                           .email = email_.GetText()};
    const auto post = [note](const std::stop_token& cancel) { note.Post(cancel); };
    if (!YBackgroundJob::Run(*this, {YTranslate(u"Contact support"), post}))
        return;
    text_.SetText({});  // the window keeps what was not sent
    YMessageBoxInformation(YContentDataRef::FromText(YTranslate(u"Your note has successfully been posted.")), this);
    if (YWindows::Get()->IsRegisteredWindow(this))
        CloseWindow(static_cast<int>(YModalValue::Ok));
}
