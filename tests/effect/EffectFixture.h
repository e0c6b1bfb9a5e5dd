#pragma once

#include <cmath>
#include <functional>
#include <numbers>

#include "effect/QuellformAudioEffectPlugin.h"

// Plays samples through an effect, as a host that sends equal blocks from the start.
class EffectFixture {
public:
    static constexpr double kSampleRate = 48000;
    using Signal = std::function<float(int sample)>;

    explicit EffectFixture(int channels = 2) : channels_(channels) {}

    // Only the peaks of the signal count here: one step a frame, no smoothing, hard knees.
    static YXMLItem MakePlainSettings() {
        YXMLItem settings(u"settings");
        for (const char16_t* off : {u"parametersmooth", u"parameterprocessingsmooth", u"parameterslope"})
            settings.SetAttributeInt(off, 0);
        settings.SetAttributeInt(u"parameterusemaximum", 1);
        settings.SetAttributeInt(u"parameterratio1", 2);
        settings.SetAttributeInt(u"parameterkneesize1", 0);
        settings.SetAttribute(u"AttackMode", u"Fast");
        settings.SetAttribute(u"ReleaseMode", u"Fast");
        return settings;
    }

    QuellformAudioEffectPlugin& Load(const YXMLItem& settings) {
        effect.LoadSettings(settings);
        return effect;
    }

    // The output of the first channel. The effect is set up anew and the signal begins.
    std::vector<float> Play(const Signal& signal, int samples, int block = 512) {
        position_ = 0;
        effect.InitProcessing(channels_, kSampleRate);
        effect.UpdateProcessing();
        effect.CommitValues();
        return GoOn(signal, samples, block);
    }
    std::vector<float> GoOn(const Signal& signal, int samples, int block = 512) {
        std::vector<float> input(samples);
        for (int i = 0; i < samples; i++)
            input[i] = signal(position_++);
        std::vector<std::vector<float>> outputs(channels_, std::vector<float>(samples));
        for (int start = 0; start < samples; start += block) {
            const float* in[16] = {};
            float* out[8] = {};
            for (int channel = 0; channel < channels_; channel++) {
                in[channel] = input.data() + start;
                out[channel] = outputs[channel].data() + start;
            }
            effect.Process(in, out, std::min(block, samples - start));
        }
        return outputs[0];
    }

    static Signal Sine(double frequency, double amplitude) {
        return [=](int i) {
            return static_cast<float>(amplitude * std::sin(2 * std::numbers::pi * frequency * i / kSampleRate));
        };
    }
    static Signal Noise() {
        return [](int i) {
            const uint32_t mixed = (static_cast<uint32_t>(i) * 2654435761u) ^ 0x9e3779b9u;
            return static_cast<float>((mixed * 1664525u >> 8) / 8388608.0 - 1);
        };
    }
    // In dB, between two samples of the output and the same time of the input.
    static double GainBetween(const std::vector<float>& output, int from, int to, double inputAmplitude) {
        double energy = 0;
        for (int i = from; i < to; i++)
            energy += static_cast<double>(output[i]) * output[i];
        return 10 * std::log10(2 * energy / (to - from)) - 20 * std::log10(inputAmplitude);
    }

    QuellformAudioEffectPlugin effect{kFullEdition};

private:
    int channels_;
    int position_ = 0;
};
