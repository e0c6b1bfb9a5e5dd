#pragma once

#include <cmath>

#include "adapter/TestPlugin.h"
#include "host/YCreateAudioPlugin.h"

inline YOwnedAudioPlugin CreatePlugin() { return YCreateAudioPlugin(kFullEdition, &CallEffect<kFullEdition>); }

// Keeps two presets, loads the first one and lets play(trigger) ask for the other. Answers whether the same call has
// brought it.
template <class Play>
bool ChangesPresetInABlock(YAudioPlugin& plugin, Play play) {
    constexpr int kOutputGain = 7, kNextTrigger = 366;
    auto& presets = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter&>(plugin).presetManager;
    for (const double gain : {0.25, 0.75}) {
        plugin.SetParameter(kOutputGain, gain);
        presets.StoreNewPreset(u"Gain");
    }
    presets.LoadPresetByIndex(0);
    play(kNextTrigger);
    return std::abs(plugin.GetParameter(kOutputGain) - 0.75) < 1e-6;
}

inline intptr_t FailingEffect(void*, int32_t, YPluginNotifyParams*) { return 0; }
