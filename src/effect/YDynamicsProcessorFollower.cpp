#include "effect/YDynamicsProcessorFollower.h"

#include <algorithm>
#include <cmath>

#include "effect/YTransferCurve.h"
#include "signal/YVectorClones.h"
#include "signal/YVectorMath.h"

namespace {

using Shape = YDynamicsProcessorFollower::Shape;
using ReleaseMode = YDynamicsProcessorFollower::ReleaseMode;

constexpr int kLongestRing = YDynamicsProcessorFollower::kMostSteps / 10;  // an RMS length is 0.1 seconds at most
constexpr float kQuiet = 1e-15f;                                           // keeps every level above 0
constexpr double kShortestTime = 0.001;
constexpr float kNoTime = 0.01f;  // steps; as good as none

// How much of the way to its goal something goes in one step that takes so many steps for 63 %.
double ShareOfStep(double steps) { return std::abs(steps) < 1e-50 ? 1 : -std::expm1(-1 / steps); }

// What one shape makes of x (the new level), e (the envelope) and s (the share of this step).
struct Approach {
    size_t count;
    const float* x;
    const float* e;
    const float* s;  // for each band, or …
    float share;     // … for all when s is null
    float* out;

    template <class Formula>
    [[gnu::always_inline]] void ForEach(Formula formula) const {
        if (s)
            for (size_t i = 0; i < count; i++)
                out[i] = formula(x[i], e[i], s[i]);
        else
            for (size_t i = 0; i < count; i++)
                out[i] = formula(x[i], e[i], share);
    }
};

// Moves from e towards x on a scale of decibels.
[[gnu::always_inline]] inline float Geometric(float x, float e, float s) { return e * YVectorPower(x / e, s); }

[[gnu::always_inline]] inline float AtMost1(float value) { return value < 1 ? value : 1; }

enum class Formula { Linear, Geometric, Power, Root, GeometricFast, GeometricRisingSteep, GeometricFallingSteep };

constexpr Formula kAttackFormulas[] = {Formula::Geometric, Formula::Root,  Formula::GeometricFast,
                                       Formula::Linear,    Formula::Power, Formula::GeometricRisingSteep};
constexpr Formula kReleaseFormulas[] = {Formula::Power,     Formula::Linear,        Formula::Root,
                                        Formula::Geometric, Formula::GeometricFast, Formula::GeometricFallingSteep};

#define INLINE __attribute__((always_inline))

QUELLFORM_VECTOR_CLONES
void ApplyFormula(const Approach& bands, Formula formula) {
    switch (formula) {
        case Formula::Linear:
            bands.ForEach([](float x, float e, float s) INLINE { return e + (x - e) * s; });
            break;
        case Formula::Geometric:
            bands.ForEach([](float x, float e, float s) INLINE { return Geometric(x, e, s); });
            break;
        case Formula::Power:
            bands.ForEach([](float x, float e, float s) INLINE { return std::sqrt(e * e + (x * x - e * e) * s); });
            break;
        case Formula::Root:
            bands.ForEach([](float x, float e, float s) INLINE {
                const float root = std::sqrt(e) + (std::sqrt(x) - std::sqrt(e)) * s;
                return root * root;
            });
            break;
        case Formula::GeometricFast:  // faster the farther the way
            bands.ForEach([](float x, float e, float s)
                              INLINE { return Geometric(x, e, AtMost1((std::abs(x - e) + 0.9f) * s)); });
            break;
        case Formula::GeometricRisingSteep:
            bands.ForEach([](float x, float e, float s)
                              INLINE { return Geometric(x, e, AtMost1((4 * std::abs(x - e) + 0.9f) * s)); });
            break;
        case Formula::GeometricFallingSteep:
            bands.ForEach([](float x, float e, float s) INLINE {
                const float steep = 2.1f * std::abs(x - e) + 0.7f;
                const float speed = steep > 0.9f ? steep : 0.9f;
                return Geometric(x, e, AtMost1(speed * speed * s));
            });
            break;
    }
}

#undef INLINE

void ApplyCustomShape(const Approach& bands, YEnvelopeComputer& curve, bool logarithmic) {
    for (size_t i = 0; i < bands.count; i++) {
        const float x = bands.x[i];
        const float e = bands.e[i];
        const double speed = curve.Evaluate(std::abs(x - e));
        const auto share = static_cast<float>((speed * speed + 1e-10) * (bands.s ? bands.s[i] : bands.share));
        const float held = std::min(share, 1.0f);
        bands.out[i] = logarithmic ? Geometric(x, e, held) : e + (x - e) * held;
    }
}

void Apply(const Approach& bands, Shape shape, const Formula* formulas, YEnvelopeComputer& curve) {
    if (shape < Shape::Custom)
        ApplyFormula(bands, formulas[static_cast<int>(shape)]);
    else
        ApplyCustomShape(bands, curve, shape == Shape::CustomLogarithmic);
}

// Goes to the risen value where the level is above the envelope and to the fallen one elsewhere.
QUELLFORM_VECTOR_CLONES
void Choose(float* envelopes, const float* amplitudes, const float* risen, const float* fallen, size_t count) {
    for (size_t i = 0; i < count; i++) {
        const float next = amplitudes[i] > envelopes[i] ? risen[i] : fallen[i];
        envelopes[i] = next + kQuiet;
    }
}

// The mean and what peak hold keeps of the level before; then its root.
QUELLFORM_VECTOR_CLONES
void Detect(float* levels, float* amplitudes, const float* means, float hold, size_t count) {
    for (size_t i = 0; i < count; i++) {
        const float held = levels[i] * hold;
        const float level = (means[i] > held ? means[i] : held) + kQuiet;
        levels[i] = level;
        amplitudes[i] = std::sqrt(level);
    }
}

QUELLFORM_VECTOR_CLONES
void MixGains(float* gains, float wet, float dry, size_t count) {
    for (size_t i = 0; i < count; i++)
        gains[i] = gains[i] * wet + dry;
}

// Finds each band's release time from its envelope, as the release mode says. Times are in steps.
struct Adaptation {
    ReleaseMode mode;
    float threshold;
    float scale;     // 1 / (1 - threshold): how far above it an envelope is, 0 to 1
    float farthest;  // limit of that, for a threshold at 0 dB, where everything above it is as far as can be
    float shortest;
    float longest;
    float speed;  // by which the automatic modes move a time in each step
};

// The settings come as a copy, which no new share can change: else the compiler takes the bands one by one.
QUELLFORM_VECTOR_CLONES
void AdaptTimes(Adaptation a, float* automaticTimes, float* shares, const float* envelopes, size_t count) {
    const auto atLeast = [](float x, float y) __attribute__((always_inline)) { return x > y ? x : y; };
    const auto atMost = [](float x, float y) __attribute__((always_inline)) { return x < y ? x : y; };
    const float span = a.longest - a.shortest;
    switch (a.mode) {
        case ReleaseMode::Manual:
            return;
        case ReleaseMode::Automatic:
        case ReleaseMode::AutomaticFast:
            for (size_t i = 0; i < count; i++) {
                const float above = envelopes[i] - a.threshold;
                const float sign = above > 0 ? 1.0f : -1.0f;
                const float moved = automaticTimes[i] + a.speed * (a.mode == ReleaseMode::Automatic ? above : sign);
                shares[i] = automaticTimes[i] = above > 0 ? atMost(moved, a.longest) : atLeast(moved, a.shortest);
            }
            break;
        case ReleaseMode::Linear1:
            for (size_t i = 0; i < count; i++) {
                const float above = atLeast(envelopes[i] - a.threshold, 0) * a.scale;
                shares[i] = atLeast(a.shortest + span * atMost(std::sqrt(above), a.farthest), kNoTime);
            }
            break;
        case ReleaseMode::Linear2:
        case ReleaseMode::Opto:
            for (size_t i = 0; i < count; i++) {
                const float above = atMost(atLeast(envelopes[i] - a.threshold, 0), 1) * a.scale;
                const float share = atMost(above, a.farthest);
                const float time = a.mode == ReleaseMode::Opto ? a.longest - span * share : a.shortest + span * share;
                shares[i] = atLeast(time, kNoTime);
            }
            break;
    }
    for (size_t i = 0; i < count; i++) {  // from times to shares
        const float x = 1 / shares[i];
        const float exact = 1 - YVectorExp(-x);
        const float small = x * (1 - x * (1 / 2.0f - x * (1 / 6.0f - x / 24)));  // keeps the digits of long times
        shares[i] = x < 0.05f ? small : exact;
    }
}

// A running mean over the rows of a ring, for each band. Fresh sums grow from 0 while the ring is written once.
QUELLFORM_VECTOR_CLONES
void MoveMeans(float* means, double* sums, double* freshSums, float* row, const float* levels, double share,
               size_t count) {
    for (size_t i = 0; i < count; i++) {
        sums[i] += static_cast<double>(levels[i]) - row[i];
        freshSums[i] += levels[i];
        row[i] = levels[i];
        means[i] = static_cast<float>(sums[i] * share);
    }
}

}  // namespace

