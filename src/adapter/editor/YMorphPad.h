#pragma once

#include "controls/YControl.h"

// A square with a letter in each corner and a handle that the user drags. It notifies with each move.
class YMorphPad : public YControl {
public:
    YMorphPad(YControl* parent, YPointF place);

    YPointF GetPlace() const { return place_; }  // of the handle, from 0 to 1; y points down
    bool IsHeld() const { return IsPressed(native::Button::Left); }

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;

private:
    YRect GetWay() const;  // of the handle's centre
    YPoint GetHandle() const;
    bool IsOnHandle(YPoint point) const;
    void MoveHandle(YPoint centre);
    void PaintCross(YDrawer& drawer) const;
    YRect GetCorner(int index) const;   // the square of a letter
    bool MoveToLetterAt(YPoint point);  // false: there is none

    YPointF place_;
    YPoint grip_;   // where the pointer holds the handle, from its centre
    YRect tremor_;  // around a click on a letter; what moves in it only trembles
};
