#pragma once

#include <array>

#include "core/YException.h"

// Names of an enumeration whose values count from 0. It stands beside the enumeration:
//   template <> struct YEnumTable<YCheckBoxState> {
//       static constexpr std::u16string_view names[] = {u"off", u"on", u"grayed"};
//       static constexpr YCheckBoxState fallback = YCheckBoxState::Off;
//   };
// With a member `error` (u"Invalid … identifier to parse ({0}).") an unknown name raises in place of falling back.
template <class E>
struct YEnumTable;

template <class E>
concept YNamedEnum = requires {
    YEnumTable<E>::names;
};

template <YNamedEnum E>
inline constexpr int YEnumCount = static_cast<int>(std::size(YEnumTable<E>::names));

template <YNamedEnum E>
YString YEnumName(E value) {
    const int index = static_cast<int>(value);
    return index >= 0 && index < YEnumCount<E> ? YString::FromConstant(YEnumTable<E>::names[index]) : YString();
}

// Names match without regard to case; an empty text gives the fallback.
template <YNamedEnum E>
E YEnumParse(std::u16string_view text) {
    for (int i = 0; i < YEnumCount<E>; i++)
        if (YSameName(text, YEnumTable<E>::names[i]))
            return static_cast<E>(i);
    if constexpr (requires { YEnumTable<E>::error; })
        if (!text.empty())
            YRaise(YEnumTable<E>::error, text);
    return YEnumTable<E>::fallback;
}
