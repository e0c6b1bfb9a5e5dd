/*
 * Builds the controls of a signal generator and keeps them, the wave and the listeners in step.
 * The controls write to the settings through references that take the generator's lock; their
 * handlers then call FinishEdit, which recomputes the wave, refreshes what is shown and posts a
 * notification, and, when given a kind of edit, also tells the generator's listeners what was
 * changed. Each mode has a page of its own, and Actualise shows the right one. The windows for the
 * steps and the curve work directly on the generator's settings and report back through the same
 * path.
 */
#include "modulators/editor/YSignalGeneratorEditor.h"

#include "controls/YButton.h"
#include "controls/YHelpInfo.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutLoader.h"
#include "controls/YLayoutSide.h"
#include "controls/YLayoutSwitch.h"
#include "controls/YTracker.h"
#include "graphs/editor/YStepSequencerEditor.h"
#include "io/YUnitValues.h"
#include "modulators/YSignalShapeTable.h"
#include "modulators/editor/YBindSetting.h"
#include "modulators/editor/YEnvelopeEditor.h"
#include "modulators/editor/YSignalGeneratorEditorAdvanced.h"
#include "modulators/editor/YSignalGeneratorEditorHarmonicsGenerator.h"
#include "modulators/editor/YSignalGeneratorHelp.h"
#include "modulators/editor/YSignalGeneratorViewer.h"
#include "modulators/editor/YSignalPictures.h"
#include "modulators/editor/YSignalShapeMenu.h"
#include "presets/editor/YPresetButtons.h"
#include "windows/YMessageBox.h"

namespace Help = YSignalGeneratorHelp;

namespace {

std::unique_ptr<YValue> MakeDepth(const YValueRef<double>& depth) {
    auto value = std::make_unique<YValuePercents>(depth, 0, 1);
    value->SetDefault(0);
    return value;
}

// The old window closes first, so that the new one finds the place where the user left it.
template <class Window, class... Arguments>
Window& OpenNew(std::unique_ptr<Window>& window, Arguments&&... arguments) {
    if (window)
        window->CloseAll();
    // The old window is destroyed before the new one is built; the assignment alone would build
    // the new one first, while the old one still existed.
    window.reset();
    window = std::make_unique<Window>(std::forward<Arguments>(arguments)...);
    return *window;
}

}  // namespace

// Without a generator the editor makes one of its own. Since generator_ may refer to *own_, own_
// has to be declared before it in the class, because members are initialised in the order of their
// declaration.
YSignalGeneratorEditor::YSignalGeneratorEditor(YControl* parent, YString name, YSignalGenerator* generator,
                                               YLabeledValueKind valueKind, bool isWide)
    : YControl(parent, std::move(name)),
      own_(generator ? nullptr : std::make_unique<YSignalGenerator>()),
      generator_(generator ? *generator : *own_),
      valueKind_(valueKind),
      magnitudes_(generator_, &YSignalHarmonics::magnitudes),
      phases_(generator_, &YSignalHarmonics::phases) {
    options.tabStop = false;
    options.savesChildren = false;  // the generator has it all
    AddModes();
    pages_ = &AddLayout<YLayoutSwitch>();
    AddShapePage(isWide);
    harmonicAxis_.collectsMarks = true;  // a grid line between all bars
    AddHarmonicsPage();
    YAddRandomButton(*this, generator_.presets);
    YAddPresetButtons(*this, generator_.presets);
    generator_.presets.onPresetLoaded.AddHandler(this, &YSignalGeneratorEditor::FinishEdit);
    // Actualise rather than FinishEdit, so that a moved generator is shown again without a
    // notification of an edit.
    generator_.onMoved.AddHandler(this, &YSignalGeneratorEditor::Actualise);
    // Has to come last: it uses the convert button, both pages and the editors of the two graphs.
    Actualise();
}

// The preset window would stay open as long as the generator.
YSignalGeneratorEditor::~YSignalGeneratorEditor() { generator_.presets.window.reset(); }

