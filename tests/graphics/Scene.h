/*
 * Paints a fixed picture that tests can compare pixel by pixel between different ways of drawing
 * it. The constructor loads the fonts and draws two small pictures, a button and a panel; Paint
 * then uses them without changing them. Paint clears the ground and gives each group of samples a
 * drawer with its own origin, so the painting methods count from the top of their band. As nothing
 * is carried from one Paint to the next, it can be called again and again under different clips.
 */
#pragma once

#include <cmath>

#include "graphics/YDrawerToYBitmap.h"
#include "graphics/YFont.h"

// One picture with every shape, colour operation, font size and alignment.
class Scene {
public:
    // The lowest band starts at row 540 and its last boxes end at 540 + 160 = 700, so the height
    // of 720 holds them.
    static constexpr int kWidth = 900, kHeight = 720;

    Scene() {
        const YString file = u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
        for (int i = 0; i < 7; i++) {
            fonts_[i].LoadFromFile(file);
            // The division is whole, so the seven sizes are 8, 10, 12, 15, 18, 21 and 24.
            fonts_[i].SetSize(8 + 2 * i + i * i / 8);
        }
        bold_.LoadFromFile(u"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf");
        bold_.SetSize(13);
        slanted_.LoadFromFile(file);
        slanted_.SetStyle(false, true);
        slanted_.SetSize(13);
        widened_.LoadFromFile(file);
        widened_.SetStyle(true, false);
        widened_.SetSize(13);
        MakeButton();
        // Writes with fonts_[3], so it has to come after the loop that loads the fonts.
        MakePanel();
    }

    void Paint(YDrawer& drawer) {
        // The right and bottom edges of a rectangle belong to it, hence the - 1. Filling the whole
        // ground first makes the result independent of what the target held before, which
        // repainting in pieces relies on.
        drawer.FillRectangle({0, 0, kWidth - 1, kHeight - 1}, {44, 48, 54});
        PaintColorOps(drawer);
        // The colour operations end at row 78 + 60 = 138, just above the first shifted band at
        // 150.
        YDrawer shapes(drawer, {0, 150}), texts(drawer, {0, 330}), pictures(drawer, {0, 540});
        PaintShapes(shapes);
        PaintTexts(texts);
        PaintPictures(pictures);
    }

private:
    void MakeButton() {
        YDrawerToYBitmap drawer(button_);
        const YRect all = button_.GetBounds();
        // Copy leaves the covered share of a pixel in its alpha, so the rounded corners stay
        // partly clear. PaintPictures needs that when it takes an alpha mask from the button.
        drawer.FillRoundRectangle(all, 6, {70, 130, 200}, YColorOp::Copy);
        drawer.RoundRectangle(all, 6, {160, 200, 240}, YColorOp::Overlay);
        drawer.FillRectangleGradient({6, 3, 17, 11}, {255, 255, 255, 140}, {255, 255, 255, 0}, YGradient::Vertical,
                                     YColorOp::Alphablend);
    }

    // What only pictures and their own drawers can do: dotted lines and texts with a shadow.
    void MakePanel() {
        panel_.Fill({60, 66, 74});
        // The starts lie 6 rows apart and the ends 9, so the four lines drop by 0, 3, 6 and 9
        // rows. The last one ends at row 37, above the text that starts at 40.
        for (int i = 0; i < 4; i++)
            panel_.DrawPatternLine({10, 10 + 6 * i}, {189, 10 + 9 * i}, {200, 200, 210}, {0, 0, 0, 90});
        YDrawerToYBitmap drawer(panel_);
        drawer.SetTextShadow(200);
        drawer.AlignedTextOut(&fonts_[3], {10, 40, 189, 62}, u"Text with shadow", YTextFlags::Centre, kInk,
                              YColorOp::Alphablend);
    }

    void Label(YDrawer& drawer, const YRect& rect, std::u16string_view text, YTextFlags flags = YTextFlags::Centre) {
        drawer.AlignedTextOut(&fonts_[1], rect, text, flags, kInk);
    }

