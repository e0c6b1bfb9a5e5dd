#include "controls/YClipboardManagerT.h"

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "io/YClipboard.h"
#include "lists/YFileDialog.h"
#include "windows/YMessageBox.h"

void YClipboardManager::AttachToControl(YControl& captioned) {
    captioned_ = &captioned;
    const auto add = [&](const YString& name, YStdIcon icon, void (YClipboardManager::*act)()) {
        auto& button =
            captioned.AddCaptionButton(std::make_unique<YCaptionButton>(name, YContentDataRef::FromPicture(icon)));
        button.onClick.AddHandler(
            this, [=, this](const YOnNotifyParams&) { YShowFailure(*captioned_, [=, this] { (this->*act)(); }); });
    };
    add(u"copy", YStdIcon::ClipboardCopy, &YClipboardManager::Copy);
    add(u"paste", YStdIcon::ClipboardPaste, &YClipboardManager::Paste);
    add(u"load", YStdIcon::Load, &YClipboardManager::Load);
    add(u"save", YStdIcon::Save, &YClipboardManager::Save);
}

YXMLItem YClipboardManager::MakeDocument() {
    YXMLItem document(format_.type);
    YXMLArchive archive(document, YXMLArchive::Mode::Save);
    Serialize(archive);
    return document;
}

void YClipboardManager::Copy() { YClipboard::Get().SetDocument(format_.type, MakeDocument()); }

void YClipboardManager::Paste() {
    YXMLItem document;
    YClipboard::Get().GetDocument(format_.type, document);
    YXMLArchive archive(std::as_const(document));
    Serialize(archive);
}

// Both directions use the same name, and so begin where the user was last.
std::optional<YString> YClipboardManager::AskFile(bool saves) const {
    const std::vector<YFileFilter> filters{{format_.name, format_.extensions}};
    YFileDialog dialog(captioned_, format_.type + u"io", saves ? YFileDialog::Mode::Save : YFileDialog::Mode::Open,
                       YTranslate(saves ? u"Save" : u"Load"), filters);
    if (dialog.ShowModal() != static_cast<int>(YModalValue::Ok))
        return {};
    return dialog.GetFilePath();
}

void YClipboardManager::Load() {
    const std::optional<YString> path = AskFile(false);
    if (!path)
        return;
    try {
        YXMLItem document;
        document.LoadFile(*path);
        YXMLArchive archive(std::as_const(document));
        Serialize(archive);
    } catch (const YException&) {
        YRaise(u"Error loading file \"{0}\".", *path);
    }
}

void YClipboardManager::Save() {
    const std::optional<YString> path = AskFile(true);
    if (!path)
        return;
    try {
        MakeDocument().SaveFile(*path, YXMLLayout::Indented);
    } catch (const YException&) {
        YRaise(u"Error saving file \"{0}\".", *path);
    }
}
