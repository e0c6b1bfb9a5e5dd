#pragma once

#include <bit>
#include <cstdint>

#include "signal/YVectorClones.h"

// Logarithms and powers of single floats that become vector code inside a loop (see YVectorClones.h). They are right
// to two or three units in the last place. Results are always finite and never denormal, whatever the argument:
// logarithms see 0 and negative numbers as 1.2e-38, infinities and NaNs as 3.4e38, and powers end at about 1e-37 and
// 1e37. std::sqrt, std::abs, std::min and std::max become vector code as they are.

namespace YVectorMathDetail {

// Holds x within -limit .. limit. Whole numbers do it, because comparing floats would split the loop into paths.
[[gnu::always_inline]] inline float Limit(float x, float limit) {
    const uint32_t bits = std::bit_cast<uint32_t>(x);
    const int32_t magnitude = bits & 0x7fffffff;
    const int32_t largest = std::bit_cast<int32_t>(limit);
    return std::bit_cast<float>((bits & 0x80000000) | (magnitude < largest ? magnitude : largest));
}

struct SplitNumber {
    float exponent;
    float logarithm;  // natural, of the mantissa in sqrt(1/2) .. sqrt(2)
};

[[gnu::always_inline]] inline SplitNumber Split(float x) {
    constexpr int32_t smallestNormal = 0x00800000, largestNormal = 0x7f7fffff, rootOfHalf = 0x3f3504f3;
    const int32_t given = std::bit_cast<int32_t>(x);
    const int32_t raised = given > smallestNormal ? given : smallestNormal;
    const int32_t bits = (raised < largestNormal ? raised : largestNormal) - rootOfHalf;
    const float f = std::bit_cast<float>((bits & 0x007fffff) + rootOfHalf) - 1;
    float series = -0.0790274377f;
    series = series * f + 0.126223198f;
    series = series * f - 0.129981838f;
    series = series * f + 0.142144959f;
    series = series * f - 0.166412815f;
    series = series * f + 0.200010451f;
    series = series * f - 0.250003064f;
    series = series * f + 0.333333307f;
    return {static_cast<float>(bits >> 23), f + f * f * (series * f - 0.5f)};
}

// Adding this number leaves a float without decimals; the lowest bits of the sum then are the whole number.
inline constexpr float kRounder = 0x1.8p23f;

[[gnu::always_inline]] inline float Round(float x) { return (x + kRounder) - kRounder; }

// 2^exponent * e^x for a whole exponent and an x in -0.35 .. 0.35
[[gnu::always_inline]] inline float Join(float exponent, float x) {
    float series = 0.00139262034f;
    series = series * x + 0.00836319488f;
    series = series * x + 0.0416665545f;
    series = series * x + 0.166665769f;
    series = series * x + 0.5f;
    const float mantissa = 1 + (x + x * x * series);
    const int32_t shift = std::bit_cast<int32_t>(exponent + kRounder) << 23;
    return std::bit_cast<float>(std::bit_cast<int32_t>(mantissa) + shift);
}

// Both parts of a constant: the product of the first one and a whole exponent has no rounding error.
inline constexpr float kLn2 = 0.693147181f, kLn2High = 0x1.62e8p-1f, kLn2Low = -2.90889713e-5f;
inline constexpr float kLog10Of2High = 0x1.344p-2f, kLog10Of2Low = 4.60503898e-6f;
inline constexpr float kLn10 = 2.30258509f, kLog10OfE = 0.434294482f, kLog2OfE = 1.44269504f;

}  // namespace YVectorMathDetail

[[gnu::always_inline]] inline float YVectorLog(float x) {
    using namespace YVectorMathDetail;
    const SplitNumber number = Split(x);
    return number.exponent * kLn2High + (number.logarithm + number.exponent * kLn2Low);
}

[[gnu::always_inline]] inline float YVectorLog10(float x) {
    using namespace YVectorMathDetail;
    const SplitNumber number = Split(x);
    return number.exponent * kLog10Of2High + (number.logarithm * kLog10OfE + number.exponent * kLog10Of2Low);
}

[[gnu::always_inline]] inline float YVectorExp(float x) {
    using namespace YVectorMathDetail;
    const float held = Limit(x, 87.0f);
    const float exponent = Round(held * kLog2OfE);
    return Join(exponent, (held - exponent * kLn2High) - exponent * kLn2Low);
}

// 10^x
[[gnu::always_inline]] inline float YVectorExp10(float x) {
    using namespace YVectorMathDetail;
    const float held = Limit(x, 37.7f);
    const float exponent = Round(held * (kLn10 * kLog2OfE));
    return Join(exponent, ((held - exponent * kLog10Of2High) - exponent * kLog10Of2Low) * kLn10);
}

// x^y for x above 0. The error grows with y: it is below a few units in the last place up to y = 4 or so.
[[gnu::always_inline]] inline float YVectorPower(float x, float y) {
    using namespace YVectorMathDetail;
    const SplitNumber number = Split(x);
    const float yHigh = std::bit_cast<float>(std::bit_cast<int32_t>(y) & ~0xfff);
    const float whole = yHigh * number.exponent;  // without rounding error
    const float rest = (y - yHigh) * number.exponent;
    const float power = whole + (rest + y * number.logarithm * kLog2OfE);
    const float exponent = Round(Limit(power, 125.0f));
    const float fraction = ((whole - exponent) + rest) * kLn2 + y * number.logarithm;
    return Join(exponent, Limit(fraction, 0.35f));
}