    void PaintColorOps(YDrawer& drawer) {
        // Eight tiles stand in a row: operation 8 is at left 787, and operation 9 starts the
        // second row at left 10, top 78.
        for (int i = 1; i <= 16; i++) {
            const int left = 10 + (i - 1) % 8 * 111, top = 8 + (i - 1) / 8 * 70;
            YDrawer tile(drawer, {left, top});
            tile.FillRectangleGradient({0, 0, 100, 44}, {20, 60, 120}, {240, 200, 120}, YGradient::Horizontal);
            tile.FillCircle({30, 22}, 17, {230, 90, 60}, YColorOp(i));
            tile.FillCircle({70, 22}, 17, {90, 230, 160, 140}, YColorOp(i));
            // A line with the operation None and a blank colour. MoveToF then sets its own start,
            // so the place where this line leaves the pen does not matter to the sloped one.
            tile.LineTo({0, 0}, {}, YColorOp::None);
            tile.MoveToF({2, 40});
            tile.LineToF({98, 4}, {230, 230, 255}, YColorOp(i));
            Label(tile, {0, 46, 100, 60}, YEnumName(YColorOp(i)));
        }
    }

    void PaintShapes(YDrawer& drawer) {
        const YColor line(230, 180, 80), fill(90, 160, 220, 150);
        // A step of 52 leaves 8 pixels between the boxes. The corners grow from 0 to 16 and the
        // circles from 4 to 20; the circle centres, 32 + 52 * radius, lie under the middle of the
        // boxes.
        for (int radius = 0; radius < 5; radius++) {
            const YRect rect{10 + radius * 52, 10, 54 + radius * 52, 44};
            drawer.FillRoundRectangle(rect, radius * 4, fill);
            drawer.RoundRectangle(rect, radius * 4, line);
            drawer.FillCircle({32 + radius * 52, 72}, 4 + radius * 4, fill);
            drawer.Circle({32 + radius * 52, 72}, 4 + radius * 4, line);
        }
        drawer.Rectangle({10, 104, 54, 140}, line);
        drawer.FillRectangleGradient({62, 104, 106, 140}, {200, 60, 60}, {60, 60, 200}, YGradient::Vertical);
        drawer.FillRectangleGradientMirrored({114, 104, 158, 140}, {90, 90, 90}, {170, 170, 170}, YGradient::Vertical);
        drawer.FillRectangle({166, 104, 210, 140}, {255, 255, 255, 60});
        drawer.FillRectangle({218, 104, 262, 140}, {70, 130, 200});

        for (int i = 0; i <= 16; i++) {  // fans of lines: whole and fractional places
            // The angle runs from 0 to a right angle in 16 steps. At i = 8 both parts are 91.92:
            // the whole-numbered fan cuts this to 91 and ends at (381, 101), while the fractional
            // one keeps 531.92 and 101.92.
            const double angle = 3.14159265 / 32 * i;
            drawer.MoveTo({290, 10});
            drawer.LineTo({290 + int(130 * std::cos(angle)), 10 + int(130 * std::sin(angle))}, line);
            drawer.MoveToF({440, 10});
            drawer.LineToF({440 + 130 * std::cos(angle), 10 + 130 * std::sin(angle)}, line);
        }
        const YPoint star[] = {{640, 10}, {649, 36}, {678, 36}, {654, 52}, {664, 80},
                               {640, 63}, {616, 80}, {626, 52}, {602, 36}, {631, 36}};
        // The arrow repeats its first point because PolyLine joins one point to the next and would
        // otherwise leave a side open. The star is only filled and is listed without a repeated
        // point.
        const YPoint arrow[] = {{600, 100}, {640, 100}, {640, 90},  {680, 115},
                                {640, 140}, {640, 130}, {600, 130}, {600, 100}};
        drawer.FillPolygon(star, fill);
        drawer.FillPolygon(arrow, fill);
        drawer.PolyLine(arrow, line);

        drawer.FillRectangle({700, 10, 889, 140}, {24, 28, 32});
        // A sine wave that dies away around row 75. At x = 31 it is about 39 above it, at row 36;
        // the loop below mirrors that to 150 - 36 = 114, so both curves share the middle line.
        std::vector<YPointF> curve;
        for (int x = 0; x < 190; x++)
            curve.push_back({700.0 + x, 75 - 50 * std::sin(x * 0.05) * std::exp(-x * 0.008)});
        drawer.DrawPolyline(curve, {120, 220, 140});
        for (YPointF& point : curve)
            point.y = 150 - point.y;
        drawer.DrawPolyline(curve, {220, 140, 120, 120});
    }

