#include "adapter/YPresetMorph.h"

#include <algorithm>
#include <cmath>
#include <ranges>

YPresetMorph::YPresetMorph(YArvenlabAudioEffectPlugin& plugin) : plugin_(plugin) {
    reader_.Initialize(plugin.GetEdition(), plugin.GetEffectInterface());
    Begin();
}

void YPresetMorph::Begin() {
    stateLoads_ = plugin_.stateLoads.Get();
    plugin_.ProcessUpdate();  // curves follow parameters, and in bypass no block has led them on
    plugin_.KeepCurrentState();
    before_ = plugin_.GetState(plugin_.GetCurrentState());

    // What the settings don't hold belongs to no state, and what is out of reach stays where it is.
    parameters_.clear();
    for (const auto& automation : plugin_.GetAutomationAdapters())
        for (int place = 0; place < automation->GetCount() && automation->IsStored(); place++)
            if (automation->GetStoredPosition(place) == automation->GetParameter(place))
                parameters_.push_back({automation->GetFirstIndex() + place, {}});
    std::ranges::sort(parameters_, {}, &Parameter::index);

    for (int state = 0; state < 4; state++) {
        states_[state] = plugin_.GetState(state);
        reader_.RestoreSettings(states_[state]);
        // A point that this state's curve doesn't have stays where it is.
        for (Parameter& parameter : parameters_)
            parameter.positions[state] =
                reader_.GetStoredPosition(parameter.index).value_or(plugin_.GetParameter(parameter.index));
    }
    moved_.clear();
    for (const auto& [index, positions] : parameters_)
        if (std::ranges::any_of(positions, [&](double position) { return position != plugin_.GetParameter(index); }))
            moved_.push_back(index);
    nearest_ = plugin_.GetCurrentState();
    blended_ = GetBlendedSliders();
}

void YPresetMorph::MoveTo(double x, double y) {
    if (HasOtherSettings())
        Begin();
    hasMoved_ = true;
    for (double* place : {&x, &y})  // in the very middle a switch would be on when either state has it on
        if (*place == 0.5)
            *place += 1e-6;
    const int nearest = (x < 0.5 ? 0 : 1) + (y < 0.5 ? 0 : 2);
    const YLockGuard editor(plugin_.locks.editor);  // a project that is saved meanwhile holds all of it
    if (std::exchange(nearest_, nearest) != nearest)
        LoadNearest(x, y);
    {
        const YLockGuard guard(plugin_.locks.state);  // no block plays half of it
        plugin_.SendChangesToHost([=, this] {
            SetParameters(plugin_, x, y);
            plugin_.multiParameters.StopSwitches();  // a place between on and off is no press
        });
    }
    blended_ = GetBlendedSliders();
    stateLoads_ = plugin_.stateLoads.Get();
}

// Some hosts load the present settings once more when they begin to play, with older states. Then most of the blended
// sliders come back to where they were; a multiparameter may have led some of them on.
bool YPresetMorph::HasOtherSettings() const {
    constexpr double kRounding = 1e-5;
    if (plugin_.stateLoads.Get() == stateLoads_)
        return false;
    const std::vector<double> now = GetBlendedSliders();
    int stayed = 0, left = 0;
    for (size_t i = 0; i < std::min(now.size(), blended_.size()); i++)
        (std::abs(now[i] - blended_[i]) < kRounding ? stayed : left)++;
    return left > stayed;
}

// Without the points of curves, which follow them.
std::vector<double> YPresetMorph::GetBlendedSliders() const {
    std::vector<double> positions;
    for (const auto& automation : plugin_.GetAutomationAdapters())
        if (automation->GetCount() == 1 && std::ranges::binary_search(moved_, automation->GetFirstIndex()))
            positions.push_back(automation->GetParameter(0));
    return positions;
}

// At once with the parameters: those of another state may make its curves far too loud.
void YPresetMorph::LoadNearest(double x, double y) {
    reader_.RestoreSettings(states_[nearest_]);
    SetParameters(reader_, x, y);
    YXMLItem settings;
    reader_.GetEffect().StoreSettings(settings);
    plugin_.LoadEffectSettings(settings);
}

// From the last one to the first: multiparameters stand behind most of the parameters that they move. They may also
// move each other.
void YPresetMorph::SetParameters(YAudioPlugin& plugin, double x, double y) const {
    for (int round = 0; round < YMultiParameters::kCount; round++)
        for (const auto& [index, positions] : std::views::reverse(parameters_)) {
            const auto [a, b, c, d] = positions;
            plugin.SetParameterIfChanged(index, std::lerp(std::lerp(a, b, x), std::lerp(c, d, x), y));
        }
}

void YPresetMorph::Restore() {
    if (hasMoved_ && plugin_.stateLoads.Get() == stateLoads_)
        plugin_.RestoreSettings(before_);
}
