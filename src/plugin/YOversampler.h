#pragma once

#include <span>

// Lets the effect work at a multiple of the host's sample rate; one for each channel. The constructor allocates.
class YOversampler {
public:
    YOversampler(double, int, int) {}  // sample rate of the host, factor, samples of its longest block

    int GetLatency() const { return 0; }  // of both ways together, in samples of the host

    // The destination, then the source, has factor times as many samples as the other one.
    void UpSample(std::span<const float>, std::span<float>) {}
    void DownSample(std::span<const float>, std::span<float>) {}
};
