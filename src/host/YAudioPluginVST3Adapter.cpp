#include "host/YAudioPluginVST3Adapter.h"

#include <bit>
#include <cmath>

#include "host/YChannelTable.h"
#include "host/YSongPosition.h"
#include "host/YVST3View.h"
#include "io/YUnit.h"
#include "platform/vst3/YProcessReaders.h"

using namespace Vst3;

namespace {

constexpr int kEventLoopInterval = 50;  // ms
constexpr int kMIDIChannels = 16;

// What hosts read of each MIDI controller. Ardour 8 hands it back each time it has read all values, and when a project
// opens. That mustn't move anything, while a real 0 must. So it lies below the finest step that MIDI can send, 1/16383,
// and is exact as a float: else it would count as changed at each reading.
constexpr double kUnplayed = 0x1p-20;
constexpr double kLowestPlayed = 0x1p-16;

int CountChannels(std::span<const SpeakerArrangement> arrangements) {
    int most = 0;
    for (const SpeakerArrangement arrangement : arrangements)
        most = std::max(most, std::popcount(arrangement));
    return most;
}

// Each bus becomes what is asked, or what comes nearest. Only a side chain may be left out. Ardour asks for the right
// side alone where nothing feeds the left one, but hands over both. On a mono track Ardour 9 asks for no channel at
// all: then `usual` counts.
void Rearrange(std::vector<YBus>& buses, std::span<const SpeakerArrangement> wishes, int mostChannels,
               SpeakerArrangement usual) {
    for (std::size_t i = 0; i < std::min(buses.size(), wishes.size()); i++) {
        const SpeakerArrangement wish = wishes[i] == kRight ? kStereo : wishes[i];
        if (std::popcount(wish) > mostChannels)
            buses[i].arrangement = mostChannels == 2 ? kStereo : k80Music;
        else
            buses[i].arrangement = wish == kEmptyArrangement && buses[i].type == BusType::Main ? usual : wish;
    }
}

std::vector<SpeakerArrangement> GetArrangements(const std::vector<YBus>& buses) {
    std::vector<SpeakerArrangement> arrangements;
    for (const YBus& bus : buses)
        arrangements.push_back(bus.arrangement);
    return arrangements;
}

// Of an input no more channels than were agreed, if any were: Ardour hands over a silent right side with a mono track.
template <class Sample>
YChannelTable<Sample> ReadBuses(const AudioBusBuffers* buses, int count, std::span<const YBus> agreed = {}) {
    YChannelTable<Sample> table;
    for (int i = 0; buses && i < count; i++) {
        int channels = buses[i].numChannels;
        if (i < std::ssize(agreed) && agreed[i].arrangement != kEmptyArrangement)
            channels = std::min(channels, agreed[i].ChannelCount());
        if (buses[i].channelBuffers32 && channels > 0)
            table.SetBus(i, {buses[i].channelBuffers32, static_cast<std::size_t>(channels)});
    }
    return table;
}

// The format knows notes only.
std::optional<Event> MakeNoteEvent(const YMIDIOutput::YMessage& message) {
    const auto [status, pitch, velocity] = message.bytes;
    const auto channel = static_cast<std::int16_t>(status & 0x0F);
    Event event{.sampleOffset = message.offset};
    switch (status & 0xF0) {
        case 0x90:
            event.type = EventType::NoteOn;
            event.noteOn = {.channel = channel, .pitch = pitch, .velocity = velocity / 127.0f, .noteId = -1};
            return event;
        case 0x80:
            event.type = EventType::NoteOff;
            event.noteOff = {.channel = channel, .pitch = pitch, .velocity = velocity / 127.0f, .noteId = -1};
            return event;
        default:
            return {};
    }
}

}  // namespace

YAudioPluginVST3Adapter::YAudioPluginVST3Adapter(YOwnedAudioPlugin plugin)
    : YHostMessenger(*plugin, plugin->GetParameterCount() + 1), plugin_(std::move(plugin)) {
    plugin_->host = this;
}

// Threads of the plug-in object may call this adapter until that object has ended.
YAudioPluginVST3Adapter::~YAudioPluginVST3Adapter() {
    latencyThread_.Stop();
    eventLoop_.Stop();
    plugin_.reset();
}

