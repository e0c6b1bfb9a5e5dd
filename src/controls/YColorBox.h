#pragma once

#include "controls/YControlContent.h"

// A surface of one colour, with or without a content on it.
class YColorBox : public YControlContent {
public:
    explicit YColorBox(YControl* parent, YString name = {}, YContentDataRef content = {}, bool stretches = true);

    void SetColor(YStdColor color);                               // of the style
    void SetOwnColor(YColor color) { Change(ownColor_, color); }  // transparent: the style's
    void SetOpacity(uint8_t opacity) { Change(opacity_, opacity); }
    void SetShape(int cornerRadius, int inset);  // pixels

    YSize MeasureContent() override;
    void Paint(YDrawer& drawer) override;

private:
    YStdColor color_ = YStdColor::Shape;
    YColor ownColor_;
    uint8_t opacity_ = 255;
    int cornerRadius_ = 0;
    int inset_ = 0;
};
