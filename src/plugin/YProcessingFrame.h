#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/YArrayQueue.h"
#include "plugin/YAGCProcessor.h"
#include "plugin/YChannelMode.h"
#include "plugin/YDeclicker.h"
#include "plugin/YDryBlend.h"
#include "plugin/YOversampler.h"
#include "plugin/YSoundHistory.h"
#include "signal/YGlidingDelay.h"

// Carries blocks from the host's buffers through the effect and back: missing channels, channel modes, bypass,
// oversampling, gain compensation. The host's inputs are only read. Under the state lock.
//
// Set-up while a sound plays is heard only where the effect has to begin anew: with other channels, another rate or
// another latency. Then the dry sound stands in until the output of the effect is whole.
class YProcessingFrame {
public:
    static constexpr int kBusStride = 8;  // pointers of each bus in a channel array
    static constexpr int kMaxBuses = 16;  // the main one and side chains

    struct Channels {
        YChannelMode mode = YChannelMode::LeftRight;
        std::array<bool, kBusStride> surround{};  // which ones are processed in that mode
        int count = 2;                            // of each bus
        int hostInputs = 2;                       // what the host really delivers of them
        int inputBuses = 1;

        bool operator==(const Channels&) const = default;
    };

    // What stands between inputs and outputs. It gets the channels that are processed, packed at the start of each bus.
    using Pointers = std::array<float*, kMaxBuses * kBusStride>;
    class Effect {
    public:
        virtual void ProcessPiece(const Pointers& inputs, const Pointers& outputs, int samples) = 0;
        // In place of ProcessPiece while the dry sound is heard, which the outputs hold then.
        virtual void ProcessBypassed(const float* const* inputs, const float* const* outputs, int samples) = 0;
        virtual void ProcessPassingChannel(std::span<float> sound, int channel) = 0;  // that the effect doesn't get
        virtual void ForgetSound() = 0;                 // what it heard before is long gone
        virtual YTransition GetTransition() const = 0;  // at the end of the last piece
        virtual int GetLookAhead() const = 0;           // samples by which its sound is later still than its latency

    protected:
        ~Effect() = default;
    };
    explicit YProcessingFrame(Effect& effect) : effect_(effect) {}

    // Allocates. The effect is set up behind it, for as many channels as it gets.
    void Prepare(const Channels& channels, double sampleRate, int oversampling, int longestLatency);
    const Channels& GetChannels() const { return channels_; }
    int GetEffectChannelCount() const { return static_cast<int>(effectChannels_.size()); }

    void SetAGC(bool on);              // with each set-up; allocates when it is switched on
    void SetLatency(int ofTheEffect);  // before each block; allocates nothing

    void ForgetSound();  // the next block is the first one, and nothing was before
    void Pause();        // the next block goes on from silence, at the level that was heard
    bool HasPlayed() const { return hasPlayed_; }
    bool IsBypass() const { return blend_.IsBypass(); }  // nothing but the dry sound is heard

    int GetTotalLatency(int ofTheEffect) const;                                          // in samples of the host
    double GetAGCGain() const { return agcOn_ && agcHasMeasured_ ? agc.GetGain() : 0; }  // 0: not measured
    YAGCProcessor agc;
    std::unique_ptr<YSoundHistory> history;  // of all inputs; null while nobody wants it

    YOversampler::Filter oversamplingFilter = YOversampler::Filter::LinearPhase;  // for the next Prepare
    float clipLevel = -1;  // limits what oversampling gives back; -1: not at all

    void Process(const float* const* inputs, float* const* outputs, int samples, bool replace, bool bypass);

private:
    static constexpr int kMaxPiece = 4096;  // longer blocks come in pieces, so that no buffer ever grows
    using Buffer = std::vector<float>;

    void ReadInputs(const float* const* inputs, int offset, int samples);
    void KeepInputs(int samples);
    void DelayDry(int samples);
    std::vector<Buffer>& ProcessPiece(int samples, bool bypass);
    void ProcessBypassed(int samples);
    void ApplyChannelMode(std::vector<Buffer>& buffers, int samples) const;
    void RunEffect(int samples);
    void RunOversampled(int samples);
    void ApplyAGC(int samples);
    YTransition GetTransition() const;
    Pointers ChooseForEffect(std::vector<Buffer>& buffers) const;
    bool IsProcessed(int channel) const;

    Effect& effect_;
    Channels channels_;
    std::vector<int> effectChannels_;  // which channels of a bus the effect gets, in its order
    double sampleRate_ = 44100;
    bool hasPlayed_ = false;

    std::vector<Buffer> inputs_;  // of all buses, kBusStride each
    std::vector<Buffer> outputs_;
    std::vector<Buffer> dry_;                   // the inputs of the main bus, later by the latency
    std::vector<YArrayQueue<float>> dryLines_;  // for any latency; when it changes, samples are repeated or skipped
    std::vector<Buffer> late_;                  // the dry sound, later by the look-ahead, too: in time with the outputs
    std::array<YGlidingDelay, kBusStride> lateLines_;
    int latency_ = 0;
    bool isRunning_ = false;  // the effect hears each piece
    YDryBlend blend_;
    YDeclicker declicker_;

    int oversampling_ = 1;
    std::vector<std::unique_ptr<YOversampler>> oversamplers_;  // as the channels; none while the factor is 1
    std::vector<Buffer> fastInputs_;
    std::vector<Buffer> fastOutputs_;

    bool agcOn_ = false;
    bool agcHasMeasured_ = false;  // since the last set-up
};
