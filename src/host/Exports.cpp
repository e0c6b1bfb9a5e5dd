// Everything that the library exports. Each edition compiles this file for itself; all others are the same.
#include "core/YException.h"
#include "effect/QuellformAudioEffectPlugin.h"

#ifndef QUELLFORM_EDITION
#define QUELLFORM_EDITION kFullEdition
#endif

#define QUELLFORM_EXPORT extern "C" __attribute__((visibility("default")))

// The effect alone, for programs that bring their own parameter list, editor frame and presets. A call without an
// instance makes one; closing it ends it. Answers 0 when none could be made and -1 when a call has failed.
QUELLFORM_EXPORT intptr_t QuellformAudioEffectPluginInterface(void* instance, int32_t opcode,
                                                              YPluginNotifyParams* block) {
    return YGuard("QuellformAudioEffectPluginInterface", intptr_t{instance ? -1 : 0}, [&]() -> intptr_t {
        YPlugin* effect = static_cast<YPlugin*>(instance);
        if (!effect)
            effect = new QuellformAudioEffectPlugin(QUELLFORM_EDITION);
        return effect->Dispatch(static_cast<YPluginOpcode>(opcode), block ? *block : YPluginNotifyParams());
    });
}
