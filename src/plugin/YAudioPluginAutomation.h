#pragma once

#include <optional>

#include "core/YRelaxed.h"
#include "core/YString.h"

class YAudioPlugin;

// A run of neighbouring parameters in the host's list. Values are positions from 0 to 1. The plug-in object owns it
// and calls it with places inside the run and with positions inside the range. Any thread, the audio thread included.
class YAudioPluginAutomation {
public:
    enum class Type { Real, Integer, Choice, Switch };

    // Runs stand in the host's list by their order key, and in the order in which they were added where it is equal.
    YAudioPluginAutomation(YAudioPlugin& plugin, YString group, int count, int orderKey)
        : plugin_(plugin), group_(std::move(group)), count_(count), orderKey_(orderKey) {}
    virtual ~YAudioPluginAutomation() = default;
    YAudioPluginAutomation(const YAudioPluginAutomation&) = delete;
    YAudioPluginAutomation& operator=(const YAudioPluginAutomation&) = delete;

    virtual void SetParameter(int place, double position) = 0;
    virtual double GetParameter(int place) const = 0;
    virtual YString GetParameterName(int place) const = 0;
    virtual YString GetParameterValueNameFrom01(int place, double position) const = 0;
    // Nothing for a text that holds no value. Changes nothing.
    virtual std::optional<double> ParseParameterValueName(int place, const YString& text) const = 0;
    virtual Type GetParameterType(int) const { return Type::Real; }
    virtual double GetParameterDefaultValue(int) const { return 0.5; }
    // Differs for every parameter of the plug-in. Stored settings name their targets by it.
    virtual YString GetParameterID(int place) const { return YJoinWithDash(group_, GetParameterName(place)); }

    // A parameter that ramps to a new value: while a long block runs in pieces, each piece uses a position on the way,
    // whereas GetParameter already answers the new one.
    virtual bool IsInterpolated(int) const { return false; }
    virtual void SetRampPosition(int, double) {}
    virtual void EndRamp(int) {}

    // Whether the settings of its owner hold it. What they leave out is stored with the whole state.
    virtual bool IsStored() const { return true; }
    // The position in those settings, which the host may not reach at the moment; nothing for a point that isn't there.
    virtual std::optional<double> GetStoredPosition(int place) const { return GetParameter(place); }

    virtual void OnStateLoaded() {}  // the host knows all positions, or hears of them now
    virtual void UpdateEditor() {}   // lets an editor of its own show soon what has changed; GUI thread

    // Draws new positions near the present ones; amount 1 draws any.
    virtual void Randomize(double amount);

    // Tells the host of changes that it didn't make itself.
    void SendAutomation(int place) const;
    void SendAutomationValue(int place, double position) const;
    void SendAutomationValueWithChange(int place, double position) const;  // the host records it even if it is equal
    void SendAllAutomation() const;

    const YString& GetGroup() const { return group_; }
    int GetCount() const { return count_; }
    int GetOrderKey() const { return orderKey_; }
    int GetFirstIndex() const { return firstIndex_; }  // in the host's list
    void SetFirstIndex(int index) { firstIndex_ = index; }

    // Whoever changes a value says so; the editor's timer asks and shows it.
    void MarkChanged();
    bool TakeChanged() { return changed_ && changed_.Exchange(false); }

protected:
    YAudioPlugin& GetPlugin() const { return plugin_; }

private:
    YAudioPlugin& plugin_;
    YString group_;
    int count_;
    int orderKey_;
    int firstIndex_ = 0;
    YRelaxed<bool> changed_ = false;
};
