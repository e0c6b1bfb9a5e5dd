/*
 * Runs an audio effect that works with gains for frequency bands. Feed mixes the input for an FFT
 * reader, UpdateGains makes band gains of its spectrum, and one FFTProcessor for each channel
 * carries the sound. Parameters and the three drawn curves arrive through UpdateProcessing and
 * OnCurveChanged, which renew the transfer curve, the follower and the band curves. InitProcessing
 * has to come before any sound, as it brings the sample rate and the processors. Audio thread and
 * editor share one lock, and methods that hold it call others that take it again, so it must be
 * recursive.
 */
#include "effect/QuellformAudioEffectPlugin.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "effect/YTransferCurve.h"
#include "signal/YVectorFloats.h"

namespace {

using P = QuellformParameter;

constexpr int kLatencies[] = {2048, 4096, 8192};  // by quality; also the sizes of the FFT
// After this time a squared peak has fallen to 1/e, about 0.37.
constexpr double kFastPeakSeconds = 0.1;
constexpr double kSlowPeakSeconds = 2.5;

// Halves go up for negative values, too: -2.5 becomes -2, where std::round gives -3.
int RoundHalfUp(double value) { return static_cast<int>(std::floor(value + 0.5)); }
double ToFactor(double dB) { return std::pow(10, dB / 20); }

}  // namespace

QuellformAudioEffectPlugin::QuellformAudioEffectPlugin(const YEdition& edition) {
    // Has to come first, since GetThreshold1 reads a parameter further down.
    description_.parameters = MakeQuellformParameters(edition);
    description_.inputBuses = 2;
    description_.editorPlace = YEffectEditorPlace::FillsRight;
    description_.scrollsPanel = false;
    description_.specialParameters.push_back({.type = YSpecialParameterInfo::Type::Envelope,
                                              .name = u"Custom shape",
                                              .envelope = &customShape.envelope,
                                              .onChange = &customShape.onChange,
                                              .isHeld = &customShape.isHeld,
                                              .isDrawn = &customShapeOn,
                                              .orderKey = 61});
    for (Curve* curve : {&equalizer, &threshold}) {
        YEnvelope& envelope = curve->envelope;
        // The x axis of these curves is the decimal logarithm of the frequency, the y axis is in
        // dB.
        envelope.minX = std::log10(YLogBandMap::kMinFrequency);
        envelope.maxX = std::log10(YLogBandMap::kMaxFrequency);
        envelope.minY = kLowestLevel;
        envelope.maxY = 0;
    }
    threshold.envelope.minY = 2 * kLowestLevel;  // what is drawn moves with the threshold, and nothing is cut
    threshold.envelope.maxY = -kLowestLevel;
    equalizer.envelope.SetLine(0, 0);
    lastThreshold_ = GetThreshold1();
    threshold.envelope.SetLine(lastThreshold_, lastThreshold_);
    customShape.envelope.SetLine(0, 1);
    customShape.room = kMostTransferPoints;  // it takes over the curve of the processors
    MakeRoom();
    for (Curve* curve : {&equalizer, &threshold, &customShape})
        curve->onChange.AddHandler(this, &QuellformAudioEffectPlugin::OnCurveChanged);
}

// UpdateProcessing takes the frame length from here, so it always equals the latency the host is
// told.
int QuellformAudioEffectPlugin::GetLatency() const { return kLatencies[static_cast<int>(Get(P::Quality))]; }

void QuellformAudioEffectPlugin::InitProcessing(int channels, double sampleRate) {
    YLockGuard guard(GetLock());  // no block runs now, but somebody may draw a curve
    sampleRate_ = sampleRate;
    channelCount_ = std::clamp(channels, 1, kMaxChannels);
    // Processors are only added. With fewer channels than before the surplus ones stay, and
    // ProcessPiece leaves them alone.
    while (static_cast<int>(processors_.size()) < channelCount_)
        processors_.push_back(std::make_unique<FFTProcessor>(*this));
    for (int i = 0; i < 2; i++) {
        fastPeaks_[i] = 0;
        slowPeaks_[i] = 0;
    }
    GetFollower().sideChain.SetRate(sampleRate);
    ForgetSound();
    RebuildAnalysis();
    RebuildBandCurves();
}

