/*
 * Unpacks the host's opcodes and their argument blocks into calls of the effect's virtual methods,
 * and passes opcodes that it does not know on to YPlugin.
 */
#include "plugin/YAudioEffectPlugin.h"

intptr_t YAudioEffectPlugin::Dispatch(YPluginOpcode opcode, const YPluginNotifyParams& block) {
    switch (opcode) {
        case YPluginOpcode::InitProcessing:
            // The channel count is in the argument itself, but the sample rate is behind a
            // pointer. The settings are applied only after the effect knows both.
            InitProcessing(static_cast<int>(block.arguments[0].value), *block.Pointer<const double>(1));
            UpdateProcessing();
            CommitValues();
            return 0;
        case YPluginOpcode::Process:
            // Arguments 1 and 2 point to arrays with one pointer for each channel; argument 3 is
            // the number of samples.
            Process(block.Pointer<const float* const>(1), block.Pointer<float* const>(2),
                    static_cast<int>(block.arguments[3].value));
            return 0;
        case YPluginOpcode::Query102:
            return 1;
        case YPluginOpcode::GetLatency:
            return GetLatency();
        case YPluginOpcode::GetMaxLatency:
            return GetMaxLatency();
        case YPluginOpcode::ProcessUpdate:
            ProcessUpdate();
            return 0;
        case YPluginOpcode::Unused104:
        case YPluginOpcode::Unused107:
            return 0;
        default:
            return YPlugin::Dispatch(opcode, block);
    }
}
