#pragma once

#include <vector>

#include "io/YStream.h"

// Feeds what is written to it into a hash function, block by block.
class YHashStream : public YStream {
public:
    void Write(const void* data, size_t count) override;  // raises when the function has no block size
    virtual void Reset() { filled_ = 0; }                 // begins another message
    virtual void Finish();  // ends the message, its last block filled with zeros; then its digest can be had
    virtual size_t GetDigestSize() const = 0;
    virtual void WriteDigest(YStream& target) const = 0;
    YString GetDigestHex() const;  // in capitals

protected:
    explicit YHashStream(size_t blockSize = 0) : block_(blockSize) {}
    virtual void ProcessBlock(std::span<const std::byte> block) = 0;

private:
    std::vector<std::byte> block_;
    size_t filled_ = 0;
};
