/*
 * Answers what controls and layouts ask of a style with small constants, so that positions and
 * colours can be worked out by hand. Border and caption height together decide the client area,
 * and backgrounds are filled with one colour for each control type; the other painting methods
 * draw nothing. The scale and scroll bar sizes are public, so a test can change them. The list of
 * painted names grows with each background and is not emptied here, so a test that counts repaints
 * has to clear it first.
 */
#pragma once

#include "controls/YControl.h"
#include "graphics/YFont.h"
#include "style/YCursor.h"
#include "style/YRenderer_YBitmap.h"
#include "style/YStyle.h"

// A style whose numbers a test can reckon with: each type has a flat colour, frames are 2 pixels wide, captions 10
// high, rows 20 and marks 10, and there are 4 pixels between the controls of a layout.
class PlainStyle : public YStyle {
public:
    static constexpr int kBorder = 2, kCaption = 10, kSpace = 4;
    static constexpr int kRow = 20, kMark = 10, kSide = 4, kOverlap = 2, kScrollBar = 10, kSplitter = 3;

    PlainStyle() {
        font.LoadFromFile(u"/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf");
        // So a text of 9 letters takes 63 pixels.
        font.SetSize(12, 11.625);  // all letters are 7 pixels wide
        icon.Create(8, 8);
        // Pure green cannot be mistaken for the greys of the backgrounds or for the white of
        // GetColor.
        icon.Fill(YColor(0, 255, 0));
    }

    YComponentDescription GetDescription() const override { return {u"PlainStyle"}; }

    // Neighbouring types are 8 steps of grey apart: type 0 gives 40, type 1 gives 48. The highest
    // value that fits into a byte is 26, with 248.
    static YColor ColorOf(YControlType type) { return YColor::Grey(40 + 8 * static_cast<int>(type)); }

    // The same bitmap serves for all icons and bitmaps. The pointers lead to members, so they are
    // valid only as long as the style.
    const YBitmap* GetIcon(YStdIcon) const override { return &icon; }
    const YBitmap* GetBitmap(YStdBitmap) const override { return &icon; }
    YFont* GetFont(YStdFont) const override { return &font; }
    // The value of the shape is the index, which works while the enum counts from 0 without gaps.
    const YCursor* GetCursor(YStdCursor shape) const override { return &cursors[static_cast<int>(shape)]; }
    YColor GetColor(YStdColor) const override { return YColor(255, 255, 255); }
    YColor GetColor(YStdColor, const YControl&, YDrawState) const override { return YColor(255, 255, 255); }
    int GetMetric(YStdMetric metric) const override {
        switch (metric) {
            case YStdMetric::LayoutSpace:
                return kSpace;
            case YStdMetric::AlphaEnabled:
                return 255;
            case YStdMetric::ListBoxItemHeight:
            case YStdMetric::TreeItemHeight:
                return kRow;
            case YStdMetric::ListBoxItemCheckBoxSize:
            case YStdMetric::TreeItemCheckBoxSize:
            case YStdMetric::CheckBoxIconSize:
                return kMark;
            case YStdMetric::TabSetLeftSize:
            case YStdMetric::TabSetRightSize:
            case YStdMetric::MenuBarLeftSize:
            case YStdMetric::MenuBarRightSize:
                return kSide;
            case YStdMetric::TabSetOverlapSize:
            case YStdMetric::MenuBarOverlapSize:
                return kOverlap;
            case YStdMetric::HSplitterSize:
            case YStdMetric::VSplitterSize:
                return kSplitter;
            case YStdMetric::MaxStdIconSizeX:
            case YStdMetric::MaxStdIconSizeY:
                // The icon is square, so its width serves for both axes.
                return icon.GetWidth();
            // Metrics without a case add nothing to a layout.
            default:
                return 0;
        }
    }
    uint8_t GetTextShadowAlpha(const YControl&) const override { return 0; }
    // The cast cuts off the fraction: at a scale of 1.5 a length of 5 becomes 7, not 8.
    int ScaleX(int length) const override { return static_cast<int>(length * scale); }
    int ScaleY(int length) const override { return static_cast<int>(length * scale); }
    YRenderer& GetRenderer() override { return renderer; }

