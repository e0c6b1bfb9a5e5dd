/*
 * Moves, sizes, centres and maximises windows and keeps position_ and size_ in step with the
 * native window. A left press that reaches ProcessUnhandledEvent starts a drag at a border or of
 * the whole window; BeginDrag notes where it began, TrackWindowDrag computes the new rectangle
 * from that, and EndWindowDrag finishes. Points of a drag are in the window's own coordinates,
 * whereas position_ is where the window stands.
 */
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// Where a window stands and how large it is, also while the user drags it.

namespace {

using Drag = YWindowRecord::Drag;

constexpr int kGrabWidth = 6;  // of the borders of a window; corners reach four times as far

YWindowSystem& GetSystem() { return YWindows::Get()->GetSystem(); }

// Along one axis: what a window covers when its border is dragged to `border`, in its own coordinates. The other
// border stays where it is.
YSpan DragSpan(YSpan window, int border, bool atStart, bool atEnd, int least, int most) {
    // For a window from 100 to 299 whose left border is dragged to -20, 200 + 20 gives a length of
    // 220 and the span 80 to 299. With the right border at 250 it is 100 to 349. The subtraction
    // is done in 64 bits, so it can't overflow.
    const int64_t wanted = atStart ? int64_t{window.Length()} - border : atEnd ? border : window.Length();
    // The lower limit is applied last and wins if the two contradict each other.
    const int length = static_cast<int>(std::max<int64_t>(least, std::min<int64_t>(wanted, most)));
    return atStart ? YSpan{window.last - length + 1, window.last} : YSpan{window.first, window.first + length - 1};
}

// The caption bar of a window that is too large can be reached.
YPoint PullInto(const YRect& area, YPoint place, YSize size) {
    // The outer max lets the left and top edges win: in an area from 0 to 1919 a window 2000 wide
    // would have to start at -80, and gets 0.
    return {std::max(area.left, std::min(place.x, area.right - size.width + 1)),
            std::max(area.top, std::min(place.y, area.bottom - size.height + 1))};
}

}  // namespace

bool YControl::IsMaximized() const { return GetWindowRecord().isNative && GetSystem().IsMaximized(*topLevel_); }

void YControl::Maximize() {
    const YWindowWriter lock(*this);
    if (!window_->resizable.Any())
        return;
    // A drag that is still running ends here, or TrackWindowDrag would go on setting rectangles
    // for the maximised window.
    ReleaseMouse();
    window_->drag = Drag::None;
    GetSystem().Maximize(*this);
    SyncWithNativeWindow(true);
}

void YControl::Restore() {
    const YWindowWriter lock(*this);
    ReleaseMouse();
    window_->drag = Drag::None;
    GetSystem().Restore(*this);
    SyncWithNativeWindow(true);
}

// A dialog takes the windows below it along.
void YControl::Minimize() {
    // The whole chain of owners is tested before the first window is touched, so that the chain
    // isn't left half minimised.
    if (!CanMinimize())
        return;
    for (YControl* window = topLevel_; window;) {
        window->ReleaseMouse();
        window->window_->drag = Drag::None;
        GetSystem().Minimize(*window);
        const YWindowRecord& record = *window->window_;
        // Goes on to the owner only from a dialog; the first window that isn't one is the last to
        // be minimised.
        window = record.IsDialog() ? record.owner : nullptr;
    }
}

bool YControl::CanMinimize() const {
    for (const YControl* window = topLevel_; window; window = window->window_->owner)
        if (!window->window_->isNative || window->window_->isEmbedded)
            return false;
    return true;
}

void YControl::SetScreenPosition(YPoint position) {
    const YWindowWriter lock(*this);
    SetWindowPosition(PullInto(GetSystem().GetWorkArea(position), position, GetSize()));
}

void YControl::SetWindowPosition(YPoint position) { SetWindowRect(GetRect().MovedBy(position)); }

void YControl::SetWindowRect(const YRect& rect) {
    const YWindowWriter lock(*this);
    position_ = rect.TopLeft();
    if (window_->isNative)
        GetSystem().SetRect(*this, rect);  // which tells the new size
    else
        ApplyWindowSize(YSizeOf(rect));
}

void YControl::CenterOverOwner() {
    if (!window_->isNative)
        return;
    const YControl* owner = window_->owner;
    const YRect below = owner ? GetSystem().GetRect(*owner) : GetScreenWorkArea();
    const YSize size = GetSize();
    const YPoint place = YRect::Centred(below, size.width, size.height).TopLeft();
    // Kept before the place is pulled into the screen. With an owner at 100 that is 800 wide, a
    // window of 400 is placed at 300, and 200 is kept as its distance.
    window_->fromOwner = owner ? place - below.TopLeft() : place;
    SetWindowPosition(PullIntoScreen(place));
}

YPoint YControl::PullIntoScreen(YPoint place) const {
    const YSize size = GetSize();
    // The middle of the window chooses the screen, not its corner: at -50 with a width of 400 the
    // point asked for is 150.
    return PullInto(GetSystem().GetWorkArea(place + YPoint{size.width / 2, size.height / 2}), place, size);
}

YRect YControl::GetScreenWorkArea() const {
    if (!GetWindowRecord().isNative)
        return {};
    const YControl* window = topLevel_;
    // May run past the last owner to null, when every window on the way is centred.
    while (window && window->window_->options.centred)  // it will open over its owner, or on the main screen
        window = window->window_->owner;
    return YWindows::Get()->GetScreenWorkArea(window);
}

