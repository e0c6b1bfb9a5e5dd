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
    virtual Size GetSize() = 0;  // also before it is attached
    virtual Size GetSmallestSize() = 0;
    virtual void SetSize(Size size) = 0;                                      // by the host, which is never asked back
    virtual bool OnKey(bool isDown, int virtualKey, char16_t character) = 0;  // true when it used the key

    // Handles events, repaints and timers without waiting, whenever the host's timer calls or the descriptor has
    // something to read. Parameters that it has moved go to the host afterwards.
    virtual void RunTurn() = 0;
    virtual int GetEventDescriptor() = 0;  // of the display connection, once attached; -1 when there is none
};

// Makes the editor of a plug-in object; null when there is no display. The code in src/host hands it over.
using YMakeAudioPluginEditor = std::unique_ptr<YAudioPluginEditor> (*)(YAudioPlugin& plugin);
