/*
 * Keeps a block's events in the order they were added, to be read back by index until Clear makes
 * room for the next block.
 */
#pragma once

#include <vector>

#include "platform/vst3/Component.h"
#include "platform/vst3/YObjectWith.h"

// The notes that go with a block, in or out.
class YHostEventList final : public Vst3::YObjectWith<Vst3::IEventList> {
public:
    // Clear keeps this memory, so up to 1024 events per block need no allocation.
    YHostEventList() { events_.reserve(1024); }
    void Clear() { events_.clear(); }

    std::int32_t getEventCount() override { return static_cast<std::int32_t>(events_.size()); }
    Vst3::tresult getEvent(std::int32_t index, Vst3::Event& event) override {
        if (index < 0 || index >= getEventCount())
            return Vst3::kInvalidArgument;
        event = events_[index];
        return Vst3::kResultOk;
    }
    Vst3::tresult addEvent(Vst3::Event& event) override {
        events_.push_back(event);
        return Vst3::kResultOk;
    }

private:
    std::vector<Vst3::Event> events_;
};
