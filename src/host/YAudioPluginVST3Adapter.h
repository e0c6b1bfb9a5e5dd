#pragma once

#include "host/YCallThread.h"
#include "host/YCreateAudioPlugin.h"
#include "host/YHostMessenger.h"
#include "host/YMIDIOutput.h"
#include "platform/vst3/YPlugView.h"
#include "platform/vst3/YPluginBase.h"
#include "platform/vst3/YRunLoopClient.h"

// The plug-in object as a VST 3 effect. Hosts see its parameters under their numbers in the plug-in object's list, then
// the bypass, then one parameter for each MIDI controller, since the format has no messages for them.
class YAudioPluginVST3Adapter final : public Vst3::YPluginBase, public YHostMessenger {
public:
    static constexpr std::uint32_t kBypass = 0x7FFF;
    static constexpr std::uint32_t kFirstController = 10000;

    explicit YAudioPluginVST3Adapter(YOwnedAudioPlugin plugin);

    void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) override { midiOutput_.Add(offset, message); }

    YAudioPlugin& GetPlugin() const { return *plugin_; }
    // The view that shows the editor also asks the host for other sizes. ForgetView answers whether it was this one.
    void SetView(Vst3::YPlugView& view) { view_ = &view; }
    bool ForgetView(const Vst3::YPlugView& view);

private:
    ~YAudioPluginVST3Adapter() override;

    bool Initialize(Vst3::FUnknown* context) override;
    void Terminate() override;
    void SetupProcessing(const Vst3::ProcessSetup& setup) override;
    void SetActive(bool on) override;
    void SetProcessing(bool on) override;
    void RequestArrangements(std::span<const Vst3::SpeakerArrangement> inputs,
                             std::span<const Vst3::SpeakerArrangement> outputs) override;

    void BeginProcess(Vst3::ProcessMode mode, bool hasSound) override;
    void ChangeParameter(std::uint32_t id, double value) override;
    void Process(const Vst3::ProcessData& data) override;
    std::uint32_t GetLatencySamples() override { return plugin_->GetTotalLatency(); }
    std::uint32_t GetTailSamples() override;

    std::vector<std::byte> SaveState() override { return YHostMessenger::SaveState(); }
    bool LoadState(std::span<const std::byte> state) override;

    double GetParameter(std::uint32_t id) override;
    void SetParameter(std::uint32_t id, double value) override;
    std::u16string GetParameterText(std::uint32_t id, double value) override;
    std::optional<double> ParseParameterText(std::uint32_t id, std::u16string_view text) override;
    std::optional<std::uint32_t> GetControllerParameter(int controller) override;
    Vst3::IPlugView* CreateView() override;

    // Hosts hear of a new latency, and record edits as automation, on their GUI thread only. So the user's edits never
    // go out with a block.
    void TellBegin(int index) override { YPluginBase::BeginEdit(GetId(index)); }
    void TellMove(int index, double position) override { PerformEdit(GetId(index), position); }
    void TellEnd(int index) override { YPluginBase::EndEdit(GetId(index)); }
    void TellValues() override { RestartComponent(Vst3::kParamValuesChanged); }
    void TellLatency() override;
    void TellChange() override;
    void TellSize(YAudioPluginEditor::Size size) override;

    void AddBuses();
    void AddParameters();
    void Start();
    bool IsPluginParameter(std::uint32_t id) const;
    std::uint32_t GetId(int index) const;  // of a parameter, by its index in YHostMessenger
    int GetIndex(std::uint32_t id) const;
    void ReadTransport(const Vst3::ProcessContext& context);
    void PlayEvent(const Vst3::Event& event);
    void SendWithBlock(const Vst3::ProcessData& data);
    // From the host's loop; each one calls SendToHost.
    bool GetsIdleCalls() const { return HasEventLoop() || plugin_->IsEditorOpen(); }
    void SendLatencyWithoutEventLoop();

    YOwnedAudioPlugin plugin_;
    YMIDIOutput midiOutput_;
    bool isMarked_ = false;                  // lets each TellChange send another value
    bool hasSound_ = false;                  // the present block brings samples, not only values
    YRelaxed<bool> hasAudioThread_ = false;  // blocks have come on another thread than the GUI's
    Vst3::YPlugView* view_ = nullptr;
    Vst3::YRunLoopClient eventLoop_;
    YCallThread latencyThread_{[this] { RestartComponent(Vst3::kLatencyChanged); }};
};

// With one reference for the caller. Null when there can be no plug-in; the error stream says why.
Vst3::FUnknown* YCreateVST3Adapter(const YEdition& edition, YPluginInterface effect) noexcept;
