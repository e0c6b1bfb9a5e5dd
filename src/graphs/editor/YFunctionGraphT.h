#pragma once

#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YGraphWithRanges.h"

// How a function is drawn in the colour of its graph.
struct YFunctionLook {
    double lineWidth = 1;  // pixels before scaling
    int areaOpacity = 0;   // of 255, of the area between the line and the baseline, there
    int farOpacity = -1;   // and at the other edge of the ranges; -1: the same
    double baseline = 0;   // a value, the lowest or the highest one
};

// One row for each column of pixels from `left` on. Rows are limited by the clip rectangle only.
void YDrawFunction(YDrawer& drawer, std::span<const float> rows, int left, double baseRow, double farRow, YColor color,
                   const YFunctionLook& look);

// Draws a function of x. Its base is a YGraph that holds the data and has two operations more:
//     void Prepare(double widthOfPixel);   // takes the data anew; the width is in units of x
//     double GetValue(double x) const;
template <class Data>
class YFunctionGraphT : public YGraphWithRanges<Data> {
public:
    using YGraphWithRanges<Data>::YGraphWithRanges;
    YFunctionLook look;

    void Paint(YGraphEditor& editor, YDrawer& drawer) override {
        constexpr int kBeside = 2;           // columns outside the picture that lines come from
        const int reach = editor.ScaleY(1);  // of a line that lies on the edge
        const YRect& plot = editor.GetPlot();
        const YClipGuard clip(drawer, {plot.left, plot.top - reach, plot.right, plot.bottom + reach});
        const YRect shown = drawer.GetClipRect();
        if (shown.IsEmpty())
            return;
        const YGraphMapping& mapping = this->GetMapping();
        const YGraphRanges ranges = this->GetRanges();
        this->Prepare(1 / mapping.GetPixelsPerX());
        rows_.clear();
        for (int x = shown.left - kBeside; x <= shown.right + kBeside; x++) {
            const double value = this->GetValue(std::clamp(mapping.ToX(x), ranges.minX, ranges.maxX));
            rows_.push_back(static_cast<float>(mapping.ToPixelY(std::clamp(value, ranges.minY, ranges.maxY))));
        }
        const double farValue = look.baseline > ranges.minY ? ranges.minY : ranges.maxY;
        YDrawFunction(drawer, rows_, shown.left - kBeside, mapping.ToPixelY(look.baseline), mapping.ToPixelY(farValue),
                      this->GetColor(drawer), look);
    }

private:
    std::vector<float> rows_;
};
