/*
 * Shows a value as a share of its range, with the rounded percentage as centred text. Both the
 * text and the choice of what to repaint go through ToFraction and ToPercent, so they agree on
 * when the text changes.
 */
#include "controls/YProgressBar.h"

#include <cmath>

namespace {

// Rounds halves up, so 0.125 gives 13, and keeps values outside the range at 0 or 100.
int ToPercent(double fraction) { return static_cast<int>(std::floor(std::clamp(fraction, 0.0, 1.0) * 100 + 0.5)); }

}  // namespace

YProgressBar::YProgressBar(YControl* parent, YString name, double minimum, double maximum)
    : YControl(parent, std::move(name)), minimum_(minimum), maximum_(maximum), value_(minimum) {
    SetControlType(YControlType::ProgressBar);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    placing.ratio.height = 0;
    ApplyStyleDefaultSize();
}

double YProgressBar::ToFraction(double value) const {
    // Equal ends would divide by zero. A range that runs downwards works too: from 100 to 0, the
    // value 25 gives 0.75.
    return minimum_ == maximum_ ? 1 : (value - minimum_) / (maximum_ - minimum_);
}

void YProgressBar::SetRange(double minimum, double maximum) {
    Change(minimum_, minimum);
    Change(maximum_, maximum);
}

// A value that changes all the time repaints no more than it must: the strip between both ends of the bar, and
// everything when the text changes.
void YProgressBar::SetValue(double value) {
    const YWindowWriter lock(*this);
    if (value == value_ || !std::isfinite(value))
        return;
    // The old progress must be taken before value_ is overwritten.
    const double before = GetProgress(), now = ToFraction(value);
    value_ = value;
    if (ToPercent(before) != ToPercent(now))
        return Invalidate();
    const YSize size = GetSize();
    const auto placeOf = [&](double fraction) {
        return static_cast<int>((size.width - 1) * std::clamp(fraction, 0.0, 1.0));
    };
    // With a width of 401 and a range of 0 to 1000, going from 500 to 504 keeps the text at 50%
    // and repaints only from 200 to 201.
    const int from = placeOf(before), to = placeOf(now);
    InvalidateRect({std::min(from, to), 0, std::max(from, to), size.height - 1});
}

void YProgressBar::Paint(YDrawer& drawer) {
    const YString text = YFormat(u"{0}%", ToPercent(GetProgress()));
    YContentDataRef::FromText(text, YContentDataRef::kLine | YTextFlags::Centre)->Paint(drawer, GetRect());
}

void YProgressBar::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    const YWindowWriter lock(*this);
    minimum_ = item.GetAttributeDouble(u"mmin", minimum_);
    maximum_ = item.GetAttributeDouble(u"mmax", maximum_);
    // Read after the minimum, which is the value when none is given.
    value_ = item.GetAttributeDouble(u"value", minimum_);
    Invalidate();
}
