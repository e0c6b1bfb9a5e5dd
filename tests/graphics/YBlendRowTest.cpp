/*
 * Compares the functions that blend a whole row with the operations for one pixel, which serve as
 * the reference. Both start from the same copy of the row below and must agree exactly, rounding
 * included, over a grid of opacities and colours.
 */
#include "graphics/YBlendRow.h"

#include "Pictures.h"
#include "graphics/YPixelOp.h"

// Rows of 11 pixels: eight at a time and the rest.
TEST(BlendRow, GivesWhatTheSamePixelsGiveOneByOne) {
    for (int opacity = 0; opacity <= 255; opacity += 5) {
        for (int value = 0; value <= 255; value += 3) {
            std::vector<YColor> source, below;
            for (int x = 0; x < 11; x++) {
                // Runs from 5 to 255 across the row. The channels below are scaled by it and so
                // stay at or under alpha, as premultiplied colours must.
                const int alpha = x * 25 + 5;
                source.push_back({value * alpha / 255, alpha, value / 2 * alpha / 255, alpha});
                below.push_back({255 - value, value, x * 20, value});
            }
            std::vector<YColor> premultiplied = below, straight = below, solid = below;
            YBlendPremultipliedRow(premultiplied.data(), source.data(), 11, opacity);
            YAlphablendRow(straight.data(), source.data(), 11, opacity);
            // The solid variant takes one colour for the row, here the one with alpha 80, and no
            // opacity.
            YAlphablendRow(solid.data(), source[3], 11);
            for (int x = 0; x < 11; x++) {
                YColor expected = below[x];
                YBlendPremultiplied(expected, source[x], opacity);
                ASSERT_EQ(premultiplied[x], expected) << source[x] << " at " << opacity;
                expected = below[x];
                YSourcePixelOp<YColorOp::Alphablend>{opacity}.Apply(expected, source[x]);
                ASSERT_EQ(straight[x], expected) << source[x] << " at " << opacity;
                expected = below[x];
                // A coverage of 255 stands for a fully covered pixel, which matches a row drawn
                // without a mask.
                YSolidPixelOp<YColorOp::Alphablend>{source[3]}.Apply(expected, 255);
                ASSERT_EQ(solid[x], expected) << source[3];
            }
        }
    }
}