YDynamicsProcessorFollower::YDynamicsProcessorFollower(int bands)
    : levels_(bands),
      amplitudes_(bands),
      envelopes_(bands),
      releaseShares_(bands),
      automaticTimes_(bands),
      risen_(bands),
      fallen_(bands),
      ring_(bands),
      sums_(bands),
      freshSums_(bands) {
    ring_.reserve(kLongestRing * static_cast<size_t>(bands));
    Reserve(kMostTransferPoints);
    for (YEnvelope* shape : {&customAttack, &customRelease}) {
        shape->maxY = 4;
        shape->SetLine(1, 1);
    }
    Reset();
}

void YDynamicsProcessorFollower::Reserve(size_t curvePoints) {
    transfer_.Reserve(curvePoints);
    secondTransfer_.Reserve(curvePoints);
}

void YDynamicsProcessorFollower::Reset() {
    std::ranges::fill(levels_, 0.0f);
    std::ranges::fill(envelopes_, std::sqrt(kQuiet));  // where silence leads them
    std::ranges::fill(automaticTimes_, 0.0f);
    FillRing(levels_);
}

// As if the sound had always been at these levels, so that another length isn't heard.
void YDynamicsProcessorFollower::FillRing(std::span<const float> levels) {
    for (size_t row = 0; row < ring_.size(); row += levels.size())
        std::ranges::copy(levels, ring_.begin() + row);
    std::ranges::transform(levels, sums_.begin(), [this](double level) { return level * ringLength_; });
    std::ranges::fill(freshSums_, 0.0);
    ringRow_ = 0;
}

