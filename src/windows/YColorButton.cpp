/*
 * Draws a framed patch of the colour that color_ refers to, in place of a text or picture.
 * SetColor exchanges the reference and asks for a redraw; states and XML go through it too, and
 * leave the colour alone when they carry none.
 */
#include "windows/YColorButton.h"

YColorButton::YColorButton(YControl* parent, YString name, const YValueRef<YColor>& color)
    : YButton(parent, std::move(name), YContentDataRef()) {
    color_.Take(color);
}

void YColorButton::SetColor(const YValueRef<YColor>& color) {
    const YWindowWriter lock(*this);
    color_.Take(color);
    Invalidate();
}

YSize YColorButton::MeasureContent() {
    constexpr YSize kSize{32, 16};
    return {ScaleX(kSize.width), ScaleY(kSize.height)};
}

void YColorButton::Paint(YDrawer& drawer) {
    constexpr int kBorder = 4;
    const YColor frame = drawer.GetColor(YStdColor::Shape);
    const YRect content = GetContentRect();
    const int x = drawer.ScaleX(kBorder), y = drawer.ScaleY(kBorder), line = drawer.GetLineWidth();
    // The patch keeps a distance of 4 units to each edge: at scale 1, content of 32 x 16 leaves a
    // frame of 24 x 8.
    const YRect rect{content.left + x, content.top + y, content.right - x, content.bottom - y};
    drawer.DrawFrame(rect, 0, frame);
    // The fill lies inside the frame's line and takes the alpha of the frame, not that of the
    // colour, so even a fully transparent colour can be seen.
    drawer.FillRectangle({rect.left + line, rect.top + line, rect.right - line, rect.bottom - line},
                         GetColor().WithAlpha(frame.alpha));
}

bool YColorButton::SaveState(YXMLItem& item) const {
    YButton::SaveState(item);
    item.SetAttribute(u"color", GetColor().ToText());
    return true;
}

void YColorButton::RestoreState(const YXMLItem& item) {
    YButton::RestoreState(item);
    if (const YString* color = item.FindAttribute(u"color"))
        SetColor(YParseHexColor(*color));
}

void YColorButton::LoadFromXml(const YXMLItem& item) {
    YButton::LoadFromXml(item);
    if (const YString* color = item.FindAttribute(u"color"))
        SetColor(YParseHexColor(*color));
}
