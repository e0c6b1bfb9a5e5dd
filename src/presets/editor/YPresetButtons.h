#pragma once

#include "controls/YCaptionButton.h"
#include "presets/YPresetManagerBase.h"
#include "presets/editor/YPresetLook.h"

// What editors offer of the presets of their targets. The manager outlives the buttons and the controls given here.

struct YPresetButtonOptions {
    bool hasNavigation = true;  // to the previous and the next preset; without it the first button is an icon alone
    bool opensMenu = false;     // of presets, in place of their window
    YPresetLook look = {};
};

// Adds buttons to the caption bar of a control and answers the first one. It opens the preset window, or with Ctrl held
// loads a preset at random.
YCaptionButton& YAddPresetButtons(YControl& captioned, YPresetManagerBase& manager, YPresetButtonOptions options = {});
// Adds "Random", which crosses presets. It stands before the others.
YCaptionButton& YAddRandomButton(YControl& captioned, YPresetManagerBase& manager);

// Opens the preset window in place of the one that is open. Not to be called under a window's lock.
void YOpenPresetWindow(YControl& owner, YPresetManagerBase& manager, const YPresetLook& look = {});
