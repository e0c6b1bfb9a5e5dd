/*
 * Declares a bar that holds a value and the two ends of its range, and derives the progress from
 * them whenever it is asked for. The look and the text both start from that progress, so no second
 * copy has to be kept in step.
 */
#pragma once

#include "controls/YControl.h"

// Shows how far a value has come, also in percent.
class YProgressBar : public YControl {
public:
    explicit YProgressBar(YControl* parent, YString name = {}, double minimum = 0, double maximum = 100);

    double GetMinimum() const { return minimum_; }
    double GetMaximum() const { return maximum_; }
    void SetRange(double minimum, double maximum);
    double GetValue() const { return value_; }
    void SetValue(double value);
    double GetProgress() const { return ToFraction(value_); }  // 0 to 1; full without a range

    YControlLook GetLook() const override { return {.to = GetProgress()}; }
    YAxes GetAdaptFlags() const override { return {.x = true}; }
    void Paint(YDrawer& drawer) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    double ToFraction(double value) const;

    // Equal ends are allowed and count as complete.
    double minimum_;
    double maximum_;
    double value_;
};
