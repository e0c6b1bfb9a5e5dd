/*
 * Paints the colours from left to right into one bitmap, in rectangles scaled for the control, and
 * returns it as content.
 */
#include "windows/YColorPicture.h"

#include "controls/YControl.h"

YContentDataRef YMakeColorPicture(std::span<const YColor> colors, const YControl& shownBy) {
    constexpr YSize kAlone{48, 24}, kBesideOthers{24, 24};
    // At scale 1 a single colour gives 48 x 24, and three give 72 x 24.
    const YSize size = colors.size() == 1 ? kAlone : kBesideOthers;
    const int width = shownBy.ScaleX(size.width), height = shownBy.ScaleY(size.height);
    const int count = static_cast<int>(colors.size());
    auto picture = std::make_shared<YBitmap>(width * count, height);
    for (int i = 0; i < count; i++)
        picture->FillRectangle(YRect::At({width * i, 0}, width, height), colors[i], YColorOp::Copy);
    return YContentDataRef::FromPicture(std::shared_ptr<const YBitmap>(std::move(picture)));
}
