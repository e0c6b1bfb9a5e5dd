/*
 * Keeps four lists of buses, one for each pair of media type and direction, and looks them up for
 * host calls. A bus has the index at which it was added.
 */
#include "platform/vst3/YBusList.h"

#include <bit>
#include <utility>

namespace Vst3 {

// Each speaker is one bit of the arrangement, so binary 11 counts as two channels.
int YBus::ChannelCount() const { return eventChannels + std::popcount(arrangement); }

void YBusList::AddAudio(BusDirection direction, std::u16string name, SpeakerArrangement arrangement, BusType type,
                        std::uint32_t flags) {
    Get(MediaType::Audio, direction)
        .push_back({.name = std::move(name), .type = type, .flags = flags, .arrangement = arrangement});
}

void YBusList::AddEvents(BusDirection direction, std::u16string name, int channels) {
    Get(MediaType::Event, direction).push_back({.name = std::move(name), .eventChannels = channels});
}

void YBusList::Clear() {
    for (auto& byDirection : lists_)
        for (std::vector<YBus>& buses : byDirection)
            buses.clear();
}

// Any type but Event selects the audio lists and any direction but Output the inputs, so unchecked
// numbers belong in Find.
std::vector<YBus>& YBusList::Get(MediaType type, BusDirection direction) {
    return lists_[type == MediaType::Event][direction == BusDirection::Output];
}

YBus* YBusList::Find(MediaType type, BusDirection direction, int index) {
    const bool known = (type == MediaType::Audio || type == MediaType::Event) &&
                       (direction == BusDirection::Input || direction == BusDirection::Output);
    if (!known)
        return nullptr;
    std::vector<YBus>& buses = Get(type, direction);
    // The pointer is good until a bus is added to this list or the lists are cleared.
    return index >= 0 && index < static_cast<int>(buses.size()) ? &buses[index] : nullptr;
}

}  // namespace Vst3
