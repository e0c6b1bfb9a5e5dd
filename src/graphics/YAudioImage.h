#pragma once

#include <cstdint>

#include "graphics/YBitmap.h"

class YAudioSample;

// What becomes of a sample before it takes its place between the edges of the picture.
enum class YAudioImageMapping {
    Linear,
    Absolute,
    Square,
    Decibels90,   // 0 for -90 dB and below, 1 for full scale
    Decibels120,  // the same from -120 dB on
};

// Which part of a sound a picture shows, and how.
struct YAudioImageView {
    int64_t first = 0;  // frames, both shown
    int64_t last = 0;
    YAudioImageMapping mapping = YAudioImageMapping::Linear;
    float minValue = -1;  // after the mapping, at the bottom
    float maxValue = 1;
    bool isVertical = false;  // time runs upwards, the highest value lies at the left
    int lineWidth = 1;        // pixels
    YColor evenColor;         // of the first channel and every other one
    YColor oddColor;
};

// Draws the waveform of every channel over the whole picture, which the caller has made and filled with transparent
// white. Raises when it has no pixels; draws nothing of a sound without frames.
void YDrawAudioImage(YBitmap& bitmap, const YAudioSample& sample, const YAudioImageView& view);
