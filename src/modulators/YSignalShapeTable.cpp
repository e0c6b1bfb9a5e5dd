/*
 * Computes one cycle of each basic shape and mixes neighbouring ones. The constructor evaluates a
 * formula for each shape from 0 to 13, at angles from 0 up to just below a full turn, and fills
 * the last two with pseudo-random values. Get hands out views into this one set, and Mix blends
 * two of them by the fraction of the position.
 */
#include "modulators/YSignalShapeTable.h"

#include <algorithm>
#include <memory>
#include <numbers>

#include "signal/YSharedTables.h"
#include "signal/YVectorFloats.h"

namespace {

constexpr int kLength = YSignalCycle::kLength;
using Table = std::array<float, kLength>;

// At an angle of the cycle.
using Formula = double (*)(double angle);

template <int kPercent>  // of the exponent
double SinePower(double angle) {
    const double sine = std::sin(angle);
    // The power is taken of the magnitude and the sign put back, since a negative base with a
    // fractional exponent gives NaN. With 50 percent, -0.25 becomes -0.5.
    return std::copysign(std::pow(std::abs(sine), kPercent / 100.0), sine);
}
double Triangle(double angle) {
    const double quarters = angle / (std::numbers::pi / 2);
    return quarters < 1 ? quarters : quarters < 3 ? 2 - quarters : quarters - 4;
}
double Exponential(double angle) {
    const double triangle = Triangle(angle);
    // An even power loses the sign: -0.5 gives 0.0625 and is turned back into -0.0625.
    return std::copysign(std::pow(triangle, 4), triangle);
}
double Harmonics(double angle) { return 0.5 * std::sin(angle) + 0.3 * std::sin(2 * angle) + 0.1 * std::sin(4 * angle); }
double MoreHarmonics(double angle) {
    return Harmonics(angle) + 0.05 * std::sin(8 * angle) + 0.02 * std::sin(16 * angle);
}
double Disharmonics(double angle) {  // fades in and out, since its parts don't end with the cycle
    const double sample = angle / (2 * std::numbers::pi) * kLength;
    const double fade = std::min({1.0, sample / 1023, (kLength - 1 - sample) / 1023});
    return fade * (0.3 * std::sin(angle) + 0.2 * std::sin(1.1 * angle) + 0.2 * std::sin(1.2 * angle) +
                   0.2 * std::sin(1.3 * angle) + 0.1 * std::sin(1.4 * angle));
}
double Rectangle(double angle) {  // with edges of 16 samples
    const double sample = angle / (2 * std::numbers::pi) * kLength;
    const double inHalf = std::fmod(sample, kLength / 2);
    // Sample 0 of a half gives 0, sample 3 gives 0.2, and from 15 on the level is 1 until it falls
    // to 0 at the half's last sample.
    const double level = std::min({1.0, inHalf / 15, (kLength / 2 - 1 - inHalf) / 15});
    return sample < kLength / 2 ? level : -level;
}
double Saw(double angle) { return 1 - angle / (2 * std::numbers::pi); }
double FullSaw(double angle) { return 1 - angle / std::numbers::pi; }

// The place in this list is the shape's number, so 5 is the plain sine. kNoise must equal the
// count of formulas, as the constructor's loop runs up to it.
constexpr Formula kFormulas[] = {
    Exponential, Triangle,      SinePower<800>, SinePower<400>, SinePower<200>, SinePower<100>,
    Harmonics,   MoreHarmonics, Disharmonics,   SinePower<50>,  SinePower<20>,  Rectangle,
    Saw,         FullSaw,
};
constexpr int kNoise = 14;
constexpr int kMess = 15;

void FillNoise(Table& table) {
    // A fixed start gives the same noise in every process.
    uint32_t state = 0;
    for (float& sample : table) {
        state = state * 214013 + 2531011;
        sample = static_cast<float>((state >> 16 & 0x7FFF) * (2.0 / 32767) - 1);
    }
}

void FillMess(Table& table) {
    uint32_t counter = 0;
    for (float& sample : table) {
        sample = static_cast<float>((counter ^ 0xCCDD1122) % 1000000 * 0.000002 - 1);
        counter += 1111917978;
    }
}

}  // namespace

YSignalShapeTable::YSignalShapeTable() {
    for (int shape = 0; shape < kNoise; shape++)
        for (int i = 0; i < kLength; i++)
            tables_[shape][i] = static_cast<float>(kFormulas[shape](2 * std::numbers::pi * i / kLength));
    FillNoise(tables_[kNoise]);
    FillMess(tables_[kMess]);
}

std::span<const float> YSignalShapeTable::Get(int shape) {
    static YSharedTables<YSignalShapeTable, 1> tables;
    return tables.Get(0, [] { return std::unique_ptr<YSignalShapeTable>(new YSignalShapeTable); }).tables_[shape];
}

void YSignalShapeTable::Mix(std::span<float> cycle, double position) {
    // Stops at 14 so that shape + 1 still exists: position 15 becomes shape 14 with a share of 1,
    // which is shape 15 alone.
    const int shape = std::clamp(static_cast<int>(position), 0, kShapes - 2);
    const auto share = static_cast<float>(std::clamp(position - shape, 0.0, 1.0));
    YVectorWeightedSum(cycle, Get(shape), 1 - share, Get(shape + 1), share);
}
