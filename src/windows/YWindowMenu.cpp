/*
 * Turns an ownerless window into a menu purely by options set at construction; the native window
 * system, for one, reads isMenu when showing it.
 */
#include "windows/YWindowMenu.h"

YWindowMenu::YWindowMenu(YString name) : YWindow(nullptr, std::move(name), {}) {
    YWindowOptions& how = GetWindowOptions();
    how.isMenu = true;
    how.centred = false;
    how.savesFile = false;
    how.hearsMouseInactive = true;
    how.closesWhenInactive = true;
    placing.exactSize = true;
    SetCaptionButtons({.close = true, .maximise = false, .minimise = false, .help = false});
    SetControlType(YControlType::Menu);
    SetCaptionType(YCaptionType::None);
}
