#pragma once

#include <span>

class YControl;
class YString;

// Writes a web page about a control and everything in it, with pictures of what its window shows at the moment in the
// folder "images" beside the page. The windows that it opens may follow. Pictures of an earlier page are replaced, and
// nothing else there. Raises when something can't be written.
void YWriteManual(YControl& control, const YString& path, std::span<YControl* const> furtherWindows = {});

// The same into the documentation folder of the module; answers where the page is.
YString YWriteManualOf(YControl& control);

// Saves a picture of the control's window there, under the next free number.
void YSaveWindowPicture(const YControl& control);
