#pragma once

#include "graphics/YBlendRow.h"
#include "graphics/YPixelOp.h"
#include "graphics/YRect.h"

// What the drawing loops see of a picture. The clip rectangle lies inside the picture.
struct YRaster {
    YColor* pixels;
    int width;
    YRect clip;
    bool isSystem;

    YColor* Row(int y) const { return pixels + size_t(y) * width; }
};

// Puts a colour on pixels, wherever they are asked for; only those inside the clip rectangle change.
template <YColorOp op>
class YSolidPlotter {
public:
    YSolidPlotter(const YRaster& target, YColor color) : target_(target), pixelOp_{color} {}

    void Plot(int64_t x, int64_t y, int coverage) const {
        const YRect& clip = target_.clip;
        if (x >= clip.left && x <= clip.right && y >= clip.top && y <= clip.bottom)
            pixelOp_.Apply(target_.Row(static_cast<int>(y))[x], coverage);
    }

    // From the first to the last column and row, fully covered.
    void Fill(int64_t left, int64_t top, int64_t right, int64_t bottom) const {
        const YRect& clip = target_.clip;
        left = std::max<int64_t>(left, clip.left);
        right = std::min<int64_t>(right, clip.right);
        top = std::max<int64_t>(top, clip.top);
        bottom = std::min<int64_t>(bottom, clip.bottom);
        if (left > right)
            return;
        const int count = static_cast<int>(right - left + 1);
        for (int64_t y = top; y <= bottom; y++) {
            YColor* pixels = target_.Row(static_cast<int>(y)) + left;
            if constexpr (op == YColorOp::Alphablend)
                YAlphablendRow(pixels, pixelOp_.color, count);
            else
                for (int i = 0; i < count; i++)
                    pixelOp_.Apply(pixels[i], 255);
        }
    }

private:
    YRaster target_;
    YSolidPixelOp<op> pixelOp_;
};
