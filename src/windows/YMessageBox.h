#pragma once

#include "controls/YContentData.h"

class YControl;

// Messages over a window. Each function returns when the user has answered; meanwhile everything else goes on, so the
// window may be gone then. Nobody calls them while holding a window's lock.
//
// The text is a content, and one line becomes several where it is too long. An empty caption is the usual one.
void YMessageBoxInformation(const YContentDataRef& text, YControl* owner, const YString& caption = {});
void YMessageBoxError(const YContentDataRef& text, YControl* owner, const YString& caption = {});
// Answers true only for "Yes".
bool YMessageBoxQuestion(const YContentDataRef& text, YControl* owner, bool yesIsDefault, const YString& caption = {});
// The same before settings are lost. For users who don't want to be asked the answer is yes.
bool YConfirmLoss(const YString& question, YControl* owner, bool yesIsDefault);

// Runs what the user has asked for. When it raises, the message stands over the window of that control, unless it has
// been closed meanwhile.
void YShowFailure(YControl& owner, const std::function<void()>& action);

// Adds a text where the layouts of a dialog leave room. One that is higher than half of the screen scrolls.
YControl& YAddMessageText(YControl& dialog, YContentDataRef text);
