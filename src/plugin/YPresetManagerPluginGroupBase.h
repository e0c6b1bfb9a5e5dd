#pragma once

#include "presets/YPresetManagerBase.h"

class YPlugin;

// Presets of one group of an effect's parameters. Groups whose keys fit may share a document.
class YPresetManagerPluginGroupBase : public YPresetManagerBase {
public:
    YPresetManagerPluginGroupBase(YPlugin& plugin, int group, YString prefix)
        : YPresetManagerBase(std::move(prefix)), plugin_(plugin), group_(group) {}

protected:
    void StoreSettings(YXMLItem& preset) override;
    void LoadSettings(const YXMLItem& preset) override;

private:
    YPlugin& plugin_;
    int group_;
};
