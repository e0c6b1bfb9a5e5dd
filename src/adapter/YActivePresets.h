#pragma once

#include "io/YXMLArchive.h"

class YAudioEffectPluginToAudioPluginAdapter;

// Presets for people who only want to play: one is active, and the multiparameters are all that it shows.
class YActivePresets {
public:
    explicit YActivePresets(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    void Start(bool) {}              // at the end of the object's making; true when no default settings were loaded
    void Serialize(YXMLArchive&) {}  // loading comes with all locks held
    void OnStateLoaded() {}          // without locks

private:
    [[maybe_unused]] YAudioEffectPluginToAudioPluginAdapter& plugin_;
};
