#include "controls/YControl.h"

// Saving and restoring how the user left a window.

bool YControl::SaveState(YXMLItem&) const { return false; }
void YControl::RestoreState(const YXMLItem&) {}
YString YControl::GetWindowStateFileName() const { return {}; }
bool YControl::SaveStateToFile() const { return true; }
bool YControl::RestoreWindowState() { return false; }