void YSignalGeneratorEditor::AddModes() {
    constexpr int kPicture = 28;
    const YSize size{ScaleX(kPicture), ScaleY(kPicture)};
    auto& column = AddLayout<YLayoutLeft>();
    // The picture shows the shape that fresh settings start with, number 5.
    AddMode(column, u"ModeNormal", YSignalGeneratorMode::Normal,
            YContentDataRef::FromPicture(YDrawSignalShape(YSignalShapeTable::Get(YSignalSettings().shape), size)),
            Help::kShapeMode);
    convert_ = &AddChild<YButton>(u"Convert", YContentDataRef::FromPicture(YStdIcon::Down),
                                  [this](const YOnClickParams&) { ConvertToHarmonics(); });
    convert_->placing.ratio.height = 0;
    convert_->SetHelp(YTranslate(Help::kConvert));
    column.Add(*convert_);
    AddMode(column, u"ModeHarmonics", YSignalGeneratorMode::Harmonics,
            YContentDataRef::FromPicture(YDrawHarmonics(size)), Help::kHarmonicsMode);
}

void YSignalGeneratorEditor::AddMode(YLayout& column, const YString& name, YSignalGeneratorMode mode,
                                     YContentDataRef picture, const YString& help) {
    auto& button = AddChild<YButton>(name, std::move(picture), [this](const YOnClickParams&) { FinishEdit(); });
    button.switchable = true;
    // Whether a button is pressed is worked out from the mode and not stored, so the two can't
    // both be on. The setter ignores its argument: clicking the pressed button sets the same mode
    // again instead of leaving none.
    button.SetSwitchedValue(
        YValueRef<bool>([this, mode] { return GetMode() == mode; },
                        [this, mode](bool) { YBindSetting(generator_, generator_.settings.mode).Set(mode); }));
    button.SetHelp(YTranslate(help));
    column.Add(button);
}

void YSignalGeneratorEditor::AddShapePage(bool isWide) {
    shapePage_ = &AddChild<YContainer>(u"ModeNormal");
    pages_->Add(*shapePage_);
    auto& panel = shapePage_->AddChild<YContainer>(u"Trackers");
    shapePage_->AddLayout<YLayoutTop>().Add(panel);
    auto& right = panel.AddLayout<YLayoutRight>();
    AddSettings(panel, isWide);
    auto& advanced = panel.AddChild<YButton>(u"Advanced", YContentDataRef::FromText(YTranslate(u"Advanced")),
                                             [this](const YOnClickParams&) { ShowAdvanced(); });
    advanced.SetHelp(YTranslate(Help::kAdvanced));
    right.Add(advanced);

    auto& viewer = shapePage_->AddChild<YSignalGeneratorViewer>(u"Viewer", generator_);
    viewer.SetHelp(YTranslate(Help::kViewer));
    viewer.phase = YBindSetting(generator_, generator_.settings.operations.phase);
    viewer.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { FinishEdit(YSignalEdit::Phase); });
    viewer.onClick.AddHandler(this, &YSignalGeneratorEditor::ShowShapeMenu);
    shapePage_->SetClientControl(&viewer);
}

