/*
 * Translates the host's calls about buses, state, processing, parameters and the editor into the
 * plug-in's own operations. Arguments are checked first, then the operation runs inside Guard,
 * which turns exceptions and refusals into a result code. Answers about buses and parameters come
 * from buses_ and parameters_, which are emptied when initializing fails and on terminate. In the
 * other direction, edits go to the host through the handler, which is shared under handlerLock_.
 */
#include "platform/vst3/YPluginBase.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>

#include "platform/vst2/LibraryEnd.h"
#include "platform/vst3/Text.h"
#include "platform/vst3/YProcessReaders.h"

namespace Vst3 {
namespace {

// Nothing that an operation throws may reach the host.
template <class Operation>
tresult Guard(Operation operation) try {
    // After the library's end the operation isn't even started. Operations without an answer of
    // their own are written with ", true" behind them, so that finishing counts as success.
    return !LibraryEnd::HasCome() && operation() ? kResultOk : kResultFalse;
} catch (...) {
    return kResultFalse;
}

// The test comes first because clamp would pass NaN through. Infinity becomes 0 too, not 1.
double Normalized(double value) { return std::isfinite(value) ? std::clamp(value, 0.0, 1.0) : 0; }

// The pointer doesn't tell the size of the field; every caller must give one of 256 / 2 = 128
// characters, which CopyText fills completely.
void Write(char16_t* field, std::u16string_view text) { CopyText(text, std::span(field, sizeof(String128) / 2)); }

// Stops after 127 characters even without a terminating zero. The view points into the caller's
// text and must not outlive it.
std::u16string_view Read(const char16_t* text) {
    constexpr std::size_t kLongest = sizeof(String128) / 2 - 1;
    std::size_t length = 0;
    while (length < kLongest && text[length])
        length++;
    return {text, length};
}

// Everything from the present position on, in whatever pieces the host delivers it.
std::vector<std::byte> ReadAll(IBStream& stream) {
    constexpr std::int32_t kPiece = 4096;
    std::vector<std::byte> bytes;
    for (;;) {
        const std::size_t size = bytes.size();
        bytes.resize(size + kPiece);
        std::int32_t done = 0;
        // The result code isn't used; the count alone decides. 5000 bytes may come as 4096, then
        // 904, and a third read with 0 ends the loop.
        stream.read(bytes.data() + size, kPiece, &done);
        // A negative count, or one above the piece, would otherwise give a wrong size to the
        // vector.
        bytes.resize(size + std::clamp(done, 0, kPiece));
        if (bytes.size() == size)
            return bytes;
    }
}

bool WriteAll(IBStream& stream, std::vector<std::byte>& bytes) {
    for (std::size_t written = 0; written < bytes.size();) {
        const std::size_t left = bytes.size() - written;
        // The interface counts in 32 bits, so at most 2^30 bytes go out at once.
        const auto piece = static_cast<std::int32_t>(std::min<std::size_t>(left, 1 << 30));
        std::int32_t done = piece;  // some hosts don't say
        // A count of 0 would repeat the same piece for ever, and one above the piece would skip
        // bytes, so both end the writing as failed.
        if (stream.write(bytes.data() + written, piece, &done) != kResultOk || done <= 0 || done > piece)
            return false;
        written += done;
    }
    return true;
}

// Compares only the buses the host named: a wish for one bus can match a plug-in with two, and an
// empty wish matches always.
bool SameArrangements(std::span<const SpeakerArrangement> wish, const std::vector<YBus>& buses) {
    return wish.size() <= buses.size() &&
           std::ranges::equal(wish, std::span(buses).first(wish.size()), {}, {}, &YBus::arrangement);
}

}  // namespace

tresult YPluginBase::initialize(FUnknown* context) {
    if (initialized_)
        return kResultOk;
    // Buses or parameters that a failed Initialize had already added are removed below, so that
    // another attempt starts with empty lists.
    initialized_ = Guard([&] { return Initialize(context); }) == kResultOk;
    if (initialized_)
        return kResultOk;
    buses_.Clear();
    parameters_.Clear();
    return kResultFalse;
}

tresult YPluginBase::terminate() {
    // The flag is cleared before anything else, so a second terminate, or one without initialize,
    // does nothing.
    if (!std::exchange(initialized_, false))
        return kResultOk;
    if (!IsInForkedProcess())
        Guard([&] { return Terminate(), true; });
    buses_.Clear();
    parameters_.Clear();
    return setComponentHandler(nullptr);
}

// Counts through Find, which answers null for an unknown media type or direction; the host then
// gets 0.
std::int32_t YPluginBase::getBusCount(MediaType type, BusDirection direction) {
    int count = 0;
    while (buses_.Find(type, direction, count))
        count++;
    return count;
}

tresult YPluginBase::getBusInfo(MediaType type, BusDirection direction, std::int32_t index, BusInfo& info) {
    const YBus* bus = buses_.Find(type, direction, index);
    if (!bus)
        return kInvalidArgument;
    info = {.mediaType = type, .direction = direction, .channelCount = bus->ChannelCount(), .busType = bus->type};
    if (info.channelCount == 0)  // left out, but it can come back, and Ardour 9 makes only as much room for regions
        info.channelCount = std::popcount(kStereo);
    info.flags = bus->flags;
    Write(info.name, bus->name);
    return kResultOk;
}

tresult YPluginBase::activateBus(MediaType type, BusDirection direction, std::int32_t index, TBool on) {
    YBus* bus = buses_.Find(type, direction, index);
    if (!bus)
        return kInvalidArgument;
    // Only noted here; the plug-in isn't told.
    bus->active = on;
    return kResultOk;
}

tresult YPluginBase::setActive(TBool on) {
    return Guard([&] { return SetActive(on), true; });
}

// A stream that was read to its end already brings no bytes; then everything stays as it is.
tresult YPluginBase::setState(IBStream* stream) {
    if (!stream)
        return kInvalidArgument;
    return Guard([&] {
        const std::vector<std::byte> state = ReadAll(*stream);
        return !state.empty() && LoadState(state);
    });
}

tresult YPluginBase::getState(IBStream* stream) {
    if (!stream)
        return kInvalidArgument;
    return Guard([&] {
        std::vector<std::byte> state = SaveState();
        // An empty state counts as a failure here, just as setState refuses a stream without
        // bytes.
        return !state.empty() && WriteAll(*stream, state);
    });
}

tresult YPluginBase::setBusArrangements(SpeakerArrangement* inputs, std::int32_t numIns, SpeakerArrangement* outputs,
                                        std::int32_t numOuts) {
    // Counts are checked before the spans are made, because a negative one would turn into a huge
    // size.
    if (numIns < 0 || numOuts < 0 || (numIns > 0 && !inputs) || (numOuts > 0 && !outputs))
        return kInvalidArgument;
    if (numIns > getBusCount(MediaType::Audio, BusDirection::Input) ||
        numOuts > getBusCount(MediaType::Audio, BusDirection::Output))
        return kResultFalse;
    const std::span<const SpeakerArrangement> inputWish(inputs, numIns), outputWish(outputs, numOuts);
    return Guard([&] {
        // The plug-in may choose something else than the wish. The answer therefore comes from the
        // buses as they are afterwards, and on kResultFalse the host can ask for them with
        // getBusArrangement.
        RequestArrangements(inputWish, outputWish);
        return SameArrangements(inputWish, buses_.Get(MediaType::Audio, BusDirection::Input)) &&
               SameArrangements(outputWish, buses_.Get(MediaType::Audio, BusDirection::Output));
    });
}

tresult YPluginBase::getBusArrangement(BusDirection direction, std::int32_t index, SpeakerArrangement& arrangement) {
    const YBus* bus = buses_.Find(MediaType::Audio, direction, index);
    if (!bus)
        return kInvalidArgument;
    arrangement = bus->arrangement;
    return kResultOk;
}

tresult YPluginBase::canProcessSampleSize(SampleSize size) {
    return size == SampleSize::Bits32 ? kResultTrue : kResultFalse;
}

std::uint32_t YPluginBase::getLatencySamples() {
    std::uint32_t samples = 0;
    // If the operation throws, the value set above remains, so the host gets a latency of 0.
    Guard([&] { return samples = GetLatencySamples(), true; });
    return samples;
}

std::uint32_t YPluginBase::getTailSamples() {
    std::uint32_t samples = kNoTail;
    Guard([&] { return samples = GetTailSamples(), true; });
    return samples;
}

tresult YPluginBase::setupProcessing(ProcessSetup& setup) {
    // The comparison with 0 wouldn't catch NaN, hence isfinite.
    if (setup.symbolicSampleSize != SampleSize::Bits32 || !std::isfinite(setup.sampleRate) || setup.sampleRate <= 0)
        return kResultFalse;
    return Guard([&] { return SetupProcessing(setup), true; });
}

tresult YPluginBase::setProcessing(TBool on) {
    return Guard([&] { return SetProcessing(on), true; });
}

// Always answers kResultOk: hosts switch a plug-in off that fails for one block.
tresult YPluginBase::process(ProcessData& data) {
    // Done before the guarded part, so that no output keeps a stale mark of silence even when
    // processing fails.
    if (data.outputs)
        for (int i = 0; i < data.numOutputs; i++)
            data.outputs[i].silenceFlags = 0;
    Guard([&] {
        BeginProcess(data.processMode, data.numSamples > 0);
        VisitLastPoints(data.inputParameterChanges, [&](std::uint32_t id, double value) {
            // Changes for identifiers that were never added are dropped, and the others reach the
            // plug-in within 0 to 1. They are applied before Process, so the block already runs
            // with them.
            if (parameters_.Find(id))
                ChangeParameter(id, Normalized(value));
        });
        // A block of 0 samples still delivers its parameter changes above, but no audio is
        // processed.
        if (data.numSamples > 0 && data.symbolicSampleSize == SampleSize::Bits32)
            Process(data);
        return true;
    });
    return kResultOk;
}

tresult YPluginBase::getParameterInfo(std::int32_t index, ParameterInfo& info) {
    const ParameterInfo* found = parameters_.At(index);
    if (!found)
        return kInvalidArgument;
    info = *found;
    return kResultOk;
}

tresult YPluginBase::getParamStringByValue(std::uint32_t id, double value, char16_t* text) {
    if (!text || !parameters_.Find(id))
        return kInvalidArgument;
    text[0] = 0;  // stays when the text can't be made
    return Guard([&] { return Write(text, GetParameterText(id, Normalized(value))), true; });
}

tresult YPluginBase::getParamValueByString(std::uint32_t id, char16_t* text, double& value) {
    if (!text || !parameters_.Find(id))
        return kInvalidArgument;
    return Guard([&] {
        const std::optional<double> parsed = ParseParameterText(id, Read(text));
        // The caller's value is kept when the text can't be read as a number for this parameter.
        value = parsed ? Normalized(*parsed) : value;
        return parsed.has_value();
    });
}

double YPluginBase::getParamNormalized(std::uint32_t id) {
    // Also the answer for an unknown identifier, as there is no result code to tell it.
    double value = 0;
    if (parameters_.Find(id))
        Guard([&] { return value = GetParameter(id), true; });
    return value;
}

tresult YPluginBase::setParamNormalized(std::uint32_t id, double value) {
    if (!std::isfinite(value) || !parameters_.Find(id))
        return kInvalidArgument;
    return Guard([&] { return SetParameter(id, Normalized(value)), true; });
}

tresult YPluginBase::setComponentHandler(IComponentHandler* handler) {
    // Made before the guard and so destroyed after it: the old handler is released once the lock
    // is free. Its release can run code of the host, which must not happen under the lock.
    YRef before(handler);
    const std::lock_guard guard(handlerLock_);
    std::swap(handler_, before);
    return kResultOk;
}

IPlugView* YPluginBase::createView(const char* name) {
    IPlugView* view = nullptr;
    if (name && std::string_view(name) == kEditorViewName)
        Guard([&] { return view = CreateView(), true; });
    // Null for any other name, and also when the editor can't be made.
    return view;
}

tresult YPluginBase::getUnitInfo(std::int32_t index, UnitInfo& info) {
    // Every parameter lies in the root unit, the only one there is.
    if (index != 0)
        return kInvalidArgument;
    info = {.id = kRootUnit, .parentUnitId = kNoParentUnit, .name = u"Root", .programListId = kNoProgramList};
    return kResultOk;
}

tresult YPluginBase::getMidiControllerAssignment(std::int32_t bus, std::int16_t channel, std::int16_t controller,
                                                 std::uint32_t& id) {
    // Channels count from 0, so 15 is the sixteenth. The channel is checked but not passed on: a
    // controller has the same parameter on all of them.
    if (bus != 0 || channel < 0 || channel > 15 || controller < 0 || controller >= kMidiControllerCount)
        return kResultFalse;
    return Guard([&] {
        const std::optional<std::uint32_t> parameter = GetControllerParameter(controller);
        // An assignment to a parameter that was never added counts as none, and id stays
        // untouched.
        id = parameter && parameters_.Find(*parameter) ? *parameter : id;
        return parameter && parameters_.Find(*parameter);
    });
}

// The host may take its handler back while it is being called.
YRef<IComponentHandler> YPluginBase::GetHandler() {
    // The lock covers only the copying. The caller uses its own reference afterwards, so the host
    // may call setComponentHandler from inside a handler's operation.
    const std::lock_guard guard(handlerLock_);
    return handler_;
}

void YPluginBase::BeginEdit(std::uint32_t id) {
    // Without a handler, before the host sets one or after terminate, the edit is not reported.
    if (const YRef handler = GetHandler())
        handler->beginEdit(id);
}

void YPluginBase::PerformEdit(std::uint32_t id, double value) {
    if (const YRef handler = GetHandler())
        handler->performEdit(id, value);
}

void YPluginBase::EndEdit(std::uint32_t id) {
    if (const YRef handler = GetHandler())
        handler->endEdit(id);
}

void YPluginBase::RestartComponent(RestartFlag what) {
    if (const YRef handler = GetHandler())
        handler->restartComponent(what);
}

bool YPluginBase::SetDirty() {
    // The temporary from GetHandler lives to the end of this statement, long enough for the query;
    // the result is a reference of its own.
    const YRef handler = Query<IComponentHandler2>(GetHandler().Get());
    if (!handler)
        return false;
    handler->setDirty(1);
    return true;
}

}  // namespace Vst3
