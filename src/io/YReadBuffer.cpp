/*
 * Looks ahead for a mark without losing bytes: what nobody has taken moves to the front of the
 * block, and the stream fills the room behind it.
 */
#include "io/YReadBuffer.h"

#include <algorithm>

bool YReadBuffer::Skip(std::string_view mark) {
    const auto waiting = [this] { return std::string_view(block_).substr(position_, filled_ - position_); };
    // Stops at the first byte that differs.
    while (waiting().size() < mark.size() && mark.starts_with(waiting()) && Refill()) {
    }
    if (!waiting().starts_with(mark))
        return false;
    position_ += mark.size();
    return true;
}

bool YReadBuffer::Refill() {
    std::copy(block_.begin() + position_, block_.begin() + filled_, block_.begin());
    filled_ -= position_;
    position_ = 0;
    const size_t count = source_.Read(block_.data() + filled_, block_.size() - filled_);
    filled_ += count;
    return count > 0;
}
