/*
 * Holds labels sorted by place and picks those that fit an axis of a given size. The constructors
 * at the end fill the list for decibels, frequencies, percents or integers, turning each value
 * into a place from 0 to 1. PlaceLabels reserves room for labels at exactly 0 and 1, then fills
 * the space between from the end to the start; labels that don't fit can become grid marks. It
 * relies on the order in which labels were added, since it looks for the ends only at the front
 * and back.
 */
#include "graphs/editor/YAxisRendererList.h"

#include <cmath>

#include "core/YException.h"
#include "core/YStringFormatRef.h"

namespace {

// Even the widest range gets no more labels than anybody could read.
constexpr int kMostLabels = 500;

// Halves go up, also below zero: -2.5 becomes -2.
int Nearest(double value) { return static_cast<int>(std::floor(value + 0.5)); }

// At least 1, so that the loops advance. A range of 100000 with step 10 gets a step of 200.
int GetSafeStep(int64_t range, int step) { return static_cast<int>(std::max<int64_t>({1, step, range / kMostLabels})); }

// The ends of an axis are recognised by exactly 0 and 1.
double Rounded(double place) { return std::abs(place - std::round(place)) < 1e-9 ? std::round(place) : place; }

YString DecibelText(int dB) { return YFormat(u"{0} dB", dB); }

// Equal ends give one label at 0 without a division by zero. A label stands at exactly 1 only if
// the step divides the range: 0 to 100 by 30 ends with 90.
void AddIntegers(YAxisRendererList& list, int min, int max, int step, const YString& unit) {
    const int64_t range = int64_t{max} - min;
    const int safeStep = GetSafeStep(range, step);
    for (int64_t i = 0; i <= range; i += safeStep)
        list.AddLabel(range ? static_cast<double>(i) / range : 0, YString::FromInteger(min + i) + unit);
}

// The visible part of an axis. Places count in pixels from its start, which is the bottom of a vertical one.
struct Scale {
    const YRect& rect;
    YAxis axis;
    double from;
    double to;

    // Values outside from and to get places beyond the rectangle. With from = 0.5, to = 1 and a
    // span of 100 pixels, 0.75 gives 50.
    double PlaceOf(double value) const {
        const YSpan span = YAlong(rect, axis);
        return (value - from) / (to - from) * (span.last - span.first);
    }
    double ToPixel(double place) const { return axis == YAxis::X ? rect.left + place : rect.bottom - place; }
    // Vertical places count upwards, so first and last change sides: 0 to 9 with the bottom at 99
    // covers 90 to 99.
    YRect ToRect(int first, int last) const {
        return axis == YAxis::X ? YRect{rect.left + first, rect.top, rect.left + last, rect.bottom}
                                : YRect{rect.left, rect.bottom - last, rect.right, rect.bottom - first};
    }
};

}  // namespace

// The reference holds only until the next label is added, which may move the vector's elements.
YAxisLabel& YAxisRendererList::AddLabel(double value, const YString& text) {
    YContentDataRef content = YContentDataRef::FromText(text);
    content.Edit().font = YStdFont::Small;
    content.Edit().borderX = content.Edit().borderY = 0;
    return labels_.emplace_back(YAxisLabel{value, std::move(content), {}});
}

