#pragma once

#include <initializer_list>
#include <vector>

#include "core/YObject.h"
#include "signal/YFFTEngine.h"
#include "signal/YFrameCutter.h"
#include "signal/YSignalWindow.h"

// Changes a stream of samples through its spectrum, by overlap-add: ProcessSpectrum changes the spectra of overlapping
// frames, which are then added up again. The output is one frame late, whatever the lengths of the blocks. The stream
// begins as after silence: its first sample comes out like all others.
class YAudioFFTProcessor : public YObject {
public:
    // The sizes that SetUp may be given on the audio thread. Until then the first one counts.
    explicit YAudioFFTProcessor(std::initializer_list<int> sizes, int longestDelay = 0);

    // overlapCount: how many frames cover each sample. synthesisWindow: fade each frame again on its way out, which
    // hides what a strong change of the spectrum does to its ends. Another size clears the stream.
    void SetUp(int size, int overlapCount, bool synthesisWindow);
    // Makes the output so many samples later. Overlapping frames fade from one delay to the next.
    void SetDelay(int samples) { delay_ = samples; }
    void Reset();  // the next frame of output is silent

    void Process(std::span<const float> input, std::span<float> output);  // equally long; may be the same

    int GetSize() const { return engine_.GetSize(); }  // also how late the output is, without that delay
    int GetHop() const { return hop_; }
    int GetLastHop() const { return running_ ? lastHop_ : hop_; }  // from the last frame to the next one
    int GetMissingCount() const { return running_ ? frames_.GetMissingCount() : hop_; }  // samples the next frame lacks

protected:
    // One frame's spectrum, packed as YFFTEngine tells.
    virtual void ProcessSpectrum(std::span<float> spectrum) = 0;

private:
    void Begin();
    void ProcessFrame();
    void TakeOutput(std::span<float> output);

    YFFTEngine engine_;
    YFrameCutter frames_;
    const YSignalWindow* window_ = nullptr;
    int hop_ = 0;      // samples to the next frame …
    int lastHop_ = 1;  // … and from the last one; never 0
    int delay_ = 0;
    float scale_ = 1;  // makes up for the transforms, the windows and their overlap
    bool synthesisWindow_ = false;
    std::vector<float> output_;  // a ring of one frame that adds up what is still to come
    int outputPosition_ = 0;
    bool running_ = false;  // something came in since the reset
};
