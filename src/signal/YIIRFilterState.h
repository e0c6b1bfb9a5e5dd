#pragma once

#include <array>
#include <span>

#include "signal/YAudioFilters.h"

// What one filter section remembers of one channel's sound.
class YIIRFilterState {
public:
    // `out` may be `in`. New settings of the filter take effect without a break.
    void Process(const YAudioFilters::Filter& filter, std::span<const float> in, std::span<float> out);
    void Reset() { *this = {}; }

private:
    double first_ = 0;
    double second_ = 0;
};

using YIIRFilterBank4 = std::array<YIIRFilterState, 4>;
using YIIRFilterBank10 = std::array<YIIRFilterState, 10>;
using YIIRFilterBank104 = std::array<YIIRFilterState, 104>;

// One channel's sound in the filters of one equalizer.
struct YIIRFilterBankSet {
    YIIRFilterBank104 bands;
    YIIRFilterBank10 lowCut;
    YIIRFilterBank10 highCut;
};
