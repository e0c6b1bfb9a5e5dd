#pragma once

#include <atomic>
#include <thread>

#include "host/YCreateAudioPlugin.h"
#include "host/YMIDIOutput.h"
#include "host/YPendingEdits.h"
#include "platform/vst3/YPluginBase.h"
#include "platform/vst3/YRunLoopClient.h"

// The plug-in object as a VST 3 effect. Hosts see its parameters under their numbers in the plug-in object's list, then
// the bypass, then one parameter for each MIDI controller, since the format has no messages for them.
class YAudioPluginVST3Adapter final : public Vst3::YPluginBase, public YAudioPluginAdapter {
public:
    static constexpr std::uint32_t kBypass = 0x7FFF;
    static constexpr std::uint32_t kFirstController = 10000;

    explicit YAudioPluginVST3Adapter(YOwnedAudioPlugin plugin);

    // What the plug-in object tells its host. It goes out with the next block or from the host's event loop: hosts
    // listen to edits and to a new latency on their GUI thread only.
    void SendAutomation(int index, double position) override;
    void SendBypassAutomation(bool bypass) override { SendAutomation(plugin_->GetParameterCount(), bypass); }
    void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) override { midiOutput_.Add(offset, message); }
    void ReportLatency() override { latencyChanged_ = true; }
    void BeginEdit(int) override {}
    void EndEdit(int) override {}
    void ChangeEditorSize(int, int) override {}  // there is no editor

private:
    ~YAudioPluginVST3Adapter() override;

    bool Initialize(Vst3::FUnknown* context) override;
    void Terminate() override;
    void SetupProcessing(const Vst3::ProcessSetup& setup) override;
    void SetActive(bool on) override;
    void RequestArrangements(std::span<const Vst3::SpeakerArrangement> inputs,
                             std::span<const Vst3::SpeakerArrangement> outputs) override;

    void ChangeParameter(std::uint32_t id, double value) override;
    void Process(const Vst3::ProcessData& data) override;
    std::uint32_t GetLatencySamples() override { return plugin_->GetTotalLatency(); }
    std::uint32_t GetTailSamples() override;

    std::vector<std::byte> SaveState() override;
    bool LoadState(std::span<const std::byte> state) override;

    double GetParameter(std::uint32_t id) override;
    void SetParameter(std::uint32_t id, double value) override;
    std::u16string GetParameterText(std::uint32_t id, double value) override;
    std::optional<double> ParseParameterText(std::uint32_t id, std::u16string_view text) override;
    std::optional<std::uint32_t> GetControllerParameter(int controller) override;

    void AddBuses();
    void AddParameters();
    void Start();
    void MoveParameter(std::uint32_t id, double value);  // any thread
    bool IsPluginParameter(std::uint32_t id) const;
    std::uint32_t GetId(int index) const;  // of an edit
    void ReadTransport(const Vst3::ProcessContext& context);
    void PlayEvent(const Vst3::Event& event);
    void SendToHost();  // on the host's GUI thread
    void SendWithBlock(const Vst3::ProcessData& data);

    YOwnedAudioPlugin plugin_;
    // The last place is the bypass. A host records what its user does, so that never goes out with a block.
    YPendingEdits userEdits_;
    YPendingEdits soundEdits_;
    YMIDIOutput midiOutput_;
    YRelaxed<bool> latencyChanged_ = false;
    bool sending_ = false;  // an edit to the host; GUI thread
    std::atomic<std::thread::id> guiThread_;
    YRelaxed<bool> hasEventLoop_ = false;
    Vst3::YRunLoopClient eventLoop_;
};

// With one reference for the caller. Null when there can be no plug-in; the error stream says why.
Vst3::FUnknown* YCreateVST3Adapter(const YEdition& edition, YPluginInterface effect) noexcept;
