#include "style/YStyleImageSet.h"

#include "graphics/YClipGuard.h"

namespace {

uint8_t Multiply(uint8_t a, uint8_t b) { return static_cast<uint8_t>(((a + 1) * b) >> 8); }

// The colour in the middle of a shaded rectangle.
YColor Shade(YColor color, int strength) {
    const int largest = color.Largest();
    const auto value = static_cast<uint8_t>(largest >= 128 ? largest - strength : largest + strength);
    if (largest == 0)
        return YColor::Grey(value, color.alpha);
    return {color.red * value / largest, color.green * value / largest, color.blue * value / largest, color.alpha};
}

}  // namespace

const YStyleImageLayer* YStyleImageState::FindLayer(const YRect& rect) const {
    const auto fits = [&](const YStyleImageLayer& layer) {
        return layer.least.width <= rect.Width() && layer.least.height <= rect.Height();
    };
    const auto found = std::ranges::find_if(layers, fits);
    return found != layers.end() ? &*found : nullptr;
}

void YStyleImageState::Paint(YDrawer& drawer, const YRect& rect, uint8_t stateOpacity) const {
    if (const YStyleImageLayer* layer = FindLayer(rect))
        drawer.DrawNinePatch(rect, *layer->bitmap, layer->bitmap->GetBounds(), layer->patch,
                             Multiply(opacity, stateOpacity), op);
    PaintRectangle(
        drawer,
        {rect.left + inset.width, rect.top + inset.height, rect.right - inset.width, rect.bottom - inset.height},
        stateOpacity);
}

void YStyleImageState::PaintInMiddle(YDrawer& drawer, const YRect& rect, uint8_t stateOpacity) const {
    if (const YStyleImageLayer* layer = FindLayer(rect))
        drawer.AlignedBlt(rect, *layer->bitmap, layer->bitmap->GetBounds(), YPictureFlags::Middle,
                          Multiply(opacity, stateOpacity), op);
    PaintRectangle(drawer, rect, stateOpacity);
}

void YStyleImageState::PaintAtTop(YDrawer& drawer, const YRect& rect, uint8_t stateOpacity) const {
    const YClipGuard clip(drawer, rect);
    Paint(drawer, {rect.left, rect.top, rect.right, rect.top + size.height - 1}, stateOpacity);
}

void YStyleImageState::PaintRectangle(YDrawer& drawer, const YRect& rect, uint8_t stateOpacity) const {
    if (rect.IsEmpty())
        return;
    const YColor filling = fill.Faded(stateOpacity), line = outline.Faded(stateOpacity);
    if (fill.alpha > 0) {
        if (cornerRadius > 0)
            drawer.FillRoundRectangle(rect, cornerRadius, filling, op);
        else if (gradient == 0)
            drawer.FillRectangle(rect, filling, op);
        else
            drawer.FillRectangleGradientMirrored(rect, filling, Shade(filling, gradient), YGradient::Vertical, op);
    }
    if (outline.alpha > 0)
        drawer.DrawFrame(rect, cornerRadius, line, op);
}

YSize YStyleImageState::GetMinimalSize() const {
    if (layers.empty())
        return size;
    if (!minimalSizeByCorners)
        return {layers.back().bitmap->GetWidth(), layers.back().bitmap->GetHeight()};
    YSize largest;
    for (const YStyleImageLayer& layer : layers)
        largest = largest.Raised(layer.least);
    return largest;
}

const YStyleImageState& YStyleImageSet::SelectImage(YDrawState state) const {
    static const YStyleImageState kNothing;
    const auto choose = [&](std::initializer_list<const State*> wanted) -> const YStyleImageState& {
        for (const State* candidate : wanted)
            if (candidate->image)
                return *candidate->image;
        return kNothing;
    };
    if (!state.enabled)
        return choose({&disabled, &normal});
    const State kMissing;
    return choose({state.focused && state.clicked ? &focusedClicked : &kMissing,
                   state.clicked && state.highlighted ? &clickedHighlighted : &kMissing,
                   state.clicked ? &clicked : &kMissing,
                   state.focused && state.highlighted ? &focusedHighlighted : &kMissing,
                   state.focused ? &focused : &kMissing, state.highlighted ? &highlighted : &kMissing, &normal});
}

uint8_t YStyleImageSet::SelectOpacity(YDrawState state) const {
    if (!state.enabled)
        return disabled.opacity;
    if (state.clicked)
        return (state.highlighted ? clickedHighlighted : clicked).opacity;
    if (state.focused)
        return (state.highlighted ? focusedHighlighted : focused).opacity;
    return (state.highlighted ? highlighted : normal).opacity;
}
