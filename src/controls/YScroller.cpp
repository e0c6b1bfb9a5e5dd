/*
 * Shows a container through a view that may be smaller, with a scroll bar for each axis. The bars
 * hold the scroll position; UpdateVisibleRect gives them their ranges and then moves the container
 * by their positions. Whatever scrolls, be it the user or ScrollIntoView, changes a bar and
 * requests a layout. FitInto decides which bars are visible at all, and a visible bar is what
 * marks an axis as scrollable for the measuring methods.
 */
#include "controls/YScroller.h"

#include "style/YStyle.h"

YScroller::YScroller(YControl* parent, YString name, YAxes scrolls, YControlType type)
    : YControl(parent, std::move(name)),
      horizontal_(YScrollBar::AddTo(*this, YAxis::X)),
      vertical_(YScrollBar::AddTo(*this, YAxis::Y)),
      container_(AddChild<YContainer>(u"container")) {
    SetControlType(type);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    placing.holdsFreeChildren = false;
    container_.options.isHelpSection = true;
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        constexpr int kStep = 16;  // pixels
        YScrollBar& bar = GetBar(axis);
        bar.step = kStep;
        bar.SetVisible(scrolls[axis]);
        // The bar just reports the change. Its position is turned into an offset in
        // UpdateVisibleRect.
        bar.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { RequestLayout(); });
    }
    ApplyStyleDefaultSize();
}

YSize YScroller::MeasureContent() {
    const YSize content = container_.GetMinimalSize();
    // An axis with a bar asks for no room of its own, as its content can be scrolled. The other
    // one must show everything.
    return {horizontal_.IsVisible() ? 0 : content.width, vertical_.IsVisible() ? 0 : content.height};
}

YAxes YScroller::GetAdaptFlags() const {
    return container_.GetAdaptFlags() | YAxes{horizontal_.IsVisible(), vertical_.IsVisible()};
}

// A text that wraps is only as high as the present width asks for.
int YScroller::GetContentLength(YAxis axis, YSize view) const {
    YControl* client = container_.GetClientControl();
    if (!GetBar(axis).IsVisible())
        return view[axis];
    // Wrapping makes the height depend on the width, so it is asked for below at the width inside
    // the borders. In the other cases the minimal size is enough, stretched to fill the view.
    if (axis == YAxis::X || !client || !client->placing.isPlastic)
        return std::max(view[axis], container_.GetMinimalSize()[axis]);
    const YSize border = client->placing.border;
    return std::max(view.height, client->GetPlasticExtent(axis, view.width - 2 * border.width) + 2 * border.height);
}

void YScroller::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    const YSize view = YSizeOf(GetClientRect());
    YSize content = view;
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        YScrollBar& bar = GetBar(axis);
        // X comes first, because the content's width found for it is the one at which the height
        // is then computed.
        content[axis] = GetContentLength(axis, {content.width, view.height});
        if (bar.IsVisible() && content[axis] > view[axis])
            bar.SetRange({0, content[axis] - 1, view[axis]}, bar.GetPosition());
        else
            bar.Deactivate();
    }
    container_.SetScrollOffset({-horizontal_.GetPosition(), -vertical_.GetPosition()});
    container_.PlaceInRect(content.ToRect());
}

void YScroller::ScrollIntoView(const YControl& control) {
    const YWindowWriter lock(*this);
    const YRect rect = control.GetRect().MovedBy(control.GetWindowPosition() - container_.GetWindowPosition());
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        YScrollBar& bar = GetBar(axis);
        const YSpan wanted = YAlong(rect, axis);
        const int first = bar.GetPosition(), page = bar.GetRange().page;
        if (!bar.IsEnabled() || !bar.IsVisible())
            continue;
        // With a page of 100 at position 0, a control from 120 to 139 moves the view to 40, where
        // it just fits. One from 120 to 260 would move it to 161 and hide its own beginning, so
        // the next test, which reads the new position, takes it back to 120.
        if (wanted.last >= first + page)
            bar.SetPosition(wanted.last - page + 1);
        if (wanted.first < bar.GetPosition())  // its beginning counts more than its end
            bar.SetPosition(wanted.first);
    }
    // The positions were set without notifying, so the layout is requested here, once for both
    // axes.
    RequestLayout();
}