double QuellformAudioEffectPlugin::ComputeOverlap(double lowest) const {
    // The resolution is the time between two frames in seconds: 0.01 at 48000 Hz are 480 samples,
    // and with frames of 4096 the overlap is 1 - 480 / 4096 = 0.883. The upper limit keeps 1 -
    // overlap above 0, because callers divide by it.
    return std::clamp(1 - sampleRate_ * Get(P::Resolution) / fftSize_, lowest, 0.99999);
}

int QuellformAudioEffectPlugin::CountFramesPerSecond(double overlap) const {
    // The divisor is the hop in samples; the 480 from above give 100 steps per second before the
    // limits apply.
    return std::clamp(RoundHalfUp(sampleRate_ / (fftSize_ * (1 - overlap))), 1, YDynamicsProcessorFollower::kMostSteps);
}

// Also called on the audio thread while a parameter is automated: it allocates nothing.
void QuellformAudioEffectPlugin::UpdateProcessing() {
    YLockGuard guard(GetLock());
    if (sampleRate_ <= 0)
        return;
    // Set before ComputeOverlap, which divides by it.
    fftSize_ = GetLatency();
    const double overlap = ComputeOverlap();
    framesPerSecond_ = CountFramesPerSecond(overlap);
    // With fewer frames new gains wait for the next one, now longer, now shorter, and equal hits differ.
    const auto overlapCount = std::bit_ceil(static_cast<unsigned>(std::clamp(1 / (1 - overlap), 16.0, 256.0)));
    // The processors get the overlap as a power of two. 0.883 means 8.5 frames over each sample
    // and is raised to 16; 0.98 means about 50 and becomes 64.
    for (const auto& processor : processors_)
        processor->SetUp(fftSize_, static_cast<int>(overlapCount), true);

    FollowThreshold1();
    // Process goes by this copy, so the choice of the input changes here, under the lock, and not
    // in the middle of a block.
    sideChainActive_ = sideChain;
    description_.maxInputBuses = sideChainActive_ ? 2 : 1;
    ConfigureFollower();
    SetLookAhead();
    RebuildAnalysis();
}

void QuellformAudioEffectPlugin::Process(const float* const* inputs, float* const* outputs, int samples) {
    YLockGuard guard(GetLock());
    // Ends what ProcessBypassed has counted, so CopyDisplay shows the processed sound again.
    passedSamples_ = 0;
    if (samples <= 0 || channelCount_ == 0)
        return;
    // Cuts the block wherever the reader or the processors fill a frame. If both miss 480 samples
    // each time, 1024 samples become pieces of 480, 480 and 64.
    for (int start = 0, end; start < samples; start = end) {
        const int missing = std::min(reader_.GetMissingCount(), processors_.front()->GetMissingCount());
        end = start + std::clamp(missing, 1, samples - start);  // smaller frames than before may be full already
        ProcessPiece(inputs, outputs, start, end);
    }
    if (!IsEditorOpen())
        return;
    MeasurePeaks(outputs, samples);
    // Only with a side chain does CopyDisplay need a measured output here; otherwise it takes the
    // one in display_.
    if (sideChainActive_)
        Feed(outputReader_, outputs, 1, 0, samples);
}

// No frame is full before the end. So each gets the gains of its moment, however long the host's blocks are.
void QuellformAudioEffectPlugin::ProcessPiece(const float* const* inputs, float* const* outputs, int start, int end) {
    // Comes first, so that the gains of a spectrum completed by this piece are there when the
    // processors reach their frame.
    Analyse(inputs, start, end);
    // Between the two: Analyse may have set hasNewGains_, and the processors must not have taken
    // the piece yet, because their missing count is read.
    AdvanceTransition(end - start);
    for (int i = 0; i < channelCount_; i++) {
        const std::span<float> output(outputs[i] + start, outputs[i] + end);
        // A missing input becomes silence in the output, which then serves as the input as well.
        if (!inputs[i])
            std::ranges::fill(output, 0.0f);
        processors_[i]->Process({inputs[i] ? inputs[i] + start : output.data(), output.size()}, output);
    }
}

