/*
 * Maps the place of a multiparameter to positions of its targets and back, edits its banks and
 * stores it all. GetPosition goes forward, and FindSource inverts it for the first target, by
 * halving or, with banks, by a search between neighbours. After edits Prepare must run, since it
 * builds the shapes and decides which target moves a parameter. The bank edits only make an order,
 * and ReorderBanks applies it to every target, so that a bank keeps meaning the same moment for
 * all of them.
 */
#include "adapter/YMultiParameterSettings.h"

#include <algorithm>
#include <numeric>
#include <ranges>
#include <unordered_set>

// One disabled target from the start keeps targets[0] valid, which much of the code reads
// unchecked.
YMultiParameterSettings::YMultiParameterSettings() : targets(1) { targets[0].enabled = false; }

double YMultiParameterSettings::GetPosition(size_t target, double source) const {
    const YMultiParameterParameter& parameter = targets[target];
    // The source spans the banks from first to last: with 4 banks 0.5 becomes bank 1.5, halfway
    // between the second and the third.
    if (HasBanks())
        return parameter.GetBankPosition(source * (bankCount - 1));
    const double shaped = parameter.GetShaped(source);
    // Only the range is borrowed from the first target; shape and inversion remain the target's
    // own.
    const YParameterRange& range = parameter.usesFirstRange ? targets[0].range : parameter.range;
    return range.GetPosition(parameter.inverts ? 1 - shaped : shaped);
}

std::optional<double> YMultiParameterSettings::FindSource(double firstPosition) const {
    if (HasBanks())
        return FindBank(firstPosition);
    constexpr int kHalvings = 50;
    constexpr double kTolerance = 1e-8;
    double low = 0;
    double high = 1;
    // The two ends tell which half to keep, as an inverted target falls while the source rises.
    const bool rises = GetPosition(0, low) <= GetPosition(0, high);
    for (int i = 0; i < kHalvings; i++) {
        const double middle = (low + high) / 2;
        const double position = GetPosition(0, middle);
        (rises ? position < firstPosition : position > firstPosition) ? low = middle : high = middle;
    }
    // Halving always ends somewhere, even for a position out of reach, so the result counts only
    // if it really leads there. Both borders are tried because the positions may jump between
    // them.
    for (const double source : {low, high})
        if (std::abs(GetPosition(0, source) - firstPosition) < kTolerance)
            return source;
    return {};
}

// Between the first two neighbours that enclose the position.
std::optional<double> YMultiParameterSettings::FindBank(double firstPosition) const {
    constexpr double kTolerance = 1e-6;  // banks are single floats
    const auto& banks = targets[0].banks;
    for (int i = 1; i < bankCount; i++) {
        const auto [lowest, highest] = std::minmax(banks[i - 1], banks[i]);
        if (firstPosition < lowest - kTolerance || firstPosition > highest + kTolerance)
            continue;
        const double step = double{banks[i]} - banks[i - 1];
        // Equal neighbours would divide by 0, so the first of them is taken. With banks 0.2 and
        // 0.6 in front of 4, position 0.5 has the share 0.75 and gives the source 0.75 / 3 = 0.25.
        const double share = step == 0 ? 0 : std::clamp((firstPosition - banks[i - 1]) / step, 0.0, 1.0);
        return (i - 1 + share) / (bankCount - 1);
    }
    return {};
}

void YMultiParameterSettings::Prepare() {
    std::unordered_set<int> moved;
    // Backwards, so that the last enabled target of a parameter gets it: of the indices 3, 5, 3
    // the first one doesn't move. A disabled target never reaches the insertion and so blocks no
    // other.
    for (YMultiParameterParameter& target : std::views::reverse(targets)) {
        target.Prepare();
        target.moves = target.enabled && moved.insert(target.index).second;
    }
    ResetCatchUp();
}

void YMultiParameterSettings::ResetCatchUp() {
    std::ranges::for_each(targets, &YMultiParameterParameter::ResetCatchUp);
}

void YMultiParameterSettings::Rest(double place) {
    position = place;
    value = mode == YMultiParameterMode::Trigger ? 0 : place;  // a trigger has no other
    direction = 0;
}

void YMultiParameterSettings::KeepTargets(const std::function<bool(const YMultiParameterParameter&)>& isWanted) {
    if (std::ranges::any_of(targets, isWanted)) {
        std::erase_if(targets, std::not_fn(isWanted));
        return;
    }
    // Nothing is wanted, but the list may not become empty. Without its name the remaining target
    // counts as not chosen, so IsEmpty holds again.
    targets.erase(targets.begin(), targets.end() - 1);
    targets[0].enabled = false;
    targets[0].name.Clear();
}

