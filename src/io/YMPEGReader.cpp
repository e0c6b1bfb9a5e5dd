/*
 * Decodes MPEG audio to 16-bit samples with mpg123, whether the audio lies bare in the stream, in
 * the data chunk of a RIFF file or in the packets of a system stream. Decoder asks mpg123 for
 * decoded blocks; mpg123 in turn calls Read, which takes compressed bytes from Source, where the
 * container is stripped off. The stream is read forwards only once the decoder is open. An
 * exception from the stream is kept in Input while C code is on the call stack and is thrown again
 * by Raise.
 */
#include <mpg123.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <exception>
#include <limits>
#include <memory>

#include "io/YAudioReaders.h"
#include "io/YInvalidFile.h"

namespace {

// The bytes of the MPEG audio inside of whatever contains it.
class Source {
public:
    // The first four bytes choose the container. Only the RIFF and INFO branches return with the
    // stream behind their headers. The others fall through to the seek back by what was really
    // read, so that bare audio loses nothing and FindPacket meets the first pack code again.
    explicit Source(YStream& stream) : stream_(stream) {
        std::array<char, 4> start{};
        const auto read = static_cast<int64_t>(stream.Read(start.data(), start.size()));
        if (start == std::array<char, 4>{0, 0, 1, '\xBA'}) {
            isSystemStream_ = true;
            // Nothing is left of a packet yet, so the first Read looks for one.
            left_ = 0;
        } else if (std::memcmp(start.data(), "RIFF", 4) == 0) {
            FindRIFFData();
            return;
        } else if (std::memcmp(start.data(), "INFO", 4) == 0) {
            const int64_t length = ReadBytes(4);
            stream.Seek(length, YSeekOrigin::Current);
            return;
        }
        stream.Seek(-read, YSeekOrigin::Current);
    }

    // Answers at most the rest of one packet, so a short count is no end; the next call moves on
    // to the following packet. For bare audio left_ starts at the highest value and sets no limit.
    // In RIFF data 0 stays 0 and means the end.
    size_t Read(void* buffer, size_t count) {
        if (left_ == 0 && isSystemStream_)
            left_ = FindPacket();
        const size_t read = stream_.Read(buffer, std::min<uint64_t>(count, left_));
        left_ -= read;
        return read;
    }

private:
    static constexpr int kPackHeader = 0xBA;
    static constexpr int kFirstAudioStream = 0xC0;

    // The bytes 0, 0, 1, 0xBA give 0x1BA. A stream that ends too early is left to ReadExactly.
    int64_t ReadBytes(int count) {  // a number, high bytes first
        int64_t value = 0;
        for (; count > 0; count--) {
            uint8_t byte;
            stream_.ReadExactly(&byte, 1);
            value = value << 8 | byte;
        }
        return value;
    }

    void FindRIFFData() {
        // The name "RIFF" has been read; its length and the form type, four bytes each, are
        // skipped.
        stream_.Seek(8, YSeekOrigin::Current);
        for (;;) {
            struct {
                char name[4];
                int32_t length;
            } chunk;
            if (stream_.Read(&chunk, sizeof chunk) != sizeof chunk || chunk.length < 0)
                YRaiseInvalidFile(u"Invalid MPEG header in WAVe file.");
            if (std::memcmp(chunk.name, "data", 4) == 0) {
                left_ = chunk.length;
                return;
            }
            stream_.Seek(chunk.length, YSeekOrigin::Current);
        }
    }

    // Goes to the audio of the next packet that has some and answers its length; 0 at the end of the stream.
    uint64_t FindPacket() {
        while (stream_.GetSize() - stream_.GetPosition() > 16) {
            const int64_t code = ReadBytes(4);
            // A start code is 0x1 followed by one byte: 0x1BA >> 8 is 1 and its low byte is 0xBA.
            // Other bytes, or a lower code such as 0x1B9, end the audio.
            if (code >> 8 != 1 || (code & 0xFF) < kPackHeader)
                return 0;
            if ((code & 0xFF) == kPackHeader) {
                SkipPackHeader();
                continue;
            }
            const int64_t length = ReadBytes(2);
            // The length counts from behind its own two bytes, so the end must be taken before the
            // packet's header is skipped.
            const int64_t end = stream_.GetPosition() + length;
            // Only the first audio stream is decoded; packets of others are passed over.
            if ((code & 0xFF) == kFirstAudioStream) {
                SkipPacketHeader();
                if (stream_.GetPosition() < end)
                    return end - stream_.GetPosition();
            }
            // Also reached when the header filled the whole packet. An answer of 0 there would
            // look like the end of the stream.
            stream_.Seek(end);
        }
        return 0;
    }

    // Behind the code MPEG 1 has 8 bytes, 1 + 7. MPEG 2 has 10, 1 + 8 + 1, and the low three bits
    // of the last one count up to 7 stuffing bytes.
    void SkipPackHeader() {
        if (ReadBytes(1) >> 6 != 1) {  // MPEG 1
            stream_.Seek(7, YSeekOrigin::Current);
            return;
        }
        stream_.Seek(8, YSeekOrigin::Current);
        stream_.Seek(ReadBytes(1) & 7, YSeekOrigin::Current);  // stuffing
    }