bool YAudioPluginVST3Adapter::Initialize(FUnknown* context) {
    AddBuses();
    AddParameters();
    plugin_->SetChannelCounts(2, 2);
    plugin_->SetSampleRate(44100);
    Start();
    SetEventLoop(eventLoop_.Start(Query<IRunLoop>(context).Get(), -1, kEventLoopInterval, [this] { SendToHost(); }));
    if (!HasEventLoop())
        latencyThread_.Start();
    return true;
}

void YAudioPluginVST3Adapter::Terminate() {
    if (const YRef view{view_})
        view->removed();
    latencyThread_.Stop();
    SetEventLoop(false);
    eventLoop_.Stop();
}

void YAudioPluginVST3Adapter::AddBuses() {
    const int inputs = static_cast<int>(plugin_->inputNames.size()) / plugin_->channelsPerBus;
    Buses().AddAudio(BusDirection::Input, u"Stereo In", kStereo);
    for (int i = 1; i < inputs; i++) {
        const YString name = inputs == 2 ? YString(u"Sidechain") : YFormat(u"Sidechain {0}", i);
        Buses().AddAudio(BusDirection::Input, std::u16string(name), kStereo, BusType::Aux, 0);
    }
    Buses().AddAudio(BusDirection::Output, u"Stereo Out", kStereo);
    if (plugin_->kAcceptsMIDI)
        Buses().AddEvents(BusDirection::Input, u"Midi In", kMIDIChannels);
    if (plugin_->kSendsMIDI)
        Buses().AddEvents(BusDirection::Output, u"Midi Out", kMIDIChannels);
}

void YAudioPluginVST3Adapter::AddParameters() {
    for (int i = 0; i < plugin_->GetParameterCount(); i++) {
        const bool isSwitch = plugin_->GetParameterType(i) == YAudioPluginAutomation::Type::Switch;
        Parameters().Add(i, plugin_->GetParameterID(i), isSwitch, plugin_->GetParameterDefaultValue(i), kCanAutomate);
    }
    Parameters().Add(kBypass, u"Bypass", 1, 0, kCanAutomate | kIsBypass);
    for (int i = 0; i < kMidiControllerCount; i++)
        Parameters().Add(kFirstController + i, YFormat(u"Controller {0}", i + 1), 0, kUnplayed, 0);
}

// The host asks for the latency by itself after each set-up.
void YAudioPluginVST3Adapter::Start() {
    plugin_->Start();
    ForgetLatency();
}

void YAudioPluginVST3Adapter::SetupProcessing(const ProcessSetup& setup) {
    if (setup.sampleRate <= kLowestRate)
        return;
    plugin_->SetSampleRate(std::floor(setup.sampleRate + 0.5));
    Start();
}

void YAudioPluginVST3Adapter::SetActive(bool on) {
    if (on)
        Start();
}

// Audacity 4 calls nothing else when somebody switches an effect off and on.
void YAudioPluginVST3Adapter::SetProcessing(bool on) {
    if (!on)
        plugin_->Pause();
}

void YAudioPluginVST3Adapter::RequestArrangements(std::span<const SpeakerArrangement> inputs,
                                                  std::span<const SpeakerArrangement> outputs) {
    std::vector<YBus>& inputBuses = Buses().Get(MediaType::Audio, BusDirection::Input);
    std::vector<YBus>& outputBuses = Buses().Get(MediaType::Audio, BusDirection::Output);
    Rearrange(inputBuses, inputs, plugin_->channelsPerBus, kMono);  // as Ardour 7 asks for mono tracks
    Rearrange(outputBuses, outputs, plugin_->channelsPerBus, kStereo);
    plugin_->SetChannelCounts(CountChannels(GetArrangements(inputBuses)), CountChannels(GetArrangements(outputBuses)));
}

bool YAudioPluginVST3Adapter::IsPluginParameter(std::uint32_t id) const {
    return id < static_cast<std::uint32_t>(plugin_->GetParameterCount());
}

std::uint32_t YAudioPluginVST3Adapter::GetId(int index) const { return IsPluginParameter(index) ? index : kBypass; }

int YAudioPluginVST3Adapter::GetIndex(std::uint32_t id) const {
    return id == kBypass ? plugin_->GetParameterCount() : static_cast<int>(id);
}

