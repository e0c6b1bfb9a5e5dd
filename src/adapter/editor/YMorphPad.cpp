/*
 * Lets the user drag a handle over a square and keeps its place as two shares from 0 to 1. Pixels
 * are derived from these shares whenever they are needed, so the place survives a change of size
 * or scale. Presses and moves of the mouse end in MoveHandle, which turns a point back into shares
 * and notifies if they differ. A press on a letter jumps right into that corner.
 */
#include "adapter/editor/YMorphPad.h"

#include <algorithm>

#include "style/YStyleIds.h"

using Kind = YSystemEvent::Kind;

namespace {

constexpr int kRadius = 8;  // of the handle

double GetShare(int position, int from, int to) {
    // Points outside count as the nearest end. The divisor is at least 1, so a pad without any
    // width or height gives no division by zero.
    return std::clamp((position - from) / static_cast<double>(std::max(1, to - from)), 0.0, 1.0);
}

}  // namespace

YMorphPad::YMorphPad(YControl* parent, YPointF place) : YControl(parent, u"Pad"), place_(place) {}

YSize YMorphPad::MeasureContent() {
    constexpr int kSize = 270;
    return {ScaleX(kSize), ScaleY(kSize)};
}

YRect YMorphPad::GetWay() const {
    const YRect rect = GetRect();
    // Keeps the centre a radius away from the edges, so that the whole handle stays visible. At
    // scale 1, a pad from 0 to 270 leaves a way from 8 to 261.
    const int x = ScaleX(kRadius), y = ScaleY(kRadius);
    return {rect.left + x, rect.top + y, rect.right - x - 1, rect.bottom - y - 1};
}

YPoint YMorphPad::GetHandle() const {
    const YRect way = GetWay();
    // Cuts off fractions: half of a way 253 wide gives 126. Turning that back into a share gives a
    // little less than 0.5, so a place shouldn't be sent through pixels without need.
    return {way.left + static_cast<int>(way.Width() * place_.x), way.top + static_cast<int>(way.Height() * place_.y)};
}

bool YMorphPad::IsOnHandle(YPoint point) const {
    const YPoint corner = GetHandle() - YPoint{ScaleX(kRadius), ScaleY(kRadius)};
    return YRect::At(corner, ScaleX(2 * kRadius), ScaleY(2 * kRadius)).Contains(point);
}

void YMorphPad::MoveHandle(YPoint centre) {
    const YRect way = GetWay();
    if (Change(place_, YPointF{GetShare(centre.x, way.left, way.right), GetShare(centre.y, way.top, way.bottom)}))
        Notify();
}

// A letter means that state alone, wherever one hits it.
bool YMorphPad::MoveToLetterAt(YPoint point) {
    for (int i = 0; i < 4; i++)
        if (GetCorner(i).Contains(point)) {
            // Aims at the outer corner of the pad, not at the letter; the clamping in GetShare
            // makes exact zeros and ones of it. Bit 0 of the index means right, bit 1 means
            // bottom: index 2 leads to x = 0, y = 1.
            MoveHandle({i % 2 ? GetRect().right : 0, i / 2 ? GetRect().bottom : 0});
            return true;
        }
    return false;
}

bool YMorphPad::ProcessSystemEvent(const YSystemEvent& event) {
    constexpr int kTremor = 3;
    const YPoint point = event.point - GetWindowPosition();
    if (event.kind == Kind::LeftDown) {
        const bool isLetter = MoveToLetterAt(point);
        // A press on the handle itself leaves it where it is, so that taking hold changes no
        // value.
        if (!isLetter && !IsOnHandle(point))
            MoveHandle(point);
        tremor_ = isLetter ? YRect::At(point, 1, 1).GrownBy(kTremor) : YRect();
        // Has to follow the moves above, since it measures from where the handle is now. Dragging
        // then keeps this distance and the handle doesn't jump to the pointer.
        grip_ = point - GetHandle();
        return true;
    }
    if (event.kind == Kind::MouseMove && IsHeld()) {
        if (tremor_.Contains(point))
            return true;
        // Once the pointer has left the area it is given up, so a drag that comes back through it
        // isn't held up. Without it, a slight tremble after a click would pull the handle out of
        // the exact corner.
        tremor_ = {};
        MoveHandle(point - grip_);
        return true;
    }
    return event.kind == Kind::LeftUp || YControl::ProcessSystemEvent(event);
}

YPointerShape YMorphPad::GetCursorAt(YPoint point) const {
    // Holds for the whole drag, even where the pointer is no longer over the handle.
    if (IsHeld())
        return {YStdCursor::Hollow};
    return IsOnHandle(point) ? YPointerShape{YStdCursor::Move} : YControl::GetCursorAt(point);
}

YRect YMorphPad::GetCorner(int index) const {
    constexpr int kSize = 16;
    const int width = ScaleX(kSize), height = ScaleY(kSize);
    const YRect rect = GetRect();
    return YRect::At({index % 2 ? rect.right - width + 1 : 0, index / 2 ? rect.bottom - height + 1 : 0}, width, height);
}

void YMorphPad::Paint(YDrawer& drawer) {
    constexpr char16_t kLetters[] = u"ABCD";
    PaintCross(drawer);
    for (int i = 0; i < 4; i++)
        drawer.FillRectangle(GetCorner(i), drawer.GetColor(YStdColor::Blue));
    drawer.FillCircle(GetHandle(), drawer.ScaleX(kRadius), drawer.GetColor(YStdColor::Highlight));
    // The letters come last, after the handle, so that they stay readable when it lies in a
    // corner.
    for (int i = 0; i < 4; i++)
        drawer.AlignedTextOut(drawer.GetFont(YStdFont::Bold), GetCorner(i), {kLetters + i, 1},
                              YTextFlags::Centre | YTextFlags::Middle | YTextFlags::SingleLine,
                              drawer.GetColor(YStdColor::Dark));
}

void YMorphPad::PaintCross(YDrawer& drawer) const {
    constexpr int kOpacity = 80, kDot = 3;
    const YColor color = drawer.GetColor(YStdColor::Blue).Faded(kOpacity);
    const YRect rect = GetRect();
    const double right = rect.right, bottom = rect.bottom, x = right / 2, y = bottom / 2;
    const YPointF lines[][2] = {
        {{0, 0}, {right, bottom}}, {{right, 0}, {0, bottom}}, {{x, 0}, {x, bottom}}, {{0, y}, {right, y}}};
    for (const auto& line : lines)
        drawer.DrawPolyline(line, color);
    drawer.FillCircle({rect.right / 2, rect.bottom / 2}, drawer.ScaleX(kDot), color);
}
