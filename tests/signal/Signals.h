#pragma once

#include <cmath>
#include <numbers>
#include <random>
#include <vector>

// Samples of a cosine that goes round so many times in `period` samples.
inline std::vector<float> MakeCosine(int count, double cycles, int period, double amplitude = 1) {
    std::vector<float> samples(count);
    for (int i = 0; i < count; i++)
        samples[i] = static_cast<float>(amplitude * std::cos(2 * std::numbers::pi * cycles * i / period));
    return samples;
}

inline std::vector<float> MakeNoise(int count) {
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> level(-0.9f, 0.9f);
    std::vector<float> samples(count);
    for (float& sample : samples)
        sample = level(random);
    return samples;
}

// Hands the samples to `process` in blocks of this length; the last one may be shorter.
template <class Process>
void ForEachBlock(int total, int blockLength, Process process) {
    for (int start = 0; start < total; start += blockLength)
        process(start, std::min(blockLength, total - start));
}
