/*
 * Builds a plug-in with an open editor inside a simulated host window, for tests that look at real
 * controls without a screen. Time and editor turns pass only when a test calls Tick.
 */
#pragma once

#include "adapter_editor/EditorFixture.h"
#include "plugin/YUserSettings.h"

// An editor in the standard look, as a host shows it.
struct StyledEditor : TestLibrary {
    explicit StyledEditor(const YEdition& edition = kFullEdition, YEditorMode mode = YEditorMode::Sliders)
        : plugin(edition) {
        // The mode is set before CreateEditor, so the editor is built in it.
        YUserSettings::SetEditorMode(mode);
        plugin.host = &host;
        YSetEditorMakers(plugin);
        plugin.CreateEditor();
        const auto size = plugin.GetEditor()->GetSize();
        plugin.GetEditor()->AttachTo(user->MakeHostWindow({100, 20, 100 + size.width, 20 + size.height}));
        Tick();
    }
    ~StyledEditor() { plugin.DestroyEditor(); }

    YControl& Window() { return static_cast<YEditorInHost&>(*plugin.GetEditor()).GetWindow(); }
    void Tick() {
        user->Advance(50);
        plugin.GetEditor()->RunTurn();
        plugin.GetEditor()->RunTurn();
    }

    // Owned by `windows`, which takes it over in its initializer; this pointer only gives access.
    // It must stay declared before `windows`.
    native::MemoryBackend* user = new native::MemoryBackend;
    YWindows windows{std::make_unique<YWindowSystemNative>(std::unique_ptr<native::MemoryBackend>(user)),
                     std::make_unique<YTexturedStyle>()};
    RecordingHost host;
    TestPlugin plugin;
};

// Searches depth first, starting with the control itself, and gives the first match or null.
inline YControl* FindControl(YControl& in, std::u16string_view name) {
    if (in.GetName() == name)
        return &in;
    for (const auto& child : in.GetChildren())
        if (YControl* found = FindControl(*child, name))
            return found;
    return nullptr;
}
