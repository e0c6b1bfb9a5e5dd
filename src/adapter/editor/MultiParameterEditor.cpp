/*
 * Edits one multiparameter through a draft. Controls write into draft_ and notify Commit(), which
 * sends the draft to the plug-in's multiparameter, tells the plug-in's editor if something it
 * shows has changed, and adapts this window. In the other direction, ShowEverything() and
 * ShowMoved() load the draft again from the original and refresh the controls. Copy and Paste
 * bypass the draft and work on the original directly. Two remembered states, face_ and shown_,
 * keep the costlier updates to the cases where they matter.
 */
#include "adapter/editor/MultiParameterEditor.h"

#include "adapter/editor/MultiParameterHelp.h"
#include "adapter/editor/YMultiParameterBanks.h"
#include "adapter/editor/YMultiParameterTargets.h"
#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YEdit.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YSelector.h"
#include "controls/YTracker.h"
#include "io/YModule.h"
#include "io/YUnitValues.h"
#include "io/YValueChoice.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"

using Editor = YAudioEffectPluginToAudioPluginAdapter::MultiParameterEditor;
using Settings = YMultiParameterSettings;

// The index counts from zero but the user sees it from one: index 0 gives the window name
// MultiParameterEditor1 and the number 1 in the caption. ShowMode() has to come last, because it
// uses switchTime_, targets_ and banks_, which are set on the way.
Editor::MultiParameterEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin, int index)
    : YEditorWindow(owner, YFormat(u"MultiParameterEditor{0}", index + 1),
                    YTranslate(u"Multiparameter ") + YString::FromInteger(index + 1), plugin),
      draft_(plugin.multiParameters[index]) {
    constexpr YSize kSize{700, 430};  // below the names
    GetPanels().placing.minimalClientSize = kSize;
    SetHelp(YGetModuleInstance().LoadDocumentation(u"FMultiParameter"));
    AddClipboard();
    AddGlobal();
    auto& area = GetPanels().AddChild<YContainer>(u"area");
    GetPanels().SetClientControl(&area);
    auto& column = area.AddLayout<YLayoutVertical>();
    targets_ = &area.AddChild<YMultiParameterTargets>(*this, plugin, draft_);
    targets_->onNotify.AddHandler(this, &MultiParameterEditor::Commit);
    column.Add(*targets_);
    banks_ = &area.AddChild<YMultiParameterBanks>(plugin, draft_);
    banks_->onNotify.AddHandler(this, &MultiParameterEditor::Commit);
    column.Add(*banks_);
    ShowMode();
}

void Editor::AddClipboard() {
    const auto add = [this](const YString& name, YStdIcon icon, const YString& help) -> YCaptionButton& {
        auto& button = AddCaptionButton(std::make_unique<YCaptionButton>(name, YContentDataRef::FromPicture(icon)));
        button.help = YTranslate(help);
        return button;
    };
    // Copies what the plug-in holds, not the draft.
    add(u"Copy", YStdIcon::ClipboardCopy, MultiParameterHelp::kCopy)
        .onClick.AddHandler(this, [this](const YOnItemParams<YCaptionButton*>&) { draft_.GetOriginal().Copy(); });
    add(u"Paste", YStdIcon::ClipboardPaste, MultiParameterHelp::kPaste)
        .onClick.AddHandler(this, &MultiParameterEditor::Paste);
}

void Editor::AddGlobal() {
    auto& panel = GetPanels().AddChild<YPanel>(u"global");
    GetPanels().AddLayout<YLayoutTop>().Add(panel);
    auto& grid = panel.AddLayout<YLayoutGrid>(4);
    name_ = &AddEdit(panel, u"Name", MultiParameterHelp::kName, &Settings::name);
    group_ = &AddEdit(panel, u"Group", MultiParameterHelp::kGroup, &Settings::group);
    const auto addChoice = [&](const YString& name, const YString& label, const YString& help,
                               std::unique_ptr<YValue> value) {
        AddRow(panel, label, help, panel.AddChild<YSelector>(name, std::move(value)));
    };
    addChoice(u"Mode", u"Mode", MultiParameterHelp::kMode,
              std::make_unique<YValueEnum<YMultiParameterMode>>(draft_.Bind(&Settings::mode)));
    addChoice(u"ValueMode", u"Value mode", MultiParameterHelp::kValueMode,
              std::make_unique<YValueEnum<YMultiParameterValueMode>>(draft_.Bind(&Settings::valueMode)));

    auto& time = panel.AddChild<YTracker>(
        u"SwitchTime", std::make_unique<YValueTimeMS>(draft_.Bind(&Settings::switchTime), 0, Settings::kMaxSwitchTime));
    AddRow(panel, u"Switch time", MultiParameterHelp::kSwitchTime, time);
    // The record is fetched through a lambda, so it is looked up on the original at each call
    // instead of being fixed when the window is built.
    HoldWhilePressed(time, [this] { return &draft_.GetOriginal().GetSwitchTimeRecord(); });
    switchTime_ = &time;
    AddButtons(grid);
}

// Hooks the control up to Commit(), so whatever changes the draft on the same notification must
// have been registered before this is called.
void Editor::AddRow(YControl& panel, const YString& label, const YString& help, YControl& control) {
    control.SetHelp(YTranslate(help));
    control.onNotify.AddHandler(this, &MultiParameterEditor::Commit);
    panel.AddLabeledRow(YContentDataRef::FromText(YTranslate(label)), control);
}

