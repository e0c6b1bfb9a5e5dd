/*
 * Connects the host with an effect: it sets processing up, plays blocks, manages parameters,
 * stores states and owns the editor. Set-up runs through PrepareProcessing, which starts anew only
 * if the format has changed, and ProcessBlock plays only after that has succeeded. Long blocks are
 * cut into pieces, between which song position and parameters move on. Parameters lie in a
 * permanent and a temporary list under common indices, and questions about them go to the adapter
 * that owns them. The state lock guards what the threads share; where the editor lock is needed as
 * well, it is taken first.
 */
#include "plugin/YAudioPlugin.h"

#include <algorithm>
#include <cmath>

#include "plugin/YUserSettings.h"

// Smaller differences count as no change, so rounding in an adapter does not look like a move.
static constexpr double kSmallestChange = 1e-7;  // of a position

// Unchanged counts cost nothing. Otherwise the state lock must end before InitProcessing, which
// takes the editor lock first and the state lock after it.
void YAudioPlugin::SetChannelCounts(int inputs, int outputs) {
    {
        YLockGuard guard(locks.state);  // a preset may be loaded meanwhile
        if (inputs == hostInputs_ && outputs == hostOutputs_)
            return;
        hostInputs_ = inputs;
        hostOutputs_ = outputs;
    }
    InitProcessing();
}

// A rate that is zero, negative or not finite leaves the old one in place. A new one takes effect
// when processing is next prepared.
void YAudioPlugin::SetSampleRate(double newRate) {
    YLockGuard guard(locks.state);
    if (std::isfinite(newRate) && newRate > 0)
        hostSampleRate_ = newRate;
}

// Sets processing up again without cutting off a sound that can go on. The history comes before
// the state lock, so that its memory is allocated without it. The latency is reported when both
// locks are released, even if the set-up has failed.
void YAudioPlugin::InitProcessing() {
    YGuard("YAudioPlugin::InitProcessing", [this] {
        YLockGuard editor(locks.editor);
        PrepareHistory();
        YLockGuard state(locks.state);
        PrepareProcessing();
    });
    UpdateLatency();
}

void YAudioPlugin::Start() {
    YGuard("YAudioPlugin::Start", [this] { BeginAnew(); });
    UpdateLatency();
}

// Unlike InitProcessing, this drops the sound that is still playing. That must happen before
// PrepareProcessing, which asks whether the frame has played.
void YAudioPlugin::BeginAnew() {
    YStartGuard guard(locks);
    PrepareHistory();
    frame_.ForgetSound();
    PrepareProcessing();
}

// Leaves only a mark, which the next block that can be played takes and clears. Several pauses
// before that block count as one.
void YAudioPlugin::Pause() { isPaused_ = true; }

// Reads the settings once and makes one value of them, which can be compared with what the frame
// is using.
YProcessingFrame::Channels YAudioPlugin::GetWantedChannels() const {
    const YChannelMode mode = channelMode;
    const int hostInputs = hostInputs_, hostChannels = std::max<int>(hostInputs, hostOutputs_);
    YProcessingFrame::Channels channels{.mode = mode};
    // Outside the surround mode these channels are left out, so changing them then does not call
    // for a new set-up.
    if (mode == YChannelMode::Surround)
        std::ranges::copy(surroundChannels, channels.surround.begin());
    // Negative counts of the host are replaced: if both are negative, the bus size applies. With 1
    // input and 2 outputs the effect gets 2 channels, while hostInputs stays 1. Even 0 and 0 give
    // one channel.
    channels.count = std::clamp(hostChannels < 0 ? channelsPerBus : hostChannels, 1, kBusStride);
    channels.hostInputs = hostInputs < 0 ? channels.count : hostInputs;
    channels.inputBuses = static_cast<int>(inputNames.size()) / channelsPerBus;
    return channels;
}

