#pragma once

#include <atomic>
#include <concepts>
#include <functional>

// Where a value is kept: in itself, in a variable of its owner, or behind a getter and a setter. What a value is bound
// to must live as long as the value.
template <class T>
class YValueRef {
public:
    YValueRef() = default;  // empty: kept here, starting at T()
    template <std::convertible_to<T> V>
    requires(!std::is_pointer_v<V>) YValueRef(V value) : own_(static_cast<T>(value)), isEmpty_(false) {}
    YValueRef(T* variable) {
        if (variable)
            Bind([variable] { return *variable; }, [variable](T value) { *variable = value; });
    }
    // For what several threads share: read and written relaxed.
    template <std::same_as<T> U>
    YValueRef(std::atomic<U>* variable) {
        Bind([variable] { return variable->load(std::memory_order_relaxed); },
             [variable](T value) { variable->store(value, std::memory_order_relaxed); });
    }
    YValueRef(std::function<T()> get, std::function<void(T)> set) { Bind(std::move(get), std::move(set)); }

    T Get() const { return get_ ? get_() : own_; }
    void Set(T value) {
        if (set_)
            set_(std::move(value));
        else
            own_ = std::move(value);
    }
    bool IsBound() const { return get_ != nullptr; }

    // How a control takes what it is given: a plain value is stored where this one is kept, a binding replaces the
    // present one, an empty reference brings back the control's own value.
    void Take(const YValueRef& given) {
        if (!given.IsBound() && !given.isEmpty_)
            return Set(given.own_);
        get_ = given.get_;
        set_ = given.set_;
    }

private:
    void Bind(std::function<T()> get, std::function<void(T)> set) {
        get_ = std::move(get);
        set_ = std::move(set);
        isEmpty_ = false;
    }

    T own_{};
    std::function<T()> get_;
    std::function<void(T)> set_;
    bool isEmpty_ = true;
};
