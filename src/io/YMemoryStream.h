#pragma once

#include "core/YSharedBuffer.h"
#include "io/YStream.h"

// Bytes in memory that grow as they are written.
class YMemoryStream : public YStream {
public:
    YMemoryStream() = default;
    explicit YMemoryStream(std::span<const std::byte> borrowed);  // must outlive the reading; a write copies it
    explicit YMemoryStream(YSharedBufferRef shared);

    void Write(const void* data, size_t count) override;
    size_t Read(void* buffer, size_t count) override;
    void Seek(int64_t offset, YSeekOrigin origin = YSeekOrigin::Start) override;
    int64_t GetPosition() override { return static_cast<int64_t>(position_); }
    int64_t GetSize() override { return static_cast<int64_t>(Span().size()); }
    bool IsEndOfStream() override { return position_ >= Span().size(); }
    void Flush() override {}
    void Truncate() override;

    std::span<const std::byte> Span() const;  // everything written, until the next write
    YSharedBufferRef ShareBuffer() const;     // a copy of exactly what was written
    void Clear();

private:
    void Own();  // copies borrowed or shared bytes before the first change

    YSharedBuffer own_;
    YSharedBufferRef shared_;
    std::span<const std::byte> borrowed_;  // into shared_ or the caller's memory
    bool isBorrowed_ = false;
    size_t position_ = 0;
};
