/*
 * Works through arrays of floats one element at a time: gain, mixing, clamping, peaks, sums,
 * stereo conversion, upsampling, table stretching and normalizing. Simple loops are compiled twice
 * through QUELLFORM_VECTOR_CLONES, while those that fill, interpolate or carry a value from step
 * to step are plain functions. Nothing is allocated and no state is kept between calls, so the
 * caller's spans decide all sizes, and the functions index by them without checking that they
 * match. The two resamplers share InterpolateAt and set the final value themselves.
 */
#include "signal/YVectorFloats.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

#include "signal/YVectorClones.h"

namespace {

constexpr float kInaudible = 1e-15f;  // keeps filters away from denormal numbers
constexpr size_t kLanes = 16;         // partial results that a processor works out side by side

// Mixes each two neighbours of the source, first to first and last to last.
float InterpolateAt(std::span<const float> source, double position) {
    // Position 2.25 gives 0.75 * source[2] + 0.25 * source[3]. Because index + 1 is read too, the
    // position must stay below the last index, so callers leave the last value out of their loops.
    const size_t index = static_cast<size_t>(position);
    const double fraction = position - index;
    return static_cast<float>((1 - fraction) * source[index] + fraction * source[index + 1]);
}

}  // namespace

QUELLFORM_VECTOR_CLONES void YScaleFloats(std::span<float> values, float factor) {
    for (float& value : values)
        value *= factor;
}

QUELLFORM_VECTOR_CLONES void YMultiplyFloatArrays(std::span<float> destination, std::span<const float> a,
                                                  std::span<const float> b) {
#pragma GCC ivdep
    for (size_t i = 0; i < destination.size(); i++)
        destination[i] = a[i] * b[i];
}

// A NaN comes out as `highest`, because std::min returns its first argument when the comparison
// fails. Swapping the arguments would let NaNs through.
QUELLFORM_VECTOR_CLONES void YClampFloats(std::span<float> values, float lowest, float highest) {
    for (float& value : values)
        value = std::max(lowest, std::min(highest, value));
}

QUELLFORM_VECTOR_CLONES void YVectorMulScalar(std::span<float> out, std::span<const float> in, float factor) {
#pragma GCC ivdep
    for (size_t i = 0; i < out.size(); i++)
        out[i] = in[i] * factor;
}

QUELLFORM_VECTOR_CLONES void YVectorMulAddScalar(std::span<float> out, std::span<const float> in, float factor) {
#pragma GCC ivdep
    for (size_t i = 0; i < out.size(); i++)
        out[i] += in[i] * factor;
}

QUELLFORM_VECTOR_CLONES void YVectorWeightedSum(std::span<float> out, std::span<const float> a, float factorA,
                                                std::span<const float> b, float factorB) {
#pragma GCC ivdep
    for (size_t i = 0; i < out.size(); i++)
        out[i] = a[i] * factorA + b[i] * factorB;
}

QUELLFORM_VECTOR_CLONES void YCopyFiniteFloats(std::span<float> destination, std::span<const float> source) {
    constexpr uint32_t magnitude = 0x7fffffff;  // orders numbers, infinities and NaNs by size
    constexpr uint32_t limit = std::bit_cast<uint32_t>(kLoudestSample);
#pragma GCC ivdep
    for (size_t i = 0; i < destination.size(); i++) {
        // Without the sign bit, one whole-number comparison catches everything unwanted:
        // infinities and NaNs have larger bit patterns than any finite number. Exactly 1e15
        // passes, while -2e15 becomes 0.
        const uint32_t bits = std::bit_cast<uint32_t>(source[i]);
        destination[i] = std::bit_cast<float>((bits & magnitude) > limit ? 0 : bits);
    }
}

// Keeps 16 maxima side by side and joins them at the end. NaNs are skipped, since std::max keeps
// its first argument, the peak so far, when a comparison fails.
QUELLFORM_VECTOR_CLONES float YGetAbsolutePeak(std::span<const float> values) {
    std::array<float, kLanes> peaks{};
    // The part that fills all lanes: of 37 values, 32 go through the lanes and the last 5 are
    // taken one by one.
    const size_t whole = values.size() / kLanes * kLanes;
    for (size_t i = 0; i < whole; i += kLanes)
        for (size_t lane = 0; lane < kLanes; lane++)
            peaks[lane] = std::max(peaks[lane], std::abs(values[i + lane]));
    for (size_t i = whole; i < values.size(); i++)
        peaks[0] = std::max(peaks[0], std::abs(values[i]));
    return std::ranges::max(peaks);
}

// Float addition depends on its order, so the compiler may not split a single running sum by
// itself. The lanes spell out an order that can be vectorized: lane 0 adds values 0, 16, 32 and so
// on, and the leftover values are summed first at the end.
QUELLFORM_VECTOR_CLONES float YVectorSumFloat(std::span<const float> values) {
    std::array<float, kLanes> sums{};
    const size_t whole = values.size() / kLanes * kLanes;
    for (size_t i = 0; i < whole; i += kLanes)
        for (size_t lane = 0; lane < kLanes; lane++)
            sums[lane] += values[i + lane];
    float sum = 0;
    for (float value : values.subspan(whole))
        sum += value;
    for (float lane : sums)
        sum += lane;
    return sum;
}

