#pragma once

#include "controls/YRenderer.h"
#include "graphics/YBitmap.h"

// Gives each painted control a picture of its own, so that a control can be painted again without those below it.
class YRenderer_YBitmap : public YRenderer {
public:
    void PaintControl(YControl& control, const YRect& part) override;
    std::unique_ptr<YDrawer> LendDrawer(YControl& control) override;
    void ReleaseControl(YControl& control) override;

    // What the control showed when it was last painted; null when it never was.
    static YBitmap* GetLayer(const YControl& control);

private:
    YBitmap nothing_;  // below lent drawers
};
