/*
 * Feeds a bar graph from one array of a generator's harmonics, picked by a member pointer, and
 * holds the generator's lock for every read and write of it.
 */
#pragma once

#include "graphs/editor/YBarGraph.h"
#include "modulators/YSignalGenerator.h"

// The levels or the phases of a generator's harmonics, a bar for each that sounds.
class YHarmonicsGraph : public YBarGraph {
public:
    using Values = decltype(YSignalHarmonics::magnitudes);
    YHarmonicsGraph(YSignalGenerator& generator, Values YSignalHarmonics::*values)
        : generator_(generator), values_(generator.settings.harmonics.*values) {}

    int CountBars() const {
        const YLockGuard lock(generator_.GetLock());
        // At least 1, since the editor divides by this number to place its axis labels.
        return std::clamp(generator_.settings.harmonics.count, 1, YSignalHarmonics::kMost);
    }

protected:
    std::vector<float> GetValues() const override {
        const YLockGuard lock(generator_.GetLock());
        // CountBars locks again, so the lock must let one thread take it twice.
        return {values_.begin(), values_.begin() + CountBars()};
    }
    void SetValue(int index, float value) override {
        const YLockGuard lock(generator_.GetLock());
        values_[index] = value;
    }
    double GetBaseline() const override { return 0; }

private:
    const YSignalGenerator& generator_;
    Values& values_;
};
