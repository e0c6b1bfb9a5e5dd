/*
 * Keeps a range, a page and a first visible value, and turns the user's input into new positions.
 * Arrows, track, wheel, keys and drags end in SetPosition, which fits the value into the range and
 * tells onNotify if it has changed. The thumb isn't stored: its place is computed from range,
 * position and size whenever it is needed. This is done in fractions of a pixel, which are rounded
 * just for painting and hit tests, so that a drag maps back to the position it began with.
 */
#include "controls/YScrollBar.h"

#include <cmath>

#include "platform/window/Keys.h"
#include "style/YStyle.h"

YScrollBar::YScrollBar(YControl* parent, YString name, YAxis axis) : YControl(parent, std::move(name)) {
    options.tabStop = false;
    options.showsHover = true;
    options.usesParentHelp = true;
    placing.ignoresScrolling = true;
    SetAxis(axis);
}

YScrollBar& YScrollBar::AddTo(YControl& owner, YAxis axis) {
    auto& bar = owner.AddChild<YScrollBar>(axis == YAxis::X ? u"hscrollbar" : u"vscrollbar", axis);
    owner.AddLayout<YScrollBarLayout>(axis == YAxis::X ? YSide::Bottom : YSide::Right).Add(bar);
    return bar;
}

// The control type is where the axis is stored, since GetAxis reads it from there. It is therefore
// set before the default size is applied.
void YScrollBar::SetAxis(YAxis axis) {
    SetControlType(axis == YAxis::X ? YControlType::HScrollBar : YControlType::VScrollBar);
    placing.ratio = axis == YAxis::X ? YSize{100, 0} : YSize{0, 100};
    ApplyStyleDefaultSize();
}

int YScrollBar::FitPosition(int64_t position) const {
    // The last position still shows a whole page: 0 to 100 with a page of 10 ends at 91. A page of
    // 0 counts as 1, so that the maximum itself can be reached. If the page leaves no room to
    // move, the minimum wins.
    const int64_t last = int64_t{range_.maximum} - std::max(range_.page, 1) + 1;
    return static_cast<int>(std::max<int64_t>(range_.minimum, std::min(position, last)));
}

void YScrollBar::SetRange(const Range& range, int position) {
    const YWindowWriter lock(*this);
    // Counted in 64 bits, as the whole int range has more values than an int holds. Deactivate
    // relies on the comparison below: 0 to 100 are 101 values, and a page of 101 leaves nothing
    // hidden.
    const int64_t values = int64_t{range.maximum} - range.minimum + 1;
    const auto page = static_cast<int>(std::max<int64_t>(0, std::min<int64_t>(range.page, values)));
    Change(range_, Range{range.minimum, range.maximum, page});
    // FitPosition reads the range, so this must follow its change. No onNotify is raised here,
    // whatever becomes of the position.
    Change(position_, FitPosition(position));
    SetEnabled(values > page);
}

void YScrollBar::SetPosition(int64_t position, bool notify) {
    // The comparison is made after fitting, so a step beyond either end changes nothing and tells
    // nobody.
    if (Change(position_, FitPosition(position)) && notify)
        PostNotify();
}

int YScrollBar::GetArrow() const { return GetStyle().GetScrollBarSizes(*this).arrow; }

int64_t YScrollBar::CountSteps() const { return int64_t{FitPosition(range_.maximum)} - range_.minimum; }

// A thumb that would be too short to grab is longer than what it shows, but leaves half of a short track free.
double YScrollBar::GetThumbLength() const {
    const YStyle::ScrollBarSizes sizes = GetStyle().GetScrollBarSizes(*this);
    const double track = GetLength() - 2 * sizes.arrow;
    const double values = int64_t{range_.maximum} - range_.minimum + 1.0;
    const double shown = values > 0 ? track * range_.page / values : track;
    // The thumb's last pixel is inclusive, so a length of one less covers the minimal size. On a
    // track of 100 with 10 of 101 values in view, 9.9 pixels would be shown; a minimal thumb of 16
    // makes that 15. On a track of 10 the minimum drops to 5.
    return std::min(track, std::max(shown, std::min(sizes.minimalThumb - 1.0, track / 2)));
}

double YScrollBar::GetThumbWay() const { return GetLength() - 2 * GetArrow() - GetThumbLength(); }

double YScrollBar::GetThumbStart() const {
    const int64_t before = int64_t{position_} - range_.minimum;
    // With an arrow of 17, a way of 85 and 91 steps, position 45 puts the thumb at 17 + 42.03.
    // Without any steps the position is the minimum, and the divisor of 1 just avoids a division
    // by zero.
    return GetArrow() + GetThumbWay() * before / std::max<int64_t>(CountSteps(), 1);
}

YSpan YScrollBar::GetThumb() const {
    const auto round = [](double place) { return static_cast<int>(std::floor(place + 0.5)); };
    const double start = GetThumbStart();
    return {round(start), round(start + GetThumbLength())};
}

int YScrollBar::GetPlaceAlong(YPoint point) const {
    // A pointer beyond the bar counts as being at its end, so a drag goes on out there. The inner
    // maximum keeps the bounds in order for a bar without length, as std::clamp demands.
    return std::clamp(GetAxis() == YAxis::X ? point.x : point.y, 0, std::max(0, GetLength() - 1));
}

YPointerShape YScrollBar::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    const int place = GetPlaceAlong(point), arrow = GetArrow();
    const YSpan thumb = GetThumb();
    // During a drag the pointer may have left the thumb, so this comes before any test of its
    // place.
    if (grabbed_)
        return {YStdCursor::Move};
    if (place < arrow || place > GetLength() - arrow)
        return {YStdCursor::Link};
    return {place < thumb.first || place > thumb.last ? YStdCursor::Arrow : YStdCursor::Move};
}

