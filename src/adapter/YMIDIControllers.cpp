/*
 * Moves the plugin's parameters as MIDI arrives and manages the records that say which message
 * moves which one. A controller or note first updates what was played last, so windows can learn
 * it even while the controllers are off, and then the records that hear it move their targets.
 * Notes also keep a count of held keys and the last note, which pitch bend needs to move a
 * frequency target. Records hold their target's name besides its index, and the index is found
 * again when the host's list changes or a record is loaded.
 */
#include "adapter/YMIDIControllers.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

namespace {

constexpr int kOrderKey = 73;
constexpr std::u16string_view kControllerName = u"Controller";
constexpr std::u16string_view kNoteControllerName = u"NoteController";

// One sub-item for each record that is on. Loading only switches the others off: they keep what was prepared.
template <class Record, size_t count>
void SerializeRecords(YXMLArchive& archive, std::u16string_view name, std::array<Record, count>& records,
                      YAudioPlugin& plugin) {
    YXMLItem& list = archive.GetItem().GetOrAddSubItem(YString(name) + u"s");
    for (int i = 0; i < static_cast<int>(count); i++) {
        const YString key = YString(name) + YString::FromInteger(i);
        Record& record = records[i];
        if (archive.IsSaving()) {
            // Removing the old item first keeps a record that is now off from surviving in an
            // archive that was saved before.
            list.RemoveSubItemsNamed(key);
            if (!record.enabled.IsOn())
                continue;
            // Another thread may change targetName, so the record is copied under the lock and
            // written without it.
            Record copy = [&] {
                YLockGuard guard(plugin.locks.state);
                return record;
            }();
            YXMLArchive item(list.AddSubItem(key), YXMLArchive::Mode::Save);
            copy.Serialize(item);
        } else if (YXMLItem* stored = list.FindSubItem(key)) {
            YXMLArchive item(*stored, YXMLArchive::Mode::Load);
            record.Serialize(item);
            // Only the name was stored, as the index depends on the host's present list.
            record.target = plugin.FindParameterIndex(record.targetName);
        } else {
            record.enabled.value = 0;
        }
    }
}

}  // namespace

int YMIDIControllers::Attach(const YString& parameterName) {
    YLockGuard guard(plugin_.locks.state);
    const auto isIts = [&](const YMIDIControllerRecord& record) { return YSameName(record.targetName, parameterName); };
    // This also finds a record that is switched off, and such a one keeps its range, channel and
    // source.
    auto record = std::ranges::find_if(controllers, isIts);
    if (record == controllers.end()) {
        const auto isOff = [](const YMIDIControllerRecord& other) { return !other.enabled.IsOn(); };
        const auto isUntaught = [=](const auto& other) { return isOff(other) && other.targetName.IsEmpty(); };
        record = std::ranges::find_if(controllers, isUntaught);
        if (record == controllers.end())
            record = std::ranges::find_if(controllers, isOff);
        if (record == controllers.end())
            YRaise(u"Sorry, all controllers are already in use.");
        record->SetTarget(parameterName, plugin_.FindParameterIndex(parameterName));
        // SetTarget leaves these three alone, so a record that served another parameter would
        // bring its old ones along.
        record->invert.value = 0;
        record->channel = 0;
        record->source = 1;
    }
    record->enabled.value = 1;
    controllersEnabled = true;
    return static_cast<int>(record - controllers.begin());
}

void YMIDIControllers::PrepareForMultiParameters() {
    constexpr int kFirstSource = 20;
    const auto prepare = [this](YMIDIControllerRecord& record, int multiParameter) {
        const YString name = u"MultiParameter " + YString::FromInteger(multiParameter + 1);
        record.SetTarget(name, plugin_.FindParameterIndex(name));
    };
    YLockGuard guard(plugin_.locks.state);
    // Record 0 takes the first multiparameter whether it has a name or not, and its source stays
    // as it is.
    if (!controllers[0].enabled.IsOn())
        prepare(controllers[0], 0);
    int next = 1;
    for (int i = 0; i < YMultiParameters::kCount; i++) {
        if (plugin_.multiParameters[i].GetSettings().name.IsEmpty())
            continue;
        YMIDIControllerRecord& record = controllers[next];
        if (!record.enabled.IsOn()) {
            prepare(record, i);
            // If only the multiparameters at index 2 and 5 have names, record 1 takes the first of
            // them with source 21 and record 2 the other with source 22.
            record.source = kFirstSource + next;
        }
        // Counts past a record that is on, too, so the sources of later ones don't depend on which
        // are free. Starting at 1, the 32 records have room for 31 names.
        next++;
    }
}

