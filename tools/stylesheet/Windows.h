#pragma once

#include "core/YString.h"

class YXMLItem;

// Writes pictures of windows as a musician meets them, made of real controls in real layouts: an editor, a dialog, a
// question and a menu. The configuration chooses style and size.
void WriteWindows(const YXMLItem& configuration, const YString& folder, int percent);
