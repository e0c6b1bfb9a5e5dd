/*
 * Fills a pending string up to 1024 bytes and passes it on only when more arrive, so even a full
 * block may wait for Flush.
 */
#include "io/YWriteBuffer.h"

void YWriteBuffer::Write(std::string_view bytes) {
    constexpr size_t kBlockSize = 1024;
    while (!bytes.empty()) {
        if (pending_.size() == kBlockSize)
            Flush();
        const std::string_view fitting = bytes.substr(0, kBlockSize - pending_.size());
        pending_ += fitting;
        bytes.remove_prefix(fitting.size());
    }
}

void YWriteBuffer::Flush() {
    if (!pending_.empty())
        target_.Write(pending_.data(), pending_.size());
    pending_.clear();
}
