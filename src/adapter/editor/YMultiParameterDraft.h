#pragma once

#include "adapter/YMultiParameter.h"
#include "io/YValueRef.h"

// The settings of a multiparameter as its window shows them. What a control changes is written down here at once; it
// reaches the multiparameter by Send, when no window is locked any more. GUI thread.
class YMultiParameterDraft {
public:
    using Target = YMultiParameterParameter;

    explicit YMultiParameterDraft(YMultiParameter& original) : original_(original) { Load(); }

    YMultiParameter& GetOriginal() const { return original_; }
    const YMultiParameterSettings& GetSettings() const { return settings_; }
    const Target& GetTarget() const { return settings_.targets[selected_]; }  // the selected one
    int GetSelected() const { return selected_; }
    void Select(int target);

    void Load();  // takes the settings anew; changes that wait are forgotten
    void Change(std::function<void(YMultiParameterSettings&)> change);
    void ChangeTarget(const std::function<void(Target&)>& change);  // the selected one
    void Send();

    // For controls: a field of the settings, or one of the selected target.
    template <class T>
    YValueRef<T> Bind(T YMultiParameterSettings::*field) {
        return {[=, this] { return settings_.*field; },
                [=, this](T value) { Change([=](YMultiParameterSettings& settings) { settings.*field = value; }); }};
    }
    template <class T, class Find>
    YValueRef<T> BindTarget(Find find) {
        return {[=, this] { return find(const_cast<Target&>(GetTarget())); },
                [=, this](T value) { ChangeTarget([=](Target& target) { find(target) = value; }); }};
    }

private:
    YMultiParameter& original_;
    YMultiParameterSettings settings_;
    std::vector<std::function<void(YMultiParameterSettings&)>> changes_;
    int selected_ = 0;
};
