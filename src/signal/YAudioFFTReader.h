#pragma once

#include <initializer_list>

#include "core/YObject.h"
#include "signal/YFFTEngine.h"
#include "signal/YFrameCutter.h"
#include "signal/YSignalWindow.h"

// Cuts a stream of samples into overlapping Hann-windowed frames and hands their spectra to OnSpectrum. The stream
// begins as after silence: the first frame is complete after one hop at the latest.
class YAudioFFTReader : public YObject {
public:
    // The sizes that SetUp may be given on the audio thread. Until then the first one counts.
    explicit YAudioFFTReader(std::initializer_list<int> sizes);

    // overlap: the share of a frame that also belongs to the next one, 0..1. What is collected so far stays, as far
    // as it fits.
    void SetUp(int size, double overlap);
    void Reset();  // the next sample begins the stream anew

    void Feed(std::span<const float> samples);

    int GetSize() const { return engine_.GetSize(); }
    int GetHop() const { return hop_; }  // samples from one frame to the next
    int GetMissingCount() const {        // samples until the next frame
        return running_ ? frames_.GetMissingCount() : (GetSize() - 1) % hop_ + 1;
    }
    const YSignalWindow& GetWindow() const { return *window_; }

protected:
    // One frame's spectrum, packed as YFFTEngine tells. It may be changed.
    virtual void OnSpectrum(std::span<float> spectrum) = 0;

private:
    void Begin();

    YFFTEngine engine_;
    YFrameCutter frames_;
    const YSignalWindow* window_ = nullptr;
    int hop_ = 0;
    bool running_ = false;  // something came in since the reset
};
