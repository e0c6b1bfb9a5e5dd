/*
 * Makes the control that shows one parameter record and keeps the two in step. The record's kind
 * picks a value object or a plain text, and the editor mode and the look then pick the control
 * around it. Value objects and switches are bound to the record, so a hand that moves a control
 * writes straight into it; the way back, from a changed record to the screen, is Actualise. A
 * typed text isn't bound and has to be fetched with TakeEdit. Since bindings and rows refer to the
 * record by address, it must neither move nor end before them.
 */
#include "plugin/editor/YParameterRow.h"

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YEdit.h"
#include "controls/YKnob.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YSelector.h"
#include "controls/YStatic.h"
#include "controls/YSwitcher.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"
#include "io/YValueChoice.h"
#include "io/YValueNumber.h"
#include "io/YValueScalePower.h"

namespace {

using Kind = YParameterInfo::Kind;
using Look = YParameterInfo::Look;

// Both functions capture the record by reference, so what is bound must not outlive it. The stored
// number is cast on reading: as int 2.9 becomes 2, and as bool anything but 0 counts as on.
template <class T>
YValueRef<T> Bind(YParameterInfo& record) {
    return {[&record] { return static_cast<T>(record.value.Get()); },
            [&record](T value) { record.SetValue(static_cast<double>(value)); }};
}

std::unique_ptr<YValue> MakeReal(YParameterInfo& record) {
    const double range = record.maximum - record.minimum;
    auto value =
        std::make_unique<YValueNumber<double>>(Bind<double>(record), record.minimum, record.maximum, record.unit);
    // Default and steps go to the plain number before it is wrapped, because the scales below take
    // it over and leave the pointer empty. The steps follow the range: from 0 to 200 they are 0.1
    // and 1.
    value->SetDefault(record.defaultValue);
    value->SetSteps(range * 0.0005, range * 0.005);
    switch (record.scale) {
        case YParameterInfo::Scale::Square:
            return std::make_unique<YValueScaleSqr>(std::move(value));
        case YParameterInfo::Scale::FourthPower:
            return std::make_unique<YValueScalePower<4>>(std::move(value));
        default:
            return value;
    }
}

// Takes no scale and sets no steps, unlike a real number. The casts cut fractions off towards
// zero, so limits of -1.5 and 7.9 would become -1 and 7.
std::unique_ptr<YValue> MakeInteger(YParameterInfo& record) {
    auto value = std::make_unique<YValueNumber<int>>(Bind<int>(record), static_cast<int>(record.minimum),
                                                     static_cast<int>(record.maximum), record.unit);
    value->SetDefault(static_cast<int>(record.defaultValue));
    return value;
}

// The record holds the place of the chosen name, so the names have to keep the order of the
// choices.
std::unique_ptr<YValue> MakeChoice(YParameterInfo& record) {
    YStringList names;
    for (const std::u16string_view name : record.choices)
        names.Add(YTranslate(YString::FromConstant(name)));
    auto value = std::make_unique<YValueList>(Bind<int>(record), std::move(names));
    value->SetDefaultIndex(static_cast<int>(record.defaultValue));
    return value;
}

YControl& AddValueControl(YControl& group, YParameterInfo& record, YEditorMode mode, std::unique_ptr<YValue> value) {
    switch (mode) {
        case YEditorMode::Knobs: {
            auto& knob = group.AddChild<YKnob>(record.identifier, std::move(value));
            // A knob carries the name itself, which is why NeedsLabel answers false for it.
            knob.SetLabel(YMakeParameterName(record, YContentDataRef::FromText(YTranslate(record.name))));
            return knob;
        }
        case YEditorMode::Buttons:
            return group.AddChild<YValueButton>(record.identifier, std::move(value));
        default:
            return group.AddChild<YTracker>(record.identifier, std::move(value));
    }
}

// A long name takes two lines, since a knob has as many.
YString BreakInMiddle(const YString& text) {
    // Looks for the space nearest to the middle by stepping outwards; the left one wins a tie.
    // "Filter envelope amount" has 22 characters: from 11 it meets the space at 15 before the one
    // at 6, and so breaks ahead of "amount". The distance stays below half the length, so that no
    // place falls outside the text. A text without a space comes back whole.
    const int length = text.GetLength();
    for (int distance = 0; distance < length / 2; distance++)
        for (const int place : {length / 2 - distance, length / 2 + distance})
            if (text[place] == u' ')
                return text.Mid(0, place) + u"\n" + text.Mid(place + 1, length);
    return text;
}

YControl& AddSwitch(YControl& group, YParameterInfo& record, YEditorMode mode) {
    const YString text = YTranslate(record.name);
    YContentDataRef name = mode == YEditorMode::Knobs
                               ? YContentDataRef::FromText(BreakInMiddle(text), YTextFlags::Middle)
                               : YContentDataRef::FromText(text);
    // Either control is bound to the record as on or off. The check box gets the name in its bold
    // or dimmed form, the button the plain one.
    if (record.look != Look::PushButton)
        return group.AddChild<YCheckBox>(record.identifier, YMakeParameterName(record, std::move(name)),
                                         YCheckedWhen(Bind<bool>(record)));
    auto& button = group.AddChild<YButton>(record.identifier, std::move(name));
    button.switchable = true;
    button.SetSwitchedValue(Bind<bool>(record));
    return button;
}

// The look counts only for some kinds: Switcher for integers, Selector for choices, PushButton for
// switches. Any other look falls back to the usual control of the kind.
YControl& AddControl(YControl& group, YParameterInfo& record, YEditorMode mode) {
    switch (record.kind) {
        case Kind::Real:
            return AddValueControl(group, record, mode, MakeReal(record));
        case Kind::Integer:
            if (record.look == Look::Switcher)
                return group.AddChild<YSwitcher>(record.identifier, MakeInteger(record));
            return AddValueControl(group, record, mode, MakeInteger(record));
        case Kind::Choice:
            if (record.look == Look::Selector)
                return group.AddChild<YSelector>(record.identifier, MakeChoice(record));
            return group.AddChild<YSwitcher>(record.identifier, MakeChoice(record));
        case Kind::Switch:
            return AddSwitch(group, record, mode);
        case Kind::Button:
            return group.AddChild<YButton>(record.identifier, YContentDataRef::FromText(YTranslate(record.name)));
        default: {
            constexpr int kTextWidth = 100;
            // The edit is handed the text but no binding, hence TakeEdit and the comparison in
            // Actualise.
            auto& edit = group.AddChild<YEdit>(record.identifier, record.text);
            edit.placing.minimalClientSize.width = kTextWidth;
            return edit;
        }
    }
}

YString GetHelp(const YParameterInfo& record) {
    const bool hasRange = record.kind == Kind::Real || record.kind == Kind::Integer;
    // The range is only added to a help that has words of its own; a number without help gets none
    // at all.
    if (!hasRange || record.help.IsEmpty())
        return record.help;
    // The help is markup, so a value text has to be escaped before it goes in.
    const auto show = [&](double value) { return YEscapeMarkup(record.GetTextOf(value)); };
    return record.help + YFormat(YTranslate(u"<p><range>Range: {0} to {1}, default {2}</range>"), show(record.minimum),
                                 show(record.maximum), show(record.defaultValue));
}

// Leaves isEnabled alone: MakeGroup gets it from Actualise, and MakeCaptionButton sets it itself.
std::unique_ptr<YCaptionButton> MakeSwitch(YParameterInfo& record, const YString& name, YContentDataRef content) {
    auto button = std::make_unique<YCaptionButton>(name, std::move(content));
    button->switchable = true;
    button->switched = Bind<bool>(record);
    button->help = record.help;
    return button;
}

}  // namespace

