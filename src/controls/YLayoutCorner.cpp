/*
 * Divides an area into four edge strips, four corner boxes and the room inside them. The edges are
 * layouts of their own that hold their own controls, while the corner controls are listed here and
 * in corners_. Measuring and arranging both start from MeasureFrame, which settles how thick the
 * strips are.
 */
#include "controls/YLayoutCorner.h"

#include "controls/YControl.h"

YLayoutCorner::YLayoutCorner(YControl& owner) : YLayout(owner) {
    for (const YSide side : {YSide::Left, YSide::Top, YSide::Right, YSide::Bottom})
        edges_[static_cast<int>(side)] =
            std::make_unique<YLayoutClient>(owner, side == YSide::Left || side == YSide::Right ? YAxis::Y : YAxis::X);
}

void YLayoutCorner::SetCorner(Corner corner, YControl& control) {
    if (YControl* present = At(corner))
        Remove(*present);
    // A control that comes from another corner of this layout is taken out by AddControl through
    // Remove, which empties its old corner. So the new corner may only be written afterwards.
    AddControl(control);
    control.placing.alignment = {YAlign::Centre, YAlign::Centre};
    corners_[static_cast<int>(corner)] = &control;
}

void YLayoutCorner::Remove(YControl& control) {
    // Raises for a control that stands at an edge, since the list of that edge holds it and not
    // this one. corners_ is then still unchanged.
    RemoveControl(control);
    std::ranges::replace(corners_, &control, nullptr);
}

YLayoutCorner::Frame YLayoutCorner::MeasureFrame() const {
    std::array<YLayoutNeeds, 4> needs;
    for (size_t i = 0; i < edges_.size(); i++)
        edges_[i]->Measure(needs[i], YMeasure::Minimal);
    // The names rely on the order of YSide being left, top, right, bottom. Each edge was measured
    // with needs of its own, so used holds the thickness of that edge alone.
    const auto& [left, top, right, bottom] = needs;
    Frame frame{
        left.used.width,
        top.used.height,
        right.used.width,
        bottom.used.height,
        {std::max(top.required.width, bottom.required.width), std::max(left.required.height, right.required.height)}};

    // A corner control can thicken both strips that it touches: a left strip of 12 becomes 16 when
    // the control in the top left corner is at least 16 wide.
    const auto raise = [&](Corner corner, int& width, int& height) {
        if (const YControl* control = At(corner)) {
            width = std::max(width, control->GetMinimalSize().width);
            height = std::max(height, control->GetMinimalSize().height);
        }
    };
    raise(Corner::TopLeft, frame.left, frame.top);
    raise(Corner::TopRight, frame.right, frame.top);
    raise(Corner::BottomLeft, frame.left, frame.bottom);
    raise(Corner::BottomRight, frame.right, frame.bottom);
    return frame;
}

void YLayoutCorner::Measure(YLayoutNeeds& needs, YMeasure) {
    const Frame frame = MeasureFrame();
    const auto count = [&](Corner first, Corner second) { return (At(first) != nullptr) + (At(second) != nullptr); };
    const int columns =
        std::max(count(Corner::TopRight, Corner::BottomRight), count(Corner::TopLeft, Corner::BottomLeft));
    const int rows = std::max(count(Corner::TopLeft, Corner::TopRight), count(Corner::BottomLeft, Corner::BottomRight));
    const YSize total{frame.left + frame.right + columns * GetSpace(), frame.top + frame.bottom + rows * GetSpace()};
    needs.used = needs.used + total;
    // What the frame covers no longer has to be found inside, but the edges keep their own length:
    // 200 required less a total of 40 gives 160, and an inner width of 180 raises it again to 180.
    needs.required = (needs.required - total).Raised({}).Raised(frame.inner);
    needs.ClearSpares();
}

YRect YLayoutCorner::Arrange(const YRect& area) {
    const int space = GetStyleSpace();
    const Frame frame = MeasureFrame();
    const YRect inner{area.left + frame.left, area.top + frame.top, area.right - frame.right,
                      area.bottom - frame.bottom};
    // Both ends of a rectangle belong to it, hence the steps by 1: with area.left 0 and frame.left
    // 20, the left strip runs from 0 to 19 and the inside starts at 20.
    YRect left{area.left, inner.top, inner.left - 1, inner.bottom};
    YRect top{inner.left, area.top, inner.right, inner.top - 1};
    YRect right{inner.right + 1, inner.top, area.right, inner.bottom};
    YRect bottom{inner.left, inner.bottom + 1, inner.right, area.bottom};

    // An occupied corner pushes the two strips beside it away by one space. An empty one leaves
    // them at their full length.
    if (YControl* control = At(Corner::TopLeft)) {
        control->PlaceInRect({left.left, top.top, left.right, top.bottom});
        top.left += space;
        left.top += space;
    }
    if (YControl* control = At(Corner::TopRight)) {
        control->PlaceInRect({right.left, top.top, right.right, top.bottom});
        top.right -= space;
        right.top += space;
    }
    if (YControl* control = At(Corner::BottomLeft)) {
        control->PlaceInRect({left.left, bottom.top, left.right, bottom.bottom});
        bottom.left += space;
        left.bottom -= space;
    }
    if (YControl* control = At(Corner::BottomRight)) {
        control->PlaceInRect({right.left, bottom.top, right.right, bottom.bottom});
        bottom.right -= space;
        right.bottom -= space;
    }
    const std::array places{left, top, right, bottom};
    for (size_t i = 0; i < edges_.size(); i++)
        edges_[i]->Arrange(places[i]);
    return {inner.left + (frame.left > 0 ? space : 0), inner.top + (frame.top > 0 ? space : 0),
            inner.right - (frame.right > 0 ? space : 0), inner.bottom - (frame.bottom > 0 ? space : 0)};
}

YAxes YLayoutCorner::GetAdaptFlags() const {
    YAxes axes;
    for (const auto& edge : edges_)
        axes = axes | edge->GetAdaptFlags();
    // Corner controls have no say here; only the edges can use more room.
    return axes;
}

void YLayoutCorner::LoadControlAttributes(YControl& control, const YXMLItem& item) {
    static constexpr std::u16string_view kCorners[] = {u"corner0", u"corner1", u"corner2", u"corner3"};
    static constexpr std::u16string_view kEdges[] = {u"left", u"top", u"right", u"bottom"};
    const YString& target = item.GetRequiredAttribute(u"target");
    // The index serves both as Corner and as YSide, so the two name tables must keep the order of
    // these enumerations. An unknown target raises, and the control stays outside the layout.
    for (int i = 0; i < 4; i++) {
        if (YSameName(target, kCorners[i]))
            return SetCorner(static_cast<Corner>(i), control);
        if (YSameName(target, kEdges[i])) {
            edges_[i]->Add(control);
            return edges_[i]->LoadControlAttributes(control, item);
        }
    }
    YRaise(u"Invalid target for corner layout.");
}
