#pragma once

#include <concepts>
#include <memory>

#include "io/YValue.h"

// A value that a control shows: one of its own, or one of somebody who keeps it at least as long as the control.
class YHeldValue {
public:
    YHeldValue() = default;  // none
    YHeldValue(YValue& value) : value_(&value) {}
    YHeldValue(YValue* value) : value_(value) {}
    template <std::derived_from<YValue> Value>
    YHeldValue(std::unique_ptr<Value> value) : own_(std::move(value)), value_(own_.get()) {}

    YValue* Get() const { return value_; }
    YValue* operator->() const { return value_; }
    explicit operator bool() const { return value_ != nullptr; }

    // How many choices it offers to pick from. A number may have a step for each of its values; nobody wants to see
    // them all.
    int GetChoiceCount() const {
        constexpr int kMost = 1000;
        const int count = value_ ? value_->GetStepCount() : 0;
        return count > 0 && count <= kMost ? count : 0;
    }

private:
    std::unique_ptr<YValue> own_;
    YValue* value_ = nullptr;
};
