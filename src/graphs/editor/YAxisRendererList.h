#pragma once

#include "core/YString.h"
#include "graphs/editor/YAxisRenderer.h"

// An axis with a list of labels. Both ends are always labelled; those between give way where it gets narrow.
class YAxisRendererList : public YAxisRenderer {
public:
    YAxisLabel& AddLabel(double value, const YString& text);  // in the order of their values
    const std::vector<YAxisLabel>& GetLabels() const { return labels_; }
    void ClearLabels() { labels_.clear(); }

    // A grid stands at the labels that gave way, or else at the marks of those that are shown.
    bool collectsMarks = false;

    YAxisPlacement PlaceLabels(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style, double from = 0,
                               double to = 1) const override;

private:
    std::vector<YAxisLabel> labels_;
};

// Levels from silence to the loudest, for meters that show the square root of the amplitude.
struct YAxisRendererVolumedB : YAxisRendererList {
    explicit YAxisRendererVolumedB(int maxDb);
};

// Levels at equal distances.
struct YAxisRendererVolumedBValues : YAxisRendererList {
    YAxisRendererVolumedBValues(double minDb, double maxDb, int step);
};

// Frequencies from 20 Hz to 20 kHz. The ends are base-10 logarithms, as YValueFrequencyLog holds them.
struct YAxisRendererFrequencyLog : YAxisRendererList {
    YAxisRendererFrequencyLog(double logFrom, double logTo);
};

struct YAxisRendererPercents : YAxisRendererList {
    YAxisRendererPercents(int min, int max, int step);
};

struct YAxisRendererIntegers : YAxisRendererList {
    YAxisRendererIntegers(int min, int max, int step);
};
