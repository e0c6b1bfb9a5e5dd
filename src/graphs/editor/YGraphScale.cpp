/*
 * LayOut turns an axis and its place into three cached lists: texts, line pixels and the fractions
 * where values snap. The painting methods and Snap merely read them, so LayOut has to run first.
 * With a renderer, its labels decide where lines and stops go. Without one, or zoomed in far, the
 * grid is spread evenly by pixels and there are no stops.
 */
#include "graphs/editor/YGraphScale.h"

#include <cmath>
#include <utility>

#include "graphs/editor/YAxisRendererList.h"

namespace {

constexpr double kSmallestPartWithRenderer = 0.1;  // of the axis

// As many labels as fit, at equal distances, with the values that they stand at.
YAxisRendererList MakeLabels(const YGraphAxis& axis, double from, double to, int count) {
    YAxisRendererList list;
    for (int i = 0; i <= count; i++) {
        const double place = static_cast<double>(i) / count;
        list.AddLabel(place, axis.text(axis.At(std::lerp(from, to, place))));
    }
    return list;
}

}  // namespace

void YGraphScale::LayOut(YDrawer& drawer, const YGraphAxis& axis, const Place& place) {
    // The exchange marks the scale as laid out and tells whether it was before. Just the place is
    // compared: after a change to the axis itself, Forget has to be called or the old layout
    // stays.
    if (std::exchange(isLaidOut_, true) && place == place_)
        return;
    place_ = place;
    texts_.clear();
    lines_.clear();
    stops_.clear();

    const YAxisRenderer* renderer = axis.graphRenderer ? axis.graphRenderer : axis.renderer;
    if (renderer && place.to - place.from > kSmallestPartWithRenderer) {
        const auto placement = renderer->PlaceLabels(drawer, place.labels, place.axis, {}, place.from, place.to);
        if (axis.hasLabels)
            TakeTexts(placement);
        DivideByLabels(axis, placement);
        return;
    }
    if (axis.hasLabels) {
        const bool isX = place.axis == YAxis::X;
        const int spacing = isX ? drawer.ScaleX(axis.labelSpacing) : drawer.ScaleY(axis.labelSpacing);
        // A length of 250 with a spacing of 60 gives 4 gaps. Both limits matter: the inner one
        // keeps the divisor from being zero, the outer one gives MakeLabels its minimum.
        const int count = std::max(1, YAlong(place.plot, place.axis).Length() / std::max(1, spacing));
        const YAxisRendererList labels = MakeLabels(axis, place.from, place.to, count);
        // These labels already stand at fractions of the visible part, so no range is passed as it
        // is to the renderer.
        TakeTexts(labels.PlaceLabels(drawer, place.labels, place.axis, {}));
    }
    DivideEvenly(axis);
}

void YGraphScale::TakeTexts(const YAxisPlacement& placement) {
    for (const auto& label : placement.labels) {
        // A label that is cut off in part differs from its intersection too, and is left out.
        if (label.rect.Intersect(place_.labels) != label.rect)
            continue;  // it stands outside the view
        Text text{label.label->content, label.rect};
        text.content.Edit().ownTextColor = place_.textColor;
        const bool isLeft = place_.axis == YAxis::Y && place_.labels.right < place_.plot.left;
        if (place_.axis == YAxis::Y)
            text.content.Edit().alignment = {isLeft ? YAlign::End : YAlign::Start, YAlign::Centre};
        texts_.push_back(std::move(text));
    }
}

void YGraphScale::AddLine(double pixel, bool isMain) {
    const YSpan plot = YAlong(place_.plot, place_.axis);
    // Lines on the plot's first and last pixel are left out. The test comes before the cast, which
    // cuts off the fraction.
    if (pixel >= plot.first + 1 && pixel < plot.last)
        lines_.push_back({static_cast<int>(pixel), isMain});
}

// Each label gives a main line and a stop. Fine ones are put between neighbours unless the
// renderer brought its own marks: 4 subdivisions between 0.2 and 0.4 add 0.25, 0.3 and 0.35. A
// stop is kept even where AddLine drops its line.
void YGraphScale::DivideByLabels(const YGraphAxis& axis, const YAxisPlacement& placement) {
    const auto divide = [&](const YAxisPlacement::Label& from, const YAxisPlacement::Label& to) {
        for (int i = 1; i < axis.subdivisions; i++) {
            const double part = static_cast<double>(i) / axis.subdivisions;
            AddLine(std::lerp(from.pixel, to.pixel, part), false);
            stops_.push_back(std::lerp(from.label->value, to.label->value, part));
        }
    };
    for (size_t i = 0; i < placement.labels.size(); i++) {
        AddLine(placement.labels[i].pixel, true);
        stops_.push_back(placement.labels[i].label->value);
        if (!placement.hasMarks && i > 0)
            divide(placement.labels[i - 1], placement.labels[i]);
    }
    for (const auto& mark : placement.marks) {
        AddLine(mark.pixel, false);
        stops_.push_back(mark.value);
    }
    // The ends of the axis are stops as well. Snap searches by halves, so the list must be sorted.
    stops_.insert(stops_.end(), {0, 1});
    std::ranges::sort(stops_);
}

void YGraphScale::DivideEvenly(const YGraphAxis& axis) {
    const YSpan plot = YAlong(place_.plot, place_.axis);
    // Dividing before multiplying keeps the count a multiple of the subdivisions: 250 pixels at a
    // spacing of 60 with 4 subdivisions make 16 parts. A plot shorter than the spacing gives 0,
    // and the loop with its division is skipped.
    const int count = plot.Length() / std::max(1, place_.gridSpacing) * axis.subdivisions;
    for (int i = 1; i < count; i++) {
        // Each line is worked out from the whole length, so rounding doesn't add up; the product
        // is taken in 64 bits against overflow.
        const int length = static_cast<int>(int64_t{plot.Length()} * i / count);
        AddLine(place_.axis == YAxis::X ? plot.first + length : plot.last - length, i % axis.subdivisions == 0);
    }
}

void YGraphScale::PaintLabels(YDrawer& drawer) const {
    for (const Text& text : texts_)
        text.content->Paint(drawer, text.rect);
}

void YGraphScale::PaintGrid(YDrawer& drawer, YColor mainColor, YColor fineColor) const {
    for (const Line& line : lines_)
        drawer.FillRectangle(YWithSpan(place_.plot, place_.axis, {line.pixel, line.pixel}),
                             line.isMain ? mainColor : fineColor);
}

double YGraphScale::Snap(double fraction) const {
    if (stops_.empty())
        return fraction;
    const auto above = std::ranges::lower_bound(stops_, fraction);
    // At the first stop there is none below to compare with, and past the last none above, so
    // these cases are clamped.
    if (above == stops_.begin() || above == stops_.end())
        return std::clamp(fraction, stops_.front(), stops_.back());
    // Between 0.25 and 0.3, 0.27 goes to 0.25. Halfway the upper stop wins.
    return fraction - above[-1] < *above - fraction ? above[-1] : *above;
}
