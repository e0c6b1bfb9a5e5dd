#pragma once

#include "core/YString.h"

// Everything but ASCII letters and digits becomes %XX, byte by byte of the UTF-8 text, except what is to stay.
YString YURLEncode(std::u16string_view text, std::u16string_view stays = {});
// Blanks, control characters and what is no ASCII become %XX; "/a/b?c=d" stays.
YString YURLEncodePath(std::u16string_view path);

// The parts of an address such as "http://host:8080/folder/page?a=b".
struct YURLParts {
    YString host;
    YString path = u"/";
    uint16_t port = 80;

    bool operator==(const YURLParts&) const = default;
};

// Raises for any other protocol, which must not be spoken to in the clear, and for blanks and control characters.
YURLParts YSplitURL(const YString& url);
