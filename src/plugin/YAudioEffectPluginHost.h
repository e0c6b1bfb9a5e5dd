#pragma once

#include <functional>

#include "plugin/YAudioEffectPlugin.h"
#include "plugin/YChangeCounter.h"

// The host's side of the effect interface: makes an effect, hears what it tells and ends it.
class YAudioEffectPluginHost {
public:
    explicit YAudioEffectPluginHost(YPluginInterface effect);  // raises when it makes none
    ~YAudioEffectPluginHost();
    YAudioEffectPluginHost(const YAudioEffectPluginHost&) = delete;
    YAudioEffectPluginHost& operator=(const YAudioEffectPluginHost&) = delete;

    YAudioEffectPlugin& GetEffect() const { return *effect_; }
    YPluginDescription& GetDescription() const { return effect_->GetDescription(); }
    YPluginInterface GetInterface() const { return interface_; }  // makes further effects of its kind

    // The effect changed parameters by itself: whoever shows them reads them again.
    YChangeCounter changes;
    std::function<void()> onEdit;  // the user has changed something else of the effect. GUI thread.
    // The effect's temporary parameters end, or there are others. Any thread but that of the sound.
    std::function<void()> onTemporaryEnd;
    std::function<void()> onTemporaryChanged;

private:
    intptr_t Send(YPluginOpcode opcode);
    static intptr_t OnNotification(void* context, int32_t opcode, YPluginNotifyParams* block);

    YPluginInterface interface_;
    YAudioEffectPlugin* effect_;  // ends itself when it is told to close
};