void YSignalGeneratorEditor::AddSettings(YControl& panel, bool isWide) {
    constexpr double kLastShape = YSignalShapeTable::kShapes - 1, kFine = 0.01, kCoarse = 0.1;
    YSignalSettings& settings = generator_.settings;
    // A setting takes one cell for its label and one for its control, and an edit button takes a
    // third. The wide form has two rows of five: main and custom shape, then smoothness and steps.
    // The other has four rows of three, in which the steps come before the smoothness; that is why
    // addSteps is called at one of two places.
    auto& grid = panel.AddLayout<YLayoutGrid>(isWide ? 5 : 3);
    // Where the rows stand below each other, one without a button reaches to the end.
    const auto finishRow = [&](YControlValue& control) {
        if (isWide)
            return;
        control.placing.columns = 2;
        grid.SkipCells(1);
    };
    const auto addEdit = [&](const YString& help, void (YSignalGeneratorEditor::*show)()) {
        // The handler outlives this call, so it copies the method pointer. The helpers around it
        // capture by reference because they run only while the grid is being filled.
        auto& button = panel.AddChild<YButton>(u"edit", YContentDataRef::FromText(YTranslate(u"Edit")),
                                               [this, show](const YOnClickParams&) { (this->*show)(); });
        button.placing.ratio.width = 0;
        button.SetHelp(YTranslate(help));
        grid.Add(button);
    };
    const auto addSteps = [&] {
        AddSetting(panel, u"Step sequencer", u"StepDepth", Help::kStepSequencer,
                   MakeDepth(YBindSetting(generator_, settings.stepDepth)));
        addEdit(Help::kEditSteps, &YSignalGeneratorEditor::ShowStepSequencer);
    };

    // Whole numbers are pure shapes and the hundredths between them are mixes: 5.25 is three parts
    // of shape 5 and one part of shape 6.
    auto shape = std::make_unique<YValueStepDouble>(YBindSetting(generator_, settings.shape), kFine, 0, kLastShape,
                                                    &YUnit::Shape);
    shape->SetSteps(kFine, kCoarse);
    shape->SetDefault(YSignalSettings().shape);
    YControlValue& mainShape = AddSetting(panel, u"Main shape", u"Shape", Help::kMainShape, std::move(shape));
    mainShape.allowsTyping = false;
    // AddSetting may have made a button instead, which has no value button to hide.
    if (auto* tracker = dynamic_cast<YTracker*>(&mainShape))
        tracker->ShowValueButton(false);  // a mix of two shapes is too long for it
    finishRow(mainShape);
    AddSetting(panel, u"Custom shape", u"EnvelopeDepth", Help::kCustomShape,
               MakeDepth(YBindSetting(generator_, settings.envelopeDepth)));
    addEdit(Help::kEditCurve, &YSignalGeneratorEditor::ShowCustomShape);
    if (!isWide)
        addSteps();
    finishRow(AddSetting(panel, u"Smoothness", u"Smoothness", Help::kSmoothness,
                         MakeDepth(YBindSetting(generator_, settings.smoothness))));
    if (isWide)
        addSteps();
}

YControlValue& YSignalGeneratorEditor::AddSetting(YControl& panel, const YString& label, const YString& name,
                                                  const YString& help, std::unique_ptr<YValue> value) {
    // Only Button is taken over from the caller; any other kind becomes a tracker.
    const YLabeledValueKind kind =
        valueKind_ == YLabeledValueKind::Button ? YLabeledValueKind::Button : YLabeledValueKind::Tracker;
    YControlValue& control =
        YAddLabeledValue(panel, kind, YContentDataRef::FromText(YTranslate(label)), name, std::move(value));
    control.SetHelp(YTranslate(help));
    control.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { FinishEdit(YSignalEdit::Shape); });
    // Actualise goes through this list, so a control left out of it would keep showing its old
    // value after a preset is loaded. The pointers don't own the controls.
    values_.push_back(&control);
    return control;
}

void YSignalGeneratorEditor::AddHarmonicsPage() {
    constexpr int kColumns = 4, kIconWidth = 32, kUsualCount = 32;
    harmonicsPage_ = &AddChild<YContainer>(u"ModeHarmonics");
    pages_->Add(*harmonicsPage_);
    auto& row = harmonicsPage_->AddLayout<YLayoutGrid>(kColumns);
    auto count = std::make_unique<YValueNumber<int>>(YBindSetting(generator_, generator_.settings.harmonics.count), 1,
                                                     YSignalHarmonics::kMost);
    count->SetDefault(kUsualCount);
    auto& tracker = harmonicsPage_->AddChild<YTracker>(u"Count", std::move(count));
    tracker.SetHelp(YTranslate(Help::kCount));
    tracker.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { FinishEdit(); });
    harmonicsPage_->AddLabeledRow(YContentDataRef::FromText(YTranslate(u"Count")), tracker);
    // This tracker isn't made by AddSetting and so has to be listed here.
    values_.push_back(&tracker);

    const auto addButton = [&](const YString& name, YContentDataRef content, const YString& help,
                               void (YSignalGeneratorEditor::*action)()) -> YButton& {
        auto& button = harmonicsPage_->AddChild<YButton>(name, std::move(content),
                                                         [this, action](const YOnClickParams&) { (this->*action)(); });
        button.placing.ratio.width = 0;
        button.SetHelp(YTranslate(help));
        row.Add(button);
        return button;
    };
    addButton(u"Generator", YContentDataRef::FromPicture(YStdIcon::Process), Help::kGenerator,
              &YSignalGeneratorEditor::ShowHarmonicsGenerator)
        .placing.minimalClientSize.width = kIconWidth;
    addButton(u"Random", YContentDataRef::FromText(YTranslate(u"Randomize")), Help::kRandomize,
              &YSignalGeneratorEditor::RandomizeHarmonics);

    auto& column = harmonicsPage_->AddLayout<YLayoutVertical>();
    constexpr int kQuarters = 4;
    // Phases are stored in cycles and labelled in degrees: i = 1 puts 90 at 0.25, and the loop
    // includes 4, so that the axis ends with 360 at 1.
    for (int i = 0; i <= kQuarters; i++)
        phaseAxis_.AddLabel(static_cast<double>(i) / kQuarters, YFormat(u"{0}\u00b0", i * 360 / kQuarters));
    AddGraph(column, u"Magnitudes", Help::kMagnitudes, magnitudes_, levelAxis_, YSignalEdit::HarmonicMagnitude);
    AddGraph(column, u"Phases", Help::kPhases, phases_, phaseAxis_, YSignalEdit::HarmonicPhase);
}

