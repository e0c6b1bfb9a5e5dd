/*
 * Takes a block through the effect in pieces of at most 4096 samples, for which Prepare has sized
 * the buffers; so Prepare must come first. Process copies a piece of the host's inputs, puts it
 * into the history and the dry delay lines, and has ProcessPiece answer either the delayed dry
 * sound or the blended output of the effect. hasPlayed_ tells a first piece from later ones. Where
 * isRunning_ is cleared after that, the effect begins anew at the next piece that needs it, and
 * the dry sound stands in meanwhile.
 */
#include "plugin/YProcessingFrame.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

namespace {

// Keeps filters out of the range of numbers that the processor computes slowly.
constexpr float kDenormalGuard = 1e-15f;

// Surround chooses from all channels. The other modes work on the first pair, and what else there is passes by.
std::vector<int> ChooseEffectChannels(const YProcessingFrame::Channels& channels) {
    if (channels.mode == YChannelMode::Surround && channels.count != 2) {
        std::vector<int> chosen;
        for (int i = 0; i < channels.count; i++)
            if (channels.surround[i])
                chosen.push_back(i);
        return chosen;
    }
    if (channels.count == 1 || channels.mode == YChannelMode::Left || channels.mode == YChannelMode::Mid)
        return {0};
    if (channels.mode == YChannelMode::Right || channels.mode == YChannelMode::Side)
        return {1};
    return {0, 1};
}

// Unused channels keep an empty buffer, so bus * 8 + channel finds a channel whatever the count
// is. Two buses of two channels make 16 buffers, of which 0, 1, 8 and 9 hold samples.
void Resize(std::vector<std::vector<float>>& buffers, int buses, int channels, int samples) {
    buffers.resize(buses * YProcessingFrame::kBusStride);
    for (int i = 0; i < static_cast<int>(buffers.size()); i++)
        buffers[i].resize(i % YProcessingFrame::kBusStride < channels ? samples : 0);
}

}  // namespace

void YProcessingFrame::Prepare(const Channels& channels, double sampleRate, int oversampling, int longestLatency) {
    const bool goesOn = hasPlayed_ && channels.count == channels_.count && sampleRate == sampleRate_;
    channels_ = channels;
    effectChannels_ = ChooseEffectChannels(channels);
    Resize(inputs_, channels.inputBuses, channels.count, kMaxPiece);
    Resize(outputs_, 1, channels.count, kMaxPiece);
    Resize(dry_, 1, channels.count, kMaxPiece);
    Resize(late_, 1, channels.count, kMaxPiece);

    oversampling_ = oversampling;
    oversamplers_.clear();
    const int fastSamples = oversampling > 1 ? kMaxPiece * oversampling : 0;
    Resize(fastInputs_, channels.inputBuses, channels.count, fastSamples);
    Resize(fastOutputs_, 1, channels.count, fastSamples);
    if (oversampling > 1)
        for (int i = 0; i < channels.inputBuses * kBusStride; i++)
            oversamplers_.push_back(std::make_unique<YOversampler>(sampleRate, oversampling, oversamplingFilter));

    // GetTotalLatency reads oversampling_ and the first oversampler, so the new ones must be in
    // place by now.
    const int longest = GetTotalLatency(longestLatency);
    dryLines_.resize(channels.count);
    for (YArrayQueue<float>& line : dryLines_) {
        // DelayDry appends a piece before it drops as many, so a line needs room for one piece
        // beyond the longest latency.
        line.Reserve(longest + kMaxPiece);
        line.Drop(line.GetCount() - longest);
        line.AppendCopies(0, longest - line.GetCount());
    }

    sampleRate_ = sampleRate;
    blend_.Prepare(sampleRate, channels.count);
    declicker_.Prepare(sampleRate, channels.count);
    if (goesOn)
        agc.ForgetLoudness();  // the effect gets other channels
    else
        agc.Prepare(sampleRate, channels.count);
    isRunning_ = false;
}

// Before the first block AGC just begins. Later it is prepared anew if it is switched on without
// being heard already; else it goes on. GetAGCGain answers 0 until ApplyAGC has measured again.
void YProcessingFrame::SetAGC(bool on) {
    if (!hasPlayed_)
        agc.Begin(on);
    else if (on && !agc.IsHeard())
        agc.Prepare(sampleRate_, channels_.count);
    agcOn_ = on;
    agcHasMeasured_ = false;
}

