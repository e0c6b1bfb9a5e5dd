#pragma once

#include <cmath>
#include <concepts>

#include "core/YStringFormatRef.h"
#include "core/YStringScanRef.h"

// A pair of numbers that belong together: a size, a place, a direction.
template <class T>
struct YVector2DT {
    T x{};
    T y{};

    bool operator==(const YVector2DT&) const = default;

    YString ToText() const { return YFormat(u"{0;.6},{1;.6}", x, y); }
    // Reads "x,y" and "x;y"; what is missing is 0.
    static YVector2DT Parse(const YString& text) {
        YVector2DT vector;
        if (!vector.Scan(u"{0},{1}", text))
            vector.Scan(u"{0};{1}", text);
        return vector;
    }
    YVector2DT Normalized() const  // of length 1; the zero vector stays
        requires std::floating_point<T> {
        const T length = std::hypot(x, y);
        return length > 0 ? YVector2DT{x / length, y / length} : *this;
    }

private:
    bool Scan(std::u16string_view format, const YString& text) {
        YStringScanRef scan(format, text);
        if constexpr (std::integral<T>)
            scan.ReadInt32(x).ReadInt32(y);
        else
            scan.ReadDouble(x).ReadDouble(y);
        return scan.GetPlaceholdersMet() == 2;
    }
};