// Hosts load states before the first block, with calls in any order, which must not change what is played. And they
// load them in the middle of a sound, which must go on without a gap.
void YAudioPlugin::PrepareProcessing() {
    // The effect runs at the higher rate, such as 192000 for a host at 48000 with fourfold
    // oversampling, while the frame is told the host's rate and the factor. The caller holds the
    // state lock.
    const double rate = hostSampleRate_ * oversampling;
    const YProcessingFrame::Channels channels = GetWantedChannels();
    const YOversampler::Filter filter = oversamplingFilter;
    // An earlier set-up was never finished, so there is no sound that could go on.
    if (!isSetUp_)
        frame_.ForgetSound();
    // Only these differences need buffers and filters to be set up anew. With the same format just
    // the settings are updated, and the sound goes on.
    if (!frame_.HasPlayed() || rate != sampleRate || channels != frame_.GetChannels() ||
        filter != frame_.oversamplingFilter) {
        // Stays false if something below raises an error. Blocks are then refused until a later
        // preparation succeeds.
        isSetUp_ = false;
        frame_.oversamplingFilter = filter;
        sampleRate = rate;
        frame_.Prepare(channels, hostSampleRate_, oversampling, GetMaxLatency());
        InitEffect(frame_.GetEffectChannelCount(), rate);
    }
    // Comes before the latency is read, which may depend on the new settings.
    UpdateEffect();
    frame_.SetAGC(agc || measuresGain);
    frame_.SetLatency(GetLatency());
    isSetUp_ = true;
    ramps_.Reset();
    setUps.Raise();
}

int YAudioPlugin::GetChannelCount() const {
    YLockGuard guard(locks.state);
    return frame_.GetEffectChannelCount();
}

int YAudioPlugin::GetInputBusCount() const { return static_cast<int>(inputNames.size()) / channelsPerBus; }

int YAudioPlugin::GetTotalLatency() const {
    YLockGuard guard(locks.state);
    return frame_.GetTotalLatency(GetLatency());
}

// The effect counts its tail at the higher rate and the host at its own. A tail of 96000 samples
// with twofold oversampling becomes 48000, plus 16384 for the oversampler.
int YAudioPlugin::GetTailSamples() const {
    constexpr int kOversamplersTail = 16384;
    const int tail = GetTailLength();
    return (tail > 0 ? tail / oversampling : tail) + (oversampling > 1 ? kOversamplersTail : 0);
}

void YAudioPlugin::UpdateLatency() { ReportLatency(GetTotalLatency()); }

// Tells the host only about a different latency, so it may be called after each block. Without a
// host the value is not even stored, and a host that comes later still hears of it.
void YAudioPlugin::ReportLatency(int latency) {
    if (host && reportedLatency_.Exchange(latency) != latency)
        host->ReportLatency();
}

double YAudioPlugin::GetAGCGain() const {
    YLockGuard guard(locks.state);
    return frame_.GetAGCGain();
}

void YAudioPlugin::ForgetLoudness() {
    YLockGuard guard(locks.state);
    frame_.agc.ForgetLoudness();
}

// Keeps the recent input for measuring loudness, as long as AGC or a measurement needs it.
// Otherwise the count is 0, and an existing history is given up.
void YAudioPlugin::PrepareHistory() {
    const YProcessingFrame::Channels channels = GetWantedChannels();
    const int count = agc || measuresGain ? channels.inputBuses * channels.count : 0;
    // Nothing to do if the present history fits, or if there is none and none is needed.
    if (frame_.history ? frame_.history->Fits(count, hostSampleRate_) : count == 0)
        return;
    std::unique_ptr<YSoundHistory> history;
    YGuard("YAudioPlugin::PrepareHistory", [&] {  // AGC works without it, too
        if (count > 0)
            history = std::make_unique<YSoundHistory>(count, hostSampleRate_);
    });
    const YLockGuard guard(locks.state);
    // The old history goes into the local variable, which was declared before the guard and so is
    // freed after this lock is released.
    std::swap(frame_.history, history);
}

// Copies the format of another instance but not its settings. Only the other one's state lock is
// taken, so nobody else may be using this object yet. The values take effect with the next
// preparation, which PlayUnheard begins with.
void YAudioPlugin::SetUpLike(const YAudioPlugin& heard) {
    inputNames = heard.inputNames;  // the user may have chosen other buses for new objects
    outputNames = heard.outputNames;
    channelsPerBus = heard.channelsPerBus;
    const YLockGuard guard(heard.locks.state);
    hostInputs_ = heard.hostInputs_;
    hostOutputs_ = heard.hostOutputs_;
    hostSampleRate_ = heard.hostSampleRate_;
    channelMode = heard.channelMode;
    surroundChannels = heard.surroundChannels;
    oversampling = heard.oversampling;
    oversamplingFilter = heard.oversamplingFilter;
}

