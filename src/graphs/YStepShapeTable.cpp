/*
 * Computes the course of each step shape once and hands out the finished tables. The list of
 * shapes pairs a name with a function over 0 to 1 and a flag that reverses the table, so that an
 * up and down pair can share one function. The constructor samples them all; Get returns a view
 * into the one shared instance, while GetName reads the list alone. Neither checks the number,
 * which must be 0 to 36.
 */
#include "graphs/YStepShapeTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "signal/YSharedTables.h"

namespace {

double Square(double x) { return x * x; }
double FourthPower(double x) { return x * x * x * x; }
double FourthRoot(double x) { return std::pow(x, 0.25); }
double Wave(double x) { return 0.5 - 0.5 * std::cos(std::numbers::pi * x); }
// Starts and ends at 0.5^8, about 0.004, and peaks with 1 at x = 0.5.
double Bump(double x) { return std::pow((1 + std::sin(std::numbers::pi * x)) / 2, 8); }
double Triangle(double x) { return 1 - std::abs(2 * x - 1); }

// 0.625 is 1 / 1.6, so the two curves are inverses: one sags below the straight line, the other
// arches above it.
constexpr double kSteep = 1.6;
constexpr double kFlat = 0.625;

template <int kTeeth, bool kIsSteep>
double Wobble(double x) {
    const double exponent = kIsSteep ? kSteep : kFlat;
    // A single tooth skips the wrapping below, which would drop it to 0 at x = 1.
    if (kTeeth == 1)
        return std::pow(x, exponent);
    // Teeth restart at 0 and grow from 80 % towards full height. Two steep teeth at x = 0.75:
    // phase 0.5, 0.5^1.6 = 0.33, times 0.95 = 0.31.
    return std::pow(kTeeth * x - std::floor(kTeeth * x), exponent) * (0.8 + 0.2 * x);
}

struct Shape {
    std::u16string_view name;
    double (*getValue)(double x);
    bool isBackwards = false;
};

// The position is the shape number, so inserting an entry would renumber those after it. One entry
// too few would leave a null function for the constructor to call.
constexpr Shape kAll[YStepShapeTable::kShapes] = {
    {u"Default", [](double) { return 1.0; }},
    {u"Linear up", [](double x) { return x; }},
    {u"Linear down", [](double x) { return x; }, true},
    {u"Sqr up", Square},
    {u"Sqr down", Square, true},
    {u"4th up", FourthPower},
    {u"4th down", FourthPower, true},
    {u"SqrRoot up", [](double x) { return std::sqrt(x); }},
    {u"SqrRoot down", [](double x) { return std::sqrt(x); }, true},
    {u"1/4th up", FourthRoot},
    {u"1/4th down", FourthRoot, true},
    {u"Sine up", Wave},
    {u"Sine down", Wave, true},
    {u"Step left smooth", Bump},
    {u"Step right smooth", Bump, true},
    {u"Step left", [](double x) { return x < 0.5 ? 0.0 : 1.0; }},
    {u"Step right", [](double x) { return x < 0.5 ? 0.0 : 1.0; }, true},
    {u"Saw", Triangle},
    {u"Saw down", [](double x) { return 1 - Triangle(x); }},
    {u"Sine saw", [](double x) { return Wave(2 * x); }},
    {u"Sine saw down", [](double x) { return 1 - Wave(2 * x); }},
    {u"Wobble 1", Wobble<1, true>},
    {u"Wobble 2", Wobble<2, true>},
    {u"Wobble 3", Wobble<3, true>},
    {u"Wobble 4", Wobble<4, true>},
    {u"Wobble 1", Wobble<1, false>},
    {u"Wobble 2", Wobble<2, false>},
    {u"Wobble 3", Wobble<3, false>},
    {u"Wobble 4", Wobble<4, false>},
    {u"Wobble 1 mirror", Wobble<1, true>, true},
    {u"Wobble 2 mirror", Wobble<2, true>, true},
    {u"Wobble 3 mirror", Wobble<3, true>, true},
    {u"Wobble 4 mirror", Wobble<4, true>, true},
    {u"Wobble 1 mirror", Wobble<1, false>, true},
    {u"Wobble 2 mirror", Wobble<2, false>, true},
    {u"Wobble 3 mirror", Wobble<3, false>, true},
    {u"Wobble 4 mirror", Wobble<4, false>, true},
};

}  // namespace

YStepShapeTable::YStepShapeTable() {
    for (int shape = 0; shape < kShapes; shape++) {
        // Dividing by 1023 puts x = 0 in the first value and x = 1 in the last.
        for (int i = 0; i < kValues; i++)
            tables_[shape][i] = static_cast<float>(kAll[shape].getValue(i / (kValues - 1.0)));
        if (kAll[shape].isBackwards)
            std::ranges::reverse(tables_[shape]);
    }
}

std::span<const float, YStepShapeTable::kValues> YStepShapeTable::Get(int shape) {
    static YSharedTables<YStepShapeTable, 1> tables;
    // The constructor is private: make_unique couldn't call it, this lambda can.
    return tables.Get(0, [] { return std::unique_ptr<YStepShapeTable>(new YStepShapeTable); }).tables_[shape];
}

std::u16string_view YStepShapeTable::GetName(int shape) { return kAll[shape].name; }
