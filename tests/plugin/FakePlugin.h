#pragma once

#include "plugin/YAudioPlugin.h"

// A plug-in object whose effect makes everything louder and, like most, answers late.
class FakePlugin : public YAudioPlugin {
public:
    explicit FakePlugin(int latency = 0, float gain = 1) : latency_(latency), gain_(gain) {
        inputNames = {u"In L", u"In R"};
        outputNames = {u"Out L", u"Out R"};
    }

    void Store(YXMLArchive&) override {}
    void SetLatency(int latency) { latency_ = latency; }  // as another quality does: what it holds is gone
    void SetGain(float gain) { gain_ = gain; }

    std::vector<int> pieces;  // how many samples each call of the effect got
    std::function<void()> onPiece = [] {};
    int pieceLimit = INT32_MAX;
    float clipLevel = -1;
    std::vector<int> passing;  // channels that the effect didn't get

    // Runs one block; an empty input is one that the host leaves out.
    using Channels = std::vector<std::vector<float>>;
    Channels Run(const Channels& inputs, int outputs = 2, bool replace = true, float before = 0) {
        std::array<const float*, 16> in{};
        for (size_t i = 0; i < inputs.size(); i++)
            in[i] = inputs[i].empty() ? nullptr : inputs[i].data();
        Channels results(outputs, std::vector<float>(inputs[0].size(), before));
        std::array<float*, 16> out{};
        for (int i = 0; i < outputs; i++)
            out[i] = results[i].data();
        ProcessBlock(in.data(), out.data(), static_cast<int>(inputs[0].size()), replace);
        return results;
    }

protected:
    void InitEffect(int channels, double) override { lines_.assign(channels, {}); }
    void UpdateEffect() override {
        for (YArrayQueue<float>& line : lines_)
            if (line.GetCount() != latency_) {
                line.Clear();
                line.AppendCopies(0, latency_);
            }
    }
    void BeforeProcess() override { maxPieceLength_ = pieceLimit; }
    void Process(const float* const* inputs, float* const* outputs, int samples) override {
        pieces.push_back(samples);
        onPiece();
        for (size_t i = 0; i < lines_.size(); i++) {
            lines_[i].Append({inputs[i], static_cast<size_t>(samples)});
            lines_[i].Take({outputs[i], static_cast<size_t>(samples)});
            for (int k = 0; k < samples; k++)
                outputs[i][k] *= gain_;
        }
    }
    void ForgetSound() override {
        for (YArrayQueue<float>& line : lines_)
            line.Fill(0);
    }
    void ProcessPassingChannel(std::span<float>, int channel) override { passing.push_back(channel); }
    float GetOutputClipLevel() const override { return clipLevel; }
    int GetLatency() const override { return latency_; }

private:
    int latency_;
    float gain_;
    std::vector<YArrayQueue<float>> lines_;
};
