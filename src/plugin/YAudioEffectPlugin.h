#pragma once

#include "plugin/YPlugin.h"

// An effect that processes sound. The host sets it up before the first block, and again when something of that
// changes; no block runs meanwhile.
class YAudioEffectPlugin : public YPlugin {
public:
    static constexpr int kMaxChannels = 8;
    static constexpr int kSideChainInput = 8;  // the side chain's channels stand behind the main ones

    intptr_t Dispatch(YPluginOpcode opcode, const YPluginNotifyParams& block) override;

    virtual void InitProcessing(int channels, double sampleRate) = 0;
    // Inputs may be null, which is silence; an output may be the input of the same channel. Audio thread.
    virtual void Process(const float* const* inputs, float* const* outputs, int samples) = 0;
    // In place of Process while the dry sound is heard, which the outputs hold then. Audio thread.
    virtual void ProcessBypassed(const float* const* /*inputs*/, const float* const* /*outputs*/, int /*samples*/) {}
    virtual void ForgetSound() {}      // the next block begins from silence, without a tail; audio thread
    virtual void ProcessUpdate() {}    // the editor may show what has changed
    virtual void BeginTransition() {}  // to settings that have just come
    virtual YTransition GetTransition() const { return {}; }  // at the end of the last block
    virtual int GetLatency() const = 0;
    virtual int GetMaxLatency() const = 0;
    virtual int GetLookAhead() const { return 0; }  // samples by which the sound is later still
};
