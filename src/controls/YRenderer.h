#pragma once

#include <memory>

#include "graphics/YDrawer.h"

class YControl;

// Keeps what controls have painted, and paints them anew where they changed. Belongs to a style. GUI thread.
class YRenderer : public YObject {
public:
    // Paints the part of the control into the image of its window: first what lies below it, then its background, and
    // then its content unless it is collapsed.
    virtual void PaintControl(YControl& control, const YRect& part) = 0;

    // For measuring outside a paint pass: it answers fonts, colours and lengths and draws nowhere.
    virtual std::unique_ptr<YDrawer> LendDrawer(YControl& control) = 0;

    // Drops what is kept for the control, because it was hidden or gets another style.
    virtual void ReleaseControl(YControl& control) = 0;
};