void YMultiParameterSettings::ClearEqualBanks() {
    // Looks for the first pair of unlike neighbours; none means that all banks in use are equal.
    const auto areEqual = [this](YMultiParameterParameter& target) {
        return std::ranges::adjacent_find(GetBanks(target), std::not_equal_to()) == GetBanks(target).end();
    };
    // One target with differing banks is enough to keep the banks of all, even of those whose own
    // are equal.
    if (std::ranges::all_of(targets, areEqual))
        std::ranges::for_each(targets, &YMultiParameterParameter::ClearBanks);
}

// Only empty banks are replaced, and only the first bankCount, so saved positions survive.
void YMultiParameterSettings::FillBanks(const std::function<double(int)>& getPosition) {
    for (YMultiParameterParameter& target : targets)
        std::ranges::replace(GetBanks(target), YMultiParameterParameter::kEmptyBank,
                             static_cast<float>(getPosition(target.index)));
}

// The second index counts after the removal: moving 0 to 2 turns 0 1 2 3 into 1 2 0 3.
void YMultiParameterSettings::MoveBank(int from, int to) {
    std::vector<int> order = ListBanks();
    order.erase(order.begin() + from);
    order.insert(order.begin() + to, from);
    ReorderBanks(order);
}

void YMultiParameterSettings::ReverseBanks() {
    std::vector<int> order = ListBanks();
    std::ranges::reverse(order);
    ReorderBanks(order);
}

void YMultiParameterSettings::SortBanks(size_t target, bool ascending) {
    std::vector<int> order = ListBanks();
    // Descending order negates the key instead of reversing the result, so equal banks keep their
    // order both ways.
    std::ranges::stable_sort(order, {},
                             [&, sign = ascending ? 1 : -1](int bank) { return sign * targets[target].banks[bank]; });
    ReorderBanks(order);
}

std::vector<int> YMultiParameterSettings::ListBanks() const {
    std::vector<int> banks(bankCount);
    std::iota(banks.begin(), banks.end(), 0);
    return banks;
}

void YMultiParameterSettings::ReorderBanks(std::span<const int> order) {
    for (YMultiParameterParameter& target : targets) {
        // Places are overwritten while others are still to be read, hence the copy. Banks beyond
        // the order stay as they are.
        const auto old = target.banks;
        for (size_t i = 0; i < order.size(); i++)
            target.banks[i] = old[order[i]];
    }
}

void YMultiParameterSettings::Serialize(YXMLArchive& archive) {
    archive.Value(u"Name", name, {});
    archive.Value(u"Enabled", enabled, false);
    archive.Value(u"Group", group, {});
    archive.Value(u"Info", info, {});
    archive.ValueAlways(u"Mode", mode, YMultiParameterMode::Normal);
    archive.ValueAlways(u"ValueMode", valueMode, YMultiParameterValueMode::Percents);
    archive.Value(u"SwitchTime", switchTime, 1);
    // The fallback is the present value, so a document without one leaves what the caller has put
    // there.
    archive.ValueAlways(u"Value", value, value);
    archive.Value(u"DefaultValue", defaultValue, 0.5);
    if (HasBanks())
        archive.Value(u"BankCount", bankCount, 4);
    value = std::clamp(value, 0.0, 1.0);
    switchTime = std::clamp(switchTime, 0.0, kMaxSwitchTime);
    // Must come before the targets, which take this count as the length of a span over their fixed
    // array.
    bankCount = std::clamp(bankCount, kMinBanks, kMaxBanks);
    SerializeMotion(archive);

    const auto serialize = [this](YXMLArchive& item, YMultiParameterParameter& target) {
        target.Serialize(item, HasBanks() ? bankCount : 0);
    };
    constexpr size_t kMostTargets = 1000;  // far more than there are parameters
    // Checked before the list is read, so that an oversized document creates no targets.
    if (!archive.IsSaving() && archive.GetItem().GetSubItems().size() > kMostTargets)
        YRaise(YErrorCode::Data, u"A multiparameter can't move so many parameters.");
    archive.Items(u"Parameter", targets, serialize);
    if (targets.empty())  // an older document with one target, which stands in the element itself
        serialize(archive, targets.emplace_back());
}

// A switch that moves goes on from where it was. One that rests stands at its value, unless the document says where.
void YMultiParameterSettings::SerializeMotion(YXMLArchive& archive) {
    if (!HasSwitch())
        return;
    const bool isTrigger = mode == YMultiParameterMode::Trigger;
    if (isTrigger && value >= 0.5)
        value = 0;  // that was a press
    archive.Value(u"SwitchDirection", direction, 0);
    // Direction must be read first, as this fallback depends on it: a resting switch with value 1
    // stands at 1, a moving one without a stored place starts at 0.
    archive.Value(u"SwitchPosition", position, isTrigger || direction != 0 ? 0 : value);
    position = std::clamp(position, 0.0, 1.0);
    direction = std::clamp(direction, -1, 1);
}
