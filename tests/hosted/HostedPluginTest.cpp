/*
 * Takes each tested plug-in through a host's work in both formats: parameters and their texts,
 * saving and loading of states, sound at several rates and block sizes, and loading and unloading.
 * The fixture loads one instance for each test and moves its parameters with a random generator of
 * fixed seed, so a failure can be repeated. YTestSound drives the processing between Start and
 * Stop and judges the output. Some tests load further instances beside the first, or drop the
 * first one to count what remains in the process.
 */
#include <dlfcn.h>
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <future>
#include <iterator>
#include <random>
#include <thread>

#include "hosted/TestedPlugins.h"
#include "hosted/YTestSound.h"
#include "support/AllocationCount.h"
#include "tools/host/YHostedPlugin.h"

// What a musician's host does with a plug-in in the course of a day, in both formats.

namespace {

using Plugin = std::tuple<std::string, YPluginFormat>;

class HostedPlugin : public testing::TestWithParam<Plugin> {
protected:
    // Makes a further, independent instance of the plug-in and format under test.
    static std::unique_ptr<YHostedPlugin> Load() {
        return YHostedPlugin::Load(std::get<0>(GetParam()), std::get<1>(GetParam()));
    }

    void SetRandomly() {
        for (int i = 0; i < plugin_->GetParameterCount(); i++) {
            // Drawn for triggers too, so each parameter uses up one draw whatever its name.
            const double position = std::uniform_real_distribution<>(0, 1)(random_);
            // A trigger stays at 0, because loading a preset would overwrite the values set before
            // it.
            const bool loadsPreset = plugin_->GetParameterName(i).find("trigger") != std::string::npos;
            plugin_->SetParameter(i, loadsPreset ? 0 : position);
        }
    }

    // What parameters do to each other shows with the next block.
    void SetRandomlyAndPlay() {
        SetRandomly();
        plugin_->Start(44100, 64);  // the rate before any host has told one
        YTestSound(*plugin_, 64).Play(64);
        plugin_->Stop();
    }

    std::vector<double> GetParameters() {
        std::vector<double> values;
        for (int i = 0; i < plugin_->GetParameterCount(); i++)
            values.push_back(plugin_->GetParameter(i));
        return values;
    }

    std::mt19937 random_{5};
    std::unique_ptr<YHostedPlugin> plugin_ = Load();
};

INSTANTIATE_TEST_SUITE_P(Plugins, HostedPlugin,
                         testing::Combine(testing::ValuesIn(TestedPlugins()),
                                          testing::Values(YPluginFormat::Vst2, YPluginFormat::Vst3)),
                         [](const auto& plugin) {
                             // The format is part of the name because the names of the tests in a
                             // suite must differ.
                             return std::filesystem::path(std::get<0>(plugin.param)).stem().string() +
                                    (std::get<1>(plugin.param) == YPluginFormat::Vst2 ? "Vst2" : "Vst3");
                         });

// The kernel keeps one entry for each thread of the process in this folder.
int CountThreads() {
    const auto tasks = std::filesystem::directory_iterator("/proc/self/task");
    return static_cast<int>(std::distance(begin(tasks), end(tasks)));
}

}  // namespace

TEST_P(HostedPlugin, NamesItsParametersAndReadsTheirTexts) {
    std::vector<std::string> names;
    for (int i = 0; i < plugin_->GetParameterCount(); i++) {
        names.push_back(plugin_->GetParameterName(i));
        EXPECT_FALSE(names.back().empty()) << i;
        const std::string text = plugin_->GetParameterText(i);
        // Moves the value away first, so that the text alone has to bring it back.
        plugin_->SetParameter(i, 0);
        // Points that a curve hasn't have no text.
        EXPECT_EQ(plugin_->SetParameterText(i, text), !text.empty()) << names.back() << " = " << text;
        EXPECT_EQ(plugin_->GetParameterText(i), text) << names.back();
    }
    // Sorting puts equal names side by side, where adjacent_find sees them. The message reads
    // *twice only after a failure, when it doesn't point to the end.
    std::ranges::sort(names);
    const auto twice = std::ranges::adjacent_find(names);
    EXPECT_EQ(twice, names.end()) << *twice << ": hosts restore by name";
}

