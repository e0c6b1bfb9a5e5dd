#pragma once

#include <string>

#include "io/YStream.h"

// Hands out the bytes of a stream one by one and reads them in blocks.
class YReadBuffer {
public:
    YReadBuffer(YStream& source, size_t blockSize) : source_(source), block_(blockSize, '\0') {}

    // The next byte, or -1 when the stream has no more.
    int Take() { return position_ < filled_ || Refill() ? static_cast<unsigned char>(block_[position_++]) : -1; }

    // Drops the mark if it comes next, and tells whether it did. A block must have room for it.
    bool Skip(std::string_view mark);

private:
    bool Refill();  // reads behind the bytes that nobody has taken yet

    YStream& source_;
    std::string block_;
    size_t filled_ = 0;
    size_t position_ = 0;
};
