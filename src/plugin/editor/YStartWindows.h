#pragma once

// Starts the windows of this process with the style that the user has chosen, unless they run already. They end with
// the last plug-in. Answers false where there is no display, and says so once on the error stream. GUI thread.
bool YStartWindows();
