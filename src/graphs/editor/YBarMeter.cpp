/*
 * Turns ranges of values into lit cells along the longer side of the control. GetCells maps a pair
 * of values to cell numbers, and both painting and SetRange rely on it, the latter to repaint only
 * when other cells light up. Paint first draws the whole scale faintly as a track, then the shown
 * ranges in the order they were added.
 */
#include "graphs/editor/YBarMeter.h"

#include <cmath>

#include "controls/YButton.h"
#include "controls/YLayoutSide.h"

YBarMeter::YBarMeter(YControl* parent, YString name) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::NoBackground);
    options.tabStop = false;
    options.savesState = false;
    ApplyStyleDefaultSize();
}

void YBarMeter::SetScale(double minimum, double maximum) {
    Change(minimum_, minimum);
    Change(maximum_, maximum);
}

int YBarMeter::AddRange(Range range) {
    const YWindowWriter lock(*this);
    ranges_.push_back(range);
    Invalidate();
    return static_cast<int>(ranges_.size()) - 1;
}

// Levels move all the time, but seldom by a whole cell.
void YBarMeter::SetRange(int index, double from, double to) {
    const YWindowWriter lock(*this);
    Range& range = ranges_[index];
    // Must be worked out before the new values are stored. They are stored even if no repaint
    // follows, so small steps add up.
    const bool looksNew = GetCells(from, to) != GetCells(range.from, range.to);
    range.from = from;
    range.to = to;
    if (looksNew && range.isShown)
        Invalidate();
}

YButton& YBarMeter::AddText(YSide side, YStdFont font, int length) {
    auto& text = AddChild<YButton>(u"text", YContentDataRef::FromText({}),
                                   [this](const YOnClickParams&) { onClick.CallHandlers({.sender = this}); });
    text.ShowBackground(false);
    text.SetFont(font);
    const bool isBeside = side == YSide::Left || side == YSide::Right;
    text.placing.ratio = isBeside ? YSize{0, 100} : YSize{100, 0};
    (isBeside ? text.placing.minimalClientSize.width : text.placing.minimalClientSize.height) = length;
    AddLayout<YLayoutSide>(side).Add(text);
    return text;
}

YAxis YBarMeter::GetDirection() const {
    return GetClientRect().Height() < GetClientRect().Width() ? YAxis::X : YAxis::Y;
}

int YBarMeter::GetThickness() const { return std::max(GetDirection() == YAxis::X ? ScaleX(1) : ScaleY(1), 1); }

YBarMeter::Cells YBarMeter::GetCells(double from, double to) const {
    const double first = (from - minimum_) / (maximum_ - minimum_), last = (to - minimum_) / (maximum_ - minimum_);
    // The negated test also catches NaN, which 0 / 0 gives when the scale has no extent. The empty
    // answer, 0 to -1, lights nothing; so does a range that ends at the minimum.
    if (!(first <= last) || first > 1 || last <= 0)
        return {};
    // The number of the last cell, not how many there are: 100 pixels and a thickness of 2 give 99
    // / 4 = 24, so cells 0 to 24, the last one starting at pixel 96.
    const int count = (YAlong(GetClientRect(), GetDirection()).Length() - 1) / (2 * GetThickness());
    const auto nearest = [count](double place) {
        return static_cast<int>(std::floor(std::clamp(place, 0.0, 1.0) * count + 0.5));
    };
    return {nearest(first), nearest(last)};
}

void YBarMeter::PaintCells(YDrawer& drawer, double from, double to, YColor color) const {
    const YAxis axis = GetDirection();
    const YRect rect = GetClientRect();
    const int thickness = GetThickness();
    const Cells cells = GetCells(from, to);
    for (int cell = cells.first; cell <= cells.last; cell++) {
        const int start = 2 * thickness * cell;
        const YSpan span = axis == YAxis::X ? YSpan{rect.left + start, rect.left + start + thickness - 1}
                                            : YSpan{rect.bottom - start - thickness + 1, rect.bottom - start};
        // The last cell may stick out: with 101 pixels and a thickness of 2, cell 25 starts at
        // pixel 100 and is cut to one pixel.
        drawer.FillRectangle(YWithSpan(rect, axis, span).Intersect(rect), color);
    }
}

void YBarMeter::Paint(YDrawer& drawer) {
    const YColor track = drawer.GetColor(YStdColor::Shape);
    PaintCells(drawer, minimum_, maximum_, track.WithAlpha((track.alpha + 1) >> 3));
    const auto colorOf = [&](YColor own, YStdColor color) { return own.alpha ? own : drawer.GetColor(color); };
    for (const Range& range : ranges_)
        if (range.isShown) {
            // A range wholly above the split gives an end below its start here, which GetCells
            // rejects: 0.8 to 0.9 with a split at 0.7 asks for 0.8 to 0.7. When a range crosses
            // the split, the cell there is painted twice, with the second colour on top.
            PaintCells(drawer, range.from, std::min(range.to, range.split), colorOf(range.ownColor, range.color));
            if (range.split < range.to)
                PaintCells(drawer, std::max(range.split, range.from), range.to,
                           colorOf(range.ownColorAbove, range.colorAbove));
        }
}
