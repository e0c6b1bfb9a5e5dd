/*
 * Lets a test run an effect class of its own inside the plugin. PluginAround gives Initialize a
 * static entry function that creates the effect when it is called without an instance and
 * dispatches opcodes to it. ModulatedEffect is such an effect: it registers a signal generator and
 * an envelope as special parameters and recomputes both in UpdateProcessing.
 */
#pragma once

#include "adapter/TestPlugin.h"
#include "modulators/YADSR.h"
#include "modulators/YSignalGenerator.h"

// What somebody builds who adds a signal generator and the envelope of a note to an effect.
class ModulatedEffect : public QuellformAudioEffectPlugin {
public:
    ModulatedEffect() : QuellformAudioEffectPlugin(kFullEdition) {
        using Type = YSpecialParameterInfo::Type;
        // The description points at members of this object, so it must not be moved or copied.
        description_.specialParameters.push_back(
            {.type = Type::SignalGeneratorWithHarmonics, .name = u"Oscillator", .object = &generator, .orderKey = 80});
        description_.specialParameters.push_back(
            {.type = Type::ADSR, .name = u"Note", .object = &adsr, .onChange = &onEnvelopeEdited, .orderKey = 80});
    }

    void UpdateProcessing() override {
        QuellformAudioEffectPlugin::UpdateProcessing();
        const YLockGuard guard(GetLock());
        generator.ComputeWaveform();
        adsr.Rebuild();
    }

    YSignalGenerator generator;
    YADSR adsr;
    YEvent<YOnNotifyParams> onEnvelopeEdited;
};

template <class OwnEffect>
class PluginAround : public YArvenlabAudioEffectPlugin {
public:
    PluginAround() { Initialize(kFullEdition, &Call); }
    // Stopped here, before the base class begins to be destroyed.
    ~PluginAround() override { presetStepper.Stop(); }

    OwnEffect& GetOwnEffect() { return static_cast<OwnEffect&>(GetEffect()); }

private:
    static intptr_t Call(void* instance, int32_t opcode, YPluginNotifyParams* block) {
        YPlugin* effect = instance ? static_cast<YPlugin*>(instance) : new OwnEffect;
        return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
    }
};

class ModulatedPlugin : public PluginAround<ModulatedEffect> {
public:
    ModulatedEffect& GetModulated() { return GetOwnEffect(); }
};
