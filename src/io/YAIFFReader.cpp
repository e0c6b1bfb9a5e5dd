/*
 * Decodes an AIFF stream into a sample. After the 12-byte header it walks the chunks: COMM sets up
 * channels, rate and width, SSND fills in the sound and ends the reading, and others are skipped.
 * COMM must come before SSND, because without it nobody knows how to cut the bytes into samples. A
 * stream that ends without SSND ends in the failure of ReadExactly.
 */
#include <algorithm>
#include <cmath>
#include <cstring>

#include "io/YAudioReaders.h"
#include "io/YInvalidFile.h"

namespace {

template <class T>
T ReadNumber(YStream& stream) {  // high bytes first
    char bytes[sizeof(T)];
    stream.ReadExactly(bytes, sizeof bytes);
    // Turns the number into the order of a machine that keeps low bytes first.
    std::reverse(std::begin(bytes), std::end(bytes));
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

double ReadExtended(YStream& stream) {  // 80 bits
    const int top = ReadNumber<uint16_t>(stream);
    const uint64_t mantissa = ReadNumber<uint64_t>(stream);
    const int exponent = top & 0x7FFF;
    // The mantissa has its integer bit on top, hence the 63. For 44100 the exponent is 16398 and
    // the mantissa 44100 * 2^48: 16398 - 16383 - 63 = -48 gives 44100 back.
    const double value =
        exponent == 0x7FFF ? HUGE_VAL : std::ldexp(static_cast<double>(mantissa), exponent - 16383 - 63);
    return top & 0x8000 ? -value : value;
}

void ReadFormat(YStream& stream, YAudioSample& sample) {
    const int channels = ReadNumber<int16_t>(stream);
    ReadNumber<uint32_t>(stream);  // frames: the sound's chunk has a length of its own
    const int bits = ReadNumber<int16_t>(stream);
    const double sampleRate = std::floor(ReadExtended(stream) + 0.5);
    sample.SetUp(channels, sampleRate, {bits, false});
}

void ReadSamples(YStream& stream, int64_t length, YAudioSample& sample) {
    const int64_t offset = ReadNumber<uint32_t>(stream);
    ReadNumber<uint32_t>(stream);  // the size of blocks, which nobody uses
    // The chunk's length also counts the two numbers just read, 8 bytes, and the gap of offset
    // bytes: 1008 with offset 0 leaves 1000 bytes of sound.
    const int64_t size = std::max<int64_t>(length - offset - 8, 0);
    if (offset + size > stream.GetSize() - stream.GetPosition())
        YRaiseInvalidFile(u"Could not load AIFF samples.");
    stream.Seek(offset, YSeekOrigin::Current);
    sample.ReadInterleaved(stream, size, true);
}

}  // namespace

YAudioSample YReadAIFF(YStream& stream) {
    char header[12];
    stream.ReadExactly(header, sizeof header);
    if (std::memcmp(header, "FORM", 4) != 0 || std::memcmp(header + 8, "AIFF", 4) != 0)
        YRaiseInvalidFile(u"The stream is not an AIFF standard file.");

    YAudioSample sample;
    for (bool hasFormat = false;;) {
        char chunk[4];
        stream.ReadExactly(chunk, sizeof chunk);
        const int64_t length = ReadNumber<uint32_t>(stream);
        int64_t used = 0;
        if (std::memcmp(chunk, "SSND", 4) == 0) {
            if (!hasFormat)
                YRaiseInvalidFile(u"Could not load AIFF samples.");
            ReadSamples(stream, length, sample);
            return sample;
        }
        if (std::memcmp(chunk, "COMM", 4) == 0) {
            ReadFormat(stream, sample);
            hasFormat = true;
            used = 18;
        }
        // Chunks are padded to even lengths: one of 5 bytes takes 6. ReadFormat has already taken
        // 18, so a COMM of that length leaves 0 to skip.
        stream.Seek(std::max<int64_t>(length + length % 2 - used, 0), YSeekOrigin::Current);
    }
}
