#pragma once

#include <array>

#include "io/YHashStream.h"

// The MD5 digest of everything that is written to it. Good as a checksum, not against anybody who means harm.
class YMD5Stream : public YHashStream {
public:
    YMD5Stream() : YHashStream(kBlockSize) {}

    void Write(const void* data, size_t count) override;
    void Reset() override;
    void Finish() override;
    size_t GetDigestSize() const override { return sizeof state_; }
    void WriteDigest(YStream& target) const override { target.Write(state_.data(), sizeof state_); }

private:
    static constexpr size_t kBlockSize = 64;
    void ProcessBlock(std::span<const std::byte> block) override;

    static constexpr std::array<uint32_t, 4> kStart{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    std::array<uint32_t, 4> state_ = kStart;
    uint64_t size_ = 0;  // in bytes
};
