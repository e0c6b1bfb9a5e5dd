#pragma once

#include "plugin/YPluginNotifyParams.h"

// The way back from an effect to its host.
struct YPluginCallback {
    using Function = intptr_t (*)(void* context, int32_t opcode, YPluginNotifyParams* block);

    // Answers -1 when nobody listens.
    intptr_t Invoke(int32_t opcode, YPluginNotifyParams block = {}) const {
        return function ? function(context, opcode, &block) : -1;
    }

    void* context = nullptr;
    Function function = nullptr;
};
