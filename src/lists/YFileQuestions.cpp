/*
 * Asks the user for a name or a confirmation, and deletes or renames on the disk. Both questions
 * note the top-level window before their dialog opens and ask YWindows afterwards whether it is
 * still registered. Deleting first tries on the spot and hands what is left to a background job.
 */
#include "lists/YFileQuestions.h"

#include <chrono>

#include "controls/YControl.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "windows/YBackgroundJob.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

YContentDataRef Ask(const YString& question, const YString& name) {
    return YContentDataRef::FromText(YFormat(YTranslate(question), name));
}

}  // namespace

std::optional<YString> YAskFileName(YControl& owner, const YString& question, YString name) {
    const YControl& window = owner.GetTopLevel();
    const auto entered = YShowEditText(&owner, {.info = Ask(question, name), .text = name});
    // The owner may be gone by now, so only the address of its window is used. An unchanged name
    // counts as no answer.
    if (!entered || *entered == name || !YWindows::Get()->IsRegisteredWindow(&window))
        return {};
    const YString trimmed = entered->TrimmedCopy();
    return trimmed.IsEmpty() ? std::nullopt : std::optional(trimmed);
}

bool YAskToDelete(YControl& owner, const YString& question, const YString& name) {
    const YControl& window = owner.GetTopLevel();
    return YMessageBoxQuestion(Ask(question, name), &owner, false) && YWindows::Get()->IsRegisteredWindow(&window);
}

bool YDeleteFolder(YControl& owner, const YString& path) {
    using Clock = std::chrono::steady_clock;
    constexpr auto kPatience = std::chrono::milliseconds(100);
    const Clock::time_point start = Clock::now();
    // The callback lets DeleteTree go on for 100 ms, so a small folder goes without a job.
    if (YFile::DeleteTree(path, false, [&] { return Clock::now() - start < kPatience; }))
        return true;
    const auto deleteRest = [path](const std::stop_token& cancel) {
        YFile::DeleteTree(path, false, [&] { return !cancel.stop_requested(); });
    };
    return YBackgroundJob::Run(owner, {.text = YTranslate(u"Deleting the directory"), .run = deleteRest});
}

void YRenameInFolder(const YString& path, const YString& name) {
    // With "../b" the file would end up in another folder.
    if (name == u"." || name == u".." || name.View().find(u'/') != name.View().npos)
        YRaise(YErrorCode::Argument, u"Could not rename file \"{0}\" to \"{1}\". That is no name.", path, name);
    YFile::Rename(path, YCombinePath(YGetPathDirectory(path), name));
}
