// Everything that the library exports. Each edition compiles this file for itself; all others are the same.
#include "adapter/Module.h"
#include "core/YVersion.h"
#include "host/YAudioPluginVST3Adapter.h"
#include "host/YAudioPluginVSTAdapter.h"
#include "host/YCreateEffect.h"
#include "io/YLibraryHostRecord.h"
#include "platform/vst3/YPluginFactory.h"
#include "windows/YWindows.h"

#define QUELLFORM_EXPORT extern "C" __attribute__((visibility("default")))

static constexpr const YEdition& kEdition = QUELLFORM_EDITION;

// The effect alone, for programs that bring their own parameter list, editor frame and presets. A call without an
// instance makes one; closing it ends it. Answers 0 when none could be made and -1 when a call has failed.
QUELLFORM_EXPORT intptr_t QuellformAudioEffectPluginInterface(void* instance, int32_t opcode,
                                                              YPluginNotifyParams* block) {
    return YGuard("QuellformAudioEffectPluginInterface", intptr_t{instance ? -1 : 0}, [&]() -> intptr_t {
        YPlugin* effect = static_cast<YPlugin*>(instance);
        if (!effect)
            effect = YCreateEffect(kEdition).release();
        const YPluginNotifyParams nothing;
        return effect->Dispatch(static_cast<YPluginOpcode>(opcode), block ? *block : nothing);
    });
}

// A host program of the maker calls this once, before it makes plug-ins.
QUELLFORM_EXPORT YModule* YLibraryDLLInitialize(const YLibraryHostRecord* record) {
    return YGuard("YLibraryDLLInitialize", nullptr, [&]() -> YModule* {
        YModule* module = record ? YInitializeFromHost(*record, CreateModuleInstance) : nullptr;
        if (module) {
            YWindows::AddServices(*module);
            module->AddService(u"YRegisterAllPlugins", [](void*) { return 0; });  // the library brings its own anyway
        }
        return module;
    });
}

// VST 2.4. Some hosts look for the older name, which C++ keeps for programs.
QUELLFORM_EXPORT Vst2::AEffect* VSTPluginMain(Vst2::Dispatcher host) {
    return YCreateVSTAdapter(host, kEdition, QuellformAudioEffectPluginInterface);
}
QUELLFORM_EXPORT Vst2::AEffect* MainEntry(Vst2::Dispatcher host) __asm__("main");
Vst2::AEffect* MainEntry(Vst2::Dispatcher host) { return VSTPluginMain(host); }

// VST 3. What the library needs comes and goes with its plug-ins, so entry and exit have nothing to do.
QUELLFORM_EXPORT bool ModuleEntry(void*) { return true; }
QUELLFORM_EXPORT bool ModuleExit() { return true; }
QUELLFORM_EXPORT bool InitDll() { return true; }
QUELLFORM_EXPORT bool ExitDll() { return true; }

QUELLFORM_EXPORT Vst3::IPluginFactory* GetPluginFactory() {
    static const YMaker& maker = *kEdition.maker;
    static const std::string email = *maker.mail ? std::string("mailto:") + maker.mail : "";
    static Vst3::YPluginFactory factory(
        {.vendor = maker.name, .url = maker.web, .email = email.c_str()},
        {.id = Vst3::YUid(kEdition.vst3ClassId),
         .name = kEdition.productName,
         .subCategories = "Fx|Dynamics",
         .version = kVersionText,
         .sdkVersion = "VST 3.5.2",
         .create = [] { return YCreateVST3Adapter(kEdition, QuellformAudioEffectPluginInterface); }});
    factory.addRef();
    return &factory;
}
