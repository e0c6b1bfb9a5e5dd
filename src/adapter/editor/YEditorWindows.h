#pragma once

#include <optional>
#include <vector>

class YAudioEffectPluginToAudioPluginAdapter;
class YControl;

// The windows that stay open beside the plug-in's editor. There is one for the MIDI settings and one for each
// multiparameter; showing it again begins anew. They belong to the window of their owner and end with it. GUI thread.

// With a controller that was just attached: it is selected and learns.
void YShowControllerEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin,
                           std::optional<int> controller = {});
void YShowMultiParameterEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin, int index);
void YCloseMultiParameterEditor(YControl& owner, int index);  // before it learns

// For each tick of the editor: they show what has changed, and answer which parameters a hand holds in them, as the
// host counts those.
void YFollowEditorWindows(const YControl& owner);
std::vector<int> YGetHeldInEditorWindows(const YControl& owner);
