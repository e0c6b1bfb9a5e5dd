#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/YObjectSlots8.h"
#include "core/YString.h"

class YStream;

// Sound from a file: a row of samples for each of its 1 to 8 channels, all equally long.
class YAudioSample {
public:
    // Of all formats that can be read.
    static constexpr std::u16string_view kFileExtensions[] = {u"wav", u"yaf", u"aif", u"aiff", u"mp3", u"flac"};
    static constexpr int kMostChannels = 8;
    static constexpr int64_t kMostSamples = int64_t{1} << 28;  // in all channels together; small files unpack to more

    // How the file stored its samples.
    struct Encoding {
        int bits = 16;
        bool isFloat = false;
    };

    // The file's name tells its format; under a foreign name all formats are tried. When it can't be loaded, this
    // raises and what was loaded before stays.
    void LoadFile(const YString& path);

    int GetChannelCount() const { return static_cast<int>(channels_.size()); }
    int64_t GetLength() const { return length_; }  // frames
    double GetSampleRate() const { return sampleRate_; }
    Encoding GetEncoding() const { return encoding_; }
    std::span<float> GetChannel(int channel) { return channels_[channel]; }
    std::span<const float> GetChannel(int channel) const { return channels_[channel]; }

    // For those who fill it. SetUp drops all frames; it raises when no sound has so many channels or such a rate.
    void SetUp(int channels, double sampleRate, Encoding encoding);
    void Reserve(int64_t frames);  // makes room for about so many; memory is taken only as they come
    void Resize(int64_t frames);   // new frames are silent; raises above kMostSamples
    // Samples of all channels side by side, encoded in 8, 16, 24 or 32 bits, low bytes first.
    size_t GetFrameSize() const;  // in bytes; raises for any other number of bits
    void SetInterleaved(int64_t firstFrame, std::span<const std::byte> bytes);
    void ReadInterleaved(YStream& stream, int64_t byteCount, bool bigEndian);  // in place of all frames

    YString name;               // the owner's; loading leaves it alone
    float scale = 0;            // of a file in the maker's own format
    YObjectSlots8 attachments;  // whatever others hang on it; a copy begins with none

private:
    std::vector<std::vector<float>> channels_{1};
    int64_t length_ = 0;
    double sampleRate_ = 44100;
    Encoding encoding_;
};