void YDynamicsProcessorFollower::Configure(const Settings& settings, const YEnvelope& curve,
                                           const YEnvelope* secondCurve) {
    settings_ = settings;
    passThrough_ = settings.rmsLength * settings.rate < 1e-50;
    attackShare_ = static_cast<float>(ShareOfStep(settings.attack * settings.rate));
    holdRetention_ = passThrough_ ? 0 : static_cast<float>(1 - ShareOfStep(settings.peakHold * settings.rate));
    detectorShare_ = static_cast<float>(ShareOfStep(settings.rmsLength * settings.rate));
    if (settings.releaseMode == ReleaseMode::Manual)
        std::ranges::fill(releaseShares_, static_cast<float>(ShareOfStep(settings.release * settings.rate)));

    constexpr double kRounding = 0.00015;  // steps; hosts keep as floats what the length is made of
    const int length = trueRMS ? std::max(static_cast<int>(settings.rmsLength * settings.rate + kRounding), 1) : 1;
    if (length != ringLength_) {
        ringLength_ = length;
        ring_.resize(length * levels_.size());
        FillRing(levels_);
    }
    if (settings.attackShape >= Shape::Custom)
        attackComputer_.Build(customAttack);
    if (settings.releaseShape >= Shape::Custom)
        releaseComputer_.Build(customRelease);
    transfer_.Build(curve, settings.mode);
    if (secondCurve)
        secondTransfer_.Build(secondCurve->points.empty() ? curve : *secondCurve, settings.mode);
    if (!keepsSideChainFilters)
        sideChain.SetFilters(settings.rate);
}

