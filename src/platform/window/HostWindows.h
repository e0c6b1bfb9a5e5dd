#pragma once

#include <cstdint>

#include "platform/window/Message.h"

namespace native {

// For hosts that leave their windows as they are when an editor wishes another size. Resizes them by as much as the
// editor, from its parent up to the one that the user moves. Answers false, and changes nothing, when one of them can't
// have that size or shows more than the editor. Throws std::runtime_error when there is no display.
bool ResizeHostWindows(std::uintptr_t parent, Point before, Point wish);

}  // namespace native
