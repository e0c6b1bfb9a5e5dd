/*
 * Builds the main editor around the effect's controls and keeps it in step with the plug-in.
 * CreateContent makes the scrolling frame with parameters and multiparameters, the strip of states
 * below and, if there are active presets, a simple view that takes turns with the frame. OnTick
 * then compares the plug-in's counters with those seen last and refreshes everything, the
 * parameters or just what the host has moved. Clicks in the caption go on to the plug-in or open a
 * menu, and SwitchView decides from isEdited which view is shown.
 */
#include "adapter/editor/YCustomEditor.h"

#include "adapter/editor/ABCDEditor.h"
#include "adapter/editor/SettingsWindow.h"
#include "adapter/editor/YActivePresetsView.h"
#include "adapter/editor/YChannelModeMenu.h"
#include "adapter/editor/YEditorWindows.h"
#include "adapter/editor/YMainMenu.h"
#include "adapter/editor/YMultiParameterCell.h"
#include "adapter/editor/YMultiParameterControl.h"
#include "adapter/editor/YStateStrip.h"
#include "controls/YCaptionButton.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutSide.h"
#include "controls/YLayoutSwitch.h"
#include "controls/YScroller.h"
#include "core/YVersion.h"
#include "io/YModule.h"
#include "plugin/YUserSettings.h"
#include "presets/editor/YPresetButtons.h"

using Editor = YArvenlabAudioEffectPlugin::YCustomEditor;

namespace {

constexpr char16_t kBypassHelp[] =
    u"<name>Bypass button</name> lets the sound through as it came. The delay stays the same, so you can compare at "
    u"any time.";
constexpr char16_t kPanicHelp[] =
    u"<name>! button</name> resets the plug-in state. You can use it to avoid any audio problems.<p>For example, if "
    u"some malfunctioning plug-in generates extremely high values for the input of this plug-in, a potential filter in "
    u"it may start generating very high values as well and as a result the playback will stop. You can just click this "
    u"button to reset the plug-in and the playback will start again.";

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(YTranslate(text)); }

}  // namespace

Editor::YCustomEditor(YAudioPlugin& plugin)
    : YEditor(plugin), plugin_(static_cast<YArvenlabAudioEffectPlugin&>(plugin)) {
    SetCaptionButtons({.close = false, .maximise = false, .minimise = false});  // the host's window has its own
}

// The preset manager keeps its window, and lives as long as the sound; but a window can only end in a call that serves
// windows.
Editor::~YCustomEditor() { plugin_.presetManager.window.reset(); }

// At least as wide as the graphs' caption bar needs beside the parameters.
YSize Editor::GetStartSize() const {
    constexpr YSize kStart{1180, 731};
    constexpr int kRoomForGraphs = 90;
    // Brings the smallest width back to unscaled units. If ScaleX(1000) gives 1500, a minimum of
    // 1650 becomes 1100; with 90 more that is 1190, which is wider than 1180 and wins. The 0
    // leaves the height at 731.
    const int smallest = static_cast<int>(std::lround(GetMinimalSize().width * 1000.0 / ScaleX(1000)));
    return kStart.Raised({smallest + kRoomForGraphs, 0});
}

void Editor::CreateContent() {
    // OnTick looks for changes from here on, not from where an earlier content stopped.
    stateLoads_ = parameterChanges_ = effectChanges_ = 0;
    AddCaption();
    // Has to exist before the next calls, which put their panels into its container; AddSimpleView
    // needs it too.
    frame_ = &AddChild<YScroller>(u"PluginParametersContainer", YAxes{}, YControlType::Empty);
    frame_->GetContainer().options.isHelpSection = false;
    AddParameters();
    AddMultiParameters();
    states_ = &AddChild<YStateStrip>(plugin_);
    states_->beforeLoading = [this] { EndDrags(); };
    AddLayout<YLayoutBottom>().Add(*states_);
    if (plugin_.activePresets.GetCount() > 0)
        AddSimpleView();
    else
        SetClientControl(frame_);
}

// A large scale needs more than a small screen has. Then the panels scroll, and nothing is out of reach.
void Editor::FitInto(YSize room) {
    const YSize panels = frame_->GetMinimalSize();
    const YSize largest = simpleView_ ? panels.Raised(simpleView_->GetMinimalSize()) : panels;
    // What lies around the panels is the whole minimum less the larger of the two views. With a
    // minimum of 1000 by 800 and views of 900 by 600, 100 by 200 lie around; a room of 1000 by 700
    // leaves the frame 900 by 500, 100 less than the panels' height.
    frame_->FitInto(room - (GetMinimalSize() - largest));
}