YContentDataRef YMakeParameterName(const YParameterInfo& record, YContentDataRef name) {
    constexpr uint8_t kOpacity = 205;
    if (record.emphasised)
        name.Edit().font = YStdFont::Bold;
    else
        name.Edit().textOpacity = kOpacity;
    return name;
}

// The cast gives null for a control that shows no value; then the row never counts as held and
// EndDrag does nothing.
YParameterRow::YParameterRow(YControl& control, YParameterInfo& record)
    : record_(&record), control_(&control), value_(dynamic_cast<YControlValue*>(&control)) {}

YParameterRow YParameterRow::Make(YControl& group, YParameterInfo& record, YEditorMode mode) {
    YParameterRow row(AddControl(group, record, mode), record);
    row.control_->SetHelp(GetHelp(record));
    row.control_->SetEnabled(record.enabled);
    return row;
}

YParameterRow YParameterRow::MakeGroup(YControl& parent, const YString& name, YParameterInfo& record) {
    YParameterRow row(parent.AddChild<YPanel>(name, record.hasCaption), record);
    YControl& group = *row.control_;
    group.options.savesState = false;
    group.SetHelp(record.help);
    if (record.hasCaption)
        group.SetCaption(YTranslate(record.name), YCaptionType::Normal);
    if (!record.icon.IsEmpty())
        group.AddLayout<YLayoutRight>().Add(
            group.AddChild<YStatic>(u"icon", YContentDataRef::FromPicture(YEnumParse<YStdIcon>(record.icon))));
    // The switch sits in the caption bar, so a group without a caption gets none.
    if (record.hasSwitch && record.hasCaption) {
        auto enable = MakeSwitch(record, u"enable", YContentDataRef::FromPicture(YStdIcon::Enable));
        enable->isBeforeText = true;
        row.button_ = &group.AddCaptionButton(std::move(enable));
    }
    row.Actualise();
    return row;
}

