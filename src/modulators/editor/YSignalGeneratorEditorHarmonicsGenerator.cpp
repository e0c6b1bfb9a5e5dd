/*
 * Edits the settings from which a generator's harmonics are made, and shows the analysed sound
 * with its period and message. Changes made in this window end in Regenerate, which has the
 * generator analyse, redraws the results and then tells the editor. Changes from elsewhere come
 * through Actualise, which refreshes the values and calls ShowSound if the path of the sound is a
 * different one. ShowSound may load that file, but it doesn't regenerate, so stored harmonics
 * survive opening the window or choosing a preset.
 */
#include "modulators/editor/YSignalGeneratorEditorHarmonicsGenerator.h"

#include "controls/YControlValue.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutSide.h"
#include "controls/YMultiLineEdit.h"
#include "core/YRandom.h"
#include "io/YUnitValues.h"
#include "modulators/editor/YBindSetting.h"
#include "modulators/editor/YSampleDialog.h"
#include "modulators/editor/YSignalGeneratorEditor.h"
#include "modulators/editor/YSignalGeneratorHelp.h"
#include "windows/YMessageBox.h"

namespace Help = YSignalGeneratorHelp;

// harmonics_ refers to the generator's own settings, so the generator must outlive the window. It
// is read from the constructor's parameter and bound once; the settings object has to stay where
// it is.
YSignalGeneratorEditorHarmonicsGenerator::YSignalGeneratorEditorHarmonicsGenerator(YSignalGeneratorEditor& editor)
    : YWindow(&editor, u"YSignalGeneratorHarmonicsGenerator", YTranslate(u"Harmonics generator")),
      editor_(editor),
      harmonics_(editor.GetGenerator().settings.harmonics) {
    options.savesChildren = false;  // they show the generator's settings
    SetHelp(YTranslate(Help::kHarmonicsGenerator));
    const YCloseButtonBar buttons(*this);
    AddGenerator();
    AddPostProcessor();
    AddSampleAnalyzer();
    // Must follow AddSampleAnalyzer, which creates log_ and the two graph editors; before that
    // their pointers are null and ShowLog would dereference one.
    ShowSound();
}

YPanel& YSignalGeneratorEditorHarmonicsGenerator::AddPanel(const YString& name, const YString& caption,
                                                           const YString& help) {
    auto& panel = AddChild<YPanel>(name);
    panel.SetCaption(YTranslate(caption), YCaptionType::Normal);
    panel.SetHelp(YTranslate(help));
    return panel;
}

