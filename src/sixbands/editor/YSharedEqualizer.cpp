#include "sixbands/editor/YSharedEqualizer.h"

std::vector<YBandPoint> YSharedEqualizer::CopyBands() const {
    return Read([](const YEqualizerProcessor& equalizer) { return equalizer.bands.points; });
}

YGraphRanges YSharedEqualizer::GetRanges() const {
    return Read([](const YEqualizerProcessor& equalizer) {
        const auto& bands = equalizer.bands;
        return YGraphRanges{bands.minX, bands.maxX, bands.minY, bands.maxY};
    });
}

void YSharedEqualizer::Change(const std::function<void(YEqualizerProcessor&)>& change) {
    const YLockGuard guard(lock_);
    change(equalizer_);
    equalizer_.UpdateFilters();
}

void YSharedEqualizer::ChangeBand(int band, const std::function<void(YBandPoint&)>& change) {
    Change([&](YEqualizerProcessor& equalizer) {
        change(equalizer.bands.points[band]);
        equalizer.bands.ClampPoints();
    });
    onBandChange.Post(YGlobalEventProcessor(), {{}, band});
}
