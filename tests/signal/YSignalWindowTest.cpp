/*
 * Checks the values of window functions and the sum and energy kept with them. Build fills a
 * window for a size and a type, and a type it does not know leaves the window as it was. GetHann
 * hands out a ready-made window by reference.
 */
#include "signal/YSignalWindow.h"

#include <gmock/gmock.h>

#include <cmath>

#include "core/YException.h"

using Type = YSignalWindow::Type;

TEST(SignalWindow, HasTheShapeOfItsType) {
    struct {
        Type type;
        // Nine values put place 4 exactly in the middle, and the last value has to mirror the
        // first.
        float first, quarter, middle, last;
    } cases[] = {
        // 9 values: the quarter is the third one
        {Type::Rectangular, 1, 1, 1, 1},
        {Type::Hamming, 0.07672f, 0.53836f, 1, 0.07672f},
        {Type::Hann, 0, 0.5f, 1, 0},
        {Type::Blackman, 0, 0.34f, 1, 0},
        {Type::Sine, 0, 0.70711f, 1, 0},
        {Type::Sinc, 0.84147f, 0.95885f, 1, 0.84147f},  // sin(1) / 1, sin(0.5) / 0.5
        {Type::Triangular, 0, 0.5f, 1, 0},
        {Type::Gaussian, 0.04394f, 0.45783f, 1, 0.04394f},  // exp(-3.125), exp(-0.78125)
    };
    for (const auto& [type, first, quarter, middle, last] : cases) {
        YSignalWindow window;
        window.Build(9, type);
        const auto values = window.GetValues();
        const std::string name = "type " + std::to_string(static_cast<int>(type));
        EXPECT_NEAR(values[0], first, 1e-5) << name;
        EXPECT_NEAR(values[2], quarter, 1e-5) << name;
        EXPECT_NEAR(values[4], middle, 1e-5) << name;
        EXPECT_NEAR(values[8], last, 1e-5) << name;
    }
}

TEST(SignalWindow, ComplementaryHalvesSumToOne) {
    for (int size : {8, 1024}) {
        // With true the window has a period of its full size: value i is sin²(pi * i / size), and
        // half a window later it is cos². Frames that overlap by half then add up to a constant,
        // which a window with zeros at both ends would miss.
        const YSignalWindow& window = YSignalWindow::GetHann(size, true);
        for (int i = 0; i < size / 2; i++)
            ASSERT_NEAR(window.GetValues()[i] + window.GetValues()[i + size / 2], 1, 1e-7) << i;
        EXPECT_NEAR(window.GetSum(), size / 2, 1e-3);
    }
    EXPECT_NEAR(YSignalWindow::GetHann(1024, true).GetEnergy() / 1024, 0.375, 1e-3);  // the mean of sin⁴
}

TEST(SignalWindow, KaiserFollowsItsAttenuation) {
    YSignalWindow window;
    // The beta follows from 0.1102 * (170 - 8.7). The peak lies at place 32, so this window is not
    // symmetrical within its 64 values.
    window.Build(64, Type::Kaiser);  // 170 dB: beta is 17.77526
    EXPECT_NEAR(window.GetValues()[32], 1, 1e-7);
    EXPECT_NEAR(window.GetValues()[0], 1 / YBesselI0(17.77526), 1e-9);
    // The new attenuation is followed by another Build to take effect. Below 21 dB beta is 0,
    // which makes all values 1.
    window.kaiserAttenuation = 19;
    window.Build(64, Type::Kaiser);
    EXPECT_THAT(window.GetValues(), testing::Each(1.0f));
}

TEST(SignalWindow, BesselFunctionMatchesItsTable) {
    EXPECT_NEAR(YBesselI0(0), 1, 1e-12);
    EXPECT_NEAR(YBesselI0(1), 1.2660658778, 1e-7);
    // Divided by the expected value, so that the tolerance is relative for a large result.
    EXPECT_NEAR(YBesselI0(10) / 2815.716628, 1, 1e-7);
}

TEST(SignalWindow, AnUnknownTypeLeavesTheOldWindow) {
    YSignalWindow window;
    window.Build(8, Type::Rectangular);
    EXPECT_THROW(window.Build(16, static_cast<Type>(9)), YException);
    EXPECT_EQ(window.GetSum(), 8);
    EXPECT_EQ(window.GetSize(), 8);
}
