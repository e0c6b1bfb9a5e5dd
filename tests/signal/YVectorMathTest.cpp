/*
 * Compares the vector math functions with the double-precision ones of the standard library, then
 * feeds them values at and beyond the edges of what a float holds. The first test walks over a
 * range for each function and keeps the worst error, in units of the last place. The second asks
 * just that the result be a normal number, however odd the input.
 */
#include "signal/YVectorMath.h"

#include <cmath>
#include <limits>

// The difference in units of the last place of the exact result.
static double UnitsOff(float result, double exact) {
    // frexp splits exact into m * 2^exponent with m from 0.5 up to 1. A float has 24 significant
    // bits, so its last place is worth 2^(exponent - 24): for 1.0 the exponent is 1 and the unit
    // 2^-23.
    int exponent;
    std::frexp(exact, &exponent);
    return std::abs(result - exact) / std::ldexp(1.0, exponent - 24);
}

TEST(VectorMath, IsRightToAFewUnitsInTheLastPlace) {
    struct {
        const char* name;
        float (*function)(float);
        double (*exact)(double);
        // The ranges keep the results among the normal floats: 1e12 cubed is 1e36, below the
        // largest float of about 3.4e38.
        double lowest, highest;
    } cases[] = {
        {"log", [](float x) { return YVectorLog(x); }, [](double x) { return std::log(x); }, 0.5, 2},
        {"log10", [](float x) { return YVectorLog10(x); }, [](double x) { return std::log10(x); }, 0.5, 2},
        {"log of all", [](float x) { return YVectorLog(x); }, [](double x) { return std::log(x); }, 1e-37, 1e37},
        {"log10 of all", [](float x) { return YVectorLog10(x); }, [](double x) { return std::log10(x); }, 1e-37, 1e37},
        {"root", [](float x) { return YVectorPower(x, 0.5f); }, [](double x) { return std::sqrt(x); }, 1e-37, 1e37},
        {"cube", [](float x) { return YVectorPower(x, 3); }, [](double x) { return x * x * x; }, 1e-12, 1e12},
        {"inverse", [](float x) { return YVectorPower(x, -1); }, [](double x) { return 1 / x; }, 1e-36, 1e36},
        {"exp", [](float x) { return YVectorExp(std::log2(x)); },
         [](double x) { return std::exp(static_cast<double>(std::log2(static_cast<float>(x)))); }, 1e-25, 1e25},
        {"10^x", [](float x) { return YVectorExp10(std::log2(x)); },
         [](double x) { return std::pow(10, static_cast<double>(std::log2(static_cast<float>(x)))); }, 1e-11, 1e11},
    };
    for (const auto& [name, function, exact, lowest, highest] : cases) {
        double worst = 0;
        for (int i = 0; i <= 20000; i++) {
            // The points grow by a constant factor, so small and large magnitudes are tried alike.
            // From 0.5 to 2, i = 10000 gives 0.5 * 4^0.5 = 1. Both functions get the value already
            // rounded to float, so that rounding does not count as an error.
            const float x = static_cast<float>(lowest * std::pow(highest / lowest, i / 20000.0));
            if (x != 1)  // where a logarithm is 0, and has no last place
                worst = std::max(worst, UnitsOff(function(x), exact(x)));
        }
        EXPECT_LT(worst, 3) << name;
    }
    EXPECT_EQ(YVectorLog(1), 0);
    EXPECT_EQ(YVectorExp(0), 1);
    EXPECT_EQ(YVectorExp10(0), 1);
}

TEST(VectorMath, NeverLeavesTheNormalNumbers) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    // isnormal refuses zero, subnormal numbers, infinities and NaN, so even the logarithm of 0 and
    // the square of 3e38 have to come out finite and not 0. An input of 1 would fail here, as its
    // logarithm is 0.
    for (float x : {0.0f, -0.0f, -1.0f, 1e-45f, infinity, -infinity, std::nanf(""), 3e38f, -3e38f})
        for (float result : {YVectorLog(x), YVectorLog10(x), YVectorExp(x), YVectorExp10(x), YVectorPower(x, 2),
                             YVectorPower(x, -3), YVectorPower(2, x)})
            EXPECT_TRUE(std::isnormal(result)) << x << " gives " << result;
}
