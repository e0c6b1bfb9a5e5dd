#pragma once

#include "graphs/editor/YGraph.h"

// Leads from the values of a graph to the pixels of its editor and back.
class YGraphMapping {
public:
    YGraphMapping() = default;
    YGraphMapping(const YGraphRanges& ranges, const YGraphEditor& editor);

    double ToPixelX(double x) const { return (x - firstX_) * pixelsPerX_ + plot_.left; }
    double ToPixelY(double y) const { return (y - firstY_) * pixelsPerY_ + plot_.bottom; }
    double ToX(double pixel) const { return (pixel - plot_.left) / pixelsPerX_ + firstX_; }
    double ToY(double pixel) const { return (pixel - plot_.bottom) / pixelsPerY_ + firstY_; }
    double GetPixelsPerX() const { return pixelsPerX_; }
    double GetPixelsPerY() const { return pixelsPerY_; }  // negative: values grow upwards
    const YRect& GetPlot() const { return plot_; }

private:
    double firstX_ = 0;  // at the left edge of the plot
    double firstY_ = 0;  // at its bottom
    double pixelsPerX_ = 1;
    double pixelsPerY_ = -1;
    YRect plot_;
};

// A graph that paints by values. Its base is a YGraph that tells its ranges.
template <class Base>
class YGraphWithRanges : public Base {
public:
    using Base::Base;

    void UpdateMapping(YGraphEditor& editor) override { mapping_ = {this->GetRanges(), editor}; }
    const YGraphMapping& GetMapping() const { return mapping_; }

private:
    YGraphMapping mapping_;
};

// The base of graphs whose ranges never change.
template <int minX, int maxX, int minY, int maxY>
class YGraphWithRangesBase : public YGraph {
public:
    YGraphRanges GetRanges() const override { return {minX, maxX, minY, maxY}; }
};