void YProcessingFrame::SetLatency(int ofTheEffect) {
    const int latency = GetTotalLatency(ofTheEffect);
    // This runs before each block: without the early return the effect would begin anew every
    // time.
    if (latency == latency_)
        return;
    // The dry lines are read from another place from now on. When the latency grows from 512 to
    // 1024, 512 samples are heard twice, and the jump between them can click.
    declicker_.ExpectClick();
    agc.ForgetLoudness();  // another quality hears other levels
    latency_ = latency;
    isRunning_ = false;
}

// Goes further than Pause: with hasPlayed_ false, the next piece starts directly in the bypass
// state asked for, with no dry sound standing in. Nobody may copy the history meanwhile.
void YProcessingFrame::ForgetSound() {
    Pause();
    std::ranges::fill(lateLines_, YGlidingDelay());
    if (history)
        history->Clear();
    hasPlayed_ = false;
}

void YProcessingFrame::Pause() {
    for (YArrayQueue<float>& line : dryLines_)
        line.Fill(0);
    blend_.Pause();
    declicker_.Forget();
    isRunning_ = false;
}

int YProcessingFrame::GetTotalLatency(int ofTheEffect) const {
    // The effect counts in oversampled samples: 2048 of them at factor 4 are 512 of the host, and
    // the oversampler's own latency comes on top.
    return ofTheEffect / oversampling_ + (oversamplers_.empty() ? 0 : oversamplers_.front()->GetLatency());
}

void YProcessingFrame::Process(const float* const* inputs, float* const* outputs, int samples, bool replace,
                               bool bypass) {
    constexpr int kFadePiece = 64;  // AGC hears the effect no longer than it fades out, also in long blocks
    for (int offset = 0, count; offset < samples; offset += count) {
        // 10000 samples come as 4096, 4096 and 1808. During a fade to bypass, short pieces let the
        // loop notice its end early.
        count = std::min(samples - offset, bypass && !IsBypass() ? kFadePiece : kMaxPiece);
        // History and dry lines must take the inputs before RunEffect changes inputs_ in place. As
        // a piece is read completely before its output is written, the host may pass the same
        // buffers for both.
        ReadInputs(inputs, offset, count);
        KeepInputs(count);
        DelayDry(count);
        std::vector<Buffer>& results = ProcessPiece(count, bypass);
        for (int i = 0; i < channels_.count; i++)
            declicker_.Process(i, std::span(results[i]).first(count));
        for (int i = 0; i < kBusStride; i++) {
            if (!outputs[i])
                continue;
            const std::span<float> out(outputs[i] + offset, count);
            if (i >= channels_.count) {
                if (replace)
                    std::ranges::fill(out, 0.0f);
            } else if (replace) {
                std::copy_n(results[i].begin(), count, out.begin());
            } else {
                YVectorMulAddScalar(out, {results[i].data(), out.size()}, 1);
            }
        }
    }
}

std::vector<YProcessingFrame::Buffer>& YProcessingFrame::ProcessPiece(int samples, bool bypass) {
    // A first piece has nothing to fade from. Setting isRunning_ here skips the restart below, so
    // the effect is heard without dry sound standing in.
    if (!hasPlayed_) {
        blend_.Begin(!bypass);
        declicker_.Forget();
        isRunning_ = !bypass;
    }
    hasPlayed_ = true;
    // Until the fade to the dry sound has ended, a bypassed piece still runs the effect. Clearing
    // isRunning_ afterwards makes it start afresh when bypass ends.
    if (bypass && blend_.IsBypass()) {
        isRunning_ = false;
        ProcessBypassed(samples);
        return dry_;
    }
    if (!isRunning_) {
        effect_.ForgetSound();
        std::ranges::fill(lateLines_, YGlidingDelay());
        if (blend_.IsEffectHeard())
            declicker_.ExpectClick();
        else
            agc.EndPause();
        // The dry sound covers the time until the effect's output is whole: latency 512 and a
        // look-ahead of 256 at factor 2 make 640 samples.
        blend_.StandIn(latency_ + effect_.GetLookAhead() / oversampling_);
        isRunning_ = true;
    }
    RunEffect(samples);
    ApplyAGC(samples);
    for (int i = 0; i < channels_.count; i++)
        blend_.Mix(i, std::span(outputs_[i]).first(samples), std::span(dry_[i]).first(samples), !bypass);
    blend_.Advance(samples, !bypass);
    return outputs_;
}

