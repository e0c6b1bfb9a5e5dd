#pragma once

#include "io/YXMLArchive.h"

// Keeps the presets of one object, its target, in a document of the user. The target has two operations:
// void StorePresetSettings(YXMLItem&) and void LoadPresetSettings(const YXMLItem&).
template <class T>
class YPresetManagerT {
public:
    YPresetManagerT(T& target, YString prefix) : target_(target), prefix_(std::move(prefix)) {}

    void SerializeCurrentPresetIndex(YXMLArchive&) {}

private:
    [[maybe_unused]] T& target_;
    YString prefix_;
};
