/*
 * Translates X keysyms into the key codes of Keys.h. Letters, digits, the number pad and function
 * keys lie in unbroken runs and are computed; the rest is looked up in a table. The result depends
 * on the keysym alone, with no state kept between calls.
 */
#include "platform/window/Keys.h"

#include <xkbcommon/xkbcommon-keysyms.h>

#include <algorithm>
#include <iterator>

namespace native {

namespace {

// Several keysyms may share a key, as left and right Shift do, but each keysym should stand here
// once, since the search stops at the first match.
struct Row {
    std::uint32_t keysym;
    int key;
};

// Keys of marks have the code of their place on a US keyboard.
constexpr Row kRows[] = {
    {XKB_KEY_BackSpace, kBackspace},
    {XKB_KEY_Tab, kTab},
    {XKB_KEY_ISO_Left_Tab, kTab},
    {XKB_KEY_Clear, kClear},
    {XKB_KEY_Return, kEnter},
    {XKB_KEY_Shift_L, kShiftKey},
    {XKB_KEY_Shift_R, kShiftKey},
    {XKB_KEY_Control_L, kControlKey},
    {XKB_KEY_Control_R, kControlKey},
    {XKB_KEY_Alt_L, kAltKey},
    {XKB_KEY_Alt_R, kAltKey},
    {XKB_KEY_Meta_L, kAltKey},
    {XKB_KEY_Meta_R, kAltKey},
    {XKB_KEY_Pause, kPause},
    {XKB_KEY_Caps_Lock, kCapsLock},
    {XKB_KEY_Escape, kEscape},
    {XKB_KEY_space, kSpace},
    {XKB_KEY_Page_Up, kPageUp},
    {XKB_KEY_Page_Down, kPageDown},
    {XKB_KEY_End, kEnd},
    {XKB_KEY_Home, kHome},
    {XKB_KEY_Left, kLeft},
    {XKB_KEY_Up, kUp},
    {XKB_KEY_Right, kRight},
    {XKB_KEY_Down, kDown},
    {XKB_KEY_Select, kSelect},
    {XKB_KEY_Print, kPrintScreen},
    {XKB_KEY_Insert, kInsert},
    {XKB_KEY_Delete, kDelete},
    {XKB_KEY_Help, kHelp},
    {XKB_KEY_Menu, kMenuKey},
    {XKB_KEY_Num_Lock, kNumLock},
    {XKB_KEY_Scroll_Lock, kScrollLock},
    {XKB_KEY_KP_Multiply, kMultiply},
    {XKB_KEY_KP_Add, kAdd},
    {XKB_KEY_KP_Separator, kSeparator},
    {XKB_KEY_KP_Subtract, kSubtract},
    {XKB_KEY_KP_Decimal, kDecimal},
    {XKB_KEY_KP_Divide, kDivide},
    {XKB_KEY_KP_Enter, kEnter},
    {XKB_KEY_KP_Home, kHome},
    {XKB_KEY_KP_Left, kLeft},
    {XKB_KEY_KP_Up, kUp},
    {XKB_KEY_KP_Right, kRight},
    {XKB_KEY_KP_Down, kDown},
    {XKB_KEY_KP_Page_Up, kPageUp},
    {XKB_KEY_KP_Page_Down, kPageDown},
    {XKB_KEY_KP_End, kEnd},
    {XKB_KEY_KP_Begin, kClear},
    {XKB_KEY_KP_Insert, kInsert},
    {XKB_KEY_KP_Delete, kDelete},
    {XKB_KEY_semicolon, 0xBA},
    {XKB_KEY_equal, 0xBB},
    {XKB_KEY_comma, 0xBC},
    {XKB_KEY_minus, 0xBD},
    {XKB_KEY_period, 0xBE},
    {XKB_KEY_slash, 0xBF},
    {XKB_KEY_grave, 0xC0},
    {XKB_KEY_bracketleft, 0xDB},
    {XKB_KEY_backslash, 0xDC},
    {XKB_KEY_bracketright, 0xDD},
    {XKB_KEY_apostrophe, 0xDE},
    {XKB_KEY_less, 0xE2},
};

}  // namespace

int KeyFromKeysym(std::uint32_t keysym) {
    // Small letters take the code of their capital: XKB_KEY_c is 2 past XKB_KEY_a and gives 'C'.
    if (keysym >= XKB_KEY_a && keysym <= XKB_KEY_z)
        return static_cast<int>(keysym - XKB_KEY_a) + 'A';
    // These keysyms equal their ASCII codes already.
    if ((keysym >= XKB_KEY_A && keysym <= XKB_KEY_Z) || (keysym >= XKB_KEY_0 && keysym <= XKB_KEY_9))
        return static_cast<int>(keysym);
    // XKB_KEY_KP_7 gives 0x60 + 7 = 0x67, which differs from the 7 of the top row, 0x37.
    if (keysym >= XKB_KEY_KP_0 && keysym <= XKB_KEY_KP_9)
        return static_cast<int>(keysym - XKB_KEY_KP_0) + kNumPad0;
    // XKB_KEY_F5 gives 0x70 + 4 = 0x74. The codes run on to 0x87 for F24, though the enum names
    // only the first.
    if (keysym >= XKB_KEY_F1 && keysym <= XKB_KEY_F24)
        return static_cast<int>(keysym - XKB_KEY_F1) + kF1;
    // A mark that needs Shift on a US keyboard, such as XKB_KEY_plus, is not in the table and
    // gives 0.
    const Row* row = std::ranges::find(kRows, keysym, &Row::keysym);
    return row == std::end(kRows) ? 0 : row->key;
}

}  // namespace native
