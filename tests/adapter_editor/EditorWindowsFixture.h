#pragma once

#include "adapter/TestPlugin.h"
#include "adapter/editor/YEditorWindows.h"
#include "controls/YCaptionButton.h"
#include "gui/TestDesktop.h"

// Hears what the user changes.
struct ListeningHost : YAudioPluginAdapter {
    void SendAutomation(int index, double position) override { heard[index] = position; }
    void SendBypassAutomation(bool) override {}
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
    void ReportLatency() override {}
    void BeginEdit(int) override {}
    void EndEdit(int) override {}
    void ChangeEditorSize(int, int) override {}

    std::map<int, double> heard;  // the newest position of each parameter
};

// A plug-in with a window that stands for its editor, and the user.
struct EditorWindowsFixture : TestLibrary, TestDesktop {
    EditorWindowsFixture() {
        plugin.host = &host;
        plugin.SetChannelCounts(2, 2);
        plugin.SetSampleRate(48000);
        plugin.Start();
        editor.Open();
    }

    YControl& GetWindow() { return *editor.GetWindowRecord().owned.back(); }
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
    void Tick() {
        Pump();
        YFollowEditorWindows(editor);
        Pump();
    }

    TestPlugin plugin;
    ListeningHost host;
    TestWindow editor;

private:
    template <class Control>
    static Control* Search(YControl& control, const YString& name) {
        if (control.GetName() == name)
            if (auto* found = dynamic_cast<Control*>(&control))
                return found;
        for (const auto& child : control.GetChildren())
            if (Control* found = Search<Control>(*child, name))
                return found;
        return nullptr;
    }
};
