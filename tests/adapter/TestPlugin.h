#pragma once

#include "adapter/Module.h"
#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "support/TestHome.h"

// A home without files of a user, and the library in it.
class TestLibrary : public TestHome {
public:
    TestLibrary() { YEnsureModuleInstance(CreateModuleInstance); }
    ~TestLibrary() { YReleaseModuleInstance(); }
};

template <const YEdition& edition>
intptr_t CallEffect(void* instance, int32_t opcode, YPluginNotifyParams* block) {
    YPlugin* effect = instance ? static_cast<YPlugin*>(instance) : new QuellformAudioEffectPlugin(edition);
    return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
}

// The plug-in object as a host gets it.
class TestPlugin : public YArvenlabAudioEffectPlugin {
public:
    explicit TestPlugin(const YEdition& edition = kFullEdition) {
        Initialize(edition, edition.reduced ? &CallEffect<kReducedEdition> : &CallEffect<kFullEdition>);
    }
    ~TestPlugin() override { presetStepper.Stop(); }  // its thread works with the whole object
};
