#pragma once

#include <array>

#include "modulators/YSignalCycle.h"

// The 16 shapes that YSignalShapeNames names, shared by the whole process. The first who asks for one makes them all.
class YSignalShapeTable {
public:
    static constexpr int kShapes = 16;

    static std::span<const float> Get(int shape);
    static void Mix(std::span<float> cycle, double position);  // 5.5 is halfway between the shapes 5 and 6

private:
    YSignalShapeTable();

    std::array<std::array<float, YSignalCycle::kLength>, kShapes> tables_;
};