YEdit& Editor::AddEdit(YControl& panel, const YString& name, const YString& help, YString Settings::*text) {
    auto& edit = panel.AddChild<YEdit>(name, draft_.GetSettings().*text);
    // Registered before AddRow() adds Commit(), so that the draft already has the new text when it
    // is sent; this relies on handlers running in the order they were added. Capturing edit by
    // reference is fine after the return, since it refers to the child control and not to a local
    // object.
    edit.onNotify.AddHandler(this, [=, this, &edit](const YOnNotifyParams&) {
        draft_.Change([=, written = edit.GetText()](Settings& settings) { settings.*text = written; });
    });
    AddRow(panel, name, help, edit);
    return edit;
}

// These buttons do not go through AddRow(), so a click does not commit by itself: StoreDefault()
// and EditInfo() call Commit() once they have changed the draft.
void Editor::AddButtons(YLayoutGrid& grid) {
    auto& buttons = grid.GetOwner().AddChild<YContainer>(u"Buttons");
    auto& row = buttons.AddLayout<YLayoutHorizontal>();
    const auto add = [&](const YString& name, const YString& text, const YString& help,
                         void (MultiParameterEditor::*act)()) {
        auto& button = buttons.AddChild<YButton>(name, YContentDataRef::FromText(YTranslate(text)));
        button.SetHelp(YTranslate(help));
        button.onClick.AddHandler(this, act);
        row.Add(button);
    };
    add(u"SetDefault", u"Set current value as default", MultiParameterHelp::kSetDefault,
        &MultiParameterEditor::StoreDefault);
    add(u"Info", u"Info", MultiParameterHelp::kInfo, &MultiParameterEditor::EditInfo);
    grid.Add(buttons, 2);
}

// Sending comes first because the face includes the value text of the original, which should
// already reflect the change. The switch time, for example, is not part of the face, so dragging
// it does not call TellEditor() unless that text changes too.
void Editor::Commit() {
    draft_.Send();
    const Face face = GetFace();
    if (std::exchange(face_, face) != face)
        TellEditor();
    ShowMode();
}

// Filled by position, so the order must follow the fields of Face; several are YString, and
// swapping those would still compile. It also initialises face_ during construction, which works
// because draft_ is declared before face_.
Editor::Face Editor::GetFace() const {
    const Settings& now = draft_.GetSettings();
    return {now.name,      now.group,     now.info,
            now.mode,      now.valueMode, now.defaultValue,
            now.bankCount, now.IsUsed(),  draft_.GetOriginal().GetPresentText()};
}

void Editor::ShowMode() {
    const Settings& settings = draft_.GetSettings();
    switchTime_->SetEnabled(settings.HasSwitch());
    banks_->SetVisible(settings.HasBanks());
    // Without banks the targets get the full share of the height, with banks they give it up.
    targets_->placing.ratio.height = settings.HasBanks() ? 0 : 100;
    targets_->Actualise();
    banks_->Actualise();
    // Everything is only measured anew when there is more or less of it, not for each step of a drag.
    const std::pair shown(settings.HasBanks() ? settings.bankCount : 0, settings.targets.size());
    // Hidden banks count as 0, so switching them off is noticed even if bankCount stays: 4 banks
    // and 3 targets go from (4, 3) to (0, 3).
    if (std::exchange(shown_, shown) != shown)
        InvalidateMinimalSizes();
}

// Takes over the original as it is now, discarding the draft. The face is renewed without telling
// the editor, so the next Commit() compares with this state. An edit that already has the right
// text is left untouched.
void Editor::ShowEverything() {
    draft_.Load();
    face_ = GetFace();
    for (auto [edit, text] : {std::pair(name_, &Settings::name), std::pair(group_, &Settings::group)})
        if (const YString& now = draft_.GetSettings().*text; edit->GetText() != now)
            edit->SetText(now);
    targets_->ShowShape();
    ShowValues();
    ShowMode();
    Invalidate();
}

// For a change of value alone. Updating face_.value keeps the next Commit() from reporting this
// movement again. Send() goes before Load(), as loading first would overwrite changes that are
// still only in the draft.
void Editor::ShowMoved() {
    face_.value = draft_.GetOriginal().GetPresentText();  // the editor has shown it, too
    draft_.Send();
    draft_.Load();
    ShowValues();
}

void Editor::OnTick() {
    if (draft_.GetSettings().HasBanks())
        banks_->ShowPosition();
}

void Editor::StoreDefault() {
    draft_.Change([](Settings& settings) { settings.defaultValue = settings.value; });
    Commit();
}

// Resetting first destroys the previous dialog before the new one is made; assignment alone would
// do so only afterwards. The callback may use this because the window owns the dialog.
void Editor::EditInfo() {
    info_.reset();
    info_ = YShowEditTextWindow(*this,
                                {.caption = YTranslate(u"Specify multiparameter information"),
                                 .text = draft_.GetSettings().info,
                                 .isMultiLine = true},
                                [this](const YString& text) {
                                    draft_.Change([=](Settings& settings) { settings.info = text; });
                                    Commit();
                                });
}

// If pasting throws, the two calls after it are skipped and the window stays as it was.
// TellEditor() is called directly because ShowEverything() renews face_, after which Commit()
// would find no difference.
void Editor::Paste() {
    YShowFailure(*this, [this] {
        draft_.GetOriginal().Paste();
        TellEditor();
        ShowEverything();
    });
}
