/*
 * Reads mark-up once into a tree of items, and answers sizes and paints by walking that tree. Each
 * call builds a fresh context from the content and the drawer, so font and colour aren't stored
 * here.
 */
#include "controls/YSTML.h"

#include "controls/YSTMLParser.h"
#include "controls/YTextMeasure.h"

YSTML::YSTML(const YString& markup, bool singleLine, YSTMLImageTable images) : images_(std::move(images)) {
    auto root = std::make_shared<YSTMLContainer>();
    YSTMLParser(*root, singleLine).Read(markup);
    // The tree is constant from here on, which lets copies made by Clone share it.
    root_ = std::move(root);
}

YSTMLContext YSTML::MakeContext(const YContentData& content, YDrawer& drawer) const {
    const YColor color =
        content.ownTextColor ? content.ownTextColor->Faded(content.textOpacity) : drawer.GetColor(YStdColor::Text);
    return {drawer, images_, content.font.value_or(YStdFont::Normal), color};
}

YSize YSTML::GetNaturalSize(const YContentData& content, YDrawer& drawer) const {
    // The height comes first, because the width is then the narrowest found that keeps to it.
    const int height = GetNaturalHeight(content, drawer);
    return {GetWidthForHeight(content, drawer, height), height};
}

int YSTML::GetNaturalHeight(const YContentData& content, YDrawer& drawer) const {
    return root_->GetMinimalHeight(MakeContext(content, drawer));
}

int YSTML::GetMinimalWidth(const YContentData& content, YDrawer& drawer) const {
    return root_->GetMinimalWidth(MakeContext(content, drawer));
}

int YSTML::GetWidthForHeight(const YContentData& content, YDrawer& drawer, int height) const {
    const YSTMLContext context = MakeContext(content, drawer);
    const YSize unwrapped = root_->Measure(context, kNoLimit);
    int tooNarrow = root_->GetMinimalWidth(context), width = unwrapped.width;
    // Even without wrapping it is too high, so no narrower width is tried.
    if (unwrapped.height > height)
        return width;
    // Halves the gap between a width taken as too narrow and one known to fit. From 40 and 200 it
    // tries 120, which replaces 200 if the text fits and 40 if not. Neighbouring numbers end the
    // search, and width still fits.
    while (width - tooNarrow > 1) {
        const int middle = tooNarrow + (width - tooNarrow) / 2;
        (root_->Measure(context, middle).height > height ? tooNarrow : width) = middle;
    }
    return width;
}

YSize YSTML::GetSizeForWidth(const YContentData& content, YDrawer& drawer, int width) const {
    return root_->Measure(MakeContext(content, drawer), width);
}

void YSTML::Paint(const YContentData& content, YDrawer& drawer, const YRect& rect) const {
    root_->Paint(MakeContext(content, drawer), rect, false);
}
