#pragma once

#include <cstdint>
#include <span>

// The way from the plug-in object to the program that hosts it; each plug-in format implements it. Every operation
// may come from any thread, the audio thread included, and returns without waiting for the host's answer: what an
// editor says leaves when the host's present call ends, with nothing locked.
class YAudioPluginAdapter {
public:
    virtual ~YAudioPluginAdapter() = default;

    virtual void SendAutomation(int index, double position) = 0;  // the echo of it is ignored
    virtual void SendBypassAutomation(bool bypass) = 0;
    virtual void GenerateMIDIEvent(int offset, std::span<const uint8_t> message) = 0;  // sent after the block
    virtual void ReportLatency() = 0;                                                  // the host asks for it then
    // MIDI or another parameter, the mover, has moved this one. That is no edit, which a host would record: it reads
    // the values when they have come to rest.
    virtual void ReportMove([[maybe_unused]] int index, [[maybe_unused]] int mover) {}

    // A hand holds the control of this parameter, moved or not. Until it lets go, everything is one edit and the host
    // moves nothing there. Each may come several times. GUI thread.
    virtual void BeginEdit(int index) = 0;
    virtual void EndEdit(int index) = 0;
    // The user has changed something that no parameter shows, so the project is to be saved again. Not every format can
    // tell. GUI thread.
    virtual void ReportChange() {}

    // The editor wants another size by itself. When the host agrees, the editor hears of it by SetSize. GUI thread.
    virtual void ChangeEditorSize(int width, int height) = 0;
};
