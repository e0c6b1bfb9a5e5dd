#include "lists/YFileQuestions.h"

#include "controls/YControl.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

YContentDataRef Ask(const YString& question, const YString& name) {
    return YContentDataRef::FromText(YFormat(YTranslate(question), name));
}

}  // namespace

std::optional<YString> YAskFileName(YControl& owner, const YString& question, const YString& name) {
    const YControl& window = owner.GetTopLevel();
    const auto entered = YShowEditText(&owner, {.info = Ask(question, name), .text = name});
    if (!entered || *entered == name || !YWindows::Get()->IsRegisteredWindow(&window))
        return {};
    const YString trimmed = entered->TrimmedCopy();
    return trimmed.IsEmpty() ? std::nullopt : std::optional(trimmed);
}

bool YAskToDelete(YControl& owner, const YString& question, const YString& name) {
    const YControl& window = owner.GetTopLevel();
    return YMessageBoxQuestion(Ask(question, name), &owner, false) && YWindows::Get()->IsRegisteredWindow(&window);
}

void YRenameInFolder(const YString& path, const YString& name) {
    if (name == u"." || name == u".." || name.View().find(u'/') != name.View().npos)
        YRaise(YErrorCode::Argument, u"Could not rename file \"{0}\" to \"{1}\". That is no name.", path, name);
    YFile::Rename(path, YCombinePath(YGetPathDirectory(path), name));
}
