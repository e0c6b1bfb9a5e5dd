#include "host/YHostKey.h"

#include "platform/window/Keys.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

// Keys that write nothing, by the host's numbers from 1 on. 0: the editor has no use for this one.
constexpr int kKeys[] = {
    0,
    native::kBackspace,
    native::kTab,
    0,  // clear
    native::kEnter,
    0,  // pause
    native::kEscape,
    native::kSpace,
    native::kPageDown,
    native::kEnd,
    native::kHome,
    native::kLeft,
    native::kUp,
    native::kRight,
    native::kDown,
    native::kPageUp,
    native::kPageDown,
    0,  // select
    native::kPrintScreen,
    native::kEnter,
    0,  // snapshot
    native::kInsert,
    native::kDelete,
    native::kHelp,
};

YModifiers GetModifiers() {
    YWindows* windows = YWindows::Get();
    if (!windows)
        return {};
    auto& system = static_cast<YWindowSystemNative&>(windows->GetSystem());
    const native::HostCall call(system.GetDesktop());
    return system.GetModifierState();
}

// Some hosts send the character that the key writes without Shift.
char16_t AddShift(char16_t character) {
    if (character >= u'a' && character <= u'z')
        return character - u'a' + u'A';
    return character >= u'0' && character <= u'9' ? u")!@#$%^&*("[character - u'0'] : character;
}

int GetKeyOf(char16_t character) {
    if (character >= u'a' && character <= u'z')
        return character - u'a' + u'A';
    const bool isKey = (character >= u'A' && character <= u'Z') || (character >= u'0' && character <= u'9');
    return isKey ? character : 0;
}

// What a key writes; 0: nothing, then its number counts. Hosts tell the number pad in three ways: by the character, by
// the number of the key, or by that of the desktop, which stands in place of the character.
char16_t GetWritten(int hostKey, char16_t character) {
    constexpr int kPadDigits = 24, kPadSigns = 34, kPadEnd = 40;
    constexpr char16_t kDesktopKeys = 0xFE00, kDesktopPad = 0xFF80;
    if (!character && hostKey >= kPadDigits && hostKey < kPadEnd)
        return static_cast<char16_t>(hostKey < kPadSigns ? u'0' + hostKey - kPadDigits : u'*' + hostKey - kPadSigns);
    if (character >= kDesktopPad + u'*' && character <= kDesktopPad + u'9')
        return character - kDesktopPad;
    return character < u' ' || character >= kDesktopKeys ? 0 : character;
}

}  // namespace

bool YSendHostKey(YAudioPluginEditor& editor, bool isDown, int hostKey, char16_t character) {
    character = GetWritten(hostKey, character);
    const bool isKnown = hostKey >= 0 && hostKey < static_cast<int>(std::size(kKeys));
    const int key = character || !isKnown ? 0 : kKeys[hostKey];
    if (key == native::kSpace)
        character = u' ';
    if (!character)
        return key && editor.OnKey(isDown, key, 0);
    const YModifiers modifiers = GetModifiers();
    if (modifiers.Shift())
        character = AddShift(character);
    const bool isCommand = modifiers.Control() || modifiers.Alt();  // writes nothing
    return editor.OnKey(isDown, GetKeyOf(character), isCommand ? 0 : character);
}
