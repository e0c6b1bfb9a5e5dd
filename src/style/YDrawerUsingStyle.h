#pragma once

#include "graphics/YDrawerToYBitmap.h"

class YControl;
class YStyle;

// A drawer that knows for which control it paints: it answers the icons, fonts, colours and lengths of the control's
// style in the control's draw state.
class YDrawerUsingStyle : public YDrawerToYBitmap {
public:
    YDrawerUsingStyle(YBitmap& bitmap, YControl& owner, const YStyle& style);

    const YBitmap* GetIcon(YStdIcon icon) const override;
    const YBitmap* GetBitmap(YStdBitmap bitmap) const override;
    YFont* GetFont(YStdFont font) const override;
    YColor GetColor(YStdColor color) const override;
    int GetMetric(YStdMetric metric) const override;
    int GetStateMetric() const override;
    int ScaleX(int length) const override;
    int ScaleY(int length) const override;
    YDrawState GetState() const override { return state_; }
    void SetState(YDrawState state) override { state_ = state; }

private:
    YControl& owner_;
    const YStyle& style_;
    YDrawState state_;
};