// Plays a recorded sound through this instance and returns the mean power of input and output at
// its end. An empty sound plays nothing.
YAudioPlugin::Loudness YAudioPlugin::PlayUnheard(const YSoundHistory::Sound& sound, double measuredSeconds) {
    constexpr size_t kBlock = 4096;
    // Must be set before BeginAnew, as the length of the window is only read during preparation.
    frame_.agc.windowSeconds = measuredSeconds;
    BeginAnew();
    // Comes after BeginAnew, which has switched the AGC according to the settings.
    frame_.SetAGC(true);
    const int channels = frame_.GetChannels().count;
    std::vector<float> unheard(kBlock);
    for (size_t start = 0; !sound.empty() && start < sound[0].size(); start += kBlock) {
        std::array<const float*, YProcessingFrame::kMaxBuses * kBusStride> inputs{};
        // Only the first channel gets a buffer; the other outputs stay null, since nobody listens.
        std::array<float*, kBusStride> outputs{unheard.data()};
        // The recording has its channels side by side, but a block wants each bus to begin at a
        // multiple of kBusStride. In stereo, channel 3 is the second channel of the second bus.
        for (size_t i = 0; i < sound.size(); i++)
            inputs[i / channels * kBusStride + i % channels] = &sound[i][start];
        ProcessBlock(inputs.data(), outputs.data(), static_cast<int>(std::min(kBlock, sound[0].size() - start)), true);
    }
    return {frame_.agc.GetInputPower(), frame_.agc.GetOutputPower()};
}

bool YAudioPlugin::IsAGCHeard() const {
    const YLockGuard guard(locks.state);
    return frame_.agc.IsHeard();
}

// Adds the longest delay to the wanted time, because the effect's output lags behind by that much
// when the copy is played. A delay of 4800 samples at 48000 Hz adds 0.1 seconds.
YSoundHistory::Sound YAudioPlugin::CopyLastSound(double seconds) const {
    const double delay = frame_.GetTotalLatency(GetMaxLatency()) / hostSampleRate_;
    return frame_.history ? frame_.history->Copy(seconds + delay) : YSoundHistory::Sound();
}

// Loudness measured with other channels cannot be compared. If the values are taken, they are
// swapped with those of the rehearsal, whose measurement is thus used up, and the effect begins
// its transition to the new settings.
void YAudioPlugin::TakeOverLoudness(YAudioPlugin& rehearsal, bool mayRaise) {
    if (frame_.GetChannels() != rehearsal.frame_.GetChannels())
        return;
    if (frame_.agc.TakeOver(rehearsal.frame_.agc, mayRaise))
        BeginTransition();
}

// Plays one block, and never lets an error out to the host. If it cannot play, it writes silence
// when it should replace the outputs, and otherwise leaves them as they are. The outputs must have
// kBusStride entries, with null for missing channels.
void YAudioPlugin::ProcessBlock(const float* const* inputs, float* const* outputs, int samples, bool replace) noexcept {
    if (!outputs || !outputs[0])
        return;
    if (isOffline)
        YGuard("YAudioPlugin::BeforeOfflineBlock", [this] { BeforeOfflineBlock(); });
    // If the block is not played, this value remains and ReportLatency finds nothing new.
    int latency = reportedLatency_;
    const bool done = YGuard("YAudioPlugin::ProcessBlock", false, [&] {
        YPlayGuard guard(locks);
        // No waiting here: while processing is being set up, or after that has failed, the block
        // counts as not played.
        if (!guard || !isSetUp_)
            return false;
        const bool isBypassed = bypass;
        // Skipped only when the frame has fully arrived in bypass; while it is still on its way
        // there, the effect is needed.
        if (!isBypassed || !frame_.IsBypass())
            BeforeProcess();
        const int effectLatency = GetLatency();  // another quality may have come by automation
        latency = frame_.GetTotalLatency(effectLatency);
        frame_.SetLatency(effectLatency);
        frame_.clipLevel = GetOutputClipLevel();
        // The pieces are counted in samples of the effect, hence the factor. This must come before
        // the frame processes, since ProcessPiece counts down from here.
        StartPieces(samples * oversampling);
        if (isPaused_.Exchange(false))
            frame_.Pause();
        frame_.Process(inputs, outputs, samples, replace, isBypassed);
        FinishPieces();
        return true;
    });
    if (!done && replace)
        for (int i = 0; i < kBusStride; i++)
            if (outputs[i])
                std::fill_n(outputs[i], samples, 0.0f);
    // Outside the guarded part, so the host is called when the play guard has ended.
    ReportLatency(latency);
}

