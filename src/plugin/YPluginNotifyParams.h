#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "core/YObject.h"

// The parameter block of every call between a host and an effect, in both directions. Separately built programs use
// it: its layout never changes.
struct YPluginNotifyParams {
    struct Argument {
        enum Kind : int32_t { Empty = 0, Value = 1, Owned = 2 };  // owned: a YObject that ends with the block

        int32_t kind = Empty;
        intptr_t value = 0;  // an integer or a pointer, as each opcode defines
    };

    YPluginNotifyParams() = default;
    YPluginNotifyParams(const YPluginNotifyParams&) = delete;
    YPluginNotifyParams& operator=(const YPluginNotifyParams&) = delete;
    ~YPluginNotifyParams() {
        for (int i = 3; i >= 0; i--)
            Own(i, nullptr);
    }
    explicit YPluginNotifyParams(intptr_t value0, intptr_t value1 = 0, intptr_t value2 = 0, intptr_t value3 = 0)
        : arguments{{Argument::Value, value0},
                    {Argument::Value, value1},
                    {Argument::Value, value2},
                    {Argument::Value, value3}} {}

    template <class T>
    T* Pointer(int index) const {
        return reinterpret_cast<T*>(arguments[index].value);
    }
    void Own(int index, std::unique_ptr<YObject> object) {
        const Argument before = std::exchange(arguments[index], {object ? Argument::Owned : Argument::Empty,
                                                                 reinterpret_cast<intptr_t>(object.release())});
        if (before.kind == Argument::Owned)
            delete reinterpret_cast<YObject*>(before.value);
    }

    Argument arguments[4];
};

// The function through which a host program reaches an effect. Without an instance it makes one first.
using YPluginInterface = intptr_t (*)(void* instance, int32_t opcode, YPluginNotifyParams* block);

enum class YPluginOpcode : int32_t {
    Connect = 0,  // host context, host callback; answers the instance
    Close = 1,
    GetDescription = 2,
    Start = 3,
    ParameterChanged = 4,  // index
    CreateEditor = 5,      // parent control, panel of parameters or 0
    DestroyEditor = 6,
    GetInstance = 7,
    StoreSettings = 11,  // XML item
    LoadSettings = 12,   // XML item
    Unused13 = 13,
    Morph = 15,            // pointer to a double, the amount
    InitProcessing = 100,  // channels, pointer to a double, the sample rate
    Process = 101,         // ignored, inputs, outputs, samples
    Query102 = 102,        // 1
    GetLatency = 103,
    Unused104 = 104,
    GetMaxLatency = 105,
    ProcessUpdate = 106,
    Unused107 = 107,
};

enum class YPluginNotification : int32_t {
    Changed = 1,                     // by the user, beside the parameters
    ParametersChanged = 2,           // many at once
    RefreshRows = 3,                 // index, -1 for all
    TemporaryParametersEnd = 4,      // nothing uses them any more when this comes back
    TemporaryParametersChanged = 5,  // there are others
};