void YSignalGeneratorEditor::AddGraph(YLayout& column, const YString& name, const YString& help, YHarmonicsGraph& graph,
                                      const YAxisRenderer& axis, YSignalEdit kind) {
    auto& editor = harmonicsPage_->AddChild<YGraphEditor>(name);
    editor.SetControlType(YControlType::NoBackground);
    editor.SetHelp(YTranslate(help));
    // The editor is given the addresses of the axes, so they must live as long as it does;
    // AddHarmonicsPage passes members of this control.
    editor.xAxis.renderer = &harmonicAxis_;
    editor.yAxis.renderer = &axis;
    editor.SetZoomable({.x = true});  // many harmonics are narrow
    editor.AddGraph(graph);
    // The item is the number of the changed bar and goes on to the listeners as the index of the
    // harmonic.
    graph.onItemChange.AddHandler(this,
                                  [this, kind](const YOnItemParams<int>& params) { FinishEdit(kind, params.item); });
    column.Add(editor);
}

YSignalGeneratorMode YSignalGeneratorEditor::GetMode() const {
    return YReadSetting(generator_, generator_.settings.mode);
}

void YSignalGeneratorEditor::FinishEdit() {
    // Comes before the notification, so that those who hear it find the wave that belongs to the
    // new settings.
    Actualise();
    PostNotify();
}

void YSignalGeneratorEditor::FinishEdit(YSignalEdit kind, int index) {
    // The general part goes first, so that a listener told of the kind of edit also finds the wave
    // and the controls up to date.
    FinishEdit();
    Tell(kind, index);
}

void YSignalGeneratorEditor::Tell(YSignalEdit kind, int index) {
    generator_.onEdited.CallHandlers({{.sender = this}, kind, index});
}

void YSignalGeneratorEditor::OnHarmonicChanged(int number) {
    // Levels and phases alternate in the numbering: 4 is the level with index 2, and 5 is the
    // phase with the same index.
    FinishEdit(number % 2 == 0 ? YSignalEdit::ShapeHarmonicLevel : YSignalEdit::ShapeHarmonicPhase, number / 2);
}

void YSignalGeneratorEditor::Actualise() {
    // Recomputed before anything is refreshed, since what is drawn afterwards depends on it.
    // Nothing in this method notifies listeners of an edit, which lets the constructor and the
    // loading methods use it too.
    generator_.ComputeWaveform();
    for (YControlValue* value : values_)
        value->Actualise();
    // These windows exist only once the user has opened them.
    if (advanced_)
        advanced_->Actualise();
    if (harmonicsGenerator_)
        harmonicsGenerator_->Actualise();
    if (stepEditor_)
        stepEditor_->Invalidate();
    ShowMode();
    UpdateHarmonicAxis();
    Invalidate();
}

