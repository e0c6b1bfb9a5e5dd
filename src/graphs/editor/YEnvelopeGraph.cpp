/*
 * Links a curve to its editor: which curve is shown, how places become values, and how changes are
 * made, announced, saved and loaded. User edits run through Change, which locks the curve and
 * remembers the points for undoing; afterwards ShowChange repaints and NotifyChange posts
 * onChange, at once or later. The step sequencer window delivers its result by the same path,
 * while presets load straight into the curve.
 */
#include "graphs/editor/YEnvelopeGraph.h"

#include "controls/YButton.h"
#include "controls/YWindowRecord.h"
#include "core/YEventProcessor.h"
#include "core/YException.h"
#include "graphs/editor/YEnvelopeGraphMenu.h"
#include "graphs/editor/YStepSequencerEditor.h"

// Defined here, where the classes behind the unique_ptr members are complete; the header only
// declares them.
YEnvelopeGraph::YEnvelopeGraph() = default;
YEnvelopeGraph::~YEnvelopeGraph() = default;

void YEnvelopeGraph::SetEnvelope(YEnvelope* envelope, YLock* dataLock) {
    // The drag, menu and step window belong to the former curve and go before the pointer changes.
    // The own curve is emptied even when a foreign one is set; it needs no lock, as nobody else
    // shares it.
    EndDrag();
    menu_.reset();
    stepEditor_.reset();
    steps_ = {};
    own_ = {};
    envelope_ = envelope ? envelope : &own_;
    dataLock_ = envelope ? dataLock : nullptr;
}

YEnvelope YEnvelopeGraph::CopyEnvelope() const {
    const YLockGuard lock(dataLock_);
    return *envelope_;
}

YGraphRanges YEnvelopeGraph::GetRanges() const {
    const YLockGuard lock(dataLock_);
    // The fallback is built even when shownRanges is set, so the curve is read either way. Edits
    // get here while Change holds the lock, so it must let the same thread take it twice.
    return shownRanges.value_or(YGraphRanges{envelope_->minX, envelope_->maxX, envelope_->minY, envelope_->maxY});
}

YGraphUnits YEnvelopeGraph::GetUnits() const {
    constexpr int kFewest = 3, kMost = 100;
    const auto limit = [](int units) { return units >= kFewest && units <= kMost ? units : 0; };
    const YLockGuard lock(dataLock_);
    return {limit(envelope_->overrideUnitsX), limit(envelope_->overrideUnitsY)};
}

YEnvelopeView YEnvelopeGraph::TakeView(const YGraphEditor& editor) const { return MakeView(editor, CopyEnvelope()); }

YEnvelopeView YEnvelopeGraph::MakeView(const YGraphEditor& editor, YEnvelope envelope) const {
    // Must come before the return, which moves the envelope away.
    YEnvelopeLine line = makeLine ? makeLine(envelope) : YEnvelopeLine();
    return {std::move(envelope), GetMapping(), editor.GetPixelScale(), lineWidth, std::move(line)};
}

YPointF YEnvelopeGraph::ToValues(const YGraphEditor& editor, YPoint place, bool snaps) const {
    const YGraphRanges ranges = GetRanges();
    const double width = ranges.maxX - ranges.minX, height = ranges.maxY - ranges.minY;
    // Snapping works on fractions of the ranges. With -1 to 1, a value of 0.5 is 0.75; if the grid
    // makes that 0.8, the answer is 0.6. Clamping comes last, as the grid may lead outside.
    double x = (GetMapping().ToX(place.x) - ranges.minX) / width;
    double y = (GetMapping().ToY(place.y) - ranges.minY) / height;
    if (snaps && envelope_->snapToGridX)
        x = editor.SnapX(x);
    if (snaps && envelope_->snapToGridY)
        y = editor.SnapY(y);
    return {ranges.minX + width * std::clamp(x, 0.0, 1.0), ranges.minY + height * std::clamp(y, 0.0, 1.0)};
}

void YEnvelopeGraph::EndDrag() {
    // Keeps the button, so the drag still counts as held though no longer as dragging; the index
    // and the found points are reset.
    if (IsHeld())
        drag_ = {.kind = Drag::Kind::Over, .button = drag_.button};
}

void YEnvelopeGraph::Edit(YGraphEditor& editor, const std::function<bool(YEnvelope&)>& change) {
    const bool isChanged = Change([&](YEnvelope& envelope) {
        if (!change(envelope))
            return false;
        envelope.NormalizeForDocument();
        return true;
    });
    if (isChanged)
        ShowChange(editor);
}

bool YEnvelopeGraph::Change(const std::function<bool(YEnvelope&)>& change) {
    const YLockGuard lock(dataLock_);
    // Points that differ from left_ were changed by others since the last edit, so they become
    // what undoing returns to. Within a drag each step finds what the one before left, so before_
    // keeps the state from before the first.
    if (envelope_->points != left_)
        before_ = envelope_->points;
    const bool isChanged = change(*envelope_);
    left_ = envelope_->points;
    return isChanged;
}