// Nothing is taken away from what passes. The analysis of the inputs goes on for whoever captures a threshold.
void QuellformAudioEffectPlugin::ProcessBypassed(const float* const* inputs, const float* const* outputs, int samples) {
    YLockGuard guard(GetLock());
    if (!IsEditorOpen())
        return;
    // In one go, since no processor has to be kept in step here.
    Analyse(inputs, 0, samples);
    MeasurePeaks(outputs, samples);
    Feed(outputReader_, outputs, 1, 0, samples);
    // Stops at the highest latency, and CopyDisplay takes exactly that value for bypassed. So the
    // display changes over only after that many samples.
    passedSamples_ = std::min(passedSamples_ + samples, GetMaxLatency());
}

void QuellformAudioEffectPlugin::ForgetSound() {
    YLockGuard guard(GetLock());
    for (const auto& processor : processors_)
        processor->Reset();
    reader_.Reset();
    outputReader_.Reset();
    bandGains_.Reset();
    transition_ = {};
}

void QuellformAudioEffectPlugin::BeginTransition() {
    YLockGuard guard(GetLock());
    // Needs at least one processor, so InitProcessing must have run.
    const double hop = processors_.front()->GetLastHop();
    // A place of -1 says that the new gains haven't arrived yet; AdvanceTransition then finds the
    // place.
    transition_ = {.place = -1, .oldHop = hop, .length = static_cast<double>(fftSize_)};
    // Gains from before the transition don't count as new ones.
    hasNewGains_ = false;
}

YTransition QuellformAudioEffectPlugin::GetTransition() const {
    YLockGuard guard(GetLock());
    return transition_;
}

// New gains come with the next spectrum of the reader, for all frames that are full at the same sample and later.
void QuellformAudioEffectPlugin::AdvanceTransition(int samples) {
    if (transition_.place >= 0) {
        transition_.place += samples;
    } else if (hasNewGains_) {
        const FFTProcessor& processor = *processors_.front();
        // Negative while the frame isn't full, and then the next piece calculates anew: 300
        // samples with 480 missing give -180, the 180 after them give 0. From there on samples are
        // just added.
        transition_.place = samples - processor.GetMissingCount();
        transition_.gap = processor.GetLastHop();
        transition_.hop = processor.GetHop();
    }
}

void QuellformAudioEffectPlugin::Analyse(const float* const* inputs, int start, int end) {
    // Moving the array of channels on by kSideChainInput makes the side chain's channels the first
    // ones.
    Feed(reader_, inputs + (sideChainActive_ ? kSideChainInput : 0), GetFollower().GetSettings().inputFactor, start,
         end);
}

// Each channel counts as much as the left one of a stereo sound, whose mean this is. Of middle and side, the middle is
// that mean already. What the host leaves out is silent.
void QuellformAudioEffectPlugin::Feed(FFTReader& reader, const float* const* channels, double factor, int start,
                                      int end) {
    // On the stack, so the audio thread allocates nothing; longer blocks go through in parts of
    // 1024.
    std::array<float, 1024> mix;
    const int heard = description_.state->midSide ? 1 : channelCount_;
    const auto gain = static_cast<float>(heard > 1 ? factor / 2 : factor);
    while (start < end) {
        const int count = std::min(end - start, static_cast<int>(mix.size()));
        const std::span<float> block(mix.data(), count);
        // The channels are added up, and a missing one adds nothing, so the block has to begin as
        // silence.
        std::ranges::fill(block, 0.0f);
        for (int channel = 0; channel < heard; channel++)
            if (channels[channel])
                YVectorMulAddScalar(block, {channels[channel] + start, block.size()}, gain);
        reader.Feed(block);
        start += count;
    }
}

