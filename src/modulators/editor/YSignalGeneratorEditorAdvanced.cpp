/*
 * Builds the controls that edit a generator's settings in place, and reports their changes to the
 * editor that owns the window. YBindSetting ties a value to its setting, so a handler has only to
 * call the editor's FinishEdit or OnHarmonicChanged. Controls gathered in values_ and
 * transformations_ on construction are what Actualise brings up to date when the settings have
 * changed elsewhere. UpdateEnabledPanels then disables what has no effect at present: a
 * transformation that is switched off, or the sample panel while there is no custom cycle.
 */
#include "modulators/editor/YSignalGeneratorEditorAdvanced.h"

#include "controls/YCaptionButton.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YPanel.h"
#include "controls/YTracker.h"
#include "modulators/editor/YBindSetting.h"
#include "modulators/editor/YSampleDialog.h"
#include "modulators/editor/YSignalGeneratorEditor.h"
#include "modulators/editor/YSignalGeneratorHelp.h"
#include "windows/YMessageBox.h"

namespace Help = YSignalGeneratorHelp;

namespace {

// Value is the unit class that shows the number, such as percents or degrees. The setting itself
// runs from minimum to 1, and its default is 0 whatever the minimum is, so a range from -1 has its
// default in the middle and one from 0 at its lower end.
template <class Value>
std::unique_ptr<YValue> MakeValue(const YValueRef<double>& setting, double minimum) {
    auto value = std::make_unique<Value>(setting, minimum, 1);
    value->SetDefault(0);
    return value;
}

}  // namespace

YSignalGeneratorEditorAdvanced::YSignalGeneratorEditorAdvanced(YSignalGeneratorEditor& editor)
    : YWindow(&editor, u"AdvancedShapeEditor", YTranslate(u"Advanced settings")), editor_(editor) {
    options.savesChildren = false;  // they show the generator's settings
    placing.minimalClientSize.width = 300;
    SetHelp(YTranslate(Help::kAdvancedWindow));
    const YOkCancelButtons buttons(*this, false);
    auto& container = AddChild<YContainer>(u"Container");
    AddLayout<YLayoutTop>().Add(container);
    AddCustomSample(container);
    AddShape(container);
    AddHarmonics(container);
    auto& row = AddLayout<YLayoutHorizontal>();
    // A reference, because the envelopes and flags passed on from it are edited in place. With a
    // copy the controls would change something that the generator never reads.
    YSignalOperations& operations = editor.GetGenerator().settings.operations;
    AddTransformation(row, u"Transform", u"Shape transformation", Help::kTransform, operations.transform,
                      operations.transforms);
    AddTransformation(row, u"AmplitudeTransform", u"Amplitude transformation", Help::kAmplitudeTransform,
                      operations.amplitudeTransform, operations.transformsAmplitude);
    // Comes last because it uses customSample_, which is null until AddCustomSample has run, and
    // the list that AddTransformation fills. It also gives the panels their first state, as the
    // constructor doesn't call Actualise.
    UpdateEnabledPanels();
}

YPanel& YSignalGeneratorEditorAdvanced::AddPanel(YControl& container, const YString& name, const YString& caption,
                                                 const YString& help) {
    auto& panel = container.AddChild<YPanel>(name);
    panel.SetCaption(YTranslate(caption), YCaptionType::Normal);
    panel.SetHelp(YTranslate(help));
    container.AddLayout<YLayoutTop>().Add(panel);
    return panel;
}

