/*
 * Presents an effect as a plug-in with parameters, MIDI control and meters. Initialize makes the
 * effect host, connects its callbacks and turns the effect's records into automations.
 * BeforeProcess sets the piece lengths and the gain for a block, then Process moves parameters,
 * runs the effect and measures; ProcessBypassed makes its own preparations. The adapter and the
 * effect share processingState_: gain, channel mode and editor flag go in, and the channel gains
 * for the reduction meter come out. MIDI handlers pass a YPlayGuard before they touch controllers
 * or the stepper.
 */
#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

#include <algorithm>
#include <cmath>

#include "adapter/YRehearsal.h"
#include "plugin/ParameterADSR.h"
#include "plugin/ParameterBase.h"
#include "plugin/ParameterEnvelope.h"
#include "plugin/ParameterSignalGenerator.h"
#include "plugin/YUserSettings.h"

void YAudioEffectPluginToAudioPluginAdapter::Initialize(const YEdition& edition, YPluginInterface effect) {
    // Only the address is kept, so the edition must outlive the plug-in.
    edition_ = &edition;
    productName = YString(edition.productName);
    effectHost_ = std::make_unique<YAudioEffectPluginHost>(effect);
    // These callbacks hold a bare pointer to this object, which owns the effect host that calls
    // them.
    effectHost_->onEdit = [this] { userEdits.Raise(); };
    effectHost_->onTemporaryEnd = [this] { SetTemporaryAutomations({}); };
    effectHost_->onTemporaryChanged = [this] { ReplaceTemporaryParameters(); };
    GetEffect().SetLock(locks.state);
    YPluginDescription& description = effectHost_->GetDescription();
    // From here on the effect sees what the adapter writes into processingState_, such as gain,
    // mid/side and whether the editor is open.
    description.state = &processingState_;
    wantsTransport = description.wantsTransport;
    if (description.midiProcessor)
        AddChild(*description.midiProcessor);
    NameBuses(description.inputBuses);

    // Order matters up to AssignParameterIndices: permanent effect parameters, multiparameters,
    // controllers, then the stepper. Temporary parameters come after the numbering, so they can be
    // replaced later without shifting a number that a project has stored.
    for (std::unique_ptr<AutomationAdapter>& automation : MakeEffectParameters(false))
        AddAutomationAdapter(std::move(automation));
    multiParameters.AddParameters();
    controllers.AddParameters();
    presetStepper.AddParameters();
    AssignParameterIndices();
    SetTemporaryAutomations(MakeEffectParameters(true));
    presetManager.factoryResource = u"ypresets";
    // A preset is hidden only if both its name and its ExchangeIndex match; one of the same name
    // with another index is still offered.
    if (edition.reduced)
        presetManager.isOffered = [](const YXMLItem& preset) {  // this edition doesn't show the gate
            return preset.GetAttribute(u"name") != u"Silence between words" ||
                   preset.GetAttribute(u"ExchangeIndex") != u"0";
        };
}

// Stereo with one sidechain gives "In L", "In R", "Sidechain L" and "Sidechain R". With two
// sidechains these become "Sidechain L 1" and so on; in surround the bus comes first, as in
// "Sidechain 1 0".
void YAudioEffectPluginToAudioPluginAdapter::NameBuses(int inputBuses) {
    const bool surround = YUserSettings::GetSurround();
    channelsPerBus = surround ? kBusStride : 2;
    for (int i = 0; i < channelsPerBus; i++) {
        const YString channel = surround ? YString::FromInteger(i) : i == 0 ? YString(u"L") : YString(u"R");
        inputNames.push_back(u"In " + channel);
        outputNames.push_back(u"Out " + channel);
    }
    const int buses = std::min(inputBuses, YProcessingFrame::kMaxBuses);
    for (int bus = 1; bus < buses; bus++)
        for (int i = 0; i < channelsPerBus; i++) {
            // Takes the one character after "In ", so a channel's name must not be longer than
            // that.
            YString channel = inputNames[i].Mid(3, 1);
            if (buses > 2)
                channel = surround ? YFormat(u"{0} {1}", bus, channel) : YFormat(u"{0} {1}", channel, bus);
            inputNames.push_back(u"Sidechain " + channel);
        }
}

