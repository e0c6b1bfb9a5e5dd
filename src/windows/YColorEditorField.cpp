/*
 * Turns presses and drags into hue, saturation and value, and shows them as a square and a strip
 * with marks. parts_ holds the three numbers, and strip_ says which of them the strip changes; the
 * square takes the other two. SetHSV, SetStripPart and Pick change this state and repaint both
 * pictures at 256 levels, which Paint then stretches to the scaled size. Pick alone notifies, so
 * an owner can set the colour from its handler without a loop.
 */
#include "windows/YColorEditorField.h"

namespace {

// Lengths at scale 1.
constexpr int kSide = 256, kStripLeft = 272, kStripWidth = 24, kMarkLength = 8;
constexpr int kLevels = 256;

YHSV ToHSV(const std::array<int, 3>& parts) {
    return {static_cast<uint8_t>(parts[0]), static_cast<uint8_t>(parts[1]), static_cast<uint8_t>(parts[2])};
}

YColor ToColor(const std::array<int, 3>& parts) {
    YColor color = YColor::Grey(0);
    color.FromHSV(ToHSV(parts));
    return color;
}

// Black or white, whichever is seen better on it.
YColor GetContrastColor(YColor color) {
    // The weights add up to 65535, so the shift brings the sum back to 0..255. Yellow gives 225
    // and gets a black mark, blue gives 29 and gets a white one.
    const int brightness = (19595 * color.red + 38469 * color.green + 7471 * color.blue) >> 16;
    return YColor::Grey(brightness >= 128 ? 0 : 255);
}

// The last pixel stands for level 255: at a length of 512, position 511 gives 255 and 256 gives
// 127. A drag beyond the edge is held at the nearest end. The length must be greater than 1.
int ToLevel(int position, int length) { return std::clamp(position * (kLevels - 1) / (length - 1), 0, kLevels - 1); }
int ToPosition(int level, int length) { return level * (length - 1) / (kLevels - 1); }

}  // namespace

YColorEditorField::YColorEditorField(YControl* parent, YString name)
    : YControl(parent, std::move(name)), squarePicture_(kLevels, kLevels), stripPicture_(1, kLevels) {
    SetControlType(YControlType::NoBackground);
    options.tabStop = false;
    placing.ratio = {0, 0};
    PaintPictures();
}

YHSV YColorEditorField::GetHSV() const { return ToHSV(parts_); }

void YColorEditorField::SetHSV(YHSV color) {
    const YWindowWriter lock(*this);
    parts_ = {color.hue, color.saturation, color.value};
    PaintPictures();
}

void YColorEditorField::SetStripPart(Part part) {
    const YWindowWriter lock(*this);
    strip_ = part;
    PaintPictures();
}

void YColorEditorField::PaintPictures() {
    for (int row = 0; row < kLevels; row++) {
        // Levels grow upwards while rows count downwards, so row 0 shows 255.
        const int level = kLevels - 1 - row;
        Parts parts = parts_;
        parts[GetUpPart()] = level;
        YColor* pixels = squarePicture_.GetRow(row);
        for (int x = 0; x < kLevels; x++) {
            parts[GetAcrossPart()] = x;
            pixels[x] = ToColor(parts);
        }
        // The hue strip is painted at full saturation and value, or it would be plain grey or
        // black for such colours. The other strips show what the colour would really become.
        parts = strip_ == Part::Hue ? Parts{0, kLevels - 1, kLevels - 1} : parts_;
        parts[GetStripPart()] = level;
        stripPicture_.GetRow(row)[0] = ToColor(parts);
    }
    Invalidate();
}

YSize YColorEditorField::MeasureContent() {
    // This gives 312 units: the strip ends at 296, and its right mark takes 8 more.
    return {ScaleX(kStripLeft + kStripWidth + 2 * kMarkLength), ScaleY(kSide)};
}

YRect YColorEditorField::GetSquare() const { return YRect::OfSize(ScaleX(kSide), ScaleY(kSide)); }
YRect YColorEditorField::GetStrip() const {
    return YRect::At({ScaleX(kStripLeft), 0}, ScaleX(kStripWidth), ScaleY(kSide));
}

void YColorEditorField::Paint(YDrawer& drawer) {
    constexpr int kMarkRadius = 4;
    const YRect square = GetSquare(), strip = GetStrip();
    drawer.StretchBlt(square, squarePicture_, YRect::OfSize(kLevels, kLevels));
    drawer.StretchBlt(strip, stripPicture_, YRect::OfSize(1, kLevels));

    const YPoint mark{ToPosition(parts_[GetAcrossPart()], square.Width()),
                      ToPosition(kLevels - 1 - parts_[GetUpPart()], square.Height())};
    const YColor markColor = GetContrastColor(ToColor(parts_));
    drawer.RepeatLine([&](int inset) { drawer.Circle(mark, drawer.ScaleX(kMarkRadius) - inset, markColor); });

    const int y = ToPosition(kLevels - 1 - parts_[GetStripPart()], strip.Height());
    const int length = drawer.ScaleX(kMarkLength), thickness = drawer.GetLineWidth();
    const YColor color = drawer.GetColor(YStdColor::Shape);
    drawer.FillRectangle(YRect::At({strip.left - length, y}, length, thickness), color);
    drawer.FillRectangle(YRect::At({strip.right + 1, y}, length, thickness), color);
}

bool YColorEditorField::ProcessSystemEvent(const YSystemEvent& event) {
    using Kind = YSystemEvent::Kind;
    if (event.kind != Kind::LeftDown && event.kind != Kind::MouseMove)
        return YControl::ProcessSystemEvent(event);
    const YPoint point = event.point - GetWindowPosition();
    // The press decides for the whole drag, so a hand that slips across the gap does not change
    // the other part. The border is the middle of the gap, x = 264 at scale 1.
    if (event.kind == Kind::LeftDown)
        picksInStrip_ = point.x >= (GetSquare().right + 1 + GetStrip().left) / 2;
    if (IsPressed(native::Button::Left))
        Pick(point);
    return true;
}

void YColorEditorField::Pick(YPoint point) {
    {
        // The lock ends with this block, before the owner is notified.
        const YWindowWriter lock(*this);
        const YRect square = GetSquare();
        const int level = kLevels - 1 - ToLevel(point.y, square.Height());
        if (picksInStrip_) {
            parts_[GetStripPart()] = level;
        } else {
            parts_[GetAcrossPart()] = ToLevel(point.x, square.Width());
            parts_[GetUpPart()] = level;
        }
        PaintPictures();
    }
    PostNotify();
}
