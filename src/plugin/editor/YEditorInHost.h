#pragma once

#include "plugin/editor/YEditor.h"

// An editor's window as hosts drive it. Every call may come on another thread than the one before, in any order, and
// with the host's own window gone already.
class YEditorInHost final : public YAudioPluginEditor {
public:
    using MakeWindow = std::unique_ptr<YAudioPlugin::YEditor> (*)(YAudioPlugin& plugin);

    static std::unique_ptr<YAudioPluginEditor> Make(YAudioPlugin& plugin, MakeWindow make);  // null without a display
    ~YEditorInHost() override;

    YAudioPlugin::YEditor& GetWindow() const { return *window_; }

    bool AttachTo(uintptr_t hostWindow) override;
    void Detach() override;
    Size GetSize() override;
    Size GetSmallestSize() override;
    void SetSize(Size size) override;
    bool OnKey(bool isDown, int virtualKey, char16_t character) override;
    void RunTurn() override;
    int GetEventDescriptor() override;

private:
    explicit YEditorInHost(std::unique_ptr<YAudioPlugin::YEditor> window) : window_(std::move(window)) {}

    std::unique_ptr<YAudioPlugin::YEditor> window_;
};

// plugin.SetEditorMaker(YMakeEditor<MyEditor>), where MyEditor is made of the plug-in object.
template <class Editor>
std::unique_ptr<YAudioPluginEditor> YMakeEditor(YAudioPlugin& plugin) {
    return YEditorInHost::Make(plugin, [](YAudioPlugin& owner) -> std::unique_ptr<YAudioPlugin::YEditor> {
        return std::make_unique<Editor>(owner);
    });
}
