/*
 * Drives one plug-in object for a VST 2.4 host. The constructor trims the object's channel names
 * to what the host can handle before it announces any counts, then starts the object. From there
 * each call to Process brings in the song position, runs the samples through the object and sends
 * edits, MIDI and latency back out. ProcessEvents feeds MIDI in between blocks. Some hosts need
 * other treatment, which is chosen by the name they give.
 */
#include "host/YAudioPluginVSTAdapter.h"

#include <algorithm>

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "core/YVersion.h"
#include "host/YChannelTable.h"
#include "host/YVSTEditor.h"

using namespace Vst2;

namespace {

// Older hosts know one pair of channels at each end, and a second one at the inputs.
constexpr int kFirstHostWithWideBuses = 2300;

// Kdenlive's engine. It hands over one stereo input, whatever an effect asks for, and stray bytes behind it.
constexpr std::string_view kHostWithOneInput = "No Organization";

// Audacity 3.2 has one row of buttons, above the editor. Later ones have another below it.
constexpr int kLaterAudacity = 0x03030000;

constexpr int kWantedTime = kTransportChanged | kTransportPlaying | kTransportCycleActive | kAutomationWriting |
                            kAutomationReading | kPpqPosValid | kTempoValid | kBarsValid | kCyclePosValid |
                            kTimeSigValid;
// ProcessEvents asks for less than Process, since it reads neither the loop nor whether the song
// plays.
constexpr int kWantedTimeForEvents = kPpqPosValid | kTempoValid | kBarsValid | kTimeSigValid;

// The last four characters of the class identifier, the first one on top.
int GetUniqueId(const YEdition& edition) {
    // Bytes 0x41, 0x42, 0x43, 0x44 at places 12 to 15 give 0x41424344.
    int id = 0;
    for (int i = 12; i < 16; i++)
        id = id << 8 | edition.vst3ClassId[i];
    return id;
}

YSongPosition ReadTime(const VstTimeInfo& time) {
    // The host's flags say which fields it has filled in. A field without its flag becomes an
    // empty optional, so that a leftover number isn't taken for a position or a tempo.
    const auto known = [&](int flag, auto value) { return time.flags & flag ? std::optional(value) : std::nullopt; };
    return {.position = known(kPpqPosValid, time.ppqPos),
            .tempo = known(kTempoValid, time.tempo),
            .barStart = known(kBarsValid, time.barStartPos),
            .numerator = known(kTimeSigValid, time.timeSigNumerator),
            .denominator = known(kTimeSigValid, time.timeSigDenominator)};
}

YSongPosition::YLoop ReadLoop(const VstTimeInfo& time) {
    return time.flags & kCyclePosValid ? YSongPosition::YLoop::Between(time.cycleStartPos, time.cycleEndPos)
                                       : YSongPosition::YLoop();
}

// Cuts the host's flat list into buses of equal width. With 6 channels and 2 per bus, bus 1 gets
// channels 2 and 3. An incomplete last bus is left out: 5 channels make two buses. Without a list
// the whole table stays null.
template <class Sample>
YChannelTable<Sample> SortIntoBuses(Sample* const* channels, int channelCount, int channelsPerBus) {
    YChannelTable<Sample> table;
    if (channels)
        for (int bus = 0; bus < channelCount / channelsPerBus; bus++)
            table.SetBus(bus, {channels + bus * channelsPerBus, static_cast<std::size_t>(channelsPerBus)});
    return table;
}

bool DescribePin(const std::vector<YString>& names, int channel, int channelsPerBus, VstPinProperties& properties) {
    if (channel >= static_cast<int>(names.size()))
        return false;
    CopyText(names[channel].ToUtf8(), properties.label);
    properties.flags = kPinIsActive | (channelsPerBus == 2 ? kPinIsStereo : kPinUseSpeaker);
    properties.arrangementType = channelsPerBus == 2 ? kArrangementStereo : kArrangement80Music;
    return true;
}

}  // namespace

// The bases are set up before the members, so both uses of `plugin` come before it is moved into
// plugin_.
YAudioPluginVSTAdapter::YAudioPluginVSTAdapter(Dispatcher host, const YEdition& edition, YOwnedAudioPlugin plugin)
    : YPluginBase(host), YHostMessenger(*plugin, plugin->GetParameterCount()), plugin_(std::move(plugin)) {
    plugin_->host = this;
    const bool hasOneInput = hostName_ == kHostWithOneInput;
    // This has to come before SetParameterCount and SetChannels, which tell the base what is left
    // after the cuts.
    if (hasOneInput || GetHostVersion() < kFirstHostWithWideBuses)
        LimitToStereo();
    // LimitToStereo can leave two pairs of inputs, but this host brings only one.
    if (hasOneInput)
        plugin_->inputNames.resize(2);
    if (hostName_ == "Audacity" && CallHost(HostOpcode::GetVendorVersion) >= kLaterAudacity)
        plugin_->hostFrameHeight = 128;
    SetParameterCount(plugin_->GetParameterCount());
    SetChannels(static_cast<int>(plugin_->inputNames.size()), static_cast<int>(plugin_->outputNames.size()));
    SetUniqueId(GetUniqueId(edition));
    auto editor = std::make_unique<YVSTEditor>(*plugin_, *this);
    // The pointer is kept before the ownership goes to the base, because TellSize needs the
    // editor's own type.
    editor_ = editor.get();
    SetEditor(std::move(editor));
    Resume();
}

