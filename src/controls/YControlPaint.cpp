/*
 * Repaint requests gather as one dirty rectangle per control and are served later in a single
 * pass. InvalidateRect cuts a request to what is visible, has MarkDirty record it and, in a native
 * window, tells the system. PaintWindow then moves dirty_ into painting_ down the tree, and
 * PaintTree has the renderer draw those parts, parents before their children. The window's
 * dirtyLock covers the recording and the moving, but not the drawing.
 */
#include "controls/YControl.h"
#include "controls/YRenderer.h"
#include "controls/YWindowRecord.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// Requests for repaints, and the pass that serves them.

bool YControl::Dirty::Add(const YRect& part) {
    const bool isKnown = isSet && rect.Intersect(part) == part;
    if (part.IsEmpty() || isKnown)
        return false;
    // The result is the rectangle around both parts, so it can cover more than was asked: columns
    // 0 to 9 and 90 to 99 become 0 to 99.
    rect = rect.IsEmpty() ? part
                          : YRect{std::min(rect.left, part.left), std::min(rect.top, part.top),
                                  std::max(rect.right, part.right), std::max(rect.bottom, part.bottom)};
    isSet = true;
    return true;
}

bool YControl::MarkDirty(const YRect& part) {
    const YLockGuard lock(GetWindowRecord().dirtyLock);
    if (!dirty_.Add(part))
        return false;
    // A control that only holds others shows its nearest ancestor that paints.
    YRect below = part;
    // Each step up adds the offset of the control being left, so the part is in the coordinates of
    // the ancestor that records it. Empty ancestors are passed over, as they paint nothing either.
    for (YControl* control = this; control->controlType_ == YControlType::Empty && control->parent_;) {
        below = below.MovedBy(control->GetOffset());
        control = control->parent_;
        if (control->controlType_ != YControlType::Empty)
            control->dirty_.Add(below.Intersect(control->visibleRect_));
    }
    return true;
}

void YControl::Invalidate() {
    const YWindowReader lock(*this);
    InvalidateRect(visibleRect_);
}

void YControl::InvalidateRect(const YRect& part) {
    const YWindowReader lock(*this);
    const YWindowRecord& window = GetWindowRecord();
    if (!window.isReady || !IsShowing())
        return;
    const YRect visible = part.Intersect(visibleRect_);
    if (MarkDirty(visible) && window.isNative)
        YWindows::Get()->GetSystem().Invalidate(*topLevel_, visible.MovedBy(windowPosition_));
}

void YControl::RepaintNow() {
    const YWindowReader lock(*this);
    Invalidate();
    UpdateWindowNow();
}

void YControl::UpdateWindowNow() {
    const YWindowReader lock(*this);
    const YWindowRecord& window = GetWindowRecord();
    if (window.isReady && window.isNative)
        YWindows::Get()->GetSystem().Update(*topLevel_);
}

void YControl::PaintWindow(bool everything) {
    const YWindowReader lock(*this);
    if (!window_->isReady || !IsShowing())
        return;
    YBitmap& image = window_->image;
    const YSize size = GetSize();
    const bool isNew = size != YSizeOf(image.GetBounds());
    // A new image holds nothing of the old picture, so the whole window is marked below even if
    // only a small part was asked for.
    if (isNew)
        image.Create(size.width, size.height, YBitmap::Kind::System);
    if (isNew || everything)
        MarkDirty(GetRect());
    {
        const YLockGuard dirtyLock(window_->dirtyLock);
        // After this, dirty_ is empty again for the controls visited, so a request that arrives
        // during PaintTree is kept for the next pass.
        PropagateDirtyRects(nullptr);
    }
    PaintTree();
}

// What is painted anew in a control covers its children, so they follow.
void YControl::PropagateDirtyRects(const YRect* fromParent) {
    if (fromParent) {
        dirty_.Add(*fromParent);
        dirty_.isSet = true;
    }
    painting_ = std::exchange(dirty_, {});
    for (const auto& child : children_) {
        if (!child->isVisible_ || child->GetSize().IsEmpty()) {
            child->dirty_ = child->painting_ = {};
            continue;
        }
        const YPoint offset = child->GetOffset();
        // The overlap is found in the parent's coordinates and then moved back into the child's.
        // With a child at column 10 and columns 0 to 14 painted, columns 10 to 14 are covered,
        // which are 0 to 4 in the child.
        const YRect covered = child->GetRect().MovedBy(offset).Intersect(painting_.rect);
        const YRect inChild = covered.MovedBy(YPoint{} - offset);
        child->PropagateDirtyRects(covered.IsEmpty() ? nullptr : &inChild);
    }
}

void YControl::PaintTree() {
    if (!isVisible_ || GetSize().IsEmpty())
        return;
    const YRect part = painting_.rect.Intersect(visibleRect_);
    if (painting_.isSet && !part.IsEmpty())
        YGuard("YControl::Paint", [&] { GetStyle().GetRenderer().PaintControl(*this, part); });
    for (const auto& child : children_)
        child->PaintTree();
    // Handlers are called after the children have been painted, and also when this control itself
    // had nothing to paint.
    onAfterPaint.CallHandlers({.sender = this});
}

void YControl::PaintBackground(YDrawer& drawer) {
    const YBitmap* background = window_ ? window_->background.get() : nullptr;
    if (background)
        drawer.BitBlt(background->GetBounds(), *background, {}, 255, YColorOp::Copy);
    else
        GetStyle().PaintBackground(*this, drawer);
}
