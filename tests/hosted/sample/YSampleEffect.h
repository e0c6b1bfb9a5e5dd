#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "core/YString.h"

// A small effect that knows no host: two gains and a mix, late by a fixed time. It counts the notes that it gets.
class YSampleEffect {
public:
    static constexpr int kParameterCount = 3;
    static constexpr int kLatency = 64;

    static YString GetParameterName(int index);
    static YString GetParameterText(int index, double value);
    static std::optional<double> ParseParameterText(int index, const YString& text);

    double GetParameter(int index) const { return values_[index]; }
    void SetParameter(int index, double value) { values_[index] = value; }
    bool IsBypassed() const { return bypassed_; }
    void SetBypassed(bool bypassed) { bypassed_ = bypassed; }

    std::vector<std::byte> SaveState() const;
    bool LoadState(std::span<const std::byte> bytes);  // more bytes may follow

    void Start();  // forgets the sound so far
    void CountNote() { notes_++; }
    // Left and right; missing channels are null.
    void Process(std::array<const float*, 2> inputs, std::array<float*, 2> outputs, int frames, bool replacing);

private:
    std::array<std::atomic<double>, kParameterCount> values_{0.75, 0.75, 1.0};
    std::atomic<bool> bypassed_{false};
    std::atomic<int> notes_{0};
    std::array<std::array<float, kLatency>, 2> delay_{};
    int position_ = 0;
};
