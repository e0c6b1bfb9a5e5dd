#pragma once

#include <optional>

#include "core/YString.h"

class YControl;

// What the file browser asks before it touches a file or a folder. When the window has been closed meanwhile, the
// answer is no. The name stands in the question at "{0}"; YAskFileName copies it, as its owner may go in the meantime.
std::optional<YString> YAskFileName(YControl& owner, const YString& question, YString name = {});
bool YAskToDelete(YControl& owner, const YString& question, const YString& name);

// Deletes a folder with all that is in it. What takes long is done while the host goes on, and can be cancelled. False:
// some of it is left, or the window has been closed meanwhile. Raises like YFile::DeleteTree.
bool YDeleteFolder(YControl& owner, const YString& path);

// Gives a file or folder another name in the folder where it is. Raises when that is not possible.
void YRenameInFolder(const YString& path, const YString& name);
