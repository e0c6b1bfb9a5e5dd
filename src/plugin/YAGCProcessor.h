#pragma once

// Keeps the output as loud as the input. Prepare allocates; the rest runs on the audio thread.
class YAGCProcessor {
public:
    void Prepare(double, int) {}  // sample rate, channels

    // The input comes as late as the output, so both are the same sound.
    void MeasureInput(const float* const*, int) {}  // channels, samples
    void ApplyGain(float* const*, int) {}

    double GetGain() const { return 0; }  // of the last block; 0 until there was one
};
