#pragma once

#include "adapter/Module.h"
#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "io/YMemoryStream.h"
#include "support/TestHome.h"

// A home without files of a user, and the library in it.
class TestLibrary : public TestHome {
public:
    TestLibrary() { YEnsureModuleInstance(CreateModuleInstance); }
    ~TestLibrary() { YReleaseModuleInstance(); }
};

inline std::function<void()> duringRehearsal;  // called once: a rehearsal makes an effect of its own

template <const YEdition& edition>
intptr_t CallEffect(void* instance, int32_t opcode, YPluginNotifyParams* block) {
    if (!instance && duringRehearsal)
        std::exchange(duringRehearsal, nullptr)();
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

    YXMLItem Save() {
        YXMLItem state(u"settings");
        YXMLArchive archive(state, YXMLArchive::Mode::Save);
        Store(archive);
        return state;
    }
    void Load(YXMLItem state) {
        YXMLArchive archive(state, YXMLArchive::Mode::Load);
        Store(archive);
    }
};

inline std::string ToText(const YXMLItem& item) {
    YMemoryStream stream;
    item.Save(stream, YXMLLayout::Indented);
    return {reinterpret_cast<const char*>(stream.Span().data()), stream.Span().size()};
}
