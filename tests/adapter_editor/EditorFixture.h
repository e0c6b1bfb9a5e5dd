/*
 * Opens a plugin's editor in a simulated host window and drives it as a user would. Tests find
 * controls by name, click them or choose menu rows on the test desktop, and call Tick, which moves
 * the clock and gives the editor its turns. What the plugin reports on the way is kept by a
 * recording host for the test to read. The desktop is passed in and has to outlive the object.
 */
#pragma once

#include "adapter/Player.h"
#include "adapter/editor/YCustomEditor.h"
#include "adapter/editor/YSetEditorMakers.h"
#include "controls/YCaptionButton.h"
#include "controls/YTracker.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "plugin/editor/YEditorInHost.h"
#include "style/YTexturedStyle.h"

struct RecordingHost : YAudioPluginAdapter {
    // Each index has its own list, so the order of values is kept within a parameter and not
    // between two.
    void SendAutomation(int index, double position) override { values[index].push_back(position); }
    void SendBypassAutomation(bool isBypassed) override { bypass = isBypassed; }
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
    void ReportLatency() override { latencies++; }
    void BeginEdit(int index) override { edits.push_back(index); }
    void EndEdit(int index) override { edits.push_back(-index); }
    void ReportChange() override { changes++; }
    void ChangeEditorSize(int width, int height) override { size = {width, height}; }

    std::map<int, std::vector<double>> values;
    std::vector<int> edits;  // negative: the end
    bool bypass = false;
    int latencies = 0;
    int changes = 0;
    YSize size;
};

// A plug-in object with its editor in a window of the host.
class OpenPlugin {
public:
    explicit OpenPlugin(TestDesktop& desktop, const YEdition& edition = kFullEdition)
        : plugin(edition), desktop_(desktop) {
        // The host and the editor's makers are set before the editor is created, so that it finds
        // both in place.
        plugin.host = &host;
        YSetEditorMakers(plugin);
        plugin.CreateEditor();
        const auto size = Editor().GetSize();
        Editor().AttachTo(desktop.user.MakeHostWindow({100, 20, 100 + size.width, 20 + size.height}));
        Tick();
    }
    // The editor goes first, while the plugin and its host still exist.
    ~OpenPlugin() { plugin.DestroyEditor(); }

    YAudioPluginEditor& Editor() { return *plugin.GetEditor(); }
    YControl& Window() { return static_cast<YEditorInHost&>(Editor()).GetWindow(); }
    void Tick() {
        desktop_.user.Advance(50);
        Editor().RunTurn();
        Editor().RunTurn();  // what was posted
    }

    template <class Control = YControl>
    Control& Find(const YString& name) {
        YControl* found = Find(Window(), name);
        if (!found)
            YRaise(u"There is no {0}.", name);
        // A name that is missing raises above; a control of another type throws std::bad_cast
        // here.
        return dynamic_cast<Control&>(*found);
    }
    YControl& Row(int record) {
        return *Find<YAudioEffectPluginToAudioPluginAdapter::PluginParametersExt>(u"MainPluginParameters")
                    .GetControl(record);
    }
    void Click(YControl& control) {
        desktop_.user.Advance(150);  // a click right behind a menu that has closed would be the menu's
        // The middle of the width, 3 below the top: a control 80 wide is hit 40 from its left
        // edge.
        const YPoint place = control.GetScreenOrigin() + YPoint{control.GetSize().width / 2, 3};
        desktop_.user.Click({place.x, place.y});
        Tick();
    }
    void Press(const YString& name) {  // in the caption bar
        for (const auto& button : Window().GetExtraCaptionButtons())
            if (button->name == name)
                return button->OnStyleButtonClick(Window(), !button->switched.Get());
        YRaise(u"There is no button {0}.", name);
    }
    void ChooseRow(int row) {  // of the menu that is open
        // Home makes the count start at the first entry, whichever was marked; row 3 is then Home,
        // three times Down and Enter.
        desktop_.user.Key(native::kHome);
        for (int i = 0; i < row; i++)
            desktop_.user.Key(native::kDown);
        desktop_.user.Key(native::kEnter);
        Tick();
    }

    int Index(const YString& id) const { return plugin.FindParameterIndex(id); }
    double Get(const YString& id) const { return plugin.GetParameter(Index(id)); }

    // Searches depth first and takes the first match, a parent before its children; null if there
    // is none.
    static YControl* Find(YControl& control, const YString& name) {
        if (control.GetName() == name)
            return &control;
        for (const auto& child : control.GetChildren())
            if (YControl* found = Find(*child, name))
                return found;
        return nullptr;
    }

    // Declared before the plugin, so it is destroyed after it; the plugin holds a pointer to it.
    RecordingHost host;
    TestPlugin plugin;

private:
    TestDesktop& desktop_;
};

// The library ends after everything that is drawn.
struct EditorTest : testing::Test, TestLibrary, TestDesktop {};