QUELLFORM_VECTOR_CLONES float YVectorSumOfSquares(std::span<const float> values) {
    std::array<float, kLanes> sums{};
    const size_t whole = values.size() / kLanes * kLanes;
    for (size_t i = 0; i < whole; i += kLanes)
        for (size_t lane = 0; lane < kLanes; lane++)
            sums[lane] += values[i + lane] * values[i + lane];
    float sum = 0;
    for (float value : values.subspan(whole))
        sum += value * value;
    for (float lane : sums)
        sum += lane;
    return sum;
}

QUELLFORM_VECTOR_CLONES void YSumDifferenceHalf(std::span<float> sum, std::span<float> difference,
                                                std::span<const float> a, std::span<const float> b) {
#pragma GCC ivdep
    for (size_t i = 0; i < sum.size(); i++) {
        // Both inputs are read before either output is written, so `sum` may be `a` and
        // `difference` may be `b`. For example, 0.8 and 0.2 become 0.5 and 0.3, which
        // YSumDifference turns back into 0.8 and 0.2.
        const float valueA = a[i], valueB = b[i];
        sum[i] = (valueA + valueB) * 0.5f;
        difference[i] = (valueA - valueB) * 0.5f;
    }
}

QUELLFORM_VECTOR_CLONES void YSumDifference(std::span<float> sum, std::span<float> difference, std::span<const float> a,
                                            std::span<const float> b) {
#pragma GCC ivdep
    for (size_t i = 0; i < sum.size(); i++) {
        const float valueA = a[i], valueB = b[i];
        sum[i] = valueA + valueB;
        difference[i] = valueA - valueB;
    }
}

void YZeroStuff(std::span<const float> source, std::span<float> destination, int factor) {
    // The silent samples hold a tiny number instead of 0. With factor 4, source samples land at 0,
    // 4, 8 and so on. Filling first would wipe the source if both were the same array.
    std::ranges::fill(destination, kInaudible);
    for (size_t i = 0; i < source.size(); i++)
        destination[i * factor] = (source[i] + kInaudible) * factor;
}

void YVectorRamp(std::span<float> destination, std::span<const float> source, float start, float step) {
    if (std::abs(step) < 1e-20f) {
        YVectorMulScalar(destination, source, start);
        return;
    }
    float gain = start;
    // The gain is added up from sample to sample, so `start` applies to the first one and start +
    // count * step is never reached: 0.5 with step 0.1 over four samples ends at 0.8.
    for (size_t i = 0; i < destination.size(); i++) {
        destination[i] = source[i] * gain;
        gain += step;
    }
}

void YResampleLinear(std::span<float> destination, std::span<const float> source) {
    if (destination.empty() || source.empty())
        return;
    // A single destination value would make the step divide by zero, and a single source value has
    // no neighbour to mix with.
    if (destination.size() == 1 || source.size() == 1) {
        std::ranges::fill(destination, source[0]);
        return;
    }
    // Five values squeezed into three give step 2, so positions 0 and 2 are read and the last
    // value is copied.
    const double step = static_cast<double>(source.size() - 1) / (destination.size() - 1);
    for (size_t i = 0; i + 1 < destination.size(); i++)
        destination[i] = InterpolateAt(source, i * step);
    destination.back() = source.back();
}

void YResampleFloatsInPlace(std::span<float> values, int oldCount, int newCount) {
    if (newCount < 2 || oldCount < 1 || oldCount == newCount)
        return;
    const std::span<float> result = values.first(newCount);
    if (oldCount == 1) {
        std::ranges::fill(result, values[0]);
        return;
    }
    // Shrinking makes the step larger than 1, so each read lies ahead of its write and the loop
    // goes up. Growing makes it smaller than 1, so reads reach no further than the slot being
    // written and the loop goes down. Slot 0 is never touched.
    const double step = static_cast<double>(oldCount - 1) / (newCount - 1);
    // Saved early because growing overwrites it: from 3 to 5 values, the loop writes slots 3, 2
    // and 1, and slot 2 held the old end.
    const float last = values[oldCount - 1];
    // Whichever way the table changes, no value is overwritten before it has been read.
    if (oldCount > newCount)
        for (int i = 1; i < newCount - 1; i++)
            result[i] = InterpolateAt(values, i * step);
    else
        for (int i = newCount - 2; i > 0; i--)
            result[i] = InterpolateAt(values, i * step);
    result.back() = last;
}

void YNormalize(std::span<float> destination, std::span<const float> source) {
    if (source.empty())
        return;
    const auto [lowest, highest] = std::ranges::minmax(source);
    const float range = highest - lowest;
    // Also keeps 1 / range finite. The extremes are copies, so the destination may be the source:
    // 2, 4, 6 becomes 0, 0.5, 1.
    if (range < 1e-20f)
        return;
    const float factor = 1 / range;
    for (size_t i = 0; i < destination.size(); i++)
        destination[i] = (source[i] - lowest) * factor;
}
