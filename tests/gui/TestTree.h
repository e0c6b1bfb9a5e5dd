#pragma once

#include "controls/YWindowRecord.h"
#include "gui/PlainStyle.h"

// A tree of controls that is laid out and painted like a window, without any window system.
struct TestTree {
    // Of this size, or as large as its content needs.
    explicit TestTree(YSize size = {}) : size(size) {
        root.SetStyle(&style);
        root.SetControlType(YControlType::Window);
        root.options.tabStop = false;
        root.GetWindowOptions().savesFile = false;
    }

    void Show() {
        root.PrepareShow();
        if (!size.IsEmpty())
            root.SetSize(size);
        root.PaintWindow(false);
    }
    std::vector<YString> Repaint() {  // answers what was painted
        style.painted.clear();
        root.PaintWindow(false);
        return style.painted;
    }
    YColor At(int x, int y) const { return root.GetWindowRecord().image.GetRow(y)[x]; }

    bool Send(YSystemEvent::Kind kind, YPoint point) { return root.SendSystemEvent({.kind = kind, .point = point}); }
    bool SendKey(YSystemEvent::Kind kind, int key, uint8_t modifiers = 0) {
        return root.SendSystemEvent({.kind = kind, .modifiers = {modifiers}, .key = key});
    }
    void Click(YPoint point) {
        Send(YSystemEvent::Kind::LeftDown, point);
        Send(YSystemEvent::Kind::LeftUp, point);
        YGlobalEventProcessor().ProcessPending();
    }

    YSize size;
    PlainStyle style;
    YControl root{nullptr, u"root"};
};

// A control of a fixed size, for layouts.
inline YControl& AddFixed(YControl& parent, const YString& name, YSize size) {
    YControl& control = parent.AddChild<YControl>(name);
    control.placing.minimalClientSize = size;
    control.placing.ratio = {0, 0};
    return control;
}

// Where a control stands in its parent, for comparisons that print themselves.
inline std::string PlaceOf(const YControl& control) {
    const YRect rect = control.GetRectInParent();
    return std::to_string(rect.left) + " " + std::to_string(rect.top) + " " + std::to_string(rect.right) + " " +
           std::to_string(rect.bottom);
}
