#pragma once

#include <cstdint>
#include <memory>

class YAudioPlugin;

// The editor as the plug-in object and the host adapters see it. Whatever is drawn stays behind it, so everything
// works without one. GUI thread.
class YAudioPluginEditor {
public:
    struct Size {
        int width = 0;
        int height = 0;
    };

    virtual ~YAudioPluginEditor() = default;

    virtual bool AttachTo(uintptr_t hostWindow) = 0;  // shows itself inside a window of the host
    virtual void Detach() = 0;
    virtual Size GetSize() = 0;
    virtual void SetSize(Size size) = 0;
    virtual bool OnKey(bool isDown, int virtualKey, char16_t character) = 0;  // true when it used the key
};

// Makes the editor of a plug-in object; null when there is no display. The host's room knows it and hands it over.
using YMakeAudioPluginEditor = std::unique_ptr<YAudioPluginEditor> (*)(YAudioPlugin& plugin);
