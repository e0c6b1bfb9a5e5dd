#pragma once

#include "core/YEnum.h"

// What every style supplies under fixed names. Definitions of styles, layouts and rich text use the names.

// Of surfaces that controls paint themselves, before scaling. The style's pictures are as round.
constexpr int kYCornerRadius = 4;

enum class YStdFont { Normal, Bold, Italic, Small, Large1, Large2, Large3, Large4 };

template <>
struct YEnumTable<YStdFont> {
    static constexpr std::u16string_view names[] = {u"normal", u"bold",   u"italic", u"small",
                                                    u"large1", u"large2", u"large3", u"large4"};
    static constexpr YStdFont fallback = YStdFont::Normal;
};

enum class YStdColor { Text, Shape, Highlight, Light, Dark, Red, Green, Blue };

template <>
struct YEnumTable<YStdColor> {
    static constexpr std::u16string_view names[] = {u"text", u"shape", u"highlight", u"light",
                                                    u"dark", u"red",   u"green",     u"blue"};
    static constexpr YStdColor fallback = YStdColor::Text;
};

// The large pictures of messages.
enum class YStdBitmap { Yes, No, Notice, Question, Exclamation };

template <>
struct YEnumTable<YStdBitmap> {
    static constexpr std::u16string_view names[] = {u"yes", u"no", u"notice", u"question", u"exclamation"};
    static constexpr YStdBitmap fallback = YStdBitmap::Yes;
};

enum class YStdCursor {
    Arrow,
    Wait,
    Cross,
    IBeam,
    Link,
    No,
    Pen,
    Eraser,
    Selection,
    Move,
    Size,
    ArrowUD,
    ArrowLR,
    Hollow,  // while a value is dragged
};

template <>
struct YEnumTable<YStdCursor> {
    static constexpr std::u16string_view names[] = {u"arrow", u"wait",    u"cross",   u"ibeam",     u"link",
                                                    u"no",    u"pen",     u"eraser",  u"selection", u"move",
                                                    u"size",  u"arrowud", u"arrowlr", u"hollow"};
    static constexpr YStdCursor fallback = YStdCursor::Arrow;
};

// Lengths in pixels and opacities 0..255; the names are the attributes of a style's definition.
enum class YStdMetric {
    LayoutSpace,  // between the controls of a layout
    ScrollerLayoutSpace,
    ContentXSpace,  // between a text and the picture beside it
    ContentYSpace,  // the same, one above the other
    ContentXBorder,
    ContentYBorder,
    ListBoxItemHeight,
    ListBoxItemCheckBoxSize,
    TreeItemHeight,
    TreeItemCheckBoxSize,
    AlphaEnabled,  // opacity of pictures
    AlphaDisabled,
    TabSetLeftSize,
    TabSetRightSize,
    TabSetOverlapSize,
    MenuBarLeftSize,
    MenuBarRightSize,
    MenuBarOverlapSize,
    CheckBoxIconSize,
    MaxStdIconSizeX,
    MaxStdIconSizeY,
    MaxStdBitmapSizeX,
    MaxStdBitmapSizeY,
    HSplitterSize,
    VSplitterSize,
    WindowBorderSizeX,
    WindowBorderSizeY,
};

template <>
struct YEnumTable<YStdMetric> {
    static constexpr std::u16string_view names[] = {u"deflayoutspace",
                                                    u"scrollerlayoutspace",
                                                    u"xspaceinycontent",
                                                    u"yspaceinycontent",
                                                    u"xborderinycontent",
                                                    u"yborderinycontent",
                                                    u"defaultlistboxitemheight",
                                                    u"listboxitemcheckboxsize",
                                                    u"defaulttreeitemheight",
                                                    u"treeitemcheckboxsize",
                                                    u"alphaenabled",
                                                    u"alphadisabled",
                                                    u"tabsetleftsize",
                                                    u"tabsetrightsize",
                                                    u"tabsetoverlapsize",
                                                    u"menubarleftsize",
                                                    u"menubarrightsize",
                                                    u"menubaroverlapsize",
                                                    u"checkboxiconsize",
                                                    u"maxstdiconsizex",
                                                    u"maxstdiconsizey",
                                                    u"maxstdbitmapsizex",
                                                    u"maxstdbitmapsizey",
                                                    u"hsplittersize",
                                                    u"vsplittersize",
                                                    u"windowbordersizex",
                                                    u"windowbordersizey"};
    static constexpr YStdMetric fallback = YStdMetric::LayoutSpace;
};

enum class YCheckBoxState { Off, On, Grayed };

template <>
struct YEnumTable<YCheckBoxState> {
    static constexpr std::u16string_view names[] = {u"off", u"on", u"grayed"};
    static constexpr YCheckBoxState fallback = YCheckBoxState::Off;
};

enum class YStdIcon {
    Left,
    Right,
    Up,
    Down,
    Add,
    Delete,
    MoveUp,
    MoveDown,
    Duplicate,
    Report,
    List,
    Eye,
    Plus,
    Minus,
    Mul,
    Div,
    Close,
    Maximize,
    Unmaximize,
    Minimize,
    Help,
    Collapse,
    Load,
    Save,
    SaveAs,
    DeleteFile,
    Directory,
    DirectoryUp,
    Cancel,
    Ok,
    Default,
    Enable,
    Pencil,
    Selector,
    Eraser,
    Arrow,
    ClipboardCopy,
    ClipboardPaste,
    Process,
    Play,
    Pause,
    ZoomIn,
    ZoomOut,
    ZoomDefault,
    Bullet1,
    Bullet2,
    Bullet3,
    CheckBoxOff,
    CheckBoxOn,
    CheckBoxGrayed,
    WWW,
    Mail,
    Phone,
};

template <>
struct YEnumTable<YStdIcon> {
    static constexpr std::u16string_view names[] = {
        u"left",          u"right",          u"up",        u"down",        u"add",     u"delete",
        u"moveup",        u"movedown",       u"duplicate", u"report",      u"list",    u"eye",
        u"plus",          u"minus",          u"mul",       u"div",         u"close",   u"maximize",
        u"unmaximize",    u"minimize",       u"help",      u"collapse",    u"load",    u"save",
        u"saveas",        u"deletefile",     u"directory", u"directoryup", u"cancel",  u"ok",
        u"default",       u"enable",         u"pencil",    u"selector",    u"eraser",  u"arrow",
        u"clipboardcopy", u"clipboardpaste", u"process",   u"play",        u"pause",   u"zoomin",
        u"zoomout",       u"zoomdefault",    u"bullet1",   u"bullet2",     u"bullet3", u"checkboxoff",
        u"checkboxon",    u"checkboxgrayed", u"www",       u"mail",        u"phone"};
    static constexpr YStdIcon fallback = YStdIcon::Left;
};
