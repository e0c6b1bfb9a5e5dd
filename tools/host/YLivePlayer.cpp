#include "tools/host/YLivePlayer.h"

#include <portaudio.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <functional>
#include <sndfile.hh>

#include "core/YException.h"

namespace {

// The sound library lists everything that it can't find.
class YQuietErrors {
public:
    YQuietErrors() : before_(dup(STDERR_FILENO)) {
        if (FILE* nowhere = std::fopen("/dev/null", "w")) {
            dup2(fileno(nowhere), STDERR_FILENO);
            std::fclose(nowhere);
        }
    }
    ~YQuietErrors() {
        dup2(before_, STDERR_FILENO);
        close(before_);
    }
    YQuietErrors(const YQuietErrors&) = delete;
    YQuietErrors& operator=(const YQuietErrors&) = delete;

private:
    int before_;
};

}  // namespace

class YLivePlayer::YOutput {
public:
    static std::unique_ptr<YOutput> Open(double sampleRate, std::function<void(float*)> play) {
        const YQuietErrors quiet;
        auto output = std::make_unique<YOutput>();
        output->play_ = std::move(play);
        const bool isOpen = Pa_Initialize() == paNoError &&
                            Pa_OpenDefaultStream(&output->stream_, 0, 2, paFloat32, sampleRate, kBlock, Answer,
                                                 output.get()) == paNoError &&
                            Pa_StartStream(output->stream_) == paNoError;
        return isOpen ? std::move(output) : nullptr;
    }
    ~YOutput() {
        if (stream_)
            Pa_CloseStream(stream_);
        Pa_Terminate();
    }

private:
    static int Answer(const void*, void* samples, unsigned long, const PaStreamCallbackTimeInfo*, PaStreamCallbackFlags,
                      void* output) {
        static_cast<YOutput*>(output)->play_(static_cast<float*>(samples));
        return paContinue;
    }

    PaStream* stream_ = nullptr;
    std::function<void(float*)> play_;
};

YLivePlayer::YLivePlayer(YHostedPlugin& plugin, const std::filesystem::path& sound) : plugin_(plugin) {
    SndfileHandle file(sound.string());
    if (!file.rawHandle() || file.frames() < 1)
        throw YException(YFormat(u"{0} can't be played: {1}", sound.string(), std::string_view(file.strError())));
    sampleRate_ = file.samplerate();
    std::vector<float> frames(static_cast<std::size_t>(file.frames() * file.channels()));
    file.read(frames.data(), static_cast<sf_count_t>(frames.size()));
    const int channels = file.channels();
    for (std::size_t i = 0; i < frames.size(); i += channels) {
        sound_[0].push_back(frames[i]);
        sound_[1].push_back(frames[i + (channels > 1)]);
    }

    rows_.assign(plugin.GetInputCount() + plugin.GetOutputCount(), std::vector<float>(kBlock));
    for (int i = 0; i < static_cast<int>(rows_.size()); i++)
        (i < plugin.GetInputCount() ? inputs_ : outputs_).push_back(rows_[i].data());
    plugin.Start(sampleRate_, kBlock);

    output_ = YOutput::Open(sampleRate_, [this](float* stereo) { PlayBlock(stereo); });
    if (output_)
        return;
    silent_ = std::jthread([this](const std::stop_token& stop) {
        std::vector<float> nowhere(2 * kBlock);
        const std::chrono::duration<double> length(kBlock / sampleRate_);
        auto next = std::chrono::steady_clock::now();
        while (!stop.stop_requested()) {
            PlayBlock(nowhere.data());
            next += std::chrono::duration_cast<std::chrono::steady_clock::duration>(length);
            std::this_thread::sleep_until(next);
        }
    });
}

YLivePlayer::~YLivePlayer() {
    output_.reset();
    if (silent_.joinable()) {
        silent_.request_stop();
        silent_.join();
    }
    plugin_.Stop();
}

void YLivePlayer::PlayBlock(float* stereo) {
    for (int i = 0; i < kBlock; i++) {
        for (int side = 0; side < 2 && side < static_cast<int>(inputs_.size()); side++)
            inputs_[side][i] = sound_[side][position_];
        position_ = (position_ + 1) % sound_[0].size();
    }
    plugin_.Process(inputs_, outputs_, kBlock);
    for (int i = 0; i < kBlock; i++)
        for (int side = 0; side < 2; side++)
            stereo[2 * i + side] = side < static_cast<int>(outputs_.size()) ? outputs_[side][i] : 0;
    played_ = played_ + kBlock;
}