TEST_P(HostedPlugin, RefusesTextsWithoutAValue) {
    SetRandomly();
    const std::vector<double> before = GetParameters();
    for (int i = 0; i < plugin_->GetParameterCount(); i++)
        for (const char* text : {"", "very loud", "dB"})
            EXPECT_FALSE(plugin_->SetParameterText(i, text)) << plugin_->GetParameterName(i) << " = " << text;
    // Compared exactly: a refused text may not move its own parameter or another one.
    EXPECT_EQ(GetParameters(), before);
}

TEST_P(HostedPlugin, RestoresItsStateExactly) {
    // Playing a block first lets the parameters settle, so the state and the values are taken from
    // the same situation.
    SetRandomlyAndPlay();
    const std::vector<std::byte> state = plugin_->SaveState();
    const std::vector<double> saved = GetParameters();
    // Moves the parameters away from the saved values, so that LoadState has something to restore.
    SetRandomly();
    plugin_->LoadState(state);
    const std::vector<double> restored = GetParameters();
    for (std::size_t i = 0; i < saved.size(); i++) {
        // The values may differ by rounding, but the state saved again must agree in each byte.
        EXPECT_NEAR(restored[i], saved[i], 1e-6) << plugin_->GetParameterName(static_cast<int>(i));
    }
    EXPECT_EQ(plugin_->SaveState(), state);

    const auto other = Load();
    other->LoadState(state);
    EXPECT_EQ(other->SaveState(), state);
}

TEST_P(HostedPlugin, SoundsTheSameWhenItsProjectIsOpenedAgain) {
    for (int round = 0; round < 10; round++) {
        SetRandomly();
        const auto reopened = Load();
        reopened->LoadState(plugin_->SaveState());
        plugin_->Start(48000, 512);  // what it has played before doesn't sound on
        reopened->Start(48000, 512);
        YTestSound sound(*plugin_, 512), again(*reopened, 512);
        for (int block = 0; block < 40; block++) {
            sound.Play(512);
            again.Play(512);
            // Samples are compared exactly, without a tolerance. A setting that is missing from
            // the state shows here as soon as it can be heard.
            for (int channel = 0; channel < plugin_->GetOutputCount(); channel++)
                ASSERT_EQ(again.Output(channel), sound.Output(channel)) << "round " << round << ", block " << block;
        }
        plugin_->Stop();
        reopened->Stop();
    }
}

TEST_P(HostedPlugin, RefusesADamagedState) {
    SetRandomly();
    const std::vector<double> before = GetParameters();
    std::vector<std::byte> noise(5000);
    for (std::byte& byte : noise)
        byte = static_cast<std::byte>(random_());
    // The refusal must come before anything is taken over, as the values are compared exactly
    // afterwards.
    EXPECT_THROW(plugin_->LoadState(noise), std::exception);
    EXPECT_EQ(GetParameters(), before);
}

TEST_P(HostedPlugin, SoundsCleanAtEveryRateWhileItsParametersMove) {
    for (double rate : {44100.0, 48000.0, 96000.0}) {
        for (int largestBlock : {64, 128, 256, 512, 1024}) {
            // A host may change the rate without stopping first.
            plugin_->Start(rate, largestBlock);
            YTestSound sound(*plugin_, largestBlock);
            // The first 25 blocks are of full size with resting parameters. Before each of the
            // other 25 the parameters jump, and these blocks have just 32 frames, so the jumps
            // follow each other quickly.
            for (int i = 0; i < 50; i++) {
                const bool automated = i >= 25;
                if (automated)
                    SetRandomly();
                sound.Play(automated ? 32 : largestBlock);
                ASSERT_TRUE(sound.IsClean()) << rate << " Hz, blocks of " << largestBlock;
            }
        }
    }
    plugin_->Stop();
}

TEST_P(HostedPlugin, MakesNoMemoryWhileItProcesses) {
    plugin_->Start(48000, 512);
    YTestSound sound(*plugin_, 512);
    const auto play = [&](int frames) {
        const std::uint8_t note[] = {0x90, 60, 100};
        plugin_->SendMidi(0, note);
        plugin_->SetParameter(0, frames / 512.0);
        // Counting begins after the note and the parameter have been handed over, so the result
        // covers the processing alone.
        const long before = AllocationCount();
        sound.Play(frames);
        return AllocationCount() - before;
    };
    for (int i = 0; i < 20; i++)  // the host makes its queues
        play(512);
    // Odd and tiny blocks after a run of full ones: memory that is made on the first block of a
    // new size would be counted.
    for (int frames : {512, 1, 77, 511, 512})
        EXPECT_EQ(play(frames), 0) << frames;
    plugin_->Stop();
}