void YSignalGeneratorEditor::ShowMode() {
    const bool isNormal = GetMode() == YSignalGeneratorMode::Normal;
    YControl* page = isNormal ? shapePage_ : harmonicsPage_;
    const YControl* other = isNormal ? harmonicsPage_ : shapePage_;
    convert_->SetEnabled(isNormal);
    // Every edit comes through here, so the pages are switched only if the wrong one is visible or
    // both are, and otherwise the layout is left alone.
    if (!page->IsVisible() || other->IsVisible())
        pages_->ShowOnly(page);
}

void YSignalGeneratorEditor::UpdateHarmonicAxis() {
    constexpr int kHalfDigit = 3;  // its width
    const int count = magnitudes_.CountBars();
    // There is one label more than there are bars, as both ends have one: 8 bars need 9 labels. If
    // the number fits, the labels are already right, because they depend on the count alone.
    if (static_cast<int>(harmonicAxis_.GetLabels().size()) == count + 1)
        return;
    const YWindowWriter lock(*this);
    harmonicAxis_.ClearLabels();
    const YString last = YString::FromInteger(count);
    for (int i = 0; i <= count; i++) {
        const YString number = YString::FromInteger(i);
        // The label stands at the right edge of its bar: of 4 bars, number 1 ends at 0.25 and
        // number 4 at 1.
        YAxisLabel& label = harmonicAxis_.AddLabel(static_cast<double>(i) / count, number);
        // Half a digit is added per missing digit: if the last number is 128, a 7 gets a border of
        // 2 * 3 units before scaling.
        if (i > 0)  // short ones take as much room, so that those which are shown stand at equal distances
            label.content.Edit().borderX = ScaleX(kHalfDigit) * (last.GetLength() - number.GetLength());
    }
    magnitudes_.GetEditor()->RequestLayout();
    phases_.GetEditor()->RequestLayout();
}

void YSignalGeneratorEditor::ConvertToHarmonics() {
    // The cycle made from the present shape settings serves as the sample. FinishEdit then reads
    // everything again, including the mode, which decides the page.
    generator_.SetFromSample(generator_.GetCycle());
    FinishEdit();
}

void YSignalGeneratorEditor::RandomizeHarmonics() {
    constexpr double kLittle = 0.1;
    {
        const YLockGuard lock(generator_.GetLock());
        // With Control held the strength passed is 0.1 instead of 1.
        generator_.RandomizeHarmonics(GetKeyboardModifiers().Control() ? kLittle : 1);
    }
    // Runs after the block above has released the lock, so the random change and the analysis are
    // two separate steps for other users of the generator.
    generator_.AnalyseSample();
    FinishEdit(YSignalEdit::HarmonicsGenerator);
}

void YSignalGeneratorEditor::ShowShapeMenu() {
    // The fraction is cut off, so a mix at 5.7 opens the menu with shape 5.
    const int shape = static_cast<int>(YReadSetting(generator_, generator_.settings.shape));
    shapeMenu_ = std::make_unique<YSignalShapeMenu>(*this, shape);
    // ShowModeless doesn't wait for an answer, so the menu is kept in a member and its choice is
    // fetched when it closes.
    shapeMenu_->onClosed.AddHandler(this, &YSignalGeneratorEditor::TakeShapeMenu);
    shapeMenu_->ShowModeless();
}

void YSignalGeneratorEditor::TakeShapeMenu() {
    const int chosen = shapeMenu_->GetChosenId();
    // The two special entries are tested before the check for a negative id, so their own ids may
    // be negative as well. What remains after that check is the number of a shape. Neither entry
    // calls FinishEdit here; a loaded preset does so through onPresetLoaded.
    if (chosen == YSignalShapeMenu::kPresets)
        return YOpenPresetWindow(*this, generator_.presets);
    if (chosen == YSignalShapeMenu::kRandomize)
        return YShowFailure(*this, [this] { generator_.presets.GenerateRandomPreset(); });
    if (chosen < 0)
        return;
    YBindSetting(generator_, generator_.settings.shape).Set(chosen);
    FinishEdit(YSignalEdit::Shape);
}

void YSignalGeneratorEditor::ShowAdvanced() {
    auto& window = OpenNew(advanced_, *this);
    window.ShowWindow();
    window.ActivateWindow();
}

