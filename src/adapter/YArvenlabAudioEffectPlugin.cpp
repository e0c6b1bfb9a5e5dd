/*
 * Keeps eight states of the plug-in's settings and switches between them. SelectState stores the
 * live settings in the old state before it restores the new one, and SerializeStates puts the
 * others into the project. Program changes only leave a number in requestedState_;
 * SelectRequestedState takes it up from the editor's update or, offline, before a block. The
 * states are guarded by the editor lock, which these methods take again while they hold it.
 */
#include "adapter/YArvenlabAudioEffectPlugin.h"

void YArvenlabAudioEffectPlugin::Initialize(const YEdition& edition, YPluginInterface effect) {
    YAudioEffectPluginToAudioPluginAdapter::Initialize(edition, effect);
    // The first active preset is applied only if no default settings were loaded. The states are
    // filled afterwards, so all eight begin with the result.
    activePresets.Start(!LoadDefaultSettings());
    currentState_ = 0;
    // All eight share one item. That works because the items are const: a state is changed by
    // putting another pointer in its place.
    states_.fill(CopySettings());
}

std::shared_ptr<const YXMLItem> YArvenlabAudioEffectPlugin::CopySettings() {
    const auto item = std::make_shared<YXMLItem>(u"settings");
    StorePresetSettings(*item);
    return item;
}

void YArvenlabAudioEffectPlugin::SelectState(int state) {
    // This also catches the -1 that SelectRequestedState passes on when nothing was requested.
    if (state < 0 || state >= kStates || state == currentState_)
        return;
    YLockGuard guard(locks.editor);  // a project that is saved meanwhile holds each state in its place
    KeepCurrentState();
    const bool isEdited = activePresets.isEdited;
    // A copy, since the multiparameters added below must not get into the stored state.
    YXMLItem settings = *states_[state];
    std::map<int, YMultiParameterSettings> unused = unused_[state];
    std::erase_if(unused, [this](const auto& own) {  // one that nobody has taught stays where the host has set it
        const YMultiParameterSettings present = multiParameters[own.first].GetSettings();
        return own.second.IsEmpty() && present.IsEmpty() && own.second.name == present.name;
    });
    for (const auto& [place, parameter] : unused)
        YMultiParameters::AddMissing(settings, place, parameter);
    RestoreSettings(std::move(settings));  // if that fails, the state before is still the current one
    activePresets.isEdited = isEdited;     // who compares sounds stays in the same view
    for (const auto& [place, parameter] : unused)
        multiParameters[place].Load(parameter);  // with banks, which documents only hold while they are in use
    // Only now, after the restoring: KeepCurrentState and a failed load both rely on currentState_
    // still naming the old state.
    previousState_ = currentState_;
    currentState_ = state;
}

// From A to C the previous state is A; the next call goes back to A and makes C the previous one,
// so repeated calls alternate. With none yet, it goes to B, or from B to A.
void YArvenlabAudioEffectPlugin::SelectPreviousState() {
    if (previousState_ >= 0 && previousState_ != currentState_)
        return SelectState(previousState_);
    SelectState(currentState_ == 1 ? 0 : 1);
}

YXMLItem YArvenlabAudioEffectPlugin::GetState(int state) const {
    YLockGuard guard(locks.editor);
    return *states_[state];
}

void YArvenlabAudioEffectPlugin::KeepCurrentState() {
    YLockGuard guard(locks.editor);
    states_[currentState_] = CopySettings();
    unused_[currentState_] = multiParameters.GetUnused();
}

// The state must lie within 0 to 7, since it becomes an index into states_. The state left behind
// becomes the previous one, and the edit is raised after the lock is released.
void YArvenlabAudioEffectPlugin::MoveToState(int state) {
    {
        YLockGuard guard(locks.editor);
        previousState_ = currentState_.Exchange(state);
    }
    userEdits.Raise();
}

void YArvenlabAudioEffectPlugin::ProcessProgramChange(int offset, double time, int channel, int program) {
    YAudioPlugin::ProcessProgramChange(offset, time, channel, program);
    // Programs wrap around the eight states: program 10 selects state 2, "C". If several come
    // before the next update, the last one counts.
    if (IsEditorOpen())
        requestedState_ = program % kStates;
}

void YArvenlabAudioEffectPlugin::ProcessUpdate() {
    YAudioEffectPluginToAudioPluginAdapter::ProcessUpdate();
    // In a bounce BeforeOfflineBlock does this, in time with the song.
    if (!isOffline)
        SelectRequestedState();
}

YArvenlabAudioEffectPlugin::Blend::Blend(YArvenlabAudioEffectPlugin& plugin) : plugin_(plugin) {
    const YLockGuard guard(plugin.locks.editor);
    // What was requested before is selected first, then the flag goes up, both under one lock, so
    // no selection can slip in between.
    plugin.SelectRequestedState();
    plugin.isBlending_ = true;
}

YArvenlabAudioEffectPlugin::Blend::~Blend() {
    // Requests from during the blend are dropped before the flag goes down; the other way round
    // one could still be selected.
    plugin_.requestedState_ = -1;
    plugin_.isBlending_ = false;
}

// Seconds of the song may pass until the editor's next update.
void YArvenlabAudioEffectPlugin::BeforeOfflineBlock() {
    YAudioEffectPluginToAudioPluginAdapter::BeforeOfflineBlock();
    SelectRequestedState();
}

void YArvenlabAudioEffectPlugin::SelectRequestedState() {
    const YLockGuard guard(locks.editor);  // another thread may just select one, or begin a blend
    // The request is taken out even during a blend, so it is lost and not postponed.
    const int requested = requestedState_.Exchange(-1);
    if (!isBlending_)
        SelectState(requested);
}

void YArvenlabAudioEffectPlugin::SerializeStates(YXMLArchive& archive) {
    if (!archive.IsSaving())
        unused_ = {};
    archive.ValueAlways(u"AGC", agc, agc);
    // The present index is also the default, so a document without one changes nothing, and an
    // index outside 0 to 7 is ignored. It has to be known before the loop, which leaves out the
    // current state because its settings are the live ones.
    int current = currentState_;
    archive.ValueAlways(u"PresetIndex", current, current);
    if (!archive.IsSaving() && current >= 0 && current < kStates)
        currentState_ = current;

    for (int i = 0; i < kStates; i++) {
        if (i == currentState_)
            continue;
        const YString name = u"Preset" + YString::FromInteger(i);
        if (archive.IsSaving()) {
            YXMLItem& item = archive.GetItem().GetOrAddSubItem(name);
            item = *states_[i];
            // The assignment brought along the name of the copied item, so the name is set after
            // it.
            item.SetName(name);
        } else if (const YXMLItem* item = archive.GetItem().FindSubItem(name)) {
            states_[i] = std::make_shared<const YXMLItem>(*item);
        }
    }
}
