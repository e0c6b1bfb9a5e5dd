/*
 * Derives buttons, presses and wheel steps from an event; the first nine kinds must stay three
 * groups in the order left, right, middle.
 */
#include "windows/YSystemEvent.h"

#include <cstdlib>

native::Button YSystemEvent::GetButton() const {
    static constexpr native::Button kButtons[] = {native::Button::Left, native::Button::Right, native::Button::Middle};
    return kButtons[static_cast<int>(kind) % 3];
}

YSystemEvent YSystemEvent::AsPress() const {
    YSystemEvent press = *this;
    // RightDoubleClick is 7, and 7 % 3 gives 1, RightDown.
    press.kind = static_cast<Kind>(static_cast<int>(kind) % 3);
    return press;
}

int YSystemEvent::GetWheelSteps() const {
    constexpr int kNotch = 120;
    // 240 gives 2, -30 gives -1, and 0 stays 0.
    return std::abs(wheel) >= kNotch ? wheel / kNotch : (wheel > 0) - (wheel < 0);
}