void QuellformAudioEffectPlugin::UpdateGains(std::span<const float> spectrum) {
    // Division by the sum of the window keeps levels comparable between frame lengths. The display
    // is filled only while an editor can show it.
    bandGains_.Update(spectrum, 1 / reader_.GetWindow().GetSum(), IsEditorOpen() ? &display_ : nullptr);
    hasNewGains_ = true;
    const int left = framesToCapture_;
    if (left <= 0)
        return;
    // Adds up the levels frame by frame; GetCapture answers this sum, not a mean.
    YVectorMulAddScalar(capture_, display_.input, 1);
    // Lowered after the addition, so that a count of 0 goes with a complete sum.
    framesToCapture_ = left - 1;
}

void QuellformAudioEffectPlugin::ShowOutput(std::span<const float> spectrum) {
    bandGains_.MeasureLevels(spectrum, 1 / outputReader_.GetWindow().GetSum(), measuredOutput_);
}

void QuellformAudioEffectPlugin::RebuildAnalysis() {
    YLockGuard guard(GetLock());
    if (sampleRate_ <= 0)
        return;
    // The readers use the exact overlap, the processors the rounded one from UpdateProcessing.
    // Their frames therefore fill at different samples, which is why Process asks both.
    for (FFTReader* reader : {&reader_, &outputReader_})
        reader->SetUp(fftSize_, ComputeOverlap());
    bandGains_.Configure(fftSize_, sampleRate_,
                         {.smoothness = Get(P::Smoothness),
                          .naturality = Get(P::Naturality),
                          .slope = Get(P::Slope),
                          .loudestOnly = IsOn(P::UseMaximum)});
}

void QuellformAudioEffectPlugin::RebuildBandCurves() {
    YLockGuard guard(GetLock());
    // A curve that has outgrown its storage is left aside, and the former band curves stay until
    // OnCurveChanged has made room.
    if (equalizer.HasRoom() && threshold.HasRoom())
        bandGains_.SetCurves(equalizer.envelope, threshold.envelope, lastThreshold_);
}

// The parameter is the square root of the level, hence 40 instead of 20: 0.1 stands for a level of
// 0.01, which is -40 dB.
double QuellformAudioEffectPlugin::GetThreshold1() const { return 40 * std::log10(Get(P::Threshold1)); }

// The threshold curve moves along with the threshold of processor 1; a level one stays level.
void QuellformAudioEffectPlugin::FollowThreshold1() {
    constexpr double kRounding = 1e-9;  // of the documents; they would move the curve a little each time
    const double dB = GetThreshold1();
    if (std::abs(dB - lastThreshold_) < kRounding)
        return;
    YEnvelope& curve = threshold.envelope;
    // Level means fewer than two points, or two of the same height.
    const bool level = curve.points.size() < 2 || (curve.points.size() == 2 && curve.points[0].y == curve.points[1].y);
    if (level) {
        curve.SetLine(dB, dB);
        thresholdBeforeCapture_ = 0;  // somebody has deleted the captured curve, and wants this threshold
    } else {
        // Keeps the drawn form: a threshold that goes from -40 to -34 dB lifts each point by 6 dB.
        curve.Offset(0, dB - lastThreshold_, false);
    }
    lastThreshold_ = dB;
    RebuildBandCurves();
}

double QuellformAudioEffectPlugin::BuildCurveOfProcessors(YEnvelope& curve) const {
    // Threshold and gate parameters hold square roots of levels, as in GetThreshold1.
    const auto square = [this](P place) { return Get(place) * Get(place); };
    // Below 1 the ratio expands: 0 gives 1 / 2 and 0.5 gives 1 / 1.5, and at 1 both halves of the
    // range meet.
    const auto ratio = [this](P place) {
        const double value = Get(place);
        if (value >= kInfiniteRatioValue)
            return YTransferProcessor::kInfiniteRatio;
        return value < 1 ? 1 / (2 - value) : value;
    };
    std::array<YTransferProcessor, 2> processors;
    size_t count = 0;
    if (IsOn(P::Processor1Group)) {
        // A threshold of exactly 0 dB, which is level 1, goes without its knee. Processor 2 has no
        // such exception.
        const double level = square(P::Threshold1);
        processors[count++] = {level, ratio(P::Ratio1), level == 1 ? 0 : Get(P::Knee1), Get(P::Range1), expander1};
    }
    if (IsOn(P::Processor2Group))
        processors[count++] = {square(P::Threshold2), ratio(P::Ratio2), Get(P::Knee2), Get(P::Range2), expander2};
    const YTransferGate gate{square(P::GateThreshold), Get(P::GateKnee), Get(P::GateSize), square(P::GateBottom)};
    // Processors that are off aren't in the span, which may be empty, and a gate that is off is
    // passed as null.
    return YBuildTransferCurve(std::span(processors).first(count), IsOn(P::GateGroup) ? &gate : nullptr, curve);
}

