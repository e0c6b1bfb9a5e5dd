/*
 * Works out sizes from the children upwards and then places controls from the root downwards.
 * PrepareShow runs the order for a window: tab ring, one adaptation to content, minimal sizes if
 * they have become invalid, then UpdateVisibleRects, which arranges a control before going to its
 * children. Within a control, each layout cuts its part from the client rectangle and the client
 * control gets the rest. The isReady flag keeps layout requests quiet while sizes are still
 * changing.
 */
#include <cmath>

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "graphics/YAlphaMask.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// Measuring, which goes up the tree, and arranging, which goes down.

void YControl::MoveLayoutToFront(YLayout& layout) {
    const YWindowWriter lock(*this);
    const auto place = std::ranges::find(layouts_, &layout, &std::unique_ptr<YLayout>::get);
    // The others keep their order: A, B, C with C to the front becomes C, A, B.
    if (place != layouts_.end())
        std::rotate(layouts_.begin(), place, place + 1);
}

void YControl::ClearLayouts() {
    const YWindowWriter lock(*this);
    layouts_.clear();
}

void YControl::SetClientControl(YControl* control) {
    const YWindowWriter lock(*this);
    clientControl_ = control;
    // Marks the control as placed by its parent, so it isn't measured as a free child and is
    // clipped by the full client rectangle.
    if (control)
        control->isPlaced_ = true;
}

void YControl::RequestLayout() {
    const YWindowWriter lock(*this);
    // PrepareShow clears this flag, so requests that its own steps cause end here and don't start
    // it again.
    if (!GetWindowRecord().isReady)
        return;
    if (!parent_)
        return PrepareShow();
    if (!isVisible_)
        return;
    // Once for the area before the layout and once for that after it, as the two may differ.
    Invalidate();
    UpdateVisibleRects();
    Invalidate();
}

void YControl::InvalidateMinimalSizes() {
    const YWindowWriter lock(*this);
    // Without this, PrepareShow would keep the old minimal sizes.
    GetWindowRecord().minimalSizesValid = false;
    topLevel_->RequestLayout();
}

int YControl::ComputePlasticSize(YAxis, int) {
    YRaise(YErrorCode::NotProvided, u"Service \"{0}\" is not implemented.",
           YTranslate(u"compute plastic control size"));
}

int YControl::GetPlasticExtent(YAxis axis, int otherLength) {
    const YStyle& style = GetStyle();
    // Lengths here include the border, while ComputePlasticSize knows the inside alone: the border
    // comes off one axis and is added to the other.
    return style.AddBorder(*this, axis, ComputePlasticSize(axis, style.RemoveBorder(*this, YOther(axis), otherLength)));
}

YAxes YControl::GetAdaptFlags() const {
    YAxes axes = clientControl_ && clientControl_->isVisible_ ? clientControl_->GetAdaptFlags() : YAxes{};
    for (const auto& layout : layouts_) {
        if (axes.Both())
            break;
        axes = axes | layout->GetAdaptFlags();
    }
    return axes;
}

void YControl::AddDecorationSize(YRect&, YRect&) {}

YSize YControl::GetMeasuredSize(YMeasure measure) const {
    const YSize present = GetSize();
    YSize size = minimalSize_;
    if (measure == YMeasure::Minimal && isCollapsed_)
        return {std::max(size.width, placing.ratio.width ? 0 : present.width) + 2 * placing.border.width,
                present.height};
    // With minimal 80 and present 120, the minimal measure is 120 for ratio 0, which can't shrink,
    // and 80 for a ratio above it. The current measure is 120 in both cases. A plastic control
    // keeps its minimal size.
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        if (placing.isPlastic)
            continue;
        if (measure == YMeasure::Current)
            size[axis] = present[axis];
        else if (!placing.ratio[axis])
            size[axis] = std::max(size[axis], present[axis]);
    }
    return size + 2 * placing.border;
}

void YControl::ComputeMinimalSizes() {
    // Children come first, as the outer size is made from theirs.
    for (const auto& child : children_)
        child->ComputeMinimalSizes();
    UpdateCollapsedSizes();
    const YSize outer = ComputeOuterSize(YMeasure::Minimal);
    if (placing.measuresItself)
        minimalSize_ = outer;
    if (placing.isOverlay)
        return;
    YSize size = outer.Raised(size_);
    // Decides where a control may stay larger than it needs: a child on both axes, a window where
    // its content adapts, one of exact size on neither. With 200 needed and 300 present, the width
    // stays 300 or drops to 200.
    const YAxes keepsMore = placing.exactSize ? YAxes{} : parent_ ? YAxes{true, true} : GetAdaptFlags();
    for (const YAxis axis : {YAxis::X, YAxis::Y})
        if (!keepsMore[axis])
            size[axis] = outer[axis];
    SetSize(size);
}

