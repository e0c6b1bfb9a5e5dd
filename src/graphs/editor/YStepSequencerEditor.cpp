/*
 * A window that edits the steps of its caller in place. The graph holds the reference to them and
 * the lock, so the controls read copies from it and write through its Edit. Changes made by the
 * controls, a preset or closing end in ShowChange, which brings count and axes up to date and
 * posts the notification; a step set in the graph itself only posts it. ShowChange uses the count
 * control and the graph editor unchecked, so the constructor has to make both before anything can
 * call it.
 */
#include "graphs/editor/YStepSequencerEditor.h"

#include <cmath>

#include "controls/YCaptionButton.h"
#include "controls/YDialogButtons.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YTracker.h"
#include "controls/YWindowRecord.h"
#include "core/YRandom.h"
#include "graphics/YStroke.h"
#include "io/YValueNumber.h"
#include "presets/editor/YPresetButtons.h"

namespace {

// The way of one step, filled down to its start.
std::shared_ptr<const YAlphaMask> DrawShape(int shape, int size) {
    // A third of full opacity, so that the line stands out from the area below it.
    constexpr uint8_t kFilled = 255 / 3;
    constexpr double kThickness = 1.0 / 32;  // of the picture
    const auto values = YStepShapeTable::Get(shape);
    std::vector<YPointF> points;
    // Rows count from the top: with a size of 32, the value 0 lies in row 31 and 1 in row 0. As x
    // stays below size, the index stays below kValues.
    for (int x = 0; x < size; x++)
        points.push_back({static_cast<double>(x), (size - 1) * (1.0 - values[YStepShapeTable::kValues * x / size])});
    auto mask = std::make_shared<YAlphaMask>(YStrokePolyline(points, size * kThickness, YRect::OfSize(size, size)));
    // The fill begins at the line's own row. Taking the larger value keeps the stroke, which would
    // else be dimmed where the two overlap.
    for (int x = 0; x < size; x++)
        for (int y = std::max(0, static_cast<int>(std::lround(points[x].y))); y < size; y++)
            mask->GetRow(y)[x] = std::max(mask->GetPixel(x, y), kFilled);
    mask->BuildRuns();
    return mask;
}

}  // namespace

// before_ is copied through graph_, so graph_ must stay declared ahead of it. The axes come last,
// because UpdateAxes writes to the editor.
YStepSequencerEditor::YStepSequencerEditor(YControl* owner, YString name, const YString& caption, YStepArray& steps,
                                           bool hasShapes, YLock* dataLock)
    : YWindow(owner, std::move(name), caption), graph_(steps, hasShapes, dataLock), before_(graph_.CopySteps()) {
    options.savesChildren = false;  // the steps are their owner's
    SetCaptionButtons({.maximise = false, .minimise = false});
    SetHelp(
        YTranslate(u"<name>Step sequencer</name> makes a curve from steps. Choose how many, and drag across them to "
                   u"set their levels. The menu of a drawn curve opens it."));
    const YOkCancelButtons buttons(*this);
    count_ = &AddCount();
    if (hasShapes) {
        AddBaseButton();
        AddShapes();
    }
    editor_ = &AddChild<YGraphEditor>(u"graph");
    editor_->placing.minimalClientSize = {350, 200};  // the caption has room beside its buttons
    editor_->xAxis.text = [](double step) { return YString::FromInteger(std::lround(step)); };
    editor_->xAxis.renderer = &stepAxis_;
    SetClientControl(editor_);
    editor_->AddGraph(graph_);
    // A level or shape set in the graph alters neither the count nor the scales, so this needs no
    // ShowChange.
    graph_.onItemChange.AddHandler(this, [this](const YOnItemParams<int>&) { PostNotify(); });
    YAddRandomButton(*this, presetManager_);
    YAddPresetButtons(*this, presetManager_);
    UpdateAxes();
}

YControlValue& YStepSequencerEditor::AddCount() {
    // UpdateAxes divides by the count, so it must not reach 0.
    constexpr int kFewest = 2;
    // The control keeps no link to the steps themselves: each reading takes a fresh copy, and each
    // writing goes through the lock. Neither refreshes the window, which onNotify does below.
    const YValueRef<int> count([this] { return graph_.CopySteps().count; },
                               [this](int value) { graph_.Edit([=](YStepArray& steps) { steps.count = value; }); });
    AddLayout<YLayoutGrid>(2);
    YControlValue& control =
        YAddLabeledValue(*this, YLabeledValueKind::Tracker, YContentDataRef::FromText(YTranslate(u"Number of steps")),
                         u"Count", std::make_unique<YValueNumber<int>>(count, kFewest, YStepArray::kMostSteps));
    control.SetHelp(YTranslate(u"<name>Number of steps</name> divides the length among so many steps."));
    control.onNotify.AddHandler(this, &YStepSequencerEditor::ShowChange);
    return control;
}

void YStepSequencerEditor::AddBaseButton() {
    auto button =
        std::make_unique<YCaptionButton>(u"StepBaseLowest", YContentDataRef::FromText(YTranslate(u"Base on 0%")));
    button->switchable = true;
    // The setter only changes the steps. The click handler then redraws the level scale, whose
    // lower end depends on this switch.
    button->switched =
        YValueRef<bool>([this] { return graph_.CopySteps().risesFromLowest; },
                        [this](bool isOn) { graph_.Edit([=](YStepArray& steps) { steps.risesFromLowest = isOn; }); });
    button->onClick.AddHandler(this, [this](const YOnNotifyParams&) { ShowChange(); });
    AddCaptionButton(std::move(button));
}

