/*
 * Plays test sounds through a plugin and measures what comes out. A Player sets the plugin up and
 * starts it, then collects the output of each block, and Look reads the collected sound from a
 * given sample on. What a test sets before it makes the Player is there before the start, what it
 * sets later comes while playing.
 */
#pragma once

#include <cmath>

#include "adapter/TestPlugin.h"

inline constexpr int kRate = 48000;
inline constexpr int kBlock = 512;
inline constexpr int kLatency = 8192;  // the longest

using Sound = std::vector<float>;

// Plays a sound on both sides, from block to block, and keeps what comes out.
class Player {
public:
    explicit Player(YAudioPlugin& plugin) : plugin_(plugin) {
        plugin.SetChannelCounts(2, 2);
        plugin.SetSampleRate(kRate);
        plugin.Start();
    }

    void Play(const Sound& sound, int block = kBlock) {
        for (size_t start = 0; start < sound.size(); start += block) {
            const int count = static_cast<int>(std::min<size_t>(block, sound.size() - start));
            std::array<const float*, 16> in{sound.data() + start, sound.data() + start};
            Sound left(count), right(count);
            std::array<float*, 16> out{left.data(), right.data()};
            plugin_.ProcessBlock(in.data(), out.data(), count, true);
            output.insert(output.end(), left.begin(), left.end());
            this->right.insert(this->right.end(), right.begin(), right.end());
        }
    }

    void PlayTone(int blocks, int block = kBlock) {
        // The length counts in kBlock whatever the block size: 50 blocks played in pieces of 600
        // are 25600 samples, 42 pieces and a rest of 400. The time runs on from call to call, so
        // tones join without a step.
        Sound tone(blocks * kBlock);
        for (float& sample : tone)
            sample = static_cast<float>(0.5 * std::sin(0.05 * time_++));
        Play(tone, block);
    }

    Sound output;  // of the left side
    Sound right;

private:
    YAudioPlugin& plugin_;
    int time_ = 0;
};

// The quietest and loudest 128 samples in a row, which hold a whole period of the tone, and the largest step.
struct Range {
    float quietest = 1;
    float loudest = 0;
    float largestStep = 0;
};
// The start must be at least 1, as each sample is compared with the one before. Windows end at
// multiples of 128 of the whole sound, and an unfinished last one counts for the step alone.
inline Range Look(const Sound& output, size_t start) {
    Range range;
    float peak = 0;
    for (size_t i = start; i < output.size(); i++) {
        peak = std::max(peak, std::abs(output[i]));
        range.largestStep = std::max(range.largestStep, std::abs(output[i] - output[i - 1]));
        if (i % 128 == 127) {
            range.quietest = std::min(range.quietest, peak);
            range.loudest = std::max(range.loudest, peak);
            peak = 0;
        }
    }
    return range;
}

inline void Compress(YAudioPlugin& plugin) {
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Threshold"), 0.4);
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Ratio"), 0.5);
}
