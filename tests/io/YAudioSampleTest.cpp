/*
 * Writes audio files with libsndfile or byte by byte, loads them and compares the samples with a
 * computed tone or with exact values. GetTone is the common measure: WriteTone stores it and
 * ExpectTone looks for it after loading. Further tests damage files or wrap them in other data.
 * There a load has to end in a YException or in a sample of plausible length, and a failed load
 * must leave the earlier sound in place.
 */
#include "io/YAudioSample.h"

#include <gtest/gtest.h>
#include <sndfile.h>
#include <sys/stat.h>

#include <cmath>
#include <cstring>
#include <limits>
#include <random>

#include "core/YException.h"
#include "io/YPath.h"
#include "support/TestFolder.h"

namespace {

constexpr int kFrames = 20000;
constexpr double kMPEGResolution = 0.05;  // where the tone breaks off; 0.013 in the middle

// The channels differ in size and sign, so swapped or mixed channels are noticed.
float GetTone(int frame, int channel) {
    return static_cast<float>((channel == 0 ? 0.5 : -0.25) * std::sin(frame * 0.05));
}

void WriteTone(const std::string& path, int format, int channels) {
    SF_INFO info{.samplerate = 44100, .channels = channels, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    // A failed assertion leaves only this function, and the calling test goes on.
    ASSERT_TRUE(file) << sf_strerror(nullptr);
    std::vector<float> samples(kFrames * channels);
    // The samples are interleaved: in stereo, index 5 is frame 2 of channel 1.
    for (int i = 0; i < kFrames * channels; i++)
        samples[i] = GetTone(i / channels, i % channels);
    EXPECT_EQ(sf_writef_float(file, samples.data(), kFrames), kFrames);
    sf_close(file);
}

YAudioSample Load(const std::string& path) {
    YAudioSample sample;
    sample.LoadFile(YPathFromBytes(path));
    return sample;
}

// Gives an empty string if the file loads.
std::string GetError(const std::string& path) {
    try {
        Load(path);
    } catch (const YException& exception) {
        return exception.what();
    }
    return "";
}

// Copies the value as it lies in memory, which fits the little-endian WAV fields on a
// little-endian machine. The type sets the size: an int gives four bytes, so two-byte fields need
// uint16_t.
template <class T>
std::string Bytes(T value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

// The defaults make a valid mono file with three 8-bit samples, so a test names only the fields
// that it wants to be different.
struct WAV {
    uint16_t tag = 1;
    uint16_t channels = 1;
    uint32_t sampleRate = 44100;
    uint16_t bits = 8;
    std::string data = {0, 127, '\xFF'};
    int32_t length = 0;  // 0: that of the data
    std::string chunksBefore;

    // The format chunk has 2 + 2 + 4 + 4 + 2 + 2 + 2 = 18 bytes. The RIFF size, byte rate and
    // frame size are written as 0, so a file loads only if the reader does without them.
    operator std::string() const {
        return "RIFF" + Bytes(0) + "WAVE" + chunksBefore + "fmt " + Bytes(18) + Bytes(tag) + Bytes(channels) +
               Bytes(sampleRate) + Bytes(0) + Bytes<uint16_t>(0) + Bytes(bits) + Bytes<uint16_t>(0) + "data" +
               Bytes(length != 0 ? length : static_cast<int32_t>(data.size())) + data;
    }
};

void ExpectTone(const YAudioSample& sample, int channels, double resolution) {
    // Count and length are asserted first, because the loops below index by them.
    ASSERT_EQ(sample.GetChannelCount(), channels);
    ASSERT_EQ(sample.GetLength(), kFrames);
    EXPECT_EQ(sample.GetSampleRate(), 44100);
    for (int channel = 0; channel < channels; channel++)
        for (int i = 0; i < kFrames; i++)
            ASSERT_NEAR(sample.GetChannel(channel)[i], GetTone(i, channel), resolution) << channel << " " << i;
}

}  // namespace

TEST(AudioSample, LoadsTheSameToneFromEveryFormat) {
    const TestFolder folder;
    // The resolutions leave room for a few steps of each format: one 16-bit step is about 0.00003,
    // against 0.0001 allowed. Float has to come back exactly. The name in capitals tests that case
    // doesn't matter, and the FLAC file called song.xyz has to be known by its content.
    struct {
        const char* name;
        int format;
        double resolution;
    } cases[] = {
        {"8.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_U8, 0.02},
        {"16.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 1e-4},
        {"24.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_24, 1e-6},
        {"24x.wav", SF_FORMAT_WAVEX | SF_FORMAT_PCM_24, 1e-6},
        {"32.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_32, 1e-7},
        {"float.wav", SF_FORMAT_WAV | SF_FORMAT_FLOAT, 0},
        {"8.aif", SF_FORMAT_AIFF | SF_FORMAT_PCM_S8, 0.02},
        {"16.AIFF", SF_FORMAT_AIFF | SF_FORMAT_PCM_16, 1e-4},
        {"24.aiff", SF_FORMAT_AIFF | SF_FORMAT_PCM_24, 1e-6},
        {"32.aiff", SF_FORMAT_AIFF | SF_FORMAT_PCM_32, 1e-7},
        {"8.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_S8, 0.02},
        {"16.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1e-4},
        {"24.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_24, 1e-6},
        {"a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, kMPEGResolution},
        {"song.xyz", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1e-4},
    };
    for (const auto& [name, format, resolution] : cases)
        for (int channels : {1, 2}) {
            // Adds the file name to failures reported inside the two helpers.
            SCOPED_TRACE(name);
            WriteTone(folder / name, format, channels);
            ExpectTone(Load(folder / name), channels, resolution);
        }
}

TEST(AudioSample, KeepsItsAttachmentsWhenItLoadsAnotherFile) {
    const TestFolder folder;
    WriteTone(folder / "a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 1);
    YAudioSample sample;
    // Set before loading, so the test can tell whether LoadFile replaces the whole object or only
    // its sound.
    sample.attachments.SetValue(YTag("Mark"), 7);
    sample.LoadFile(YPathFromBytes(folder / "a.wav"));
    EXPECT_EQ(sample.attachments.GetValue(YTag("Mark")), 7);
    EXPECT_FALSE(YAudioSample(sample).attachments.Has(YTag("Mark")));  // another sample, and nobody's yet
}

TEST(AudioSample, DecodesExactValues) {
    const TestFolder folder;
    // Not a number in a float file has to be loaded as 0.
    constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
    // Integers are divided by their largest positive value. In 8 bits 127 is the middle, so 255
    // gives 128 / 127 = 1.0078740, and in 16 bits -32768 / 32767 gives -1.0000305. The fifth byte
    // of the 16-bit data is half a sample and is dropped. Floats above 1 are kept. The LIST chunk
    // has an odd length of 5, so a padding byte follows that the reader must skip.
    struct {
        WAV file;
        std::vector<float> expected;
    } cases[] = {
        {{}, {-1, 0, 1.0078740f}},
        {{.bits = 16, .data = {0, '\x80', '\xFF', '\x7F', 1}}, {-1.0000305f, 1}},
        {{.bits = 24, .data = {0, 0, '\x80'}}, {-1.0000001f}},
        {{.tag = 3, .bits = 32, .data = Bytes(2.5f) + Bytes(kNone)}, {2.5f, 0}},
        {{.chunksBefore = "LIST" + Bytes(5) + "12345" + std::string(1, 0)}, {-1, 0, 1.0078740f}},
    };
    for (const auto& [file, expected] : cases) {
        folder.WriteFile("a.wav", file);
        const YAudioSample sample = Load(folder / "a.wav");
        ASSERT_EQ(sample.GetLength(), static_cast<int64_t>(expected.size())) << file.bits;
        for (size_t i = 0; i < expected.size(); i++)
            EXPECT_FLOAT_EQ(sample.GetChannel(0)[i], expected[i]) << file.bits;
    }

    // After the rate of 8000, two channels and one frame comes 0.5, which scales the integers: the
    // largest positive one is loaded as 0.5 and its negative as -0.5.
    folder.WriteFile("a.yaf", "YAF1" + std::string(32, 0) + Bytes(8000) + Bytes(2) + Bytes(1) + Bytes(0.5f) +
                                  std::string(8, 0) + Bytes(2147483647) + Bytes(-2147483647));
    const YAudioSample sample = Load(folder / "a.yaf");
    EXPECT_EQ(sample.GetSampleRate(), 8000);
    EXPECT_FLOAT_EQ(sample.GetChannel(0)[0], 0.5f);
    EXPECT_FLOAT_EQ(sample.GetChannel(1)[0], -0.5f);
}

TEST(AudioSample, ADamagedFileLeavesWhatWasLoaded) {
    const TestFolder folder;
    WriteTone(folder / "good.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1);
    // This one object takes part in all the failing loads, so the check at the end covers every
    // one of them.
    YAudioSample sample = Load(folder / "good.flac");
    const std::string flac = folder.ReadFile("good.flac");
    std::string changed = flac;
    // A single flipped bit still leaves a readable structure, but FLAC frames carry checksums that
    // reveal it.
    changed[flac.size() / 2] ^= 1;

    // Some headers claim far more than the file holds, such as a data length of 0x7FFFFFFF. In "no
    // frame.wav" three bytes are too few for one 32-bit sample. AIFF is big-endian, so 0x09000000
    // is written in reverse and reads as 9, the number of bytes that follow.
    struct {
        const char* name;
        std::string content;
    } cases[] = {
        {"no channels.wav", WAV{.channels = 0}},
        {"9 channels.wav", WAV{.channels = 9}},
        {"no rate.wav", WAV{.sampleRate = 0}},
        {"12 bits.wav", WAV{.bits = 12}},
        {"2 GB.wav", WAV{.length = 0x7FFFFFFF}},
        {"no frame.wav", WAV{.bits = 32}},
        {"no format.wav", "RIFF1234WAVEdata" + Bytes(1) + "1"},
        {"far chunk.wav", WAV{.chunksBefore = "LIST" + Bytes(-1)}},
        {"no format.aiff", "FORM1234AIFFSSND" + Bytes(0x09000000) + std::string(9, 0)},
        {"2 GB.yaf", "YAF1" + std::string(32, 0) + Bytes(8000) + Bytes(8) + Bytes(0x7FFFFFFF) + std::string(12, 0)},
        {"cut.flac", flac.substr(0, flac.size() / 2)},
        {"changed.flac", changed},
        {"text.mp3", "no music"},
        {"empty.mp3", ""},
    };
    for (const auto& [name, content] : cases) {
        folder.WriteFile(name, content);
        EXPECT_THROW(sample.LoadFile(YPathFromBytes(folder / name)), YException) << name;
    }
    // Nobody writes to this pipe, so a plain open for reading would wait forever.
    mkfifo((folder / "song.wav").c_str(), 0600);
    EXPECT_THROW(sample.LoadFile(YPathFromBytes(folder / "song.wav")), YException);
    ExpectTone(sample, 1, 1e-4);

    // The content fits no format, so each load fails and only the message tells whether the
    // extension was known.
    const auto isKnown = [&](std::u16string_view extension) {
        const std::string path = folder / ("text." + YString(extension).ToUtf8());
        // The temporary stream is closed at the end of this statement, so the text is in the file
        // before it is loaded.
        std::ofstream(path) << "no music";
        return GetError(path) != "Unknown audio format " + path + ".";
    };
    EXPECT_TRUE(std::ranges::all_of(YAudioSample::kFileExtensions, isKnown));
    EXPECT_FALSE(isKnown(u"xyz"));
}

TEST(AudioSample, FindsMPEGAudioInsideOfOtherFiles) {
    const TestFolder folder;
    WriteTone(folder / "plain.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 2);
    const std::string plain = folder.ReadFile("plain.mp3");
    // The length has to be given, as the string would otherwise end at its first zero byte. The
    // pack header is 5 + 7 = 12 bytes long.
    const std::string pack = std::string("\0\0\1\xBA\x21", 5) + std::string(7, 1);
    std::string system = pack;
    // Cuts the MP3 data into packets of an MPEG system stream with a picture packet before each,
    // so the reader has to join the sound across them.
    for (size_t i = 0; i < plain.size(); i += 1000) {
        const std::string piece = plain.substr(i, 1000);
        // Counts the byte 0x0F in front of the piece as well, and is written high byte first: 1001
        // becomes 0x03 0xE9.
        const auto length = static_cast<uint16_t>(piece.size() + 1);
        system += std::string("\0\0\1\xE0\0\3abc", 9);  // pictures
        system +=
            std::string("\0\0\1\xC0", 4) + static_cast<char>(length >> 8) + static_cast<char>(length) + '\x0F' + piece;
    }
    const auto size = static_cast<int32_t>(plain.size());
    // The ID3 size has seven bits per byte, so its last two bytes, 1 and 0, mean 128, the number
    // of zeros that follow. The padding case starts with 200000 zeros and ends with the first byte
    // of another MP3 frame, which must not count as sound.
    struct {
        const char* name;
        std::string content;
    } cases[] = {
        {"system.mp3", system + std::string("\0\0\1\xB9", 4) + std::string(20, 0)},
        {"riff.mp3", "RIFF1234WAVEfact" + Bytes(4) + "1234data" + Bytes(size) + plain + "LIST"},
        {"info.mp3", "INFO" + std::string("\0\0\0\3", 4) + "abc" + plain},
        {"id3.mp3", "ID3" + std::string("\4\0\0\0\0\1\0", 7) + std::string(128, 0) + plain},
        {"garbage.mp3", std::string(500, 'x') + plain},
        {"padding.mp3", std::string(200000, 0) + plain + std::string(5000, 0) + plain.substr(0, 1)},
    };
    for (const auto& [name, content] : cases) {
        SCOPED_TRACE(name);
        folder.WriteFile(name, content);
        // Also checks the exact length, so the bytes around the music must not add or cost a
        // frame.
        ExpectTone(Load(folder / name), 2, kMPEGResolution);
    }
}

TEST(AudioSample, NoDamageCrashesAReader) {
    const TestFolder folder;
    // With a fixed seed each run tries the same damage.
    std::minstd_rand random(1);
    struct {
        const char* name;
        int format;
    } cases[] = {{"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_24},
                 {"a.aiff", SF_FORMAT_AIFF | SF_FORMAT_PCM_16},
                 {"a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16},
                 {"a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}};
    for (const auto& [name, format] : cases) {
        WriteTone(folder / name, format, 2);
        const std::string good = folder.ReadFile(name);
        for (int i = 0; i < 50; i++) {
            // Every fourth file is also cut at a random place, possibly down to nothing.
            std::string damaged = good.substr(0, i % 4 == 0 ? random() % good.size() : good.size());
            // Even passes change only the first 64 bytes, where the headers are, and odd ones
            // change bytes anywhere. An empty file has a reach of 0 and is left alone, as a
            // remainder by 0 isn't allowed.
            const size_t reach = std::min<size_t>(damaged.size(), i % 2 == 0 ? 64 : damaged.size());
            for (int change = 0; reach > 0 && change < 3; change++)
                damaged[random() % reach] = static_cast<char>(random());
            folder.WriteFile(name, damaged);
            try {
                const YAudioSample sample = Load(folder / name);
                // Damaged files may still load, but a false header must not blow the sound up
                // beyond 160000 frames. An exception is just as good a result.
                EXPECT_LE(sample.GetLength(), kFrames * 8) << name;
            } catch (const YException&) {
            }
        }
    }
}
