#pragma once

#include <vector>

#include "effect/YFollowerSideChain.h"
#include "effect/YTransferGain.h"

// Follows the levels of many bands, each with an envelope of its own, and turns the envelopes into gains. All bands
// share their settings. A step is one frame of levels; times are in seconds and become steps by the rate.
class YDynamicsProcessorFollower {
public:
    struct YAttackReleaseProcessor {
        // How an envelope approaches a new level.
        enum class Mode { Slowest, Slow, Medium, Fast, Fastest, Extreme, Custom, CustomLogarithmic };
    };
    using Shape = YAttackReleaseProcessor::Mode;
    // What sets the release time; it lies between the attack and the release of the settings.
    enum class ReleaseMode {
        Manual,         // always the release
        Automatic,      // grows while the envelope is above the threshold and shrinks below, faster the farther away
        AutomaticFast,  // the same, always at full speed
        Linear1,        // grows with the height above the threshold, steeply at first
        Linear2,        // grows with the height above the threshold
        Opto,           // shrinks with the height above the threshold
    };

    struct Settings {
        double rate = 100;  // steps for each second
        double attack = 0.001;
        double release = 0.01;
        double autoSpeed = 0.1;
        double threshold = 0.3;  // level that the release modes compare with
        double rmsLength = 0;
        double peakHold = 0;
        ReleaseMode releaseMode = ReleaseMode::Manual;
        Shape attackShape = Shape::Fast;
        Shape releaseShape = Shape::Fast;
        double depth = 1;
        double inputFactor = 1;
        double outputFactor = 1;
        YTransferMode mode = YTransferMode::Logarithmic;
    };

    static constexpr int kMostSteps = 1000;  // for each second

    explicit YDynamicsProcessorFollower(int bands);

    void Reserve(size_t curvePoints);  // a curve of so many doesn't allocate
    // Envelopes go on where they are. The second curve is for effects that turn them into other gains, too; where it
    // has no points, it is as the first.
    void Configure(const Settings& settings, const YEnvelope& curve, const YEnvelope* secondCurve = nullptr);
    void Reset();  // back to silence

    // Levels are powers (squared amplitudes) of the first bands, all finite. Audio thread.
    void Step(std::span<const float> levels, std::span<float> gains);
    std::span<const float> GetEnvelopes() const { return envelopes_; }  // amplitudes
    // What a gain would be without the input and output gains, for pictures of it.
    float GetGainForDisplay(float gain) const;

    YTransferGain& GetSecondTransfer() { return secondTransfer_; }
    const Settings& GetSettings() const { return settings_; }
    void Serialize(YXMLArchive& archive);

    // Drawn by the user: how fast the envelope moves (0 to 4) for each distance to the new level (0 to 1).
    YEnvelope customAttack;
    YEnvelope customRelease;
    bool trueRMS = true;  // the RMS length is a running mean, not a decay
    YFollowerSideChain sideChain;
    bool keepsSideChainFilters = false;  // their owner sets them for another rate than that of the steps

private:
    void FillRing(std::span<const float> levels);
    void DetectLevels(std::span<const float> levels);
    void AdaptRelease(size_t count);

    Settings settings_;
    YTransferGain transfer_;
    YTransferGain secondTransfer_;
    YEnvelopeComputer attackComputer_;
    YEnvelopeComputer releaseComputer_;
    bool passThrough_ = true;  // no RMS length: levels are taken as they are
    float attackShare_ = 1;    // how much of the way to a higher level one step goes
    float detectorShare_ = 1;
    float holdRetention_ = 0;

    std::vector<float> levels_;      // detected powers
    std::vector<float> amplitudes_;  // their roots
    std::vector<float> envelopes_;
    std::vector<float> releaseShares_;   // as attackShare_, towards a lower level
    std::vector<float> automaticTimes_;  // release times of the automatic modes, in steps
    std::vector<float> risen_;           // where the envelopes go if the level is higher …
    std::vector<float> fallen_;          // … and if it is lower
    std::vector<float> ring_;            // the latest levels: ringLength_ rows of all bands
    std::vector<double> sums_;           // of the ring, for each band
    std::vector<double> freshSums_;      // of its rows up to the present one
    int ringLength_ = 1;
    int ringRow_ = 0;
    size_t ringBands_ = 0;  // so many were written last
};

template <>
struct YEnumTable<YDynamicsProcessorFollower::Shape> {
    static constexpr std::u16string_view names[] = {u"Slowest", u"Slow",    u"Medium", u"Fast",
                                                    u"Fastest", u"Extreme", u"Custom", u"Custom (logarithmic)"};
    static constexpr YDynamicsProcessorFollower::Shape fallback = YDynamicsProcessorFollower::Shape::Fast;
};