// The order matters: the editor's timer calls the plug-in object, whose threads may call this adapter.
YAudioPluginVSTAdapter::~YAudioPluginVSTAdapter() {
    SetEditor(nullptr);
    // Left to the implicit destruction, midiOutput_ would go before plugin_, as members go in
    // reverse order, while the object could still call GenerateMIDIEvent.
    plugin_.reset();
}

void YAudioPluginVSTAdapter::LimitToStereo() {
    // The buses are counted with the old width, so this must precede the change of channelsPerBus.
    // With 16 inputs at 8 per bus there are 2 buses, which keep 4 names, and the outputs keep 2.
    const std::size_t buses = plugin_->inputNames.size() / plugin_->channelsPerBus;
    plugin_->inputNames.resize(std::min(plugin_->inputNames.size(), 2 * buses));
    plugin_->outputNames.resize(std::min<std::size_t>(plugin_->outputNames.size(), 2));
    plugin_->channelsPerBus = 2;
}

void YAudioPluginVSTAdapter::Resume() {
    if (plugin_->kAcceptsMIDI)
        WantMidi();
    Start();
}

void YAudioPluginVSTAdapter::Start() {
    plugin_->Start();
    SendLatency();
}

void YAudioPluginVSTAdapter::SetSampleRate(float rate) {
    // A rate this low is ignored and the former one stays in use, also as the divisor in
    // IsOffline.
    if (rate <= kLowestRate)
        return;
    sampleRate_ = rate;
    plugin_->SetSampleRate(rate);
    Start();
}

bool YAudioPluginVSTAdapter::IsOffline(int frames) {
    const ProcessLevel level = GetProcessLevel();
    // The host's own answer counts first. Only when it doesn't know its level does the pace of the
    // blocks decide, measured in seconds of sound: 441 frames at 44100 are 0.01.
    return level == ProcessLevel::Offline || (level == ProcessLevel::Unknown && pace_.IsBouncing(frames / sampleRate_));
}

void YAudioPluginVSTAdapter::Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) {
    plugin_->isOffline = IsOffline(frames);
    BeginBlock();
    // When the object doesn't want the transport or the host has no time to give, the transport
    // keeps its last values.
    if (const VstTimeInfo* time = plugin_->wantsTransport ? GetTimeInfo(kWantedTime) : nullptr) {
        YSongPosition song = ReadTime(*time);
        song.loop = ReadLoop(*time);
        song.isPlaying = time->flags & kTransportPlaying;
        song.ApplyTo(plugin_->transport);
    }
    const int channelsPerBus = plugin_->channelsPerBus;
    const auto inputTable = SortIntoBuses(inputs, static_cast<int>(plugin_->inputNames.size()), channelsPerBus);
    const auto outputTable = SortIntoBuses(outputs, static_cast<int>(plugin_->outputNames.size()), channelsPerBus);
    plugin_->ProcessBlock(inputTable.Get(), outputTable.Get(), frames, replacing);
    // An edit that no hand holds gets a begin and an end of its own, so that the host sees a
    // complete gesture. A held one sends just the move, which opens no second gesture inside the
    // first.
    SendSound([this](int index, double position, bool isHeld) {
        if (!isHeld)
            TellBegin(index);
        TellMove(index, position);
        if (!isHeld)
            TellEnd(index);
    });
    // Comes after ProcessBlock, so that what the object has generated for this block goes out with
    // it.
    SendMIDI();
    SendLatency();
}

void YAudioPluginVSTAdapter::ProcessEvents(std::span<const VstEvent* const> events) {
    if (events.empty())
        return;
    plugin_->isOffline = IsOffline(0);
    if (const VstTimeInfo* time = GetTimeInfo(kWantedTimeForEvents))
        ReadTime(*time).ApplyTo(plugin_->transport);
    // Events that aren't MIDI give null here and are skipped.
    for (const VstEvent* event : events)
        if (const VstMidiEvent* midi = AsMidiEvent(event))
            plugin_->ProcessMIDIEvent(midi->deltaFrames, midi->midiData);
}

// Qtractor 0.9 sets all that a restored state has set before: then a multiparameter mustn't move its targets again.
void YAudioPluginVSTAdapter::SetParameter(int index, float value) { ChangeByHost(index, value); }

bool YAudioPluginVSTAdapter::SetParameterText(int index, const char* text) {
    // In VST 2, a null text only asks whether texts can be converted at all.
    if (!text)
        return true;
    const std::optional<double> position = plugin_->ParseParameterValueName(index, YString(text));
    // A text that can't be read leaves the parameter as it is and answers false.
    if (position)
        plugin_->SetParameter(index, *position);
    return position.has_value();
}

