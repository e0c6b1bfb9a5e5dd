#pragma once

#include <array>

#include "graphs/YEnvelope.h"
#include "graphs/YStepShapeTable.h"

// A sequence of steps with a level from -1 to 1 each, as a step sequencer edits it. Its owner guards it with a lock.
class YStepArray {
public:
    static constexpr int kMostSteps = 32;

    void Fill(float level) { levels.fill(level); }
    // One cycle, all levels multiplied by the depth.
    void Fill(std::span<float> cycle, double depth) const;
    // Puts a stair for each step in place of the curve's points. Level -1 is the lowest y, 1 the highest.
    void Draw(YEnvelope& curve, double lowest, double highest) const;

    // Owners keep the count under different names. Drawn curves have no shapes.
    void Serialize(YXMLArchive& archive, std::u16string_view countName, bool withShapes);
    bool operator==(const YStepArray&) const = default;

    int count = 0;  // 1 to 32; 0 until somebody makes steps
    std::array<float, kMostSteps> levels{};
    std::array<int, kMostSteps> shapes{};  // numbers of YStepShapeTable
    bool risesFromLowest = true;           // shapes begin at -1, not in the middle
};