// Ardour 7 bounces with what has just played. Each bounce begins from silence, so that all of them sound alike.
void YAudioPluginVST3Adapter::BeginProcess(ProcessMode mode, bool hasSound) {
    const bool isOffline = mode == ProcessMode::Offline;
    if (!plugin_->isOffline.Exchange(isOffline) && isOffline)
        plugin_->Start();
    hasSound_ = hasSound;
}

void YAudioPluginVST3Adapter::ChangeParameter(std::uint32_t id, double value) {
    const double time = plugin_->transport.position;
    if (id < kFirstController || id == kBypass)
        hasSound_ ? ChangeByBlock(GetIndex(id), value) : ChangeByHost(GetIndex(id), value);
    else if (value > 0 && value < kLowestPlayed)
        return;  // the host hands back what it has read
    else if (id == kFirstController + kPitchBend)
        plugin_->ProcessPitchBend(0, time, 0, 2 * value - 1);
    else
        plugin_->ProcessMIDIController(0, time, 0, static_cast<int>(id - kFirstController), value);
}

void YAudioPluginVST3Adapter::Process(const ProcessData& data) {
    BeginBlock();
    if (data.processContext && plugin_->wantsTransport)
        ReadTransport(*data.processContext);
    VisitEvents(data.inputEvents, [this](const Event& event) { PlayEvent(event); });
    const auto inputs =
        ReadBuses<const float>(data.inputs, data.numInputs, Buses().Get(MediaType::Audio, BusDirection::Input));
    const auto outputs = ReadBuses<float>(data.outputs, data.numOutputs);
    plugin_->ProcessBlock(inputs.Get(), outputs.Get(), data.numSamples, true);
    SendWithBlock(data);
    hasAudioThread_ = hasAudioThread_ || !IsGuiThread();
    if (!IsGuiThread() || !hasAudioThread_)  // else Ardour 7 bounces, and would lose the end by another latency
        SendLatencyWithoutEventLoop();
}

void YAudioPluginVST3Adapter::ReadTransport(const ProcessContext& context) {
    const auto known = [&](ContextState flag, auto value) {
        return context.state & flag ? std::optional(value) : std::nullopt;
    };
    const bool loops = context.state & kCycleActive && context.state & kCycleValid;
    const YSongPosition song{.position = known(kProjectTimeMusicValid, context.projectTimeMusic),
                             .tempo = known(kTempoValid, context.tempo),
                             .barStart = known(kBarPositionValid, context.barPositionMusic),
                             .numerator = known(kTimeSigValid, context.timeSigNumerator),
                             .denominator = known(kTimeSigValid, context.timeSigDenominator),
                             .loop = loops
                                         ? YSongPosition::YLoop::Between(context.cycleStartMusic, context.cycleEndMusic)
                                         : YSongPosition::YLoop(),
                             .isPlaying = (context.state & kPlaying) != 0};
    song.ApplyTo(plugin_->transport);
}

void YAudioPluginVST3Adapter::PlayEvent(const Event& event) {
    const YMIDIState& transport = plugin_->transport;
    const double time = plugin_->wantsTransport
                            ? event.sampleOffset * transport.tempo / (plugin_->sampleRate * 60) + transport.position
                            : 0;
    const auto playNote = [&](int channel, int pitch, float velocity, bool isOn) {
        plugin_->ProcessNotePerform({.offset = event.sampleOffset,
                                     .time = time,
                                     .channel = channel,
                                     .note = pitch,
                                     .velocity = velocity >= 0 ? std::min(velocity, 1.0f) : 0,  // also for no number
                                     .isOn = isOn});
    };
    if (event.type == EventType::NoteOn)
        playNote(event.noteOn.channel, event.noteOn.pitch, event.noteOn.velocity, true);
    else if (event.type == EventType::NoteOff)
        playNote(event.noteOff.channel, event.noteOff.pitch, event.noteOff.velocity, false);
    else if (event.type == EventType::Data && event.data.bytes)
        plugin_->ProcessMIDIEvent(event.sampleOffset, {event.data.bytes, event.data.size});
}

