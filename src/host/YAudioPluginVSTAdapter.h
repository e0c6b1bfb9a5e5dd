#pragma once

#include <atomic>
#include <thread>

#include "host/YCreateAudioPlugin.h"
#include "host/YMIDIOutput.h"
#include "host/YPendingEdits.h"
#include "host/YSongPosition.h"
#include "platform/vst2/YPluginBase.h"

// The plug-in object as a VST 2.4 effect.
class YAudioPluginVSTAdapter final : public Vst2::YPluginBase, public YAudioPluginAdapter {
public:
    YAudioPluginVSTAdapter(Vst2::Dispatcher host, const YEdition& edition, YOwnedAudioPlugin plugin);
    ~YAudioPluginVSTAdapter() override;

    // What the plug-in object tells its host. It goes out after the next block.
    void SendAutomation(int index, double position) override { edits_.Add(index, position); }
    void SendBypassAutomation(bool) override {}  // the format has no bypass
    void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) override { midiOutput_.Add(offset, message); }
    void ReportLatency() override { latencyChanged_ = true; }
    void BeginEdit(int) override {}
    void EndEdit(int) override {}
    void ChangeEditorSize(int width, int height) override { SizeWindow(width, height); }

private:
    void Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) override;
    void ProcessEvents(std::span<const Vst2::VstEvent* const> events) override;
    void SetSampleRate(float rate) override;
    void Resume() override;

    void SetParameter(int index, float value) override;
    float GetParameter(int index) override { return static_cast<float>(plugin_->GetParameter(index)); }
    std::string GetParameterName(int index) override { return plugin_->GetParameterID(index).ToUtf8(); }
    std::string GetParameterDisplay(int index) override { return plugin_->GetParameterValueName(index).ToUtf8(); }
    bool SetParameterText(int index, const char* text) override;

    std::vector<std::byte> SaveState() override;
    bool LoadState(std::span<const std::byte> state) override;

    std::string GetEffectName() override { return plugin_->productName.ToUtf8(); }
    std::string GetVendorName() override { return plugin_->makerName.ToUtf8(); }
    int GetVendorVersion() override;
    int CanDo(std::string_view what) override;

    bool GetInputProperties(int channel, Vst2::VstPinProperties& properties) override;
    bool GetOutputProperties(int channel, Vst2::VstPinProperties& properties) override;
    bool SetSpeakerArrangement(const Vst2::VstSpeakerArrangement* input,
                               const Vst2::VstSpeakerArrangement* output) override;

    void LimitToStereo();
    void Start();
    void SendEdits();
    void SendMIDI();
    void SendLatency();

    YOwnedAudioPlugin plugin_;
    YPendingEdits edits_;
    YMIDIOutput midiOutput_;
    Vst2::YEventBlock midiBlock_{YMIDIOutput::kMostMessages};
    YRelaxed<bool> latencyChanged_ = false;
    std::atomic<std::thread::id> sender_;  // the thread that is telling the host of edits
};

// Null when the host doesn't answer or there can be no plug-in; the error stream says why.
Vst2::AEffect* YCreateVSTAdapter(Vst2::Dispatcher host, const YEdition& edition, YPluginInterface effect) noexcept;
