#pragma once

#include <array>

#include "controls/YLayoutClient.h"

// A frame around what is left: a row or column at each edge, and a control in each corner. Scroll bars stand in one.
class YLayoutCorner : public YLayout {
public:
    explicit YLayoutCorner(YControl& owner);

    enum class Corner { TopLeft, TopRight, BottomLeft, BottomRight };
    void SetCorner(Corner corner, YControl& control);  // in place of what is there
    void AddToEdge(YSide side, YControl& control) { edges_[static_cast<int>(side)]->Add(control); }

    void Add(YControl&) override {}  // LoadControlAttributes tells the place
    void Remove(YControl& control) override;
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;
    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

private:
    struct Frame {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
        YSize inner;  // that the edges need between the corners
    };
    Frame MeasureFrame() const;
    YControl* At(Corner corner) const { return corners_[static_cast<int>(corner)]; }

    std::array<std::unique_ptr<YLayoutClient>, 4> edges_;  // by YSide
    std::array<YControl*, 4> corners_{};                   // by Corner
};