YEnvelope QuellformAudioEffectPlugin::MakeShapeOfProcessors() const {
    const YLockGuard guard(GetLock());
    // Works on copies, so the curves in use stay as they are. Copying allocates, which rules out
    // the audio thread.
    YEnvelope curve, shape = customShape.envelope;
    BuildCurveOfProcessors(curve);
    YTakeCurveAsShape(curve, GetFollowerSettings().mode, shape);
    shape.NormalizePoints();
    return shape;
}

// The audio thread follows the curves, too, and allocates nothing there: what has grown waits for its onChange.
void QuellformAudioEffectPlugin::MakeRoom() {
    YLockGuard guard(GetLock());
    // Room only grows; a curve that loses points keeps its storage.
    for (Curve* curve : {&equalizer, &threshold, &customShape})
        curve->room = std::max(curve->room, curve->envelope.points.size());
    bandGains_.Reserve(std::max(equalizer.room, threshold.room));
    // Building the transfer curve can add points to those that were drawn.
    const size_t most = customShape.room + kMostAddedPoints;
    customShape.envelope.points.reserve(kMostTransferPoints);
    transferCurve_.points.reserve(most);
    shapeComputer_.Reserve(most);
    GetFollower().Reserve(most);
}

YDynamicsProcessorFollower::Settings QuellformAudioEffectPlugin::GetFollowerSettings() const {
    const double tempGain = Get(P::TempGain);
    // "Temp gain" raises the input and is taken back at the output. Compression has let only a
    // part of it through, so only that part is subtracted: 6 dB at a ratio of 3 take back 2 dB,
    // without compression all 6.
    const bool compresses = IsOn(P::Processor1Group) && tempGain > 0 && Get(P::Ratio1) > 1;
    // The threshold keeps its default here; ConfigureFollower sets it once the transfer curve is
    // built.
    return {
        .rate = static_cast<double>(framesPerSecond_),
        .attack = Get(P::Attack),
        .release = Get(P::Release),
        .autoSpeed = Get(P::AutoSpeed),
        .rmsLength = Get(P::RMSLength),
        .peakHold = Get(P::PeakHold),
        .releaseMode = static_cast<YDynamicsProcessorFollower::ReleaseMode>(static_cast<int>(Get(P::ReleaseMode))),
        .attackShape = attackShape,
        .releaseShape = releaseShape,
        .depth = Get(P::Depth),
        .inputFactor = ToFactor(Get(P::InputGain) + tempGain),
        .outputFactor = ToFactor(Get(P::OutputGain) - (compresses ? tempGain / Get(P::Ratio1) : tempGain)),
        .mode = static_cast<YTransferMode>(static_cast<int>(Get(P::ShapeMode))),
    };
}

// Answers the level with which the release modes compare.
double QuellformAudioEffectPlugin::BuildTransferCurve(const YDynamicsProcessorFollower::Settings& settings) {
    YEnvelope& shape = customShape.envelope;
    double lowest;
    if (customShapeOn) {
        // Without room the old transfer curve stays, and so must the threshold that belongs to it.
        if (!customShape.HasRoom())
            return GetFollower().GetSettings().threshold;
        lowest = YBuildDrawnTransferCurve(shape, settings.mode, shapeComputer_, transferCurve_);
    } else {
        lowest = BuildCurveOfProcessors(transferCurve_);
        // The other way round: the shape follows the processors while it isn't in use, so drawing
        // can start from their curve.
        YTakeCurveAsShape(transferCurve_, settings.mode, shape);
    }
    // A level above 1 lies over 0 dB and gives way to the default.
    return lowest <= 1 ? lowest : settings.threshold;
}

