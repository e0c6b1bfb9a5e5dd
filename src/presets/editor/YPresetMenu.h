#pragma once

#include "presets/YPresetManagerBase.h"
#include "presets/editor/YPresetLook.h"

class YControl;

// Shows the presets that stand in no folder at the pointer, and loads the one that is chosen. Answers true when the
// user wants the preset window, or when no document can be read.
bool YShowPresetMenu(YControl& owner, YPresetManagerBase& manager, const YPresetLook& look);

// Asks for a name until there is one or the user gives up. Proposes one that is free in all folders, so that projects
// can tell their preset by it. `count` presets stand beside the new one.
std::optional<YString> YAskPresetName(YControl& owner, const YPresetManagerBase& manager, int count);
// Tells where the copy of a damaged document is, if there was one.
void YShowPresetBackup(YControl& owner, const YPresetFile::Outcome& outcome);
