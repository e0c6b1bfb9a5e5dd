/*
 * Keeps the state of a check box in a value reference, which may lead outside the control, and
 * changes it on a mouse press or Enter. Input ends in Toggle, which picks the next state and hands
 * it to SetState; that one brings it into range through Store and lets the group switch off the
 * other boxes. PostNotify is called by Toggle alone, not when a state is set by code, restored or
 * loaded.
 */
#include "controls/YCheckBox.h"

#include "controls/YCheckBoxGroup.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

namespace {

// Limits a number to the three states, so that 7 becomes 2 and -1 becomes 0; GetLook relies on
// this for its index.
YCheckBoxState ToState(int64_t number) { return static_cast<YCheckBoxState>(std::clamp<int64_t>(number, 0, 2)); }

}  // namespace

YValueRef<YCheckBoxState> YCheckedWhen(YValueRef<bool> value) {
    // Both functions share one reference, which lives as long as either of them. Any state but Off
    // is stored as true, so the third one reads back as On.
    const auto shared = std::make_shared<YValueRef<bool>>(std::move(value));
    return {[shared] { return shared->Get() ? YCheckBoxState::On : YCheckBoxState::Off; },
            [shared](YCheckBoxState state) { shared->Set(state != YCheckBoxState::Off); }};
}

YCheckBox::YCheckBox(YControl* parent, YString name, YContentDataRef content, const YValueRef<YCheckBoxState>& state)
    : YControlContent(parent, std::move(name), std::move(content)) {
    SetControlType(YControlType::CheckBox);
    options.showsHover = true;
    placing.ratio.height = 0;
    state_.Take(state);
    Store(GetState());
    // The initial state becomes the default, to which RestoreState returns when nothing was saved.
    defaultState = GetState();
    ApplyStyleDefaultSize();
}

YCheckBox::~YCheckBox() {
    if (group_)
        group_->Remove(*this);
}

bool YCheckBox::Store(YCheckBoxState state) {
    const YWindowWriter lock(*this);
    // A number out of range in the reference is put right here when SetState passes it in: 5 is
    // limited to 2, differs from the stored 5, and 2 is written back.
    state = ToState(static_cast<int>(state));
    if (state == state_.Get())
        return false;
    state_.Set(state);
    Invalidate();
    return true;
}

void YCheckBox::SetState(const YValueRef<YCheckBoxState>& state) {
    const YWindowWriter lock(*this);
    state_.Take(state);
    Store(GetState());
    if (group_ && IsOn())
        group_->Select(*this);
    // Needed even when Store changed nothing, since the new reference may hold another state than
    // the old one.
    Invalidate();
}

// A box of a group can't be switched off by itself.
void YCheckBox::Toggle() {
    const YCheckBoxState before = GetState();
    if (group_)
        SetState(YCheckBoxState::On);
    else if (hasThreeStates)
        SetState(ToState((static_cast<int>(before) + 1) % 3));
    else
        SetState(before == YCheckBoxState::Off ? YCheckBoxState::On : YCheckBoxState::Off);
    // A group box that is already on stays on, and so sends no notification.
    if (GetState() != before)
        PostNotify();
}

YControlLook YCheckBox::GetLook() const {
    const YWindowReader lock(*this);
    // Limited once more, because a value kept elsewhere may have changed since the last Store.
    const auto& [bitmap, opacity] = pictures_[static_cast<int>(ToState(static_cast<int>(GetState())))];
    return {.check = GetState(), .isRadio = group_ != nullptr, .picture = bitmap, .pictureOpacity = opacity};
}

YSize YCheckBox::MeasureContent() {
    return YControlContent::MeasureContent() + YSize{GetStyle().GetMetric(YStdMetric::CheckBoxIconSize), 0};
}

void YCheckBox::AddDecorationSize(YRect& content, YRect& client) {
    const int mark = GetStyle().GetMetric(YStdMetric::CheckBoxIconSize);
    // The same metric as in MeasureContent: the width added there is what the content gives up to
    // the mark here.
    content.left += mark;
    client.left += mark;
}

// The mark changes on the press; a held Enter counts once.
bool YCheckBox::ProcessSystemEvent(const YSystemEvent& event) {
    const bool isKey = event.kind == Kind::KeyDown || event.kind == Kind::KeyUp;
    if (event.kind == Kind::LeftDown) {
        if (HitTestShape(event.point))
            Toggle();
        return true;
    }
    if (event.kind == Kind::FocusLost)
        isEnterDown_ = false;
    if (!isKey || event.key != native::kEnter || (!isEnterDown_ && LeavesKeysToHost()))
        return YControlContent::ProcessSystemEvent(event);
    const bool isDown = event.kind == Kind::KeyDown;
    // The exchange stores the new position of the key and returns the old one, so for down, down,
    // up only the first toggles.
    if (!std::exchange(isEnterDown_, isDown) && isDown)
        Toggle();
    return true;
}

bool YCheckBox::SaveState(YXMLItem& item) const {
    YControlContent::SaveState(item);
    item.SetAttributeInt(u"check", static_cast<int>(GetState()));
    return true;
}

void YCheckBox::RestoreState(const YXMLItem& item) {
    YControlContent::RestoreState(item);
    SetState(ToState(item.GetAttributeInt(u"check", static_cast<int>(defaultState))));
}

void YCheckBox::LoadFromXml(const YXMLItem& item) {
    YControlContent::LoadFromXml(item);
    hasThreeStates = item.GetAttributeInt(u"threestate", hasThreeStates) != 0;
    defaultState = ToState(item.GetAttributeInt(u"default", static_cast<int>(defaultState)));
    if (item.HasAttribute(u"check"))
        SetState(ToState(item.GetAttributeInt(u"check")));
}
