#pragma once

#include <map>

#include "adapter/YMultiParameter.h"

// The four multiparameters of a plug-in object.
class YMultiParameters {
public:
    static constexpr int kCount = 4;

    explicit YMultiParameters(YAudioEffectPluginToAudioPluginAdapter& plugin)
        : parameters_{{{plugin, 0}, {plugin, 1}, {plugin, 2}, {plugin, 3}}} {}

    YMultiParameter& operator[](int index) { return parameters_[index]; }
    void Move(int from, int to);            // with all its settings; those between make room
    YString FindName(int parameter) const;  // of the multiparameter that this parameter of the host moves

    void AddParameters();                  // to the host's list, while the object is made
    void FindTargets();                    // the list has changed; under the state lock
    void SetSampleRate(double rate);       // under the state lock
    void Serialize(YXMLArchive& archive);  // saving copies first; loading comes with all locks held
    void ForgetUnused();                   // clears those that are off before a project comes, as loading keeps them
    std::map<int, YMultiParameterSettings> GetUnused() const;  // by their places
    // Settings leave out those that are off. Adds one, so that loading them replaces what is in its place.
    static void AddMissing(YXMLItem& settings, int place, YMultiParameterSettings parameter);
    void Randomize(double amount);  // the values of those that have a name

    // Hears of each change that goes to the host: one may learn it, or show its text. Any thread.
    void RecordParameterChange(int index, double position);

    // Audio thread, under the state lock.
    void StopSwitches();
    bool IsAnyInMotion() const;       // by itself
    void ProcessMotion(int samples);  // before each piece of the block, with its samples

private:
    static void Save(YXMLItem& list, const YString& name, YMultiParameterSettings settings);
    static YMultiParameterSettings Read(YXMLItem* item, const YMultiParameterSettings& present);

    std::array<YMultiParameter, kCount> parameters_;
};
