#pragma once

#include <array>
#include <optional>
#include <span>

// Delays a stream of samples by up to a thousand of them. Another delay is reached in a glide: the pitch bends by a
// semitone for a moment, and nothing clicks. Audio thread.
class YGlidingDelay {
public:
    // The delay is in whole samples: at rest between two of them, treble would get lost. The first one counts at once.
    void Process(std::span<float> sound, int delay);

private:
    float Read(double delay) const;

    std::array<float, 1024> ring_{};
    size_t last_ = 0;              // counts the samples
    std::optional<double> delay_;  // of the last one
};
