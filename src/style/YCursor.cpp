#include "style/YCursor.h"

void YCursor::SetImage(YBitmap image, YPoint hotSpot, int minimalAlpha) {
    image_ = std::move(image);
    hotSpot_ = hotSpot;
    minimalAlpha_ = minimalAlpha;
    attachments.Clear();
}