// The setting must be part of this generator's harmonics, because the binding goes through that
// generator. The range is minimum to 1, and usual is the default in the same scale: 0.75 stands
// for 75%. Changing the value regenerates at once.
void YSignalGeneratorEditorHarmonicsGenerator::AddSetting(YPanel& panel, const YString& label, const YString& name,
                                                          const YString& help, double& setting, double minimum,
                                                          double usual) {
    auto value = std::make_unique<YValuePercents>(YBindSetting(editor_.GetGenerator(), setting), minimum, 1);
    value->SetDefault(usual);
    YControlValue& control = YAddLabeledValue(panel, editor_.GetValueKind(),
                                              YContentDataRef::FromText(YTranslate(label)), name, std::move(value));
    control.SetHelp(YTranslate(help));
    control.onNotify.AddHandler(this, &YSignalGeneratorEditorHarmonicsGenerator::Regenerate);
    values_.push_back(&control);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddGenerator() {
    YPanel& panel = AddPanel(u"Generator", u"Generator", Help::kGeneratorPanel);
    AddLayout<YLayoutTop>().Add(panel);
    AddSetting(panel, u"Harmonicity", u"Harmonicity", Help::kHarmonicity, harmonics_.harmonicity, -1, 0.5);
    AddSetting(panel, u"Slope", u"Slope", Help::kSlope, harmonics_.slope, -1, -0.5);
    AddSetting(panel, u"Fullness", u"Fullness", Help::kFullness, harmonics_.fullness, 0, 0.5);
    AddSetting(panel, u"Fundamental minimum", u"FundamentalMinimum", Help::kFundamentalMinimum,
               harmonics_.fundamentalMinimum, 0, 0.75);
    // The seed has no value control, only this button, so it isn't in values_ and Actualise has
    // nothing to refresh for it.
    auto& seed = panel.AddChild<YButton>(u"NewSeed", YContentDataRef::FromText(YTranslate(u"Random seed")),
                                         [this](const YOnClickParams&) { OnNewSeed(); });
    seed.SetHelp(YTranslate(Help::kNewSeed));
    panel.AddLayout<YLayoutTop>().Add(seed);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddPostProcessor() {
    YPanel& panel = AddPanel(u"PostProcessor", u"Post-processor", Help::kPostProcessor);
    AddLayout<YLayoutTop>().Add(panel);
    AddSetting(panel, u"Sharpen", u"Sharpen", Help::kSharpen, harmonics_.sharpen, -1, 0);
    AddSetting(panel, u"Noise", u"Noise", Help::kNoise, harmonics_.noise, 0, 0);
    AddSetting(panel, u"Clean", u"Clean", Help::kClean, harmonics_.clean, 0, 0);
    AddSetting(panel, u"Compress", u"Compress", Help::kCompress, harmonics_.compress, 0, 0);
    AddSetting(panel, u"Harmonize", u"Harmonize", Help::kHarmonize, harmonics_.harmonize, 0, 0);
}

void YSignalGeneratorEditorHarmonicsGenerator::AddSampleAnalyzer() {
    YPanel& panel = AddPanel(u"SampleAnalyzer", u"Sample analyzer", Help::kSampleAnalyzer);
    // The two panels before it are stacked at the top; this one takes the remaining client area,
    // which gives the graphs room to grow.
    SetClientControl(&panel);
    AddSetting(panel, u"Sample ratio", u"SampleRatio", Help::kSampleRatio, harmonics_.sampleRatio, 0, 1);
    auto& load = panel.AddChild<YButton>(u"File", YContentDataRef::FromText(YTranslate(u"Load file")),
                                         [this](const YOnClickParams&) { OnAnalyseAudioFile(); });
    load.SetHelp(YTranslate(Help::kLoadFile));
    panel.AddLayout<YLayoutTop>().Add(load);
    // Kept in a member because ShowLog fills it later. ShowLog also hides it while there is no
    // text, so an analysis without a message leaves no empty box.
    log_ = &panel.AddChild<YMultiLineEdit>(u"Log");
    log_->SetReadOnly(true);
    log_->placing.ratio.height = 0;
    panel.AddLayout<YLayoutTop>().Add(*log_);

    auto& row = panel.AddLayout<YLayoutHorizontal>();
    sample_.editor = &AddGraph(panel, row, u"Sample", u"Sample", Help::kSampleGraph);
    // Bound to the setting, so dragging the line writes samplePosition directly. The handler below
    // then only has to regenerate from the new position.
    position_.value = YBindSetting(editor_.GetGenerator(), harmonics_.samplePosition);
    position_.color = YStdColor::Highlight;  // it stands in the middle of the waveform
    position_.isEmphasised = true;
    position_.onChange.AddHandler(this, &YSignalGeneratorEditorHarmonicsGenerator::Regenerate);
    sample_.editor->AddGraph(position_);
    sample_.editor->AddGraph(sample_.graph);
    period_.editor = &AddGraph(panel, row, u"SamplePeriod", u"Period", Help::kPeriodGraph);
    period_.editor->AddGraph(period_.graph);
}

YGraphEditor& YSignalGeneratorEditorHarmonicsGenerator::AddGraph(YPanel& panel, YLayout& row, const YString& name,
                                                                 const YString& caption, const YString& help) {
    auto& editor = panel.AddChild<YGraphEditor>(name);
    editor.SetCaption(YTranslate(caption), YCaptionType::Small);
    editor.SetHelp(YTranslate(help));
    editor.placing.minimalClientSize = {250, 150};
    // The horizontal axis goes without labels, while the vertical one starts at -1 so that
    // negative halves of a wave are visible. The renderer labels it from -100 to 100, in percent,
    // and is shared by both graphs; the editor keeps just a pointer to it.
    editor.xAxis.hasLabels = false;
    editor.yAxis.from = -1;
    editor.yAxis.renderer = &levels_;
    row.Add(editor);
    return editor;
}

// Compares the path with the one last shown, so refreshing after an ordinary change of a value
// doesn't touch the file again.
void YSignalGeneratorEditorHarmonicsGenerator::Actualise() {
    for (YControlValue* value : values_)
        value->Actualise();
    if (shownPath_ != YReadSetting(editor_.GetGenerator(), harmonics_.sampleFilePath))
        ShowSound();  // a preset has brought another one
    Invalidate();
}

// The order matters: ShowAnalysis reads the message, sound and period from the settings, so the
// analysis has to run first. The editor is told last, when this window already shows the new
// state.
void YSignalGeneratorEditorHarmonicsGenerator::Regenerate() {
    editor_.GetGenerator().AnalyseSample();
    ShowAnalysis();
    editor_.FinishEdit(YSignalEdit::HarmonicsGenerator);
}

void YSignalGeneratorEditorHarmonicsGenerator::OnNewSeed() {
    // The seed is stored as a setting and not just used once, so later changes of the other values
    // start from the same one and vary the timbre instead of replacing it.
    YBindSetting(editor_.GetGenerator(), harmonics_.seed).Set(static_cast<int64_t>(YRandom::NewSeed()));
    Regenerate();
}

void YSignalGeneratorEditorHarmonicsGenerator::OnAnalyseAudioFile() {
    YShowFailure(*this, [this] {
        // Without a chosen sample nothing is changed or regenerated, and the former sound stays.
        YChosenSample chosen = YChooseSample(*this, YTranslate(u"Analyse audio file"));
        if (!chosen.sample)
            return;
        {
            // Sound and path change under one lock, so whoever else takes it can't see the new
            // sound with the old path. The inner block releases the lock before Regenerate calls
            // the generator again.
            const YLockGuard lock(editor_.GetGenerator().GetLock());
            harmonics_.sample = std::move(chosen.sample);
            harmonics_.sampleFilePath = chosen.path;
        }
        Regenerate();
    });
}

// Settings hold the path of the sound alone. Its harmonics stay as they were stored.
void YSignalGeneratorEditorHarmonicsGenerator::ShowSound() {
    YSignalGenerator& generator = editor_.GetGenerator();
    const YString path = YReadSetting(generator, harmonics_.sampleFilePath);
    // Noted before the attempt to load. If the file can't be read, Actualise finds the path
    // unchanged and doesn't try again on every refresh.
    shownPath_ = path;
    ShowAnalysis();
    // A sound that the generator already holds is not read from disk again, and an empty path
    // means that there is none to load.
    if (YReadSetting(generator, harmonics_.sample) || path.IsEmpty())
        return;
    try {
        const auto sample = std::make_shared<YAudioSample>();
        sample->LoadFile(path);
        YBindSetting(generator, harmonics_.sample).Set(sample);
        // The first call showed the state without the sound; this one adds its waveform. The
        // period and the message are still those in the settings, as no analysis has run.
        ShowAnalysis();
    } catch (const std::exception& failure) {
        // A missing or unreadable file is reported in the log instead of stopping the constructor
        // or Actualise. The path stays in the settings. The next ShowAnalysis replaces the text.
        ShowLog(YString(failure.what()));
    }
}

void YSignalGeneratorEditorHarmonicsGenerator::ShowAnalysis() {
    const YSignalGenerator& generator = editor_.GetGenerator();
    ShowLog(YReadSetting(generator, harmonics_.message));
    Show(sample_, YReadSetting(generator, harmonics_.sample));
    Show(period_, YReadSetting(generator, harmonics_.period));
}

void YSignalGeneratorEditorHarmonicsGenerator::Show(Picture& picture,
                                                    const std::shared_ptr<const YAudioSample>& sound) {
    // Compares the objects, not their contents: a sound altered in place would not be redrawn,
    // only another object is. Two null pointers are equal, so an empty graph stays as it is.
    if (sound == picture.sound)
        return;
    const YWindowWriter lock(*this);
    // The graph gets a bare pointer, and picture.sound keeps the object alive. The graph is
    // switched first, so the old sound is released only when the graph no longer points to it. A
    // null sound passes a null image.
    picture.graph.SetImage(sound.get());
    picture.sound = sound;
    picture.editor->Invalidate();
}

void YSignalGeneratorEditorHarmonicsGenerator::ShowLog(const YString& text) {
    log_->SetText(text);
    log_->SetVisible(!text.IsEmpty());
}
