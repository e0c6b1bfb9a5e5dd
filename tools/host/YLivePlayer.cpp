/*
 * Loops a sound file through a plug-in and sends the result to PulseAudio. The constructor reads a
 * first piece, starts the plug-in and connects; from then on the thread in Play does the
 * processing and serves the main loop. It renders as many frames as the server asks for, or whole
 * blocks by the clock when the server stays quiet.
 */
#include "tools/host/YLivePlayer.h"

#include <pulse/pulseaudio.h>

#include <algorithm>
#include <chrono>

namespace {

using namespace std::chrono_literals;
using YClock = std::chrono::steady_clock;

constexpr std::uint32_t kFrameBytes = 2 * sizeof(float);

}  // namespace

YLivePlayer::YLivePlayer(YHostedPlugin& plugin, const std::filesystem::path& sound) : plugin_(plugin), file_(sound) {
    ReadMore();
    rows_.assign(plugin.GetInputCount() + plugin.GetOutputCount(), std::vector<float>(kBlock));
    // These pointers stay valid because rows_ isn't resized afterwards.
    for (int i = 0; i < static_cast<int>(rows_.size()); i++)
        (i < plugin.GetInputCount() ? inputs_ : outputs_).push_back(rows_[i].data());
    plugin.Start(sampleRate_, kBlock);

    Connect();
    // Started last, when all that Play uses is ready.
    thread_ = std::jthread([this](const std::stop_token& stop) { Play(stop); });
}

YLivePlayer::~YLivePlayer() {
    // Asks the thread to stop and joins it, before the stream, the loop and the plug-in that it
    // uses are given up.
    thread_ = {};
    if (stream_)
        pa_stream_unref(stream_);
    pa_context_unref(context_);
    pa_mainloop_free(loop_);
    plugin_.Stop();
}

void YLivePlayer::Connect() {
    const std::string name = plugin_.GetName();  // for the desktop's mixer
    const pa_sample_spec format{PA_SAMPLE_FLOAT32NE, static_cast<std::uint32_t>(sampleRate_), 2};
    constexpr std::uint32_t kDefault = -1;
    // At 48000 Hz: 2400 frames of 8 bytes, 19200 bytes.
    const pa_buffer_attr ahead{kDefault, format.rate / 20 * kFrameBytes, kDefault, kDefault, kDefault};  // 50 ms

    // One deadline for both waits below, so together they take about three seconds at most.
    const auto end = YClock::now() + 3s;
    loop_ = pa_mainloop_new();
    context_ = pa_context_new(pa_mainloop_get_api(loop_), name.c_str());
    // Each desktop has started its server. To start one here, as the library would, may take for ever.
    pa_context_connect(context_, nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
    // The states for failure and termination lie above READY, so they end the wait too.
    while (pa_context_get_state(context_) < PA_CONTEXT_READY && YClock::now() < end)
        Serve();
    stream_ = pa_stream_new(context_, name.c_str(), &format, nullptr);
    if (!stream_)
        return;
    pa_stream_connect_playback(stream_, nullptr, &ahead, PA_STREAM_ADJUST_LATENCY, nullptr, nullptr);
    while (pa_stream_get_state(stream_) == PA_STREAM_CREATING && YClock::now() < end)
        Serve();
    isAudible_ = pa_stream_get_state(stream_) == PA_STREAM_READY;
}

void YLivePlayer::Serve() {
    pa_mainloop_prepare(loop_, 10'000);
    pa_mainloop_poll(loop_);
    pa_mainloop_dispatch(loop_);
}

void YLivePlayer::Play(const std::stop_token& stop) {
    constexpr auto kPatience = 500ms;  // a server that asks for nothing for so long hangs, rests or has gone
    const std::chrono::duration<double> length(kBlock / sampleRate_);
    auto silentFrom = YClock::now() + kPatience;
    while (!stop.stop_requested()) {
        // At most one block, since the buffers hold no more.
        if (const int frames = std::min(CountAskedFrames(), kBlock); frames > 0) {
            PlayBlock(frames);
            pa_stream_write(stream_, stereo_, frames * kFrameBytes, nullptr, 0, PA_SEEK_RELATIVE);
            silentFrom = YClock::now() + kPatience;
            isAudible_ = true;
        } else if (YClock::now() >= silentFrom) {
            PlayBlock(kBlock);
            // Moves on from the planned time and not from now, so delays don't add up: at 48000 Hz
            // a block is due every 10.7 ms.
            silentFrom += std::chrono::duration_cast<YClock::duration>(length);
            isAudible_ = false;
        } else {
            Serve();
        }
    }
}

int YLivePlayer::CountAskedFrames() const {
    if (!stream_ || pa_stream_get_state(stream_) != PA_STREAM_READY)
        return 0;
    return static_cast<int>(pa_stream_writable_size(stream_) / kFrameBytes);
}

void YLivePlayer::PlayBlock(int frames) {
    for (int i = 0; i < frames; i++) {
        // At the end of the file this goes back to the start; later rounds play from sound_.
        if (position_ == sound_.size() && !ReadMore())
            position_ = 0;
        // A plug-in with one input hears the left side alone; inputs beyond the second get nothing
        // from the file.
        for (int side = 0; side < 2 && side < static_cast<int>(inputs_.size()); side++)
            inputs_[side][i] = sound_[position_][side];
        position_++;
    }
    plugin_.Process(inputs_, outputs_, frames);
    for (int i = 0; i < frames; i++)
        for (int side = 0; side < 2; side++)
            stereo_[2 * i + side] = outputs_.empty() ? 0 : outputs_[side % outputs_.size()][i];
    played_ = played_ + frames;
}

bool YLivePlayer::ReadMore() {
    const std::span<const float> samples = file_.Read(kBlock);
    const int channels = file_.GetChannelCount();
    for (std::size_t i = 0; i < samples.size(); i += channels)
        sound_.push_back({samples[i], samples[i + (channels > 1)]});
    return !samples.empty();
}