// Which number the host gives to a parameter follows from the order here and from the order keys. Projects store these
// numbers: neither ever changes.
YAudioPlugin::Automations YAudioEffectPluginToAudioPluginAdapter::MakeEffectParameters(bool areTemporary) {
    YPluginDescription& description = effectHost_->GetDescription();
    // Records from this index on are the temporary ones: with 40 permanent parameters, index 40 is
    // the first of them.
    const int firstTemporary = static_cast<int>(description.parameters.size());
    Automations made;
    if (areTemporary && !description.hasTemporaryParameters)
        return made;
    YString group;
    // Both passes go through all records, including those they don't want, because a group's name
    // is set and cleared on the way.
    for (int i = 0; i < description.GetParameterCount(); i++) {
        const YParameterInfo& record = description.GetParameter(i);
        // Comes before the test for exposed, so that a hidden record can end a group too.
        if (record.endsGroup)
            group.Clear();
        if (!record.exposed)
            continue;
        if (record.kind == YParameterInfo::Kind::Group)
            group = record.name;
        // True only for records of the wanted sort: permanent ones in one pass, temporary ones in
        // the other. Groups and texts get no automation.
        if ((i >= firstTemporary) == areTemporary && record.HasValue() && record.kind != YParameterInfo::Kind::Text)
            made.push_back(std::make_unique<ParameterBase>(*this, GetEffect(), i, group));
    }
    // The special parameters are made in just one of the two passes. An effect without temporary
    // parameters gets them in the permanent pass; with temporary ones this condition is false
    // there and true in the second pass.
    if (areTemporary == description.hasTemporaryParameters)
        for (const YSpecialParameterInfo& special : description.specialParameters)
            made.push_back(MakeSpecialParameters(special));
    if (areTemporary)
        for (const YSpecialParameterInfo& special : description.temporarySpecialParameters)
            made.push_back(MakeSpecialParameters(special));
    return made;
}

std::unique_ptr<YAudioPluginAutomation> YAudioEffectPluginToAudioPluginAdapter::MakeSpecialParameters(
    const YSpecialParameterInfo& special) {
    // Types without a case here must bring their own makeAutomation.
    switch (special.type) {
        case YSpecialParameterInfo::Type::SignalGenerator:
        case YSpecialParameterInfo::Type::SignalGeneratorWithHarmonics:
            return std::make_unique<ParameterSignalGenerator>(*this, GetEffect(), special);
        case YSpecialParameterInfo::Type::ADSR:
            return std::make_unique<ParameterADSR>(*this, GetEffect(), special);
        case YSpecialParameterInfo::Type::Graph:
        case YSpecialParameterInfo::Type::Envelope:
            return std::make_unique<ParameterEnvelope>(*this, GetEffect(), special);
        default:
            return special.makeAutomation(*this);
    }
}

// Whatever moves parameters finds its targets again by their names.
void YAudioEffectPluginToAudioPluginAdapter::ReplaceTemporaryParameters() {
    {
        // The state lock covers the exchange and the search for targets together, so whoever takes
        // it never meets targets from the old set. Listeners are told after it is released.
        const YLockGuard guard(locks.state);
        SetTemporaryAutomations(MakeEffectParameters(true));
        multiParameters.FindTargets();
        controllers.FindTargets();
    }
    stateLoads.Raise();
}

ParameterBaseCustom& YAudioEffectPluginToAudioPluginAdapter::AddParameter(YParameterInfo& record, const YString& group,
                                                                          int orderKey) {
    return AddAutomationAdapter(std::make_unique<ParameterBaseCustom>(*this, record, group, orderKey));
}

// The host may offer more buses than the effect can take; the smaller number counts.
int YAudioEffectPluginToAudioPluginAdapter::GetInputBusCount() const {
    return std::min<int>(YAudioPlugin::GetInputBusCount(), effectHost_->GetDescription().maxInputBuses);
}

// Notes and triggers from before are forgotten, so none stays held across a restart. The channel
// mode is written before InitProcessing, where the effect may already need it, and the effect is
// told of at least one channel.
void YAudioEffectPluginToAudioPluginAdapter::InitEffect(int channels, double rate) {
    controllers.ForgetNotes();
    presetStepper.ForgetTriggers();
    multiParameters.SetSampleRate(rate);
    processingState_.midSide = YUsesMidAndSide(channelMode);
    GetEffect().InitProcessing(std::max(channels, 1), rate);
}

void YAudioEffectPluginToAudioPluginAdapter::UpdateEffect() {
    GetEffect().UpdateProcessing();
    GetEffect().CommitValues();
}

// Decides for the coming block how long the pieces passed to Process may be. At rest the effect's
// own limit holds, with a limit of 0 counting as 1. While a multiparameter moves, pieces are no
// longer than motionPieceLength, so that its values advance in small steps.
void YAudioEffectPluginToAudioPluginAdapter::BeforeProcess() {
    presetStepper.BeforeProcess();
    motion_ = multiParameters.IsAnyInMotion();
    maxPieceLength_ = std::max(effectHost_->GetDescription().maxBlockLength, 1);
    if (motion_)
        maxPieceLength_ = std::min<int>(maxPieceLength_, motionPieceLength);
    rampPieceLength_ = motionPieceLength;
    const double agcGain = GetAGCGain();
    // A gain of zero or less means that there is none to apply, so the factor becomes 1.
    processingState_.outputGain = agcGain > 0 ? agcGain : 1;
    GetEffect().RunPendingUpdate();
}

