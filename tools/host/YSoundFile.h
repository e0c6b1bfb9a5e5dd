#pragma once

#include <cstdint>
#include <filesystem>
#include <sndfile.hh>
#include <span>
#include <string>
#include <vector>

// A sound file that is read until nothing more comes, whatever length its header tells.
class YSoundFile {
public:
    explicit YSoundFile(const std::filesystem::path& path);  // throws when it can't be read

    int GetChannelCount() const { return file_.channels(); }
    int GetSampleRate() const { return file_.samplerate(); }
    std::int64_t GetToldFrames() const { return file_.frames(); }

    // The next frames with all channels in turn, until the next call; fewer at the end. Throws when there are none in
    // the whole file.
    std::span<const float> Read(int frames);

private:
    std::string path_;
    SndfileHandle file_;
    std::vector<float> samples_;
    bool hasSound_ = false;
};
