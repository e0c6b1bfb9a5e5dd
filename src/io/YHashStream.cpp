/*
 * Collects written bytes into blocks of fixed size and passes each full one to ProcessBlock.
 */
#include "io/YHashStream.h"

#include <algorithm>

#include "core/YException.h"
#include "io/YMemoryStream.h"

void YHashStream::Write(const void* data, size_t count) {
    if (block_.empty())
        YRaise(u"Cryptographic hash stream has not been initialized.");
    const auto* bytes = static_cast<const std::byte*>(data);
    while (count > 0) {
        const size_t step = std::min(count, block_.size() - filled_);
        std::copy_n(bytes, step, block_.data() + filled_);
        bytes += step;
        count -= step;
        filled_ += step;
        if (filled_ == block_.size()) {
            ProcessBlock(block_);
            filled_ = 0;
        }
    }
}

void YHashStream::Finish() {
    // A full block was processed at once by Write, so a message that ends on a block's border, or
    // an empty one, gets no padding.
    if (filled_ > 0)
        WritePadding(block_.size() - filled_);
}

YString YHashStream::GetDigestHex() const {
    YMemoryStream digest;
    WriteDigest(digest);
    return digest.ReadAllAsHex(true);
}
