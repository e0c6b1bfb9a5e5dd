/*
 * Turns mouse and Enter presses into clicks, and keeps a button's on or off state either in its
 * own value or in a radio group. System events set the two pressed flags through ShowPressed and
 * go on to the press and release hooks; by default a release ends in Click. Click switches the
 * state first, then posts onClick, and closes the window last if there is a modal value.
 * IsSwitched decides which of the two places holds the state, and content, drawing and saving ask
 * it.
 */
#include "controls/YButton.h"

#include "platform/window/Keys.h"

void YRadioGroup::SetValue(int value) {
    // The old value is kept so that the button going off is found as well as the one coming on:
    // from 1 to 2, buttons with valueWhenOn_ 1 or 2 are repainted, one with 3 is not.
    const int before = value_.Get();
    if (value == before)
        return;
    value_.Set(value);
    for (YButton* button : buttons_)
        if (button->valueWhenOn_ == before || button->valueWhenOn_ == value)
            button->Invalidate();
}

YButton::YButton(YControl* parent, YString name, YContentDataRef content,
                 std::function<void(const YOnClickParams&)> onClicked)
    : YControlContent(parent, std::move(name)) {
    SetControlType(YControlType::Button);
    options.showsHover = true;
    SetContent(std::move(content));
    if (onClicked)
        onClick.AddHandler(this, std::move(onClicked));
    ApplyStyleDefaultSize();
}

YButton::YButton(YControl* parent, YString name, Kind kind) : YButton(parent, std::move(name), YContentDataRef()) {
    static const struct {
        YString text;
        YStdIcon icon;
        YModalValue modalValue;
    } kKinds[] = {
        {u"Ok", YStdIcon::Ok, YModalValue::Ok},
        {u"Cancel", YStdIcon::Cancel, YModalValue::Cancel},
        {u"Close", YStdIcon::Cancel, YModalValue::Cancel},
        {u"Yes", YStdIcon::Ok, YModalValue::Yes},
        {u"No", YStdIcon::Cancel, YModalValue::No},
        {u"Process", YStdIcon::Process, YModalValue::None},
    };
    // Kind is the index, so the rows must stand in the order of the enum. The text is translated
    // below and not in the table, which is filled only once.
    const auto& [text, icon, value] = kKinds[static_cast<int>(kind)];
    modalValue = value;
    SetContent(YContentDataRef::FromTextAndPicture(YTranslate(text), icon));
}

YButton::~YButton() {
    // The group holds plain pointers and may outlive the button; SetValue would otherwise call a
    // button that is gone.
    if (radioGroup_)
        std::erase(radioGroup_->buttons_, this);
}

void YButton::OnContentChanged(YContentDataRef& content) {
    // Replaces the alignment the content came with. A derived class that wants another one sets it
    // after SetContent, as YButtonWithInfo does.
    content.Edit().alignment = {YAlign::Centre, YAlign::Centre};
}

bool YButton::IsSwitched() const { return radioGroup_ ? radioGroup_->GetValue() == valueWhenOn_ : switched_.Get(); }

void YButton::SetSwitched(bool on) {
    const YWindowWriter lock(*this);
    if (radioGroup_) {
        // The group's value is changed, not switched_, which isn't read while there is a group.
        // With valueWhenOn_ 2 and valueWhenOff_ -1, switching on sets 2; switching off sets -1,
        // but is ignored unless unswitchable is set.
        if (on && !IsSwitched())
            radioGroup_->SetValue(valueWhenOn_);
        else if (!on && IsSwitched() && unswitchable)
            radioGroup_->SetValue(valueWhenOff_);
    } else if (on != switched_.Get()) {
        switched_.Set(on);
        Invalidate();
    }
}

void YButton::SetSwitchedValue(const YValueRef<bool>& value) {
    const YWindowWriter lock(*this);
    switched_.Take(value);
    // Repaints without comparing, since another source may bring another state.
    Invalidate();
}

