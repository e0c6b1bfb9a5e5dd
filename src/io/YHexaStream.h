#pragma once

#include "io/YStream.h"

// Writes each byte to another stream as two hexadecimal digits, and reads such digits back as bytes.
class YHexaStream : public YStream {
public:
    explicit YHexaStream(YStream& target) : target_(target) {}  // must outlive this one

    void Write(const void* data, size_t count) override;
    size_t Read(void* buffer, size_t count) override;  // an odd last digit counts for nothing
    void Seek(int64_t offset, YSeekOrigin origin = YSeekOrigin::Start) override { target_.Seek(offset * 2, origin); }
    int64_t GetPosition() override { return target_.GetPosition() / 2; }
    int64_t GetSize() override { return target_.GetSize() / 2; }
    bool IsEndOfStream() override { return target_.IsEndOfStream(); }
    void Flush() override { target_.Flush(); }

private:
    YStream& target_;
};