void YDynamicsProcessorFollower::DetectLevels(std::span<const float> levels) {
    const size_t count = levels.size();
    const float* means = levels.data();
    if (ringLength_ > 1) {
        if (count != ringBands_)  // the others have stood still
            FillRing(levels_);
        ringBands_ = count;
        MoveMeans(amplitudes_.data(), sums_.data(), freshSums_.data(), ring_.data() + ringRow_ * levels_.size(),
                  levels.data(), 1.0 / ringLength_, count);
        if (++ringRow_ == ringLength_) {  // what rounding has left of much louder levels ends here
            std::copy_n(freshSums_.begin(), count, sums_.begin());
            std::fill_n(freshSums_.begin(), count, 0.0);
            ringRow_ = 0;
        }
        means = amplitudes_.data();
    } else if (!trueRMS && !passThrough_) {
        for (size_t i = 0; i < count; i++)
            amplitudes_[i] = levels_[i] + (levels[i] - levels_[i]) * detectorShare_;
        means = amplitudes_.data();
    }
    Detect(levels_.data(), amplitudes_.data(), means, holdRetention_, count);
}

void YDynamicsProcessorFollower::AdaptRelease(size_t count) {
    const Settings& s = settings_;
    const double room = 1 - s.threshold;
    const bool atTop = room < 1e-9;
    const Adaptation adaptation{
        .mode = s.releaseMode,
        .threshold = static_cast<float>(s.threshold),
        .scale = static_cast<float>(atTop ? 1e30 : 1 / room),
        .farthest = atTop ? 1.0f : 1e30f,
        .shortest = static_cast<float>(std::max(s.attack, kShortestTime) * s.rate),
        .longest = static_cast<float>(s.release * s.rate),
        .speed = static_cast<float>(s.autoSpeed),
    };
    AdaptTimes(adaptation, automaticTimes_.data(), releaseShares_.data(), envelopes_.data(), count);
}

void YDynamicsProcessorFollower::Step(std::span<const float> levels, std::span<float> gains) {
    const size_t count = levels.size();
    DetectLevels(levels);
    const Approach rise{count, amplitudes_.data(), envelopes_.data(), nullptr, attackShare_, risen_.data()};
    const Approach fall{count, amplitudes_.data(), envelopes_.data(), releaseShares_.data(), 0, fallen_.data()};
    Apply(rise, settings_.attackShape, kAttackFormulas, attackComputer_);
    Apply(fall, settings_.releaseShape, kReleaseFormulas, releaseComputer_);
    Choose(envelopes_.data(), amplitudes_.data(), risen_.data(), fallen_.data(), count);
    AdaptRelease(count);

    transfer_.Compute(gains, GetEnvelopes().first(count));
    const double wet = settings_.depth * settings_.inputFactor * settings_.outputFactor;
    MixGains(gains.data(), static_cast<float>(wet), static_cast<float>(1 - settings_.depth), count);
}

float YDynamicsProcessorFollower::GetGainForDisplay(float gain) const {
    const double dry = 1 - settings_.depth;
    return static_cast<float>((gain - dry) / (settings_.inputFactor * settings_.outputFactor) + dry);
}

void YDynamicsProcessorFollower::Serialize(YXMLArchive& archive) {
    archive.ValueAlways(u"TrueRMS", trueRMS, trueRMS);
    sideChain.Serialize(archive);
}
