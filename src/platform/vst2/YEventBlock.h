#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/vst2/Interface.h"

namespace Vst2 {

// MIDI messages in the form in which host and plug-in hand them to each other. Room for them is made once, so a block
// can be filled on the audio thread.
class YEventBlock {
public:
    explicit YEventBlock(int capacity);

    // A message of one to three bytes and its place in the block of samples. Answers false when there is no room.
    bool Add(int deltaFrames, std::span<const std::uint8_t> message);
    void Clear() { Header()->numEvents = 0; }
    int GetCount() { return Header()->numEvents; }
    VstEvents* Get() { return Header(); }

private:
    VstEvents* Header() { return reinterpret_cast<VstEvents*>(block_.data()); }

    std::vector<VstMidiEvent> events_;
    std::vector<std::intptr_t> block_;  // a VstEvents with a pointer for each of the events
};

// Null for a missing event and for events of other types.
const VstMidiEvent* AsMidiEvent(const VstEvent* event);

}  // namespace Vst2
