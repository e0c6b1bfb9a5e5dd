/*
 * Offers the sample plug-in to hosts under the C names that they look up in a shared library. VST
 * 2 hosts get a new effect from each call, while VST 3 hosts get a factory that creates components
 * on demand.
 */
#include "hosted/sample/YSampleVst2.h"
#include "hosted/sample/YSampleVst3.h"
#include "platform/vst3/YPluginFactory.h"

#define EXPORT extern "C" __attribute__((visibility("default")))

EXPORT Vst2::AEffect* VSTPluginMain(Vst2::Dispatcher host) {
    // Without a callback, or with one that answers 0 for its version, there is no plug-in.
    if (!host || host(nullptr, static_cast<int>(Vst2::HostOpcode::Version), 0, 0, nullptr, 0) == 0)
        return nullptr;
    return (new YSampleVst2(host))->Record();
}

// Some hosts look for the older name, which C++ keeps for programs.
EXPORT Vst2::AEffect* MainEntry(Vst2::Dispatcher host) __asm__("main");
Vst2::AEffect* MainEntry(Vst2::Dispatcher host) { return VSTPluginMain(host); }

EXPORT bool ModuleEntry(void*) { return true; }
EXPORT bool ModuleExit() { return true; }

EXPORT Vst3::IPluginFactory* GetPluginFactory() {
    static Vst3::YPluginFactory factory(
        {.vendor = "Tests", .url = "https://example.org", .email = "mailto:tests@example.org"},
        {.id = Vst3::YUid("SampleForTheTest"),
         .name = "Sample",
         .subCategories = "Fx|Dynamics",
         .version = "1.0",
         .sdkVersion = "VST 3.5.2",
         .create = []() -> Vst3::FUnknown* { return static_cast<Vst3::IComponent*>(new YSampleVst3); }});
    // The factory is one static object, so each caller is given a reference of its own.
    factory.addRef();
    return &factory;
}
