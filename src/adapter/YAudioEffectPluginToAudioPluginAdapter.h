#pragma once

#include "adapter/YActivePresets.h"
#include "adapter/YLevelTap.h"
#include "adapter/YMIDIControllers.h"
#include "adapter/YMultiParameters.h"
#include "adapter/YPresetStepper.h"
#include "core/YEdition.h"
#include "core/YVersion.h"
#include "plugin/ParameterBaseCustom.h"
#include "plugin/YAudioEffectPluginHost.h"
#include "plugin/YAudioPlugin.h"
#include "presets/YPresetManagerT.h"

class YRehearsal;

// The plug-in object around one effect. It makes the effect, shows the host its parameters and those of everything
// that controls it, and keeps the state of all of them in one document. What controls the effect lives in classes of
// its own; the adapter owns them and calls them where their headers say.
class YAudioEffectPluginToAudioPluginAdapter : public YAudioPlugin {
public:
    class PluginParametersExt;  // what is drawn, see adapter/editor
    class ControllerEditor;
    class MultiParameterEditor;

    // Makes the effect. Once, before anything else; raises when it can't.
    void Initialize(const YEdition& edition, YPluginInterface effect);

    const YEdition& GetEdition() const { return *edition_; }
    YAudioEffectPlugin& GetEffect() const { return effectHost_->GetEffect(); }
    const YChangeCounter& GetEffectChanges() const { return effectHost_->changes; }
    YPluginInterface GetEffectInterface() const { return effectHost_->GetInterface(); }  // for another such object

    // What controls the effect.
    YMultiParameters multiParameters{*this};
    YMIDIControllers controllers{*this};
    YPresetStepper presetStepper{*this};
    YActivePresets activePresets{*this};
    YPresetManagerT<YAudioEffectPluginToAudioPluginAdapter> presetManager{*this, u"Quellform"};

    // Puts a record into the host's list while the object is made. It stands behind those with the same order key.
    ParameterBaseCustom& AddParameter(YParameterInfo& record, const YString& group, int orderKey);

    // The whole state of the plug-in, and the part of it that presets hold too.
    void Store(YXMLArchive& archive) override;
    void StorePresetSettings(YXMLItem& preset);
    void RestoreSettings(YXMLItem settings);            // exactly as they were stored, and the host hears of it
    void LoadEffectSettings(const YXMLItem& settings);  // the same for a blend, without what controls the effect

    // What the preset manager asks of its target, too. What a preset tells nothing of stays.
    void LoadPresetSettings(const YXMLItem& preset);

    // The service that trades presets; empty when the maker has none. The preset manager asks it by itself only while
    // the user's switch is on: FollowExchangeSwitch, when an editor is made and when the switch has changed.
    YString GetPresetExchangeEndpoint() const { return GetEdition().maker->GetPage(u"/yonlinepresetexchange.php"); }
    void FollowExchangeSwitch();

    // New settings at random: every parameter, the values of the named multiparameters, or a mixture of presets. The
    // last one answers among how many it chose, 0 when nothing changed.
    void GenerateRandomSettings(double amount);  // 1 draws everything anew
    void GenerateRandomSettingsForMultiParameters(double amount);
    int GenerateRandomSettingsSmart();
    bool ApplyOutputGain(double factor);  // on top of the effect's output gain; false when it can't
    void StoreOutputGain(YXMLItem& preset) const;
    // The factor that makes the last seconds as loud as their input; 0 when nothing played. While music is waited for,
    // a pause or a closed gate gives 0, too, as it says nothing of the next word; otherwise a pause gives its factor
    // and a closed gate 1. Needs AGC or measuresGain to have been on for a while.
    double MeasureOutputGain(bool waitsForMusic = true);

    void SendAutomation(int index, double position) override;
    void SendEffectParameter(int record);  // the user has moved one of the effect's own
    void SetEditorOpen(bool open) override;
    void ProcessUpdate() override;

    YRelaxed<int> motionPieceLength = 32;  // samples of a piece while a multiparameter moves by itself

    // What the meters show while an editor is open.
    YLevelTap inputLevels;
    YLevelTap sideChainLevels;
    YLevelTap outputLevels;
    YLevelTap reductions;  // 1 - gain of each channel; of effects that tell it

    void ProcessNote(const YMIDINoteEvent& event) override;
    void ProcessAftertouch(int offset, double time, int channel, int note, double value) override;
    void ProcessPitchBend(int offset, double time, int channel, double value) override;
    bool ProcessMIDIController(int offset, double time, int channel, int controller, double value) override;

    int GetInputBusCount() const override;

protected:
    virtual void SerializeStates(YXMLArchive&) {}  // what else belongs to the whole state; stands before the rest
    // No block plays while `replace` changes everything and processing takes it over, so `replace` reads no document
    // that can be read before. Then the editor hears of it, and the host, too, unless it has loaded the state itself.
    // `settings`, which the effect gets, tell AGC how loud it will be. A blend only lowers AGC's gain, as it may change
    // again at once.
    enum class LoadedBy { User, Host, Blend };
    void ReplaceState(const std::function<void()>& replace, const YXMLItem* settings = nullptr,
                      LoadedBy loader = LoadedBy::User);
    YParameterInfo* FindOutputGain() const;  // null when no parameter is it

    void InitEffect(int channels, double rate) override;
    void UpdateEffect() override;
    void BeforeProcess() override;
    void BeforeOfflineBlock() override { presetStepper.StepNow(); }
    void Process(const float* const* inputs, float* const* outputs, int samples) override;
    void ProcessBypassed(const float* const* inputs, const float* const* outputs, int samples) override;
    void OnParametersChanged() override { GetEffect().UpdateProcessing(); }
    void ForgetSound() override { GetEffect().ForgetSound(); }
    void BeginTransition() override { GetEffect().BeginTransition(); }
    YTransition GetTransition() const override { return GetEffect().GetTransition(); }
    int GetLookAhead() const override { return GetEffect().GetLookAhead(); }
    int GetLatency() const override { return GetEffect().GetLatency(); }
    int GetMaxLatency() const override { return GetEffect().GetMaxLatency(); }
    int GetTailLength() const override { return GetEffect().GetMaxLatency(); }

private:
    // Plays to nobody what a change will sound like. Null while AGC is off, and when nothing would change.
    std::unique_ptr<YRehearsal> Rehearse(const std::function<void(YAudioEffectPluginToAudioPluginAdapter&)>& change);
    void KeepControls(YXMLItem& preset);
    void MoveInBypass(int samples);
    void MeasureInputs(const float* const* inputs, int samples);
    void MeasureOutputs(const float* const* outputs, int samples);
    void MeasureReduction(int samples);
    void NameBuses(int inputBuses);
    Automations MakeEffectParameters(bool areTemporary);
    std::unique_ptr<AutomationAdapter> MakeSpecialParameters(const YSpecialParameterInfo& special);
    void ReplaceTemporaryParameters();
    void SerializeFrame(YXMLArchive& archive);
    void SerializeControls(YXMLArchive& archive);
    void SerializeChannelMode(YXMLArchive& archive);
    void SerializeSurround(YXMLArchive& archive);
    void SerializeIdleParameters(YXMLArchive& archive);
    void ControlBy(int channel, int source, double value);

    const YEdition* edition_ = &kFullEdition;
    std::unique_ptr<YAudioEffectPluginHost> effectHost_;
    YProcessingState processingState_;
    YRelaxed<int> version_ = kVersionNumber;  // of the last loaded state; saved again as it was
    bool motion_ = false;
};
