#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <string_view>

namespace Vst3 {

// Copies as much of the text as fits, and clears the rest of the field: hosts compare whole records.
// Into a field of wider characters only ASCII may go.
template <class From, class To>
void CopyText(std::basic_string_view<From> text, std::span<To> field) {
    std::size_t length = std::min(text.size(), field.size() - 1);
    if constexpr (sizeof(From) == 2)  // never half a surrogate pair
        if (length > 0 && length < text.size() && (text[length - 1] & 0xFC00) == 0xD800)
            length--;
    std::copy_n(text.begin(), length, field.begin());
    std::fill(field.begin() + length, field.end(), To{});
}

}  // namespace Vst3
