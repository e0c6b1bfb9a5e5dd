#pragma once

#include "adapter/YActivePresets.h"
#include "adapter/YLevelTap.h"
#include "adapter/YMIDIControllers.h"
#include "adapter/YMultiParameters.h"
#include "adapter/YPresetStepper.h"
#include "core/YEdition.h"
#include "plugin/ParameterBaseCustom.h"
#include "plugin/YAudioEffectPluginHost.h"
#include "plugin/YAudioPlugin.h"
#include "presets/YPresetManagerT.h"

// The plug-in object around one effect. It makes the effect, shows the host its parameters and those of everything
// that controls it, and keeps the state of all of them in one document. What controls the effect lives in classes of
// its own; the adapter owns them and calls them where their headers say.
class YAudioEffectPluginToAudioPluginAdapter : public YAudioPlugin {
public:
    static constexpr int kVersion = 7 << 16 | 10 << 8;

    // Makes the effect and loads the user's default settings. Once, before anything else; raises when it can't.
    void Initialize(const YEdition& edition, YPluginInterface effect);

    const YEdition& GetEdition() const { return *edition_; }
    YAudioEffectPlugin& GetEffect() const { return host_->GetEffect(); }
    const YChangeCounter& GetEffectChanges() const { return host_->changes; }

    // What controls the effect.
    YMultiParameters multiParameters{*this};
    YMIDIControllers controllers{*this};
    YPresetStepper presetStepper{*this};
    YActivePresets activePresets{*this};
    YPresetManagerT<YAudioEffectPluginToAudioPluginAdapter> presetManager{*this, u"Quellform"};

    // Puts a record into the host's list while the object is made. It stands behind those with the same order key.
    ParameterBaseCustom& AddParameter(YParameterInfo& record, const YString& group, int orderKey);

    void InitProcessing() override;
    void Panic();  // starts the processing anew; nothing that still sounds goes on

    // The whole state of the plug-in, and the part of it that presets hold too.
    void Store(YXMLArchive& archive) override;
    void StoreSettings(YXMLArchive& archive);

    // What the preset manager asks of its target.
    void StorePresetSettings(YXMLItem& preset);
    void LoadPresetSettings(const YXMLItem& preset);

    void GenerateRandomSettings(double amount);  // 1 draws everything anew
    bool ApplyOutputGain(double factor);         // on top of the effect's output gain; false when the effect has none

    void SendAutomation(int index, double position) override;
    void SetEditorOpen(bool open) override;
    void ProcessUpdate() override;

    // What the meters show. The gains of the reduction meter are in the effect's processing state.
    YLevelTap inputLevels;
    YLevelTap sideChainLevels;
    YLevelTap outputLevels;

    void ProcessNote(const YMIDINoteEvent& event) override;
    void ProcessAftertouch(int offset, double time, int channel, int note, double value) override;
    void ProcessPitchBend(int offset, double time, int channel, double value) override;
    bool ProcessMIDIController(int offset, double time, int channel, int controller, double value) override;

    int GetInputBusCount() const override;

protected:
    void BeforeProcess() override;
    void Process(const float* const* inputs, float* const* outputs, int samples) override;
    void OnParametersChanged() override;
    int GetLatency() const override;
    int GetTailLength() const override;

private:
    void NameBuses();
    void AddEffectParameters();

    const YEdition* edition_ = &kFullEdition;
    std::unique_ptr<YAudioEffectPluginHost> host_;
    YProcessingState state_;
    YRelaxed<int> version_ = kVersion;      // of the last loaded state; saved again as it was
    YRelaxed<int> motionPieceLength_ = 32;  // samples of a piece while a multiparameter moves by itself
    bool motion_ = false;
};
