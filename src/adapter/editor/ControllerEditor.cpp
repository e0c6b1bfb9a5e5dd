/*
 * Builds the MIDI settings window from three panels: controllers, notes and the preset switch
 * trigger. Their controls work directly on the records of the plug-in, and those of the first two
 * panels look up the selected record at each access, so a new selection needs no new controls. On
 * each tick the window compares the counts of played controllers and notes with those it saw last,
 * and passes news on to whatever is learning. Learning ends when the window or its owner is
 * hidden.
 */
#include "adapter/editor/ControllerEditor.h"

#include "adapter/editor/ControllerHelp.h"
#include "adapter/editor/RangeModeHelp.h"
#include "adapter/editor/YControllerControls.h"
#include "controls/YCheckBox.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YTracker.h"
#include "controls/YWindowRecord.h"
#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "presets/editor/YPresetButtons.h"

using Editor = YAudioEffectPluginToAudioPluginAdapter::ControllerEditor;
using Record = YControllerPanel::Record;

namespace {

// Makes a getter and a setter from one function that finds the field. It is called at each access
// and must return a reference to the live field, or a choice would be written to a copy.
template <class E>
YValueRef<E> BindChoice(std::function<YRelaxed<E>&()> get) {
    return {[get] { return get().Get(); }, [get](E chosen) { get() = chosen; }};
}

}  // namespace

Editor::ControllerEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin, std::optional<int> controller)
    : YEditorWindow(owner, u"MIDISettings", YTranslate(u"MIDI settings"), plugin) {
    constexpr int kWidth = 600;
    GetPanels().placing.minimalClientSize.width = kWidth;
    SetHelp(YTranslate(ControllerHelp::kMIDISettings));
    YAddPresetButtons(*this, presetManager_);
    AddControllers();
    AddNotes();
    AddPresetSwitch();
    ReportEdits();
    // Before ShowRangeMode, which greys controls according to the selected record. Without a given
    // controller the panel keeps its own selection.
    if (controller)
        controllers_->Select(*controller, true);
    ShowRangeMode();
    // What was played before the window opened teaches nothing.
    playedControllers_ = plugin.controllers.lastController.count.Get();
    playedNotes_ = plugin.controllers.lastNote.count.Get();
}

void Editor::StorePresetSettings(YXMLItem& preset) {
    YXMLArchive archive(preset, YXMLArchive::Mode::Save);
    // The preset switch trigger is no part of these presets; the stepper serializes it separately.
    plugin_.controllers.Serialize(archive);
}

void Editor::LoadPresetSettings(const YXMLItem& preset) {
    YXMLArchive archive(preset);
    // The same Serialize as for storing, here with an archive that loads. The records change
    // behind the controls, so everything is shown anew afterwards.
    plugin_.controllers.TakeOver([&] { plugin_.ReplaceState([&] { plugin_.controllers.Serialize(archive); }); });
    ShowEverything();
}

