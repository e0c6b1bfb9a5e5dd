/*
 * Keeps bytes in a growing buffer with one position that read, write and seek share. A call moves
 * at most largestPiece_ bytes and still succeeds, so callers have to look at done and go on from
 * there.
 */
#include "tools/host/YHostStream.h"

#include <algorithm>
#include <cstring>

using namespace Vst3;

tresult YHostStream::read(void* buffer, std::int32_t size, std::int32_t* done) {
    if (!buffer || size < 0)
        return kInvalidArgument;
    // After a seek past the end, min makes this 0 instead of letting the unsigned subtraction
    // wrap.
    const std::size_t left = bytes_.size() - std::min(position_, bytes_.size());
    const std::size_t count =
        std::min<std::size_t>({left, static_cast<std::size_t>(size), static_cast<std::size_t>(largestPiece_)});
    if (count > 0)
        std::memcpy(buffer, bytes_.data() + position_, count);
    position_ += count;
    if (done)
        *done = static_cast<std::int32_t>(count);
    return kResultOk;
}

tresult YHostStream::write(void* buffer, std::int32_t size, std::int32_t* done) {
    if (!buffer || size < 0)
        return kInvalidArgument;
    const int count = std::min(size, largestPiece_);
    // Never shrinks. With 4 bytes and position 10, writing 3 makes 13 bytes, and the gap from 4 to
    // 9 is zero.
    bytes_.resize(std::max(bytes_.size(), position_ + count));
    std::memcpy(bytes_.data() + position_, buffer, count);
    position_ += count;
    if (done)
        *done = count;
    return kResultOk;
}

tresult YHostStream::seek(std::int64_t position, std::int32_t mode, std::int64_t* result) {
    // The mode is the index: from the start, from the position or from the end.
    const std::int64_t from[] = {0, static_cast<std::int64_t>(position_), static_cast<std::int64_t>(bytes_.size())};
    if (mode < 0 || mode > 2 || from[mode] + position < 0)
        return kInvalidArgument;
    position_ = static_cast<std::size_t>(from[mode] + position);
    return tell(result);
}

tresult YHostStream::tell(std::int64_t* position) {
    if (position)
        *position = static_cast<std::int64_t>(position_);
    return kResultOk;
}