    void PaintTexts(YDrawer& drawer) {
        // The rows follow the line heights that the fonts report, so the bold, slanted and widened
        // samples land below the last size whatever those heights are.
        int y = 0;
        for (YFont& font : fonts_) {
            drawer.AlignedTextOut(&font, {10, y, 260, y + font.GetLineHeight()}, u"Threshold \u221218.5 dB",
                                  YTextFlags::SingleLine, kInk);
            y += font.GetLineHeight() + 2;
        }
        drawer.AlignedTextOut(&bold_, {10, y, 260, y + 20}, u"Bold", YTextFlags::SingleLine, kInk);
        drawer.AlignedTextOut(&slanted_, {70, y, 260, y + 20}, u"Slanted", YTextFlags::SingleLine, kInk);
        drawer.AlignedTextOut(&widened_, {150, y, 260, y + 20}, u"Widened", YTextFlags::SingleLine, kInk);

        const YTextFlags across[] = {YTextFlags::LeftTop, YTextFlags::Centre, YTextFlags::Right};
        const YTextFlags down[] = {YTextFlags::LeftTop, YTextFlags::Middle, YTextFlags::Bottom};
        // The column picks the flag across and the row the flag down: i = 5 gives the box {480,
        // 68, 570, 124} with Right | Middle.
        for (int i = 0; i < 9; i++) {
            const YRect box{280 + i % 3 * 100, 4 + i / 3 * 64, 370 + i % 3 * 100, 60 + i / 3 * 64};
            drawer.Rectangle(box, {255, 255, 255, 60});
            drawer.AlignedTextOut(&fonts_[2], box, u"Attack and release", across[i % 3] | down[i / 3], kInk);
        }
        const YRect column{600, 4, 889, 188};
        drawer.FillRectangle(column, {235, 235, 230});
        drawer.AlignedTextOut(&fonts_[2], {608, 10, 881, 180},
                              u"Every band follows its own level. When it rises above the threshold, the band becomes "
                              u"quieter by the ratio; when it falls below, the band returns to its old gain within the "
                              u"release time.\n\nShort times follow every beat, long ones only the course of the song.",
                              YTextFlags::Justify, {30, 34, 40});
    }

    void PaintPictures(YDrawer& drawer) {
        const YRect all = button_.GetBounds();
        // Both ends count, so 10 to 33 are the 24 pixels of the button. The next blit shows it
        // with opacity 100, and the stretch to 78 to 149 makes it three times as large.
        drawer.BitBlt({10, 10, 33, 33}, button_);
        drawer.BitBlt({44, 10, 67, 33}, button_, {}, 100);
        drawer.StretchBlt({78, 10, 149, 81}, button_, all);
        int left = 170;
        for (YBitmapFill fill :
             {YBitmapFill::Stretch, YBitmapFill::HPattern, YBitmapFill::VPattern, YBitmapFill::Pattern}) {
            drawer.DrawNinePatch({left, 10, left + 110, 60}, button_, all, {{8, 8}, fill, fill, fill});
            Label(drawer, {left, 64, left + 110, 80}, YEnumName(fill));
            left += 125;
        }
        using enum YPictureFlags;
        const YPictureFlags flags[] = {Left | Top, Top,    Right | Top, Left,      Middle,
                                       Right,      Bottom, FullWidth,   FullHeight};
        // These boxes are 61 pixels wide and high, larger than the button, so the alignment shows.
        // The box after the loop is just 15 wide, which tests centring a picture that does not
        // fit.
        for (int i = 0; i < 9; i++) {
            const YRect box{10 + i * 70, 100, 70 + i * 70, 160};
            drawer.Rectangle(box, {255, 255, 255, 60});
            drawer.AlignedBlt(box, button_, all, flags[i]);
        }
        drawer.AlignedBlt({650, 100, 664, 160}, button_, all, Middle);
        drawer.BitBlt({680, 10, 879, 79}, panel_);
        // The mask takes just the alpha of the button, which is then drawn in a single colour.
        // BuildRuns comes once the mask has its contents and before it is drawn.
        YAlphaMask mask;
        button_.ExtractAlphaMask(mask);
        mask.BuildRuns();
        drawer.AlphaMaskBlt({690, 100, 713, 123}, mask, {}, {230, 180, 80});
    }

    static constexpr YColor kInk{225, 228, 232};

    YFont fonts_[7];
    YFont bold_;
    YFont slanted_;
    YFont widened_;
    YBitmap button_{24, 24};
    // PaintPictures shows it unscaled at {680, 10, 879, 79}, which is 200 by 70 with both ends
    // included; the sizes have to change together.
    YBitmap panel_{200, 70};
};
