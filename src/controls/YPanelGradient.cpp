/*
 * Paints a vertical gradient with optional lines at its edges, and lets the static text draw
 * itself on top. Colours are kept as tints and resolved only while painting, so a tint without a
 * colour of its own follows the drawer's style. Setters go through Change, and a left press posts
 * a notification. The red and black variants fix their colours when they are constructed.
 */
#include "controls/YPanelGradient.h"

namespace {

YColor GetTint(const YDrawer& drawer, const YPanelGradient::Tint& tint) {
    // A colour of its own is taken as it is; brightness applies only to colours of the style.
    if (tint.own)
        return *tint.own;
    const YColor color = drawer.GetColor(tint.color);
    // Clamped because brightening can pass the range of a channel: 200 at 1.5 gives 300 and
    // becomes 255.
    const auto scale = [&](int channel) { return std::clamp(static_cast<int>(channel * tint.brightness), 0, 255); };
    return {scale(color.red), scale(color.green), scale(color.blue), color.alpha};
}

// The colours are always the same, so the text must stand out against them and not against the style's.
void UseOwnColors(YPanelGradient& panel, YColor top, YColor bottom, std::optional<int> border) {
    panel.SetColors({.own = top}, {.own = bottom});
    YContentData& content = panel.EditContent();
    content.ownTextColor = YColor(255, 255, 255);
    // Without a border the content keeps the one it has.
    if (border)
        content.borderX = content.borderY = border;
}

}  // namespace

YPanelGradient::YPanelGradient(YControl* parent, YString name, YContentDataRef content)
    : YStatic(parent, std::move(name), std::move(content)) {
    SetControlType(YControlType::NoBackground);
    placing.ratio = {100, 100};
}

void YPanelGradient::SetColors(const Tint& top, const Tint& bottom) {
    Change(top_, top);
    Change(bottom_, bottom);
}

void YPanelGradient::Paint(YDrawer& drawer) {
    YRect rect = GetClientRect();
    const auto line = [&](const std::optional<Tint>& tint, YPoint from, YPoint to) {
        // The result is the thickness that the line takes from the rectangle, 0 when there is
        // none.
        if (!tint)
            return 0;
        drawer.MoveTo(from);
        drawer.LineTo(to, GetTint(drawer, *tint));
        return 1;
    };
    // The order matters, since each line shrinks the rectangle for the next ones. The left line
    // gets the full height, and the top line then starts one pixel further right. What remains is
    // filled by the gradient, which therefore doesn't paint over the lines.
    rect.left += line(lines_.left, rect.TopLeft(), {rect.left, rect.bottom});
    rect.top += line(lines_.top, rect.TopLeft(), {rect.right, rect.top});
    rect.right -= line(lines_.right, {rect.right, rect.top}, {rect.right, rect.bottom});
    rect.bottom -= line(lines_.bottom, {rect.left, rect.bottom}, {rect.right, rect.bottom});
    drawer.FillRectangleGradient(rect, GetTint(drawer, top_).WithAlpha(255), GetTint(drawer, bottom_).WithAlpha(255),
                                 YGradient::Vertical);
    YStatic::Paint(drawer);
}

// The press stays unhandled, so that a window can be moved by the panel.
bool YPanelGradient::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind != YSystemEvent::Kind::LeftDown)
        return YStatic::ProcessSystemEvent(event);
    PostNotify();
    return false;
}

YPointerShape YPanelGradient::GetCursorAt(YPoint point) const {
    // The link pointer shows that a press does something, unless feedback is left to the parent.
    return options.leavesFeedbackToParent ? YStatic::GetCursorAt(point) : YPointerShape{YStdCursor::Link};
}

YPanelGradientRed::YPanelGradientRed(YControl* parent, YString name, YContentDataRef content)
    : YPanelGradient(parent, std::move(name), std::move(content)) {
    UseOwnColors(*this, {0x80, 0x20, 0x20}, {0x40, 0, 0}, 5);
}

YPanelGradientBlack::YPanelGradientBlack(YControl* parent, YString name, YContentDataRef content, bool hasWideBorder)
    : YPanelGradient(parent, std::move(name), std::move(content)) {
    UseOwnColors(*this, YColor::Grey(0x40), YColor::Grey(0), hasWideBorder ? std::optional(8) : std::nullopt);
}
