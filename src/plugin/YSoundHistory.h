#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <vector>

// The last seconds of a sound of many channels, to play them once more. The audio thread writes while any other one
// copies: neither waits.
class YSoundHistory {
public:
    static constexpr double kSeconds = 2.6;
    using Sound = std::vector<std::vector<float>>;  // of each channel

    YSoundHistory(int channels, double sampleRate);  // doesn't clear its memory, which would cost time
    bool Fits(int channels, double sampleRate) const {
        return rings_.size() == static_cast<size_t>(channels) && sampleRate == sampleRate_;
    }

    // Every channel, then once Advance.
    static constexpr size_t kMostAtOnce = 4096;
    void Write(int channel, std::span<const float> samples);
    void Advance(size_t samples) { end_ += samples; }
    void Clear() { end_ = 0; }  // while nobody copies

    Sound Copy(double seconds) const;  // or as much as there is; nothing when the writer has overtaken the reader

private:
    const double sampleRate_;
    const size_t length_;  // of the rings
    std::vector<std::unique_ptr<float[]>> rings_;
    mutable std::atomic<size_t> end_ = 0;  // samples that came so far
};