// Decides whether parameters glide within this block. Blocks no longer than one ramp piece are too
// short for that and use the present positions throughout.
void YAudioPlugin::StartPieces(int samples) {
    samplesLeft_ = samples;
    const bool isLong = samples > rampPieceLength_;
    if (!isLong)
        ramps_.Reset();  // this block has heard the present positions
    // The order matters: Start is asked only for a long block, and only if it agrees do the later
    // pieces move the parameters.
    isRamping_ = isLong && ramps_.Start(samples);
    if (isRamping_)
        OnParametersChanged();
}

// Cuts the sound into pieces of limited length: 1000 samples with a limit of 256 become 256, 256,
// 256 and 232. While parameters glide, the pieces may be shorter still.
void YAudioPlugin::ProcessPiece(const ChannelPointers& inputs, const ChannelPointers& outputs, int samples) {
    constexpr int kDefaultPiece = 256;
    // Copies, so that the caller's pointers stay at the beginning.
    ChannelPointers in = inputs, out = outputs;
    int limit = maxPieceLength_ < 1 ? kDefaultPiece : maxPieceLength_;
    if (isRamping_)
        limit = std::min(limit, rampPieceLength_);
    while (samples > 0) {
        const int count = std::min(limit, samples);
        Process(in.data(), out.data(), count);
        samples -= count;
        samplesLeft_ -= count;
        // Counts what is left of the whole block, not of this call. After the last piece nothing
        // moves on, because FinishPieces takes care of the end.
        if (samplesLeft_ > 0)
            GoOn(count);
        for (ChannelPointers* pointers : {&in, &out})
            for (float*& pointer : *pointers)
                if (pointer)
                    pointer += count;
    }
}

// Song and parameters stand where the next piece begins.
void YAudioPlugin::GoOn(int samples) {
    // At 120 quarters a minute and 48000 samples a second, a sample lasts 1/24000 of a quarter.
    // The rate is that of the effect, as are the samples.
    const double quartersPerSample = transport.tempo / (sampleRate * 60);
    transport.position = transport.position + samples * quartersPerSample;
    if (!isRamping_)
        return;
    ramps_.Advance(samples);
    OnParametersChanged();
}

// Ends the ramps after the last piece and lets the effect know the final positions.
void YAudioPlugin::FinishPieces() {
    if (!isRamping_)
        return;
    ramps_.Finish();
    OnParametersChanged();
}

void YAudioPlugin::SetBypass(bool isBypassed) {
    bypass = isBypassed;
    userEdits.Raise();  // not every format has a parameter for it
    if (host)
        host->SendBypassAutomation(isBypassed);
}

// Must come before temporary parameters are set, because their indices begin behind the permanent
// ones.
void YAudioPlugin::AssignParameterIndices() {
    parameters_.Number(0);
    BuildNames();
}

void YAudioPlugin::SetTemporaryAutomations(Automations automations) {
    const YLockGuard guard(locks.state);
    std::swap(temporaryParameters_.automations, automations);  // the old ones end without the lock
    // The permanent parameters keep their indices, whatever temporary ones come or go.
    temporaryParameters_.Number(GetParameterCount());
    BuildNames();
}

// Sorts the adapters and lists each of their places under a running index. With first at 0,
// adapters with 86 and 224 places get the first indices 0 and 86. The sort is stable, so equal
// keys keep the order in which the adapters were added.
void YAudioPlugin::ParameterList::Number(int first) {
    std::ranges::stable_sort(automations, {}, [](const auto& automation) { return automation->GetOrderKey(); });
    parameters.clear();
    for (const auto& automation : automations) {
        automation->SetFirstIndex(first + GetCount());
        for (int place = 0; place < automation->GetCount(); place++)
            parameters.push_back({automation.get(), place});
    }
}

// The identifiers are added in the order of the indices, permanent ones first, so that a position
// in the list is the index of the parameter. It has to run after each numbering, also because the
// ramps must not keep adapters that are about to end.
void YAudioPlugin::BuildNames() {
    YStringList ids;
    for (const ParameterList* list : {&parameters_, &temporaryParameters_})
        for (const auto& [automation, place] : list->parameters)
            ids.Add(automation->GetParameterID(place));
    names_.Build(ids);
    ramps_.SetParameters(parameters_.automations, temporaryParameters_.automations);
}

