#include <gtest/gtest.h>

#include "adapter/Player.h"
#include "plugin/YUserSettings.h"

namespace {

constexpr int kStride = YProcessingFrame::kBusStride;

Sound MakeHits() {
    Sound hits(kRate);
    for (int i = 0; i < kRate; i++)
        hits[i] = static_cast<float>(0.5 * std::exp(-(i % 12000) / 3000.0) * std::sin(0.05 * i));
    return hits;
}

// A sound on one channel only, or on all of them and on one of the side chain.
struct Track {
    YChannelMode mode;
    int channels;
    int place;
    int keyChannels = 0;
};

Sound Play(const Track& track, const Sound& sound) {
    TestPlugin plugin;
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    effect.GetParameter(QuellformParameter::GateGroup).SetValue(1);
    effect.sideChain = track.keyChannels > 0;
    plugin.channelMode = track.mode;
    plugin.SetChannelCounts(track.channels, track.channels);
    plugin.SetSampleRate(kRate);
    plugin.Start();

    const Sound silence(sound.size());
    std::array<const float*, 2 * kStride> in{};
    std::fill_n(in.begin(), track.channels, track.keyChannels > 0 ? sound.data() : silence.data());
    std::fill_n(in.begin() + kStride, track.keyChannels, silence.data());
    in[(track.keyChannels > 0 ? kStride : 0) + track.place] = sound.data();
    std::vector<Sound> outputs(track.channels, Sound(sound.size()));
    std::array<float*, 2 * kStride> out{};
    std::ranges::transform(outputs, out.begin(), [](Sound& output) { return output.data(); });
    plugin.ProcessBlock(in.data(), out.data(), static_cast<int>(sound.size()), true);
    return outputs[track.place];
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
    const Sound expected[] = {Play({LeftRight, 2, 0}, hits), Play({LeftRight, 2, 0, 2}, hits)};
    for (const Track& track : cases) {
        const Sound output = Play(track, hits);
        for (int i = 0; i < kRate; i++)
            ASSERT_NEAR(output[i], expected[track.keyChannels > 0][i], 1e-4)
                << YEnumName(track.mode) << ", " << track.place << " of " << track.channels << " channels, "
                << track.keyChannels << " in the side chain, sample " << i;
    }
}
