#pragma once

#include "presets/YPresetManagerBase.h"

// The presets of one kind of object. The target has two operations:
// void StorePresetSettings(YXMLItem&) and void LoadPresetSettings(const YXMLItem&).
template <class T>
class YPresetManagerT : public YPresetManagerBase {
public:
    YPresetManagerT(T& target, YString prefix) : YPresetManagerBase(std::move(prefix)), target_(target) {}

private:
    void StoreSettings(YXMLItem& preset) override { target_.StorePresetSettings(preset); }
    void LoadSettings(const YXMLItem& preset) override { target_.LoadPresetSettings(preset); }

    T& target_;
};
