#pragma once

#include "controls/YControlOptions.h"

class YControl;
class YString;

// The page that explains a control and its use, as rich text. Empty when there is nothing to tell.
YString YGetHelpPage(YControl& control);

// Opens the page in a window over the control's, as soon as the present event is over, so that no host waits for the
// reader. Answers false when there is nothing to tell; whoever asked by a button is told so.
bool YShowHelpPage(YControl& control, YHelpRequest request);

// Asks for a file and writes the page with pictures into it. Comes back when that is done.
void YSaveHelpPage(YControl& control);
