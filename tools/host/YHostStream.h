#pragma once

#include <cstddef>
#include <limits>
#include <span>
#include <vector>

#include "platform/vst3/YObjectWith.h"

// Bytes that a VST 3 plug-in writes its state into or reads it from.
class YHostStream final : public Vst3::YObjectWith<Vst3::IBStream> {
public:
    // Hosts may hand the bytes over in small pieces.
    explicit YHostStream(std::span<const std::byte> bytes = {}, int largestPiece = std::numeric_limits<int>::max())
        : bytes_(bytes.begin(), bytes.end()), largestPiece_(largestPiece) {}

    const std::vector<std::byte>& Bytes() const { return bytes_; }

    Vst3::tresult read(void* buffer, std::int32_t size, std::int32_t* done) override;
    Vst3::tresult write(void* buffer, std::int32_t size, std::int32_t* done) override;
    Vst3::tresult seek(std::int64_t position, std::int32_t mode, std::int64_t* result) override;
    Vst3::tresult tell(std::int64_t* position) override;

private:
    std::vector<std::byte> bytes_;
    std::size_t position_ = 0;
    int largestPiece_;
};
