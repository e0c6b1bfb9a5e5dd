#include "style/YBaseStyle.h"

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"

namespace {

// An index from outside that the table lacks gives its first entry.
template <class Table, class E>
auto& At(Table& table, E index) {
    const auto i = static_cast<size_t>(index);
    return table[i < table.size() ? i : 0];
}

}  // namespace

const YBitmap* YBaseStyle::GetIcon(YStdIcon icon) const { return &At(definition_->icons, icon); }
const YBitmap* YBaseStyle::GetBitmap(YStdBitmap bitmap) const { return &At(definition_->bitmaps, bitmap); }
YFont* YBaseStyle::GetFont(YStdFont font) const { return &At(definition_->fonts, font); }
const YCursor* YBaseStyle::GetCursor(YStdCursor cursor) const { return &At(definition_->cursors, cursor); }
YColor YBaseStyle::GetColor(YStdColor color) const { return At(definition_->colors, color); }

int YBaseStyle::GetMetric(YStdMetric metric) const {
    const auto index = static_cast<size_t>(metric);
    return index < definition_->metrics.size() ? definition_->metrics[index] : 0;
}

const YStyleDefinition::Type& YBaseStyle::TypeOf(const YControl& control) const {
    return definition_->TypeOf(control.GetControlType());
}

uint8_t YBaseStyle::GetTextShadowAlpha(const YControl& control) const { return TypeOf(control).textShadow; }
int YBaseStyle::ScaleX(int length) const { return static_cast<int>(length * definition_->settings.scaleX); }
int YBaseStyle::ScaleY(int length) const { return static_cast<int>(length * definition_->settings.scaleY); }

uint8_t YBaseStyle::FadeByState(uint8_t alpha, YDrawState state) const {
    float opacity = state.enabled ? 1 : definition_->disabledOpacity;
    if (state.focused)
        opacity *= definition_->focusedOpacity;
    if (state.highlighted)
        opacity *= definition_->highlightedOpacity;
    if (state.clicked)
        opacity *= definition_->clickedOpacity;
    return static_cast<uint8_t>(std::clamp(opacity * static_cast<float>(alpha), 0.0f, 255.0f));
}

YColor YBaseStyle::GetColor(YStdColor name, const YControl& control, YDrawState state) const {
    YColor color = GetColor(name);
    color.alpha = FadeByState(color.alpha, state);
    const bool isInverted = control.options.invertedLook != control.IsContentInverted();
    YHSV hsv = color.ToHSV();
    const bool isHue = name == YStdColor::Red || name == YStdColor::Green || name == YStdColor::Blue;
    if (isHue) {  // follows the brightness of the text, to stand out as much as it does
        const int text = GetColor(YStdColor::Text).Largest();
        hsv.value = static_cast<uint8_t>(2 * hsv.value / 3 + (isInverted ? 255 - text : text) / 3);
    } else if (isInverted) {
        hsv.value = static_cast<uint8_t>(255 - hsv.value);
    } else {
        return color;
    }
    color.FromHSV(hsv);
    return color;
}

YSize YBaseStyle::GetBorder(const YControl& control) const {
    if (control.IsTopLevel() && control.GetWindowOptions().thinBorder)
        return {GetMetric(YStdMetric::WindowBorderSizeX), GetMetric(YStdMetric::WindowBorderSizeY)};
    if (control.IsTopLevel() && control.GetControlType() == YControlType::Window && control.GetWindowRecord().owner)
        return definition_->dialogBorder;
    return TypeOf(control).border;
}

YSize YBaseStyle::GetTypeMinimalSize(const YControl& control) const {
    return TypeOf(control).minimalSize - 2 * GetBorder(control);
}

YSize YBaseStyle::GetTypeDefaultSize(const YControl& control) const {
    return TypeOf(control).defaultSize.Raised(TypeOf(control).minimalSize);
}

void YBaseStyle::PrepareControl(YControl& control) {
    const YControl* deciding = &control;
    while (deciding && TypeOf(*deciding).invert != 0 && TypeOf(*deciding).invert != 1)
        deciding = deciding->GetParent();
    control.SetContentInverted(deciding && TypeOf(*deciding).invert == 1);
}