// Returns the tracker so that a caller can adjust it further, as the phases do to hide their value
// button. The tracker is also put into values_; one created without this method would not follow
// changes made elsewhere.
YTracker& YSignalGeneratorEditorAdvanced::AddTracker(YPanel& panel, const YString& label, const YString& name,
                                                     const YString& help, std::unique_ptr<YValue> value,
                                                     std::function<void()> onChanged) {
    auto& tracker = panel.AddChild<YTracker>(name, std::move(value));
    // Without a label the panel must already have a layout, because back() of an empty list is
    // undefined. AddHarmonics meets this by adding its grid first.
    if (label.IsEmpty())
        panel.GetLayouts().back()->Add(tracker);
    else
        panel.AddLabeledRow(YContentDataRef::FromText(YTranslate(label)), tracker);
    tracker.SetHelp(YTranslate(help));
    // The callback is moved into the handler, which outlives this call; a reference to the
    // parameter would dangle.
    tracker.onNotify.AddHandler(this, [change = std::move(onChanged)](const YOnNotifyParams&) { change(); });
    values_.push_back(&tracker);
    return tracker;
}

void YSignalGeneratorEditorAdvanced::AddCustomSample(YControl& container) {
    customSample_ = &AddPanel(container, u"CustomSample", u"Custom sample", Help::kCustomSample);
    auto load = std::make_unique<YCaptionButton>(u"Load", YContentDataRef::FromText(YTranslate(u"Load sample")));
    load->help = YTranslate(Help::kLoadSample);
    load->onClick.AddHandler(this, &YSignalGeneratorEditorAdvanced::OnLoadCustomSample);
    customSample_->AddCaptionButton(std::move(load));
    YSignalGenerator& generator = editor_.GetGenerator();
    AddTracker(*customSample_, u"Depth", u"Depth", Help::kDepth,
               MakeValue<YValuePercents>(YBindSetting(generator, generator.settings.customDepth), 0),
               [this] { editor_.FinishEdit(); });
}

void YSignalGeneratorEditorAdvanced::AddShape(YControl& container) {
    YPanel& panel = AddPanel(container, u"Shape", u"Shape", Help::kShape);
    YSignalGenerator& generator = editor_.GetGenerator();
    YSignalOperations& operations = generator.settings.operations;
    // This helper captures by reference because it is used only while the method runs. The handler
    // inside it is called later, so it copies kind and the window's pointer instead.
    const auto add = [&](const YString& label, const YString& name, const YString& help, std::unique_ptr<YValue> value,
                         YSignalEdit kind) -> YTracker& {
        return AddTracker(panel, label, name, help, std::move(value), [this, kind] { editor_.FinishEdit(kind); });
    };
    const auto addPercents = [&](const YString& label, const YString& name, const YString& help, double& setting) {
        add(label, name, help, MakeValue<YValuePercents>(YBindSetting(generator, setting), -1),
            YSignalEdit::Transformation);
    };
    // The setting counts in whole turns: -0.5 is shown as -180°, and the range from -1 to 1 covers
    // one turn in either direction. It has its own kind of edit, while the three percentages below
    // report a transformation.
    add(u"Phase", u"Phase", Help::kPhase, MakeValue<YValueDegreesFrom01>(YBindSetting(generator, operations.phase), -1),
        YSignalEdit::Phase)
        .ShowValueButton(false);  // "-180° (-50%)" is too long for it
    addPercents(u"Skew", u"Skew", Help::kSkew, operations.skew);
    addPercents(u"Full skew", u"FullSkew", Help::kFullSkew, operations.fullSkew);
    addPercents(u"Halve", u"Halve", Help::kHalve, operations.halve);
}

