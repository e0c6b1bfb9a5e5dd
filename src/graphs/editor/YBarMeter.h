#pragma once

#include <vector>

#include "controls/YControl.h"

class YButton;
enum class YSide;

// Shows ranges of values as lit cells, like a row of lamps. It is horizontal when it is wider than high. A text may
// stand beside the cells.
class YBarMeter : public YControl {
public:
    // From and to are values of the meter; both equal light one cell.
    struct Range {
        double from = 0;
        double to = 0;
        YStdColor color = YStdColor::Shape;
        YColor ownColor = {};  // in place of `color`, unless its alpha is 0
        double split = 2;      // from here on the second colour
        YStdColor colorAbove = YStdColor::Red;
        YColor ownColorAbove = {};
        bool isShown = true;
    };

    explicit YBarMeter(YControl* parent, YString name = {});

    void SetScale(double minimum, double maximum);  // 0 to 1
    int AddRange(Range range);                      // later ones lie on top
    const Range& GetRange(int index) const { return ranges_[index]; }
    void SetRange(int index, double from, double to);
    void ShowRange(int index, bool show) { Change(ranges_[index].isShown, show); }

    // Adds an empty text, which takes so many pixels, before scaling, at that side.
    YButton& AddText(YSide side, YStdFont font, int length);
    YEvent<YOnNotifyParams> onClick;  // on the text

    YSize MeasureContent() override { return {ScaleX(10), ScaleY(10)}; }
    void Paint(YDrawer& drawer) override;

private:
    struct Cells {
        int first = 0;
        int last = -1;
        bool operator==(const Cells&) const = default;
    };
    Cells GetCells(double from, double to) const;
    YAxis GetDirection() const;
    int GetThickness() const;  // of a cell, and of the gap behind it
    void PaintCells(YDrawer& drawer, double from, double to, YColor color) const;

    std::vector<Range> ranges_;
    double minimum_ = 0;
    double maximum_ = 1;
};
