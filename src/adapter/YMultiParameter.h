#pragma once

#include <bitset>

#include "adapter/YMultiParameterSettings.h"
#include "plugin/ParameterBaseCustom.h"

class YAudioEffectPluginToAudioPluginAdapter;

// One knob or button that moves several parameters. The state lock guards it; every operation takes it by itself.
class YMultiParameter {
public:
    YMultiParameter(YAudioEffectPluginToAudioPluginAdapter& plugin, int index) : plugin_(plugin), index_(index) {}
    YMultiParameter(const YMultiParameter&) = delete;
    YMultiParameter& operator=(const YMultiParameter&) = delete;

    void AddParameters();  // to the host's list, while the plug-in object is made
    void FindTargets();    // by their names, when that list has changed
    void SetSampleRate(double rate) { sampleRate_ = rate; }

    // Settings. Edits move nothing until the next Apply; the host hears of those that it shows, so no lock may be held.
    YMultiParameterSettings GetSettings() const;  // while it learns, as if that ended now
    void Edit(const std::function<void(YMultiParameterSettings&)>& change);
    void Load(YMultiParameterSettings settings);  // in place of all; the host isn't told
    void SendToHost() const;
    void StoreBank(int bank);  // the present positions of the targets
    void Copy() const;         // to the clipboard
    void Paste();              // raises when the clipboard holds none, and changes nothing

    // Leads the targets to where the value wants them.
    void Apply();

    // The parameter that the host and the knob move. Its texts are those of the value.
    ParameterBaseCustom& GetValueParameter() const { return *hostParameters_[kValue].automation; }
    YString GetValueText(double value) const;
    YString GetPresentText() const;  // also where others have moved the first target
    std::optional<double> ParseValueText(const YString& text) const;
    // Texts for positions of the first target, as it shows them itself.
    YString GetFirstTargetText(double position) const;
    std::optional<double> ParseFirstTargetText(const YString& text) const;

    // Whether the multiparameter's control follows this parameter of the host: one of its own, or the first target,
    // whose text it may show.
    bool IsShownBy(const YAudioPluginAutomation& parameter) const;
    const YParameterInfo& GetSwitchTimeRecord() const { return hostParameters_[kSwitchTime].record; }
    // What the host sees of the range of a target: the first four have such records, for others it is null.
    enum class RangeColumn { Value, MaxValue, Width };
    const YParameterInfo* GetRangeRecord(int target, RangeColumn column) const {
        return target < kRows ? &hostParameters_[kRanges + target * kColumns + static_cast<int>(column)].record
                              : nullptr;
    }

    // As a switch it goes from one end to the other in its time, as a trigger to the end and back.
    bool IsSwitchOn() const;
    void ToggleSwitch();
    void StopSwitch();  // where its value is
    bool IsInMotion() const;
    void ProcessMotion(int samples);

    // While it learns it moves nothing, and each parameter that the user moves becomes a target.
    bool IsLearning() const { return isLearning_; }
    void StartLearning(bool clear);  // clear: in place of the present targets
    void EndLearning();
    void RecordParameterChange(int index, double position);

private:
    static constexpr int kValue = 0;
    static constexpr int kSwitchTime = 1;
    static constexpr int kRanges = 2;  // value, maximum and width for each of the first targets
    static constexpr int kColumns = 3;
    static constexpr int kRows = 4;
    static constexpr int kHostParameters = kRanges + kRows * kColumns;
    using Changes = std::bitset<kHostParameters>;

    struct HostParameter {
        YParameterInfo record;
        ParameterBaseCustom* automation = nullptr;
    };

    std::optional<double> FindRoundedEnd(double firstPosition) const;
    void AddRange(int row, int column, const YString& group, int orderKey);
    void FindTargets(YMultiParameterSettings& settings) const;
    void Prepare(YMultiParameterSettings& settings) const;
    std::vector<double> GetAllPositions() const;
    double* FindSetting(int hostParameter);
    bool IsStored(int hostParameter);
    void OnHostChange(int hostParameter);
    bool ShowToHost(int hostParameter);
    Changes ShowToHost();  // all; which ones moved
    void MoveSwitch(bool isOn);
    double FindWayTo(double end) const;
    template <class GetPosition>
    void MoveTargets(const GetPosition& getPosition);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    int index_;
    YMultiParameterSettings settings_;
    std::array<HostParameter, kHostParameters> hostParameters_;  // what the host sees of the settings

    double sampleRate_ = 0;
    bool isApplying_ = false;  // a target may lead back to this one
    YRelaxed<bool> isLearning_ = false;
    std::vector<double> startPositions_;  // of all parameters, when it began to learn
};