void Editor::ForgetContent() {
    // Lets go of the effect's controls while parameters_ can still be used.
    parameters_->UpdateControls(nullptr);
    parameters_ = nullptr;
    multiParameters_ = {};
    states_ = nullptr;
    simpleView_ = nullptr;
    frame_ = nullptr;
}

void Editor::AddCaption() {
    // Makes the method repeatable: a second call would otherwise add the buttons twice.
    ClearCaptionButtons();
    SetCaptionContent(YContentDataRef::FromMarkup(
        YFormat(u"<p singleline=1>{0} <normal>({1})", YEscapeMarkup(plugin_.productName), YString(kVersionText))));
    const YModule& module = YGetModuleInstance();
    SetHelp(module.LoadDocumentation(u"Quellform"));

    plugin_.FollowExchangeSwitch();
    YAddPresetButtons(*this, plugin_.presetManager, {.look = {.isListed = plugin_.presetManager.isOffered}}).help =
        module.LoadDocumentation(u"FPresets");

    if (plugin_.activePresets.GetCount() > 0) {
        YCaptionButton& edit = AddCaptionButton(u"EditButton", Text(u"Edit"),
                                                module.LoadDocumentation(u"FActivePresets"), &Editor::OnEdit);
        edit.switchable = true;
        edit.switched = {[this] { return plugin_.activePresets.isEdited.Get(); },
                         [this](bool isOn) { plugin_.activePresets.isEdited = isOn; }};
    }
    YCaptionButton& bypass = AddCaptionButton(u"Bypass", Text(u"Bypass"), YTranslate(kBypassHelp), &Editor::OnBypass);
    bypass.switchable = true;
    bypass.switched = {[this] { return plugin_.bypass.Get(); }, [this](bool isOn) { plugin_.bypass = isOn; }};
    AddCaptionButton(u"Panic", YContentDataRef::FromText(u"!"), YTranslate(kPanicHelp), &Editor::OnPanic);
    channelMode_ =
        &AddCaptionButton(u"ChannelMode", {}, module.LoadDocumentation(u"FChannelMode"), &Editor::OnChannelMode);
    ShowChannelMode();
    AddCaptionButton(u"settings", Text(u"Settings"), module.LoadDocumentation(u"FPluginSettings"), &Editor::OnSettings);
}

YCaptionButton& Editor::AddCaptionButton(const YString& name, YContentDataRef content, const YString& help,
                                         void (YCustomEditor::*onClick)()) {
    auto& button = YControl::AddCaptionButton(std::make_unique<YCaptionButton>(name, std::move(content)));
    button.help = help;
    button.onClick.AddHandler(this, onClick);
    return button;
}

void Editor::AddSimpleView() {
    simpleView_ = &AddChild<YActivePresetsView>(plugin_);
    simpleView_->beforeLoading = [this] { EndDrags(); };
    simpleView_->onSwitched = [this] { OnEdit(); };
    auto& views = AddLayout<YLayoutSwitch>();
    views.Add(*simpleView_);
    views.Add(*frame_);
    SwitchView();
}

void Editor::SwitchView() {
    if (!simpleView_)
        return;
    // The cast relies on AddSimpleView, which puts the simple view into a YLayoutSwitch before it
    // calls this method.
    auto& views = static_cast<YLayoutSwitch&>(*simpleView_->GetLayout());
    if (plugin_.activePresets.isEdited)
        return views.ShowOnly(frame_);
    // Refreshed before it appears, so that what changed while the frame was shown is there at
    // once.
    simpleView_->Actualise();
    views.ShowOnly(simpleView_);
}

void Editor::AddParameters() {
    YControl& panels = frame_->GetContainer();
    parameters_ = &panels.AddChild<PluginParametersExt>(u"MainPluginParameters", plugin_);
    panels.SetClientControl(parameters_);
    parameters_->UpdateControls(&plugin_.GetEffect(), YUserSettings::GetEditorMode());
}

void Editor::AddMultiParameters() {
    YControl& panels = frame_->GetContainer();
    auto& panel = panels.AddChild<YPanel>(u"MultiParameters");
    panel.SetHelp(
        YTranslate(u"<name>Multiparameters panel</name> contains four controls, each of which can move several "
                   u"parameters at once."));
    panels.AddLayout<YLayoutBottom>().Add(panel);
    auto& row = panel.AddLayout<YLayoutHorizontal>();
    for (int i = 0; i < YMultiParameters::kCount; i++) {
        multiParameters_[i] = &panel.AddChild<YMultiParameterCell>(plugin_, i);
        row.Add(*multiParameters_[i]);
    }
}

void Editor::OnEdit() {
    // Reached from the caption button and from the simple view's onSwitched. This method does not
    // set isEdited itself; SwitchView goes by the value it finds.
    plugin_.userEdits.Raise();
    SwitchView();
}