// A mono input fills both channels of a pair. A channel that the host leaves out sounds like the one before it; in a
// side chain only up to the second one that the effect gets, which would hear the same sound many times.
void YProcessingFrame::ReadInputs(const float* const* inputs, int offset, int samples) {
    const bool isMono = channels_.hostInputs == 1 && channels_.count == 2;
    for (int bus = 0; bus < channels_.inputBuses; bus++) {
        // If the effect gets channels 0, 2 and 3 and a side chain brings just channel 0, that
        // sound also fills 1 and 2, while 3 stays silent.
        const int lastFilled = bus > 0 && effectChannels_.size() > 1 ? effectChannels_[1] : channels_.count - 1;
        const float* source = nullptr;
        for (int i = 0; i < channels_.count; i++) {
            const int place = bus * kBusStride + i;
            const bool isInRange = inputs && i < channels_.hostInputs;
            // A bus without its first channel counts as absent: source stays null, and its other
            // channels are silent even where they have pointers.
            const bool isDelivered = isInRange && inputs[place] && (i == 0 || source);
            if (isDelivered)
                source = inputs[place];
            else if (!isInRange && !isMono)
                source = nullptr;
            const std::span<float> copy(inputs_[place].data(), samples);
            if (source && (isDelivered || i <= lastFilled))
                YCopyFiniteFloats(copy, {source + offset, copy.size()});
            else
                std::ranges::fill(copy, 0.0f);
        }
    }
}

void YProcessingFrame::KeepInputs(int samples) {
    const int count = channels_.inputBuses * channels_.count;
    if (!history || !history->Fits(count, sampleRate_))  // which is made before other channels are set up
        return;
    for (int i = 0; i < count; i++) {
        // The history numbers channels without gaps. With two per bus, i = 3 gives 3 / 2 * 8 + 3 %
        // 2 = 9, the second channel of bus 1.
        const Buffer& input = inputs_[i / channels_.count * kBusStride + i % channels_.count];
        history->Write(i, std::span(input).first(samples));
    }
    history->Advance(samples);
}

// Latency compensation: the dry sound comes out together with that of the effect.
void YProcessingFrame::DelayDry(int samples) {
    for (int i = 0; i < channels_.count; i++) {
        YArrayQueue<float>& line = dryLines_[i];
        line.Append(std::span(inputs_[i]).first(samples));
        // If a line held 1000 samples and 64 came, latency 300 reads from 1064 - 300 - 64 = 700,
        // which is 300 before the new piece. Dropping 64 restores the 1000.
        line.Read(line.GetCount() - latency_ - samples, std::span(dry_[i]).first(samples));
        line.Drop(samples);
    }
}

bool YProcessingFrame::IsProcessed(int channel) const { return std::ranges::count(effectChannels_, channel) > 0; }

void YProcessingFrame::ProcessBypassed(int samples) {
    if (effectChannels_.empty())
        return;
    // The effect gets a copy, because the channel mode is applied in place and dry_ itself is what
    // will be heard.
    for (int i = 0; i < channels_.count; i++)
        std::copy_n(dry_[i].begin(), samples, outputs_[i].begin());
    ApplyChannelMode(inputs_, samples);
    ApplyChannelMode(outputs_, samples);
    effect_.ProcessBypassed(ChooseForEffect(inputs_).data(), ChooseForEffect(outputs_).data(), samples);
}

void YProcessingFrame::ApplyChannelMode(std::vector<Buffer>& buffers, int samples) const {
    if (channels_.count == 1)
        return;
    for (size_t bus = 0; bus < buffers.size(); bus += kBusStride) {
        const std::span left = std::span(buffers[bus]).first(samples),
                        right = std::span(buffers[bus + 1]).first(samples);
        if (YUsesMidAndSide(channels_.mode))
            YSumDifferenceHalf(left, right, left, right);
        else if (channels_.mode == YChannelMode::LeftRightInverted)
            YScaleFloats(right, -1);
    }
}

