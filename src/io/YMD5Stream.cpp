/*
 * Computes MD5 on top of YHashStream, which cuts the data into blocks of 64 bytes; Finish adds the
 * end mark, zeros and length.
 */
#include "io/YMD5Stream.h"

#include <bit>
#include <cmath>
#include <cstring>

static_assert(std::endian::native == std::endian::little, "The words of a block and of the digest start low.");

void YMD5Stream::Reset() {
    YHashStream::Reset();
    state_ = kStart;
    size_ = 0;
}

void YMD5Stream::Write(const void* data, size_t count) {
    size_ += count;
    YHashStream::Write(data, count);
}

void YMD5Stream::Finish() {
    // Taken before the padding, since Write counts the padding in size_, too.
    const uint64_t bits = size_ * 8;
    const uint8_t endMark = 0x80;
    Write(&endMark, 1);
    constexpr size_t kSizePlace = kBlockSize - sizeof bits;
    // Fills up to 8 bytes before a block's end. After 3 bytes and the mark, (56 + 64 - 4) % 64 =
    // 52 zeros follow; after 60 bytes and the mark, 59 zeros reach into a second block.
    WritePadding((kSizePlace + kBlockSize - size_ % kBlockSize) % kBlockSize);
    Write(&bits, sizeof bits);
}

void YMD5Stream::ProcessBlock(std::span<const std::byte> block) {
    static const auto kSines = [] {
        std::array<uint32_t, 64> sines;
        for (size_t i = 0; i < sines.size(); i++)
            sines[i] = static_cast<uint32_t>(std::abs(std::sin(static_cast<double>(i + 1))) * 4294967296.0);
        return sines;
    }();
    static constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    std::array<uint32_t, 16> words;
    std::memcpy(words.data(), block.data(), sizeof words);

    // These are copies: the old state_ is still needed for the sums at the end.
    auto [a, b, c, d] = state_;
    for (size_t i = 0; i < 64; i++) {
        const size_t round = i / 16;
        const uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
        const size_t places[] = {i, 5 * i + 1, 3 * i + 5, 7 * i};
        const uint32_t sum = a + mixed[round] + kSines[i] + words[places[round] % 16];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, kShifts[round][i % 4]);
    }
    state_ = {state_[0] + a, state_[1] + b, state_[2] + c, state_[3] + d};
}
