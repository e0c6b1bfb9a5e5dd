/*
 * Tests how a sound file is played through a plug-in into another file. The fixture writes small
 * input files into a folder of its own and loads the sample plug-in; each test lets a YFilePlayer
 * play and then reads the output back to compare it. Further tests cover finding and setting
 * parameters by text and finding a library within its bundle.
 */
#include "tools/host/YFilePlayer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sndfile.hh>

#include "support/TestFolder.h"
#include "tools/host/YParameterSetting.h"

namespace {

constexpr int kRate = 8000;

// Gives the samples of all channels interleaved. It relies on the length in the header, so it
// suits files whose header is right.
std::vector<float> ReadSound(const std::string& path) {
    SndfileHandle file(path);
    std::vector<float> samples(file.frames() * file.channels());
    file.read(samples.data(), static_cast<sf_count_t>(samples.size()));
    return samples;
}

class FilePlayer : public testing::Test {
protected:
    std::string WriteSound(const std::string& name, int channels, int frames) {
        // Float in a WAV file keeps the samples exactly, while FLAC rounds them to 24 bits. Tests
        // with FLAC therefore compare with what was read back, not with what was made.
        const int format =
            name.ends_with(".flac") ? SF_FORMAT_FLAC | SF_FORMAT_PCM_24 : SF_FORMAT_WAV | SF_FORMAT_FLOAT;
        SndfileHandle file(folder_ / name, SFM_WRITE, format, channels, kRate);
        std::vector<float> samples(static_cast<std::size_t>(frames) * channels);
        // The squares modulo 1000 make neighbouring samples differ irregularly, so a shift by even
        // one frame shows in a comparison.
        for (std::size_t i = 0; i < samples.size(); i++)
            samples[i] = std::sin(0.1f * static_cast<float>(i * i % 1000));
        file.write(samples.data(), static_cast<sf_count_t>(samples.size()));
        return folder_ / name;
    }

    TestFolder folder_;
    std::unique_ptr<YHostedPlugin> plugin_ = YHostedPlugin::Load(QUELLFORM_SAMPLE_PLUGIN);
};

}  // namespace

// The effect is late by 64 samples and, with both gains at 0 dB, changes nothing.
TEST_F(FilePlayer, WritesWhatLinesUpWithTheInput) {
    const std::string input = WriteSound("in.wav", 2, 1000), output = folder_ / "out.wav";
    YParameterSetting::Parse("Left - Gain=0 dB").Apply(*plugin_);
    YParameterSetting::Parse("Right - Gain=0").Apply(*plugin_);
    // Sizes around the latency of 64, and one of 5000 that is longer than the whole file of 1000
    // frames.
    for (int block : {1, 63, 64, 512, 5000}) {
        YFilePlayer player(*plugin_);
        player.SetBlockSize(block);
        double progress = 0;
        player.SetProgress([&](double share) { progress = share; });
        player.Play(input, output);
        EXPECT_EQ(ReadSound(output), ReadSound(input)) << "in blocks of " << block;
        EXPECT_EQ(progress, 1);
        EXPECT_DOUBLE_EQ(player.GetLevelAfter().GetMean(), player.GetLevelBefore().GetMean());
    }
    // The input and the output: no temporary file may stay behind.
    EXPECT_EQ(folder_.CountFiles(), 2);
}

TEST_F(FilePlayer, PlaysWhatIsInTheFileWhateverItsHeaderTells) {
    const std::string input = WriteSound("in.flac", 2, 1000), output = folder_ / "out.wav";
    // Read before the header is changed below, as ReadSound believes the header.
    const std::vector<float> sound = ReadSound(input);
    YParameterSetting::Parse("Left - Gain=0 dB").Apply(*plugin_);
    YParameterSetting::Parse("Right - Gain=0 dB").Apply(*plugin_);
    for (const int told : {0, 3000}) {  // 0: no length, as from a pipe
        std::string flac = folder_.ReadFile("in.flac");
        // The length in a FLAC header ends at byte 25, highest byte first. 3000 is 0x0BB8, so
        // bytes 24 and 25 become 0x0B and 0xB8. The true length of 1000 fits into these two bytes
        // as well, so the higher ones are zero already.
        flac[24] = static_cast<char>(told >> 8);
        flac[25] = static_cast<char>(told);
        folder_.WriteFile("in.flac", flac);
        YFilePlayer player(*plugin_);
        double progress = 0;
        player.SetProgress([&](double share) {
            // The share may never fall, even if the told length is zero or three times too long.
            EXPECT_GE(share, progress);
            progress = share;
        });
        player.Play(input, output);
        EXPECT_EQ(ReadSound(output), sound) << "with a told length of " << told;
        EXPECT_EQ(player.GetSeconds(), 1000.0 / kRate);
        EXPECT_EQ(progress, 1);
    }
}

