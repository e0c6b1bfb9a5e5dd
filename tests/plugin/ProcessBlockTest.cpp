/*
 * Sends blocks through FakePlugin::Run and compares what ProcessBlock hands back with what the
 * effect, a delay with a gain, should make of them. The fake also tells what happened inside:
 * pieces has the length of each call, passing the channels that went by the effect, and onPiece
 * runs within a call. The tests call InitProcessing or Start before the first block; the former
 * lets a running sound go on, the latter begins afresh. Bypass is also switched between blocks,
 * without either.
 */
#include <gmock/gmock.h>

#include <future>
#include <numbers>
#include <random>

#include "plugin/FakePlugin.h"
#include "signal/YVectorFloats.h"

using testing::Each;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

using Channels = FakePlugin::Channels;

constexpr int kLatency = 300;

// Different sounds left and right, without a zero.
Channels MakeStereo(int samples) {
    Channels sound(2, std::vector<float>(samples));
    for (int i = 0; i < samples; i++) {
        // Both sides stay between 0.5 and 2.5, so a zero in an output can't be part of the sound.
        sound[0][i] = std::sin(0.1f * i) + 1.5f;
        sound[1][i] = std::cos(0.03f * i) + 1.5f;
    }
    return sound;
}

}  // namespace

TEST(ProcessBlock, EachModeHandsTheEffectItsPartAndLetsTheRestPassAsLate) {
    constexpr float kGain = 3;
    const struct {
        YChannelMode mode;
        int effectChannels;
        // Gives the output for one pair of samples at gain 3. For Mid, three times (l + r) / 2
        // plus the untouched (l - r) / 2 is 2l + r on the left, and minus it is l + 2r on the
        // right. Side swaps the roles, hence 2l - r and 2r - l.
        std::function<std::pair<float, float>(float, float)> expect;
    } cases[] = {
        {YChannelMode::LeftRight, 2, [](float l, float r) { return std::pair(kGain * l, kGain * r); }},
        {YChannelMode::Left, 1, [](float l, float r) { return std::pair(kGain * l, r); }},
        {YChannelMode::Right, 1, [](float l, float r) { return std::pair(l, kGain * r); }},
        {YChannelMode::Mid, 1, [](float l, float r) { return std::pair(2 * l + r, l + 2 * r); }},
        {YChannelMode::Side, 1, [](float l, float r) { return std::pair(2 * l - r, 2 * r - l); }},
        {YChannelMode::MidSide, 2, [](float l, float r) { return std::pair(kGain * l, kGain * r); }},
        {YChannelMode::LeftRightInverted, 2, [](float l, float r) { return std::pair(kGain * l, -kGain * r); }},
        {YChannelMode::Surround, 2, [](float l, float r) { return std::pair(kGain * l, kGain * r); }},
    };
    const Channels sound = MakeStereo(1000);
    for (const auto& [mode, effectChannels, expect] : cases) {
        FakePlugin plugin(kLatency, kGain);
        plugin.channelMode = mode;
        plugin.InitProcessing();
        const Channels input = sound;
        const Channels output = plugin.Run(input);
        EXPECT_EQ(input, sound) << "the host's sound was changed";
        EXPECT_EQ(plugin.passing.size(), 2 - effectChannels);
        // A channel that passes by the effect has to be late by the same 300 samples, or the two
        // sides would no longer fit together.
        for (int i = 0; i < 1000; i++) {
            const auto [left, right] =
                i < kLatency ? std::pair(0.0f, 0.0f) : expect(sound[0][i - kLatency], sound[1][i - kLatency]);
            ASSERT_NEAR(output[0][i], left, 1e-5) << YEnumName(mode) << " " << i;
            ASSERT_NEAR(output[1][i], right, 1e-5) << YEnumName(mode) << " " << i;
        }
    }
}

