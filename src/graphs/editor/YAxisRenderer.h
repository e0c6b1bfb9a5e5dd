#pragma once

#include <vector>

#include "controls/YAxis.h"
#include "controls/YContentData.h"

struct YAxisLabel {
    double value = 0;  // its place on the axis: 0 at the start, 1 at the end
    YContentDataRef content;
    std::vector<double> marks;  // places of a finer grid between this label and the next one
};

// How an axis is drawn. Lengths are pixels before scaling.
struct YAxisStyle {
    int gap = 10;  // at least, between two labels
    bool hasTicks = true;
    bool isOnOtherSide = false;  // ticks stand at the top or left edge in place of the bottom or right one
    int tickLength = 2;
};

// Those labels of an axis for which there is room, from its start to its end.
struct YAxisPlacement {
    struct Label {
        const YAxisLabel* label;
        double pixel;
        YRect rect;
    };
    struct Mark {
        double pixel;
        double value;
    };
    std::vector<Label> labels;
    std::vector<Mark> marks;  // of the finer grid
    bool hasMarks = false;    // false: whoever draws a grid divides the room between the labels
};

// Labels an axis of a graph editor, a YStaticAxis or a meter. It only reads its labels, so one serves many controls.
class YAxisRenderer {
public:
    virtual ~YAxisRenderer() = default;

    // Vertical axes start at the bottom. Only the part between from and to is shown, over the whole rectangle.
    virtual YAxisPlacement PlaceLabels(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style,
                                       double from = 0, double to = 1) const = 0;
    void Paint(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style) const;

    // Of the texts of all axes.
    static constexpr uint8_t kTextOpacity = 190;
    static YColor GetTextColor(const YDrawer& drawer);
};
