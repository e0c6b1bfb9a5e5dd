/*
 * Runs one section in transposed direct form II, with the two memories held in locals and stored
 * at the end for the next block.
 */
#include "signal/YIIRFilterState.h"

void YIIRFilterState::Process(const YAudioFilters::Filter& filter, std::span<const float> in, std::span<float> out) {
    constexpr double inaudible = 1e-15;  // silence would end in denormal numbers, which are slow
    const auto [b0, b1, b2, a1, a2] = filter.GetCoefficients();
    double first = first_, second = second_;
    for (size_t i = 0; i < in.size(); i++) {
        // Read before out[i] is written, so both may be one buffer.
        const double x = in[i] + inaudible;
        const double y = b0 * x + first;
        first = b1 * x - a1 * y + second;
        second = b2 * x - a2 * y;
        out[i] = static_cast<float>(y);
    }
    first_ = first;
    second_ = second;
}
