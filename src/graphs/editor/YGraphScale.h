#pragma once

#include "controls/YContentData.h"
#include "graphs/editor/YAxisRenderer.h"

// How an axis of a graph editor is labelled and divided.
struct YGraphAxis {
    bool hasLabels = true;
    double from = 0;  // the units at its ends, for texts
    double to = 1;
    std::function<YString(double)> text;           // of a value in these units
    int labelSpacing = 60;                         // pixels before scaling, of labels made by text
    int subdivisions = 4;                          // of the grid, from label to label
    const YAxisRenderer* renderer = nullptr;       // makes labels and grid, unless zoomed in far
    const YAxisRenderer* graphRenderer = nullptr;  // a graph's, in place of it

    double At(double fraction) const { return from + (to - from) * fraction; }
};

// The labels and grid lines of one axis. They are laid out once for a size, a view and a colour, since measuring texts
// costs more than painting them.
class YGraphScale {
public:
    struct Place {
        YAxis axis;
        YRect labels;  // where the texts stand
        YRect plot;
        double from;  // the visible part of the axis, as fractions
        double to;
        int gridSpacing;  // pixels between the main lines of a grid without renderer
        YColor textColor;
        bool operator==(const Place&) const = default;
    };
    void Forget() { isLaidOut_ = false; }
    void LayOut(YDrawer& drawer, const YGraphAxis& axis, const Place& place);

    void PaintLabels(YDrawer& drawer) const;
    void PaintGrid(YDrawer& drawer, YColor mainColor, YColor fineColor) const;
    bool HasStops() const { return !stops_.empty(); }
    double Snap(double fraction) const;  // to the nearest line; none snaps while the grid has no renderer

private:
    struct Text {
        YContentDataRef content;
        YRect rect;
    };
    struct Line {
        int pixel;
        bool isMain;
    };
    void DivideByLabels(const YGraphAxis& axis, const YAxisPlacement& placement);
    void DivideEvenly(const YGraphAxis& axis);
    void TakeTexts(const YAxisPlacement& placement);
    void AddLine(double pixel, bool isMain);

    bool isLaidOut_ = false;
    Place place_{};
    std::vector<Text> texts_;
    std::vector<Line> lines_;
    std::vector<double> stops_;  // fractions of the axis where values snap, sorted
};
