/*
 * Gathers samples until a frame is full, windows and transforms it, and passes the spectrum on
 * before moving ahead by one hop. Nothing is turned back into sound. The first samples after a
 * reset are preceded by silence, whose length must agree with what GetMissingCount promises.
 */
#include "signal/YAudioFFTReader.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

YAudioFFTReader::YAudioFFTReader(std::initializer_list<int> sizes) {
    for (int size : sizes) {
        engine_.Reserve(size);
        frames_.Reserve(size);
        YSignalWindow::GetHann(size);
    }
    SetUp(*sizes.begin(), 0);
}

void YAudioFFTReader::SetUp(int size, double overlap) {
    if (size != engine_.GetSize()) {
        engine_.SetSize(size);
        frames_.SetSize(size);
        window_ = &YSignalWindow::GetHann(size);
    }
    constexpr double kRounding = 0.01;  // hosts keep as floats what the overlap is made of
    // The addition saves an overlap that falls just short: 1024 * 0.74999999 still gives 768 and a
    // hop of 256. The limit keeps the hop at 1 or more, as it is a divisor elsewhere.
    hop_ = size - std::clamp(static_cast<int>(size * overlap + kRounding), 0, size - 1);
}

void YAudioFFTReader::Reset() {
    frames_.Clear();
    running_ = false;
}

// A whole number of hops, so that later frames stay where they are.
void YAudioFFTReader::Begin() {
    running_ = true;
    // A size of 1024 and a hop of 300 give 900 zeros, so 124 samples complete the first frame.
    frames_.AppendSilence((GetSize() - 1) / hop_ * hop_);
}

void YAudioFFTReader::Feed(std::span<const float> samples) {
    if (!running_ && !samples.empty())
        Begin();
    while (!samples.empty()) {
        const size_t count = std::min<size_t>(frames_.GetMissingCount(), samples.size());
        frames_.Append(samples.first(count));
        samples = samples.subspan(count);
        if (frames_.GetMissingCount() > 0)
            break;
        YMultiplyFloatArrays(engine_.GetSamples(), frames_.GetFrame(), window_->GetValues());
        engine_.Forward();
        // The spectrum lies in the engine's own buffer and is overwritten by the next frame.
        OnSpectrum(engine_.GetSpectrum());
        frames_.Advance(hop_);
    }
}
