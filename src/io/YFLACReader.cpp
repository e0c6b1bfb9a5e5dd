/*
 * Decodes a whole FLAC stream into a sample of floats between -1 and 1. libFLAC fetches bytes
 * through Read, then passes the stream info to TakeInfo, which sets up the sample, and the frames
 * to TakeFrame, which appends them. The callbacks share one Context, which lives in YReadFLAC.
 * Exceptions must not pass through the C library, so they are kept there, stop the decoder and are
 * thrown again once it is finished.
 */
#include <FLAC/stream_decoder.h>

#include <exception>
#include <memory>

#include "core/YException.h"
#include "io/YAudioReaders.h"

namespace {

// What the decoder calls back into. Exceptions wait in `failure` until the decoder has returned.
struct Context {
    YStream& stream;
    YAudioSample sample;
    // Samples per channel; 0 until the stream info has come, so that a frame before it is refused.
    int64_t announcedLength = 0;
    std::exception_ptr failure;

    template <class Body>
    bool Try(Body&& body) {
        try {
            // After a failure nothing more is done, which keeps the first exception as the one
            // that is reported.
            if (!failure)
                body();
        } catch (...) {
            failure = std::current_exception();
        }
        return !failure;
    }
};

[[noreturn]] void RaiseDamaged() { throw YException(u"Could not load flac file."); }

FLAC__StreamDecoderReadStatus Read(const FLAC__StreamDecoder*, FLAC__byte* buffer, size_t* count, void* data) {
    Context& context = *static_cast<Context*>(data);
    // `count` brings the room in the buffer and takes back the bytes read. Without room a read
    // would give 0 bytes and look like the end of the stream, so that aborts.
    if (*count == 0 || !context.Try([&] { *count = context.stream.Read(buffer, *count); }))
        return FLAC__STREAM_DECODER_READ_STATUS_ABORT;
    return *count == 0 ? FLAC__STREAM_DECODER_READ_STATUS_END_OF_STREAM : FLAC__STREAM_DECODER_READ_STATUS_CONTINUE;
}

void TakeInfo(Context& context, const FLAC__StreamMetadata_StreamInfo& info) {
    context.sample.SetUp(info.channels, info.sample_rate, {static_cast<int>(info.bits_per_sample), false});
    context.announcedLength = static_cast<int64_t>(info.total_samples);
    // FLAC writes 0 for an unknown length, which is refused here. The limit holds for all channels
    // together and is checked before any memory is reserved for them.
    if (context.announcedLength < 1 || context.announcedLength > YAudioSample::kMostSamples / info.channels)
        RaiseDamaged();
    context.sample.Reserve(context.announcedLength);
}

void TakeFrame(Context& context, const FLAC__Frame& frame, const FLAC__int32* const channels[]) {
    constexpr float kScale = 4.6566134e-10f;  // of values that fill 32 bits
    YAudioSample& sample = context.sample;
    const int64_t start = sample.GetLength();
    const int64_t end = start + frame.header.blocksize;
    const int bits = sample.GetEncoding().bits;
    // Each frame states its own format, while the sample has only the one from the stream info.
    // The length is checked before the sample grows.
    if (end > context.announcedLength || static_cast<int>(frame.header.channels) != sample.GetChannelCount() ||
        static_cast<int>(frame.header.bits_per_sample) != bits)
        RaiseDamaged();
    sample.Resize(end);
    for (int i = 0; i < sample.GetChannelCount(); i++) {
        const std::span<float> out = sample.GetChannel(i).subspan(start);
        // Shifting up to 32 bits lets one scale, 1 / 2^31, serve all bit depths: -16384 of 16 bits
        // becomes -1073741824 and then -0.5.
        for (size_t j = 0; j < out.size(); j++)
            out[j] =
                static_cast<float>(static_cast<int32_t>(static_cast<uint32_t>(channels[i][j]) << (32 - bits))) * kScale;
    }
}

FLAC__StreamDecoderWriteStatus Write(const FLAC__StreamDecoder*, const FLAC__Frame* frame,
                                     const FLAC__int32* const channels[], void* data) {
    Context& context = *static_cast<Context*>(data);
    return context.Try([&] { TakeFrame(context, *frame, channels); }) ? FLAC__STREAM_DECODER_WRITE_STATUS_CONTINUE
                                                                      : FLAC__STREAM_DECODER_WRITE_STATUS_ABORT;
}

void TakeMetadata(const FLAC__StreamDecoder*, const FLAC__StreamMetadata* metadata, void* data) {
    Context& context = *static_cast<Context*>(data);
    // This callback can't stop the decoder; after a failure the next Read or Write does so.
    if (metadata->type == FLAC__METADATA_TYPE_STREAMINFO)
        context.Try([&] { TakeInfo(context, metadata->data.stream_info); });
}

// Says nothing of the result: a tag behind the end is an error, too. The checksum and the length tell.
void IgnoreError(const FLAC__StreamDecoder*, FLAC__StreamDecoderErrorStatus, void*) {}

}  // namespace

YAudioSample YReadFLAC(YStream& stream) {
    Context context{stream};
    const std::unique_ptr<FLAC__StreamDecoder, void (*)(FLAC__StreamDecoder*)> decoder(FLAC__stream_decoder_new(),
                                                                                       FLAC__stream_decoder_delete);
    if (!decoder)
        throw YException(u"Error allocating flac decoder.");
    // libFLAC accepts this only before the decoder is initialized.
    FLAC__stream_decoder_set_md5_checking(decoder.get(), true);
    if (FLAC__stream_decoder_init_stream(decoder.get(), Read, nullptr, nullptr, nullptr, nullptr, Write, TakeMetadata,
                                         IgnoreError, &context) != FLAC__STREAM_DECODER_INIT_STATUS_OK)
        throw YException(u"Error initializing flac decoder.");
    const bool decoded = FLAC__stream_decoder_process_until_end_of_stream(decoder.get());
    const bool intact = FLAC__stream_decoder_finish(decoder.get());  // false when the checksum differs
    // Comes before the other checks, which would hide the real reason, such as a failed read,
    // behind a damaged file.
    if (context.failure)
        std::rethrow_exception(context.failure);
    // The length is compared as well, because a stream may carry no checksum.
    if (!decoded || !intact || context.announcedLength < 1 || context.sample.GetLength() != context.announcedLength)
        RaiseDamaged();
    // A member isn't moved by itself on return; without this the sample would be copied.
    return std::move(context.sample);
}