void QuellformAudioEffectPlugin::ConfigureFollower() {
    YDynamicsProcessorFollower::Settings settings = GetFollowerSettings();
    // Building fills transferCurve_ as well, so it has to happen before Configure.
    settings.threshold = BuildTransferCurve(settings);
    GetFollower().Configure(settings, transferCurve_);

    using Mode = YDynamicsProcessorFollower::ReleaseMode;
    const bool automatic = settings.releaseMode == Mode::Automatic || settings.releaseMode == Mode::AutomaticFast;
    const auto enable = [this](P place, bool isEnabled) {
        // Exchange answers the former state, so only a real change is noted. ProcessUpdate tells
        // the host later, since this may run on the audio thread.
        if (GetParameter(place).enabled.Exchange(isEnabled) != isEnabled)
            panelChanged_ = true;
    };
    enable(P::AutoSpeed, automatic);
    for (const P replaced : {P::GateGroup, P::Threshold1, P::Knee1, P::Range1, P::Processor2Group})  // by a drawn shape
        enable(replaced, !customShapeOn);
    for (const P needed : {P::Processor1Group, P::Ratio1})  // "Temp gain" is divided by the ratio
        enable(needed, !customShapeOn || Get(P::TempGain) > 0);
}

// A step of the analysis counts as one sample here, so a second is some hundred samples. And steps count as up to half
// a frame long, though a quarter is the most. Projects rely on both.
void QuellformAudioEffectPlugin::SetLookAhead() {
    // With 100 steps per second a look-ahead of 0.02 s gives a delay of 2 samples.
    lookAhead_ = RoundHalfUp(CountFramesPerSecond(ComputeOverlap(0.5)) * Get(P::LookAhead));
    for (const auto& processor : processors_)
        processor->SetDelay(lookAhead_);
}

void QuellformAudioEffectPlugin::OnCurveChanged() {
    {
        YLockGuard guard(GetLock());
        FillEmptyCurves(customShape.envelope, equalizer.envelope, threshold.envelope, lastThreshold_);
    }
    // Goes before the two rebuilding steps, which pass over a curve without room.
    MakeRoom();
    RebuildBandCurves();
    // This method holds no lock at this point, so the host can call back from another thread
    // without a deadlock.
    NotifyHost(YPluginNotification::Changed);
    UpdateProcessing();
}

// Answers whether a captured threshold was undone, in which case the parameter is back at its
// value from before the capture.
bool QuellformAudioEffectPlugin::ResetCurves(bool resetEqualizer, bool resetThreshold) {
    YLockGuard guard(GetLock());
    const bool endsCapture = resetThreshold && thresholdBeforeCapture_ != 0;
    // The exchange leaves 0, meaning no capture, so a second reset won't restore anything.
    if (endsCapture)
        GetParameter(P::Threshold1).SetValue(std::exchange(thresholdBeforeCapture_, 0));
    if (resetEqualizer)
        equalizer.envelope.SetLine(0, 0);
    if (resetThreshold) {
        // Read after the parameter was restored. FollowThreshold1 then finds no difference and
        // leaves the new line alone.
        lastThreshold_ = GetThreshold1();
        threshold.envelope.SetLine(lastThreshold_, lastThreshold_);
    }
    RebuildBandCurves();
    UpdateProcessing();
    return endsCapture;
}

