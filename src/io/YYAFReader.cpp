/*
 * Reads a YAF audio sample: a fixed header, then 32-bit whole numbers, one channel after the
 * other. The header is checked before its numbers size anything, and the values are scaled to
 * floats channel by channel.
 */
#include <cmath>
#include <cstring>

#include "io/YAudioReaders.h"
#include "io/YInvalidFile.h"

namespace {

// The stream is read straight into this struct, so order and sizes of the fields are the file
// format: 4 + 32 + 4 * 4 + 8 = 60 bytes, without padding.
struct Header {  // as it stands in the file
    char magic[4];
    char unused[32];
    int32_t sampleRate;
    int32_t channels;
    int32_t frames;
    float scale;
    char unused2[8];
};
static_assert(sizeof(Header) == 60);

bool IsValid(const Header& header) {
    return std::memcmp(header.magic, "YAF1", 4) == 0 && header.channels > 0 && header.frames > 0 &&
           header.sampleRate > 0 && std::isfinite(header.scale);
}

}  // namespace

YAudioSample YReadYAF(YStream& stream) {
    Header header;
    if (stream.Read(&header, sizeof header) != sizeof header)
        YRaiseInvalidFile(u"No YAF header found.");
    if (!IsValid(header))
        YRaiseInvalidFile(u"Invalid YAF header.");

    YAudioSample sample;
    sample.SetUp(header.channels, header.sampleRate, {32, false});
    sample.scale = header.scale;
    if (int64_t{4} * header.channels * header.frames > stream.GetSize() - stream.GetPosition())
        YRaiseInvalidFile(u"Could not load samples.");
    sample.Resize(header.frames);
    // Holds one channel and is used again for the next.
    std::vector<int32_t> values(header.frames);
    for (int i = 0; i < header.channels; i++) {  // one channel after the other
        stream.ReadExactly(values.data(), values.size() * sizeof(int32_t));
        const std::span<float> out = sample.GetChannel(i);
        for (size_t frame = 0; frame < out.size(); frame++)
            out[frame] = static_cast<float>(values[frame] * (header.scale / 2147483647.0));
    }
    return sample;
}
