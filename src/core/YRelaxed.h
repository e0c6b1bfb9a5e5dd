#pragma once

#include <atomic>

// A value that several threads read and write without a common lock. It copies and reads like a plain one.
template <class T>
class YRelaxed {
public:
    YRelaxed(T value = {}) : value_(value) {}
    YRelaxed(const YRelaxed& other) : value_(other.Get()) {}
    YRelaxed& operator=(const YRelaxed& other) { return *this = other.Get(); }
    YRelaxed& operator=(T value) {
        value_.store(value, std::memory_order_relaxed);
        return *this;
    }
    T Get() const { return value_.load(std::memory_order_relaxed); }
    operator T() const { return Get(); }
    T Exchange(T value) { return value_.exchange(value, std::memory_order_relaxed); }

private:
    std::atomic<T> value_;
};
