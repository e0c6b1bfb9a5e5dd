#pragma once

#include <cstdint>
#include <span>

// Routines over arrays of floats. Spans of one call are equally long. A destination may be one of the sources, but
// must not overlap one in any other way.

void YScaleFloats(std::span<float> values, float factor);
void YMultiplyFloatArrays(std::span<float> destination, std::span<const float> a, std::span<const float> b);
void YClampFloats(std::span<float> values, float lowest, float highest);
void YVectorMulScalar(std::span<float> out, std::span<const float> in, float factor);
void YVectorMulAddScalar(std::span<float> out, std::span<const float> in, float factor);  // adds in * factor to out
void YVectorWeightedSum(std::span<float> out, std::span<const float> a, float factorA, std::span<const float> b,
                        float factorB);
// Copies samples from outside. NaNs, infinities and numbers whose sums or squares could become one turn into 0.
inline constexpr float kLoudestSample = 1e15f;
void YCopyFiniteFloats(std::span<float> destination, std::span<const float> source);

float YGetAbsolutePeak(std::span<const float> values);  // 0 for none
float YVectorSumFloat(std::span<const float> values);
float YVectorSumOfSquares(std::span<const float> values);

// Middle and side of a stereo pair, and back: sum and difference, halved or not.
void YSumDifferenceHalf(std::span<float> sum, std::span<float> difference, std::span<const float> a,
                        std::span<const float> b);
void YSumDifference(std::span<float> sum, std::span<float> difference, std::span<const float> a,
                    std::span<const float> b);

// Raises the sample rate by a whole factor: every sample, times the factor, is followed by factor - 1 silent ones.
// The destination holds source.size() * factor samples and is another array.
void YZeroStuff(std::span<const float> source, std::span<float> destination, int factor);

// Copies with a gain that starts at `start` and grows by `step` with each sample.
void YVectorRamp(std::span<float> destination, std::span<const float> source, float start, float step);

// Stretches or squeezes a table by linear interpolation; its first and last values stay.
void YResampleLinear(std::span<float> destination, std::span<const float> source);  // destination is another array
void YResampleFloatsInPlace(std::span<float> values, int oldCount, int newCount);   // values has room for both

// Maps the range of the values to 0..1. Leaves the destination alone when they are all equal.
void YNormalize(std::span<float> destination, std::span<const float> source);