// Handles one piece. Controllers and motion come first and the pending update follows, so the
// effect already works with the values moved for this piece. The reduction is measured last, from
// the gains that the effect has left behind.
void YAudioEffectPluginToAudioPluginAdapter::Process(const float* const* inputs, float* const* outputs, int samples) {
    controllers.PassTime(samples);
    if (motion_)
        multiParameters.ProcessMotion(samples);
    MeasureInputs(inputs, samples);
    GetEffect().RunPendingUpdate();
    GetEffect().Process(inputs, outputs, samples);
    MeasureOutputs(outputs, samples);
    MeasureReduction(samples);
}

// Time goes on for controllers and moving parameters while the effect isn't heard. They count in
// oversampled samples: at twofold oversampling, 512 samples pass as 1024. The output gain is 1, so
// the output meter shows the bypassed signal as it is.
void YAudioEffectPluginToAudioPluginAdapter::ProcessBypassed(const float* const* inputs, const float* const* outputs,
                                                             int samples) {
    presetStepper.BeforeProcess();
    MoveInBypass(samples * oversampling);
    controllers.PassTime(samples * oversampling);
    processingState_.outputGain = 1;
    MeasureInputs(inputs, samples);
    GetEffect().ProcessBypassed(inputs, outputs, samples);
    MeasureOutputs(outputs, samples);
}

// In the same steps as while the effect is heard, so that the parameters stand at the same places afterwards.
void YAudioEffectPluginToAudioPluginAdapter::MoveInBypass(int samples) {
    // The last step takes what is left: with pieces of 64, 150 samples go as 64, 64 and 22. The
    // loop ends early once nothing moves any more.
    for (int count; samples > 0 && multiParameters.IsAnyInMotion(); samples -= count) {
        count = std::min<int>(samples, motionPieceLength);
        multiParameters.ProcessMotion(count);
    }
}

// Without an open editor nobody sees the meters, so nothing is measured.
void YAudioEffectPluginToAudioPluginAdapter::MeasureInputs(const float* const* inputs, int samples) {
    if (!IsEditorOpen())
        return;
    const bool hasSideChain = GetInputBusCount() > 1;
    // The first null pointer ends the channels. Those of the sidechain follow kBusStride places
    // after the main ones.
    for (int i = 0; i < kBusStride && inputs[i]; i++) {
        inputLevels.Measure(i, {inputs[i], static_cast<size_t>(samples)});
        if (hasSideChain)
            sideChainLevels.Measure(i, {inputs[kBusStride + i], static_cast<size_t>(samples)});
    }
}

void YAudioEffectPluginToAudioPluginAdapter::MeasureOutputs(const float* const* outputs, int samples) {
    if (!IsEditorOpen())
        return;
    // The buffers are measured with the output gain as a factor; they aren't changed here.
    for (int i = 0; i < kBusStride && outputs[i]; i++)
        outputLevels.Measure(i, {outputs[i], static_cast<size_t>(samples)},
                             static_cast<float>(processingState_.outputGain));
}

void YAudioEffectPluginToAudioPluginAdapter::MeasureReduction(int samples) {
    if (!IsEditorOpen() || !effectHost_->GetDescription().showsReductionMeter)
        return;
    // Reading a gain also sets it back to 1, so the next piece starts afresh. A gain of 0.25 shows
    // as a reduction of 0.75, and a channel that the effect hasn't touched as 0.
    for (int i = 0; i < kBusStride; i++)
        reductions.Measure(i, 1 - static_cast<float>(processingState_.channelGains[i].Exchange(1)), samples);
}

// The multiparameters hear of the change as well, so that they can learn the parameters that the
// user moves.
void YAudioEffectPluginToAudioPluginAdapter::SendAutomation(int index, double position) {
    YAudioPlugin::SendAutomation(index, position);
    multiParameters.RecordParameterChange(index, position);
}

// The index counts the effect's records, not the host's parameters. Automations that aren't made
// from a record are passed over by the cast, and the search goes on after a match.
void YAudioEffectPluginToAudioPluginAdapter::SendEffectParameter(int record) {
    for (const auto& automation : GetAutomationAdapters()) {
        const auto* parameter = dynamic_cast<const ParameterBase*>(automation.get());
        if (parameter && parameter->GetRecordIndex() == record)
            parameter->SendAllAutomation();
    }
}