TEST_F(FilePlayer, SendsMidiInItsBlock) {
    const std::string input = WriteSound("in.wav", 1, 1000);
    const std::vector<std::byte> before = plugin_->SaveState();  // the effect counts notes there
    YFilePlayer player(*plugin_);
    // 0.1 s at 8000 Hz is frame 800, within the 1000 frames of the file. The note at 5 s would be
    // frame 40000 and must not arrive.
    player.AddMidi(0.1, {0x90, 60, 127});
    player.AddMidi(5, {0x90, 60, 127});  // after the end
    player.Play(input, folder_ / "out.flac");
    std::vector<std::byte> after = plugin_->SaveState();
    EXPECT_EQ(after[4], std::byte{1});
    // With the counter set back, the rest must equal the state from before, so playing changes
    // nothing else in it.
    after[4] = std::byte{0};
    EXPECT_EQ(after, before);
}

TEST_F(FilePlayer, LeavesTheOldFileWhenItCantPlay) {
    folder_.WriteFile("out.wav", "old");
    folder_.WriteFile("noise.wav", "no sound");
    // Six channels and no frames at all: both are proper sound files that the player must still
    // refuse.
    const std::string wide = WriteSound("wide.wav", 6, 100), silent = WriteSound("silent.wav", 2, 0);
    for (const std::string& input : {wide, silent, folder_ / "missing.wav", folder_ / "noise.wav"})
        EXPECT_THROW(YFilePlayer(*plugin_).Play(input, folder_ / "out.wav"), std::exception) << input;
    EXPECT_THROW(YFilePlayer(*plugin_).Play(WriteSound("in.wav", 2, 100), folder_ / "out.txt"), std::exception);
    // A failed run must leave an existing output as it was, whether the input or the name of the
    // output is at fault.
    EXPECT_EQ(folder_.ReadFile("out.wav"), "old");
}

TEST_F(FilePlayer, FindsParametersByWhatEndsTheirNames) {
    EXPECT_EQ(FindParameter(*plugin_, "Left - Gain"), 0);
    // "ht - Gain" ends just one name, that of the right side. "Gain" ends both and is refused as
    // ambiguous, and so is the empty text, which ends every name.
    EXPECT_EQ(FindParameter(*plugin_, "ht - Gain"), 1);
    for (const char* name : {"Gain", "Left", "", "gain of nothing"})
        EXPECT_THROW(FindParameter(*plugin_, name), std::exception) << name;
    EXPECT_THROW(YParameterSetting::Parse("Mix"), std::exception);
    // Parse accepts this, since it has a name and a value. It fails in Apply, where the plug-in
    // refuses the text.
    EXPECT_THROW(YParameterSetting::Parse("Mix=loud").Apply(*plugin_), std::exception);
    YParameterSetting::Parse("Mix=25.5 %").Apply(*plugin_);
    EXPECT_EQ(plugin_->GetParameterText(2), "25.50 %");
}

TEST(PluginLoading, FindsTheLibraryInItsBundle) {
    const TestFolder folder(std::filesystem::current_path());  // temporary ones may start no programs
    const std::filesystem::path inside = folder / "Sample.vst3/Contents/x86_64-linux";
    std::filesystem::create_directories(inside);
    // The folders exist but hold no library yet.
    EXPECT_THROW(YHostedPlugin::Load(folder / "Sample.vst3"), std::exception);
    std::filesystem::copy(QUELLFORM_SAMPLE_PLUGIN, inside / "Sample.so");
    EXPECT_EQ(YHostedPlugin::Load(folder / "Sample.vst3")->GetParameterCount(), 4);  // with a bypass: it is VST 3
    EXPECT_EQ(YHostedPlugin::Load(folder / "Sample.vst3/")->GetName(), "Sample");
}
