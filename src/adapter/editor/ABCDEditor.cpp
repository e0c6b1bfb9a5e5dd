/*
 * Opens a modal pad that passes the place of its handle to a preset morph, then settles what
 * becomes of the blend. Cancel brings the earlier settings back, and OK leaves the blend in the
 * current state. If that state is one of the four that were blended, the user is asked whether to
 * move the blend to E. The morph is made before the dialog and outlives it, since both the
 * restoring and the move need it.
 */
#include "adapter/editor/ABCDEditor.h"

#include "controls/YDialogButtons.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr int kBlendedStates = 4;  // the next one may take the blend

constexpr char16_t kQuestion[] =
    u"Preset {0} is currently selected, which means that the changes you have made using ABCD morphing will replace "
    u"it. ABCD morphing uses presets A, B, C and D, so next time you use it you would be morphing different presets, "
    u"because you are going to change one of them.<p><p><b>Would you like to select preset E, so that the ABCD "
    u"settings will be preserved?</b> The blend then replaces what is in E.";

// In the corner of the current state.
YPointF GetStart(int state) {
    // States from E on have no corner, so the handle starts in the middle.
    if (state >= kBlendedStates)
        return {0.5, 0.5};
    // The remainder gives the column and the quotient the row: C, state 2, starts at 0, 1, the
    // lower left.
    return {static_cast<double>(state % 2), static_cast<double>(state / 2)};
}

}  // namespace

YArvenlabAudioEffectPlugin::ABCDEditor::ABCDEditor(YControl& owner, YPresetMorph& morph, int currentState)
    : YWindow(&owner, u"ABCDEditor", YTranslate(u"ABCD morphing")), morph_(morph) {
    SetHelp(
        YTranslate(u"<name>ABCD morphing</name> blends the settings A, B, C and D while your music plays. Drag the "
                   u"handle: the closer it is to a corner, the more the sound resembles that setting. "
                   u"<value>OK</value> keeps the blend, <value>Cancel</value> brings back what was there before."));
    const YOkCancelButtons buttons(*this);
    pad_ = &AddChild<YMorphPad>(GetStart(currentState));
    SetClientControl(pad_);
    pad_->options.usesParentHelp = true;
    pad_->onNotify.AddHandler(
        this, [this](const YOnNotifyParams&) { morph_.MoveTo(pad_->GetPlace().x, pad_->GetPlace().y); });
}

std::vector<int> YArvenlabAudioEffectPlugin::ABCDEditor::GetHeldParameters() const {
    // Nothing counts as held once the handle is released, even though the blend remains.
    return pad_->IsHeld() ? morph_.GetMovedParameters() : std::vector<int>();
}

void YShowPresetMorph(YControl& owner, YArvenlabAudioEffectPlugin& plugin) {
    YControl& window = owner.GetTopLevel();
    YPresetMorph morph(plugin);  // until the blend has found its state
    {
        YArvenlabAudioEffectPlugin::ABCDEditor editor(window, morph, plugin.GetCurrentState());
        // Any other way to close the dialog counts as Cancel.
        if (editor.ShowModal() != static_cast<int>(YModalValue::Ok))
            return morph.Restore();
    }
    const int state = plugin.GetCurrentState();
    // The owner may have closed while the dialog was open, and the question needs it as its
    // parent.
    if (!morph.HasMoved() || state >= kBlendedStates || !YWindows::Get()->IsRegisteredWindow(&window))
        return;
    const char16_t letter = u'A' + state;
    const YString question = YFormat(YTranslate(kQuestion), YString(std::u16string_view(&letter, 1)));
    // A refusal leaves the blend in the current state, where it replaces what was there.
    if (!YMessageBoxQuestion(YContentDataRef::FromMarkup(question), &window, true))
        return;
    const YLockGuard guard(plugin.locks.editor);  // a project that the host loads now has to wait
    // Asked again because settings may have been loaded while the question was open. Under the
    // lock none can come between this check and the move.
    if (morph.HasMoved())
        plugin.MoveToState(kBlendedStates);
}
