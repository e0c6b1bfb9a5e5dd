#pragma once

#include <memory>

#include "graphics/YAlphaMask.h"

class YStyle;

enum class YKeyPicture { Keyboard, Enter, Backspace };

// The pictures on the keys of the screen, and on the button that opens them, at the size of the style.
std::shared_ptr<const YAlphaMask> YMakeKeyPicture(YKeyPicture picture, const YStyle& style);
