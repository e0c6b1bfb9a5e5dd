#pragma once

#include "controls/YScroller.h"
#include "controls/YStaticMultiLine.h"

// A text that scrolls when it is higher than the viewer.
class YViewer : public YScroller {
public:
    // One that fits its text has a pleasant shape for it, but covers no more than half of the screen in each direction.
    YViewer(YControl* parent, YString name, YContentDataRef content, bool fitsText);

    YStaticMultiLine& GetText() const { return text_; }
    YSize MeasureContent() override;

private:
    YSize FitText();

    YStaticMultiLine& text_;
    bool fitsText_;
};
