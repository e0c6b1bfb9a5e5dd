#include "adapter/editor/YMultiParameterDraft.h"

#include <utility>

void YMultiParameterDraft::Select(int target) {
    selected_ = std::clamp(target, 0, static_cast<int>(settings_.targets.size()) - 1);
}

void YMultiParameterDraft::Load() {
    changes_.clear();
    settings_ = original_.GetSettings();
    Select(selected_);
}

void YMultiParameterDraft::Change(std::function<void(YMultiParameterSettings&)> change) {
    change(settings_);
    Select(selected_);
    changes_.push_back(std::move(change));
}

// Finds the target by its number: another thread may have changed the list before the change gets there.
void YMultiParameterDraft::ChangeTarget(const std::function<void(Target&)>& change) {
    Change([change, index = static_cast<size_t>(selected_)](YMultiParameterSettings& settings) {
        if (index < settings.targets.size())
            change(settings.targets[index]);
    });
}

void YMultiParameterDraft::Send() {
    if (changes_.empty())
        return;
    original_.Edit([changes = std::exchange(changes_, {})](YMultiParameterSettings& settings) {
        for (const auto& change : changes)
            change(settings);
    });
    Load();  // the multiparameter may have changed more than was asked for
}