void YControl::AdaptSizes() {
    for (const auto& child : children_)
        child->AdaptSizes();
    if (!placing.adaptsToContent)
        return;
    minimalSize_ = ComputeOuterSize(YMeasure::Current);
    // Grows if needed but doesn't shrink below the present size.
    SetSize(minimalSize_.Raised(size_));
}

YSize YControl::ComputeOuterSize(YMeasure measure) {
    YLayoutNeeds needs;
    for (const auto& layout : layouts_)
        layout->Measure(needs, measure);

    YSize inner = needs.required;
    if (placing.minimalClientSize.width)
        inner.width = std::max(inner.width, ScaleX(placing.minimalClientSize.width));
    if (placing.minimalClientSize.height)
        inner.height = std::max(inner.height, ScaleY(placing.minimalClientSize.height));

    bool isEmpty = true;
    if (clientControl_ && clientControl_->isVisible_) {
        inner = GetNeedsOfClientControl(inner, measure);
        isEmpty = false;
    }
    for (const auto& child : children_) {
        // A free child needs room up to its far edge: at x 10 with width 50 it asks for 60.
        if (!placing.holdsFreeChildren || !child->isVisible_ || child->isPlaced_ || child->placing.isOverlay)
            continue;
        inner = inner.Raised(child->GetSize() + YSize{child->position_.x, child->position_.y});
        isEmpty = false;
    }
    // With neither a client nor a free child in the middle, the spares counted by the layouts are
    // taken off again.
    if (isEmpty)
        needs.used = needs.used - needs.GetSpares();

    if (placing.fitsAspect)
        inner = FitPlasticSize(inner);
    else
        inner = inner.Raised(measure == YMeasure::Minimal ? MeasureContent() : GetAdaptedSize());
    const YStyle& style = GetStyle();
    // The style's minimum for the type is applied before the border is added, so it limits the
    // inside.
    return style.GetOuterSize(*this, (needs.used + inner).Raised(style.GetTypeMinimalSize(*this)));
}

YSize YControl::GetNeedsOfClientControl(YSize inner, YMeasure measure) const {
    YControl& client = *clientControl_;
    const YSize border = 2 * client.placing.border;
    const YSize minimal = client.minimalSize_;
    if (!client.placing.isPlastic)
        return inner.Raised(measure == YMeasure::Minimal ? minimal : client.GetSize()) + border;

    // Either as high as it must be and then wide enough, or the other way round: whichever adds less.
    YSize byHeight{0, std::max(minimal.height, inner.height)};
    byHeight.width = std::max(inner.width, client.GetPlasticExtent(YAxis::X, byHeight.height));
    YSize byWidth{std::max(minimal.width, inner.width), 0};
    byWidth.height = std::max(inner.height, client.GetPlasticExtent(YAxis::Y, byWidth.width));
    // From 100 by 50, a result of 160 by 50 adds 60 and one of 100 by 90 adds 40, so the second is
    // taken. A tie goes to the one that starts from the width.
    const auto added = [&](YSize size) { return size.width - inner.width + size.height - inner.height; };
    return (added(byHeight) >= added(byWidth) ? byWidth : byHeight) + border;
}

// Halves the range from the widest word to the screen until width and height have the proportions.
YSize YControl::FitPlasticSize(YSize inner) {
    const YRect screen = GetScreenWorkArea();
    // Without a screen there are no proportions to aim at, so the content's own size must do.
    if (screen.IsEmpty())
        return inner.Raised(MeasureContent());
    // Set for the time of the search, so that MeasureContent can answer with the least width and
    // not the natural one. It must be reset before the final size is returned.
    placing.isPlastic = true;
    const double aspect = placing.aspect * screen.Width() / screen.Height();
    // One less than the least width, so that the least width itself can still be the result.
    int tooNarrow = MeasureContent().width - 1;
    int enough = std::max(GetStyle().RemoveBorder(*this, YAxis::X, screen.Width()), tooNarrow + 1);
    // The result lies above tooNarrow and is at most enough. From 99 and 500 the middle is 299,
    // which replaces one of the two, until they are neighbours.
    while (enough - tooNarrow > 1) {
        const int middle = tooNarrow + (enough - tooNarrow) / 2;
        (middle < aspect * ComputePlasticSize(YAxis::Y, middle) ? tooNarrow : enough) = middle;
    }
    const int height = ComputePlasticSize(YAxis::Y, enough);
    placing.isPlastic = false;
    // The width is asked once more for the height found, as fewer pixels may do for the same
    // lines.
    return inner.Raised({ComputePlasticSize(YAxis::X, height), height});
}

// Both ends of a span belong to it. In a cell from 0 to 99 with border 5, a length of 20 lies at
// 75 to 94 at the end and at 40 to 59 in the middle. With a ratio or a plastic control the length
// is ignored and 5 to 94 is filled.
YSpan YControl::PlaceAlongAxis(YAxis axis, YSpan cell, int length) const {
    const int border = placing.border[axis];
    if (placing.ratio[axis] || placing.isPlastic)
        return {cell.first + border, cell.last - border};
    int first = cell.first + (cell.Length() - length) / 2;
    if (placing.alignment[axis] == YAlign::Start)
        first = cell.first + border;
    else if (placing.alignment[axis] == YAlign::End)
        first = cell.last - length - border + 1;
    return {first, first + length - 1};
}

