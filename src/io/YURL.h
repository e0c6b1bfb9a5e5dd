#pragma once

#include "core/YString.h"

// Everything but ASCII letters and digits becomes %XX, byte by byte of the UTF-8 text, except what is to stay.
YString YURLEncode(std::u16string_view text, std::u16string_view stays = {});
