#pragma once

#include "graphs/editor/YGraphWithRanges.h"
#include "io/YValueRef.h"

// A vertical line at a value that the user drags sideways.
class YLineGraphVertical : public YGraphWithRanges<YGraph> {
public:
    YValueRef<double> value;           // bound by the owner; there is no line before
    bool isEmphasised = false;         // thicker
    YEvent<YOnNotifyParams> onChange;  // posted after each step of a drag

    void EndDrag() { isDragging_ = false; }  // because the value was loaded meanwhile

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> HitTest(const YGraphEditor& editor, YPoint point) const override;

protected:
    // Positions on the axis are fractions of it.
    virtual double ValueToPosition(double value) const { return value; }
    virtual double PositionToValue(double position) const { return position; }

private:
    double GetColumn() const { return GetMapping().ToPixelX(ValueToPosition(value.Get())); }
    bool IsNear(const YGraphEditor& editor, YPoint point) const;

    bool isDragging_ = false;
};

// A frequency from 20 Hz to 20 kHz. The value is its base-10 logarithm, as YValueFrequencyLog holds it.
class YLineGraphVerticalLogFrequency : public YLineGraphVertical {
protected:
    double ValueToPosition(double value) const override;
    double PositionToValue(double position) const override;
};