void YMIDIControllers::AddParameters() {
    const auto add = [this](YParameterInfo& record, const YString& group, const YParameterInfo& enabled) {
        record.randomisable = false;
        // Nothing of a record is stored while it is off. The callback holds a reference into this
        // object's arrays, so the object must stay where it is.
        plugin_.AddParameter(record, group, kOrderKey).isStored = [&enabled] { return enabled.IsOn(); };
    };
    for (int i = 0; i < kCount; i++) {
        YMIDIControllerRecord& record = controllers[i];
        const YString prefix = YFormat(u"Controller {0} ", i + 1);
        record.enabled.SetBool(prefix + u"Enabled", {}, {}, false);
        record.value.SetFloat(prefix + u"Value", {}, {}, 0, 1, 0, YUnit::Percent);
        record.maxValue.SetFloat(prefix + u"MaxValue", {}, {}, 0, 1, 1, YUnit::Percent);
        record.range.SetFloat(prefix + u"Range", {}, {}, 0, 1, 1, YUnit::Percent);
        record.invert.SetBool(prefix + u"Invert", {}, {}, false);
        for (YParameterInfo* shown : {&record.enabled, &record.value, &record.maxValue, &record.range, &record.invert})
            add(*shown, u"MIDI controllers", record.enabled);
    }
    for (int i = 0; i < kCount; i++) {
        YNoteControllerRecord& record = noteControllers[i];
        const YString prefix = YFormat(u"Note controller {0} ", i + 1);
        record.enabled.SetBool(prefix + u"Enabled", {}, {}, false);
        record.value.SetFloat(prefix + u"Value", {}, {}, 0, 1, 0, YUnit::Percent);
        record.maxValue.SetFloat(prefix + u"MaxValue", {}, {}, 0, 1, 1, YUnit::Percent);
        for (YParameterInfo* shown : {&record.enabled, &record.value, &record.maxValue})
            add(*shown, u"MIDI note controllers", record.enabled);
    }
}

void YMIDIControllers::FindTargets() {
    for (YMIDIControllerRecord& record : controllers)
        record.target = plugin_.FindParameterIndex(record.targetName);
    for (YNoteControllerRecord& record : noteControllers)
        record.target = plugin_.FindParameterIndex(record.targetName);
}

void YMIDIControllers::SerializeSwitches(YXMLArchive& archive) {
    archive.Value(u"ControllersEnabled", controllersEnabled, false);
    archive.Value(u"NoteControllersEnabled", noteControllersEnabled, false);
}

void YMIDIControllers::Serialize(YXMLArchive& archive) {
    SerializeRecords(archive, kControllerName, controllers, plugin_);
    SerializeRecords(archive, kNoteControllerName, noteControllers, plugin_);
}

void YMIDIControllers::TakeOver(const std::function<void()>& load) {
    const auto isAnyOn = [](const auto& records) {
        return std::ranges::any_of(records, [](const auto& record) { return record.enabled.IsOn(); });
    };
    // Asked before load() overwrites the records. If some were on already, the main switch stays
    // as it was, even if it is off.
    const bool hadControllers = isAnyOn(controllers), hadNotes = isAnyOn(noteControllers);
    load();
    if (!hadControllers && isAnyOn(controllers))
        controllersEnabled = true;
    if (!hadNotes && isAnyOn(noteControllers))
        noteControllersEnabled = true;
}

// Messages count channels from 0, records from 1, because 0 means any channel there.
void YMIDIControllers::ProcessController(int channel, int source, double value) {
    LearnController({channel + 1, source}, value);
    Move(channel + 1, source, value);
}