// Ardour 7 crashes when it hears of a hand on a slider whose automation is in "Touch".
static bool KnowsHands(std::string_view host) { return !host.starts_with("Ardour"); }

// Only begins and ends are held back from such hosts; TellMove still sends them the values.
void YAudioPluginVSTAdapter::TellBegin(int index) {
    if (KnowsHands(hostName_))
        YPluginBase::BeginEdit(index);
}

void YAudioPluginVSTAdapter::TellEnd(int index) {
    if (KnowsHands(hostName_))
        YPluginBase::EndEdit(index);
}

// Qtractor only looks whether a parameter has changed. An edit counts for it, also one that moves nothing.
void YAudioPluginVSTAdapter::TellChange() {
    UpdateDisplay();
    if (hostName_ != "Qtractor")
        return;
    TellBegin(0);
    TellMove(0, plugin_->GetParameter(0));
    TellEnd(0);
}

// Hosts that agree don't tell the new size afterwards.
void YAudioPluginVSTAdapter::TellSize(YAudioPluginEditor::Size size) {
    // The host is asked first, and its answer goes to the editor along with the size. While the
    // editor is closed, nobody is asked.
    if (plugin_->IsEditorOpen())
        editor_->Resize(size, SizeWindow(size.width, size.height));
}

void YAudioPluginVSTAdapter::SendMIDI() {
    // Cleared before the next use rather than after sending, so the events remain intact after
    // SendEvents has returned.
    midiBlock_.Clear();
    midiOutput_.Take([this](const YMIDIOutput::YMessage& message) { midiBlock_.Add(message.offset, message.bytes); });
    if (midiBlock_.GetCount() > 0)
        SendEvents(midiBlock_);
}

bool YAudioPluginVSTAdapter::LoadState(std::span<const std::byte> state) {
    YHostMessenger::LoadState(state);
    // The loaded values may bring another latency.
    SendLatency();
    return true;
}

// Leaves the lowest byte free: 0x010203 would become 0x01020300.
int YAudioPluginVSTAdapter::GetVendorVersion() { return kVersionNumber << 8; }

int YAudioPluginVSTAdapter::CanDo(std::string_view what) {
    // Hosts read 1 as yes, -1 as no and 0 as "don't know". So "bypass" gets a clear no, while a
    // question that isn't listed gets 0.
    const auto isOneOf = [what](auto... names) { return ((what == names) || ...); };
    if (isOneOf("receiveVstEvents", "receiveVstEvent", "receiveVstMidiEvents", "receiveVstMidiEvent"))
        return plugin_->kAcceptsMIDI ? 1 : -1;
    if (isOneOf("sendVstEvents", "sendVstEvent", "sendVstMidiEvents", "sendVstMidiEvent"))
        return plugin_->kSendsMIDI ? 1 : -1;
    if (isOneOf("plugAsChannelInsert", "canMono", "plugAsSend", "receiveVstTimeInfo"))
        return 1;
    return what == "bypass" ? -1 : 0;
}

bool YAudioPluginVSTAdapter::GetInputProperties(int channel, VstPinProperties& properties) {
    return DescribePin(plugin_->inputNames, channel, plugin_->channelsPerBus, properties);
}

bool YAudioPluginVSTAdapter::GetOutputProperties(int channel, VstPinProperties& properties) {
    return DescribePin(plugin_->outputNames, channel, plugin_->channelsPerBus, properties);
}

bool YAudioPluginVSTAdapter::SetSpeakerArrangement(const VstSpeakerArrangement* input,
                                                   const VstSpeakerArrangement* output) {
    const auto asksTooMuch = [](const VstSpeakerArrangement* wish, const std::vector<YString>& names) {
        return wish && (wish->numChannels < 0 || wish->numChannels > static_cast<int>(names.size()));
    };
    // Both wishes are checked before anything changes, so a refusal leaves the present counts
    // alone. A null arrangement is no wish and passes.
    if (asksTooMuch(input, plugin_->inputNames) || asksTooMuch(output, plugin_->outputNames))
        return false;
    // A wish may cover several buses, but the counts passed on stay within the width of one. With
    // 2 channels per bus, 4 inputs become 2; 0 outputs become 1. Without a wish the inputs get -1
    // and the outputs 1.
    const int inputs = input ? std::min(input->numChannels, plugin_->channelsPerBus) : -1;
    const int outputs = output ? std::clamp(output->numChannels, 1, plugin_->channelsPerBus) : 1;
    plugin_->SetChannelCounts(inputs, outputs);
    SendLatency();
    return true;
}

AEffect* YCreateVSTAdapter(Dispatcher host, const YEdition& edition, YPluginInterface effect) noexcept try {
    if (!host || host(nullptr, static_cast<int>(HostOpcode::Version), 0, 0, nullptr, 0) == 0)
        return nullptr;
    return (new YAudioPluginVSTAdapter(host, edition, YCreateAudioPlugin(edition, effect)))->Record();
} catch (...) {
    // No exception may pass into the host. The report rethrows the present one to read its
    // message, so it has to be called inside this handler.
    YReportFailedCreation(edition);
    return nullptr;
}