// The row's control is the group that carries the switch, so whatever is done to control_ hits the
// whole group. That is why help and enabled state go to the button alone.
YParameterRow YParameterRow::MakeCaptionButton(YControl& group, YParameterInfo& record) {
    YParameterRow row(group, record);
    row.button_ = &group.AddCaptionButton(
        MakeSwitch(record, record.identifier, YContentDataRef::FromText(YTranslate(record.name))));
    row.button_->isEnabled = record.enabled;
    return row;
}

// Switches and buttons show their name themselves. Groups aren't sorted out here: for one the
// answer is true.
bool YParameterRow::NeedsLabel() const {
    return record_->kind != Kind::Switch && record_->kind != Kind::Button && !dynamic_cast<YKnob*>(control_);
}

void YParameterRow::TakeEdit() {
    if (const auto* edit = dynamic_cast<YEdit*>(control_))
        record_->text = edit->GetText();
}

void YParameterRow::Actualise() {
    // A held control would jump under the hand. Nothing is remembered for later, so another call
    // has to catch up once it is let go.
    if (IsHeld())
        return;
    // For a switch in a caption bar this branch returns before SetEnabled, which would disable the
    // group around it.
    if (button_ && record_->kind != Kind::Group) {
        if (std::exchange(button_->isEnabled, record_->enabled) != button_->isEnabled)
            control_->RequestLayout();  // the style takes it over
        return control_->Invalidate();
    }
    if (record_->kind == Kind::Group) {  // its help stays reachable
        if (button_ && std::exchange(button_->isEnabled, record_->enabled) != button_->isEnabled)
            control_->RequestLayout();
        // The group itself isn't disabled here, only what is in it. If the record is enabled and
        // has a switch that is off, the children are disabled, while the group can still be
        // switched on again.
        return control_->SetChildrenEnabled(record_->enabled && (!record_->hasSwitch || record_->IsOn()));
    }
    control_->SetEnabled(record_->enabled);
    if (auto* edit = dynamic_cast<YEdit*>(control_)) {
        // An edit that shows the right text already is left untouched.
        if (edit->GetText() != record_->text)
            edit->SetText(record_->text);
        return;
    }
    control_->Actualise();
}

void YParameterRow::EndDrag() {
    if (value_)
        value_->EndDrag();
}
