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

private:
    std::unique_ptr<YValue> own_;
    YValue* value_ = nullptr;
};
