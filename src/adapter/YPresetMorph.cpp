#include "adapter/YPresetMorph.h"

#include <algorithm>
#include <cmath>
#include <ranges>

// The states are read in an object of their own, which nobody hears.
YPresetMorph::YPresetMorph(YArvenlabAudioEffectPlugin& plugin) : plugin_(plugin) {
    plugin.ProcessUpdate();  // curves follow parameters, and in bypass no block has led them on
    plugin.KeepCurrentState();
    before_ = plugin.GetState(plugin.GetCurrentState());
    plugin.stateLoads.HasChanged(stateLoads_);

    // What the settings don't hold belongs to no state, and what is out of reach stays where it is.
    for (const auto& automation : plugin.GetAutomationAdapters())
        for (int place = 0; place < automation->GetCount() && automation->IsStored(); place++)
            if (automation->GetStoredPosition(place) == automation->GetParameter(place))
                parameters_.push_back({automation->GetFirstIndex() + place, {}});
    std::ranges::sort(parameters_, {}, &Parameter::index);

    YArvenlabAudioEffectPlugin reader;
    reader.Initialize(plugin.GetEdition(), plugin.GetEffectInterface());
    for (int state = 0; state < 4; state++) {
        reader.RestoreSettings(plugin.GetState(state));
        // A point that this state's curve doesn't have stays where it is.
        for (Parameter& parameter : parameters_)
            parameter.positions[state] =
                reader.GetStoredPosition(parameter.index).value_or(plugin.GetParameter(parameter.index));
    }
    for (const auto& [index, positions] : parameters_)
        if (std::ranges::any_of(positions, [&](double position) { return position != plugin.GetParameter(index); }))
            moved_.push_back(index);
}

void YPresetMorph::MoveTo(double x, double y) {
    hasMoved_ = true;
    const YLockGuard guard(plugin_.locks.state);  // no block plays half of it
    plugin_.SendChangesToHost([=, this] {
        // Multiparameters may move each other.
        for (int round = 0; round < YMultiParameters::kCount; round++)
            SetParameters(x, y);
        plugin_.multiParameters.StopSwitches();  // a place between on and off is no press
    });
}

// From the last one to the first: multiparameters stand behind most of the parameters that they move.
void YPresetMorph::SetParameters(double x, double y) {
    for (const auto& [index, positions] : std::views::reverse(parameters_)) {
        const auto [a, b, c, d] = positions;
        plugin_.SetParameterIfChanged(index, std::lerp(std::lerp(a, b, x), std::lerp(c, d, x), y));
    }
}

void YPresetMorph::Restore() {
    if (hasMoved_ && !plugin_.stateLoads.HasChanged(stateLoads_))
        plugin_.RestoreSettings(before_);
}
