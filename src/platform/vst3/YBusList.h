#pragma once

#include <string>
#include <vector>

#include "platform/vst3/Component.h"

namespace Vst3 {

struct YBus {
    std::u16string name;
    BusType type = BusType::Main;
    std::uint32_t flags = kDefaultActive;
    SpeakerArrangement arrangement = kEmptyArrangement;  // of an audio bus
    int eventChannels = 0;                               // of an event bus
    bool active = false;

    int ChannelCount() const;
};

// The buses of a plug-in, in the order in which the host counts them.
class YBusList {
public:
    void AddAudio(BusDirection direction, std::u16string name, SpeakerArrangement arrangement,
                  BusType type = BusType::Main, std::uint32_t flags = kDefaultActive);
    void AddEvents(BusDirection direction, std::u16string name, int channels);
    void Clear();

    std::vector<YBus>& Get(MediaType type, BusDirection direction);
    YBus* Find(MediaType type, BusDirection direction, int index);  // null when there is none

private:
    std::vector<YBus> lists_[2][2];  // by media type and direction
};

}  // namespace Vst3
