/*
 * Builds the graphical part of the editor, an analyser above a shape view in one splitter, and
 * connects its caption buttons with the effect. The switches live in the effect, not in the
 * buttons, so hosts and loaded settings can change them too. Clicks change them and mostly end in
 * UpdateProcessing, which tells the host and calls Follow; Follow also runs on the effect's own
 * updates and brings views, button colours and group headers up to date. Curves are read under the
 * effect's lock, which is released before any question to the user.
 */
#include "effect/editor/QuellformEditor.h"

#include <algorithm>
#include <cmath>

#include "controls/YCaptionButton.h"
#include "controls/YSplitter.h"
#include "effect/editor/CustomGraphEditor.h"
#include "effect/editor/QuellformEditorHelp.h"
#include "effect/editor/ShapeEditor.h"
#include "effect/editor/YAdvancedSettingsWindow.h"
#include "effect/editor/YCaptureThreshold.h"
#include "effect/editor/YGraphColors.h"
#include "effect/editor/YMakeQuellformEditor.h"
#include "plugin/editor/YPluginParameters.h"
#include "windows/YMessageBox.h"

namespace {

using P = QuellformParameter;

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(YTranslate(text)); }

// Decides whether a curve may go without a question. An empty one counts as straight too, as the
// test then holds for no points.
bool IsStraight(const YEnvelope& curve) {
    return curve.points.size() <= 2 && std::ranges::all_of(curve.points, [](const YEnvelope::Point& point) {
               return point.c == 0 && point.cx == 0;
           });
}

// Curves with different numbers of points are never the same. Types must match exactly, while
// numbers may differ by the rounding.
bool IsSameCurve(const YEnvelope& a, const YEnvelope& b) {
    constexpr double kRounding = 1e-6;  // of the documents
    return std::ranges::equal(a.points, b.points, [](const YEnvelope::Point& a, const YEnvelope::Point& b) {
        const std::array differences{a.x - b.x,
                                     a.y - b.y,
                                     a.c - b.c,
                                     a.cx - b.cx,
                                     a.smoothX1 - b.smoothX1,
                                     a.GetRightSmoothing() - b.GetRightSmoothing()};
        return a.type == b.type && a.smoothingType == b.smoothingType &&
               std::ranges::all_of(differences, [](double by) { return std::abs(by) <= kRounding; });
    });
}

// Also answers no when others have loaded settings meanwhile: theirs is another curve. Then the editor may be gone.
bool ConfirmLossOfCurve(const QuellformAudioEffectPlugin& effect, YControl& owner) {
    // Read before the question, as settings can be loaded while it is open. If the count was 4 and
    // is 5 after the answer, even a yes counts as no.
    const uint32_t loads = effect.settingsLoads.Get();
    return YConfirmLoss(u"Are you sure you want to delete the drawn curve?", &owner, true) &&
           effect.settingsLoads.Get() == loads;
}

}  // namespace

// The cast isn't checked, so the effect must be a QuellformAudioEffectPlugin.
std::unique_ptr<YObject> YMakeQuellformEditor(YPlugin& effect, YPluginParameters* panel, YControl& graphs) {
    return std::make_unique<QuellformEditor>(static_cast<QuellformAudioEffectPlugin&>(effect), panel, graphs);
}

QuellformEditor::QuellformEditor(QuellformAudioEffectPlugin& effect, YPluginParameters* panel, YControl& graphs)
    : effect_(effect),
      panel_(panel),
      graphs_(graphs),
      splitter_(graphs.AddChild<YSplitter>(u"graphs", false)),
      analyser_(splitter_.AddChild<QuellformAudioEffectPlugin::CustomGraphEditor>(effect, panel)),
      shape_(splitter_.AddChild<QuellformAudioEffectPlugin::ShapeEditor>(effect)) {
    constexpr YSize kAnalyserShare{100, 190};
    constexpr int kSmallestAnalyser = 246;  // so that its caption bar has room for all buttons
    constexpr int kSmallestShape = 60;
    analyser_.placing.ratio = kAnalyserShare;
    analyser_.placing.minimalClientSize.width = kSmallestAnalyser;
    shape_.placing.minimalClientSize.height = kSmallestShape;
    splitter_.SetDimensions(1, 2);
    splitter_.FillCells();
    splitter_.options.savesChildren = false;  // what they show belongs to the project
    splitter_.RestoreWindowState();
    graphs.SetClientControl(&splitter_);

    // Without a panel there are no group headers to put buttons in; later uses of panel_ check for
    // that as well.
    if (panel)
        AddGroupButtons(*panel);
    AddAnalyserButtons();
    shape_.SetCaption(YTranslate(u"Processing shape"), YCaptionType::Normal);
    shape_.SetHelp(YTranslate(QuellformEditorHelp::kShape));
    YCaptionButton& pencil = AddSwitch(
        shape_, {u"customshape", YContentDataRef::FromPicture(YStdIcon::Pencil), QuellformEditorHelp::kCustomShape},
        effect.customShapeOn, &QuellformEditor::ChangeShape);
    // The click itself switches nothing: ChangeShape may ask the user first.
    pencil.switched = YValueRef<bool>([&effect] { return effect.customShapeOn.Get(); }, [](bool) {});
    // Follow uses the buttons that AddAnalyserButtons has stored, so it is registered only after
    // them.
    effect.onProcessUpdate.AddHandler(this, &QuellformEditor::Follow);
    effect.UpdateProcessing();
}

