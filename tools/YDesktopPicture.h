#pragma once

#include "graphics/YBitmap.h"
#include "platform/window/MemoryBackend.h"

// Writes a part of the screen as its user sees it, with everything that is open, into a PNG file.
inline void YSaveDesktopPicture(const native::MemoryBackend& desktop, const YRect& part, const YString& path) {
    const native::MemoryBackend::Picture picture = desktop.DesktopPicture();
    YBitmap bitmap;
    bitmap.Create(part.Width(), part.Height());
    for (int y = 0; y < part.Height(); y++)
        for (int x = 0; x < part.Width(); x++) {
            const uint32_t pixel = picture.At(part.left + x, part.top + y);
            bitmap.GetRow(y)[x] = YColor(pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255);
        }
    bitmap.SavePNGFile(path);
}
