#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "plugin/editor/YEditor.h"

// The menu behind "Settings" in the editor's caption bar. It comes back when the user has chosen and that is done.
void YShowMainMenu(YAudioPlugin::YEditor& editor, YArvenlabAudioEffectPlugin& plugin);
