/*
 * Compares ramps, which evaluate a polynomial at evenly spaced points, with the same polynomial
 * worked out directly at each point. Coefficients start with the highest power.
 */
#include "signal/YRamps.h"

#include <cmath>
#include <vector>

TEST(Ramps, FollowTheirCurve) {
    // x runs from -0.5 to 2, and binary fractions keep it free of rounding.
    constexpr double start = -0.5, step = 0.125;
    std::vector<double> quadratic(21), cubic(21), quartic(21), root(21);
    std::vector<float> rounded(21);
    YEvalQuadraticRamp({2, -3, 1}, quadratic, start, step);
    YEvalCubicRamp({1, 2, -3, 1}, cubic, start, step);
    YEvalQuarticRamp({-1, 1, 2, -3, 1}, quartic, start, step);
    YEvalQuarticRamp({-1, 1, 2, -3, 1}, rounded, start, step);
    YEvalQuadraticRootRamp({2, -3, 1}, {.offset = 0.5, .scale = -2, .slope = 3, .start = 0.25}, root, start, step);
    for (int i = 0; i < 21; i++) {
        const double x = start + i * step;
        EXPECT_NEAR(quadratic[i], 2 * x * x - 3 * x + 1, 1e-12);
        EXPECT_NEAR(cubic[i], x * x * x + 2 * x * x - 3 * x + 1, 1e-12);
        EXPECT_NEAR(quartic[i], -std::pow(x, 4) + x * x * x + 2 * x * x - 3 * x + 1, 1e-12);
        // Exact equality holds if the ramp computes in double and rounds just the result to float.
        EXPECT_EQ(rounded[i], static_cast<float>(quartic[i]));
        // Below x = -1/12 the root would be taken of a negative number; it counts as 0, so at x =
        // -0.5 g is 0.5 and the result 0.
        const double g = 0.5 - 2 * std::sqrt(std::max(0.0, 3 * x + 0.25));
        EXPECT_NEAR(root[i], 2 * g * g - 3 * g + 1, 1e-12);
    }
}
