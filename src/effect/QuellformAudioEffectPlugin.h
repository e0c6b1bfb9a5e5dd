#pragma once

#include <memory>

#include "core/YEdition.h"
#include "core/YEvent.h"
#include "effect/QuellformParameters.h"
#include "effect/YBandGains.h"
#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YChangeCounter.h"
#include "signal/YAudioFFTProcessor.h"
#include "signal/YAudioFFTReader.h"

// The product's effect: dynamics in the frequency domain. Spectra of the input (or the side chain) go to YBandGains,
// which tells what happens to the sound, and every channel's spectrum is multiplied by the gains that come back. Here
// stand the parameters, the drawn curves and the way of the samples. GetLock() guards everything below; a block holds
// it from its start to its end.
class QuellformAudioEffectPlugin : public YAudioEffectPlugin {
public:
    static constexpr int kBands = YBandGains::kBands;
    using Bands = YBandGains::Bands;
    using Display = YBandGains::Display;

    explicit QuellformAudioEffectPlugin(const YEdition& edition);

    // What its editor is made of.
    class CustomGraphEditor;
    class GraphType;
    class ShapeEditor;
    class YAdvancedSettingsWindow;
    class YThresholdGraph;

    void InitProcessing(int channels, double sampleRate) override;
    void UpdateProcessing() override;
    void Process(const float* const* inputs, float* const* outputs, int samples) override;
    void ProcessBypassed(const float* const* inputs, const float* const* outputs, int samples) override;
    void ForgetSound() override;
    void BeginTransition() override;
    YTransition GetTransition() const override;
    int GetLatency() const override;  // 2048, 4096 or 8192 samples by quality
    int GetMaxLatency() const override { return 8192; }
    int GetLookAhead() const override { return lookAhead_; }
    void ProcessUpdate() override;
    void StoreSettings(YXMLItem& item) override;
    std::function<void()> ReadSettings(const YXMLItem& item) override;

    YParameterInfo& GetParameter(QuellformParameter place) {
        return description_.parameters[static_cast<size_t>(place)];
    }

    static constexpr double kLowestLevel = -80;  // dB, of thresholds and of what is drawn over them; the highest is 0

    // A curve that the user draws. Whoever changes it calls onChange afterwards.
    struct Curve {
        YEnvelope envelope;
        YEvent<YOnNotifyParams> onChange;
        std::function<bool()> isHeld;  // by a hand; set by the curve's editor
        size_t room = 0;               // the sound can follow so many points without allocating
        bool HasRoom() const { return envelope.points.size() <= room; }
    };
    Curve equalizer;    // dB over log10 of the frequency, applied before the dynamics
    Curve threshold;    // the same, moved along with the threshold of processor 1, also beyond what is drawn
    Curve customShape;  // from input to output level; holds the curve of the processors while it isn't the user's
    YEnvelope MakeShapeOfProcessors() const;  // that takes the place of a drawn one
    // The threshold of each band becomes this level. That of processor 1 moves them all from then on; it stands near
    // their mean, as one far above them would raise all levels until the loud ones are cut off.
    void SetThresholdCurve(const Bands& levels);
    static bool IsCaptured(const YEnvelope& curve) { return curve.points.size() == kBands; }  // by SetThresholdCurve
    // To straight lines. Answers whether the threshold of processor 1 went back to where it stood before the first
    // SetThresholdCurve since the last reset.
    bool ResetCurves(bool resetEqualizer, bool resetThreshold);

    // Settings that are no parameters. A change is followed by UpdateProcessing.
    YRelaxed<bool> customShapeOn = false;
    YRelaxed<bool> expander1 = false;
    YRelaxed<bool> expander2 = false;
    YRelaxed<bool> sideChain = false;
    YRelaxed<bool> showEqualizer = false;
    YRelaxed<bool> showThreshold = false;
    YRelaxed<YDynamicsProcessorFollower::Shape> attackShape = YDynamicsProcessorFollower::Shape::Fast;
    YRelaxed<YDynamicsProcessorFollower::Shape> releaseShape = YDynamicsProcessorFollower::Shape::Fast;
    YDynamicsProcessorFollower& GetFollower() { return bandGains_.follower; }

    YChangeCounter settingsLoads;             // a gesture that has begun before belongs to other settings
    YEvent<YOnNotifyParams> onProcessUpdate;  // by the editor's timer: it may show what has changed

    // What the editor draws: amplitudes and gains of the bands, and the peaks of two outputs. Nothing of this is
    // computed while no editor is open.
    void CopyDisplay(Display& display) const;
    struct Peak {
        float fast = 0;  // squared amplitudes; fall by 63 % in 0.1 and 2.5 seconds
        float slow = 0;
        unsigned blocks = 0;  // measured so far; a steady tone has the same peak in each
        bool operator==(const Peak&) const = default;
    };
    Peak GetPeak(int output) const;