// The button's switch writes plugin_.bypass; this hands the value found there on to SetBypass.
void Editor::OnBypass() { plugin_.SetBypass(plugin_.bypass); }
void Editor::OnPanic() { plugin_.Start(); }
void Editor::OnSettings() { YShowMainMenu(*this, plugin_); }

void Editor::OnChannelMode() {
    // The editor may have lost its window while the modal menu was open, and channelMode_ must not
    // be touched then.
    if (YShowChannelModeMenu(plugin_, *this) && IsAttached())
        ShowChannelMode();
}

void Editor::ShowChannelMode() {
    // Remembered so that OnTick calls this again only when the mode differs, for instance after a
    // change that did not come from the menu.
    shownChannelMode_ = plugin_.channelMode;
    channelMode_->content = YContentDataRef::FromText(YString(YGetChannelModeInfo(shownChannelMode_).label));
    RequestLayout();
    YRepaintSettingsWindow(*this);
}

// The counters are read before the values: what changes meanwhile is shown by the next tick.
void Editor::OnTick() {
    if (!IsWindowVisible())  // the host has only hidden its own
        std::ranges::for_each(multiParameters_, &YMultiParameterCell::EndLearning);
    // The three counters are asked before a branch is taken, so none is passed over. A load
    // outranks a changed effect, because ShowEverything refreshes the parameters as well.
    const bool isLoaded = plugin_.stateLoads.HasChanged(stateLoads_);
    const bool hasEffectChanged = plugin_.GetEffectChanges().HasChanged(effectChanges_);
    const bool hasHostMoved = plugin_.parameterChanges.HasChanged(parameterChanges_);
    if (isLoaded)
        ShowEverything();
    else if (hasEffectChanged)
        parameters_->Actualise();
    if (hasHostMoved)
        ShowMoved();
    if (shownChannelMode_ != plugin_.channelMode)
        ShowChannelMode();
    if (std::exchange(shownBypass_, plugin_.bypass) != shownBypass_)
        Invalidate();
    states_->Follow();
    YFollowEditorWindows(*this);
    if (simpleView_ && simpleView_->IsVisible())
        simpleView_->FollowLevels();
}

void Editor::ShowMoved() {
    plugin_.VisitAllAutomations([this](YAudioPluginAutomation& automation) {
        // Takes the mark away as it reads it, so a move is shown once.
        if (!automation.TakeChanged())
            return;
        parameters_->ShowParameter(automation);
        automation.UpdateEditor();
        // The loop goes on after a hit, so more than one multiparameter may show the same
        // automation.
        for (int i = 0; i < YMultiParameters::kCount; i++)
            if (plugin_.multiParameters[i].IsShownBy(automation))
                for (YMultiParameterControl* control : GetControls(i))
                    control->Actualise();
    });
}

void Editor::ShowEverything() {
    // Comes before the values are refreshed: a drag that began on the former state must not go on
    // with the new one.
    EndDrags();
    parameters_->Actualise();
    for (YMultiParameterCell* cell : multiParameters_)
        cell->Actualise();
    SwitchView();
    states_->Invalidate();
    YRepaintSettingsWindow(*this);
    if (YControl* dialog = FindShownDialog())  // it may show settings of the sound, too
        dialog->Actualise();
}

// The cell's control comes first and is there as long as the content is; the simple view adds a
// second if it has one for this multiparameter. Callers thus treat both alike, with one or two
// entries.
std::vector<YMultiParameterControl*> Editor::GetControls(int multiParameter) const {
    std::vector<YMultiParameterControl*> controls{&multiParameters_[multiParameter]->GetControl()};
    if (simpleView_)
        if (YMultiParameterControl* control = simpleView_->GetControls().GetControl(multiParameter))
            controls.push_back(control);
    return controls;
}

void Editor::EndDrags() {
    parameters_->EndDrags();
    for (int i = 0; i < YMultiParameters::kCount; i++)
        for (YMultiParameterControl* control : GetControls(i))
            control->EndDrag();
}

std::vector<int> Editor::GetHeldParameters() const {
    std::vector<int> held = parameters_->GetHeldHostParameters();
    std::ranges::copy(YGetHeldInEditorWindows(*this), std::back_inserter(held));
    // Without a dialog, or with one of another kind, the cast gives null and nothing is added.
    if (const auto* morph = dynamic_cast<const ABCDEditor*>(FindShownDialog()))
        std::ranges::copy(morph->GetHeldParameters(), std::back_inserter(held));
    // A multiparameter gives one entry even if its control is held in both views, as any_of asks
    // for a single hit.
    for (int i = 0; i < YMultiParameters::kCount; i++)
        if (std::ranges::any_of(GetControls(i), &YMultiParameterControl::IsHeld))
            held.push_back(plugin_.multiParameters[i].GetValueParameter().GetFirstIndex());
    return held;
}
