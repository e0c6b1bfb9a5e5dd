/*
 * Keeps a row of items with one selected index and draws them in even shares of the control's
 * length. A click, an arrow key or a restored state ends in Store, which limits the index, keeps
 * it in selected_ and hands it to the held value. Select and the click handler then notify, while
 * restoring does not. Actualise goes the other way and takes the index from the value, so a change
 * made there shows at the next UpdateVisibleRect. Painting and hit testing both rest on
 * GetItemRect.
 */
#include "controls/YSelector.h"

#include "controls/YRenderer.h"
#include "controls/YSelectByKeys.h"
#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

namespace {

// A little darker, or lighter when the colour is dark.
YColor Contrasted(YColor color) {
    constexpr int kStep = 40;
    const int largest = color.Largest(), wanted = largest >= 128 ? largest - kStep : largest + kStep;
    // Black has no channel to scale and would divide by zero below, so it becomes a grey of 40.
    if (largest == 0)
        return YColor::Grey(wanted, color.alpha);
    // One factor for the three channels keeps the hue: of 200, 100, 50 the largest goes to 160,
    // and the result is 160, 80, 40.
    const auto scale = [&](int channel) { return channel * wanted / largest; };
    return {scale(color.red), scale(color.green), scale(color.blue), color.alpha};
}

}  // namespace

YSelector::YSelector(YControl* parent, YString name, YHeldValue value) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::NoBackground);
    options.showsHover = true;
    SetValue(std::move(value));
}

void YSelector::SetValue(YHeldValue value) {
    const YWindowWriter lock(*this);
    // Items added by hand go as well, since an index has to mean the same in items_ and in the
    // value.
    items_.clear();
    value_ = std::move(value);
    for (int i = 0; i < value_.GetChoiceCount(); i++)
        AddItem(YContentDataRef::FromText(value_->GetTextForIndex(i)));
    // Goes straight to selected_, because Store would write the index back to the value that it
    // came from.
    if (value_)
        selected_.Set(value_->GetIndex());
    RequestLayout();
}

void YSelector::AddItem(YContentDataRef content) {
    const YWindowWriter lock(*this);
    content.Edit().alignment = {YAlign::Centre, YAlign::Centre};
    items_.push_back(std::move(content));
}

// With no items the upper bound would be -1, below the lower one, which std::clamp does not allow.
// The index is 0 then.
int YSelector::Limit(int index) const { return std::clamp(index, 0, std::max(0, GetItemCount() - 1)); }

// The comparison comes after the limit: with three items 7 becomes 2, and if 2 is selected
// already, neither the value is written nor does the caller notify.
bool YSelector::Store(int index) {
    const YWindowWriter lock(*this);
    index = Limit(index);
    if (index == selected_.Get())
        return false;
    selected_.Set(index);
    if (value_)
        value_->SetIndex(index);
    Invalidate();
    return true;
}

// A step beyond either end is limited to the item selected already, so the keys neither wrap
// around nor notify there.
void YSelector::Select(int index) {
    if (Store(index))
        PostNotify();
}

void YSelector::SetSelectedValue(const YValueRef<int>& index) {
    const YWindowWriter lock(*this);
    selected_.Take(index);
    const int taken = selected_.Get();
    // Store does nothing for an index in range, as selected_ holds it by now. The value would not
    // hear of it, so it is told here.
    if (!Store(taken) && value_)
        value_->SetIndex(taken);
    Invalidate();
}

void YSelector::Actualise() {
    const YWindowWriter lock(*this);
    // The value decides here: selected_ follows it and nothing is written back or posted.
    if (const int index = value_ ? value_->GetIndex() : 0; value_ && index != selected_.Get())
        selected_.Set(index);
    Invalidate();
}

void YSelector::UpdateVisibleRect() {
    Actualise();
    YControl::UpdateVisibleRect();
}

