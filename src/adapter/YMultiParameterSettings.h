#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "adapter/YMultiParameterParameter.h"

enum class YMultiParameterMode { Normal, Switch, Trigger, Banks };
template <>
struct YEnumTable<YMultiParameterMode> {
    static constexpr std::u16string_view names[] = {u"Normal", u"Switch", u"Trigger", u"Banks"};
    static constexpr YMultiParameterMode fallback = YMultiParameterMode::Normal;
};

// How the value of a multiparameter reads.
enum class YMultiParameterValueMode { Percents, ByFirstParameter };
template <>
struct YEnumTable<YMultiParameterValueMode> {
    static constexpr std::u16string_view names[] = {u"Percents", u"By first parameter"};
    static constexpr YMultiParameterValueMode fallback = YMultiParameterValueMode::Percents;
};

// All that a user defines about a multiparameter. It is stored, copied and moved as a whole.
class YMultiParameterSettings {
public:
    static constexpr int kMinBanks = 2;
    static constexpr int kMaxBanks = YMultiParameterParameter::kMaxBanks;
    static constexpr double kMaxSwitchTime = 60;

    YMultiParameterSettings();

    bool IsUsed() const { return targets.size() > 1 || targets[0].enabled; }
    bool IsEmpty() const { return !IsUsed() && targets[0].name.IsEmpty(); }  // nobody has chosen a parameter yet
    bool HasSwitch() const { return mode == YMultiParameterMode::Switch || mode == YMultiParameterMode::Trigger; }
    bool HasBanks() const { return mode == YMultiParameterMode::Banks; }

    // Where a target goes while the multiparameter stands at the source; both from 0 to 1.
    double GetPosition(size_t target, double source) const;
    // The source that leads the first target to a position; nothing when none does.
    std::optional<double> FindSource(double firstPosition) const;

    void Prepare();       // after changes, before anything moves
    void ResetCatchUp();  // where the targets go has changed

    // Lets the knob or the switch rest at this place: after a change of mode, where the other one has led the targets.
    void Rest(double place);

    // Takes the targets away that the function refuses. The last one stays, but does nothing.
    void KeepTargets(const std::function<bool(const YMultiParameterParameter&)>& isWanted);

    // Banks in which nobody has saved anything take the present positions.
    void ClearEqualBanks();  // unless they differ: then they were saved
    void FillBanks(const std::function<double(int parameter)>& getPosition);

    // The banks of all targets change places together.
    void MoveBank(int from, int to);  // the banks between make room
    void ReverseBanks();
    void SortBanks(size_t target, bool ascending);  // by that target's positions

    void Serialize(YXMLArchive& archive);

    YString name;
    YString group;  // of the controls that the simple view shows
    YString info;
    bool enabled = false;  // only stored
    YMultiParameterMode mode = YMultiParameterMode::Normal;
    YMultiParameterValueMode valueMode = YMultiParameterValueMode::Percents;
    double value = 0.5;  // 0 to 1
    double defaultValue = 0.5;
    double switchTime = 1;  // seconds from one end to the other
    double position = 0;    // of the switch, 0 to 1; it may rest on its way where a knob stood
    int direction = 0;      // in which it moves by itself, 1 or -1; 0: it rests
    int bankCount = 4;
    std::vector<YMultiParameterParameter> targets;  // never empty

private:
    void SerializeMotion(YXMLArchive& archive);
    std::span<float> GetBanks(YMultiParameterParameter& target) { return std::span(target.banks).first(bankCount); }
    std::vector<int> ListBanks() const;
    void ReorderBanks(std::span<const int> order);  // which one comes to each place
    std::optional<double> FindBank(double firstPosition) const;
};