TEST(ProcessBlock, BypassLeadsToTheDrySoundAndBack) {
    constexpr int kFade = 441;
    FakePlugin plugin(kLatency, 2);
    plugin.Start();
    const Channels sound(2, std::vector<float>(2000, 0.5f));
    const Channels silence(2, std::vector<float>(500, 0.0f));
    // The output of the effect is 1, the dry sound 0.5; the way from one to the other takes 10 ms.
    const auto isFade = [&](const std::vector<float>& output, int start, float from, float to) {
        for (int i = 0; i < 2000; i++)
            ASSERT_NEAR(output[i], std::lerp(from, to, std::clamp((i - start) / float{kFade}, 0.0f, 1.0f)), 1e-4) << i;
    };
    plugin.Run(sound);
    plugin.bypass = true;
    isFade(plugin.Run(sound)[1], 0, 1, 0.5f);
    isFade(plugin.Run(sound)[1], 0, 0.5f, 0.5f);
    plugin.bypass = false;
    // The effect rested during bypass, so it first has to take in 300 samples. The fade starts
    // there and reaches 1 at sample 741.
    isFade(plugin.Run(sound)[1], kLatency, 0.5f, 1);

    plugin.SetLatency(0);  // until the next set-up the effect holds more than that
    plugin.bypass = true;
    plugin.Run(sound);
    plugin.Run(silence);
    plugin.bypass = false;
    // With a latency of 0 no wait covers the 300 samples still in the effect's lines, so they have
    // to be cleared on the way back, which ForgetSound does here.
    EXPECT_THAT(plugin.Run(silence)[0], Each(FloatNear(0, 1e-10))) << "something old returns";
    plugin.bypass = true;
    plugin.Start();
    EXPECT_EQ(plugin.Run(sound)[0][0], 0.5f) << "the first sound fades";
}

TEST(ProcessBlock, TheDrySoundStandsInWhereTheEffectBeginsAnew) {
    const Channels sound(2, std::vector<float>(2000, 0.5f));
    const struct {
        const char* what;
        std::function<void(FakePlugin&)> change;
        float left;
    } cases[] = {
        {"the same again", [](FakePlugin&) {}, 1},
        {"another mode", [](FakePlugin& plugin) { plugin.channelMode = YChannelMode::Right; }, 0.5f},
        {"another latency", [](FakePlugin& plugin) { plugin.SetLatency(200); }, 1},
    };
    for (const auto& [what, change, left] : cases) {
        FakePlugin plugin(kLatency, 2);
        plugin.Start();
        plugin.Run(sound);
        change(plugin);
        // Not Start, as the sound is to go on. The effect's lines begin with 300 or 200 zeros, and
        // without the dry sound in their place the minimum below would be 0.
        plugin.InitProcessing();
        const std::vector<float> output = plugin.Run(sound)[0];
        EXPECT_GE(std::ranges::min(output), 0.5f) << what;
        EXPECT_EQ(output.back(), left) << what;
    }
}

TEST(ProcessBlock, LongBlocksReachTheEffectInPiecesWhileTheSongGoesOn) {
    FakePlugin plugin;
    plugin.pieceLimit = 256;
    plugin.InitProcessing();
    std::vector<double> beats;
    plugin.onPiece = [&] { beats.push_back(plugin.transport.position); };
    const Channels sound = MakeStereo(1000);
    EXPECT_THAT(plugin.Run(sound)[0], Pointwise(FloatNear(1e-6), sound[0]));
    EXPECT_THAT(plugin.pieces, ElementsAre(256, 256, 256, 232));
    // The fourth piece begins after 768 samples or 0.0174 s, which is 0.0348 beats at two beats a
    // second. So the position has to move on within the block.
    EXPECT_NEAR(beats[3], 3 * 256 / 44100.0 * 2, 1e-9);  // 120 beats a minute

    // Ten times as long as the block before, with no new set-up in between.
    const Channels huge = MakeStereo(10000);
    EXPECT_THAT(plugin.Run(huge)[1], Pointwise(FloatNear(1e-6), huge[1]));
}