bool YScroller::FitInto(YSize room) {
    const YWindowWriter lock(*this);
    constexpr int kUnscaled = 1000;
    const YSize content = container_.GetMinimalSize(), scale{ScaleX(kUnscaled), ScaleY(kUnscaled)};
    YAxes scrolls;
    const auto getRoom = [&](YAxis axis) {  // the bar of one axis takes some from the other
        const int bar =
            GetBar(YOther(axis)).GetMinimalSize()[axis] + GetStyle().GetMetric(YStdMetric::ScrollerLayoutSpace);
        return room[axis] - (scrolls[YOther(axis)] ? bar : 0);
    };
    // Y is tested twice, as a bar for X takes height. In a room of 100 by 100 with bars of 10,
    // content of 110 by 95 needs no vertical bar at first, then a horizontal one, and with 90 left
    // also a vertical one.
    for (const YAxis axis : {YAxis::Y, YAxis::X, YAxis::Y})
        (axis == YAxis::X ? scrolls.x : scrolls.y) = content[axis] > getRoom(axis);
    bool isNew = false;
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        // The room is in scaled pixels and is turned back into unscaled ones: at a scale of 1500
        // to 1000, 300 become 200. An axis without a bar gets 0, so the content alone decides
        // there.
        const int least = scrolls[axis] ? std::max(1, getRoom(axis) * kUnscaled / scale[axis]) : 0;
        // Compared before the values are overwritten below.
        isNew |= GetBar(axis).IsVisible() != scrolls[axis] || placing.minimalClientSize[axis] != least;
        placing.minimalClientSize[axis] = least;
        GetBar(axis).SetVisible(scrolls[axis]);
    }
    if (isNew)
        InvalidateMinimalSizes();
    return isNew;
}

// Nothing moves under a mouse that is pressed.
void YScroller::OnFocusEntered(YControl& focused) {
    const YModifiers held = GetKeyboardModifiers();
    if (focused.IsIn(container_) && !held.LeftButton() && !held.MiddleButton() && !held.RightButton())
        ScrollIntoView(focused);
}

void YScroller::Actualise() {
    const YWindowWriter lock(*this);
    // GetContentLength reads the container's minimal sizes, so they are renewed before the layout
    // is requested.
    container_.ComputeMinimalSizes();
    RequestLayout();
}

bool YScroller::PreviewSystemEvent(YControl* next, const YSystemEvent& event) {
    wheel_.Follow(event);
    // While the wheel hold that began in ProcessSystemEvent goes on, this scroller takes the event
    // before the control under the pointer can.
    if (!wheel_.GoesOn(event) || !ProcessSystemEvent(event))
        return YControl::PreviewSystemEvent(next, event);
    if (next)  // what the pointer has come to lights up
        next->SendSystemEvent(
            {.kind = YSystemEvent::Kind::MouseMove, .point = event.point, .modifiers = event.modifiers});
    return true;
}

bool YScroller::ProcessSystemEvent(const YSystemEvent& event) {
    wheel_.Follow(event);
    const bool isWheel = event.kind == YSystemEvent::Kind::MouseWheel;
    // The wheel moves the vertical bar alone. If that is hidden or has nothing to scroll, the
    // event goes to the base class and no hold begins.
    if (!isWheel || !vertical_.IsVisible() || !vertical_.IsEnabled())
        return YControl::ProcessSystemEvent(event);
    wheel_.Begin(event);
    return vertical_.ProcessSystemEvent(event);
}

void YScroller::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    horizontal_.SetVisible(item.GetAttributeInt(u"hscrollbar", horizontal_.IsVisible()) != 0);
    vertical_.SetVisible(item.GetAttributeInt(u"vscrollbar", vertical_.IsVisible()) != 0);
}