void YControl::PlaceInRect(const YRect& cell) {
    const YSize size = GetSize();
    const YSpan x = PlaceAlongAxis(YAxis::X, YAlong(cell, YAxis::X), size.width);
    const YSpan y = PlaceAlongAxis(YAxis::Y, YAlong(cell, YAxis::Y), size.height);
    position_ = {x.first, y.first};
    size_.width = x.Length();
    // A collapsed control keeps its stored height, whatever the cell offers.
    if (!isCollapsed_)
        size_.height = y.Length();
    UpdateWindowPosition();
}

// Builds on the parent's value, so parents must be updated first.
void YControl::UpdateWindowPosition() { windowPosition_ = parent_ ? parent_->windowPosition_ + GetOffset() : YPoint{}; }

void YControl::UpdateClientRect() {
    GetStyle().ComputeClientRects(*this, contentRect_, clientRect_);
    AddDecorationSize(contentRect_, clientRect_);
    // Kept from before the layouts cut their parts off, since placed children lie in those parts
    // and are clipped by it.
    fullClientRect_ = clientRect_;
}

void YControl::UpdateCollapsedSizes() {
    for (const auto& child : children_)
        if (child->isCollapsed_)
            child->collapsedSize_ = GetStyle().GetCollapsedSize(*child);
}

void YControl::ArrangeChildren() {
    const YWindowWriter lock(*this);
    UpdateClientRect();
    UpdateWindowPosition();
    UpdateCollapsedSizes();
    for (const auto& layout : layouts_)
        clientRect_ = layout->Arrange(clientRect_);
    // The content may use just what the layouts have left.
    contentRect_ = contentRect_.Intersect(clientRect_);
    if (clientControl_)
        clientControl_->PlaceInRect(clientRect_);
}

void YControl::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    isPrepared_ = true;
    GetStyle().PrepareControl(*this);
    ArrangeChildren();

    visibleRect_ = GetRect();
    if (!parent_)
        return;
    const YPoint offset = GetOffset();
    // Clipping is done in the parent's coordinates, hence the shift there and back. An overlay is
    // clipped by the parent's visible area but not by its client rectangle.
    YRect visible = visibleRect_.MovedBy(offset).Intersect(parent_->visibleRect_);
    if (!placing.isOverlay)
        visible = visible.Intersect(isPlaced_ ? parent_->fullClientRect_ : parent_->clientRect_);
    visibleRect_ = visible.MovedBy(YPoint{} - offset);
}

void YControl::UpdateVisibleRects() {
    const YWindowWriter lock(*this);
    if (!GetWindowRecord().isReady)
        return;
    // Must come before the children, which clip against this control's new rectangles.
    UpdateVisibleRect();
    for (const auto& child : children_)
        if (child->isVisible_)
            child->UpdateVisibleRects();
}

void YControl::ApplyClientDefaultSizes() {
    // Placed controls start from the default size of their type, so a size from an earlier
    // arrangement doesn't count as needed.
    if (isPlaced_)
        size_ = GetStyle().GetTypeDefaultSize(*this);
    for (const auto& child : children_)
        child->ApplyClientDefaultSizes();
}

void YControl::PrepareShow() {
    const YWindowWriter lock(*this);
    YWindowRecord& window = GetWindowRecord();
    window.isReady = false;
    if (window.options.savesFile && !window.stateRestored) {
        RestoreWindowState();
        window.stateRestored = true;
    }
    if (isCollapsed_)
        collapsedSize_ = GetStyle().GetCollapsedSize(*this);
    RebuildTabOrder();
    // Done once per window, and before the minimal sizes, which build on the adapted ones.
    if (!window.adapted) {
        AdaptSizes();
        window.adapted = true;
    }
    if (placing.measuresItself && !window.minimalSizesValid) {
        ApplyClientDefaultSizes();
        ComputeMinimalSizes();
        window.minimalSizesValid = true;
        window.resizable = GetAdaptFlags();
    }
    // From here on UpdateVisibleRects does its work; before this it would return at once.
    window.isReady = true;

    YWindowSystem* system = window.isNative ? &YWindows::Get()->GetSystem() : nullptr;
    if (system && !window.background) {
        YAlphaMask shape;
        GetStyle().ApplyWindowShape(*this, shape);
        if (!shape.IsEmpty())
            system->SetShape(*this, shape);
    }
    UpdateVisibleRects();
    // A restored position wins over centring. The option is cleared afterwards, so a later layout
    // doesn't move the window back to the middle.
    if (window.options.centred && !window.positionRestored && !window.isEmbedded)
        CenterOverOwner();
    window.options.centred = false;
    if (system)
        system->ApplyOptions(*this);
    Invalidate();
    UpdatePointerShape();
}
