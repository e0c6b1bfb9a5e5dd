#pragma once

#include "controls/YLayout.h"
#include "controls/YSplitterTracks.h"

// The cells of a splitter. They fill its client area.
class YSplitterGrid : public YLayout {
public:
    using YLayout::YLayout;

    void SetDimensions(int columnCount, int rowCount);
    void SetCell(int column, int row, YControl* control);
    void Add(YControl& control) override;  // into the first empty cell
    void Remove(YControl& control) override;

    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;

    YSplitterTracks& TracksAlong(YAxis axis) { return axis == YAxis::X ? columns : rows; }
    const YSplitterTracks& TracksAlong(YAxis axis) const { return axis == YAxis::X ? columns : rows; }
    int GetBarSize(YAxis axis) const;  // between the tracks along this axis

    YSplitterTracks columns;
    YSplitterTracks rows;

private:
    void MeasureTracks();

    std::vector<YControl*> cells_;  // row by row; null: empty
};
