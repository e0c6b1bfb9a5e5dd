#include "style/YDrawerUsingStyle.h"

#include "controls/YControl.h"
#include "style/YStyle.h"

YDrawerUsingStyle::YDrawerUsingStyle(YBitmap& bitmap, YControl& owner, const YStyle& style)
    : YDrawerToYBitmap(bitmap), owner_(owner), style_(style), state_(owner.GetDrawState()) {
    if (owner.options.textShadow)
        SetTextShadow(style.GetTextShadowAlpha(owner));
}

const YBitmap* YDrawerUsingStyle::GetIcon(YStdIcon icon) const { return style_.GetIcon(icon); }
const YBitmap* YDrawerUsingStyle::GetBitmap(YStdBitmap bitmap) const { return style_.GetBitmap(bitmap); }
YFont* YDrawerUsingStyle::GetFont(YStdFont font) const {
    return style_.GetFont(static_cast<int>(font) < 0 ? owner_.GetFont() : font);
}
YColor YDrawerUsingStyle::GetColor(YStdColor color) const { return style_.GetColor(color, owner_, state_); }
int YDrawerUsingStyle::GetMetric(YStdMetric metric) const { return style_.GetMetric(metric); }
int YDrawerUsingStyle::GetStateMetric() const {
    return style_.GetMetric(state_.enabled ? YStdMetric::AlphaEnabled : YStdMetric::AlphaDisabled);
}
int YDrawerUsingStyle::ScaleX(int length) const { return style_.ScaleX(length); }
int YDrawerUsingStyle::ScaleY(int length) const { return style_.ScaleY(length); }
