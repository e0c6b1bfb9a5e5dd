#pragma once

#include "platform/window/Keys.h"
#include "windows/YSystemEvent.h"

// In a row of items Left and Right select the one beside. Answers whether the event is about these keys.
template <class Row>
bool YSelectByKeys(Row& row, const YSystemEvent& event) {
    const int step = event.key == native::kLeft ? -1 : event.key == native::kRight ? 1 : 0;
    const bool isDown = event.kind == YSystemEvent::Kind::KeyDown;
    if (!step || (!isDown && event.kind != YSystemEvent::Kind::KeyUp))
        return false;
    if (isDown)
        row.Select(row.GetSelected() + step);
    return true;
}
