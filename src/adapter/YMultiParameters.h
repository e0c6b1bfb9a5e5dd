#pragma once

#include "io/YXMLArchive.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The four multiparameters of a plug-in object.
class YMultiParameters {
public:
    explicit YMultiParameters(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    void AddParameters() {}                     // to the host's list, while the object is made
    void SetSampleRate(double) {}               // under the state lock
    void Serialize(YXMLArchive&) {}             // saving copies first; loading comes with all locks held
    void RecordParameterChange(int, double) {}  // learning; any thread, for each change that goes to the host

    // Audio thread, under the state lock.
    bool SyncSwitches() { return false; }  // before each block; true while one of them moves by itself
    void ProcessMotion(int) {}             // before each piece of the block, with its samples

private:
    [[maybe_unused]] YAudioEffectPluginToAudioPluginAdapter& plugin_;
};
