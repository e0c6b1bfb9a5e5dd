#pragma once

#include <array>
#include <span>
#include <string_view>

// How a step runs from its start to its end: a table of values from 0 to 1 for each shape, shared by the whole
// process. The first who asks for one makes them all; afterwards any thread gets them without waiting.
class YStepShapeTable {
public:
    static constexpr int kShapes = 37;
    static constexpr int kValues = 1024;

    static std::span<const float, kValues> Get(int shape);
    static std::u16string_view GetName(int shape);  // some occur twice; settings hold the number

private:
    YStepShapeTable();

    std::array<std::array<float, kValues>, kShapes> tables_;
};