// Controllers 32 to 63 are the fine parts (LSB) of the first 32 (MSB), and a fader that sends both is known by the
// coarse one. Many devices have buttons there instead. The first fine part comes with a coarse one, later ones come
// alone, too. Only a button jumps from one end to the other with no coarse part in between.
void YMIDIControllers::LearnController(LastPlayed::Message played, double value) {
    constexpr int kFineParts = 32;
    constexpr double kLongestWay = 0.1;  // hosts deliver block by block
    constexpr double kForever = std::numeric_limits<double>::infinity();
    const LastPlayed::Message last = lastController.Get();
    const bool mayBeFine =
        last.number < kFineParts && played == LastPlayed::Message{last.channel, last.number + kFineParts};
    const bool isJump = finePart_ && std::abs(value - *finePart_) >= 1;
    // Take a fader on 7 and 39: 7 starts a wait of 0.1 s, and 39 within it is swallowed and makes
    // the wait endless. From then on 39 may come alone, and 7 stays the last one played.
    if (mayBeFine && finePartWait_ > 0 && !isJump) {
        finePartWait_ = kForever;
        finePart_ = value;
        return;
    }
    // A different controller starts the wait. Repeats of the same one don't renew it, so it can
    // run out, and two coarse parts with no fine part between them end an endless wait.
    if (played != last || (finePartWait_ == kForever && !finePart_))
        finePartWait_ = kLongestWay;
    finePart_.reset();
    lastController.Set(played);
}

// An endless wait stays endless, as infinity less a number is infinity. A finite one may fall
// below 0, which counts as over.
void YMIDIControllers::PassTime(int samples) { finePartWait_ -= samples / plugin_.sampleRate; }

void YMIDIControllers::Move(int channel, int source, double value) {
    if (!controllersEnabled)
        return;
    for (const YMIDIControllerRecord& record : controllers)
        if (record.Hears(channel, source))
            plugin_.MoveParameter(record.target, record.GetPosition(value));
}

void YMIDIControllers::ProcessPitchBend(int channel, double bend) {
    // With no note held the bend moves nothing; the next note asks for the present bend itself.
    if (noteControllersEnabled && heldNotes_ > 0)
        FollowFrequency(channel + 1, bend);
}

void YMIDIControllers::FollowFrequency(int channel, double bend) {
    for (const YNoteControllerRecord& record : noteControllers)
        if (record.Hears(channel) && record.FollowsFrequency())
            plugin_.MoveParameter(record.target, record.GetFrequencyValue(lastNote_, bend));
}

void YMIDIControllers::ProcessNote(const YMIDINoteEvent& event) {
    const int channel = event.channel + 1;
    lastController.Set({channel, kVelocityOn});
    lastNote.Set({channel, event.note});
    // kVelocity hears both the start and the end of a note, kVelocityOn only the start, so a
    // release leaves its targets alone. Both depend on controllersEnabled, not on the switch of
    // the note controllers.
    Move(channel, kVelocity, event.velocity);
    if (event.isOn)
        Move(channel, kVelocityOn, event.velocity);

    // Counted before the switch is tested, so note controllers that are switched on during a note
    // find the right count.
    if (event.isOn) {
        heldNotes_++;
        lastNote_ = event.note;
    } else if (!event.sustained) {  // else the pedal will end it again
        // ForgetNotes may have set the count to 0 while keys were down, and their releases must
        // not take it below.
        heldNotes_ = std::max(heldNotes_ - 1, 0);
    }
    if (!noteControllersEnabled)
        return;
    if (event.isOn)
        FollowFrequency(channel, plugin_.GetPitchBend());
    // GetSwitchedValue gets the target's present position as well; when it gives no value, the
    // target stays where it is.
    for (const YNoteControllerRecord& record : noteControllers)
        if (record.Hears(channel))
            if (const auto position = record.GetSwitchedValue(event, plugin_.GetParameter(record.target)))
                plugin_.MoveParameter(record.target, *position);
}
