/*
 * Play fills the inputs with noise, runs the plug-in once and notes the length; Output and IsClean
 * then look at the result of that last call.
 */
#pragma once

#include <cmath>
#include <random>
#include <vector>

#include "tools/host/YHostedPlugin.h"

// Plays noise into a plug-in, and looks at what comes out.
class YTestSound {
public:
    // One buffer per channel, inputs first and outputs after them. The buffers are never resized,
    // so the pointers in rows_ stay valid.
    YTestSound(YHostedPlugin& plugin, int largestBlock)
        : plugin_(plugin),
          samples_(plugin.GetInputCount() + plugin.GetOutputCount(), std::vector<float>(largestBlock)) {
        for (std::vector<float>& channel : samples_)
            rows_.push_back(channel.data());
    }

    // frames must not exceed the largestBlock given to the constructor.
    void Play(int frames) {
        for (int channel = 0; channel < plugin_.GetInputCount(); channel++)
            for (int i = 0; i < frames; i++)
                samples_[channel][i] = noise_(random_);
        const std::span<float* const> rows(rows_);
        plugin_.Process(rows.first(plugin_.GetInputCount()), rows.subspan(plugin_.GetInputCount()), frames);
        frames_ = frames;
    }

    // Has the full largestBlock length; only the first frames of it come from the last Play.
    const std::vector<float>& Output(int channel) const { return samples_[plugin_.GetInputCount() + channel]; }

    // No infinity, no NaN and nothing so small that it slows the next plug-in down.
    bool IsClean() const {
        // isnormal is false for zero too, hence the separate test.
        for (int channel = 0; channel < plugin_.GetOutputCount(); channel++)
            for (int i = 0; i < frames_; i++)
                if (const float sample = Output(channel)[i]; sample != 0 && !std::isnormal(sample))
                    return false;
        return true;
    }

private:
    YHostedPlugin& plugin_;
    std::vector<std::vector<float>> samples_;
    std::vector<float*> rows_;
    std::mt19937 random_{7};
    std::uniform_real_distribution<float> noise_{-0.5f, 0.5f};
    int frames_ = 0;
};
