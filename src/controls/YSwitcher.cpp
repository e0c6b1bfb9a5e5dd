/*
 * Steps a held value by two buttons, the wheel and the Up and Down keys, and offers its choices in
 * a menu. The buttons are children whose clicks call Step; the rest arrives in ProcessSystemEvent,
 * and what that has no use for goes on to YControlValue. Of a key that it takes, the press acts
 * and the release is merely consumed.
 */
#include "controls/YSwitcher.h"

#include "controls/YLayoutSide.h"
#include "controls/YRepeaterButton.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

YSwitcher::YSwitcher(YControl* parent, YString name, YHeldValue value)
    : YControlValue(parent, std::move(name), std::move(value)) {
    SetControlType(YControlType::Switcher);
    placing.ratio.height = 0;
    AddStepButton(u"Up", YStdIcon::Right, 1);
    AddStepButton(u"Down", YStdIcon::Left, -1);
    ApplyStyleDefaultSize();
}

void YSwitcher::AddStepButton(YString name, YStdIcon icon, int direction) {
    auto& button = AddChild<YRepeaterButton>(std::move(name), YContentDataRef::FromPicture(icon));
    button.ShowBackground(false);
    button.options.usesParentHelp = true;
    // The switcher handles the keys itself, so its buttons need no stops of their own.
    button.options.tabStop = false;
    button.onClick.AddHandler(this, [this, direction](const YOnClickParams&) { Step(direction); });
    AddLayout<YLayoutRight>().Add(button);
}

bool YSwitcher::ProcessSystemEvent(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    if (event.kind == Kind::LeftUp) {
        const YPoint point = PointOf(event);
        if (GetRect().Contains(point) && point.x <= GetClientRect().right)  // beside the buttons, also on the border
            ShowChoiceMenu();
        // Taken even when the release was beside the value and no menu opened.
        return true;
    }
    if (event.kind == Kind::MouseWheel) {
        StepFine(event.GetWheelSteps());
        return true;
    }
    if (!isDown && event.kind != Kind::KeyUp)
        return YControlValue::ProcessSystemEvent(event);
    // Without choices, or when LeavesKeysToHost answers true, Enter is not taken here and reaches
    // the base class below.
    if (event.key == native::kEnter && HasChoices() && !LeavesKeysToHost()) {
        if (isDown)
            ShowChoiceMenu();
        return true;
    }
    if (event.key != native::kUp && event.key != native::kDown)
        return YControlValue::ProcessSystemEvent(event);
    if (isDown)
        Step(event.key == native::kUp ? 1 : -1);
    return true;
}

YPointerShape YSwitcher::GetCursorAt(YPoint point) const {
    return HasChoices() ? YPointerShape{YStdCursor::Link} : YControlValue::GetCursorAt(point);
}
