/*
 * Makes the effect for an edition and gives it the function for its editor.
 */
#include "host/YCreateEffect.h"

#include "effect/QuellformAudioEffectPlugin.h"
#include "effect/editor/YMakeQuellformEditor.h"

std::unique_ptr<YPlugin> YCreateEffect(const YEdition& edition) {
    auto effect = std::make_unique<QuellformAudioEffectPlugin>(edition);
    effect->SetEditorMaker(YMakeQuellformEditor);
    return effect;
}