void YSignalGeneratorEditor::ShowHarmonicsGenerator() {
    auto& window = OpenNew(harmonicsGenerator_, *this);
    window.ShowWindow();
    window.ActivateWindow();
}

void YSignalGeneratorEditor::ShowStepSequencer() {
    auto& window = OpenNew(stepEditor_, this, u"StepSequencerEditor", YTranslate(u"Step sequencer"),
                           generator_.settings.steps, true, &generator_.GetLock());
    // TakeSteps finds out what was edited by comparing with this copy, so it has to be taken
    // before the first change is reported.
    shownSteps_ = window.GetGraph().CopySteps();
    window.onNotify.AddHandler(this, &YSignalGeneratorEditor::TakeSteps);
    window.ShowModeless();
}

// The step editor only says that something has changed, so the steps are compared with those seen
// last. If the levels of steps 2 and 3 differ, there is one FinishEdit and two calls of Tell; a
// step with a new level and a new shape is told twice.
void YSignalGeneratorEditor::TakeSteps() {
    const YStepArray before = std::exchange(shownSteps_, stepEditor_->GetGraph().CopySteps());
    // A copy of its own, since listeners called below could lead back here and replace shownSteps_
    // during the loop.
    const YStepArray now = shownSteps_;
    FinishEdit();
    // Covers all possible steps and not just those in use, so a change beyond the present count is
    // told too.
    for (int i = 0; i < YStepArray::kMostSteps; i++) {
        if (now.levels[i] != before.levels[i])
            Tell(YSignalEdit::StepLevel, i);
        if (now.shapes[i] != before.shapes[i])
            Tell(YSignalEdit::StepShape, i);
    }
}

void YSignalGeneratorEditor::ShowCustomShape() {
    auto& window = OpenNew(customShape_, this, u"signalenvelopeeditor", YTranslate(u"Edit signal shape"),
                           generator_.settings.envelope, &generator_.GetLock());
    // The window changes the generator's curve itself, under the lock it was given, so there is
    // nothing to copy back here.
    window.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { FinishEdit(YSignalEdit::CustomShape); });
    window.ShowModeless();
}

void YSignalGeneratorEditor::WriteHelpInfo(YXMLItem& item) const {
    YControl::WriteHelpInfo(item);
    YWriteHelpInfo(item, YTranslate(u"Signal-generator editor"), YTranslate(Help::kEditor));
}

bool YSignalGeneratorEditor::SaveState(YXMLItem& item) const {
    const bool isSaved = YControl::SaveState(item);
    // Only a generator of the editor's own is stored; a borrowed one is left out. The item then
    // has content, so the result is true even if the base class saved nothing.
    if (own_)
        own_->SaveToXml(item.GetOrAddSubItem(u"value"));
    return isSaved || own_;
}

void YSignalGeneratorEditor::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    const YXMLItem* value = item.FindSubItem(u"value");
    // A borrowed generator isn't overwritten, and without a stored value the present settings
    // stay.
    if (!own_ || !value)
        return;
    own_->LoadFromXml(*value);
    Actualise();
}

void YSignalGeneratorEditor::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    const YString* type = item.FindAttribute(u"type");
    if (!type)
        return;
    // The position of the name in YSignalShapeNames is the shape's number, so the order of names
    // has to match that of the shape table. An unknown name raises before the setting is touched,
    // and a missing attribute leaves the shape as it is.
    const auto shape = std::ranges::find_if(YSignalShapeNames,
                                            [&](std::u16string_view name) { return YSameName(*type, YString(name)); });
    if (shape == std::end(YSignalShapeNames))
        YRaise(u"Invalid caption type identifier to parse ({0}).", *type);
    YBindSetting(generator_, generator_.settings.shape).Set(static_cast<double>(shape - YSignalShapeNames));
    Actualise();
}

void YRegisterModulatorControls() {
    // A layout supplies only the parent, so the constructor's defaults decide the rest.
    YLayoutLoader::Register(u"signalgeneratoreditor",
                            [](YControl& parent) -> YControl& { return parent.AddChild<YSignalGeneratorEditor>(); });
}
