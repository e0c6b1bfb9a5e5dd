#pragma once

#include <cstdint>

// Where a text stands in its rectangle: at the left and the top without any flag.
enum class YTextFlags : uint8_t {
    LeftTop = 0,
    Centre = 1,
    Right = 2,
    Justify = 3,  // lines that wrapped reach from edge to edge
    Bottom = 4,
    Middle = 8,
    SingleLine = 16,  // no wrapping, nothing after the first line feed
};
constexpr YTextFlags operator|(YTextFlags a, YTextFlags b) { return YTextFlags(int(a) | int(b)); }
constexpr bool operator&(YTextFlags a, YTextFlags b) { return (int(a) & int(b)) != 0; }
