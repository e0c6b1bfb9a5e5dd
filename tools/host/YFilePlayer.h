#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <vector>

#include "tools/host/YHostedPlugin.h"
#include "tools/host/YLevelMeter.h"

// Plays an audio file through a plug-in and writes what comes out. The written file is as long as the read one and
// lines up with it: the plug-in's latency is taken away.
class YFilePlayer {
public:
    explicit YFilePlayer(YHostedPlugin& plugin) : plugin_(plugin) {}

    void SetBlockSize(int frames);  // throws outside of 1 to 1048576
    void AddMidi(double seconds, std::vector<std::uint8_t> message) { midi_.push_back({seconds, std::move(message)}); }
    // Hears between two blocks which share of the file is done.
    void SetProgress(std::function<void(double)> progress) { progress_ = std::move(progress); }

    // The ending of the name chooses the format. A mono file goes to both sides; in a file with more than two
    // channels the others are the side chain's. Throws when a file can't be read or written: what stood at the output
    // then still stands there.
    void Play(const std::filesystem::path& input, const std::filesystem::path& output);

    const YLevelMeter& GetLevelBefore() const { return before_; }
    const YLevelMeter& GetLevelAfter() const { return after_; }
    double GetSeconds() const { return seconds_; }

private:
    struct YTimedMidi {
        double seconds;
        std::vector<std::uint8_t> message;
    };

    void SendMidi(double sampleRate, std::int64_t position, int frames);

    YHostedPlugin& plugin_;
    int blockSize_ = 512;
    std::vector<YTimedMidi> midi_;
    std::function<void(double)> progress_;
    YLevelMeter before_;
    YLevelMeter after_;
    double seconds_ = 0;
};