int YAudioPlugin::GetTotalParameterCount() const {
    const YLockGuard guard(locks.state);
    return GetParameterCount() + temporaryParameters_.GetCount();
}

int YAudioPlugin::FindParameterIndexExact(const YString& id) const {
    const YLockGuard guard(locks.state);
    return names_.FindExact(id);
}

int YAudioPlugin::FindParameterIndex(const YString& id) const {
    const YLockGuard guard(locks.state);
    return names_.Find(id);
}

// With 100 permanent parameters, index 103 is the temporary one at place 3. Negative and too large
// indices give null. The pointer leads into a list that may be rebuilt, so it is good only while
// the lock is held.
const YAudioPlugin::Parameter* YAudioPlugin::FindParameter(int index) const {
    const bool isTemporary = index >= GetParameterCount();
    const int place = isTemporary ? index - GetParameterCount() : index;
    const ParameterList& list = isTemporary ? temporaryParameters_ : parameters_;
    return place >= 0 && place < list.GetCount() ? &list.parameters[place] : nullptr;
}

// Asks the adapter that owns a parameter; hosts rely on an answer whatever happens.
template <class Answer, class Question>
Answer YAudioPlugin::Ask(const char* method, int index, Answer failure, Question ask) const noexcept {
    // Held until the answer is there, or the adapter could be replaced between finding and asking
    // it.
    const YLockGuard guard(GetLockFor(index));
    const Parameter* parameter = FindParameter(index);
    if (!parameter)
        return failure;
    return YGuard(method, std::move(failure), [&] { return ask(*parameter->automation, parameter->place); });
}

void YAudioPlugin::SetParameter(int index, double position) noexcept {
    const YLockGuard guard(GetLockFor(index));
    const Parameter* parameter = FindParameter(index);
    // A position that is not a number would pass through the clamp, so it is turned away here.
    if (!parameter || !std::isfinite(position))
        return;
    YGuard("YAudioPlugin::SetParameter",
           [&] { parameter->automation->SetParameter(parameter->place, std::clamp(position, 0.0, 1.0)); });
}

// Returns whether a new position was passed on. For NaN the comparison is false, so nothing
// happens.
bool YAudioPlugin::SetParameterIfChanged(int index, double position) noexcept {
    const bool isChange = std::abs(GetParameter(index) - position) > kSmallestChange;
    if (isChange)
        SetParameter(index, position);
    return isChange;
}

void YAudioPlugin::MoveParameter(int index, double position, int mover) noexcept {
    const double before = GetParameter(index);
    SetParameter(index, position);
    // Compares what the parameter really shows before and after, not what was asked for. A stepped
    // parameter that stays on its step is not reported.
    if (host && std::abs(GetParameter(index) - before) > kSmallestChange)
        host->ReportMove(index, mover);
}

double YAudioPlugin::GetParameter(int index) const noexcept {
    return Ask("YAudioPlugin::GetParameter", index, 0.0,
               [](const auto& automation, int place) { return automation.GetParameter(place); });
}

YString YAudioPlugin::GetParameterName(int index) const noexcept {
    return Ask("YAudioPlugin::GetParameterName", index, YString(),
               [](const auto& automation, int place) { return automation.GetParameterName(place); });
}

YString YAudioPlugin::GetParameterID(int index) const noexcept {
    return Ask("YAudioPlugin::GetParameterID", index, YString(),
               [](const auto& automation, int place) { return automation.GetParameterID(place); });
}

YString YAudioPlugin::GetParameterValueName(int index) const noexcept {
    return GetParameterValueNameFrom01(index, GetParameter(index));
}

YString YAudioPlugin::GetParameterValueNameFrom01(int index, double position) const noexcept {
    // Must be checked first, since clamping does not remove NaN.
    if (std::isnan(position))
        return {};
    return Ask("YAudioPlugin::GetParameterValueNameFrom01", index, YString(), [=](const auto& automation, int place) {
        return automation.GetParameterValueNameFrom01(place, std::clamp(position, 0.0, 1.0));
    });
}

std::optional<double> YAudioPlugin::ParseParameterValueName(int index, const YString& text) const noexcept {
    return Ask("YAudioPlugin::ParseParameterValueName", index, std::optional<double>(),
               [&](const auto& automation, int place) { return automation.ParseParameterValueName(place, text); });
}