void YButton::SetSwitchedContent(YContentDataRef content) {
    const YWindowWriter lock(*this);
    switchedContent_ = std::move(content);
    Invalidate();
}

void YButton::ClearSwitchedContent() {
    const YWindowWriter lock(*this);
    switchedContent_.reset();
    Invalidate();
}

void YButton::SetRadioGroup(std::shared_ptr<YRadioGroup> group, int valueWhenOn, int valueWhenOff) {
    const YWindowWriter lock(*this);
    // Leaving before joining keeps the button in the list once, even when the group stays the
    // same, as in SetSwitchedGroupValue. The parameter holds its own share of the group, so the
    // group lives on through the exchange.
    if (radioGroup_)
        std::erase(radioGroup_->buttons_, this);
    radioGroup_ = std::move(group);
    if (radioGroup_)
        radioGroup_->buttons_.push_back(this);
    valueWhenOn_ = valueWhenOn;
    valueWhenOff_ = valueWhenOff;
    Invalidate();
}

void YButton::SetSwitchedGroupValue(int value) { SetRadioGroup(radioGroup_, value, valueWhenOff_); }
void YButton::SetUnswitchedGroupValue(int value) { SetRadioGroup(radioGroup_, valueWhenOn_, value); }

void YButton::Click(YPoint point) {
    if (switchable) {
        // Goes through SetSwitched, so a click on the button that is on in a group changes nothing
        // unless it is unswitchable. PostNotify follows even then.
        SetSwitched(!IsSwitched());
        PostNotify();
    }
    onClick.Post(YGlobalEventProcessor(), {{.sender = this}, point.x, point.y});
    if (modalValue != YModalValue::None)
        GetTopLevel().CloseWindow(static_cast<int>(modalValue));
}

YContentDataRef YButton::GetContent() const {
    const YWindowReader lock(*this);
    return switchedContent_ && IsSwitched() ? *switchedContent_ : YControlContent::GetContent();
}

YDrawState YButton::GetDrawState() const {
    YDrawState state = YControl::GetDrawState();
    // A button that is on looks just like one that is held down.
    state.clicked = IsSwitched() || isPressedByMouse_ || isPressedByKey_;
    return state;
}

void YButton::PaintBackground(YDrawer& drawer) {
    if (GetControlType() != YControlType::NoBackground)
        return YControlContent::PaintBackground(drawer);
    constexpr int kPressed = 76, kHovered = 30, kFocused = 150;  // opacities
    const int radius = drawer.ScaleX(kYCornerRadius);
    const YDrawState state = GetDrawState();
    const YColor shape = drawer.GetColor(YStdColor::Shape);
    if (state.clicked || state.highlighted) {
        // Being pressed or on wins over the hover. The fill is faded twice, by its fixed opacity
        // and then by the drawer's state metric; the focus frame below is independent of it and
        // may be drawn alone.
        const YColor color = state.clicked ? drawer.GetColor(highlightColor).Faded(kPressed) : shape.Faded(kHovered);
        drawer.FillRoundRectangle(GetRect(), radius, color.Faded(drawer.GetStateMetric()));
    }
    if (state.focused)
        drawer.DrawFrame(GetRect(), radius, shape.Faded(kFocused));
}

bool YButton::ProcessSystemEvent(const YSystemEvent& event) {
    switch (event.kind) {
        case YSystemEvent::Kind::LeftDown:
            ShowPressed(isPressedByMouse_, true);
            OnMousePress(event.point);
            return true;
        case YSystemEvent::Kind::LeftUp:
            // The flag is cleared before the hook runs, so the button no longer counts as pressed
            // by the mouse when Click is reached.
            ShowPressed(isPressedByMouse_, false);
            OnMouseRelease(event.point);
            return true;
        case YSystemEvent::Kind::KeyDown:
        case YSystemEvent::Kind::KeyUp:
            return ProcessEnter(event) || YControlContent::ProcessSystemEvent(event);
        case YSystemEvent::Kind::MouseLeave:
        case YSystemEvent::Kind::Hidden:
            // Drops the pressed look without a click; losing the focus does the same for a held
            // Enter.
            ShowPressed(isPressedByMouse_, false);
            return false;
        case YSystemEvent::Kind::FocusLost:
            ShowPressed(isPressedByKey_, false);
            return false;
        default:
            return YControlContent::ProcessSystemEvent(event);
    }
}

