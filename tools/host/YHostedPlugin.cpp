/*
 * Chooses the hosting class for a plug-in; a format that the caller names outweighs what the path
 * looks like.
 */
#include "tools/host/YHostedPlugin.h"

#include "tools/host/YHostedVst2Plugin.h"
#include "tools/host/YHostedVst3Plugin.h"

std::unique_ptr<YHostedPlugin> YHostedPlugin::Load(const std::filesystem::path& path,
                                                   std::optional<YPluginFormat> format) {
    // A path that doesn't exist is no directory either, so without a format it goes to the VST 2
    // class.
    const bool bundle = std::filesystem::is_directory(path);
    if (format.value_or(bundle ? YPluginFormat::Vst3 : YPluginFormat::Vst2) == YPluginFormat::Vst3)
        return std::make_unique<YHostedVst3Plugin>(path);
    return std::make_unique<YHostedVst2Plugin>(path);
}
