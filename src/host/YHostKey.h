#pragma once

#include "plugin/YAudioPluginEditor.h"

// Hands a key stroke of a host on to the editor: the key in the numbers of VST 2.4, which VST 3 shares, and what it
// writes. Answers whether the editor used it. Hosts tell the modifiers unreliably, so the desktop is asked.
bool YSendHostKey(YAudioPluginEditor& editor, bool isDown, int hostKey, char16_t character);
