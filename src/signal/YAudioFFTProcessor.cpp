/*
 * Collects input until a frame is full, transforms it, lets the subclass change the spectrum and
 * adds the result to a ring from which the output is taken. Process drives this in steps that end
 * at frame borders, so the block length does not matter. Input and output advance by the same
 * count, which keeps the ring position in line with the frames. SetUp must have chosen a size
 * before that, and the constructor does so with the first one.
 */
#include "signal/YAudioFFTProcessor.h"

#include <algorithm>

#include "signal/YVectorClones.h"
#include "signal/YVectorFloats.h"

YAudioFFTProcessor::YAudioFFTProcessor(std::initializer_list<int> sizes, int longestDelay) : frames_(longestDelay) {
    for (int size : sizes) {
        engine_.Reserve(size);
        frames_.Reserve(size);
        YSignalWindow::GetHann(size, true);
    }
    // Room for the largest size, so that a later resize in SetUp does not allocate. The list must
    // not be empty.
    output_.reserve(std::ranges::max(sizes));
    SetUp(*sizes.begin(), 8, false);
}

void YAudioFFTProcessor::SetUp(int size, int overlapCount, bool synthesisWindow) {
    if (size != engine_.GetSize()) {
        engine_.SetSize(size);
        frames_.SetSize(size);
        window_ = &YSignalWindow::GetHann(size, true);
        output_.resize(size);
        Reset();
    }
    hop_ = size / overlapCount;
    synthesisWindow_ = synthesisWindow;
    // Forward and back multiply by the size, and the overlapping windows add up to their sum
    // divided by the hop. Together that is the sum times the overlap count: a sum of 512 and 8
    // frames give 1/4096. A second window squares the values, hence the energy.
    scale_ = 1 / ((synthesisWindow ? window_->GetEnergy() : window_->GetSum()) * overlapCount);
}

void YAudioFFTProcessor::Reset() {
    frames_.Clear();
    std::ranges::fill(output_, 0.0f);
    outputPosition_ = 0;
    running_ = false;
}

// So much silence that the first sample lies in as many frames as any other, and later frames stay where they are.
void YAudioFFTProcessor::Begin() {
    running_ = true;
    lastHop_ = hop_;
    // With 1024 samples and a hop of 128 this is 896 zeros, so the first frame is full after 128
    // samples, as GetMissingCount tells beforehand.
    frames_.AppendSilence(GetSize() - hop_);
}

void YAudioFFTProcessor::Process(std::span<const float> input, std::span<float> output) {
    if (!running_ && !input.empty())
        Begin();
    while (!input.empty()) {
        const size_t count = std::min<size_t>(frames_.GetMissingCount(), input.size());
        // The input is stored before the output is written, since both may be the same memory.
        frames_.Append(input.first(count));
        TakeOutput(output.first(count));
        input = input.subspan(count);
        output = output.subspan(count);
        if (frames_.GetMissingCount() > 0)
            break;
        ProcessFrame();
        frames_.Advance(hop_);
        lastHop_ = hop_;
    }
}

void YAudioFFTProcessor::TakeOutput(std::span<float> output) {
    while (!output.empty()) {
        const auto first = output_.begin() + outputPosition_;
        const size_t count = std::min(output.size(), output_.size() - outputPosition_);
        std::copy_n(first, count, output.begin());
        // Cleared once read, because ProcessFrame adds to what it finds here for a later round of
        // the ring.
        std::fill_n(first, count, 0.0f);
        output = output.subspan(count);
        outputPosition_ = (outputPosition_ + count) % output_.size();
    }
}

QUELLFORM_VECTOR_CLONES static void AddProduct(std::span<float> out, const float* a, const float* b, float factor) {
#pragma GCC ivdep
    for (size_t i = 0; i < out.size(); i++)
        out[i] += a[i] * factor * b[i];
}

void YAudioFFTProcessor::ProcessFrame() {
    YMultiplyFloatArrays(engine_.GetSamples(), frames_.GetFrame(delay_), window_->GetValues());
    engine_.Forward();
    ProcessSpectrum(engine_.GetSpectrum());
    engine_.Inverse();
    // The frame stands for half of the hop before it and half of the one after it, which may differ.
    const float scale = scale_ * (static_cast<float>(lastHop_ + hop_) / static_cast<float>(2 * hop_));

    // The frame begins where the output goes on, and its end wraps around the ring.
    const std::span<const float> frame = engine_.GetSamples();
    const std::span<float> ring = output_;
    // With a ring of 1024 at position 256, the parts are 768 and 256 long. At position 0 the
    // second one is empty.
    const std::span<float> parts[] = {ring.subspan(outputPosition_), ring.first(outputPosition_)};
    size_t done = 0;
    for (std::span<float> part : parts) {
        if (synthesisWindow_)
            AddProduct(part, frame.data() + done, window_->GetValues().data() + done, scale);
        else
            YVectorMulAddScalar(part, frame.subspan(done, part.size()), scale);
        done += part.size();
    }
}
