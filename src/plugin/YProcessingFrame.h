#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "core/YArrayQueue.h"
#include "plugin/YAGCProcessor.h"
#include "plugin/YChannelMode.h"
#include "plugin/YOversampler.h"

// Carries blocks from the host's buffers through the effect and back: missing channels, channel modes, bypass,
// oversampling, gain compensation. The host's inputs are only read. Under the state lock.
class YProcessingFrame {
public:
    static constexpr int kBusStride = 8;  // pointers of each bus in a channel array
    static constexpr int kMaxBuses = 2;   // the main one and a side chain

    struct Channels {
        YChannelMode mode = YChannelMode::LeftRight;
        std::array<bool, kBusStride> surround{};  // which ones are processed in that mode
        int count = 2;                            // of each bus
        int hostInputs = 2;                       // what the host really delivers of them
        int inputBuses = 1;
    };

    // What stands between inputs and outputs. It gets the channels that are processed, packed at the start of each bus.
    using Pointers = std::array<float*, kMaxBuses * kBusStride>;
    using Effect = std::function<void(Pointers inputs, Pointers outputs, int samples)>;

    explicit YProcessingFrame(Effect effect) : effect_(std::move(effect)) {}

    // Both allocate. The channels come first: the effect is set up for as many as it gets of them, and then its
    // latency is known.
    void SetChannels(const Channels& channels);
    int GetEffectChannelCount() const { return static_cast<int>(effectChannels_.size()); }
    void Prepare(double sampleRate, int oversampling, int effectLatency, bool agc);

    void ForgetSound();  // that is still on its way through the dry lines

    int GetChannelCount() const { return channels_.count; }
    int GetOversamplingLatency() const;                                // in samples of the host
    double GetAGCGain() const { return agcOn_ ? agc_.GetGain() : 0; }  // 0: not measured

    void Process(const float* const* inputs, float* const* outputs, int samples, bool replace, bool bypass);

private:
    static constexpr int kMaxPiece = 4096;  // longer blocks come in pieces, so that no buffer ever grows
    using Buffer = std::vector<float>;

    void ReadInputs(const float* const* inputs, int offset, int samples);
    void DelayDry(int samples);
    void RunEffect(int samples);
    void RunOversampled(int samples);
    Pointers ChooseForEffect(std::vector<Buffer>& buffers) const;
    bool IsProcessed(int channel) const;

    Effect effect_;
    Channels channels_;
    std::vector<int> effectChannels_;  // which channels of a bus the effect gets, in its order

    std::vector<Buffer> inputs_;  // of all buses, kBusStride each
    std::vector<Buffer> outputs_;
    std::vector<Buffer> dry_;  // the inputs of the main bus, as late as the outputs
    std::vector<YArrayQueue<float>> dryLines_;

    int oversampling_ = 1;
    std::vector<std::unique_ptr<YOversampler>> oversamplers_;  // as the channels; none while the factor is 1
    std::vector<Buffer> fastInputs_;
    std::vector<Buffer> fastOutputs_;

    bool agcOn_ = false;
    YAGCProcessor agc_;
};
