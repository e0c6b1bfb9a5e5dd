#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "plugin/YAudioPlugin.h"

// The channels of all buses in the order in which the plug-in object takes them. The host's own tables stay as they
// are. What isn't set is null: the host leaves it out.
template <class Sample>
class YChannelTable {
public:
    static constexpr int kMostBuses = YProcessingFrame::kMaxBuses;

    void SetBus(int bus, std::span<Sample* const> channels) {
        if (bus >= 0 && bus < kMostBuses)
            std::copy_n(channels.begin(), std::min<std::size_t>(channels.size(), YAudioPlugin::kBusStride),
                        pointers_.begin() + bus * YAudioPlugin::kBusStride);
    }
    Sample* const* Get() const { return pointers_.data(); }

private:
    std::array<Sample*, kMostBuses * YAudioPlugin::kBusStride> pointers_{};
};