void YProcessingFrame::RunEffect(int samples) {
    const auto part = [samples](Buffer& buffer) { return std::span(buffer).first(samples); };
    const bool midSide = channels_.count > 1 && YUsesMidAndSide(channels_.mode);
    for (int bus = 0; bus < channels_.inputBuses; bus++)
        for (int i = 0; i < channels_.count; i++)
            for (float& sample : part(inputs_[bus * kBusStride + i]))
                sample += kDenormalGuard;
    ApplyChannelMode(inputs_, samples);

    if (oversampling_ > 1)
        RunOversampled(samples);
    else if (!effectChannels_.empty())  // all of surround may be switched off
        effect_.ProcessPiece(ChooseForEffect(inputs_), ChooseForEffect(outputs_), samples);

    // The look-ahead goes into a copy, since blend_.Mix still needs dry_ without it.
    for (int i = 0; i < channels_.count; i++) {
        std::ranges::copy(part(dry_[i]), late_[i].begin());
        lateLines_[i].Process(part(late_[i]), effect_.GetLookAhead() / oversampling_);
    }

    // The rest passes by. As middle and side it takes the place of the inputs, which nobody needs any more.
    if (midSide)
        YSumDifferenceHalf(part(inputs_[0]), part(inputs_[1]), part(late_[0]), part(late_[1]));
    // In Mid mode the effect gets channel 0, and channel 1 is the side of the late dry sound.
    // late_ itself stays left and right, because ApplyAGC reads it afterwards.
    for (int i = 0; i < channels_.count; i++)
        if (!IsProcessed(i)) {
            std::ranges::copy(part(midSide && i < 2 ? inputs_[i] : late_[i]), outputs_[i].begin());
            effect_.ProcessPassingChannel(part(outputs_[i]), i);
        }
    if (midSide)
        YSumDifference(part(outputs_[0]), part(outputs_[1]), part(outputs_[0]), part(outputs_[1]));
    // The filters on the way back can overshoot. The limit applies to left and right, as middle
    // 0.8 and side 0.5 add up to 1.3.
    if (oversampling_ > 1 && clipLevel >= 0)
        for (int i = 0; i < channels_.count; i++)
            YClampFloats(part(outputs_[i]), -clipLevel, clipLevel);
}

// While the dry sound stands in, the gain rests: the effect isn't heard yet.
void YProcessingFrame::ApplyAGC(int samples) {
    // Must run before blend_.Advance, while the dry count still belongs to the start of this
    // piece. With 5000 dry samples to come, a piece of 4096 is passed over whole; with 904, the
    // last 3192 are measured.
    const int start = std::min(blend_.GetDryCount(), samples);
    agc.PassTime(start);
    if (start == samples)
        return;
    const auto getPointers = [start](std::vector<Buffer>& buffers) {
        std::array<float*, kBusStride> pointers{};
        std::ranges::transform(buffers, pointers.begin(), [start](Buffer& buffer) { return buffer.data() + start; });
        return pointers;
    };
    agc.Process(getPointers(late_).data(), getPointers(outputs_).data(), samples - start, agcOn_, GetTransition());
    agcHasMeasured_ = true;
}

// In samples of the host.
YTransition YProcessingFrame::GetTransition() const {
    YTransition transition = effect_.GetTransition();
    for (double* samples :
         {&transition.place, &transition.gap, &transition.oldHop, &transition.hop, &transition.length})
        *samples /= oversampling_;
    transition.place -= GetTotalLatency(0) / 2.0;  // the way back from oversampling takes half of that
    return transition;
}

// The pointers of the channels that the effect gets, packed at the start of each bus.
YProcessingFrame::Pointers YProcessingFrame::ChooseForEffect(std::vector<Buffer>& buffers) const {
    // If the effect gets just the right channel, pointers 0 and 8 lead to buffers 1 and 9. Unused
    // pointers stay null.
    Pointers pointers{};
    for (size_t bus = 0; bus < buffers.size(); bus += kBusStride)
        for (size_t i = 0; i < effectChannels_.size(); i++)
            pointers[bus + i] = buffers[bus + effectChannels_[i]].data();
    return pointers;
}

void YProcessingFrame::RunOversampled(int samples) {
    const int fastSamples = samples * oversampling_;
    const auto normal = [samples](Buffer& buffer) { return std::span(buffer).first(samples); };
    const auto fast = [fastSamples](Buffer& buffer) { return std::span(buffer).first(fastSamples); };
    // Channels that the effect doesn't get are left out: RunEffect takes them from the dry sound
    // at the normal rate.
    for (size_t bus = 0; bus < inputs_.size(); bus += kBusStride)
        for (const int channel : effectChannels_)
            oversamplers_[bus + channel]->UpSample(normal(inputs_[bus + channel]), fast(fastInputs_[bus + channel]));
    if (!effectChannels_.empty())
        effect_.ProcessPiece(ChooseForEffect(fastInputs_), ChooseForEffect(fastOutputs_), fastSamples);
    for (const int channel : effectChannels_)
        oversamplers_[channel]->DownSample(fast(fastOutputs_[channel]), normal(outputs_[channel]));
}