    Bands GetInput() const;  // the present levels, in bypass, too
    // Sums up the input of so many frames, for a threshold that follows the sound's own spectrum.
    void StartCapture(int frames);
    int GetFramesToCapture() const { return framesToCapture_; }
    Bands GetCapture() const;

private:
    static constexpr std::initializer_list<int> kFFTSizes = {8192, 4096, 2048};

    class FFTReader : public YAudioFFTReader {
    public:
        using Take = void (QuellformAudioEffectPlugin::*)(std::span<const float> spectrum);
        FFTReader(QuellformAudioEffectPlugin& effect, Take take)
            : YAudioFFTReader(kFFTSizes), effect_(effect), take_(take) {}

    private:
        void OnSpectrum(std::span<float> spectrum) override { (effect_.*take_)(spectrum); }
        QuellformAudioEffectPlugin& effect_;
        const Take take_;
    };
    class FFTProcessor : public YAudioFFTProcessor {
    public:
        explicit FFTProcessor(QuellformAudioEffectPlugin& effect)
            : YAudioFFTProcessor(kFFTSizes, YDynamicsProcessorFollower::kMostSteps), effect_(effect) {}

    private:
        void ProcessSpectrum(std::span<float> spectrum) override { effect_.bandGains_.ApplyTo(spectrum); }
        QuellformAudioEffectPlugin& effect_;
    };

    double Get(QuellformParameter place) const { return description_.parameters[static_cast<size_t>(place)].value; }
    bool IsOn(QuellformParameter place) const { return description_.parameters[static_cast<size_t>(place)].IsOn(); }

    double GetThreshold1() const;                       // dB
    double ComputeOverlap(double lowest = 0.75) const;  // below that, hits slip through between frames
    int CountFramesPerSecond(double overlap) const;
    void RebuildAnalysis();
    void RebuildBandCurves();
    void FollowThreshold1();
    YDynamicsProcessorFollower::Settings GetFollowerSettings() const;
    void ConfigureFollower();
    void SetLookAhead();
    double BuildCurveOfProcessors(YEnvelope& curve) const;
    double BuildTransferCurve(const YDynamicsProcessorFollower::Settings& settings);
    void MakeRoom();

    struct Drawings;
    Drawings CopyDrawings();
    void Exchange(Drawings& drawings);
    void SerializeSwitches(YXMLArchive& archive);
    static void FillEmptyCurves(YEnvelope& shape, YEnvelope& equalizer, YEnvelope& threshold, double level);

    void OnCurveChanged();

    // Of a block, the samples from start to end.
    void ProcessPiece(const float* const* inputs, float* const* outputs, int start, int end);
    void Analyse(const float* const* inputs, int start, int end);
    void Feed(FFTReader& reader, const float* const* channels, double factor, int start, int end);
    void AdvanceTransition(int samples);
    void UpdateGains(std::span<const float> spectrum);
    void ShowOutput(std::span<const float> spectrum);
    void MeasurePeaks(const float* const* outputs, int samples);

    int channelCount_ = 0;
    double sampleRate_ = 0;
    int fftSize_ = 8192;
    int framesPerSecond_ = 1;
    bool sideChainActive_ = false;
    YRelaxed<int> lookAhead_ = 0;          // samples
    YRelaxed<bool> panelChanged_ = false;  // the host is to be told, but not on the audio thread

    FFTReader reader_{*this, &QuellformAudioEffectPlugin::UpdateGains};
    FFTReader outputReader_{*this, &QuellformAudioEffectPlugin::ShowOutput};
    std::vector<std::unique_ptr<FFTProcessor>> processors_;  // one a channel, as many as were ever needed
    YBandGains bandGains_;
    YTransition transition_;
    bool hasNewGains_ = false;  // since the transition has begun
    YEnvelope transferCurve_;
    YEnvelopeComputer shapeComputer_;
    YRelaxed<double> lastThreshold_ = 0.0;  // dB; where the threshold curve stands now
    double thresholdBeforeCapture_ = 0;     // where "Reset" puts the parameter; 0: nothing was captured

    Display display_;
    Bands measuredOutput_{};  // shown where the gains don't tell what goes out
    int passedSamples_ = 0;   // in bypass, up to a whole frame of any size; then they are shown
    std::array<YRelaxed<float>, 2> fastPeaks_;
    std::array<YRelaxed<float>, 2> slowPeaks_;
    YRelaxed<unsigned> measuredBlocks_ = 0;
    YRelaxed<int> framesToCapture_ = 0;
    Bands capture_{};
};
