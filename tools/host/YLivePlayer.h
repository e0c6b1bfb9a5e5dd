#pragma once

#include <array>
#include <atomic>
#include <deque>
#include <filesystem>
#include <thread>
#include <vector>

#include "tools/host/YHostedPlugin.h"
#include "tools/host/YSoundFile.h"

struct pa_context;
struct pa_mainloop;
struct pa_stream;

// Plays a sound through a plug-in again and again, to the desktop's sound server; while none asks for it, silently at
// the same pace.
class YLivePlayer {
public:
    // Waits up to three seconds for the server. Throws when there is no sound to be read.
    YLivePlayer(YHostedPlugin& plugin, const std::filesystem::path& sound);
    ~YLivePlayer();
    YLivePlayer(const YLivePlayer&) = delete;
    YLivePlayer& operator=(const YLivePlayer&) = delete;

    bool IsAudible() const { return isAudible_; }
    double GetPlayedSeconds() const { return played_ / sampleRate_; }

private:
    static constexpr int kBlock = 512;

    void Connect();
    void Serve();  // waits up to 10 ms for what the server says

    // On the thread of the sound.
    void Play(const std::stop_token& stop);
    void PlayBlock(int frames);
    bool ReadMore();  // false at the end of the file
    int CountAskedFrames() const;

    YHostedPlugin& plugin_;
    YSoundFile file_;
    double sampleRate_ = file_.GetSampleRate();
    std::deque<std::array<float, 2>> sound_;  // what has been played of the file, left and right
    std::size_t position_ = 0;
    std::vector<std::vector<float>> rows_;  // inputs, then outputs
    std::vector<float*> inputs_;
    std::vector<float*> outputs_;
    float stereo_[2 * kBlock] = {};
    std::atomic<double> played_ = 0;  // samples
    std::atomic<bool> isAudible_ = false;

    pa_mainloop* loop_ = nullptr;
    pa_context* context_ = nullptr;
    pa_stream* stream_ = nullptr;  // none for a sample rate that no server takes
    std::jthread thread_;
};