YAudioPlugin::AutomationAdapter::Type YAudioPlugin::GetParameterType(int index) const noexcept {
    return Ask("YAudioPlugin::GetParameterType", index, AutomationAdapter::Type::Real,
               [](const auto& automation, int place) { return automation.GetParameterType(place); });
}

std::optional<double> YAudioPlugin::GetStoredPosition(int index) const noexcept {
    return Ask("YAudioPlugin::GetStoredPosition", index, std::optional<double>(),
               [](const auto& automation, int place) { return automation.GetStoredPosition(place); });
}

double YAudioPlugin::GetParameterDefaultValue(int index) const noexcept {
    return Ask("YAudioPlugin::GetParameterDefaultValue", index, 0.5,
               [](const auto& automation, int place) { return automation.GetParameterDefaultValue(place); });
}

void YAudioPlugin::SendAutomation(int index, double position) {
    // Temporary parameters have indices from this count on and are not sent.
    if (host && index < GetParameterCount())
        host->SendAutomation(index, position);
}

// Some hosts make an automation lane of each parameter that they hear of.
void YAudioPlugin::SendChangesToHost(const std::function<void()>& change) {
    userEdits.Raise();
    if (!host)
        return change();
    // Remembers all positions, so the change need not say what it touches. If it moves 3 of 200
    // parameters, the host hears of those 3 only.
    std::vector<double> before(GetParameterCount());
    for (int i = 0; i < GetParameterCount(); i++)
        before[i] = GetParameter(i);
    change();
    const YLockGuard guard(locks.state);  // the host moves nothing between comparing and telling
    for (int i = 0; i < GetParameterCount(); i++)
        if (const double position = GetParameter(i); std::abs(position - before[i]) > kSmallestChange)
            host->SendAutomation(i, position);
}

void YAudioPlugin::GenerateMIDIEvent(int offset, std::span<const uint8_t> message) {
    if (host)
        host->GenerateMIDIEvent(offset, message);
}

// Saving and loading go through the same Store, and the mode of the archive decides the direction.
void YAudioPlugin::SaveState(YStream& stream) {
    YXMLItem item(u"settings");
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    Store(archive);
    item.SaveCompressed(stream);
}

void YAudioPlugin::LoadState(YStream& stream) {
    YXMLItem item;
    item.LoadCompressed(stream);
    // Checked before Store runs, so that data of another kind changes no setting.
    if (!YSameName(item.GetName(), u"settings"))
        YRaise(YErrorCode::Data, u"This is not a state of {0}.", productName);
    YXMLArchive archive(item, YXMLArchive::Mode::Load);
    Store(archive);
}

void YAudioPlugin::SetDefaultSettingsToCurrent() {
    YXMLItem item(u"Settings");
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    Store(archive);
    YUserSettings::SetDefaultSettings(item);
}

// Returns false both when no defaults are stored and when loading them raises an error.
bool YAudioPlugin::LoadDefaultSettings() {
    return YGuard("YAudioPlugin::LoadDefaultSettings", false, [this] {
        std::optional<YXMLItem> settings = YUserSettings::GetDefaultSettings();
        if (!settings)
            return false;
        settings->RemoveAttribute(u"Bypass");  // who stored them in bypass wants to hear new instances
        YXMLArchive archive(*settings, YXMLArchive::Mode::Load);
        Store(archive);
        return true;
    });
}

// Hosts may ask for the size on one thread and open the editor on another. The editor lock is held only for the
// pointer: code that goes on behind a dialog of the editor may set processing up, which needs it, too.
bool YAudioPlugin::CreateEditor() {
    // Held during the whole making, so a second thread waits and then finds the finished editor
    // instead of making another.
    const YLockGuard making(editorMaking_);
    if (!editor_ && makeEditor_) {
        std::unique_ptr<YAudioPluginEditor> editor = makeEditor_(*this);
        YLockGuard guard(locks.editor);
        editor_ = std::move(editor);
    }
    return editor_ != nullptr;
}

void YAudioPlugin::DestroyEditor() {
    if (editor_)
        editor_->Detach();  // code behind its dialogs may ask for it
    // Declared before the guard and therefore destroyed after it: the editor ends when the lock is
    // already free.
    std::unique_ptr<YAudioPluginEditor> ending;
    YLockGuard guard(locks.editor);
    ending = std::move(editor_);
}