TEST_P(HostedPlugin, SurvivesRandomValuesAndTexts) {
    for (int i = 0; i < 2000; i++) {
        const int index = static_cast<int>(random_() % plugin_->GetParameterCount());
        std::string text(random_() % 100, ' ');
        // Yields 1 to 255 and never 0, which would end the text early for code that reads it as a
        // C string.
        for (char& character : text)
            character = static_cast<char>(random_() % 255 + 1);
        plugin_->SetParameterText(index, text);
        // Two thirds of this range lie outside 0 to 1. The plug-in has to bring such values back
        // into it.
        plugin_->SetParameter(index, std::uniform_real_distribution<>(-1, 2)(random_));
        const double value = plugin_->GetParameter(index);
        EXPECT_TRUE(value >= 0 && value <= 1) << plugin_->GetParameterName(index);
    }
}

// After each round everything is as after the first one: memory, threads, and the library is gone.
TEST_P(HostedPlugin, LeavesNothingBehind) {
    // The fixture's own instance would keep the library loaded and its threads alive.
    plugin_.reset();
    const auto round = [&] {
        const auto plugin = Load();
        plugin->Start(48000, 256);
        YTestSound sound(*plugin, 256);
        sound.Play(256);
        plugin->Stop();
    };
    const auto countMappedFiles = [] {
        std::ifstream maps("/proc/self/maps");
        // Each mapped file has its path in this list, so a file that stays mapped adds slashes.
        return std::count(std::istreambuf_iterator<char>(maps), {}, '/');
    };
    const auto countBytes = [] {  // 0 under a sanitizer, which looks for leaks itself
        // Adds the memory in use on the heap to the large blocks that are mapped singly.
        const struct mallinfo2 memory = mallinfo2();
        return memory.uordblks + memory.hblkhd;
    };
#ifdef __SANITIZE_ADDRESS__
    constexpr int kRounds = 5;
#else
    constexpr int kRounds = 50;  // the memory manager keeps some blocks of each size
#endif
    // Brings caches and lazily made objects to their lasting size before the counts are taken.
    for (int i = 0; i < kRounds; i++)
        round();
    const int threads = CountThreads();
    const auto files = countMappedFiles();
    const std::size_t memory = countBytes();
    for (int i = 0; i < 2 * kRounds; i++)
        round();
    EXPECT_EQ(CountThreads(), threads);
    EXPECT_EQ(countMappedFiles(), files);
    // 16384 bytes over 100 rounds allow about 163 bytes a round. A steady leak above that fails,
    // while a little noise of the memory manager passes.
    EXPECT_LE(countBytes(), memory + 16384);
    EXPECT_EQ(dlopen(std::get<0>(GetParam()).c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr) << "is still loaded";
}

// Not every host stops the sound before it ends its process.
TEST_P(HostedPlugin, PlaysUntilItsProcessHasEnded) {
    // The child process has its own instance. It wouldn't inherit the threads of this one.
    plugin_.reset();
    const auto play = [] {
        const auto plugin = Load();
        plugin->Start(48000, 64);
        std::promise<void> isPlaying;
        std::thread([&] {
            YTestSound sound(*plugin, 64);
            for (int block = 0;; block++) {
                sound.Play(64);
                // Reports after 101 blocks, so the sound is surely running when the process ends.
                if (block == 100)
                    isPlaying.set_value();
            }
        }).detach();
        isPlaying.get_future().wait();
        // Runs the exit handlers while the detached thread still plays. It doesn't unwind the
        // stack, so the plug-in isn't destroyed and the thread's references to it stay valid.
        std::exit(0);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST_P(HostedPlugin, SharesItsLibraryWithTheOtherFormat) {
    const auto& [path, format] = GetParam();
    // The same library file in the opposite format, so both instances live on one copy of its code
    // and its globals.
    auto other = YHostedPlugin::Load(path, format == YPluginFormat::Vst2 ? YPluginFormat::Vst3 : YPluginFormat::Vst2);
    SetRandomlyAndPlay();
    const std::vector<std::byte> state = plugin_->SaveState();
    other->LoadState(state);
    EXPECT_EQ(other->SaveState(), state);

    // The instance that remains must still play and save after the other one has gone.
    other.reset();
    plugin_->Start(48000, 64);
    YTestSound sound(*plugin_, 64);
    sound.Play(64);
    plugin_->Stop();
    EXPECT_FALSE(plugin_->SaveState().empty());
}
