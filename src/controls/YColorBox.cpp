#include "controls/YColorBox.h"

YColorBox::YColorBox(YControl* parent, YString name, YContentDataRef content, bool stretches)
    : YControlContent(parent, std::move(name), std::move(content)) {
    SetControlType(YControlType::NoBackground);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    if (!stretches)
        placing.ratio.width = 0;
    ApplyStyleDefaultSize();
}

void YColorBox::SetColor(YStdColor color) {
    Change(color_, color);
    Change(ownColor_, YColor());
}

void YColorBox::SetShape(int cornerRadius, int inset) {
    Change(cornerRadius_, cornerRadius);
    Change(inset_, inset);
}

YSize YColorBox::MeasureContent() { return GetContent()->IsEmpty() ? YSize{1, 1} : YControlContent::MeasureContent(); }

void YColorBox::Paint(YDrawer& drawer) {
    SetContentInverted(false);  // a colour is shown as it is
    const YColor wanted = ownColor_.alpha ? ownColor_ : drawer.GetColor(color_);
    const YColor color = wanted.Faded(opacity_).Faded(drawer.GetStateMetric());
    YRect rect = GetClientRect();
    rect = {rect.left + inset_, rect.top + inset_, rect.right - inset_, rect.bottom - inset_};
    if (cornerRadius_)
        drawer.FillRoundRectangle(rect, cornerRadius_, color);
    else
        drawer.FillRectangle(rect, color);
    if (!GetContent()->IsEmpty())
        YControlContent::Paint(drawer);
}
