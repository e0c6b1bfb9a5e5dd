#pragma once

#include <memory>

#include "core/YEdition.h"
#include "plugin/YAudioPlugin.h"
#include "plugin/YPluginNotifyParams.h"

// Every plug-in object that a host has keeps the library's module, whatever its format is; the last one releases it.
// The library itself stays loaded as long: some scanners unload it without closing what they have made, but its threads
// go on.
struct YAudioPluginDeleter {
    void operator()(YAudioPlugin* plugin) const;

    void* library = nullptr;
};
using YOwnedAudioPlugin = std::unique_ptr<YAudioPlugin, YAudioPluginDeleter>;

// Raises when there can be no plug-in object.
YOwnedAudioPlugin YCreateAudioPlugin(const YEdition& edition, YPluginInterface effect);

// Says on the error stream why a host gets no plug-in. Belongs into a catch clause.
void YReportFailedCreation(const YEdition& edition) noexcept;