void YSignalGeneratorEditorAdvanced::AddHarmonics(YControl& container) {
    // The first harmonic is the signal itself, so numbering starts at 2: index 0 is labelled "2".
    // The three columns take the label, the level and the phase, which is added without a label to
    // stay in the same row.
    constexpr int kFirst = 2, kColumns = 3;
    YPanel& panel = AddPanel(container, u"Harmonics", u"Harmonics", Help::kHarmonics);
    panel.AddLayout<YLayoutGrid>(kColumns);
    YSignalGenerator& generator = editor_.GetGenerator();
    YSignalOperations& operations = generator.settings.operations;
    for (int i = 0; i < YSignalOperations::kHarmonics; i++) {
        const YString number = YString::FromInteger(i + kFirst);
        // Level and phase share one numbering for the editor. For the 5th harmonic i is 3, so its
        // level reports 6 and its phase 7. The index is copied into the handlers, as the loop
        // variable is gone when they run.
        AddTracker(panel, number, number, Help::kHarmonicLevel,
                   MakeValue<YValuePercents>(YBindSetting(generator, operations.harmonicLevels[i]), -1),
                   [this, i] { editor_.OnHarmonicChanged(2 * i); });
        AddTracker(panel, {}, number + u"phase", Help::kHarmonicPhase,
                   MakeValue<YValueDegreesFrom01>(YBindSetting(generator, operations.harmonicPhases[i]), 0),
                   [this, i] { editor_.OnHarmonicChanged(2 * i + 1); })
            .ShowValueButton(false);
    }
}

// The envelope and the flag must belong to the generator's settings and last as long as the
// window, since the control keeps using them. The envelope's control also gets the generator's
// lock, because both work on the same envelope.
void YSignalGeneratorEditorAdvanced::AddTransformation(YLayout& row, const YString& name, const YString& caption,
                                                       const YString& help, YEnvelope& envelope, bool& isEnabled) {
    YSignalGenerator& generator = editor_.GetGenerator();
    auto& control = AddChild<YEnvelopeEditorControl>(name, &envelope, &generator.GetLock());
    control.SetControlType(YControlType::Panel);
    control.SetCaption(YTranslate(caption), YCaptionType::Normal);
    control.placing.minimalClientSize.width = 350;  // room for the caption beside its buttons
    control.SetHelp(YTranslate(help));
    control.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { editor_.FinishEdit(); });
    row.Add(control);

    // One binding serves twice: the button switches the flag through it, and UpdateEnabledPanels
    // reads the flag through the copy in transformations_. So the click handler needn't set
    // anything and only reports the edit.
    const YValueRef<bool> enabled = YBindSetting(generator, isEnabled);
    auto button = std::make_unique<YCaptionButton>(u"Enabled", YContentDataRef::FromPicture(YStdIcon::Enable));
    button->help = YTranslate(Help::kEnabled);
    button->isBeforeText = button->switchable = true;
    button->switched = enabled;
    button->onClick.AddHandler(this, [this](const YOnNotifyParams&) { editor_.FinishEdit(); });
    control.AddCaptionButton(std::move(button));
    control.AddPresetButtons(control);
    transformations_.push_back({control, enabled});
}

void YSignalGeneratorEditorAdvanced::Actualise() {
    for (YControlValue* value : values_)
        value->Actualise();
    UpdateEnabledPanels();
    Invalidate();
}

// Has to run again whenever a flag or the custom cycle may have changed, which Actualise takes
// care of. The flags are read through their bindings before the lock is taken; customCycle is read
// directly and therefore under the lock.
void YSignalGeneratorEditorAdvanced::UpdateEnabledPanels() {
    for (const Transformation& transformation : transformations_)
        transformation.control.SetChildrenEnabled(transformation.isEnabled.Get());
    const YSignalGenerator& generator = editor_.GetGenerator();
    const YLockGuard lock(generator.GetLock());
    customSample_->SetChildrenEnabled(!generator.settings.customCycle.empty());
}

void YSignalGeneratorEditorAdvanced::OnLoadCustomSample() {
    YShowFailure(*this, [this] {
        const YChosenSample chosen = YChooseSample(*this, YTranslate(u"Load custom sample"));
        // No sample means that none was chosen. Returning here leaves the present cycle alone and
        // reports no edit. An exception likewise leaves the function before FinishEdit.
        if (!chosen.sample)
            return;
        editor_.GetGenerator().SetWaveformFromSample(*chosen.sample);
        editor_.FinishEdit();
    });
}
