/*
 * Hands one maker function to the effect and another to the plug-in object that holds it, for
 * later use.
 */
#include "adapter/editor/YSetEditorMakers.h"

#include "adapter/editor/YCustomEditor.h"
#include "effect/editor/YMakeQuellformEditor.h"
#include "plugin/editor/YEditorInHost.h"

void YSetEditorMakers(YArvenlabAudioEffectPlugin& plugin) {
    plugin.GetEffect().SetEditorMaker(YMakeQuellformEditor);
    plugin.SetEditorMaker(YMakeEditor<YArvenlabAudioEffectPlugin::YCustomEditor>);
}
