#pragma once

#include "core/YEnum.h"

// The element of the style that paints a control's background. An Empty control paints nothing at all: it only holds
// others.
enum class YControlType {
    Empty,
    NoBackground,
    Window,
    Panel,
    Control,
    Static,
    Button,
    CaptionButton,
    CheckBox,
    Tracker,
    Rotator,
    Knob,
    HScrollBar,
    VScrollBar,
    Edit,
    Switcher,
    ProgressBar,
    ListBox,
    TreeControl,
    TabSet,
    Menu,
    MenuBar,
};

template <>
struct YEnumTable<YControlType> {
    static constexpr std::u16string_view names[] = {
        u"empty",       u"nobackground",  u"window",   u"panel",    u"control",     u"static",
        u"button",      u"captionbutton", u"checkbox", u"tracker",  u"rotator",     u"knob",
        u"hscrollbar",  u"vscrollbar",    u"edit",     u"switcher", u"progressbar", u"listbox",
        u"treecontrol", u"tabset",        u"menu",     u"menubar"};
    static constexpr YControlType fallback = YControlType::Empty;
};

// The bar above a control that shows its caption and buttons.
enum class YCaptionType { None, Small, Normal, Large };

template <>
struct YEnumTable<YCaptionType> {
    static constexpr std::u16string_view names[] = {u"none", u"small", u"normal", u"large"};
    static constexpr YCaptionType fallback = YCaptionType::None;
};