void YAudioPluginVST3Adapter::SendWithBlock(const ProcessData& data) {
    if (IParameterChanges* changes = data.outputParameterChanges)
        SendSound([&](int index, double position, bool) {
            const std::uint32_t id = GetId(index);
            std::int32_t place = 0;
            if (IParamValueQueue* queue = changes->addParameterData(id, place))
                queue->addPoint(0, position, place);
        });
    midiOutput_.Take([&](const YMIDIOutput::YMessage& message) {
        std::optional<Event> event = MakeNoteEvent(message);
        if (event && data.outputEvents)
            data.outputEvents->addEvent(*event);
    });
}

IPlugView* YAudioPluginVST3Adapter::CreateView() { return new YVST3View(*this); }

bool YAudioPluginVST3Adapter::ForgetView(const YPlugView& view) {
    const bool isShown = view_ == &view;
    if (isShown)
        view_ = nullptr;
    return isShown;
}

void YAudioPluginVST3Adapter::TellSize(YAudioPluginEditor::Size size) {
    if (view_)
        view_->RequestSize({size.width, size.height});
}

std::uint32_t YAudioPluginVST3Adapter::GetTailSamples() {
    const int tail = plugin_->GetTailSamples();
    return tail < 0 ? kInfiniteTail : tail;
}

bool YAudioPluginVST3Adapter::LoadState(std::span<const std::byte> state) {
    YHostMessenger::LoadState(state);
    SendLatencyWithoutEventLoop();
    return true;
}

// Audacity doesn't know SetDirty, but stores the state after an edit, and asks to save the project if a value has
// changed by more than 0.00001. This edit moves nothing. Its first value isn't kUnplayed, as hosts have read that.
void YAudioPluginVST3Adapter::TellChange() {
    if (SetDirty())
        return;
    isMarked_ = !isMarked_;
    YPluginBase::BeginEdit(kFirstController);
    PerformEdit(kFirstController, isMarked_ ? 0.9 * kLowestPlayed : kUnplayed);
    YPluginBase::EndEdit(kFirstController);
}

// Ardour 7 loads its presets, and analyses effects, under a lock that it also takes when it hears of a new latency. So
// without idle calls another thread tells it first, and this one only if nothing has held up the other.
void YAudioPluginVST3Adapter::TellLatency() {
    if (GetsIdleCalls() || IsInForkedProcess() || latencyThread_.Call())
        RestartComponent(kLatencyChanged);
}

// Ardour 7, Audacity 3.2, JUCE before 8.0.2 and pedalboard offer a loop only to an open editor. Those with a single
// thread, as Python's libraries, must hear of a new latency within their call, and keep for a loop that never runs what
// other threads say.
void YAudioPluginVST3Adapter::SendLatencyWithoutEventLoop() {
    if (GetsIdleCalls())
        return;
    if (IsGuiThread() || IsInForkedProcess())  // a forked process has only this thread
        SendLatency();
    else if (TakeNewLatency())
        latencyThread_.Wake();
}

double YAudioPluginVST3Adapter::GetParameter(std::uint32_t id) {
    if (id == kBypass)
        return plugin_->bypass;
    return IsPluginParameter(id) ? ReadParameter(static_cast<int>(id)) : kUnplayed;
}

void YAudioPluginVST3Adapter::SetParameter(std::uint32_t id, double value) {
    if (id != kBypass && !IsPluginParameter(id))
        return;
    ChangeByWindow(GetIndex(id), value);
    plugin_->UpdateLatency();
    if (!GetsIdleCalls() && IsGuiThread())
        SendToHost();
}

std::u16string YAudioPluginVST3Adapter::GetParameterText(std::uint32_t id, double value) {
    if (id == kBypass)
        return value > 0.5 ? u"On" : u"Off";
    return std::u16string(plugin_->GetParameterValueNameFrom01(static_cast<int>(id), value));
}

std::optional<double> YAudioPluginVST3Adapter::ParseParameterText(std::uint32_t id, std::u16string_view text) {
    if (id == kBypass)
        return YReadSwitch(YString(text));
    return plugin_->ParseParameterValueName(static_cast<int>(id), YString(text));
}

std::optional<std::uint32_t> YAudioPluginVST3Adapter::GetControllerParameter(int controller) {
    return kFirstController + controller;
}

FUnknown* YCreateVST3Adapter(const YEdition& edition, YPluginInterface effect) noexcept try {
    return static_cast<IComponent*>(new YAudioPluginVST3Adapter(YCreateAudioPlugin(edition, effect)));
} catch (...) {
    YReportFailedCreation(edition);
    return nullptr;
}