    // Types without a frame get zero, so their content starts right at the edge.
    YSize GetBorder(const YControl& control) const override {
        const YControlType type = control.GetControlType();
        const bool isFramed = type == YControlType::Panel || type == YControlType::Button;
        return isFramed ? YSize{kBorder, kBorder} : YSize{};
    }
    int GetCaptionHeight(const YControl& control) const override {
        return control.GetCaptionType() == YCaptionType::None ? 0 : kCaption;
    }
    // Only the thickness of scroll bars has a minimum: the width of a vertical one and the height
    // of a horizontal one.
    YSize GetTypeMinimalSize(const YControl& control) const override {
        const YControlType type = control.GetControlType();
        return {type == YControlType::VScrollBar ? kScrollBar : 0, type == YControlType::HScrollBar ? kScrollBar : 0};
    }
    YSize GetTypeDefaultSize(const YControl&) const override { return {}; }
    // The width is 0, so callers should take only the height from here.
    YSize GetCollapsedSize(const YControl& control) const override { return {0, GetCaptionHeight(control)}; }
    void ComputeClientRects(const YControl& control, YRect& content, YRect& client) const override {
        const YSize border = GetBorder(control);
        const YRect rect = control.GetRect();
        const int caption = GetCaptionHeight(control);
        // A caption takes the place of the upper border and is not added to it. A panel with right
        // edge 100 and bottom edge 50 gets {2, 10, 98, 48} with a caption and {2, 2, 98, 48}
        // without. Both rectangles are the same and count from the control's own corner.
        content = client = {border.width, caption ? caption : border.height, rect.right - border.width,
                            rect.bottom - border.height};
    }
    void AdjustContentRect(const YControl&, YRect&) const override {}
    void PrepareControl(YControl&) override {}
    void ReleaseControl(YControl&) override {}

    void PaintBackground(const YControl& control, YDrawer& drawer) const override {
        // Noted before the type is checked, so controls without a background are listed as well.
        painted.push_back(control.GetName());
        if (control.GetControlType() != YControlType::NoBackground)
            drawer.FillRectangle(control.GetRect(), ColorOf(control.GetControlType()), YColorOp::Copy);
    }
    void PaintListItemBackground(const YControl&, YDrawer&, const YRect&, RowState) const override {}
    void PaintCheckBoxIcon(YDrawer&, const YRect&, YCheckBoxState) const override {}
    void PaintTreeExpander(YDrawer&, const YRect&, bool) const override {}
    void PaintTreeLine(YDrawer&, YPoint, YPoint) const override {}
    void PaintTabItem(YDrawer&, const YRect&, bool) const override {}
    void PaintMenuBarItem(YDrawer&, const YRect&, bool, bool) const override {}
    void PaintSplitter(YDrawer&, const YRect&, YAxis, bool) const override {}
    double GetTrackerValueAt(const YControl& tracker, int x) const override {
        // The cast comes before the division, which would otherwise drop the fraction: x 25 in a
        // width of 100 gives 0.25.
        return static_cast<double>(x) / tracker.GetSize().width;
    }
    YRect GetTrackerValueButtonRect(const YControl&) const override { return {}; }
    ScrollBarSizes GetScrollBarSizes(const YControl&) const override { return scrollBarSizes; }

    // Mutable because GetFont is const but hands out a font that can be changed.
    mutable YFont font;
    YBitmap icon;
    YCursor cursors[YEnumCount<YStdCursor>];
    YRenderer_YBitmap renderer;
    double scale = 1;
    ScrollBarSizes scrollBarSizes{kScrollBar, 4};
    mutable std::vector<YString> painted;  // the names of the controls whose background was painted, in order
};
