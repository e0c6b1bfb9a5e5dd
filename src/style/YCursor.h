#pragma once

#include "core/YObjectSlots8.h"
#include "graphics/YBitmap.h"

// A picture of the mouse pointer. The window system keeps what it makes of it among the attachments.
class YCursor : public YObject {
public:
    void SetImage(YBitmap image, YPoint hotSpot, int minimalAlpha);  // and forgets what was made of the old one
    const YBitmap& GetImage() const { return image_; }
    YPoint GetHotSpot() const { return hotSpot_; }
    int GetMinimalAlpha() const { return minimalAlpha_; }  // pixels below it are transparent, the others opaque

    mutable YObjectSlots8 attachments;

private:
    YBitmap image_;
    YPoint hotSpot_;
    int minimalAlpha_ = 50;
};