// Reads the place back from the system, and the size only if takeSize is set; callers that show,
// hide or start to drag a window leave size_ alone.
void YControl::SyncWithNativeWindow(bool takeSize) {
    const YWindowWriter lock(*this);
    const YRect rect = GetSystem().GetRect(*topLevel_);
    topLevel_->position_ = rect.TopLeft();
    if (takeSize)
        topLevel_->ApplyWindowSize(YSizeOf(rect));
}

void YControl::ApplyWindowSize(YSize size) {
    const YWindowWriter lock(*this);
    // While the window is collapsed, size_ keeps what it had before.
    if (isCollapsed_ || size == size_)
        return;
    size_ = size.Raised(minimalSize_);
    RequestLayout();
}

void YControl::OnNativeResized(YSize, YSize) {}

// Along an axis that can't be resized the limit equals the minimum, so DragSpan has just one
// length to give.
YSize YControl::GetTrackSizeLimit() const {
    const YAxes resizable = GetWindowRecord().resizable;
    return {resizable.x ? maximalSize_.width : minimalSize_.width,
            resizable.y ? maximalSize_.height : minimalSize_.height};
}

bool YControl::ProcessUnhandledEvent(const YSystemEvent& event) {
    if (parent_ || event.kind != YSystemEvent::Kind::LeftDown || !window_->isNative)
        return false;
    // Borders are tested before the caption, so a press where they overlap resizes the window.
    const YDragEdges edges = HitTestBorder(event.point);
    if (edges.Any()) {
        BeginResize(event.point, edges);
        return true;
    }
    // Without movesByDragArea, any point that gets here moves the window; with it, only the
    // caption does.
    if (window_->isEmbedded || (window_->options.movesByDragArea && !GetStyle().HitTestCaption(*this, event.point)))
        return false;
    BeginMove(event.point);
    return true;
}

YDragEdges YControl::HitTestBorder(YPoint point) const {
    const YWindowReader lock(*this);
    // A child at the point goes before the border, even within its reach.
    if (isCollapsed_ || window_->background || !window_->resizable.Any() || IsMaximized() || ChildAt(point))
        return {};
    const YSize size = GetSize();
    const auto isNear = [](int place, int length, int reach) { return place < reach || place > length - reach; };
    // In a window of 400 by 300, the point (395, 20) is within 24 of both edges: a corner, which
    // drags right and top. At (395, 150) the reach is only 6, and 395 > 394 drags the right border
    // alone.
    const bool isCorner = isNear(point.x, size.width, 4 * kGrabWidth) && isNear(point.y, size.height, 4 * kGrabWidth);
    const int reach = isCorner ? 4 * kGrabWidth : kGrabWidth;
    const bool isFree = !window_->isEmbedded;  // nobody moves a window inside that of a host
    YDragEdges edges;
    if (window_->resizable.x) {
        edges.right = point.x > size.width - reach;
        // In a window narrower than both reaches, right wins over left, so one axis never has two
        // dragged edges; bottom and top do the same.
        edges.left = !edges.right && isFree && point.x < reach;
    }
    if (window_->resizable.y) {
        edges.bottom = point.y > size.height - reach;
        edges.top = !edges.bottom && isFree && point.y < reach;
    }
    return edges;
}

void YControl::BeginDrag(YPoint point, YDragEdges edges) {
    const YWindowWriter lock(*this);
    if (IsMaximized())
        return;
    // The control that was pressed hears no release.
    for (YControl* control = this; control; control = std::exchange(control->captureChild_, nullptr))
        control->pressed_ = {};
    SyncWithNativeWindow(false);
    window_->drag = edges.Any() ? Drag::Resize : Drag::Move;
    const YSize size = GetSize();
    // The distance from the dragged border to the hand, so that the border doesn't jump at the
    // start. A press at 397 in a width of 400 gives -3; when the hand is at 417, TrackWindowDrag
    // gets 417 + 3 = 420 as the new width.
    window_->dragStart = point - YPoint{edges.right ? size.width : 0, edges.bottom ? size.height : 0};
    window_->dragEdges = edges;
    CaptureMouse();
}

void YControl::BeginResize(YPoint point, YDragEdges edges) { BeginDrag(point, edges); }
void YControl::BeginMove(YPoint point) { BeginDrag(point, {}); }

bool YControl::TrackWindowDrag(YPoint point) {
    const YWindowWriter lock(*this);
    if (window_->drag == Drag::None)
        return false;
    if (window_->drag == Drag::Move) {
        // The point is relative to the window, which follows the hand, so the difference is only
        // what is still missing.
        SetWindowPosition(position_ + point - window_->dragStart);
        return true;
    }
    const YDragEdges& edges = window_->dragEdges;
    const YPoint border = point - window_->dragStart;
    const YRect rect = GetRect().MovedBy(position_);
    const YSize most = GetTrackSizeLimit();
    const YSpan x = DragSpan(YAlong(rect, YAxis::X), border.x, edges.left, edges.right, minimalSize_.width, most.width);
    const YSpan y =
        DragSpan(YAlong(rect, YAxis::Y), border.y, edges.top, edges.bottom, minimalSize_.height, most.height);
    // Lengths are enough here, as HitTestBorder offers no left or top edge in a host.
    if (window_->isEmbedded)
        SetSize({x.Length(), y.Length()});  // which tells the host
    else
        SetWindowRect({x.first, y.first, x.last, y.last});
    return true;
}

bool YControl::EndWindowDrag(YPoint point) {
    const YWindowWriter lock(*this);
    if (window_->drag == Drag::None)
        return false;
    // Takes in the last point while drag is still set; after the next line TrackWindowDrag would
    // return at once.
    if (window_->drag == Drag::Resize)
        TrackWindowDrag(point);
    window_->drag = Drag::None;
    window_->dragEdges = {};
    ReleaseMouse();
    return true;
}