// The graphs control is only lent and outlives the editor, so the splitter has to be taken out of
// it by hand, after its state is saved.
QuellformEditor::~QuellformEditor() {
    splitter_.SaveStateToFile();
    graphs_.DeleteChild(splitter_);
}

// The control owns the button; the reference is good only as long as the control keeps it.
YCaptionButton& QuellformEditor::AddButton(YControl& captioned, const Face& face, void (QuellformEditor::*onClick)()) {
    auto& button = captioned.AddCaptionButton(std::make_unique<YCaptionButton>(face.name, face.content));
    button.help = YTranslate(face.help);
    button.onClick.AddHandler(this, onClick);
    return button;
}

// The button holds a reference to the switch, so the switch must outlive it. The click handlers
// count on the new value being set before they run: ShowEqualizer reads showEqualizer to learn
// what the click has done.
YCaptionButton& QuellformEditor::AddSwitch(YControl& captioned, const Face& face, Switch& shown,
                                           void (QuellformEditor::*onClick)()) {
    YCaptionButton& button = AddButton(captioned, face, onClick);
    button.switchable = true;
    button.switched = YValueRef<bool>([&shown] { return shown.Get(); }, [&shown](bool isOn) { shown = isOn; });
    return button;
}

// A group may have no header in this panel and then gets no button, so each lookup is tested.
void QuellformEditor::AddGroupButtons(YPluginParameters& panel) {
    const auto headerOf = [&](P group) { return panel.GetGroup(static_cast<int>(group)); };
    if (YControl* header = headerOf(P::SpectrumGroup))
        AddSwitch(*header, {u"SideChain", Text(u"Side-chain"), QuellformEditorHelp::kSideChain}, effect_.sideChain,
                  &QuellformEditor::UpdateProcessing);
    if (YControl* header = headerOf(P::DetectionGroup))
        AddButton(*header, {{}, Text(u"Settings"), QuellformEditorHelp::kSettings},
                  &QuellformEditor::ShowAdvancedSettings);
    for (const auto& [group, isOn] :
         {std::pair(P::Processor1Group, &effect_.expander1), {P::Processor2Group, &effect_.expander2}})
        if (YControl* header = headerOf(group))
            AddSwitch(*header, {{}, YContentDataRef::FromPicture(YStdIcon::Down), QuellformEditorHelp::kExpander},
                      *isOn, &QuellformEditor::UpdateProcessing);
}

void QuellformEditor::AddAnalyserButtons() {
    analyser_.SetCaption(YTranslate(u"Analyser & Equalizer"), YCaptionType::Normal);
    analyser_.SetHelp(YTranslate(QuellformEditorHelp::kAnalyser));
    equalizer_ = &AddSwitch(analyser_, {u"showequalizer", Text(u"Equalizer"), QuellformEditorHelp::kEqualizer},
                            effect_.showEqualizer, &QuellformEditor::ShowEqualizer);
    threshold_ = &AddSwitch(analyser_, {u"showthreshold", Text(u"Threshold"), QuellformEditorHelp::kThreshold},
                            effect_.showThreshold, &QuellformEditor::ShowThreshold);
    AddButton(analyser_, {u"capturethreshold", Text(u"Capture"), QuellformEditorHelp::kCapture},
              &QuellformEditor::CaptureThreshold);
    AddButton(analyser_, {u"reset", Text(u"Reset"), QuellformEditorHelp::kReset}, &QuellformEditor::ResetCurves);
}

void QuellformEditor::Follow() {
    analyser_.Follow();
    shape_.Follow();
    FollowSwitches();
    FollowCurves();
}

// Colours the button of a hidden curve that still does something, so that it isn't forgotten.
void QuellformEditor::FollowCurves() {
    constexpr double kSmallest = 0.01;  // dB that count
    const auto follow = [&](YCaptionButton& button, const QuellformAudioEffectPlugin::Curve& curve, bool isShown,
                            std::optional<double> level, YColor color) {
        std::optional<YColor> wanted;
        {
            // Held just while the points are read, not during the layout below.
            const YLockGuard guard(effect_.GetLock());
            const std::vector<YEnvelope::Point>& points = curve.envelope.points;
            // The equalizer is compared with 0 dB, the threshold with its own first point, as its
            // height alone is no drawing: -30, -30 counts as flat, but -30, -24 is 6 dB off. The
            // first point is read only when there is one, since an empty curve never gets here.
            const auto counts = [&](const YEnvelope::Point& point) {
                return std::abs(point.y - level.value_or(points[0].y)) > kSmallest;
            };
            if (!isShown && std::ranges::any_of(points, counts))
                wanted = color;
        }
        // Follow runs often, so the layout is requested only when the colour really changes.
        if (button.content->ownTextColor == wanted)
            return;
        button.content.Edit().ownTextColor = wanted;
        analyser_.RequestLayout();
    };
    follow(*equalizer_, effect_.equalizer, effect_.showEqualizer, 0, YGraphColors::kEqualizer);
    follow(*threshold_, effect_.threshold, effect_.showThreshold, {}, YGraphColors::kThreshold);
}

