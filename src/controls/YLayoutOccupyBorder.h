#pragma once

#include "controls/YLayout.h"

// Keeps a margin free around what is left.
class YLayoutOccupyBorder : public YLayout {
public:
    explicit YLayoutOccupyBorder(YControl& owner, int left = 0, int top = 0, int right = 0, int bottom = 0)
        : YLayout(owner), left_(left), top_(top), right_(right), bottom_(bottom) {}
    void Add(YControl& control) override;  // raises: it holds none
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    int left_;
    int top_;
    int right_;
    int bottom_;
};