void YEnvelopeGraph::ShowChange(YGraphEditor& editor) {
    editor.Invalidate();
    isChangePending_ = true;
    if (notifiesAtOnce)
        NotifyChange();
}

void YEnvelopeGraph::NotifyChange() {
    // Clears the flag as it posts: ten changes followed by one call lead to one posting, and a
    // second call does nothing.
    if (std::exchange(isChangePending_, false))
        onChange.Post(YGlobalEventProcessor(), {.sender = this});
}

void YEnvelopeGraph::ShowStepSequencer(YGraphEditor& editor) {
    constexpr int kFirstCount = 8;
    if (steps_.count == 0) {
        const YGraphRanges ranges = GetRanges();
        // Steps run from -1 to 1. With a fillBase of 0, ranges of 0 to 1 give base 0 and steps of
        // -1; ranges of -1 to 1 give 0.5 and steps of 0.
        const double base = (fillBase - ranges.minY) / (ranges.maxY - ranges.minY);
        steps_.count = kFirstCount;
        steps_.Fill(static_cast<float>(std::clamp(2 * base - 1, -1.0, 1.0)));
    }
    stepEditor_ = std::make_unique<YStepSequencerEditor>(&editor, u"EnvelopeStepSequencerEditor",
                                                         YTranslate(u"Step sequencer"), steps_);
    stepEditor_->onClosed.AddHandler(this, &YEnvelopeGraph::TakeSteps);
    stepEditor_->ShowModeless();
}

void YEnvelopeGraph::TakeSteps() {
    YGraphEditor* editor = GetEditor();
    if (!editor || stepEditor_->GetWindowRecord().modalResult != static_cast<int>(YModalValue::Ok))
        return;
    const YGraphRanges ranges = GetRanges();
    Edit(*editor, [&](YEnvelope& envelope) {
        steps_.Draw(envelope, ranges.minY, ranges.maxY);
        return true;
    });
    // Needed when notifiesAtOnce is off, as no button release follows; otherwise Edit has posted
    // already and this does nothing.
    NotifyChange();
}

void YEnvelopeGraph::StorePresetSettings(YXMLItem& preset) const {
    // A copy, so the lock isn't held while the XML is written.
    YEnvelope envelope = CopyEnvelope();
    preset.SetAttributeDouble(u"minx", envelope.minX);
    preset.SetAttributeDouble(u"maxx", envelope.maxX);
    preset.SetAttributeDouble(u"miny", envelope.minY);
    preset.SetAttributeDouble(u"maxy", envelope.maxY);
    YXMLArchive archive(preset, YXMLArchive::Mode::Save);
    envelope.Serialize(archive);
}

void YEnvelopeGraph::LoadPresetSettings(const YXMLItem& preset) {
    // A drag would go on with an index into the former points.
    EndDrag();
    {
        const YLockGuard lock(dataLock_);
        YXMLArchive archive(preset);
        envelope_->Serialize(archive);
    }
    isChangePending_ = true;
    NotifyChange();
}

bool YEnvelopeGraph::SaveState(YXMLItem& item) const {
    if (envelope_ != &own_)
        return false;
    YEnvelope envelope = own_;
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    envelope.Serialize(archive);
    return true;
}

void YEnvelopeGraph::LoadState(const YXMLItem& item) {
    if (envelope_ != &own_)
        return;
    EndDrag();
    YXMLArchive archive(item);
    // Unlike loading a preset, this posts no onChange.
    own_.Serialize(archive);
}

void YEnvelopeGraph::GetHelpText(YXMLItem& item) const {
    static constexpr std::u16string_view kLines[] = {
        u"<control>Left mouse button</control> can be used to select points. If there is a <i>point</i>, you can move "
        u"it (or the entire selection) by dragging it. If there is a <i>curvature circle</i>, you can set up tension "
        u"by dragging it. If there is a <i>line</i>, you can drag both edge points of it. If there is a <i>smoothing "
        u"controller</i>, you can drag its size. Hold <control>Shift</control> to drag more accurately. Hold "
        u"<control>Ctrl</control> to create a new point and remove any points above or below.",
        u"<control>Left mouse button double click</control> can be used to create a new point. If there is a "
        u"<i>point</i>, it will be removed instead. If there is a <i>curvature circle</i>, zero tension will be set. "
        u"If there is a <i>smoothing controller</i>, zero size will be set.",
        u"<control>Right mouse button</control> shows a context menu relevant to object under the cursor or the entire "
        u"selection. Hold <control>Ctrl</control> to remove any points above or below.",
        u"<control>Middle mouse button</control> drag creates a new point and removes any points above or below. It is "
        u"equal to holding Ctrl and dragging using left mouse button.",
        u"<control>Mouse wheel</control> over a point modifies its smoothing controller. If the point is selected, the "
        u"entire selection is modified.",
        u"<control>Ctrl+A</control> selects all points. <control>Delete</control> deletes all selected points.",
    };
    for (std::u16string_view line : kLines)
        item.AddSubItem(u"controlitem").SetText(YTranslate(YString(line)));
}