YAxisPlacement YAxisRendererList::PlaceLabels(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style,
                                              double from, double to) const {
    YAxisPlacement placement{.hasMarks = collectsMarks};
    if (labels_.empty())
        return placement;
    const Scale scale{rect, axis, from, to};
    const int gap = axis == YAxis::X ? drawer.ScaleX(style.gap) : drawer.ScaleY(style.gap);
    const auto sizeOf = [&](const YAxisLabel& label) { return label.content->GetNaturalSize(drawer)[axis]; };
    const auto add = [&](const YAxisLabel& label, int first, int size) {
        const double pixel = scale.ToPixel(scale.PlaceOf(label.value));
        placement.labels.push_back({&label, pixel, scale.ToRect(first, first + size - 1)});
    };

    // The ends stand inside the axis. Those between are centred, and the higher one of two that are too close wins.
    int lower = INT32_MIN / 2, upper = INT32_MAX / 2;
    auto begin = labels_.begin(), end = labels_.end();
    if (labels_.back().value == 1) {
        const YAxisLabel& last = *--end;
        const int size = sizeOf(last), place = static_cast<int>(scale.PlaceOf(1));
        add(last, place - size + 1, size);
        // Exactly the gap stays free: at place 100 with size 20 and gap 10, the label covers 81 to
        // 100 and the next may end at 70.
        upper = place - size - gap;
    }
    // The list may be used up already, when its one label stands at 1. The start is added after
    // the loop to keep the order descending, and without a check for room, so on a very narrow
    // axis the two ends may overlap.
    const YAxisLabel* start = begin != end && begin->value == 0 ? &*begin++ : nullptr;
    int startPlace = 0, startSize = 0;
    if (start) {
        startPlace = static_cast<int>(scale.PlaceOf(0));
        startSize = sizeOf(*start);
        lower = startPlace + startSize + gap;
    }
    while (end != begin) {
        const YAxisLabel& label = *--end;
        const int size = sizeOf(label), first = static_cast<int>(scale.PlaceOf(label.value)) - size / 2;
        if (first >= lower && first + size - 1 <= upper) {
            add(label, first, size);
            upper = first - gap - 1;
        } else if (collectsMarks && label.value >= from && label.value < to) {
            placement.marks.push_back({scale.ToPixel(scale.PlaceOf(label.value)), label.value});
        }
    }
    if (start)
        add(*start, startPlace, startSize);
    // They were added from the end to the start.
    std::ranges::reverse(placement.labels);

    if (collectsMarks && placement.marks.empty())
        for (const auto& label : placement.labels)
            for (double mark : label.label->marks)
                placement.marks.push_back({scale.ToPixel(scale.PlaceOf(mark)), mark});
    return placement;
}

// Decibels are 20 log10 of the amplitude, so its square root takes 40: with maxDb 0, -12 dB stands
// at 0.5 and -40 dB at 0.1. The last label reaches 1 only if maxDb is a multiple of 6.
YAxisRendererVolumedB::YAxisRendererVolumedB(int maxDb) {
    constexpr int kLowest = -120, kStep = 6;
    collectsMarks = true;
    AddLabel(0, YTranslate(u"silence"));
    for (int dB = kLowest; dB <= maxDb; dB += kStep)
        AddLabel(std::pow(10, (dB - maxDb) / 40.0), DecibelText(dB));
}

YAxisRendererVolumedBValues::YAxisRendererVolumedBValues(double minDb, double maxDb, int step) {
    const int highest = Nearest(maxDb), safeStep = GetSafeStep(highest - int64_t{Nearest(minDb)}, step);
    int dB = Nearest(minDb);
    // Integer division cuts towards zero: -50 with step 12 starts at -48 and then meets 0.
    if (dB < 0 && highest >= 0)
        dB = dB / safeStep * safeStep;  // so that 0 dB has a label
    // The highest label gets exactly 1 even where rounding moved it, as from 5.8 to 6. This also
    // avoids a division by zero when both ends are equal.
    for (; dB <= highest; dB += safeStep)
        AddLabel(dB == highest ? 1 : (dB - minDb) / (maxDb - minDb), DecibelText(dB));
}

YAxisRendererFrequencyLog::YAxisRendererFrequencyLog(double logFrom, double logTo) {
    static constexpr struct {
        int hertz;
        std::u16string_view text;
        int markStep;  // of the finer grid up to the next one; 0: none
    } kFrequencies[] = {{20, u"20", 10},    {50, u"50", 10},   {100, u"100", 0},    {200, u"200", 100},
                        {500, u"500", 100}, {1000, u"1k", 0},  {2000, u"2k", 1000}, {5000, u"5k", 1000},
                        {10000, u"10k", 0}, {20000, u"20k", 0}};
    // 20 Hz to 20 kHz spans three decades, so 200 Hz stands at 1/3 there.
    const auto placeOf = [=](int hertz) { return (std::log10(hertz) - logFrom) / (logTo - logFrom); };
    collectsMarks = true;
    for (const auto& [hertz, text, markStep] : kFrequencies) {
        // Logarithms can miss 0 or 1 by a hair; the label would then be skipped or not be taken
        // for an end.
        const double place = Rounded(placeOf(hertz));
        if (place < 0 || place > 1)
            continue;
        YAxisLabel& label = AddLabel(place, YString(text));
        // Stops at the next multiple of five steps, where the next label stands: 20 gets 30 and
        // 40, 50 gets 60 to 90. Testing markStep first avoids a remainder by 0.
        for (int mark = hertz + markStep; markStep && mark % (5 * markStep); mark += markStep)
            label.marks.push_back(placeOf(mark));
    }
}

YAxisRendererPercents::YAxisRendererPercents(int min, int max, int step) { AddIntegers(*this, min, max, step, u"%"); }

YAxisRendererIntegers::YAxisRendererIntegers(int min, int max, int step) { AddIntegers(*this, min, max, step, {}); }
