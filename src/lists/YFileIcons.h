#pragma once

#include <memory>

#include "core/YString.h"

class YBitmap;

// The icon that the desktop has for files of this name, as a square of that size at most; null: none. GUI thread.
std::shared_ptr<const YBitmap> YFindFileIcon(const YString& fileName, int size);
