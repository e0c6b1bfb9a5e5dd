#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <mutex>
#include <span>

// MIDI messages that wait for the end of the block to go to the host. What doesn't fit is lost.
class YMIDIOutput {
public:
    static constexpr int kMostMessages = 256;
    struct YMessage {
        int offset;  // samples from the start of the block
        std::array<std::uint8_t, 3> bytes;
    };

    // Any thread.
    void Add(int offset, std::span<const std::uint8_t> bytes) {
        const std::lock_guard guard(lock_);
        if (count_ == kMostMessages || bytes.empty())
            return;
        YMessage& message = messages_[count_++];
        message = {.offset = offset};
        std::copy_n(bytes.begin(), std::min(bytes.size(), message.bytes.size()), message.bytes.begin());
    }

    // Calls send(message) for each in their order. Nothing is locked meanwhile. Audio thread.
    template <class Send>
    void Take(Send send) {
        std::array<YMessage, kMostMessages> taken;
        int count = 0;
        {
            const std::lock_guard guard(lock_);
            std::copy_n(messages_.begin(), count_, taken.begin());
            std::swap(count, count_);
        }
        for (int i = 0; i < count; i++)
            send(taken[i]);
    }

private:
    std::mutex lock_;
    std::array<YMessage, kMostMessages> messages_;
    int count_ = 0;
};