void YButton::ShowPressed(bool& state, bool isPressed) {
    const YWindowWriter lock(*this);
    if (state == isPressed)
        return;
    state = isPressed;
    Invalidate();
}

// Keys repeat while they are held, and a release without its press belongs to whatever had the focus before.
bool YButton::ProcessEnter(const YSystemEvent& event) {
    // Once a press of Enter was taken, its release is taken too, even if keys are left to the host
    // by then; otherwise the flag would stay set.
    if (event.key != native::kEnter || (!isPressedByKey_ && LeavesKeysToHost()))
        return false;
    const bool isDown = event.kind == YSystemEvent::Kind::KeyDown;
    // For down, down, up the first sets the flag and calls OnKeyPress, the repeat equals the flag
    // and is swallowed, and the release clears it and calls OnKeyRelease, which makes one click.
    if (isDown == isPressedByKey_)
        return true;
    ShowPressed(isPressedByKey_, isDown);
    isDown ? OnKeyPress(event.point) : OnKeyRelease(event.point);
    return true;
}

// The default button of a window answers Enter when no control wants it.
bool YButton::ProcessUnhandledEvent(const YSystemEvent& event) {
    const bool isKey = event.kind == YSystemEvent::Kind::KeyDown || event.kind == YSystemEvent::Kind::KeyUp;
    return (isKey && IsShowing() && IsEnabled() && ProcessEnter(event)) ||
           YControlContent::ProcessUnhandledEvent(event);
}

void YButton::OnMouseRelease(YPoint point) {
    // Whoever drags the mouse off the shape before releasing it takes the click back.
    if (HitTestShape(point))
        Click(point);
}

YPointerShape YButton::GetCursorAt(YPoint) const { return {YStdCursor::Link}; }

bool YButton::SaveState(YXMLItem& item) const {
    const bool isSaved = YControlContent::SaveState(item);
    // The state is written only for a button that can hold one; for others the result of the base
    // class decides.
    if (!radioGroup_ && !switchable)
        return isSaved;
    item.SetAttributeInt(u"switched", IsSwitched());
    return true;
}

void YButton::RestoreState(const YXMLItem& item) {
    YControlContent::RestoreState(item);
    // In a group a missing attribute counts as off, and only the member saved as on acts: the
    // value it gives the group switches off the others. Alone, a missing attribute keeps the
    // present state, and only a switchable button is changed.
    const bool isOn = item.GetAttributeInt(u"switched", !radioGroup_ && IsSwitched()) != 0;
    if (radioGroup_ ? isOn : switchable)
        SetSwitched(isOn);
}

void YButton::LoadFromXml(const YXMLItem& item) {
    YControlContent::LoadFromXml(item);
    switchable = item.GetAttributeInt(u"switchable", switchable) != 0;
    // Has to be read before the state, because SetSwitched asks for it in a group.
    unswitchable = item.GetAttributeInt(u"unswitchable", unswitchable) != 0;
    if (item.HasAttribute(u"switched"))
        SetSwitched(item.GetAttributeInt(u"switched") != 0);
    SetRadioGroup(radioGroup_, static_cast<int>(item.GetAttributeInt(u"switchedvalue", valueWhenOn_)),
                  static_cast<int>(item.GetAttributeInt(u"unswitchedvalue", valueWhenOff_)));
    if (const YString* value = item.FindAttribute(u"modalvalue"))
        modalValue = YEnumParse<YModalValue>(*value);
    if (item.HasAttribute(u"showbackground"))
        ShowBackground(item.GetAttributeInt(u"showbackground") != 0);
}
