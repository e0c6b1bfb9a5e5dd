/*
 * Keeps MIDI events and a VstEvents block that points at them. The constructor links both once;
 * Add then only fills the next event.
 */
#include "platform/vst2/YEventBlock.h"

#include <algorithm>

namespace Vst2 {

// 16 / 8 = 2 words, so four events need six.
static constexpr std::size_t kHeaderWords = offsetof(VstEvents, events) / sizeof(std::intptr_t);

YEventBlock::YEventBlock(int capacity) : events_(capacity), block_(kHeaderWords + capacity) {
    // These addresses hold only while events_ is never resized.
    for (int i = 0; i < capacity; i++)
        block_[kHeaderWords + i] = reinterpret_cast<std::intptr_t>(&events_[i]);
}

bool YEventBlock::Add(int deltaFrames, std::span<const std::uint8_t> message) {
    VstEvents& header = *Header();
    if (header.numEvents == static_cast<int>(events_.size()))
        return false;
    VstMidiEvent& event = events_[header.numEvents++];
    // Also clears what an earlier use left behind.
    event = {.type = kMidiType, .byteSize = sizeof(VstMidiEvent), .deltaFrames = deltaFrames};
    // Bytes beyond the third are dropped.
    std::copy_n(message.begin(), std::min<std::size_t>(message.size(), 3), event.midiData);
    return true;
}

const VstMidiEvent* AsMidiEvent(const VstEvent* event) {
    return event && event->type == kMidiType ? reinterpret_cast<const VstMidiEvent*>(event) : nullptr;
}

}  // namespace Vst2
