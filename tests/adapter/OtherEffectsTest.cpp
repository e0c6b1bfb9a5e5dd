/*
 * Checks the adapter with an effect unlike the usual one: a fake that the tests steer through two
 * static numbers. WidePlugin writes the bus count there and then gives the adapter an entry
 * function that makes a WideEffect. That effect copies its last bus to the output and throws
 * std::bad_alloc once its set-ups are used up. As the numbers are shared, a test puts the limit
 * back to INT32_MAX before it ends, and plugins with different bus counts can't live side by side.
 */
#include <gmock/gmock.h>

#include "adapter/Player.h"

using testing::ElementsAre;

namespace {

// Has several side chains, of which it hears the last one, and tells by how much it lowers the right channel.
class WideEffect : public QuellformAudioEffectPlugin {
public:
    static inline int buses = 1;
    static inline int setUpsLeft = INT32_MAX;  // then there is no memory any more

    WideEffect() : QuellformAudioEffectPlugin(kFullEdition) {
        description_.inputBuses = buses;
        description_.showsReductionMeter = true;
    }
    intptr_t Dispatch(YPluginOpcode opcode, const YPluginNotifyParams& block) override {
        if (opcode == YPluginOpcode::Connect)
            host = {block.Pointer<void>(0), reinterpret_cast<YPluginCallback::Function>(block.arguments[1].value)};
        return QuellformAudioEffectPlugin::Dispatch(opcode, block);
    }
    void InitProcessing(int channels, double rate) override {
        // Counts on below zero: after a limit of 1 the first set-up works and the later ones
        // throw. The flag falls before the throw, so a Process call after a failed set-up fails
        // the test.
        isSetUp_ = setUpsLeft-- > 0;
        if (!isSetUp_)
            throw std::bad_alloc();
        QuellformAudioEffectPlugin::InitProcessing(channels, rate);
    }
    void Process(const float* const* inputs, float* const* outputs, int samples) override {
        EXPECT_TRUE(isSetUp_);
        // Each bus takes 8 channel pointers: with 3 buses the last begins at (3 - 1) * 8 = 16,
        // with one bus it is the main input at 0.
        for (int i = 0; i < 2; i++)
            std::copy_n(inputs[(buses - 1) * 8 + i], samples, outputs[i]);
        description_.state->channelGains[1] = 0.25;
    }

    YPluginCallback host;

private:
    bool isSetUp_ = false;
};

class WidePlugin : public YArvenlabAudioEffectPlugin {
public:
    explicit WidePlugin(int buses) {
        // Must come before Initialize, whose entry function captures nothing and so learns the
        // count only through the static member.
        WideEffect::buses = buses;
        Initialize(kFullEdition, [](void* instance, int32_t opcode, YPluginNotifyParams* block) {
            YPlugin* effect = instance ? static_cast<YPlugin*>(instance) : new WideEffect;
            return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
        });
    }
    ~WidePlugin() override { presetStepper.Stop(); }
};

}  // namespace

TEST(OtherEffects, MayHaveSeveralSideChains) {
    TestLibrary library;
    EXPECT_THAT(WidePlugin(1).inputNames, ElementsAre(u"In L", u"In R"));
    WidePlugin plugin(3);
    EXPECT_THAT(plugin.inputNames,
                ElementsAre(u"In L", u"In R", u"Sidechain L 1", u"Sidechain R 1", u"Sidechain L 2", u"Sidechain R 2"));
    plugin.SetChannelCounts(2, 2);
    const Sound sound(kBlock, 0.25f);
    Sound output(kBlock);
    std::array<const float*, 24> in{};
    in[16] = sound.data();
    const std::array<float*, 8> out{output.data()};
    plugin.ProcessBlock(in.data(), out.data(), kBlock, true);
    EXPECT_EQ(output, sound);
}

TEST(OtherEffects, ShowWhatTheyTakeAway) {
    TestLibrary library;
    WidePlugin plugin(1);
    plugin.SetEditorOpen(true);
    Player(plugin).PlayTone(1);
    // Process leaves the left gain alone and sets the right one to 0.25, so 1 - 0.25 = 0.75 is
    // taken away there.
    EXPECT_EQ(plugin.reductions.Take(0).peak, 0);
    EXPECT_EQ(plugin.reductions.Take(1).peak, 0.75f);
}

// AGC lets a second one play what comes.
TEST(OtherEffects, GetTheirSettingsAlsoWhileThereIsNoMemoryToTryThem) {
    TestLibrary library;
    WidePlugin plugin(1);
    plugin.agc = true;
    Player player(plugin);
    player.PlayTone(300);
    plugin.SelectState(1);
    const int outputGain = plugin.FindParameterIndex(u"Output gain");
    plugin.SetParameter(outputGain, 0.25);
    // With 0 the first set-up fails, with 1 the first works and a second would fail. State 0 is
    // chosen before the limit falls, so that the way back to state 1 is what meets it.
    for (const int setUps : {0, 1}) {
        plugin.SelectState(0);
        WideEffect::setUpsLeft = setUps;
        plugin.SelectState(1);
        WideEffect::setUpsLeft = INT32_MAX;
        EXPECT_EQ(plugin.GetParameter(outputGain), 0.25);
    }
}

TEST(OtherEffects, AreSilentUntilThereIsMemoryToSetThemUp) {
    TestLibrary library;
    WidePlugin plugin(1);
    Player player(plugin);
    player.PlayTone(1);
    plugin.oversampling = 2;
    // The failing round comes first, so the second one shows that the same plugin recovers, and
    // the limit ends where other tests need it.
    for (const int setUps : {0, INT32_MAX}) {
        WideEffect::setUpsLeft = setUps;
        plugin.InitProcessing();
        player.output.clear();
        player.PlayTone(20);
        EXPECT_NEAR(Look(player.output, 1).loudest, setUps > 0 ? 0.5 : 0, 0.01);
    }
}

TEST(OtherEffects, ChangeTheirSettingsAlsoWhileThereIsNoMemoryToSetThemUp) {
    TestLibrary library;
    WidePlugin plugin(1);
    Player(plugin).PlayTone(1);
    plugin.SetSampleRate(2 * kRate);
    uint32_t shown = plugin.stateLoads.Get();
    WideEffect::setUpsLeft = 0;
    EXPECT_NO_THROW(plugin.SelectState(1));
    WideEffect::setUpsLeft = INT32_MAX;
    EXPECT_TRUE(plugin.stateLoads.HasChanged(shown)) << "an editor shows them";
}

TEST(OtherEffects, HearWhichNotificationsTheirHostKnows) {
    struct Witness : YObject {
        explicit Witness(bool& isGone) : isGone(isGone) {}
        ~Witness() override { isGone = true; }
        bool& isGone;
    };
    TestLibrary library;
    WidePlugin plugin(1);
    const YPluginCallback& host = static_cast<WideEffect&>(plugin.GetEffect()).host;
    // 1 and 7 are answered with 0, their neighbours 0 and 8 with -1. The inner scope ends the
    // block before the last check, while the flag outside it lives on for the witness to write to.
    for (const auto& [code, answer] : {std::pair(0, -1), {1, 0}, {7, 0}, {8, -1}}) {
        bool isGone = false;
        {
            YPluginNotifyParams block(-1);
            block.Own(3, std::make_unique<Witness>(isGone));
            EXPECT_EQ(host.function(host.context, code, &block), answer) << code;
            EXPECT_FALSE(isGone);
        }
        EXPECT_TRUE(isGone) << "what a block owns ends with it";
    }
}
