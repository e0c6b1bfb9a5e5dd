/*
 * Holds decoded sound as floats, one row per channel, and converts a file's interleaved bytes into
 * them. A reader calls SetUp first, since that fixes the channel count and encoding on which the
 * later sizes rest. Then it either leaves the whole sound to ReadInterleaved, which makes room,
 * reads blocks and swaps bytes where needed, or it calls Resize and passes pieces to
 * SetInterleaved itself. Both ways rely on GetFrameSize to refuse odd bit widths.
 */
#include "io/YAudioSample.h"

#include <sys/mman.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/YException.h"
#include "io/YStream.h"

namespace {

constexpr int64_t kBlockFrames = 4096;

template <class T>
T Load(const std::byte* bytes) {
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

// The middle of 8 bits is 127, so that the highest levels of all widths but this one are 1.
float Decode8(const std::byte* bytes) { return static_cast<float>(Load<uint8_t>(bytes) - 127) * (1.0f / 127); }
float Decode16(const std::byte* bytes) { return Load<int16_t>(bytes) * (1.0f / 32767); }
float Decode24(const std::byte* bytes) {
    // Only the top byte carries the sign: FF FF FF is 65535 | -65536 = -1, and FF FF 7F is
    // 8388607, which becomes 1.
    const int value = Load<uint16_t>(bytes) | Load<int8_t>(bytes + 2) * 65536;
    return static_cast<float>(value) * (1.0f / 8388607);
}
// Scales in double, because a float can't hold 2147483647 and would round it to 2147483648.
float Decode32(const std::byte* bytes) { return static_cast<float>(Load<int32_t>(bytes) * (1.0 / 2147483647)); }
float DecodeFloat(const std::byte* bytes) {
    const float value = Load<float>(bytes);
    // NaN or infinity in a file becomes silence, or it would spread into whatever is calculated
    // from it.
    return std::isfinite(value) ? value : 0;
}

template <class Decode>
void DecodeChannel(std::span<float> out, const std::byte* bytes, size_t frameSize, Decode decode) {
    for (size_t i = 0; i < out.size(); i++)
        out[i] = decode(bytes + i * frameSize);
}

// 8 bits have a sign in files with high bytes first, and none in the others.
void SwapSamples(std::span<std::byte> bytes, size_t width) {
    if (width == 1) {
        // Flipping the top bit adds 128 to a signed value: -128 becomes 0 and 127 becomes 255.
        for (std::byte& sample : bytes)
            sample ^= std::byte{0x80};
        return;
    }
    for (size_t i = 0; i + width <= bytes.size(); i += width)
        std::reverse(&bytes[i], &bytes[i] + width);
}

// The system gives memory when it is first written to, which takes longer than decoding into it unless it comes in
// large pieces.
void UseLargePages(std::vector<float>& samples) {
    constexpr uintptr_t kPage = 1 << 21;
    const uintptr_t begin = reinterpret_cast<uintptr_t>(samples.data());
    // Rounds inwards to whole pages of 2 MiB, as other data may lie at the edges: of memory from 3
    // to 13 MiB, only 4 to 12 is advised. If the system refuses, only speed is lost.
    const uintptr_t first = (begin + kPage - 1) / kPage * kPage;
    const uintptr_t end = (begin + samples.capacity() * sizeof(float)) / kPage * kPage;
    if (first < end)
        madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE);
}

}  // namespace

void YAudioSample::SetUp(int channels, double sampleRate, Encoding encoding) {
    if (channels < 1 || channels > kMostChannels)
        YRaise(YErrorCode::Data, u"Sounds with {0} channels can't be loaded.", channels);
    // Written as a negation so that NaN fails, too.
    if (!(sampleRate >= 1 && sampleRate <= 9'999'999))
        YRaise(YErrorCode::Data, u"The sample rate of the sound is invalid.");
    channels_.assign(channels, {});
    length_ = 0;
    sampleRate_ = sampleRate;
    encoding_ = encoding;
}

void YAudioSample::Reserve(int64_t frames) {
    for (std::vector<float>& channel : channels_) {
        // An excessive count is cut down here and raises only in Resize. With 2 channels the most
        // is 2^27 frames each.
        channel.reserve(std::clamp<int64_t>(frames, 0, kMostSamples / GetChannelCount()));
        UseLargePages(channel);
    }
}

void YAudioSample::Resize(int64_t frames) {
    if (frames > kMostSamples / GetChannelCount())
        YRaise(YErrorCode::Data, u"The sound is too long.");
    for (std::vector<float>& channel : channels_)
        channel.resize(frames);
    length_ = frames;
}

size_t YAudioSample::GetFrameSize() const {
    const int bits = encoding_.bits;
    if (bits != 8 && bits != 16 && bits != 24 && bits != 32)
        throw YException(u"Invalid source bitrate.");
    return channels_.size() * bits / 8;
}

void YAudioSample::SetInterleaved(int64_t firstFrame, std::span<const std::byte> bytes) {
    const size_t frameSize = GetFrameSize();
    const size_t width = encoding_.bits / 8;
    for (size_t i = 0; i < channels_.size(); i++) {
        // The rows must already reach as far as these bytes do, for subspan doesn't check it.
        const std::span<float> out = std::span(channels_[i]).subspan(firstFrame, bytes.size() / frameSize);
        const std::byte* first = bytes.data() + i * width;
        switch (width) {
            case 1:
                DecodeChannel(out, first, frameSize, Decode8);
                break;
            case 2:
                DecodeChannel(out, first, frameSize, Decode16);
                break;
            case 3:
                DecodeChannel(out, first, frameSize, Decode24);
                break;
            default:
                if (encoding_.isFloat)
                    DecodeChannel(out, first, frameSize, DecodeFloat);
                else
                    DecodeChannel(out, first, frameSize, Decode32);
        }
    }
}

void YAudioSample::ReadInterleaved(YStream& stream, int64_t byteCount, bool bigEndian) {
    const size_t frameSize = GetFrameSize();
    // Bytes after the last whole frame stay unread: 1003 bytes in frames of 4 make 250 frames.
    const int64_t frames = byteCount / static_cast<int64_t>(frameSize);
    // Must come before Resize, whose zeros are the first write to the memory: after that, advice
    // about pages is too late.
    Reserve(frames);
    Resize(frames);
    std::vector<std::byte> block(kBlockFrames * frameSize);
    for (int64_t frame = 0; frame < length_; frame += kBlockFrames) {
        // The last block is shorter: 10000 frames come as 4096, 4096 and 1808.
        const std::span<std::byte> bytes = std::span(block).first(std::min(kBlockFrames, length_ - frame) * frameSize);
        stream.ReadExactly(bytes.data(), bytes.size());
        if (bigEndian)
            SwapSamples(bytes, encoding_.bits / 8);
        SetInterleaved(frame, bytes);
    }
}
