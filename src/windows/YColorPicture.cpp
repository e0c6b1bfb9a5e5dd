#include "windows/YColorPicture.h"

#include "controls/YControl.h"

YContentDataRef YMakeColorPicture(std::span<const YColor> colors, const YControl& shownBy) {
    constexpr YSize kSize{48, 24};
    const int width = shownBy.ScaleX(kSize.width), height = shownBy.ScaleY(kSize.height);
    const int count = static_cast<int>(colors.size());
    auto picture = std::make_shared<YBitmap>(width, height);
    for (int i = 0; i < count; i++)
        picture->FillRectangle({width * i / count, 0, width * (i + 1) / count - 1, height - 1}, colors[i],
                               YColorOp::Copy);
    return YContentDataRef::FromPicture(std::shared_ptr<const YBitmap>(std::move(picture)));
}
