/*
 * A control shows one value or an ordered range, and all changes by the user take one path.
 * Stepping, typing, menus and resets hand a small function to ChangeByUser, which runs it under
 * the lock, brings the display up to date with Actualise and then notifies. SetValue, SetMaximum
 * and RestoreState replace or load values without PostNotify, and end a running drag first.
 * Actualise compares positions and text with what was last shown, so calling it often is cheap.
 */
#include "controls/YControlValue.h"

#include <cmath>

#include "controls/YChoiceMenu.h"
#include "controls/YRenderer.h"
#include "style/YStyle.h"
#include "windows/YEditTextDialog.h"

YControlValue::YControlValue(YControl* parent, YString name, YHeldValue value, YHeldValue maximum)
    : YControlContent(parent, std::move(name)), value_(std::move(value)), maximum_(std::move(maximum)) {
    if (value_)
        YControlValue::Actualise();
}

void YControlValue::SetValue(YHeldValue value) {
    const YWindowWriter lock(*this);
    EndDrag();
    // The popup has to go before the value does: the callback of the text window that TypeIn opens
    // holds a plain pointer to the value it edits.
    popup_.reset();
    value_ = std::move(value);
    Actualise();
}

void YControlValue::SetMaximum(YHeldValue maximum) {
    const YWindowWriter lock(*this);
    EndDrag();
    popup_.reset();
    maximum_ = std::move(maximum);
    Actualise();
}

void YControlValue::ChangeByUser(const std::function<bool()>& change) {
    {
        const YWindowWriter lock(*this);
        // A change that returns false ends here, without repainting or notifying, so the functions
        // passed in must report truthfully whether anything changed.
        if (!value_ || !change())
            return;
        Actualise();
    }
    // Posted after the block, so that this method's own write lock has been released.
    PostNotify();
}

void YControlValue::Step(int direction) {
    ChangeByUser([&] { return value_->Step(direction, 0); });
}

void YControlValue::StepFine(int steps, End end) {
    if (steps)
        ChangeByUser([&] { return ValueOf(end)->StepFine(steps); });
}

void YControlValue::SetNormalized(double position, End end) {
    ChangeByUser([&] { return ValueOf(end)->SetNormalized(std::clamp(position, 0.0, 1.0)); });
}

void YControlValue::ResetToDefault() {
    ChangeByUser([&] {
        // The lower value is reset in a statement of its own; inside the condition below, a change
        // of the maximum would skip it.
        const bool isChanged = value_->ResetToDefault();
        return (maximum_ && maximum_->ResetToDefault()) || isChanged;
    });
}

void YControlValue::StepIndex(int step) {
    if (!HasChoices())
        return;
    ChangeByUser([&] {
        // The remainder of a negative number is negative in C++, hence the correction in the next
        // line: with 5 choices, one step back from index 0 gives -1 and then 4.
        const int count = value_->GetStepCount(), index = (value_->GetIndex() + step) % count;
        return value_->SetIndex(index < 0 ? index + count : index);
    });
    RequestLayout();
}

bool YControlValue::HasChoices() const {
    const YWindowReader lock(*this);
    return !maximum_ && value_.GetChoiceCount() > 0;
}

void YControlValue::ShowChoiceMenu() {
    if (allowsMenu && HasChoices())
        popup_ = YShowChoiceMenu(*this, *value_.Get(), [this](int index) {
            ChangeByUser([&] { return value_->SetIndex(index); });
            RequestLayout();
        });
}

void YControlValue::TypeIn(End end) {
    YValue* value = ValueOf(end);
    if (!value)
        return;
    const bool isMaximum = maximum_ && end == End::Upper;
    const YString question(isMaximum ? u"Enter new maximum value" : u"Enter new value");
    popup_ =
        YShowEditTextWindow(*this,
                            {.info = YContentDataRef::FromText(YTranslate(question)),
                             .text = value->GetText(),
                             .filter = &value->GetCharFilter()},
                            [this, value](const YString& text) { ChangeByUser([&] { return value->SetText(text); }); });
}

// Editors call it for all their controls whenever something has changed, so it repaints only what looks new.
void YControlValue::Actualise() {
    const YWindowWriter lock(*this);
    if (!value_)
        return SetContent(YContentDataRef::FromText({}));
    // The range is put in order before the positions are read, so what is shown runs from the
    // lower to the upper value.
    if (maximum_)
        OrderRange();
    const double lower = value_->GetNormalized(), upper = maximum_ ? maximum_->GetNormalized() : lower;
    // The position is compared separately from the text, since a value can move a little without
    // its text changing. Both shown positions start at -1, outside the range of 0 to 1, so the
    // first call repaints.
    if (lower != shownLower_ || upper != shownUpper_)
        Invalidate();
    shownLower_ = lower;
    shownUpper_ = upper;
    YString text = value_->GetText();
    if (maximum_)
        text = YFormat(u"{0} .. {1}", text, maximum_->GetText());
    if (text != GetContent()->GetText())
        SetContent(MakeContent(std::move(text)));
}

