/*
 * Makes plug-in objects and ends them. Each one holds the module instance and, where there is one,
 * a handle of the library, and its deleter gives both back after the object has gone.
 */
#include "host/YCreateAudioPlugin.h"

#include <dlfcn.h>

#include <cstdio>

#include "adapter/Module.h"
#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/YSetEditorMakers.h"

// Null in programs that have this code built in.
static void* HoldLibrary() {
    Dl_info info;
    // RTLD_NOLOAD loads nothing; it only adds a reference to the library that contains this
    // function.
    return dladdr(reinterpret_cast<void*>(&HoldLibrary), &info) ? dlopen(info.dli_fname, RTLD_NOW | RTLD_NOLOAD)
                                                                : nullptr;
}

void YAudioPluginDeleter::operator()(YAudioPlugin* plugin) const {
    delete plugin;
    YReleaseModuleInstance();
    if (library)
        dlclose(library);  // the host has it, too, while it calls
}

YOwnedAudioPlugin YCreateAudioPlugin(const YEdition& edition, YPluginInterface effect) {
    YEnsureModuleInstance(CreateModuleInstance);
    try {
        auto plugin = std::make_unique<YArvenlabAudioEffectPlugin>();
        plugin->Initialize(edition, effect);
        YSetEditorMakers(*plugin);
        return YOwnedAudioPlugin(plugin.release(), {HoldLibrary()});
    } catch (...) {
        // No deleter exists yet, so the module is given back by hand. The unfinished object has
        // already been destroyed by then.
        YReleaseModuleInstance();
        throw;
    }
}

void YReportFailedCreation(const YEdition& edition) noexcept {
    try {
        throw;
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s can't start: %s\n", edition.productName, exception.what());
    } catch (...) {
        std::fprintf(stderr, "%s can't start.\n", edition.productName);
    }
}
