/*
 * Lets the user choose how the detector approaches a new level in attack and release, and draw
 * both curves. Choices and curves are written directly into the effect and its follower; the
 * window keeps no copy, so there is nothing to confirm or undo on closing. Each change then goes
 * through UpdateProcessing, which applies it and tells the host. When the effect changes from
 * elsewhere, Actualise brings the controls up to date.
 */
#include "effect/editor/YAdvancedSettingsWindow.h"

#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YSwitcher.h"
#include "effect/editor/QuellformEditorHelp.h"
#include "graphs/editor/YGraphEditor.h"
#include "io/YValueChoice.h"

QuellformAudioEffectPlugin::YAdvancedSettingsWindow::YAdvancedSettingsWindow(QuellformAudioEffectPlugin& effect,
                                                                             YControl& owner)
    : YWindow(&owner, u"AdvancedDetectorSettings", YTranslate(u"Advanced settings")),
      effect_(effect),
      distance_(0, 100, 20),
      speed_(0, 400, 100) {
    // Saved states of the child controls would compete with the values that the effect itself
    // holds.
    options.savesChildren = false;  // the controls show the settings of the sound
    SetHelp(YTranslate(QuellformEditorHelp::kAdvancedSettings));
    auto& panel = AddChild<YPanel>(u"EnvelopeDetector");
    panel.SetCaption(YTranslate(u"Envelope detector"), YCaptionType::Normal);
    panel.SetHelp(YTranslate(QuellformEditorHelp::kEnvelopeDetector));
    panel.AddLayout<YLayoutGrid>(2);
    AddShape(panel, u"AttackMode", u"Attack shape", QuellformEditorHelp::kAttackShape, effect.attackShape);
    AddShape(panel, u"ReleaseMode", u"Release shape", QuellformEditorHelp::kReleaseShape, effect.releaseShape);
    AddLayout<YLayoutTop>().Add(panel);

    auto& row = AddLayout<YLayoutHorizontal>();
    YDynamicsProcessorFollower& follower = effect.GetFollower();
    attackEditor_ = &AddCurve(row, u"AttackShape", u"Custom attack shape", QuellformEditorHelp::kCustomAttack, attack_,
                              follower.customAttack);
    releaseEditor_ = &AddCurve(row, u"ReleaseShape", u"Custom release shape", QuellformEditorHelp::kCustomRelease,
                               release_, follower.customRelease);
    // Has to come last, as it uses both editor pointers, which have no value before AddCurve has
    // returned.
    EnableCustomEditors();
}

void QuellformAudioEffectPlugin::YAdvancedSettingsWindow::AddShape(YControl& panel, const YString& name,
                                                                   const YString& label, const YString& help,
                                                                   YRelaxed<Shape>& shape) {
    // The switcher reads and writes through these two functions. They refer to the effect's own
    // setting, so the effect must outlive the window.
    auto value = std::make_unique<YValueEnum<Shape>>(
        YValueRef<Shape>([&shape] { return shape.Get(); }, [&shape](Shape chosen) { shape = chosen; }));
    auto& switcher = panel.AddChild<YSwitcher>(name, std::move(value));
    // The explanation of the modes is the same for attack and release, so it is added to each text
    // here.
    switcher.SetHelp(YTranslate(help) + YTranslate(QuellformEditorHelp::kShapeModes));
    switcher.onNotify.AddHandler(this, &YAdvancedSettingsWindow::OnShapeChanged);
    panel.AddLabeledRow(YContentDataRef::FromText(YTranslate(label)), switcher);
    shapes_.push_back(&switcher);
}

YGraphEditor& QuellformAudioEffectPlugin::YAdvancedSettingsWindow::AddCurve(YLayout& row, const YString& name,
                                                                            const YString& caption, const YString& help,
                                                                            YEnvelopeGraph& graph,
                                                                            YEnvelope& envelope) {
    constexpr YSize kSize{330, 240};
    auto& editor = AddChild<YGraphEditor>(name);
    editor.SetCaption(YTranslate(caption), YCaptionType::Normal);
    editor.SetHelp(YTranslate(help));
    editor.placing.minimalClientSize = kSize;
    editor.xAxis.renderer = &distance_;
    editor.yAxis.renderer = &speed_;
    // The envelope belongs to the follower. The graph gets the effect's lock along with it, since
    // the processing uses the same data.
    graph.SetEnvelope(&envelope, &effect_.GetLock());
    graph.onChange.AddHandler(this, &YAdvancedSettingsWindow::UpdateProcessing);
    editor.AddGraph(graph, true);
    row.Add(editor);
    return editor;
}

// Reads the choices anew, then enables the curve editors to match, and repaints because the curves
// may have changed as well. It does not call UpdateProcessing: nothing was changed by the user, so
// the host need not hear of it.
void QuellformAudioEffectPlugin::YAdvancedSettingsWindow::Actualise() {
    for (YControl* shape : shapes_)
        shape->Actualise();
    EnableCustomEditors();
    Invalidate();
}

void QuellformAudioEffectPlugin::YAdvancedSettingsWindow::UpdateProcessing() {
    // The processing takes over the new setting before the host is told that something has
    // changed.
    effect_.UpdateProcessing();
    effect_.NotifyHost(YPluginNotification::Changed);
}

void QuellformAudioEffectPlugin::YAdvancedSettingsWindow::OnShapeChanged() {
    UpdateProcessing();
    EnableCustomEditors();
}

void QuellformAudioEffectPlugin::YAdvancedSettingsWindow::EnableCustomEditors() {
    // The comparison relies on the order of the enumeration: the custom shapes must stay behind
    // all the built-in ones. A new built-in shape placed after `Custom` would enable the editor by
    // mistake.
    attackEditor_->SetEnabled(effect_.attackShape >= Shape::Custom);
    releaseEditor_->SetEnabled(effect_.releaseShape >= Shape::Custom);
}
