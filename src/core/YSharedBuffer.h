/*
 * Gives read-only access to bytes under a shared count, so copying a reference copies no bytes.
 */
#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

// Bytes that many may hold and nobody changes any more.
using YSharedBuffer = std::vector<std::byte>;

class YSharedBufferRef {
public:
    YSharedBufferRef() = default;
    explicit YSharedBufferRef(YSharedBuffer bytes) : buffer_(std::make_shared<const YSharedBuffer>(std::move(bytes))) {}

    // The pointer, and the views made from it, last only while some reference holds the buffer; an
    // empty reference gives null.
    const std::byte* GetData() const { return buffer_ ? buffer_->data() : nullptr; }
    size_t GetSize() const { return buffer_ ? buffer_->size() : 0; }
    std::span<const std::byte> Span() const { return {GetData(), GetSize()}; }
    std::string_view Text() const { return {reinterpret_cast<const char*>(GetData()), GetSize()}; }

private:
    std::shared_ptr<const YSharedBuffer> buffer_;
};
