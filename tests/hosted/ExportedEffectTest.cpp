/*
 * Plays a host that is linked with the effect and knows it by one exported C function. The single
 * test goes through a whole life in order: Connect for an instance, Start, InitProcessing,
 * Process, a change of a parameter and Close. ForeignHost packs the values of each call into a
 * block and collects the notifications that come back.
 */
#include <gtest/gtest.h>

#include <vector>

#include "plugin/YPluginCallback.h"
#include "plugin/YPluginDescription.h"

// Declared by hand with C linkage, so the signature must match the definition: the linker doesn't
// compare the parameters.
extern "C" intptr_t QuellformAudioEffectPluginInterface(void* instance, int32_t opcode, YPluginNotifyParams* block);

namespace {

// A program that knows the effect only by its exported function.
class ForeignHost {
public:
    template <class... Values>
    intptr_t Call(YPluginOpcode opcode, Values... values) {
        // Whatever is passed must survive a cast to intptr_t; the sample rate, a double, is
        // therefore passed by address.
        YPluginNotifyParams block((intptr_t)values...);
        return QuellformAudioEffectPluginInterface(instance, static_cast<int32_t>(opcode), &block);
    }
    intptr_t Call(YPluginOpcode opcode) {
        return QuellformAudioEffectPluginInterface(instance, static_cast<int32_t>(opcode), nullptr);
    }
    static intptr_t Listen(void* context, int32_t code, YPluginNotifyParams*) {
        static_cast<ForeignHost*>(context)->notifications.push_back(code);
        return 0;
    }

    void* instance = nullptr;
    std::vector<int> notifications;
};

}  // namespace

TEST(ExportedEffect, ServesAHostFromFirstToLastCall) {
    using enum YPluginOpcode;
    ForeignHost host;
    // The instance is still null in this call. The effect gets the ForeignHost as context, and
    // Listen casts it back.
    host.instance = reinterpret_cast<void*>(host.Call(Connect, &host, &ForeignHost::Listen));
    ASSERT_NE(host.instance, nullptr);
    EXPECT_EQ(host.Call(GetInstance), reinterpret_cast<intptr_t>(host.instance));
    auto& description = *reinterpret_cast<YPluginDescription*>(host.Call(GetDescription));
    EXPECT_EQ(description.parameters.size(), 37u);
    EXPECT_EQ(host.Call(Start), 0);

    const double sampleRate = 48000;
    EXPECT_EQ(host.Call(InitProcessing, 2, &sampleRate), 0);
    std::vector<float> input(20000);
    std::vector<float> output(input.size());
    // With a latency of 8192 samples this impulse must appear at 10000 + 8192 = 18192, before the
    // end of the 20000 samples.
    input[10000] = 0.5f;
    const float* inputs[] = {input.data(), input.data()};
    float* outputs[] = {output.data(), output.data()};
    EXPECT_EQ(host.Call(Process, 0, inputs, outputs, input.size()), 0);
    EXPECT_EQ(host.Call(GetLatency), 8192);
    EXPECT_GT(output[18192], 0.1f);

    // Automatic release offers a parameter that was of no use before.
    description.parameters[16].value = 1;
    EXPECT_EQ(host.Call(ParameterChanged, 16), 0);
    EXPECT_TRUE(description.parameters[17].enabled);
    host.Call(ProcessUpdate);
    // Close comes later, so this list covers what was sent between Connect and ProcessUpdate.
    EXPECT_EQ(host.notifications, std::vector{static_cast<int>(YPluginNotification::ParametersChanged)});
    EXPECT_EQ(host.Call(YPluginOpcode{99}), -1);
    EXPECT_EQ(host.Call(Close), 0);
}