void YAudioEffectPluginToAudioPluginAdapter::SetEditorOpen(bool open) {
    YAudioPlugin::SetEditorOpen(open);
    processingState_.editorOpen = open;
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessUpdate() {
    GetEffect().RunPendingUpdate();  // while the host is stopped, no block does
    GetEffect().ProcessUpdate();
}

// All automations change inside one ReplaceState, so the random settings arrive as one new state
// and not parameter by parameter.
void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettings(double amount) {
    const auto randomize = [=, this] {
        VisitAllAutomations([=](AutomationAdapter& automation) { automation.Randomize(amount); });
    };
    ReplaceState(randomize);
}

void YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsForMultiParameters(double amount) {
    ReplaceState([=, this] { multiParameters.Randomize(amount); });
}

// Returns how many presets were mixed. If there were none, the modulators and groups keep their
// settings.
int YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart() {
    return YGuard("YAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart", 0, [this] {
        const int mixed = presetManager.GenerateRandomPreset();
        if (mixed > 0)
            SendChangesToHost([this] {
                GetEffect().RandomizeModulators();
                GetEffect().RandomizeGroups();
            });
        return mixed;
    });
}

// Returns the first record marked as output gain, or null. The pointer leads into the vector of
// parameters and holds only as long as that isn't resized.
YParameterInfo* YAudioEffectPluginToAudioPluginAdapter::FindOutputGain() const {
    std::vector<YParameterInfo>& records = effectHost_->GetDescription().parameters;
    const auto record = std::ranges::find_if(records, &YParameterInfo::isOutputGain);
    return record == records.end() ? nullptr : &*record;
}

bool YAudioEffectPluginToAudioPluginAdapter::ApplyOutputGain(double factor) {
    YParameterInfo* record = FindOutputGain();
    // Written this way round, the test refuses NaN along with zero and negative factors, none of
    // which has a usable logarithm.
    if (!record || !(factor > 0))
        return false;
    {
        // The editor lock comes before the state lock. The rehearsal runs between the two, so the
        // state lock is held only for the change itself.
        YLockGuard editor(locks.editor);
        const std::unique_ptr<YRehearsal> rehearsal =
            Rehearse([=](YAudioEffectPluginToAudioPluginAdapter& plugin) { plugin.ApplyOutputGain(factor); });
        YLockGuard state(locks.state);
        // The record counts in decibels: a factor of 2 adds about 6.02, a factor of 0.5 takes as
        // much away.
        record->SetValue(record->value + 20 * std::log10(factor));
        GetEffect().RequestUpdate();
        if (rehearsal)
            TakeOverLoudness(*rehearsal);
    }
    // The distance from the first record is the index that SendEffectParameter looks for. It is
    // sent after both locks are released.
    SendEffectParameter(static_cast<int>(record - effectHost_->GetDescription().parameters.data()));
    stateLoads.Raise();
    return true;
}

// MIDI plays: it waits for a state that is being replaced.
void YAudioEffectPluginToAudioPluginAdapter::ControlBy(int channel, int source, double value) {
    controllers.ProcessController(channel, source, value);
    presetStepper.ProcessController(channel, source, value);
}

// Without the guard the note gets no further than the base class: controllers and stepper don't
// see it.
void YAudioEffectPluginToAudioPluginAdapter::ProcessNote(const YMIDINoteEvent& event) {
    YAudioPlugin::ProcessNote(event);
    if (YPlayGuard guard(locks); guard) {
        controllers.ProcessNote(event);
        presetStepper.ProcessNote(event);
    }
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessAftertouch(int offset, double time, int channel, int note,
                                                               double value) {
    YAudioPlugin::ProcessAftertouch(offset, time, channel, note, value);
    if (YPlayGuard guard(locks); guard)
        ControlBy(channel, YMIDIControllers::kAftertouch, value);
}

void YAudioEffectPluginToAudioPluginAdapter::ProcessPitchBend(int offset, double time, int channel, double value) {
    YAudioPlugin::ProcessPitchBend(offset, time, channel, value);
    if (YPlayGuard guard(locks); guard) {
        // Controllers expect 0 to 1, so the wheel's -1, 0 and 1 become 0, 0.5 and 1. The call
        // below passes on the value with its sign.
        ControlBy(channel, YMIDIControllers::kPitchBend, (value + 1) / 2);
        controllers.ProcessPitchBend(channel, value);
    }
}

bool YAudioEffectPluginToAudioPluginAdapter::ProcessMIDIController(int offset, double time, int channel, int controller,
                                                                   double value) {
    YAudioPlugin::ProcessMIDIController(offset, time, channel, controller, value);
    if (YPlayGuard guard(locks); guard)
        ControlBy(channel, controller, value);
    // The result is true even if the guard was refused and the value went unused.
    return true;
}
