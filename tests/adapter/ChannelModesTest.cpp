/*
 * Plays decaying tones on single channels and compares the outputs sample by sample. The first
 * test holds each channel mode and layout against the left channel of a stereo sound, with and
 * without a side chain. The second makes the processing neutral and expects each channel to come
 * out as it went in, only later. Both go through the lower Play, or its overload above, which
 * starts the plug-in and renders everything as one block.
 */
#include <gtest/gtest.h>

#include "adapter/Player.h"
#include "plugin/YUserSettings.h"

namespace {

constexpr int kStride = YProcessingFrame::kBusStride;

Sound MakeHits() {
    Sound hits(kRate);
    // A hit starts every 12000 samples at a level of 0.5 and falls by the factor e every 3000, to
    // about 0.009 before the next. The sine runs on across the hits.
    for (int i = 0; i < kRate; i++)
        hits[i] = static_cast<float>(0.5 * std::exp(-(i % 12000) / 3000.0) * std::sin(0.05 * i));
    return hits;
}

// A sound on one channel only, or on all of them and on one of the side chain.
struct Track {
    YChannelMode mode;
    int channels;
    // The channel that carries the sound, counted within the side chain if there is one. The
    // output of the same number is the one compared.
    int place;
    // Zero means no side chain.
    int keyChannels = 0;
};

// The outputs for inputs that begin now.
std::vector<Sound> Play(TestPlugin& plugin, int channels, const std::array<const float*, 2 * kStride>& in,
                        int samples) {
    plugin.SetChannelCounts(channels, channels);
    plugin.SetSampleRate(kRate);
    plugin.Start();
    std::vector<Sound> outputs(channels, Sound(samples));
    // Pointers beyond the used channels stay null.
    std::array<float*, 2 * kStride> out{};
    std::ranges::transform(outputs, out.begin(), [](Sound& output) { return output.data(); });
    plugin.ProcessBlock(in.data(), out.data(), samples, true);
    return outputs;
}

Sound Play(const Track& track, const Sound& sound) {
    TestPlugin plugin;
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    effect.GetParameter(QuellformParameter::GateGroup).SetValue(1);
    effect.sideChain = track.keyChannels > 0;
    plugin.channelMode = track.mode;
    const Sound silence(sound.size());
    // The first kStride entries are the main channels, the rest the side chain.
    std::array<const float*, 2 * kStride> in{};
    // With a side chain all main channels carry the sound, so that the key alone decides what
    // differs; without one they start silent.
    std::fill_n(in.begin(), track.channels, track.keyChannels > 0 ? sound.data() : silence.data());
    std::fill_n(in.begin() + kStride, track.keyChannels, silence.data());
    // Overwrites one silent entry with the sound: {MidSide, 2, 1} sets in[1], {Surround, 6, 1, 2}
    // sets in[kStride + 1].
    in[(track.keyChannels > 0 ? kStride : 0) + track.place] = sound.data();
    return Play(plugin, track.channels, in, static_cast<int>(sound.size()))[track.place];
}

}  // namespace

// All channels get the same gains, so any other way to listen would be heard.
TEST(ChannelModes, ListenToEachChannelAsToTheLeftOneOfAStereoSound) {
    using enum YChannelMode;
    const Track cases[] = {
        {LeftRight, 2, 1},  {MidSide, 2, 0},     {MidSide, 2, 1},     {MidSide, 6, 1},      {Surround, 2, 1},
        {Surround, 6, 0},   {Surround, 6, 2},    {Surround, 8, 7},    {LeftRight, 2, 1, 2}, {MidSide, 2, 0, 2},
        {MidSide, 2, 1, 2}, {Surround, 2, 1, 2}, {Surround, 6, 0, 2}, {Surround, 6, 1, 2},  {Surround, 6, 5, 6},
    };
    TestLibrary library;
    YUserSettings::SetSurround(true);
    const Sound hits = MakeHits();
    // The first reference is for tracks without a side chain, the second for those with one; the
    // comparison below picks between them by a bool used as index.
    const Sound expected[] = {Play({LeftRight, 2, 0}, hits), Play({LeftRight, 2, 0, 2}, hits)};
    for (const Track& track : cases) {
        const Sound output = Play(track, hits);
        for (int i = 0; i < kRate; i++)
            ASSERT_NEAR(output[i], expected[track.keyChannels > 0][i], 1e-4)
                << YEnumName(track.mode) << ", " << track.place << " of " << track.channels << " channels, "
                << track.keyChannels << " in the side chain, sample " << i;
    }
}

// Otherwise middle and side fall apart.
TEST(ChannelModes, WhatIsNotProcessedWaitsForTheLookAhead) {
    using enum YChannelMode;
    const struct {
        YChannelMode mode;
        int channels;
    } cases[] = {{LeftRight, 2}, {Left, 2}, {Right, 2}, {Mid, 2}, {Side, 2}, {Surround, 6}, {Mid, 6}};
    TestLibrary library;
    YUserSettings::SetSurround(true);
    const Sound hits = MakeHits(), silence(kRate);
    // Five cases with two channels and two with six, each at two oversampling settings and with
    // the sound on every channel in turn, make 44 runs.
    for (const auto& [mode, channels] : cases)
        for (const int oversampling : {1, 2})
            for (int place = 0; place < channels; place++) {
                // A new plug-in for each run, so no delayed sound is left over from the one
                // before.
                TestPlugin plugin;
                auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
                effect.GetParameter(QuellformParameter::Processor1Group).SetValue(0);  // nothing changes the level
                effect.GetParameter(QuellformParameter::LookAhead).SetValue(1);
                plugin.channelMode = mode;
                plugin.oversampling = oversampling;
                // Switches off two of the six channels, so the surround case has unprocessed
                // channels as well.
                plugin.surroundChannels[1] = plugin.surroundChannels[4] = false;
                std::array<const float*, 2 * kStride> in{};
                std::fill_n(in.begin(), channels, silence.data());
                in[place] = hits.data();
                const std::vector<Sound> outputs = Play(plugin, channels, in, kRate);
                // Beyond the latency the sound comes 100 samples later without oversampling and 50
                // later at 2. The latency is read after Play, which sets the channels and the
                // rate.
                const int late = plugin.GetTotalLatency() + 100 / oversampling;  // a hundred frames are a second
                for (int channel = 0; channel < channels; channel++)
                    for (int i = 0; i < kRate; i++)
                        ASSERT_NEAR(outputs[channel][i], channel == place && i >= late ? hits[i - late] : 0, 1e-3)
                            << YEnumName(mode) << ", channel " << channel << " of " << channels << ", sound on "
                            << place << ", oversampling " << oversampling << ", sample " << i;
            }
}
