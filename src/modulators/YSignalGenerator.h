#pragma once

#include "core/YLock.h"
#include "modulators/YSignalSettings.h"
#include "presets/YPresetManagerT.h"
#include "signal/YSmoothingKernel.h"

// What somebody has changed by hand. Some kinds come with the number of a step or a harmonic, from 0.
enum class YSignalEdit {
    Shape,
    Phase,
    Transformation,
    CustomShape,
    HarmonicsGenerator,
    StepLevel,
    StepShape,
    ShapeHarmonicLevel,
    ShapeHarmonicPhase,
    HarmonicMagnitude,
    HarmonicPhase,
};
struct YOnSignalEditParams : YOnNotifyParams {
    YSignalEdit kind = YSignalEdit::Shape;
    int index = 0;
};

// The source of a periodic modulation: makes one cycle of a wave from its settings and answers its value at any phase.
class YSignalGenerator : public YObject {
public:
    YSignalGenerator();
    // Copies settings and cycle. Each generator keeps its own lock, events and presets.
    YSignalGenerator(const YSignalGenerator& other);
    YSignalGenerator& operator=(const YSignalGenerator& other);

    // After any change of the settings; the old cycle stays until then. It never allocates for curves that were
    // computed before, so the audio thread may call it.
    void ComputeWaveform();
    float GetValue(double phase) const { return cycle_.Read(phase * YSignalCycle::kLength); }  // 1: one cycle
    std::span<const float> GetCycle() const { return cycle_.GetSamples(); }

    void Reset();                                            // all but the shape, the steps and the drawn curve
    void SetFromSample(std::span<const float> cycle);        // turns one cycle into harmonics
    void SetWaveformFromSample(const YAudioSample& sample);  // the whole sound becomes the custom cycle
    // Takes the harmonics from a period of the loaded sound and generates the others. Then compute the waveform.
    void AnalyseSample();
    void RandomizeHarmonics(double amount) { settings.harmonics.Randomize(amount); }

    void SaveToXml(YXMLItem& item);
    void LoadFromXml(const YXMLItem& item);  // raises when it is damaged; nothing has changed then
    void StorePresetSettings(YXMLItem& preset);
    void LoadPresetSettings(const YXMLItem& preset);

    YLock& GetLock() const { return lock_; }  // for settings and cycle, when others use them; inside the effect's lock

    YSignalSettings settings;
    YPresetManagerT<YSignalGenerator> presets{*this, u"YSignalGenerator"};
    YEvent<YOnSignalEditParams> onEdited;  // raised by editors, after the change
    YEvent<YOnNotifyParams> onMoved;       // raised for editors, after a change from elsewhere

private:
    void Prepare();
    void MixSources(std::span<float> cycle);
    void ComputeShape(std::span<float> cycle);
    void ComputeHarmonics(std::span<float> cycle);
    void TakeHarmonics(std::span<const float> cycle);

    mutable YLock lock_;
    YSignalCycle cycle_;
    std::vector<float> next_ = std::vector<float>(YSignalCycle::kLength);
    YSignalOperations::Workspace work_;
    YSmoothingKernel smoothing_;
    YFFTEngine engine_;
};
