#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "controls/YWindow.h"

// Which channels are processed in surround mode. Each click takes effect at once.
class SurroundSettingsWindow : public YWindow {
public:
    SurroundSettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin);

    static constexpr char16_t kHelp[] =
        u"<name>Surround settings</name> define which of the 8 channels are processed in surround mode. The table "
        u"shows which loudspeaker each channel usually feeds.";
};
