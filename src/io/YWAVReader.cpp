/*
 * Reads a RIFF stream of type WAVE into a sample. After the header it goes from chunk to chunk: a
 * format chunk sets up the sample, unknown ones are skipped, and the first data chunk fills it and
 * ends the reading. A data chunk ahead of the format is refused, and so is a stream that ends too
 * early.
 */
#include <cstring>

#include "io/YAudioReaders.h"
#include "io/YInvalidFile.h"

namespace {

struct Format {  // as it stands in the file
    uint16_t tag;
    uint16_t channels;
    uint32_t sampleRate;
    uint32_t byteRate;
    uint16_t frameSize;
    uint16_t bits;
};
// Read fills the struct with raw bytes, so padding would shift the fields.
static_assert(sizeof(Format) == 16);

constexpr uint16_t kInteger = 1;
constexpr uint16_t kFloat = 3;
constexpr uint16_t kExtensible = 0xFFFE;  // the real tag stands 24 bytes behind the chunk's start

template <class T>
T Read(YStream& stream, const YString& reason) {
    T value;
    if (stream.Read(&value, sizeof value) != sizeof value)
        YRaiseInvalidFile(reason);
    return value;
}

void ReadFormat(YStream& stream, YAudioSample& sample) {
    const YString missing = u"No format chunk found.";
    const uint32_t length = Read<uint32_t>(stream, missing);
    Format format = Read<Format>(stream, missing);
    uint32_t rest = length - sizeof format;  // wraps round when the chunk is too short, which leads behind the end
    if (format.tag == kExtensible && length >= 26) {
        // 16 bytes are read already, so 8 more lead to offset 24. Of a chunk of 40 bytes 24 are
        // left here; these 10 go off, and the last Seek skips 14.
        stream.Seek(8, YSeekOrigin::Current);
        format.tag = Read<uint16_t>(stream, missing);
        rest -= 10;
    }
    if (format.tag != kInteger && format.tag != kFloat)
        YRaiseInvalidFile(u"Invalid WAVe file format tag contents.");
    sample.SetUp(format.channels, format.sampleRate, {format.bits, format.tag == kFloat});
    stream.Seek(rest, YSeekOrigin::Current);
}

void ReadSamples(YStream& stream, YAudioSample& sample) {
    const int32_t length = Read<int32_t>(stream, u"No data chunk length found.");
    // The length is read as signed, so one of 2 GiB or more turns negative and is refused here,
    // too.
    if (length <= 0)
        YRaiseInvalidFile(u"Invalid data chunk length.");
    if (length > stream.GetSize() - stream.GetPosition())
        YRaiseInvalidFile(u"Could not load WAV samples.");
    sample.ReadInterleaved(stream, length, false);
}

}  // namespace

YAudioSample YReadWAV(YStream& stream) {
    struct Header {
        char riff[4];
        uint32_t length;
        char wave[4];
    };
    const Header header = Read<Header>(stream, u"No WAVe header found.");
    if (std::memcmp(header.riff, "RIFF", 4) != 0)
        YRaiseInvalidFile(u"The stream is not a RIFF standard file.");
    if (std::memcmp(header.wave, "WAVE", 4) != 0)
        YRaiseInvalidFile(u"Note a WAVe file.");

    YAudioSample sample;
    // The loop needs no end condition: when the stream runs out, the next Read raises.
    for (bool hasFormat = false;;) {
        struct Identifier {
            char text[4];
            bool operator==(const char* other) const { return std::memcmp(text, other, 4) == 0; }
        };
        const Identifier chunk = Read<Identifier>(stream, u"No chunk identifier found.");
        if (chunk == "fmt ") {
            ReadFormat(stream, sample);
            hasFormat = true;
        } else if (chunk == "data") {
            if (!hasFormat)
                YRaiseInvalidFile(u"No format chunk found.");
            ReadSamples(stream, sample);
            return sample;
        } else {
            const int64_t length = Read<uint32_t>(stream, u"No unknown chunk length found.");
            // Chunks are padded to an even length, so 5 bytes take up 6. In 64 bits the added byte
            // can't overflow.
            stream.Seek(length + length % 2, YSeekOrigin::Current);
        }
    }
}
