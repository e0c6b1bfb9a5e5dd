/*
 * Stands between a VST 2.4 host and the plug-in object that it owns. The host's calls arrive
 * through the virtual methods of Vst2::YPluginBase and go on to the object. The object's news
 * takes the other way, through YHostMessenger, whose Tell methods are turned into calls to the
 * host here. MIDI from the object is only collected when it is generated, and leaves after the
 * block.
 */
#pragma once

#include "host/YCreateAudioPlugin.h"
#include "host/YHostMessenger.h"
#include "host/YHostPace.h"
#include "host/YMIDIOutput.h"
#include "host/YSongPosition.h"
#include "platform/vst2/YPluginBase.h"

class YVSTEditor;

// The plug-in object as a VST 2.4 effect.
class YAudioPluginVSTAdapter final : public Vst2::YPluginBase, public YHostMessenger {
public:
    YAudioPluginVSTAdapter(Vst2::Dispatcher host, const YEdition& edition, YOwnedAudioPlugin plugin);
    ~YAudioPluginVSTAdapter() override;

    // Only stores the message; SendMIDI passes it on at the end of Process.
    void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) override { midiOutput_.Add(offset, message); }

private:
    void Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) override;
    void ProcessEvents(std::span<const Vst2::VstEvent* const> events) override;
    void SetSampleRate(float rate) override;
    void Resume() override;

    void SetParameter(int index, float value) override;
    float GetParameter(int index) override { return static_cast<float>(ReadParameter(index)); }
    std::string GetParameterName(int index) override { return plugin_->GetParameterID(index).ToUtf8(); }
    std::string GetParameterDisplay(int index) override { return plugin_->GetParameterValueName(index).ToUtf8(); }
    bool SetParameterText(int index, const char* text) override;

    // Both bases have a SaveState, so the name of the base is needed to keep this from calling
    // itself.
    std::vector<std::byte> SaveState() override { return YHostMessenger::SaveState(); }
    bool LoadState(std::span<const std::byte> state) override;

    std::string GetEffectName() override { return plugin_->productName.ToUtf8(); }
    std::string GetVendorName() override { return plugin_->makerName.ToUtf8(); }
    int GetVendorVersion() override;
    int CanDo(std::string_view what) override;

    bool GetInputProperties(int channel, Vst2::VstPinProperties& properties) override;
    bool GetOutputProperties(int channel, Vst2::VstPinProperties& properties) override;
    bool SetSpeakerArrangement(const Vst2::VstSpeakerArrangement* input,
                               const Vst2::VstSpeakerArrangement* output) override;

    void TellBegin(int index) override;
    void TellMove(int index, double position) override { Automate(index, static_cast<float>(position)); }
    void TellEnd(int index) override;
    void TellValues() override { UpdateDisplay(); }
    // Reads the latency afresh at each call.
    void TellLatency() override { SetLatency(plugin_->GetTotalLatency()); }
    void TellChange() override;
    void TellSize(YAudioPluginEditor::Size size) override;

    void LimitToStereo();
    void Start();
    // Also feeds pace_ when the host doesn't know its process level.
    bool IsOffline(int frames);  // of the block that begins; 0 for events before it
    void SendMIDI();

    YOwnedAudioPlugin plugin_;
    YVSTEditor* editor_ = nullptr;  // the base owns it
    // Set once the bases are ready, so the constructor's body can already choose by it.
    const std::string hostName_ = GetHostName();
    // In use until the host names a rate.
    double sampleRate_ = 44100;
    YHostPace pace_;
    YMIDIOutput midiOutput_;
    // Has the same limit as the messages of midiOutput_.
    Vst2::YEventBlock midiBlock_{YMIDIOutput::kMostMessages};
};

// Null when the host doesn't answer or there can be no plug-in; the error stream says why.
Vst2::AEffect* YCreateVSTAdapter(Vst2::Dispatcher host, const YEdition& edition, YPluginInterface effect) noexcept;
