/*
 * Shows a multi-line text inside a vertical scroller and can propose a size that suits the text.
 * The proposal starts from the natural size, wraps what is too wide, and then reshapes the area.
 */
#include "controls/YViewer.h"

#include <cmath>

#include "controls/YAnyWidth.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YRenderer.h"
#include "style/YStyle.h"

YViewer::YViewer(YControl* parent, YString name, YContentDataRef content, bool fitsText)
    : YScroller(parent, std::move(name), {false, true}),
      text_(GetContainer().AddChild<YAnyWidth<YStaticMultiLine>>(u"static", std::move(content))),
      fitsText_(fitsText) {
    constexpr int kBorder = 10, kLeastWidth = 200;
    AddLayout<YLayoutOccupyBorder>(kBorder, kBorder, kBorder, kBorder);
    text_.placing.isPlastic = true;
    text_.placing.minimalClientSize.width = kLeastWidth;
    GetContainer().SetClientControl(&text_);
}

YSize YViewer::MeasureContent() { return fitsText_ ? FitText() : YScroller::MeasureContent(); }

YSize YViewer::FitText() {
    const YSize screen = YSizeOf(GetScreenWorkArea()), half{screen.width / 2, screen.height / 2};
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    const YContentDataRef content = text_.GetContent();
    YSize size = content->GetNaturalSize(*drawer);
    // Half a screen without extent would make the division below fail, so the natural size is
    // returned.
    if (half.IsEmpty())
        return size;
    if (size.width > half.width) {
        size = {half.width, content->GetSizeForWidth(*drawer, half.width).height};
        // Too high even at the greatest width: take all the room allowed and let the rest scroll.
        if (size.height > half.height)
            return half;
    }
    // As much room as the text takes, with the proportions of the screen.
    const double area = double{1} * size.width * size.height;
    // For half a screen of 960 x 540 and a text of 600 x 200, the root of 120000 * 960 / 540 gives
    // 461, within the limits 240 and 960.
    const int width = static_cast<int>(std::sqrt(area * half.width / half.height));
    size.width = std::clamp(width, half.width / 4, half.width);
    return {size.width, std::min(half.height, content->GetSizeForWidth(*drawer, size.width).height)};
}
