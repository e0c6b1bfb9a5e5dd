#pragma once

#include <span>

class YControl;
class YString;

// Writes a web page about a control and everything in it, with pictures of what its window shows at the moment in the
// folder "images" beside the page. The windows that it opens may follow. Pictures of an earlier page are replaced, and
// nothing else there. Raises when something can't be written.
void YWriteManual(YControl& control, const YString& path, std::span<YControl* const> furtherWindows = {});

// Where the following two write, in the data folder of the module.
YString YGetManualFolder();
YString YWriteManualOf(YControl& control);   // answers where the page is
void YSaveWindowPicture(YControl& control);  // of the whole window, under the next free number