bool YScrollBar::ProcessSystemEvent(const YSystemEvent& event) {
    switch (event.kind) {
        case YSystemEvent::Kind::LeftDown:
        case YSystemEvent::Kind::LeftUp:
            Hold(event);
            return true;
        case YSystemEvent::Kind::MouseMove:
            if (!IsPressed(native::Button::Left))
                return YControl::ProcessSystemEvent(event);
            Hold(event);
            return true;
        case YSystemEvent::Kind::MouseLeave:  // also when the mouse is taken away during a drag
            grabbed_.reset();
            return YControl::ProcessSystemEvent(event);
        case YSystemEvent::Kind::MouseWheel:
            // The sign is turned for a vertical bar, so positive wheel steps lead towards its
            // minimum. The event counts as handled even when the bar is at its end.
            StepBy(GetAxis() == YAxis::X ? event.GetWheelSteps() : -event.GetWheelSteps(), true);
            return true;
        case YSystemEvent::Kind::KeyDown:
        case YSystemEvent::Kind::KeyUp: {
            const std::optional<int64_t> position = GetPositionByKey(event.key);
            if (!position)
                return YControl::ProcessSystemEvent(event);
            // The release of a key that the bar knows is taken too, but does nothing.
            if (event.kind == YSystemEvent::Kind::KeyDown)
                SetPosition(*position, true);
            return true;
        }
        default:
            return YControl::ProcessSystemEvent(event);
    }
}

void YScrollBar::Hold(const YSystemEvent& event) {
    // Event points count from the window, places from the bar itself.
    const int place = GetPlaceAlong(event.point - GetWindowPosition()), arrow = GetArrow();
    const YSpan thumb = GetThumb();
    if (grabbed_) {
        if (event.kind == YSystemEvent::Kind::LeftUp)
            grabbed_.reset();
        else
            DragTo(place);
    } else if (event.kind != YSystemEvent::Kind::LeftDown) {
        return;  // what the press did is done once
    } else if (place < arrow) {
        StepBy(-1, true);
    } else if (place > GetLength() - arrow) {
        StepBy(1, true);
    } else if (place < thumb.first) {
        PageBy(-1, true);
    } else if (place > thumb.last) {
        PageBy(1, true);
    } else {
        // Taken from the unrounded start of the thumb. With the rounded one, the first move could
        // shift the position although the pointer stands still.
        grabbed_ = place - GetThumbStart();
    }
}

void YScrollBar::DragTo(int place) {
    // This undoes GetThumbStart. With a way of 85 and 91 steps, a thumb start 10 pixels after the
    // arrow gives 10.7, so position 11 above the minimum. A thumb that fills its track has no way
    // to go, and nothing is divided.
    const double way = GetThumbWay(), start = place - *grabbed_ - GetArrow();
    if (way > 0)
        SetPosition(range_.minimum + std::llround(CountSteps() * start / way), true);
}

std::optional<int64_t> YScrollBar::GetPositionByKey(int key) const {
    // The results may lie outside the range, as SetPosition fits them: for 0 to 100 with a page of
    // 10, the End key asks for 100 and gets 91. Adding in 64 bits keeps the sums from overflowing.
    const int64_t position = position_;
    switch (key) {
        case native::kPageUp:
            return position - range_.page;
        case native::kPageDown:
            return position + range_.page;
        case native::kHome:
            return range_.minimum;
        case native::kEnd:
            return range_.maximum;
        case native::kUp:
        case native::kRight:
            return position - step;
        case native::kDown:
        case native::kLeft:
            return position + step;
        default:
            return {};
    }
}

bool YScrollBar::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::SaveState(item);
    item.SetAttributeInt(u"mmin", range_.minimum);
    item.SetAttributeInt(u"mmax", range_.maximum);
    item.SetAttributeInt(u"pos", position_);
    item.SetAttributeInt(u"pagesize", range_.page);
    return true;
}

void YScrollBar::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    const auto read = [&](std::u16string_view name, int present) {
        return YClampCoordinate(item.GetAttributeInt(name, present));
    };
    // Range and position go in together, so that the position is fitted to the range read here and
    // not to the former one. What the item doesn't name keeps its present value.
    SetRange({read(u"mmin", range_.minimum), read(u"mmax", range_.maximum), read(u"pagesize", range_.page)},
             read(u"pos", position_));
}

void YScrollBar::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    const auto read = [&](std::u16string_view name, int present) {
        return YClampCoordinate(item.GetAttributeInt(name, present));
    };
    // Without this attribute the axis stays as it was constructed.
    if (item.HasAttribute(u"vertical"))
        SetAxis(item.GetAttributeInt(u"vertical") != 0 ? YAxis::Y : YAxis::X);
    step = read(u"increase", step);
    SetRange({read(u"mmin", range_.minimum), read(u"mmax", range_.maximum), read(u"pagesize", range_.page)},
             read(u"position", position_));
}

void YScrollBarLayout::TakeSpaceFromStyle() {
    const YStyle& style = GetOwner().GetStyle();
    // Only the difference between the two metrics is set as extra. It is read again before each
    // Arrange and Measure, so both work with the style's present values.
    extraSpace = style.GetMetric(YStdMetric::ScrollerLayoutSpace) - style.GetMetric(YStdMetric::LayoutSpace);
}

YRect YScrollBarLayout::Arrange(const YRect& area) {
    TakeSpaceFromStyle();
    return YLayoutSide::Arrange(area);
}

void YScrollBarLayout::Measure(YLayoutNeeds& needs, YMeasure measure) {
    TakeSpaceFromStyle();
    YLayoutSide::Measure(needs, measure);
}
