#pragma once

#include <span>

#include "controls/YContentData.h"

class YControl;

// Colours side by side in a small picture, as menus and lists of the control show them.
YContentDataRef YMakeColorPicture(std::span<const YColor> colors, const YControl& shownBy);