void Editor::AddControllers() {
    std::vector<Record> records;
    // The panel gets pointers into the plug-in's records, so it edits them in place and they must
    // outlive it. The order must stay that of the array, because GetSelected serves as an index
    // into it.
    for (YMIDIControllerRecord& record : plugin_.controllers.controllers)
        records.push_back({&record.enabled, &record.value, &record.maxValue, &record.channel, &record.source,
                           &record.target, &record.targetName});
    controllers_ = &GetPanels().AddChild<YControllerPanel>(
        YControllerPanel::Texts{u"Controllers", u"Controllers", u"Controllers", ControllerHelp::kControllersPanel},
        *this, plugin_, std::move(records), plugin_.controllers.controllersEnabled);
    GetPanels().AddLayout<YLayoutTop>().Add(*controllers_);

    // Reads the selection when called, not when the controls are made. The lambdas below copy it
    // and so follow the selection too.
    const auto getRecord = [this]() -> YMIDIControllerRecord& {
        return plugin_.controllers.controllers[controllers_->GetSelected()];
    };
    YAddSource(controllers_->GetSource(), [=]() -> YRelaxed<int>& { return getRecord().source; });
    // A pointer to a member tells the panel which field to take from whichever record is selected.
    controllers_->AddPosition(u"Value", u"Value", ControllerHelp::kValue, &Record::value);
    maxValue_ = &controllers_->AddPosition(u"MaxValue", u"Max value", ControllerHelp::kMaxValue, &Record::maxValue);

    YControl& values = controllers_->GetValues();
    auto range =
        std::make_unique<YValuePercents>(YValueRef<double>([=] { return getRecord().range.value.Get(); },
                                                           [=](double width) { getRecord().range.SetValue(width); }),
                                         0, 1);
    // Read once, from the record selected at this moment, so one default serves for all of them,
    // while the value itself follows the selection.
    range->SetDefault(getRecord().range.defaultValue);
    auto& depth = values.AddChild<YTracker>(u"Depth", std::move(range));
    depth.SetHelp(YTranslate(ControllerHelp::kDepth));
    values.AddLabeledRow(YContentDataRef::FromText(YTranslate(u"Depth")), depth);
    // Depth is a parameter, so its edits go to the host. The function finds the one that belongs
    // to the selected controller.
    SendToHost(depth, [=] { return &getRecord().range; });
    depth_ = &depth;
    YAddSwitcher(values, u"RangeMode", u"Range mode", kRangeModeHelp,
                 std::make_unique<YValueEnum<YRangeMode>>(
                     BindChoice<YRangeMode>([=]() -> YRelaxed<YRangeMode>& { return getRecord().rangeMode; })));
    auto& invert =
        values.AddChild<YCheckBox>(u"Invert", YContentDataRef::FromText(YTranslate(u"Invert")),
                                   YCheckedWhen({[=] { return getRecord().invert.IsOn(); },
                                                 [=](bool inverts) { getRecord().invert.SetValue(inverts ? 1 : 0); }}));
    invert.SetHelp(YTranslate(ControllerHelp::kInvert));
    SendToHost(invert, [=] { return &getRecord().invert; });
    // Must come after the labelled rows and before any other layout is added: the cast checks
    // nothing and relies on the last layout being their grid. The skipped cell stands where the
    // other rows have their label.
    auto& grid = static_cast<YLayoutGrid&>(*values.GetLayouts().back());
    grid.SkipCells(1);
    grid.Add(invert);
}

void Editor::AddNotes() {
    std::vector<Record> records;
    // The same kind of record as for controllers, with the note in the place of the source, so one
    // panel class serves both. Here, too, the order must match the array.
    for (YNoteControllerRecord& record : plugin_.controllers.noteControllers)
        records.push_back({&record.enabled, &record.value, &record.maxValue, &record.channel, &record.note,
                           &record.target, &record.targetName});
    notes_ = &GetPanels().AddChild<YControllerPanel>(
        YControllerPanel::Texts{u"Notes", u"Notes", u"NoteControllers", ControllerHelp::kNotesPanel}, *this, plugin_,
        std::move(records), plugin_.controllers.noteControllersEnabled);
    GetPanels().AddLayout<YLayoutTop>().Add(*notes_);

    const auto getRecord = [this]() -> YNoteControllerRecord& {
        return plugin_.controllers.noteControllers[notes_->GetSelected()];
    };
    YControl& source = notes_->GetSource();
    auto played = std::make_unique<YValueMIDINote>(
        YValueRef<int>([=] { return getRecord().note.Get(); }, [=](int number) { getRecord().note = number; }));
    // A fresh record supplies the default, 48, so it stays in step with the one in the class.
    played->SetDefault(YNoteControllerRecord().note);
    auto& note = source.AddChild<YTracker>(u"Note", std::move(played));
    note.SetHelp(YTranslate(ControllerHelp::kNote));
    source.AddLabeledRow(YContentDataRef::FromText(YTranslate(u"Note")), note);
    // For the modes that follow the frequency this is the position at the lowest one; for the
    // others it is the position for off.
    notes_->AddPosition(u"MinValue", u"Min value", ControllerHelp::kMinValue, &Record::value);
    notes_->AddPosition(u"MaxValue", u"Max value", ControllerHelp::kNoteMaxValue, &Record::maxValue);
    YAddSwitcher(notes_->GetValues(), u"Mode", u"Mode", ControllerHelp::kMode,
                 std::make_unique<YValueEnum<YNoteControllerMode>>(BindChoice<YNoteControllerMode>(
                     [=]() -> YRelaxed<YNoteControllerMode>& { return getRecord().mode; })));
}

