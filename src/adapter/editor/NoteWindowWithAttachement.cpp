/*
 * Sends the plug-in's current settings to the maker as a preset, together with what the user tells
 * about themselves. Submit() builds an indented XML document for the attachment and a plain text
 * with the same details, then uses Post() and Finish() of the base class. The fields are all
 * optional, so nothing is checked before sending.
 */
#include "adapter/editor/NoteWindowWithAttachement.h"

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "adapter/editor/YSubmission.h"
#include "controls/YEdit.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutOccupyBorder.h"
#include "core/YDateTime.h"
#include "core/YEdition.h"
#include "io/YMemoryStream.h"

// The edition's maker is dereferenced here, so this window needs an edition that has one.
NoteWindowWithAttachement::NoteWindowWithAttachement(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YSubmissionWindow(owner, u"SendPreset", YTranslate(u"Submit preset"), *plugin.GetEdition().maker),
      plugin_(plugin),
      name_(AddChild<YEdit>(u"name")),
      email_(AddChild<YEdit>(u"email")),
      page_(AddChild<YEdit>(u"www")),
      notes_(AddChild<YEdit>(u"note")) {
    constexpr int kMargin = 8, kWidth = 300;
    placing.minimalClientSize.width = kWidth;
    SetHelp(
        YTranslate(u"<name>Submit preset</name> sends the current settings to Arvenlab. Whatever you write about "
                   u"yourself may be seen by all users of the preset."));
    AddButtons();
    AddInfo(YTranslate(
        u"If you click Ok, current settings will be sent to Arvenlab. We can then make it public in the "
        u"next version or even create a template from it. You can specify info about yourself, which may be seen "
        u"by all users of the preset. Creators of good presets may also be awarded software for free."));
    AddLayout<YLayoutOccupyBorder>(0, kMargin, 0, kMargin);
    AddLayout<YLayoutGrid>(2);
    // The first pair fixes the element type for the braced ones after it, with the label as a
    // plain pointer to characters; hence the conversion to YString below.
    for (const auto& [edit, label] :
         {std::pair(&name_, u"Name"), {&email_, u"E-mail"}, {&page_, u"Website"}, {&notes_, u"Notes"}}) {
        edit->SetPlaceholder(YTranslate(u"Not required"));
        edit->options.usesParentHelp = true;
        AddLabeledRow(YContentDataRef::FromText(YTranslate(YString(label))), *edit);
    }
    name_.SetFocus();
}

// The root holds the preset and an AUTHOR element. Entering "abc" as the name calls the preset
// "TEST abc". Empty fields leave out their attribute, while the notes become the element's text
// even when empty.
YXMLItem NoteWindowWithAttachement::MakeDocument() const {
    YXMLItem document(u"TESTINGPRESET");
    document.AddSubItem(std::make_unique<YXMLItem>(plugin_.presetManager.MakePreset(u"TEST " + name_.GetText())));
    YXMLItem& author = document.AddSubItem(u"AUTHOR");
    for (const auto& [edit, attribute] : {std::pair(&name_, u"Name"), {&email_, u"Email"}, {&page_, u"WWW"}})
        if (!edit->GetText().IsEmpty())
            author.SetAttribute(YString(attribute), edit->GetText());
    author.SetText(notes_.GetText());
    return document;
}

// Repeats the details in readable form, one line for each field that is filled in. With no
// entries, only the heading remains.
YString NoteWindowWithAttachement::MakeText() const {
    YString text = u"TESTING PRESET\n";
    for (const auto& [edit, title] :
         {std::pair(&name_, u"Name: "), {&email_, u"E-mail: "}, {&page_, u"WWW: "}, {&notes_, u"Notes: "}})
        if (!edit->GetText().IsEmpty())
            text = text + YString(title) + edit->GetText() + u"\n";
    return text;
}

// The preset is made anew at each click, so a second attempt sends the settings as they are then.
// Finish() stands last because it may close the window; if Post() returns false, nothing more is
// touched.
void NoteWindowWithAttachement::Submit() {
    YMemoryStream document;
    MakeDocument().Save(document, YXMLLayout::Indented);
    const YString product(kFullEdition.productName);
    if (Post({.subject = (product + u" (preset)").ToUpper(),
              .text = MakeText(),
              .email = email_.GetText(),
              .attachmentName = product + u"presets" + YDateTime::Now().FormatDateTime() + u".xml",
              .attachment = document.ReadAllAsHex(true)},
             YTranslate(u"Submit preset")))
        Finish(YTranslate(u"Your preset has successfully been submitted."));
}
