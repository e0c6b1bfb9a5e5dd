/*
 * Keeps a view, given by a start and a page, inside a range. Buttons, the scroll bar and callers
 * all come down to SetView or SetRange, which store what they are given and leave it to Update to
 * force it into the range. Update then brings the bar, the buttons and the shared values in line,
 * and tells others if asked. Code that changes the range or the view must therefore end in Update.
 */
#include "controls/YZoomer.h"

#include <cmath>

namespace {

constexpr double kZoomStep = 0.8;     // a page against the one before
constexpr double kScrollStep = 0.15;  // of a page
constexpr int kBarValues = 1 << 30;   // into which the scroll bar divides the range

}  // namespace

YZoomer::YZoomer(YControl* parent, YString name, YAxis axis, double minimum, double maximum, YZoomButtons buttons,
                 double minimalPage)
    : YControl(parent, std::move(name)),
      minimum_(minimum),
      maximum_(maximum),
      minimalPage_(minimalPage),
      start_(minimum),
      page_(maximum - minimum) {
    SetControlType(YControlType::Empty);
    options.tabStop = false;
    ApplyStyleDefaultSize();
    Build(axis, buttons);
}

// Runs again when LoadFromXml changes the axis, so it sets all four child pointers anew, unwanted
// ones to null. The bar comes first because AddButton asks it for the axis.
void YZoomer::Build(YAxis axis, YZoomButtons buttons) {
    bar_ = &AddChild<YScrollBar>(u"ScrollBar", axis);
    bar_->placing.alignment = {YAlign::Centre, YAlign::Centre};
    bar_->options.savesState = false;
    bar_->onNotify.AddHandler(this, [this](const YOnNotifyParams&) { ScrollByBar(); });
    SetClientControl(bar_);
    showAll_ = buttons.showAll ? &AddButton(u"ZoomDefault", YStdIcon::ZoomDefault, &YZoomer::ShowAll) : nullptr;
    zoomOut_ = buttons.zoomOut ? &AddButton(u"ZoomOut", YStdIcon::ZoomOut, &YZoomer::ZoomOut) : nullptr;
    zoomIn_ = buttons.zoomIn ? &AddButton(u"ZoomIn", YStdIcon::ZoomIn, &YZoomer::ZoomIn) : nullptr;
    Update(false);
}

// The click passes true to act, so what the user does is notified, while calls from code are
// silent by default.
YButton& YZoomer::AddButton(const YString& name, YStdIcon icon, void (YZoomer::*act)(bool)) {
    constexpr int kBorder = 1, kOpacity = 170;  // a dozen of them must not shout
    YContentDataRef content = YContentDataRef::FromPicture(icon);
    content.Edit().borderX = content.Edit().borderY = kBorder;
    content.Edit().pictureOpacity = kOpacity;
    auto& button =
        AddChild<YButton>(name, std::move(content), [this, act](const YOnClickParams&) { (this->*act)(true); });
    button.SetControlType(YControlType::NoBackground);
    button.ApplyStyleDefaultSize();
    button.options.tabStop = false;
    button.options.usesParentHelp = true;
    button.placing.alignment = {YAlign::Centre, YAlign::Centre};
    AddLayout<YScrollBarLayout>(bar_->GetAxis() == YAxis::X ? YSide::Right : YSide::Bottom).Add(button);
    return button;
}

void YZoomer::SetRange(double minimum, double maximum, double start, double page, bool notify) {
    const YWindowWriter lock(*this);
    minimum_ = minimum;
    maximum_ = maximum;
    start_ = start;
    page_ = page;
    Update(notify);
}

void YZoomer::SetView(double start, double page, bool notify) {
    const YWindowWriter lock(*this);
    if (start == start_ && page == page_)
        return;
    start_ = start;
    page_ = page;
    Update(notify);
}

// The minimum wins over the range: with a range of 0.05 and a minimal page of 0.1 the page is 0.1,
// and Update then starts it at minimum_.
double YZoomer::FitPage(double page) const { return std::max(minimalPage_, std::min(page, maximum_ - minimum_)); }

void YZoomer::ZoomTo(double page, double place, bool notify) {
    page = FitPage(page);
    if (page_ > 0)
        SetView(place - (place - start_) * page / page_, page, notify);
}

void YZoomer::ZoomInAt(double place, bool notify) { ZoomTo(page_ * kZoomStep, place, notify); }
void YZoomer::ZoomOutAt(double place, bool notify) { ZoomTo(page_ / kZoomStep, place, notify); }

void YZoomer::ShowFraction(double fraction, bool notify) {
    ZoomTo((maximum_ - minimum_) * fraction, GetCentre(), notify);
}

void YZoomer::ScrollByBar() {
    // Multiplying before dividing keeps this in floating point: in a range from 0 to 10, position
    // 1 << 29 gives 5.
    SetView(minimum_ + (maximum_ - minimum_) * bar_->GetPosition() / kBarValues, page_, true);
}

void YZoomer::Update(bool notify) {
    const YWindowWriter lock(*this);
    const double range = maximum_ - minimum_;
    page_ = FitPage(page_);
    start_ = std::max(minimum_, std::min(start_, maximum_ - page_));

    const double scale = range > 0 ? kBarValues / range : 0;
    // At least 1, also for an empty range, where scale is 0. In a range from 0 to 1, a page of
    // 0.25 and a start of 0.5 give the bar page 1 << 28 and position 1 << 29.
    const double page = std::clamp(std::round(page_ * scale), 1.0, double{kBarValues});
    bar_->SetRange({0, kBarValues - 1, static_cast<int>(page)}, static_cast<int>((start_ - minimum_) * scale));
    bar_->step = static_cast<int>(kScrollStep * page);
    if (zoomIn_)
        zoomIn_->SetEnabled(page_ > minimalPage_);
    for (YButton* button : {zoomOut_, showAll_})
        if (button)
            button->SetEnabled(page_ < range);

    shownStart.Set(start_);
    shownEnd.Set(GetEnd());
    if (!notify)
        return;
    PostNotify();
    if (zoomed)
        zoomed->Invalidate();
}

bool YZoomer::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::SaveState(item);
    item.SetAttributeDouble(u"mmin", minimum_);
    item.SetAttributeDouble(u"mmax", maximum_);
    item.SetAttributeDouble(u"pos", start_);
    item.SetAttributeDouble(u"pagesize", page_);
    return true;
}

void YZoomer::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    const double minimum = item.GetAttributeDouble(u"mmin", minimum_),
                 maximum = item.GetAttributeDouble(u"mmax", maximum_);
    // An empty or reversed range is ignored together with its view, and the present one stays.
    if (minimum < maximum)
        SetRange(minimum, maximum, item.GetAttributeDouble(u"pos", start_),
                 item.GetAttributeDouble(u"pagesize", page_));
}

void YZoomer::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    const YAxis axis = item.GetAttributeInt(u"vertical", bar_->GetAxis() == YAxis::Y) != 0 ? YAxis::Y : YAxis::X;
    if (axis != bar_->GetAxis()) {
        // From here until Build has run, the pointers to the bar and the buttons are stale. Build
        // adds all three buttons.
        DeleteChildren();
        Build(axis, {});
    }
    // Must come before SetRange, whose Update fits the page to it.
    minimalPage_ = item.GetAttributeDouble(u"minpagesize", minimalPage_);
    SetRange(item.GetAttributeDouble(u"mmin", minimum_), item.GetAttributeDouble(u"mmax", maximum_),
             item.GetAttributeDouble(u"position", start_), item.GetAttributeDouble(u"pagesize", page_));
}