// What can't be shared evenly goes to the later items.
YRect YSelector::GetItemRect(int index) const {
    const int count = GetItemCount();
    // The last pixels are inclusive, so a rectangle that ends at -1 is empty and contains no
    // point.
    if (index < 0 || index >= count)
        return {0, 0, -1, -1};
    int first = 0, left = GetSize()[axis];
    // Each item takes its part of what is left, so the shares add up to the whole length: 10
    // pixels among 3 items become 3, 3 and 4.
    for (int i = 0; i < index; i++) {
        const int share = left / (count - i);
        first += share;
        left -= share;
    }
    return YWithSpan(GetRect(), axis, {first, first + left / (count - index) - 1});
}

int YSelector::HitTest(YPoint point) const {
    for (int i = 0; i < GetItemCount(); i++)
        if (GetItemRect(i).Contains(point))
            return i;
    return -1;
}

YSize YSelector::MeasureContent() {
    constexpr int kRoom = 2;  // pixels that an item keeps free
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    YSize size;
    for (const YContentDataRef& item : items_)
        size = size.Raised(item->GetNaturalSize(*drawer));
    size = size + YSize{kRoom, kRoom};
    // The shares are even, so each item needs the room of the largest: three items of up to 20
    // pixels ask for 3 * 22 = 66 along the axis.
    size[axis] *= GetItemCount();
    return size;
}

void YSelector::Paint(YDrawer& drawer) {
    constexpr int kFocused = 15, kFrame = 150;  // opacities
    const bool showsFocus = alwaysShowsFocus || HasFocus();
    const int radius = drawer.ScaleX(kYCornerRadius);
    const YColor shape = drawer.GetColor(YStdColor::Shape);
    if (showsFocus)
        drawer.FillRoundRectangle(GetRect(), radius, shape.Faded(kFocused));
    for (int i = 0; i < GetItemCount(); i++)
        PaintItem(drawer, i);
    if (showsFocus)
        drawer.DrawFrame(GetRect(), radius, shape.Faded(kFrame));
}

void YSelector::PaintItem(YDrawer& drawer, int index) {
    constexpr int kSelected = 76, kHovered = 30;  // opacities
    const YRect rect = GetItemRect(index);
    const YColor shape = drawer.GetColor(YStdColor::Shape);
    const bool isSelected = index == selected_.Get();
    if (isSelected && hasGradient)
        drawer.FillRectangleGradientMirrored(rect, shape, Contrasted(shape), YGradient::Vertical);
    else if (isSelected || index == hovered_)
        drawer.FillRoundRectangle(
            rect, drawer.ScaleX(kYCornerRadius),
            isSelected ? drawer.GetColor(YStdColor::Highlight).Faded(kSelected) : shape.Faded(kHovered));
    // The flag belongs to the control, not to the item, so it is taken back before the next item
    // is painted.
    options.invertedLook = isSelected && hasGradient;
    items_[index]->Paint(drawer, rect);
    options.invertedLook = false;
}

bool YSelector::ProcessSystemEvent(const YSystemEvent& event) {
    const int item = HitTest(event.point - GetWindowPosition());
    switch (event.kind) {
        case Kind::LeftDown:
            // Store runs first in any case; hearsEachClick only adds the notification for an item
            // that was selected already.
            if (item >= 0 && (Store(item) || hearsEachClick))
                PostNotify();
            [[fallthrough]];
        case Kind::MouseMove:
            SetHovered(item);
            return true;
        case Kind::MouseLeave:
            SetHovered(-1);
            return YControl::ProcessSystemEvent(event);
        default:
            // Left and Right come back through Select. Their release is taken too, without any
            // effect, so the base class sees neither half of the pair.
            return YSelectByKeys(*this, event) || YControl::ProcessSystemEvent(event);
    }
}

bool YSelector::SaveState(YXMLItem& item) const {
    YControl::SaveState(item);
    item.SetAttributeInt(u"selected", GetSelected());
    return true;
}

void YSelector::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    // Limited while still 64 bits wide, as a larger number would change in the cast. The items
    // must exist by now, otherwise Store limits the index to 0.
    Store(static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"selected", GetSelected()), 0, INT32_MAX)));
}
