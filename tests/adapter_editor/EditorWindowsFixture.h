/*
 * Opens a plugin's editor for a test and finds controls and caption buttons by name, by default in
 * the newest window that the editor's window owns. A name that leads nowhere raises an error, so a
 * test gets a reference and needs no null check.
 */
#pragma once

#include "adapter_editor/EditorFixture.h"

// The editor, and the window beside it that was opened last.
struct EditorWindowsFixture : TestLibrary, TestDesktop {
    // Looked up anew on each call, and the editor must own a window at that moment, since back()
    // of an empty list is undefined.
    YControl& GetWindow() { return *open.Window().GetWindowRecord().owned.back(); }
    template <class Control = YControl>
    Control& Find(const YString& name, YControl* in = nullptr) {
        if (Control* found = Search<Control>(in ? *in : GetWindow(), name))
            return *found;
        YRaise(u"There is no control {0}.", name);
    }
    void Press(YControl& captioned, const YString& name) {
        for (const auto& button : captioned.GetExtraCaptionButtons())
            if (button->name == name)
                return button->OnStyleButtonClick(captioned, !button->switched.Get());
        YRaise(u"There is no button {0}.", name);
    }
    // The newest value of each parameter that the host has heard of since the last call.
    std::map<int, double> TakeHeard() {
        std::map<int, double> heard;
        for (const auto& [index, positions] : std::exchange(open.host.values, {}))
            heard[index] = positions.back();
        return heard;
    }

    OpenPlugin open{*this};
    TestPlugin& plugin = open.plugin;

private:
    template <class Control>
    static Control* Search(YControl& control, const YString& name) {
        if (control.GetName() == name)
            if (auto* found = dynamic_cast<Control*>(&control))
                return found;
        // A control with the right name but the wrong type is passed over, and the search goes on
        // among its children.
        for (const auto& child : control.GetChildren())
            if (Control* found = Search<Control>(*child, name))
                return found;
        return nullptr;
    }
};