// The shape buttons change no step by themselves. Their group works on graph_.shape, which
// SetValue applies to the steps that are set afterwards. The random buttons, in contrast, change
// all steps in use at once.
void YStepSequencerEditor::AddShapes() {
    constexpr int kColumns = 4, kPictureSize = 32;
    auto& panel = AddChild<YContainer>(u"Types");
    panel.SetHelp(YTranslate(
        u"<name>Shape buttons</name> choose how a step runs from its start to its end. Click on one, then on "
        u"the steps that shall have this shape. With a second click on the button, steps keep their shapes."));
    AddLayout<YLayoutLeft>().Add(panel);
    const auto group = std::make_shared<YRadioGroup>(&graph_.shape);
    YLayout* layout = &panel.AddLayout<YLayoutTop>();
    for (int shape = 0; shape < YStepShapeTable::kShapes; shape++) {
        // Shape 0 stands alone in the first row; the others follow in rows of four.
        if (shape == 1)
            layout = &panel.AddLayout<YLayoutGrid>(kColumns);
        auto& button = panel.AddChild<YButton>(u"Type" + YString::FromInteger(shape),
                                               YContentDataRef::FromPicture(DrawShape(shape, ScaleX(kPictureSize))));
        button.options.usesParentHelp = true;
        button.switchable = button.unswitchable = true;
        button.SetRadioGroup(group, shape);
        layout->Add(button);
    }
    layout = &panel.AddLayout<YLayoutTop>();
    // The click handler outlives this method, so it captures only the window and a plain function
    // pointer, none of the locals that addRandom itself refers to.
    const auto addRandom = [&](const YString& name, const YString& text, const YString& help,
                               void (*change)(YStepArray&, int step)) {
        auto& button = panel.AddChild<YButton>(name, YContentDataRef::FromText(YTranslate(text)),
                                               [this, change](const YOnClickParams&) {
                                                   // The loop runs within one Edit, so whoever shares
                                                   // the lock sees either the old steps or the new
                                                   // ones, and the change is told once.
                                                   Edit([=](YStepArray& steps) {
                                                       for (int step = 0; step < steps.count; step++)
                                                           change(steps, step);
                                                   });
                                               });
        button.SetHelp(YTranslate(help));
        layout->Add(button);
    };
    addRandom(u"RandomValues", u"Random values", u"<name>Random values</name> gives each step another level.",
              [](YStepArray& steps, int step) {
                  // Uses the low 15 bits: 16383 gives a level of 0, and 32767 gives 16384 / 16384,
                  // exactly 1.
                  steps.levels[step] = static_cast<float>((YRandom::Draw() & 0x7FFF) - 16383) / 16384;
              });
    addRandom(u"RandomShapes", u"Random shapes", u"<name>Random shapes</name> gives each step another shape.",
              [](YStepArray& steps, int step) { steps.shapes[step] = YRandom::Draw() % YStepShapeTable::kShapes; });
}

void YStepSequencerEditor::Edit(const std::function<void(YStepArray&)>& change) {
    graph_.Edit(change);
    ShowChange();
}

// Reads everything back from the steps, so it must follow the change. The count is included
// because a preset or a cancelled edit can alter it without its control.
void YStepSequencerEditor::ShowChange() {
    count_->Actualise();
    UpdateAxes();
    PostNotify();
}

// Levels always run from -1 to 1; only their scale differs. A level of 0 lies in the middle, which
// reads 0% on a scale from -100 and 50% on one from 0.
void YStepSequencerEditor::UpdateAxes() {
    constexpr int kStep = 20;
    const YStepArray steps = graph_.CopySteps();
    const int lowest = steps.risesFromLowest ? 0 : -100;
    // The steps were copied before this, so their lock and this one are not held together. The
    // editor has plain pointers to both renderers, which are rebuilt here.
    const YWindowWriter lock(*this);
    stepAxis_.ClearLabels();
    // Labels mark the borders of the steps, one more than there are steps: four steps give 0 to 4
    // at 0, 0.25, 0.5, 0.75 and 1.
    for (int i = 0; i <= steps.count; i++)
        stepAxis_.AddLabel(static_cast<double>(i) / steps.count, YString::FromInteger(i));
    levelAxis_.emplace(lowest, 100, kStep);
    editor_->yAxis.renderer = &*levelAxis_;
    editor_->yAxis.from = lowest / 100.0;
    editor_->xAxis.to = steps.count;
    editor_->RequestLayout();
}

// Serialize serves both directions and may write to its object, so it gets a copy. Storing and
// loading must pass the same name and shape flag.
void YStepSequencerEditor::StorePresetSettings(YXMLItem& preset) const {
    YStepArray steps = graph_.CopySteps();
    YXMLArchive archive(preset, YXMLArchive::Mode::Save);
    steps.Serialize(archive, u"Count", graph_.HasShapes());
}

// Reading starts from the present steps, so whatever Serialize leaves alone keeps its value. The
// archive is read without the lock, which is then held just for the assignment.
void YStepSequencerEditor::LoadPresetSettings(const YXMLItem& preset) {
    YStepArray loaded = graph_.CopySteps();
    YXMLArchive archive(preset);
    loaded.Serialize(archive, u"Count", graph_.HasShapes());
    Edit([&](YStepArray& steps) { steps = loaded; });
}

// Putting back replaces the whole array, thus count, levels, shapes and base together, and posts a
// notification even if nothing had been changed.
void YStepSequencerEditor::OnClosed() {
    if (GetWindowRecord().modalResult != static_cast<int>(YModalValue::Ok))
        Edit([this](YStepArray& steps) { steps = before_; });
    YWindow::OnClosed();
}
