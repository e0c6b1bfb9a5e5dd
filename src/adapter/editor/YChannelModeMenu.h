#pragma once

#include "plugin/YAudioPlugin.h"

class YControl;

// Which part of the sound the effect works on. Answers true when the user has chosen, and that is done.
bool YShowChannelModeMenu(YAudioPlugin& plugin, YControl& owner);

YString YChannelModeHelpText(YChannelMode mode);  // mark-up
