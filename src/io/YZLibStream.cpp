/*
 * Runs zlib between the caller and another stream. Writing deflates into a small buffer that is
 * passed on to the target, and Finish adds the end; reading refills the same buffer from the
 * target and inflates into the caller's memory. One stream does only one of the two, as State sets
 * up zlib for one direction.
 */
#include "io/YZLibStream.h"

#include <zlib.h>

#include <algorithm>

#include "core/YException.h"

// zlib needs its allocator fields zeroed before it is initialised, which z_stream{} does. When
// that fails, the constructor raises and the destructor doesn't run, so nothing is ended that
// never began.
struct YZLibStream::State : z_stream {
    State(Mode mode, int level) : z_stream{}, compresses(mode == Mode::Compress) {
        if ((compresses ? deflateInit(this, level) : inflateInit(this)) == Z_OK)
            return;
        YRaise(YErrorCode::Open,
               compresses ? YString(u"Could not initialize deflating.") : YString(u"Could not initialize inflating."));
    }
    ~State() { compresses ? deflateEnd(this) : inflateEnd(this); }

    const bool compresses;
};

namespace {

constexpr size_t kMostAtOnce = 1 << 30;  // zlib counts in 32 bits

}  // namespace

YZLibStream::YZLibStream(YStream& target, Mode mode, int level)
    : target_(target), state_(std::make_unique<State>(mode, level)) {}

YZLibStream::~YZLibStream() = default;

void YZLibStream::Write(const void* data, size_t count) {
    if (!state_->compresses)
        YStream::Write(data, count);
    if (ended_)
        YRaise(YErrorCode::NotReady, u"The compressed data has already been completed.");
    const auto* bytes = static_cast<const Bytef*>(data);
    while (count > 0) {
        // A block of 3 GiB goes through in three steps, as avail_in couldn't hold larger counts.
        const size_t step = std::min(count, kMostAtOnce);
        state_->next_in = const_cast<Bytef*>(bytes);
        state_->avail_in = static_cast<uInt>(step);
        Deflate(Z_NO_FLUSH);
        bytes += step;
        count -= step;
        position_ += static_cast<int64_t>(step);
    }
}

// May be called twice; the second call does nothing. Without any Write before it, it still
// produces a valid, empty zlib stream.
void YZLibStream::Finish() {
    if (!state_->compresses || ended_)
        return;
    state_->avail_in = 0;
    Deflate(Z_FINISH);
    ended_ = true;
}

void YZLibStream::Close() {
    if (state_->compresses && !ended_)
        YRaise(YErrorCode::Data, u"ZLIB stream has not been terminated.");
}

void YZLibStream::Deflate(int flush) {
    do {
        state_->next_out = compressed_.data();
        state_->avail_out = static_cast<uInt>(compressed_.size());
        deflate(state_.get(), flush);
        // A full buffer may mean that more output is waiting, so the loop ends only when room is
        // left. An output of 20000 bytes goes out as 8192, 8192 and 3616.
        target_.Write(compressed_.data(), compressed_.size() - state_->avail_out);
    } while (state_->avail_out == 0);
}

size_t YZLibStream::Read(void* buffer, size_t count) {
    if (state_->compresses)
        return YStream::Read(buffer, count);
    auto* bytes = static_cast<Bytef*>(buffer);
    size_t found = 0;
    while (found < count && !ended_) {
        // The target is read in blocks, so its position may end up behind the end of the zlib
        // stream.
        if (state_->avail_in == 0) {
            state_->next_in = compressed_.data();
            state_->avail_in = static_cast<uInt>(target_.Read(compressed_.data(), compressed_.size()));
        }
        const size_t room = std::min(count - found, kMostAtOnce);
        state_->next_out = bytes + found;
        state_->avail_out = static_cast<uInt>(room);
        // Without input, zlib may still hand out what it holds back; when it can't, the data was cut off.
        const int result = inflate(state_.get(), Z_SYNC_FLUSH);
        ended_ = result == Z_STREAM_END;
        if (result != Z_OK && !ended_)
            YRaise(YErrorCode::Data, u"Source compressed stream has invalid content.");
        found += room - state_->avail_out;
    }
    position_ += static_cast<int64_t>(found);
    // Fewer bytes than asked for come only at the end of the data. When the last byte just fills
    // the buffer, the end may be noticed only by the next call, which then returns 0.
    return found;
}
