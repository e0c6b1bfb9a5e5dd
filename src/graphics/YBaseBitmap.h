#pragma once

#include "core/YObjectSlots8.h"
#include "graphics/YRect.h"

// What pictures and masks share: a size. 0 x 0 is a picture without pixels.
class YBaseBitmap : public YObject {
public:
    static constexpr int64_t kMaxPixels = 64 * 1000 * 1000;  // larger pictures are refused

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    bool IsEmpty() const { return width_ == 0; }
    YRect GetBounds() const { return YRect::OfSize(width_, height_); }

    YObjectSlots8 attachments;  // whatever others hang on it; a copy begins with none

protected:
    // Answers the number of pixels, 0 for a size that leaves the picture empty. Raises above kMaxPixels.
    static size_t CountPixels(int width, int height);

    int width_ = 0;
    int height_ = 0;
};
