#pragma once

#include <cstdint>
#include <span>

// The way from the plug-in object to the program that hosts it; each plug-in format implements it. Every operation
// may come from any thread, the audio thread included, and returns without waiting for the host's answer.
class YAudioPluginAdapter {
public:
    virtual ~YAudioPluginAdapter() = default;

    virtual void SendAutomation(int index, double position) = 0;  // the echo of it is ignored
    virtual void SendBypassAutomation(bool bypass) = 0;
    virtual void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) = 0;  // sent after the block
    virtual void ReportLatency() = 0;                                                  // the host asks for it then
    virtual bool ChangeEditorSize(int width, int height) = 0;  // GUI thread; false when the host refuses
};
