#pragma once

#include "core/YString.h"

// File names of the system are bytes, UTF-8 by custom only. Bytes that aren't UTF-8 become lone surrogates, so every
// name that a listing shows can be opened again.
YString YPathFromBytes(std::string_view bytes);
std::string YPathToBytes(std::u16string_view path);
