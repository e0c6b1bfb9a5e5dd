#pragma once

#include <gtest/gtest.h>

#include <vector>

#include "graphics/YDrawerToYBitmap.h"

inline std::ostream& operator<<(std::ostream& out, YColor c) {
    return out << '{' << int(c.red) << ", " << int(c.green) << ", " << int(c.blue) << ", " << int(c.alpha) << '}';
}
inline std::ostream& operator<<(std::ostream& out, const YRect& r) {
    return out << '(' << r.left << ", " << r.top << ", " << r.right << ", " << r.bottom << ')';
}
inline std::ostream& operator<<(std::ostream& out, YColorOp op) { return out << "operation " << int(op); }

inline const YColor kWhite = YColor::Grey(255);
inline const YColor kBlack = YColor::Grey(0);

inline std::vector<YColorOp> AllColorOps() {
    std::vector<YColorOp> ops;
    for (int i = 1; i < YEnumCount<YColorOp>; i++)
        ops.push_back(YColorOp(i));
    return ops;
}

inline YBitmap Filled(int width, int height, YColor color, YBitmap::Kind kind = YBitmap::Kind::Plain) {
    YBitmap bitmap(width, height, kind);
    bitmap.Fill(color);
    return bitmap;
}

// A picture whose pixels all differ from their neighbours.
inline YBitmap Patterned(int width, int height) {
    YBitmap bitmap(width, height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            bitmap.GetRow(y)[x] = {x * 9 + 5, y * 13 + 7, x * y + 3, 255 - x - y};
    return bitmap;
}

// With the operation Copy and an opaque colour, the alpha of a drawn pixel is how much of it the shape covers.
// Each row is written as numbers with blanks between them; '.' is a pixel that was not drawn.
template <class Draw>
std::vector<std::string> Coverages(int width, int height, Draw draw) {
    const YColor untouched(1, 2, 3, 4);
    YBitmap bitmap = Filled(width, height, untouched);
    YDrawerToYBitmap drawer(bitmap);
    draw(static_cast<YDrawer&>(drawer), YColor(9, 9, 9), YColorOp::Copy);
    std::vector<std::string> rows;
    for (int y = 0; y < height; y++) {
        std::string row;
        for (int x = 0; x < width; x++) {
            const YColor pixel = bitmap.GetRow(y)[x];
            row += x ? " " : "";
            row += pixel == untouched ? "." : std::to_string(pixel.alpha);
        }
        rows.push_back(row);
    }
    return rows;
}
