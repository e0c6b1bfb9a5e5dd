#pragma once

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "windows/YSystemEvent.h"

// Scrolling and zooming by the wheel bring other things under the pointer. Those would be changed by the next notch,
// without an undo: so the wheel goes on with what it began until the pointer moves away or presses.
class YWheelHold {
public:
    // For everything that the control hears.
    void Follow(const YSystemEvent& event) {
        constexpr int kTremor = 4;  // pixels
        const YPoint way = event.IsMouse() ? event.point - place_.value_or(event.point) : YPoint{};
        const bool isAway =
            event.kind == YSystemEvent::Kind::MouseLeave || std::max(std::abs(way.x), std::abs(way.y)) > kTremor;
        if (event.IsPress() || event.IsDoubleClick() || isAway)
            place_.reset();
    }
    void Begin(const YSystemEvent& notch) { place_ = notch.point; }  // also when it goes on
    bool GoesOn(const YSystemEvent& event) const { return place_ && event.kind == YSystemEvent::Kind::MouseWheel; }

private:
    std::optional<YPoint> place_;  // of the last notch
};
