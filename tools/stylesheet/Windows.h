#pragma once

#include "core/YString.h"

class YXMLItem;

// Writes pictures of windows as a musician meets them, made of real controls in real layouts: the editor, a dialog, an
// error and a menu. The configuration chooses style and size. The library must have been initialised.
void WriteWindows(const YXMLItem& configuration, const YString& folder, int percent);