// The headers don't notice when a switch is changed from elsewhere. The last values seen are kept,
// so one change repaints the three headers once and the next call returns early.
void QuellformEditor::FollowSwitches() {
    const std::array now{effect_.sideChain.Get(), effect_.expander1.Get(), effect_.expander2.Get()};
    if (!panel_ || std::exchange(shownSwitches_, now) == now)
        return;
    for (const P group : {P::SpectrumGroup, P::Processor1Group, P::Processor2Group})
        if (YControl* header = panel_->GetGroup(static_cast<int>(group)))
            header->Invalidate();
}

// Also the click handler of the side-chain and expander buttons. The effect is brought up to date
// before the host is told and the views read it.
void QuellformEditor::UpdateProcessing() {
    effect_.UpdateProcessing();
    effect_.NotifyHost(YPluginNotification::Changed);
    Follow();
}

// The curve of the processors takes the place of a drawn one, and the host knows other places of its points.
void QuellformEditor::ChangeShape() {
    // A copy, so that the lock isn't held while the user thinks about the question below.
    const YEnvelope shape = [this] {
        const YLockGuard guard(effect_.GetLock());
        return effect_.customShape.envelope;
    }();
    const bool isOn = !effect_.customShapeOn;
    // Switching on remembers the shape as it was before anybody drew. Switching off asks only if
    // the shape differs from that and also from what the processors give now, as otherwise no
    // drawing is lost. After a no, return without touching a member.
    if (isOn)
        undrawnShape_ = shape;
    else if (!IsSameCurve(shape, undrawnShape_) && !IsSameCurve(shape, effect_.MakeShapeOfProcessors()) &&
             !ConfirmLossOfCurve(effect_, shape_))
        return;
    // The button's own setter does nothing, so this is where the switch changes, and only after
    // the question. The handlers of the shape come last and find the processing already updated.
    effect_.customShapeOn = isOn;
    UpdateProcessing();
    effect_.customShape.onChange.CallHandlers();
}

// Only one curve is shown at a time, so switching this one on hides the other. Switching it off
// leaves the other as it is, so both can be hidden.
void QuellformEditor::ShowEqualizer() {
    if (effect_.showEqualizer)
        effect_.showThreshold = false;
    ShowCurves();
}

void QuellformEditor::ShowThreshold() {
    if (effect_.showThreshold)
        effect_.showEqualizer = false;
    ShowCurves();
}

void QuellformEditor::ShowCurves() {
    UpdateProcessing();
    analyser_.Invalidate();  // with the other button
}

// Resets the curve that is shown, or both with Ctrl held. With none shown and no Ctrl, both flags
// are false and nothing is asked. The key is read first, as it may be released while the question
// is open.
void QuellformEditor::ResetCurves() {
    const bool resetsBoth = analyser_.GetKeyboardModifiers().Control();
    const bool equalizer = resetsBoth || effect_.showEqualizer, threshold = resetsBoth || effect_.showThreshold;
    const bool losesNothing = [&] {
        const YLockGuard guard(effect_.GetLock());
        return (!equalizer || IsStraight(effect_.equalizer.envelope)) &&
               (!threshold || IsStraight(effect_.threshold.envelope));
    }();
    // Straight curves go without a question. The editor may no longer exist after a no, hence the
    // immediate return.
    if (!losesNothing && !ConfirmLossOfCurve(effect_, analyser_))
        return;
    // The threshold parameter is reported as a change by the user only if the effect answers true,
    // while the host hears of a change in either case.
    if (effect_.ResetCurves(equalizer, threshold) && panel_)
        panel_->ChangeByUser(static_cast<int>(P::Threshold1));
    effect_.NotifyHost(YPluginNotification::Changed);
    analyser_.Invalidate();
}

// The host records the threshold that the curve stands on.
void QuellformEditor::CaptureThreshold() {
    const YModifiers keys = analyser_.GetKeyboardModifiers();  // before a question
    // A captured curve can be captured anew without asking, since no drawing by hand gets lost.
    const bool losesNothing = [&] {
        const YLockGuard guard(effect_.GetLock());
        const YEnvelope& curve = effect_.threshold.envelope;
        return IsStraight(curve) || QuellformAudioEffectPlugin::IsCaptured(curve);
    }();
    if (!losesNothing && !ConfirmLossOfCurve(effect_, analyser_))
        return;
    // The callback keeps a plain pointer to this editor, so it may run only while the editor
    // exists.
    YCaptureThreshold(effect_, analyser_, keys, [this] {
        if (panel_)
            panel_->ChangeByUser(static_cast<int>(P::Threshold1));
        analyser_.Invalidate();
    });
}

// The window is a temporary that lives just until ShowModal returns.
void QuellformEditor::ShowAdvancedSettings() {
    QuellformAudioEffectPlugin::YAdvancedSettingsWindow(effect_, shape_).ShowModal();
}