TEST(ProcessBlock, ChannelsThatTheHostLeavesOut) {
    const std::vector<float> left(64, 0.25f);
    const std::vector<float> right(64, 0.5f);
    const struct {
        const char* what;
        int hostInputs;
        // Run takes the length of the block from the first channel, so that one must not be empty;
        // where there is no input it holds 64 zeros.
        Channels inputs;
        float expected[2];
    } cases[] = {
        {"mono input", 1, {left}, {0.25f, 0.25f}},
        {"no right channel", 2, {left, {}}, {0.25f, 0.25f}},
        {"no input at all", 2, {std::vector<float>(64), {}}, {0, 0}},
        {"both", 2, {left, right}, {0.25f, 0.5f}},
    };
    FakePlugin plugin;  // one and the same, as hosts change their minds
    for (const auto& [what, hostInputs, inputs, expected] : cases) {
        plugin.SetChannelCounts(hostInputs, 2);
        plugin.Start();
        const Channels output = plugin.Run(inputs);
        for (int i = 0; i < 2; i++)
            EXPECT_THAT(output[i], Each(FloatNear(expected[i], 1e-6))) << what << ", output " << i;
    }
    EXPECT_THAT(plugin.Run({left, right}, 1)[0], Each(0.25f)) << "no right output";
    // Passes if it returns at all: with null for both arrays nothing may be read or written.
    plugin.ProcessBlock(nullptr, nullptr, 64, true);
}

TEST(ProcessBlock, AddsToTheOutputsWhenTheHostMixes) {
    FakePlugin plugin(0, 2);
    plugin.InitProcessing();
    const Channels sound(2, std::vector<float>(100, 0.25f));
    // The effect's 0.5 is added to the 1 that is already there; in bypass below it is the dry
    // 0.25.
    EXPECT_THAT(plugin.Run(sound, 2, false, 1)[1], Each(FloatNear(1.5f, 1e-6)));
    plugin.bypass = true;
    plugin.Start();
    EXPECT_THAT(plugin.Run(sound, 2, false, 1)[1], Each(FloatNear(1.25f, 1e-6)));
}

TEST(ProcessBlock, AFailureIsSilentAndLeavesAMixAlone) {
    FakePlugin plugin;
    plugin.InitProcessing();
    plugin.onPiece = [] { YRaise(u"broken"); };
    const Channels sound(2, std::vector<float>(100, 0.25f));
    // The outputs hold 1 before the block, so 0 shows that they were cleared when the host
    // replaces, and the 1 below that a mix keeps what others put there.
    EXPECT_THAT(plugin.Run(sound, 2, true, 1)[0], Each(0.0f));
    EXPECT_THAT(plugin.Run(sound, 2, false, 1)[0], Each(1.0f));
    plugin.onPiece = [] {};
    EXPECT_THAT(plugin.Run(sound)[0], Each(0.25f)) << "a lock was kept";
}

TEST(ProcessBlock, StaysSilentInPlaceOfWaitingWhileTheSoundBeginsAnew) {
    FakePlugin plugin;
    plugin.InitProcessing();
    const Channels sound(2, std::vector<float>(100, 0.25f));
    // Held here while another thread runs a block, which must come back without waiting for it.
    // The outputs start at 1, so zeros prove that silence was written.
    YStartGuard guard(plugin.locks);
    auto block = std::async(std::launch::async, [&] { return plugin.Run(sound, 2, true, 1)[1]; });
    ASSERT_EQ(block.wait_for(std::chrono::seconds(60)), std::future_status::ready);
    EXPECT_THAT(block.get(), Each(0.0f));
}

TEST(ProcessBlock, AutomaticGainGivesTheInputItsLevelBack) {
    FakePlugin plugin(kLatency, 0.25f);
    plugin.agc = true;
    plugin.InitProcessing();
    double level = 0;
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> noise(-0.5f, 0.5f);
    for (int seconds = 0; seconds < 4; seconds++) {
        double input = 0;
        double output = 0;
        // 86 blocks of 512 samples are 44032 samples, about a second.
        for (int block = 0; block < 86; block++) {
            Channels sound(2, std::vector<float>(512));
            for (float& sample : sound[0])
                sample = noise(random);
            sound[1] = sound[0];
            const Channels result = plugin.Run(sound);
            input += YVectorSumOfSquares(sound[0]);
            output += YVectorSumOfSquares(result[0]);
        }
        // Judges each second alone. A gain of 0.25 is -12 dB: for two seconds the level has to
        // stay there, and in the fourth it must be back within 0.2 dB.
        level = 10 * std::log10(output / input);
        EXPECT_LT(level, seconds < 2 ? -11.5 : 0.5) << "raised before it has heard enough";
    }
    EXPECT_NEAR(level, 0, 0.2);
}

