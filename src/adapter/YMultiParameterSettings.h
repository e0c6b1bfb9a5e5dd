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
    bool HasSwitch() const { return mode == YMultiParameterMode::Switch || mode == YMultiParameterMode::Trigger; }
    bool HasBanks() const { return mode == YMultiParameterMode::Banks; }

    // Where a target goes while the multiparameter stands at the source; both from 0 to 1.
    double GetPosition(size_t target, double source) const;
    // The source that leads the first target to a position; nothing when none does.
    std::optional<double> FindSource(double firstPosition) const;

    void Prepare();  // after changes, before anything moves
    // The targets that move something: of those with the same parameter only the last one that is enabled.
    const std::vector<size_t>& GetMovers() const { return movers_; }
    void Rest();  // as a switch at the end that its value names, as a trigger at 0

    // Takes the targets away that the function refuses. The last one stays, but does nothing.
    void KeepTargets(const std::function<bool(const YMultiParameterParameter&)>& isWanted);

    // The banks of all targets change places together.
    void MoveBank(int from, int to);  // those between make room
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
    double position = 0;    // of the switch, 0 to 1
    int direction = 0;      // in which it moves by itself, 1 or -1; 0: it rests
    int bankCount = 4;
    std::vector<YMultiParameterParameter> targets;  // never empty

private:
    void SerializeMotion(YXMLArchive& archive);
    std::vector<int> ListBanks() const;
    void ReorderBanks(std::span<const int> order);  // which one comes to each place
    std::optional<double> FindBank(double firstPosition) const;

    std::vector<size_t> movers_;
};
