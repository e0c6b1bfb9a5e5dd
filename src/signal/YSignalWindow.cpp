/*
 * Computes window tables. Build samples the chosen curve over positions from -1 to 1, optionally
 * makes the halves complementary, and then takes sum and energy from the finished values. GetHann
 * keeps such tables in shared slots, one for each size and kind.
 */
#include "signal/YSignalWindow.h"

#include <bit>
#include <cmath>
#include <numbers>

#include "core/YException.h"
#include "signal/YSharedTables.h"
#include "signal/YVectorFloats.h"

using std::numbers::pi;

double YBesselI0(double x) {
    double sum = 1;
    double term = 1;
    for (int k = 1; k <= 25; k++) {
        // The term is (x / 2)^k / k!, and its square is what the series adds. For x = 2 the sum
        // runs 1, 2, 2.25, 2.278 toward 2.2796.
        term *= x / 2 / k;
        sum += term * term;
        if (term * term < 1e-8 * sum)
            break;
    }
    return sum;
}

// The value at position -1 .. 1 of a window that is centred on 0.
static double GetValueAt(YSignalWindow::Type type, double position, double kaiserBeta) {
    using enum YSignalWindow::Type;
    switch (type) {
        case Rectangular:
            return 1;
        case Hamming:
            return 0.53836 + 0.46164 * std::cos(pi * position);
        case Hann:
            return 0.5 + 0.5 * std::cos(pi * position);
        case Blackman:
            return 0.42 + 0.5 * std::cos(pi * position) + 0.08 * std::cos(2 * pi * position);
        case Sine:
            return std::cos(pi / 2 * position);
        case Sinc:
            return position == 0 ? 1 : std::sin(position) / position;
        case Triangular:
            return 1 - std::abs(position);
        case Gaussian:
            return std::exp(-0.5 * std::pow(position / 0.4, 2));
        case Kaiser:
            return YBesselI0(kaiserBeta * std::sqrt(1 - position * position)) / YBesselI0(kaiserBeta);
    }
    YRaise(u"Unknown signal window type.");
}

void YSignalWindow::Build(int size, Type type, bool complementary) {
    // Below 20 dB beta is 0, which makes the Kaiser window rectangular; 170 dB gives 17.8.
    const double kaiserBeta = kaiserAttenuation < 20 ? 0 : 0.1102 * (kaiserAttenuation - 8.7);
    const bool endsBehindLastValue = type == Type::Kaiser || complementary;
    // Decides whether the last value lies at position 1 or one step before it. A Hann window of 4
    // is 0, 0.75, 0.75, 0, but 0, 0.5, 1, 0.5 if complementary.
    const double width = endsBehindLastValue ? size : size - 1;
    std::vector<float> values(size);
    for (int i = 0; i < size; i++)
        values[i] = static_cast<float>(GetValueAt(type, 2 * i / width - 1, kaiserBeta));
    // The first half is derived from the second, so the sums hold for other types as well: two
    // Hamming values half a window apart would add up to 1.077.
    if (complementary)
        for (int i = 0; i < size / 2; i++)
            values[i] = 1 - values[i + size / 2];
    values_ = std::move(values);
    sum_ = YVectorSumFloat(values_);
    energy_ = YVectorSumOfSquares(values_);
}

const YSignalWindow& YSignalWindow::GetHann(int size, bool complementary) {
    static YSharedTables<YSignalWindow, 32> windows;  // by the logarithm of the size, twice
    // Size 1024 takes slots 20 and 21, and 32768 the last two, 30 and 31. The size must be a power
    // of two: 1536 would share the slots of 512.
    return windows.Get(std::countr_zero(static_cast<unsigned>(size)) * 2 + complementary, [&] {
        auto window = std::make_unique<YSignalWindow>();
        window->Build(size, Type::Hann, complementary);
        return window;
    });
}
