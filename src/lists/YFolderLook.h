#pragma once

#include <memory>
#include <optional>

#include "core/YString.h"
#include "style/YStyleIds.h"

class YBitmap;

YString YGetShownName(YString name);  // of a file or folder, as one line

// Before scaling. Rows with icons are at least so high.
inline constexpr int kFileIconSize = 16, kFileRowHeight = 18;

// A PNG picture, reduced to a square of that size; null when it can't be read.
std::shared_ptr<const YBitmap> YLoadIcon(const YString& file, int size);

// Folders may hold two files that say how the file browser shows them. Whatever can't be read counts as missing.

// The PNG picture ".directoryicon", reduced to a square of that size; null: none.
std::shared_ptr<const YBitmap> YLoadFolderIcon(const YString& folder, int size);
// The same of the nearest folder above it that has one.
std::shared_ptr<const YBitmap> YFindFolderIcon(YString folder, int size);
// The attribute "font" in the document ".dirsettings".
std::optional<YStdFont> YLoadFolderFont(const YString& folder);