void Editor::AddPresetSwitch() {
    YPresetStepper& stepper = plugin_.presetStepper;
    presetSwitch_ = &GetPanels().AddChild<YPanel>(u"PresetSwitchTrigger");
    presetSwitch_->SetCaption(YTranslate(u"Preset switch trigger"), YCaptionType::Normal);
    presetSwitch_->SetHelp(YTranslate(ControllerHelp::kPresetSwitchTriggerPanel));
    // There is only one stepper, so these functions hold a reference to it instead of looking up a
    // selection. It must outlive the window.
    YAddEnableButton(*presetSwitch_, {[&stepper] { return stepper.enabled.Get(); },
                                      [this, &stepper](bool on) {
                                          stepper.enabled = on;
                                          // This flag is no host parameter, so the edit is
                                          // reported by hand, as it is in LearnController.
                                          plugin_.userEdits.Raise();
                                          presetSwitch_->SetChildrenEnabled(on);
                                      }});
    // The flag lives in the stepper because ProcessController and ProcessNote read it: while it is
    // set, what is played to teach changes no preset.
    YAddLearnButton(*presetSwitch_, {[&stepper] { return stepper.isLearning.Get(); },
                                     [&stepper](bool learns) { stepper.isLearning = learns; }});
    // The function above runs only on a change, so the first state is set here.
    presetSwitch_->SetChildrenEnabled(stepper.enabled);
    presetSwitch_->AddLayout<YLayoutGrid>(4).columnGroup = 2;
    YAddChannel(*presetSwitch_, [&stepper]() -> YRelaxed<int>& { return stepper.channel; });
    YAddSource(*presetSwitch_, [&stepper]() -> YRelaxed<int>& { return stepper.source; });
    GetPanels().AddLayout<YLayoutTop>().Add(*presetSwitch_);
}

// For changes that come from outside the controls, such as a loaded preset.
void Editor::ShowEverything() {
    controllers_->Actualise();
    notes_->Actualise();
    presetSwitch_->SetChildrenEnabled(plugin_.presetStepper.enabled);
    presetSwitch_->Invalidate();
}

void Editor::ShowMoved() {
    ShowValues();
    controllers_->ShowSwitches();
    notes_->ShowSwitches();
}

// What the range mode of the selected controller leaves out is grey.
void Editor::ShowRangeMode() {
    const YMIDIControllerRecord& record = plugin_.controllers.controllers[controllers_->GetSelected()];
    // GetPosition uses maxValue only for an interval and width only for the other modes, so
    // exactly one of the two controls is enabled at a time.
    const bool isInterval = record.rangeMode == YRangeMode::Interval;
    maxValue_->SetEnabled(isInterval);
    depth_->SetEnabled(!isInterval);
}

void Editor::OnTick() {
    // Comes before the counts are compared, so that what was played while the owner was hidden
    // teaches nothing.
    if (!GetWindowRecord().owner->IsWindowVisible())  // the host has only hidden its own
        EndLearning();
    // Repeated on each tick, so a newly selected controller or another mode shows without a
    // handler of its own.
    ShowRangeMode();
    const YMIDIControllers& midi = plugin_.controllers;
    // One message is fetched however far the count has moved, so of several controllers played
    // between two ticks one teaches.
    if (midi.lastController.count.HasChanged(playedControllers_))
        LearnController(midi.lastController.Get());
    if (midi.lastNote.count.HasChanged(playedNotes_))
        notes_->Learn(midi.lastNote.Get());
}

void Editor::LearnController(YMIDIControllers::LastPlayed::Message message) {
    // The panel gets the message in any case, and the stepper only while it is learning. One
    // movement can teach both.
    controllers_->Learn(message);
    if (!plugin_.presetStepper.isLearning)
        return;
    plugin_.presetStepper.Learn(message.channel, message.number);
    plugin_.userEdits.Raise();
    // The channel and source have changed without their controls, which have to catch up.
    ShowValues();
}

bool Editor::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind == YSystemEvent::Kind::Hidden)
        EndLearning();
    // The base class still gets the event, whatever was done here.
    return YEditorWindow::ProcessSystemEvent(event);
}

// Nobody sees the buttons any more, and what is played is meant for the sound.
void Editor::EndLearning() {
    controllers_->EndLearning();
    notes_->EndLearning();
    // Exchange tells whether learning was on. While the owner is hidden this runs on each tick,
    // and so it repaints only the first time.
    if (plugin_.presetStepper.isLearning.Exchange(false))
        presetSwitch_->Invalidate();
}
