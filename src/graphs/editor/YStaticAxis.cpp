/*
 * Draws an axis scale on its own through a renderer that it doesn't own, and draws nothing without
 * one. A square area counts as vertical.
 */
#include "graphs/editor/YStaticAxis.h"

YStaticAxis::YStaticAxis(YControl* parent, YString name, const YAxisRenderer* renderer)
    : YControl(parent, std::move(name)), renderer_(renderer) {
    SetControlType(YControlType::Static);
    SetFont(YStdFont::Small);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    placing.minimalClientSize = {12, 12};
    ApplyStyleDefaultSize();
}

void YStaticAxis::Paint(YDrawer& drawer) {
    const YRect rect = GetClientRect();
    if (renderer_)
        renderer_->Paint(drawer, rect, rect.Height() < rect.Width() ? YAxis::X : YAxis::Y, axisStyle);
}