// While an effect that holds back what is loud is bypassed, the song goes over to another part.
TEST(ProcessBlock, AutomaticGainFitsAtOnceAfterBypass) {
    constexpr int kBlock = 441, kSecond = 100;  // blocks
    const struct {
        const char* what;
        float before, after;  // gains of the effect
        int blocksToOpen;     // from -40 dB
        double quietest, loudest;
    } cases[] = {{"a quiet part", 0.1f, 1, 0, -1, 1},
                 {"a loud part", 1, 0.1f, 0, -12.5, 1},
                 {"a gate that opens slowly", 1, 1, 30, -40, 5}};
    for (const auto& [what, before, after, blocksToOpen, quietest, loudest] : cases) {
        FakePlugin plugin(kLatency, before);
        plugin.agc = true;
        plugin.InitProcessing();
        int time = 0;
        // Plays one block of 10 ms and returns its change of level in dB. The time runs on over
        // the calls, so the tone doesn't jump between blocks.
        const auto run = [&](float volume, float effectGain) {
            Channels tone(2, std::vector<float>(kBlock));
            for (int i = 0; i < kBlock; i++)
                tone[0][i] = tone[1][i] = volume * std::sin(0.2f * time++);
            plugin.SetGain(effectGain);
            return 10 * std::log10(YVectorSumOfSquares(plugin.Run(tone)[0]) / YVectorSumOfSquares(tone[0]));
        };
        // Dividing by the gain keeps the effect's output at a volume of 0.05. With a gain of 0.1
        // the input is 0.5, so these four seconds call for a correction of 20 dB, which would be
        // far too much for the quiet part that follows.
        for (int i = 0; i < 4 * kSecond; i++)
            run(0.05f / before, before);
        plugin.bypass = true;
        for (int i = 0; i < kSecond; i++)
            run(0.05f / after, after);
        plugin.bypass = false;
        for (int i = 0; i < kSecond; i++) {
            // The gate opens evenly in dB: block 0 has a gain of 0.01 or -40 dB, block 15 has 0.1
            // or -20 dB, block 30 has 1. The limit of 5 dB fails if the automatic gain makes up
            // for the closed gate and is still raised when it opens.
            const float opening = i < blocksToOpen ? std::pow(0.01f, 1 - static_cast<float>(i) / blocksToOpen) : 1;
            const double level = run(0.05f / after, after * opening);
            EXPECT_GT(level, quietest) << what << ", " << i;
            EXPECT_LT(level, loudest) << what << ", " << i;
        }
    }
}

TEST(ProcessBlock, OversamplingKeepsTheSoundAndCountsItsOwnLatency) {
    FakePlugin plugin(1000);
    plugin.oversampling = 2;
    plugin.InitProcessing();
    // Both latencies count in doubled samples, so the host sees half of each: 500 + 768 = 1268.
    EXPECT_EQ(plugin.GetTotalLatency(), 1000 / 2 + 1536 / 2);
    Channels tone(2, std::vector<float>(8192));
    for (int i = 0; i < 8192; i++)
        tone[0][i] = tone[1][i] = std::sin(2 * std::numbers::pi_v<float> * 1000 / 44100 * i);
    const std::vector<float> output = plugin.Run(tone)[0];
    EXPECT_THAT(plugin.pieces, ElementsAre(8192, 8192)) << "twice as many samples, in pieces of 4096";
    // Starts well behind the 1268 samples of latency, where the tone has settled.
    for (int i = 2000; i < 8192; i++)
        ASSERT_NEAR(output[i], tone[0][i - plugin.GetTotalLatency()], 0.002) << i;
}

