#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/YArrayQueue.h"
#include "plugin/YAGCProcessor.h"
#include "plugin/YChannelMode.h"
#include "plugin/YOversampler.h"

class YAudioPlugin;

// Carries blocks from the host's buffers through the plug-in object and back: missing channels, channel modes, bypass,
// oversampling, gain compensation. The host's inputs are only read. Prepare allocates; Process doesn't.
class YProcessingFrame {
public:
    static constexpr int kBusStride = 8;  // pointers of each bus in a channel array

    struct Setup {
        YChannelMode mode = YChannelMode::LeftRight;
        std::array<bool, kBusStride> surroundChannels{};
        int channels = 2;  // of each bus
        int inputBuses = 1;
        int hostInputs = 2;  // what the host really delivers
        double sampleRate = 44100;
        int latency = 0;  // of all that follows, in samples of the host
        int oversampling = 1;
        bool agc = false;
    };

    explicit YProcessingFrame(YAudioPlugin& plugin) : plugin_(plugin) {}

    void Prepare(const Setup& setup);
    int GetEffectChannels() const { return static_cast<int>(effectChannels_.size()); }
    int GetOversamplingLatency() const;                   // in samples of the host
    double GetAGCGain() const { return agc_.GetGain(); }  // 0: not measured yet

    void Process(const float* const* inputs, float* const* outputs, int samples, bool replace);

private:
    static constexpr int kMaxPiece = 4096;  // longer blocks come in pieces, so that no buffer ever grows
    using Buffer = std::vector<float>;

    void ProcessPiece(const float* const* inputs, float* const* outputs, int samples, bool replace);
    void ReadInputs(const float* const* inputs, int samples);
    void DelayDry(int samples);
    void EncodeMode(int samples);
    void RunEffect(int samples);
    void RunPieces(const float* const* inputs, float* const* outputs, int samples);
    void DecodeMode(int samples);

    YAudioPlugin& plugin_;
    Setup setup_;
    std::vector<int> effectChannels_;  // which channels of a bus the effect gets, in its order

    std::vector<Buffer> inputs_;  // kBusStride for each bus
    std::vector<Buffer> outputs_;
    std::vector<Buffer> dry_;  // the inputs of the main bus, as late as the outputs
    std::vector<YArrayQueue<float>> dryLines_;
    std::vector<std::unique_ptr<YOversampler>> oversamplers_;  // none while the factor is 1
    YAGCProcessor agc_;
};
