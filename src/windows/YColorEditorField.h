#pragma once

#include <array>

#include "controls/YControl.h"

// Picks a colour by hand: a strip shows one of hue, saturation and value, and a square the other two.
class YColorEditorField : public YControl {
public:
    enum class Part { Hue, Saturation, Value };

    explicit YColorEditorField(YControl* parent, YString name = {});

    YHSV GetHSV() const;
    void SetHSV(YHSV color);
    void SetStripPart(Part part);

    YSize MeasureContent() override;
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    using Parts = std::array<int, 3>;  // 0..255

    int GetStripPart() const { return static_cast<int>(strip_); }
    int GetAcrossPart() const { return strip_ == Part::Hue ? 1 : 0; }  // of the square, from left to right
    int GetUpPart() const { return strip_ == Part::Value ? 1 : 2; }
    YRect GetSquare() const;
    YRect GetStrip() const;
    void PaintPictures();
    void Pick(YPoint point);

    Parts parts_{0, 128, 128};
    Part strip_ = Part::Hue;
    bool picksInStrip_ = false;  // since the press
    YBitmap squarePicture_;
    YBitmap stripPicture_;
};