TEST(ProcessBlock, OversamplingCanDoWithoutLatency) {
    FakePlugin plugin;
    plugin.oversampling = 2;
    plugin.InitProcessing();
    const Channels sound(2, std::vector<float>(2000, 0.5f));
    plugin.Run(sound);
    EXPECT_GT(plugin.GetTotalLatency(), 0);
    plugin.oversamplingFilter = YOversampler::Filter::Immediate;
    plugin.InitProcessing();
    EXPECT_EQ(plugin.GetTotalLatency(), 0);
    EXPECT_NEAR(plugin.Run(sound)[0].back(), 0.5f, 1e-3);
    // Begins afresh, so that sample 20 shows how fast the filter itself lets sound through and
    // nothing left from the block before.
    plugin.Start();
    EXPECT_GT(plugin.Run(sound)[0][20], 0.4f);
}

TEST(ProcessBlock, NothingLeavesOversamplingAboveTheClipLevel) {
    FakePlugin plugin;
    plugin.oversampling = 2;
    plugin.clipLevel = 0.5f;
    const Channels left{std::vector<float>(4096, 1.0f), std::vector<float>(4096)};
    // In Right mode the left side passes by the effect and still has to be limited. In MidSide mid
    // and side are 0.5 each, within the level, but add up to 1 on the left, so the limit has to
    // act after they are joined.
    for (const YChannelMode mode : {YChannelMode::LeftRight, YChannelMode::Right, YChannelMode::MidSide}) {
        plugin.channelMode = mode;
        plugin.Start();
        EXPECT_EQ(std::ranges::max(plugin.Run(left)[0]), 0.5f) << YEnumName(mode);
    }
}

TEST(ProcessBlock, ASurroundTrackKeepsAllOfItsChannels) {
    using enum YChannelMode;
    const struct {
        int channels;
        YChannelMode mode;
        // Channels switched off. This counts only for real surround sound: LeftRight with 1 off
        // still gives the effect the right channel.
        std::set<int> off;
        std::set<int> passed;
    } cases[] = {
        {8, Surround, {1, 4}, {1, 4}},
        {8, Surround, {0, 1, 2, 3, 4, 5, 6, 7}, {0, 1, 2, 3, 4, 5, 6, 7}},
        {2, Surround, {1, 4}, {}},  // a pair is no surround sound
        {8, LeftRight, {1}, {2, 3, 4, 5, 6, 7}},
        {8, MidSide, {}, {2, 3, 4, 5, 6, 7}},
        {6, Right, {}, {0, 2, 3, 4, 5}},
    };
    for (const auto& [channels, mode, off, passed] : cases) {
        FakePlugin plugin(10, 2);
        plugin.channelsPerBus = 8;
        plugin.inputNames.assign(8, u"In");
        plugin.channelMode = mode;
        for (const int channel : off)
            plugin.surroundChannels[channel] = false;
        plugin.SetChannelCounts(channels, channels);
        Channels sound;
        // Each channel has a level of its own, so mixed-up channels would show.
        for (int i = 0; i < channels; i++)
            sound.emplace_back(50, 0.5f + i);
        for (const bool isBypassed : {false, true}) {
            plugin.bypass = isBypassed;
            plugin.Start();
            plugin.pieces.clear();
            const Channels output = plugin.Run(sound, channels);
            for (int i = 0; i < channels; i++) {
                // The latency is 10, so sample 9 is still silent and sample 10 brings the first
                // sound, in bypass as well.
                EXPECT_NEAR(output[i][9], 0, 1e-6);
                EXPECT_NEAR(output[i][10], (0.5f + i) * (isBypassed || passed.contains(i) ? 1 : 2), 1e-5)
                    << i << " of " << channels;
            }
            // The effect is called once for the block, but not at all in bypass or when each
            // channel passes by it.
            EXPECT_EQ(plugin.pieces.size(), !isBypassed && passed.size() < sound.size() ? 1 : 0);
        }
    }
}
