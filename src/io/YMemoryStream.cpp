/*
 * Reads and writes bytes in memory, and copies borrowed or shared bytes only when they are first
 * written to. Span chooses between the foreign bytes and own_, and the other methods build on it.
 * The position never passes the end, which Read and Write rely on.
 */
#include "io/YMemoryStream.h"

#include <algorithm>
#include <cstring>

YMemoryStream::YMemoryStream(std::span<const std::byte> borrowed) : borrowed_(borrowed), isBorrowed_(true) {}

// The view is taken from shared_, which is declared before borrowed_ and so is already filled.
YMemoryStream::YMemoryStream(YSharedBufferRef shared)
    : shared_(std::move(shared)), borrowed_(shared_.Span()), isBorrowed_(true) {}

void YMemoryStream::Write(const void* data, size_t count) {
    if (count == 0)
        return;
    Own();
    const auto* bytes = static_cast<const std::byte*>(data);
    // With 10 bytes, position 8 and count 5, two bytes are replaced, three appended, and the
    // position becomes 13.
    const size_t replaced = std::min(count, own_.size() - position_);
    std::copy_n(bytes, replaced, own_.begin() + static_cast<ptrdiff_t>(position_));
    own_.insert(own_.end(), bytes + replaced, bytes + count);
    position_ += count;
}

size_t YMemoryStream::Read(void* buffer, size_t count) {
    const auto rest = Span().subspan(position_);
    count = std::min(count, rest.size());
    if (count > 0)
        std::memcpy(buffer, rest.data(), count);
    position_ += count;
    return count;
}

void YMemoryStream::Seek(int64_t offset, YSeekOrigin origin) {
    const int64_t size = GetSize();
    const int64_t from = origin == YSeekOrigin::Start ? 0 : origin == YSeekOrigin::End ? size : GetPosition();
    // Targets outside are moved to the nearest end: from position 4, an offset of -6 becomes -4.
    position_ = static_cast<size_t>(from + std::clamp(offset, -from, size - from));
}

void YMemoryStream::Truncate() {
    if (isBorrowed_)
        borrowed_ = borrowed_.first(position_);
    else
        own_.resize(position_);
}

std::span<const std::byte> YMemoryStream::Span() const {
    return isBorrowed_ ? borrowed_ : std::span<const std::byte>(own_);
}

YSharedBufferRef YMemoryStream::ShareBuffer() const {
    const auto bytes = Span();
    // A truncated view differs in size and is copied.
    const bool unchanged = isBorrowed_ && bytes.data() == shared_.GetData() && bytes.size() == shared_.GetSize();
    return unchanged ? shared_ : YSharedBufferRef(YSharedBuffer(bytes.begin(), bytes.end()));
}

void YMemoryStream::Clear() { *this = YMemoryStream(); }

void YMemoryStream::Own() {
    if (!isBorrowed_)
        return;
    // Copied before shared_ is let go, as borrowed_ may point into it.
    own_.assign(borrowed_.begin(), borrowed_.end());
    isBorrowed_ = false;
    borrowed_ = {};
    shared_ = {};
}
