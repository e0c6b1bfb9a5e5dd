#include "controls/YKeyboardControl.h"

#include "controls/YButton.h"
#include "controls/YCheckBox.h"
#include "controls/YKeyPictures.h"
#include "controls/YLayoutClient.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YPanel.h"
#include "controls/YSpacer.h"
#include "platform/window/Keys.h"
#include "windows/YWindows.h"

namespace {

constexpr YSize kGap{8, 8};  // between the blocks

}  // namespace

YKeyboardControl::YKeyboardControl(YControl* parent, YString name, const YCharFilter& filter, bool isMultiLine)
    : YControl(parent, std::move(name)),
      filter_(filter),
      top_(AddLayout<YLayoutTop>()),
      bottom_(AddLayout<YLayoutBottom>()),
      columns_(AddLayout<YLayoutHorizontal>()) {
    const int classes = filter.GetCharClasses();
    const bool hasLetters = classes & (YCharFilter::Letters | YCharFilter::HexLetters);
    const bool hasDigits = classes & YCharFilter::Digits;
    SetControlType(YControlType::Empty);
    options.tabStop = false;
    if (hasLetters)
        AddLetters();
    if (hasDigits) {
        constexpr int kWidthAlone = 150;
        YLayout& numbers = AddColumn(u"Numbers", 3);
        for (const std::u16string_view row : {u"789", u"456", u"123", u".0-"})
            AddKeyRow(numbers, row);
        if (!hasLetters)
            numbers.GetOwner().placing.minimalClientSize.width = kWidthAlone;
    }
    columns_.Add(AddChild<YSpacer>(u"spacer", kGap));

    YLayout& special = AddColumn(u"SpecKeys2", 0);
    AddSpecialKey(special, u"Backspace", native::kBackspace, YMakeKeyPicture(YKeyPicture::Backspace, GetStyle()));
    AddSpecialKey(special, u"Delete", native::kDelete);
    if (isMultiLine) {
        AddSpecialKey(special, u"Tab", native::kTab);
        AddSpecialKey(special, u"Enter", native::kEnter, YMakeKeyPicture(YKeyPicture::Enter, GetStyle()));
    }
    if (!hasDigits || !(classes & YCharFilter::Punctuation) || !(classes & YCharFilter::Others))
        return;
    columns_.Add(AddChild<YSpacer>(u"spacer", kGap));
    YLayout& marks = AddColumn(u"SpecChar", 0);
    for (const std::u16string_view row : {u"+-/*=", u".,!?:", u"`@#$%", u"<>()~"})
        AddKeyRow(marks, row);
}

YLayout& YKeyboardControl::AddColumn(const YString& name, int share) {
    auto& column = AddChild<YContainer>(name);
    column.placing.ratio.width = share;
    columns_.Add(column);
    return column.AddLayout<YLayoutVertical>();
}

void YKeyboardControl::AddLetters() {
    YLayout& column = AddColumn(u"SpecKeys1", 0);
    YControl& modes = column.GetOwner();
    column.Add(modes.AddChild<YContainer>(u"Filler"));
    const auto addMode = [&](const YString& name, const YString& text, const YValueRef<YCheckBoxState>& state) {
        auto& box = modes.AddChild<YCheckBox>(name, YContentDataRef::FromText(YTranslate(text)), state);
        box.options.tabStop = false;
        column.Add(box);
        caps_.Add(box);
    };
    addMode(u"AutoCapsLock", u" Auto Caps ", YCheckedWhen(&hasAutoCaps_));
    addMode(u"CapsLock", u" Caps Lock ", YCheckedWhen(&hasCapsLock_));
    addMode(u"NoCapsLock", u" Disabled ", {});

    YLayout& letters = AddColumn(u"Letters", 10);
    AddKeyRow(letters, u"QWERTYUIOP");
    AddKeyRow(letters, u"ASDFGHJKL", 10, 10);
    AddKeyRow(letters, u"ZXCVBNM", 20, 30);
    AddKeyRow(letters, u" ", 30, 40);
    columns_.Add(AddChild<YSpacer>(u"spacer", kGap));
}

void YKeyboardControl::AddKeyRow(YLayout& column, std::u16string_view characters, int left, int right) {
    auto& row = column.GetOwner().AddChild<YContainer>(YString(characters));
    row.AddLayout<YLayoutOccupyBorder>(left, 0, right, 0);
    auto& layout = row.AddLayout<YLayoutHorizontal>();
    column.Add(row);
    for (const char16_t character : characters)
        AddCharacter(row, layout, character);
}

void YKeyboardControl::AddCharacter(YControl& row, YLayout& layout, char16_t character) {
    const YString text = YString::FromChar(character);
    auto& key = row.AddChild<YButton>(character == u' ' ? u"Spacebar" : text, YContentDataRef::FromText(text),
                                      [this, character](const YOnClickParams&) { Type(character); });
    key.options.tabStop = false;
    key.SetFont(YStdFont::Large1);
    key.SetEnabled(filter_.Accepts(character));
    layout.Add(key);
}

void YKeyboardControl::AddSpecialKey(YLayout& column, const YString& text, int key,
                                     std::shared_ptr<const YAlphaMask> picture) {
    const YString shown = YTranslate(text);
    auto& button = column.GetOwner().AddChild<YButton>(
        text, picture ? YContentDataRef::FromTextAndPicture(shown, picture) : YContentDataRef::FromText(shown),
        [this, key](const YOnClickParams&) { Press(key); });
    button.options.tabStop = false;
    column.Add(button);
}

void YKeyboardControl::Type(char16_t character) {
    if (!target)
        return;
    const bool isCapital = hasAutoCaps_ ? target->BeginsSentence() : hasCapsLock_;
    if (character >= u'A' && character <= u'Z' && !isCapital)
        character += u'a' - u'A';
    target->ProcessSystemEvent({.kind = YSystemEvent::Kind::Character, .character = character});
}

void YKeyboardControl::Press(int key) {
    if (!target)
        return;
    YModifiers modifiers = GetKeyboardModifiers();
    if (key == native::kTab)  // alone it would move the focus
        modifiers.bits |= native::kControl;
    for (const auto kind : {YSystemEvent::Kind::KeyDown, YSystemEvent::Kind::KeyUp})
        target->ProcessSystemEvent({.kind = kind, .modifiers = modifiers, .key = key});
}
