#pragma once

#include <array>

#include "io/YStream.h"

// The MD5 digest of everything that is written to it. Good as a checksum, not against anybody who means harm.
class YMD5Stream : public YStream {
public:
    static constexpr size_t kDigestSize = 16;

    void Write(const void* data, size_t count) override;
    void Finish();  // ends the message; then its digest can be had
    std::array<std::byte, kDigestSize> GetDigest() const;
    YString GetDigestHex() const;  // in capitals

private:
    static constexpr size_t kBlockSize = 64;
    void Transform();

    std::array<uint32_t, 4> state_{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    std::array<uint8_t, kBlockSize> block_{};
    uint64_t size_ = 0;  // in bytes
};
