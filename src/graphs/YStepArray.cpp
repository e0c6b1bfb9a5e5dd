/*
 * Turns a row of step levels into one cycle of samples or into stairs on a curve, and stores it.
 * Both outputs divide the cycle evenly by the count, so a count of 0 yields no steps. Loading
 * clamps the shape numbers because filling uses them as table indices without a check.
 */
#include "graphs/YStepArray.h"

#include <algorithm>
#include <cmath>

void YStepArray::Fill(std::span<float> cycle, double depth) const {
    for (int step = 0; step < count; step++) {
        // Multiplying before dividing spreads the remainder: 10 values for 3 steps give parts of
        // 3, 3 and 4.
        const size_t from = cycle.size() * step / count;
        const std::span<float> part = cycle.subspan(from, cycle.size() * (step + 1) / count - from);
        const auto level = static_cast<float>(levels[step] * depth);
        const auto shape = YStepShapeTable::Get(shapes[step]);
        for (size_t i = 0; i < part.size(); i++) {
            const float share = shape[YStepShapeTable::kValues * i / part.size()];
            // With level 0.5, a share of 0 gives -1 and a share of 1 gives 0.5.
            part[i] = risesFromLowest && shapes[step] != 0 ? (level + 1) * share - 1 : level * share;
        }
    }
}

void YStepArray::Draw(YEnvelope& curve, double lowest, double highest) const {
    curve.points.clear();
    for (int step = 0; step < count; step++)
        curve.points.push_back({.x = std::lerp(curve.minX, curve.maxX, static_cast<double>(step) / count),
                                .y = std::lerp(lowest, highest, (levels[step] + 1) / 2),
                                .type = YEnvelopePointType::Stairs});
}

void YStepArray::Serialize(YXMLArchive& archive, std::u16string_view countName, bool withShapes) {
    archive.ValueAlways(countName, count, count);
    // The spans below must not reach beyond the 32 array elements.
    if (!archive.IsSaving())
        count = std::clamp(count, 1, kMostSteps);
    const size_t steps = count;
    archive.Values(u"Item", std::span(levels).first(steps), 0);
    if (withShapes)
        archive.Values(u"Types", std::span(shapes).first(steps), 0);
    if (archive.IsSaving())
        return;
    for (float& level : levels)
        level = std::clamp(level, -1.0f, 1.0f);
    for (int& shape : shapes)
        shape = std::clamp(shape, 0, YStepShapeTable::kShapes - 1);
}
