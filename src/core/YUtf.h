#pragma once

#include <string>
#include <string_view>

// Text from outside and back. A broken sequence becomes U+FFFD, one for each byte that leads nowhere; so does a
// surrogate without its partner on the way out.
std::u16string YUtf16FromUtf8(std::string_view utf8);
std::string YUtf8FromUtf16(std::u16string_view text);
