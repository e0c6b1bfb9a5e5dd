#include "host/YCreateAudioPlugin.h"

#include <cstdio>

#include "adapter/Module.h"
#include "adapter/YArvenlabAudioEffectPlugin.h"

void YAudioPluginDeleter::operator()(YAudioPlugin* plugin) const {
    delete plugin;
    YReleaseModuleInstance();
}

YOwnedAudioPlugin YCreateAudioPlugin(const YEdition& edition, YPluginInterface effect) {
    YEnsureModuleInstance(CreateModuleInstance);
    try {
        auto plugin = std::make_unique<YArvenlabAudioEffectPlugin>();
        plugin->Initialize(edition, effect);
        return YOwnedAudioPlugin(plugin.release());
    } catch (...) {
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