    void SkipPacketHeader() {
        int64_t byte = ReadBytes(1);
        if (byte >> 6 == 2) {  // MPEG 2
            stream_.Seek(1, YSeekOrigin::Current);
            // This byte holds the length of the remaining header fields.
            stream_.Seek(ReadBytes(1), YSeekOrigin::Current);
            return;
        }
        for (int stuffing = 0; byte == 0xFF && stuffing < 16; stuffing++)
            byte = ReadBytes(1);
        if (byte >> 6 == 1) {  // the size of the decoder's buffer
            stream_.Seek(1, YSeekOrigin::Current);
            byte = ReadBytes(1);
        }
        // The upper four bits tell which time stamps follow: 2 stands for one of 5 bytes, 3 for
        // two with 10 together. The first byte has been read already, which leaves 4 or 9.
        const int timeStamps = byte >> 4 == 2 ? 4 : byte >> 4 == 3 ? 9 : 0;
        stream_.Seek(timeStamps, YSeekOrigin::Current);
    }

    YStream& stream_;
    bool isSystemStream_ = false;
    uint64_t left_ = std::numeric_limits<uint64_t>::max();  // until the end of the data or of this packet
};

struct Input {
    Source source;
    std::exception_ptr failure;  // waits until the decoder has returned
};

// mpg123 calls this from C code, through which no exception may pass. The -1 makes the decoder
// fail, and Raise then prefers the stored exception to its own message.
ssize_t Read(void* handle, void* buffer, size_t count) {
    Input& input = *static_cast<Input*>(handle);
    try {
        return static_cast<ssize_t>(input.source.Read(buffer, count));
    } catch (...) {
        input.failure = std::current_exception();
        return -1;
    }
}

// Makes mpg123 treat the input as a stream that can't be wound back, as Source can't return to an
// earlier packet.
off_t RefuseSeek(void*, off_t, int) { return -1; }

struct Format {
    long sampleRate = 0;
    int channels = 0;
    int encoding = 0;
    bool operator==(const Format&) const = default;
};

class Decoder {
public:
    explicit Decoder(YStream& stream) : fileSize_(stream.GetSize()), input_{Source(stream), nullptr} {
        // Runs once in the process, however many decoders are made.
        static const int ready = mpg123_init();
        handle_.reset(ready == MPG123_OK ? mpg123_new(nullptr, nullptr) : nullptr);
        if (!handle_ ||
            mpg123_param(handle_.get(), MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_SKIP_ID3V2, 0) != MPG123_OK ||
            mpg123_param(handle_.get(), MPG123_RESYNC_LIMIT, -1, 0) != MPG123_OK ||  // padding may be long
            mpg123_replace_reader_handle(handle_.get(), ::Read, RefuseSeek, nullptr) != MPG123_OK ||
            mpg123_open_handle(handle_.get(), &input_) != MPG123_OK)
            Raise(u"Error initializing MPEG decoder.");
    }

    YAudioSample Decode() {
        // Makes mpg123 read as far as the first frame, so the format is known before the sample is
        // set up.
        const Format format = GetFormat();
        if (format.encoding != MPG123_ENC_SIGNED_16)
            Raise(u"Error initializing MPEG decoder.");
        YAudioSample sample;
        sample.SetUp(format.channels, static_cast<double>(format.sampleRate), {16, false});
        mpg123_set_filesize(handle_.get(), fileSize_);  // to guess the length by, where no frame tells it
        // Only an estimate; the length of the sample comes from the blocks that are really
        // decoded.
        sample.Reserve(mpg123_length(handle_.get()));
        std::vector<std::byte> block(1 << 16);
        for (int status = MPG123_OK; status != MPG123_DONE;) {
            size_t size = 0;
            status = mpg123_read(handle_.get(), reinterpret_cast<unsigned char*>(block.data()), block.size(), &size);
            // The decoder may announce a new format that equals the old one, which is harmless. A
            // real change can't be held by a sample with one rate and channel count.
            const bool changed = status == MPG123_NEW_FORMAT && GetFormat() != format;
            if (changed || (status != MPG123_OK && status != MPG123_NEW_FORMAT && status != MPG123_DONE))
                Raise(u"Error decompressing MPEG stream.");
            // Also done for MPG123_DONE, since the last call may still bring data. At four bytes a
            // frame, a full block adds 65536 / 4 = 16384 frames.
            const int64_t start = sample.GetLength();
            sample.Resize(start + static_cast<int64_t>(size / sample.GetFrameSize()));
            sample.SetInterleaved(start, std::span(block).first(size));
        }
        return sample;
    }

private:
    Format GetFormat() {
        Format format;
        if (mpg123_getformat(handle_.get(), &format.sampleRate, &format.channels, &format.encoding) != MPG123_OK)
            Raise(u"Error initializing MPEG decoder.");
        return format;
    }

    [[noreturn]] void Raise(const YString& reason) {
        if (input_.failure)
            std::rethrow_exception(input_.failure);
        YRaiseInvalidFile(reason);
    }

    struct Delete {
        void operator()(mpg123_handle* handle) const { mpg123_delete(handle); }
    };

    int64_t fileSize_;
    Input input_;
    // Declared behind input_ and so destroyed before it, because the decoder holds a pointer to
    // input_.
    std::unique_ptr<mpg123_handle, Delete> handle_;
};

}  // namespace

YAudioSample YReadMPEG(YStream& stream) { return Decoder(stream).Decode(); }