void QuellformAudioEffectPlugin::SetThresholdCurve(const Bands& levels) {
    constexpr double kLowestThreshold1 = -70, kHighestThreshold1 = -50;  // dB
    {
        YLockGuard guard(GetLock());
        YEnvelope& curve = threshold.envelope;
        YParameterInfo& threshold1 = GetParameter(P::Threshold1);
        // Only the first of several captures notes the value, so a reset leads back to the one
        // from before all of them.
        if (thresholdBeforeCapture_ == 0)
            thresholdBeforeCapture_ = threshold1.value;
        double sum = 0;
        curve.points.clear();
        for (int i = 0; i < kBands; i++) {
            // A silent band gives minus infinity, which the clamp turns into the lowest level.
            const double dB = std::clamp(20.0 * std::log10(double{levels[i]}), kLowestLevel, 0.0);
            // The points are evenly spaced on the logarithmic axis; the first lies at minX, the
            // last one step before maxX.
            curve.points.push_back({.x = std::lerp(curve.minX, curve.maxX, i / double{kBands}), .y = dB});
            sum += dB;
        }
        const double mean = std::clamp(sum / kBands, kLowestThreshold1, kHighestThreshold1);
        // Reverses GetThreshold1: a mean of -40 dB is limited to -50 and becomes 10^(-1.25) =
        // 0.056.
        threshold1.SetValue(std::pow(10, mean / 40));
        // Has to be up to date before UpdateProcessing, or FollowThreshold1 would shift the
        // captured curve by the change of the parameter.
        lastThreshold_ = GetThreshold1();
        showEqualizer = false;
        showThreshold = true;
        // The curve may have grown to kBands points, and RebuildBandCurves would pass over it
        // without room.
        MakeRoom();
        RebuildBandCurves();
        UpdateProcessing();
    }
    NotifyHost(YPluginNotification::RefreshRows, static_cast<int>(P::Threshold1));
}

void QuellformAudioEffectPlugin::ProcessUpdate() {
    // Reading clears the flag, so many changes since the last update lead to one notification.
    if (panelChanged_.Exchange(false))
        NotifyHost(YPluginNotification::ParametersChanged);
    onProcessUpdate.CallHandlers();
}

void QuellformAudioEffectPlugin::CopyDisplay(Display& display) const {
    YLockGuard guard(GetLock());
    const bool isBypassed = passedSamples_ == GetMaxLatency();
    // While bypassed nothing is taken away, so the measured output stands for the input as well.
    display = isBypassed ? Display{.input = measuredOutput_} : display_;
    if (isBypassed || sideChainActive_)
        display.output = measuredOutput_;
    // The gain of the host's state isn't in the measured spectrum, so the output is scaled here;
    // the input isn't.
    YScaleFloats(display.output, static_cast<float>(description_.state->outputGain));
}

void QuellformAudioEffectPlugin::MeasurePeaks(const float* const* outputs, int samples) {
    // The factor depends on the block's length, so the speed of the fall doesn't: 480 samples at
    // 48000 Hz with 0.1 s give exp(-0.1) = 0.905.
    const auto fall = [&](double seconds) { return static_cast<float>(std::exp(-samples / (seconds * sampleRate_))); };
    const float fast = fall(kFastPeakSeconds);
    const float slow = fall(kSlowPeakSeconds);
    const auto gain = static_cast<float>(description_.state->outputGain);
    for (int i = 0; i < 2; i++) {
        // A single channel fills both peaks.
        const float* output = outputs[std::min(i, channelCount_ - 1)];
        const float peak = YGetAbsolutePeak({output, static_cast<size_t>(samples)}) * gain;
        // Squares are stored, and the fall applies to them; a louder block replaces the old value
        // at once.
        fastPeaks_[i] = std::max(peak * peak, fastPeaks_[i] * fast);
        slowPeaks_[i] = std::max(peak * peak, slowPeaks_[i] * slow);
    }
    measuredBlocks_ = measuredBlocks_ + 1;
}

QuellformAudioEffectPlugin::Peak QuellformAudioEffectPlugin::GetPeak(int output) const {
    // Both values are squared peaks. The count of blocks tells a caller whether anything was
    // measured since the last call.
    return {fastPeaks_[output], slowPeaks_[output], measuredBlocks_};
}

QuellformAudioEffectPlugin::Bands QuellformAudioEffectPlugin::GetInput() const {
    YLockGuard guard(GetLock());
    return display_.input;
}

void QuellformAudioEffectPlugin::StartCapture(int frames) {
    YLockGuard guard(GetLock());
    // Sum and count change under one lock, so no frame is added between them.
    capture_.fill(0);
    framesToCapture_ = frames;
}

QuellformAudioEffectPlugin::Bands QuellformAudioEffectPlugin::GetCapture() const {
    YLockGuard guard(GetLock());
    return capture_;
}
