#include "style/YStyle.h"

#include "controls/YControl.h"

YSize YStyle::GetOuterSize(const YControl& control, YSize client) const {
    const YSize border = GetBorder(control);
    const int caption = GetCaptionHeight(control);
    return client + YSize{2 * border.width, (caption ? caption : border.height) + border.height};
}

int YStyle::AddBorder(const YControl& control, YAxis axis, int length) const {
    return length + 2 * GetBorder(control)[axis];
}

int YStyle::RemoveBorder(const YControl& control, YAxis axis, int length) const {
    return length - 2 * GetBorder(control)[axis];
}

bool YStyle::HitTestShape(const YControl& control, YPoint point) const {
    return control.GetVisibleRect().Contains(point);
}

bool YStyle::HitTestCaption(const YControl& control, YPoint point) const {
    const int caption = GetCaptionHeight(control);
    return point.y < (caption ? caption : GetBorder(control).height);
}