// Low controls have no room for more than the line itself.
YContentDataRef YControlValue::MakeContent(YString text) {
    YContentDataRef content = YContentDataRef::FromText(std::move(text), YContentDataRef::kLine | YTextFlags::Centre);
    content.Edit().borderY = 0;
    return content;
}

// As wide as its longest text, so that nothing moves while the value changes.
YSize YControlValue::MeasureContent() {
    constexpr int kMostTexts = 16;
    YSize size = YControlContent::MeasureContent();
    const YWindowReader lock(*this);
    if (!value_ || maximum_)
        return size;
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    // With up to 16 steps, the text of every step is measured. With more steps, or none, 16
    // samples are taken at 0, 1/15, 2/15 and so on to 1, which keeps the cost fixed and includes
    // both ends.
    const int steps = value_->GetStepCount(), count = steps > 0 && steps <= kMostTexts ? steps : kMostTexts;
    for (int i = 0; i < count; i++) {
        const double position = static_cast<double>(i) / std::max(1, count - 1);
        const YString text = count == steps ? value_->GetTextForIndex(i) : value_->GetTextForNormalized(position);
        size = size.Raised(MakeContent(text)->GetNaturalSize(*drawer));
    }
    return size;
}

void YControlValue::OrderRange() {
    const double lower = value_->GetNormalized(), upper = maximum_->GetNormalized();
    if (lower <= upper)
        return;
    value_->SetNormalized(upper);
    maximum_->SetNormalized(lower);
    if (drag_)
        drag_->isCrossed = !drag_->isCrossed;
}

void YControlValue::UpdateVisibleRect() {
    YControlContent::UpdateVisibleRect();
    Actualise();
}

YControlLook YControlValue::GetLook() const {
    const YWindowReader lock(*this);
    if (!value_)
        return {};
    const double value = value_->GetNormalized();
    // A single value fills the look from 0 up to its position, a range only the part between its
    // ends.
    return maximum_ ? YControlLook{.from = value, .to = maximum_->GetNormalized()} : YControlLook{.to = value};
}

void YControlValue::Paint(YDrawer& drawer) {
    if (barOpacity_ && value_) {
        const int frame = GetClientRect().top;
        YRect bar{frame, frame, GetSize().width - frame - 1, GetSize().height - frame - 1};
        const double length = bar.Width() * std::clamp(value_->GetNormalized(), 0.0, 1.0);
        // The right edge belongs to the bar, hence the -1: 200 pixels at position 0.25 give 50
        // pixels, from left to left + 49. At position 0 the right edge lies before the left one.
        bar.right = bar.left + static_cast<int>(std::lround(length)) - 1;
        drawer.FillRectangle(bar, drawer.GetColor(YStdColor::Highlight).Faded(barOpacity_));
    }
    // The text is painted last, so that it lies over the bar.
    YControlContent::Paint(drawer);
}

// The sub-item "MaxValue" holds the lower value a second time, as it always did; "UpperValue" has the upper one.
bool YControlValue::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    const bool isSaved = YControlContent::SaveState(item);
    if (!value_)
        return isSaved;
    value_->SaveXml(item);
    if (maximum_) {
        value_->SaveXml(item.GetOrAddSubItem(u"MaxValue"));
        maximum_->SaveXml(item.GetOrAddSubItem(u"UpperValue"));
    }
    return true;
}

void YControlValue::RestoreState(const YXMLItem& item) {
    {
        const YWindowWriter lock(*this);
        YControlContent::RestoreState(item);
        // The drag ends before loading; otherwise the next movement of the hand would go on from
        // the start of the old drag and overwrite the loaded value.
        EndDrag();
        if (value_)
            value_->LoadXml(item);
        // If the item has no "UpperValue", the maximum keeps its present value, and Actualise
        // swaps the two if the loaded lower value lies above it.
        if (const YXMLItem* upper = item.FindSubItem(u"UpperValue"); upper && maximum_)
            maximum_->LoadXml(*upper);
        Actualise();
    }
    // Handlers run after the block that holds this method's write lock. They are how others learn
    // of a restored value, since PostNotify is kept for changes by the user.
    onRestored.CallHandlers({.sender = this});
}
