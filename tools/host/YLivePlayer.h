#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <thread>
#include <vector>

#include "tools/host/YHostedPlugin.h"

// Plays a sound through a plug-in again and again, to the sound output; where there is none, silently at the same pace.
class YLivePlayer {
public:
    YLivePlayer(YHostedPlugin& plugin, const std::filesystem::path& sound);  // throws when it can't be read
    ~YLivePlayer();
    YLivePlayer(const YLivePlayer&) = delete;
    YLivePlayer& operator=(const YLivePlayer&) = delete;

    bool IsAudible() const { return output_ != nullptr; }
    double GetPlayedSeconds() const { return played_ / sampleRate_; }

private:
    class YOutput;
    static constexpr int kBlock = 512;

    void PlayBlock(float* stereo);  // on the thread of the sound

    YHostedPlugin& plugin_;
    double sampleRate_ = 44100;
    std::vector<float> sound_[2];
    std::size_t position_ = 0;
    std::vector<std::vector<float>> rows_;  // inputs, then outputs
    std::vector<float*> inputs_;
    std::vector<float*> outputs_;
    std::atomic<double> played_ = 0;  // samples

    std::unique_ptr<YOutput> output_;
    std::jthread silent_;
};
