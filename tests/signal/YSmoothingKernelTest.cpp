/*
 * Compares a smoothing kernel with a plain weighted sum over the neighbours of each value.
 * SetRadius shapes the kernel; Apply repeats the outermost values beyond the ends, while
 * ApplyCircular wraps around. Both may take a way through the FFT, which must give the same result
 * within the tolerance.
 */
#include "signal/YSmoothingKernel.h"

#include <algorithm>

#include "signal/Signals.h"

// What each input contributes to an output: a bell over the distance, 1/e⁴ high at the radius.
static std::vector<double> MakeBell(double radius) {
    // A radius of 2.5 reaches 3 places to each side and has 7 weights, but the bell keeps the
    // width of 2.5.
    const int n = static_cast<int>(std::ceil(radius));
    std::vector<double> bell(2 * n + 1);
    double sum = 0;
    for (int i = -n; i <= n; i++)
        sum += bell[n + i] = std::exp(-std::pow(2 * i / radius, 2));
    // Weights that sum to one leave a constant as it is.
    for (double& value : bell)
        value /= sum;
    return bell;
}

TEST(SmoothingKernel, WeighsNeighboursByTheirDistance) {
    constexpr int count = 300;
    const std::vector<float> noise = MakeNoise(count);
    YSmoothingKernel kernel;
    // With a radius of 290 the kernel is 581 wide, wider than the 300 values, so each output
    // reaches past an end.
    for (double radius : {1.0, 2.5, 30.0, 31.0, 40.5, 290.0}) {
        kernel.SetRadius(radius);
        const std::vector<double> bell = MakeBell(radius);
        const int n = static_cast<int>(bell.size()) / 2;
        ASSERT_EQ(kernel.GetRadius(), n);
        for (bool allowFFT : {false, true})
            for (bool circular : {false, true}) {
                // Source and destination are the same array, so inputs must not be lost before
                // they are used.
                std::vector<float> result = noise;
                circular ? kernel.ApplyCircular(result, result, allowFFT) : kernel.Apply(result, result, allowFFT);
                for (int i = 0; i < count; i++) {
                    double expected = 0;
                    for (int k = -n; k <= n; k++) {
                        // For i = 0 and k = -1 this is place 299 on the circle and place 0
                        // otherwise. Adding count keeps the remainder from going negative, which
                        // works as long as n does not exceed count.
                        const int place = circular ? (i + k + count) % count : std::clamp(i + k, 0, count - 1);
                        expected += bell[n + k] * noise[place];
                    }
                    ASSERT_NEAR(result[i], expected, 2e-6)
                        << i << ", radius " << radius << (allowFFT ? ", FFT" : "") << (circular ? ", circular" : "");
                }
            }
    }
}

TEST(SmoothingKernel, AConstantStaysConstant) {
    YSmoothingKernel kernel;
    // The largest radius equals the number of values, so there every output draws on repeated edge
    // values.
    for (int radius : {1, 20, 205, 1024}) {
        kernel.SetRadius(radius);
        std::vector<float> values(1024, 0.7f);
        kernel.Apply(values, values);
        for (float value : values)
            ASSERT_NEAR(value, 0.7f, 1e-6) << radius;
    }
}

TEST(SmoothingKernel, WorksAgainAfterItsMemoryWasGivenBack) {
    const std::vector<float> noise = MakeNoise(500);
    YSmoothingKernel kernel;
    kernel.SetRadius(50);
    std::vector<float> before(500), after(500);
    kernel.Apply(before, noise);
    // The radius survives Release: the next Apply works without another SetRadius and gives
    // exactly the same values.
    kernel.Release();
    kernel.Apply(after, noise);
    EXPECT_EQ(after, before);
}
