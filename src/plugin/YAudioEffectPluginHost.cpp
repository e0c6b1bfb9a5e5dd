/*
 * Talks to an effect through its one entry function. The constructor connects and starts it, the
 * destructor closes it, and what the effect reports arrives in OnNotification, which finds its
 * host by the context pointer.
 */
#include "plugin/YAudioEffectPluginHost.h"

YAudioEffectPluginHost::YAudioEffectPluginHost(YPluginInterface effect) : interface_(effect) {
    if (!effect)
        YRaise(u"Error creating plugin.");
    // The effect gets the address of this object as context, so the object must stay where it is
    // as long as the effect lives.
    YPluginNotifyParams block(reinterpret_cast<intptr_t>(this), reinterpret_cast<intptr_t>(&OnNotification));
    const intptr_t instance = effect(nullptr, static_cast<int32_t>(YPluginOpcode::Connect), &block);
    // Both 0 and -1 mean that there is no instance.
    if (!instance || instance == -1)
        YRaise(u"Error creating plugin.");
    // The number is the address of the YPlugin part, so the cast has to go through that type.
    effect_ = static_cast<YAudioEffectPlugin*>(reinterpret_cast<YPlugin*>(instance));
    Send(YPluginOpcode::Start);
}

YAudioEffectPluginHost::~YAudioEffectPluginHost() {
    if (effect_)
        Send(YPluginOpcode::Close);
}

intptr_t YAudioEffectPluginHost::Send(YPluginOpcode opcode) {
    YPluginNotifyParams block;
    return interface_(static_cast<YPlugin*>(effect_), static_cast<int32_t>(opcode), &block);
}

intptr_t YAudioEffectPluginHost::OnNotification(void* context, int32_t opcode, YPluginNotifyParams*) {
    constexpr int32_t kLast = 7;
    // Unknown opcodes are refused before the counter is raised.
    if (opcode < static_cast<int32_t>(YPluginNotification::Changed) || opcode > kLast)
        return -1;
    auto& host = *static_cast<YAudioEffectPluginHost*>(context);
    // Raised before the handlers run, so that they already see the new count.
    host.changes.Raise();
    const auto tell = [](const std::function<void()>& handler) {
        if (handler)
            handler();
    };
    switch (static_cast<YPluginNotification>(opcode)) {
        case YPluginNotification::Changed:
            tell(host.onEdit);
            break;
        case YPluginNotification::TemporaryParametersEnd:
            tell(host.onTemporaryEnd);
            break;
        case YPluginNotification::TemporaryParametersChanged:
            tell(host.onTemporaryChanged);
            break;
        default:
            break;
    }
    return 0;
}
