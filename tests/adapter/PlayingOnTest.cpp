/*
 * Plays tones, noise and beats while settings, states, channels or quality change, and checks that
 * the output has no gap, click or burst. A test usually plays until the plugin has settled, notes
 * the length of the output as its start, makes the change, plays on and lets Look judge the sound
 * from there. The tone peaks at 0.5, so limits around 0.5 say that automatic gain has made up for
 * an output gain. States are prepared before the Player where they must be there from the start.
 */
#include <cmath>
#include <numeric>
#include <random>

#include "adapter/Player.h"
#include "plugin/YUserSettings.h"

namespace {

// Counts the latency reports and ignores all else the plugin tells its host. A test that sets it
// as host declares it before the plugin, so that it outlives it.
class ToldHost : public YAudioPluginAdapter {
public:
    void SendAutomation(int, double) override {}
    void SendBypassAutomation(bool) override {}
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
    void ReportLatency() override { latencyReports++; }
    void BeginEdit(int) override {}
    void EndEdit(int) override {}
    void ChangeEditorSize(int, int) override {}

    int latencyReports = 0;
};

// Leaves state 0 selected, so what a test sets afterwards goes to that state, and the closed gate
// waits in state 1 until it is chosen.
void CloseGateInOtherState(TestPlugin& plugin) {
    plugin.SelectState(1);
    plugin.SetParameter(plugin.FindParameterIndex(u"Gate - Gate"), 1);
    plugin.SetParameter(plugin.FindParameterIndex(u"Gate - Threshold"), 1);
    plugin.SelectState(0);
}

}  // namespace

TEST(PlayingOn, NothingThatIsSetUpInterruptsATone) {
    const struct {
        const char* what;
        std::function<void(TestPlugin&, int)> change;
    } cases[] = {
        {"the same state again", [](TestPlugin& plugin, int) { plugin.Load(plugin.Save()); }},
        {"from A to an equal B", [](TestPlugin& plugin, int) { plugin.SelectPreviousState(); }},
        {"setting up again", [](TestPlugin& plugin, int) { plugin.InitProcessing(); }},
        {"automatic gain",
         [](TestPlugin& plugin, int i) {
             plugin.agc = i % 2;
             plugin.InitProcessing();
         }},
        {"bypass", [](TestPlugin& plugin, int i) { plugin.bypass = i % 2; }},
        {"bypass with automatic gain",
         [](TestPlugin& plugin, int i) {
             plugin.bypass = i % 2;
             // Exchange gives back the former value, so the set-up runs at the first change alone;
             // from then on only the bypass goes on and off.
             if (!plugin.agc.Exchange(true))
                 plugin.InitProcessing();
         }},
    };
    TestLibrary library;
    for (const auto& [what, change] : cases) {
        TestPlugin plugin;
        // Both states get the same settings, which makes B equal to A. State 0 comes last and is
        // the one that plays.
        for (int state : {1, 0}) {
            plugin.SelectState(state);
            Compress(plugin);
        }
        Player player(plugin);
        player.PlayTone(100);
        // Begins 20 blocks before the first change, at sample 80 * 512 = 40960. The first seam is
        // therefore measured too, and the same stretch gives the level to compare with.
        const size_t start = player.output.size() - kBlock * 20;
        const float quietest = Look(player.output, start).quietest;
        for (int i = 1; i <= 40; i++) {
            change(plugin, i);
            // The remainder is taken of i * 7, so the pauses are 8, 15, 2 blocks and so on. As 7
            // and 20 share no divisor, 40 rounds use each length from 1 to 20 twice, and changes
            // come both before and after the last one has been heard in full.
            player.PlayTone(1 + i * 7 % 20);
        }
        const Range range = Look(player.output, start);
        EXPECT_GT(range.quietest, 0.8f * quietest) << what << ": a gap";
        EXPECT_LT(range.largestStep, 0.03) << what << ": a click";  // the tone's own reach 0.025
    }
}

// Where the effect begins anew the dry sound stands in, as loud as the effect was.
TEST(PlayingOn, OtherChannelsAndQualitiesBeginWithoutAClickAGapOrABurst) {
    const struct {
        const char* what;
        std::function<void(TestPlugin&, int)> change;
    } cases[] = {
        {"channels",
         [](TestPlugin& plugin, int i) {
             plugin.channelMode = i % 2 ? YChannelMode::Left : YChannelMode::LeftRight;
             plugin.InitProcessing();
         }},
        {"quality", [](TestPlugin& plugin, int i) { plugin.SetParameter(0, i % 3 * 0.5); }},
        {"quality with a look-ahead",
         [](TestPlugin& plugin, int i) {
             plugin.SetParameter(plugin.FindParameterIndex(u"Dynamic detection - Look-ahead"), 1);
             plugin.SetParameter(0, i % 3 * 0.5);
         }},
        {"quality while bypassed",
         [](TestPlugin& plugin, int i) {
             plugin.bypass = true;
             plugin.SetParameter(0, i % 3 * 0.5);
         }},
    };
    TestLibrary library;
    for (const auto& [what, change] : cases) {
        TestPlugin plugin;
        Compress(plugin);
        Player player(plugin);
        player.PlayTone(100);
        const size_t start = player.output.size() - kBlock * 20;
        const Range before = Look(player.output, start);
        for (int i = 1; i <= 12; i++) {
            change(plugin, i);
            // At least 41 blocks, or 20992 samples, which is over twice the longest latency: each
            // change is heard to its end before the next.
            player.PlayTone(40 + i);
        }
        const Range range = Look(player.output, start);
        EXPECT_LT(range.largestStep, 0.03) << what;  // the tone's own reach 0.025
        EXPECT_GT(range.quietest, 0.1f * before.quietest) << what;
        // While bypassed the tone should pass at its own 0.5, otherwise it may be a tenth louder
        // than the compressed sound was before.
        EXPECT_LT(range.loudest, 1.1f * (plugin.bypass ? 0.5f : before.loudest)) << what;
    }
}

TEST(PlayingOn, StatesMayComeBeforeOrAfterTheStart) {
    Sound drum(3 * kLatency);
    // The phase of 1 lets the sound begin at sin(1), about 0.84, so its first sample is already
    // loud and a difference at the very start would show.
    for (size_t i = 0; i < drum.size(); i++)
        drum[i] = static_cast<float>(std::exp(-0.001 * i) * std::sin(0.05 * i + 1));
    TestLibrary library;
    TestPlugin other;
    Compress(other);
    const YXMLItem state = other.Save();

    TestPlugin loaded;
    loaded.Load(state);
    // The Player starts the plugin, so here the state is loaded before the start and below after
    // it. The outputs must be equal to the last bit.
    Player first(loaded);
    first.Play(drum);
    TestPlugin started;
    Player second(started);
    started.Load(state);
    second.Play(drum);
    EXPECT_EQ(first.output, second.output);
    // The second start must empty whatever the first drum left in the plugin; then the same drum
    // gives the same samples once more.
    started.Start();
    second.output.clear();
    second.Play(drum);
    EXPECT_EQ(first.output, second.output) << "something old is heard";
}

// As hosts that play in short blocks and render in long ones.
TEST(PlayingOn, AutomaticGainSoundsAlikeInLongBlocks) {
    TestLibrary library;
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> noise(-0.5f, 0.5f);
    Sound sound(4 * kRate);
    for (size_t i = 0; i < sound.size(); i++)
        sound[i] = noise(random) * (i / 20000 % 2 ? 1 : 0.02f);
    // The output is as long as the input for any block size, so the results can be compared sample
    // by sample. The bypass goes on and off within one run, so its transitions are compared as
    // well.
    const auto play = [&](int block) {
        TestPlugin plugin;
        Compress(plugin);
        plugin.agc = true;
        Player player(plugin);
        for (const bool isBypassed : {false, true, false}) {
            plugin.bypass = isBypassed;
            player.Play(sound, block);
        }
        return player.output;
    };
    // 512, 1024 and 8192 are multiples of these 64 samples and must give the same sound but for
    // rounding. 600 is none (9.375 times 64), hence its wide tolerance.
    const Sound expected = play(64);
    const struct {
        int block;
        double tolerance;  // the gain is computed at other moments, too, when steps are cut
    } cases[] = {{512, 1e-6}, {1024, 1e-6}, {8192, 1e-6}, {600, 0.1}};
    for (const auto& [block, tolerance] : cases) {
        const Sound output = play(block);
        double difference = 0;
        for (size_t i = 0; i < output.size(); i++)
            difference = std::max<double>(difference, std::abs(output[i] - expected[i]));
        EXPECT_LT(difference, tolerance) << block;
    }
}

// It compares the output with what goes into it then, not with what is still to come.
TEST(PlayingOn, AutomaticGainRaisesNothingWhileALookAheadPasses) {
    TestLibrary library;
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> noise(-0.5f, 0.5f);
    Sound sound(4 * kRate);
    for (int i = 0; i < 4 * kRate; i++)
        sound[i] = i / kRate % 3 ? 0 : noise(random);
    for (const double resolution : {0.0, 0.43}) {
        TestPlugin plugin;
        plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Resolution"), resolution);
        plugin.SetParameter(plugin.FindParameterIndex(u"Dynamic detection - Look-ahead"), 1);
        plugin.agc = true;
        Player player(plugin);
        player.Play(sound);
        EXPECT_LT(Look(player.output, 3 * kRate).loudest, 0.7) << resolution;
    }
}

TEST(PlayingOn, TheHostHearsOfANewLatencyWithTheNextBlock) {
    const struct {
        double quality;
        int latency;
    } cases[] = {{0, 2048}, {0.5, 4096}, {1, 8192}};
    TestLibrary library;
    for (const YChannelMode mode : {YChannelMode::LeftRight, YChannelMode::Left, YChannelMode::Mid}) {
        ToldHost host;
        TestPlugin plugin;
        plugin.host = &host;
        plugin.channelMode = mode;
        Player player(plugin);
        for (const auto& [quality, latency] : cases) {
            host.latencyReports = 0;
            plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Quality"), quality);
            // The setting alone isn't expected to report anything: the count is checked after one
            // block has been played.
            player.Play(Sound(kBlock));
            EXPECT_EQ(host.latencyReports, 1);
            EXPECT_EQ(plugin.GetTotalLatency(), latency);
            // 24576 samples of silence do two things: they show that no second report follows, and
            // they push older sound out before the impulse comes.
            player.Play(Sound(3 * kLatency));
            EXPECT_EQ(host.latencyReports, 1);

            // 16384 samples are enough for the latest arrival, 100 + 8192 = 8292. Both sides are
            // searched, also where the mode processes just one of them, since the other must be
            // delayed as much.
            Sound impulse(2 * kLatency);
            impulse[100] = 1;
            const size_t start = player.output.size();
            player.Play(impulse);
            for (const Sound* side : {&player.output, &player.right})
                EXPECT_EQ(std::max_element(side->begin() + start, side->end()) - side->begin() - start, 100 + latency)
                    << YEnumName(mode);
        }
    }
}

// As "Set" does while AGC is on: one click is enough, also right after a change.
TEST(PlayingOn, TheOutputGainTakesOverWhatAGCHasDone) {
    TestLibrary library;
    for (const double wet : {1.0, 0.5})
        for (const double effectGain : {0.25, 4.0}) {
            TestPlugin plugin;
            plugin.agc = true;
            plugin.SetParameter(plugin.FindParameterIndex(u"General parameters - Dry/wet"), wet);
            Player player(plugin);
            player.PlayTone(600);
            plugin.ApplyOutputGain(effectGain);
            player.PlayTone(20);
            const size_t start = player.output.size();
            // The 20 blocks since the last change are about 0.2 seconds. The measured gain must
            // already contain that change, and once it is applied nothing is left for AGC, whose
            // own gain goes back to 1.
            plugin.ApplyOutputGain(plugin.MeasureOutputGain());
            player.PlayTone(200);
            const Range range = Look(player.output, start);
            EXPECT_GT(range.quietest, 0.47) << wet << ", " << effectGain;
            EXPECT_LT(range.loudest, 0.53) << wet << ", " << effectGain;
            EXPECT_NEAR(plugin.GetAGCGain(), 1, 0.01) << wet << ", " << effectGain;
        }
}

TEST(PlayingOn, DefaultSettingsOfTheUserDontChangeWhatIsMeasured) {
    TestLibrary library;
    TestPlugin plugin;
    // Bypass is on just while the defaults are stored. If it found its way from there into the
    // measurement, the compression and the gain of 0.25 would be missing from the result.
    plugin.bypass = true;
    plugin.SetDefaultSettingsToCurrent();
    plugin.bypass = false;
    plugin.agc = true;
    plugin.ApplyOutputGain(0.25);
    Player player(plugin);
    player.PlayTone(300);
    // Making up for the gain of 0.25 alone takes 1 / 0.25 = 4, and the compression adds to that.
    EXPECT_GT(plugin.MeasureOutputGain(), 4);  // the effect compresses, too

    // Hosts may leave it to the object how many channels it has.
    plugin.SetChannelCounts(-1, -1);
    plugin.SelectState(1);
    player.PlayTone(300);
    YUserSettings::SetSurround(true);
    const size_t start = player.output.size();
    plugin.SelectState(0);
    player.PlayTone(100);
    // State 0 still has the output gain of 0.25, with which the tone would peak at 0.125 at the
    // most. Above 0.4 AGC must be at work from the first window after the change.
    EXPECT_GT(Look(player.output, start).quietest, 0.4);
}

TEST(PlayingOn, ATonePlaysOnWhileAGCGetsOtherSettings) {
    TestLibrary library;
    const struct {
        const char* what;
        int oversampling;
        bool isBypassed;  // until just before
        int block;
        double quality = 1;
        double otherResolution = 0.43;
    } cases[] = {{"heard", 1, false, kBlock},
                 {"oversampled", 2, false, kBlock},
                 {"after bypass", 1, true, kBlock},
                 {"uneven blocks", 1, false, 600},
                 {"very short frames", 8, false, kBlock, 0},
                 {"frames further apart", 1, false, kBlock, 1, 1}};
    for (const auto& [what, oversampling, isBypassed, block, quality, otherResolution] : cases) {
        TestPlugin plugin;
        plugin.agc = true;
        plugin.oversampling = oversampling;
        // Both states get the same quality, so within a case they differ in resolution and output
        // gain. With the gain of 0.1 in state 1, the tone would fall from 0.5 to 0.05 if AGC did
        // nothing.
        plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Quality"), quality);
        plugin.SelectState(1);
        plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Quality"), quality);
        plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Resolution"), otherResolution);
        plugin.ApplyOutputGain(0.1);
        plugin.SelectState(0);
        Player player(plugin);
        player.PlayTone(300);
        plugin.bypass = isBypassed;
        player.PlayTone(100);
        plugin.bypass = false;
        // One block after the bypass ends the first change comes, so AGC has hardly heard the
        // effect again by then.
        player.PlayTone(1);
        const size_t start = player.output.size();
        for (int i = 0; i < 8; i++) {
            plugin.SelectPreviousState();
            player.PlayTone(50, block);
        }
        const Range range = Look(player.output, start);
        EXPECT_GT(range.quietest, 0.42) << what;
        EXPECT_LT(range.loudest, 0.56) << what;

        const size_t end = player.output.size();
        // 4 blocks are 2048 samples. At the highest quality without oversampling the latency is
        // 8192, so the second click comes before the first state has been heard. Just the upper
        // limit is checked here.
        for (const int blocks : {4, 50}) {
            plugin.SelectPreviousState();
            player.PlayTone(blocks, block);
        }
        EXPECT_LT(Look(player.output, end).loudest, 0.6) << what << ", two quick clicks";
    }
}

// In the pause AGC learns nothing of the third settings, and still goes over to the second ones.
TEST(PlayingOn, ATonePlaysOnWhenStatesChangedTwiceInThePauseBefore) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    plugin.SelectState(2);
    plugin.ApplyOutputGain(0.11);
    plugin.SelectState(1);
    plugin.ApplyOutputGain(0.1);
    plugin.SelectState(0);
    Player player(plugin);
    player.PlayTone(400);
    // 42 blocks are 21504 samples, over twice the longest latency, so the silence has reached the
    // output when the tone returns.
    player.Play(Sound(42 * kBlock));
    player.PlayTone(2);
    plugin.SelectState(1);
    // With the 2 blocks before, the tone has played for 16 blocks, or 8192 samples, when the third
    // state comes. That is as long as the longest latency, so the change meets the tone just as it
    // comes out again.
    player.PlayTone(14);
    const size_t start = player.output.size();
    plugin.SelectState(2);
    player.PlayTone(42);
    EXPECT_LT(Look(player.output, start).loudest, 0.6);
}

// Also while the host stands still.
TEST(PlayingOn, TheSameOutputGainIsSetByEachClick) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    Player player(plugin);
    player.PlayTone(600);
    plugin.ApplyOutputGain(1.03);
    // Nothing is played between the clicks, so the measurement itself must take in the gain
    // applied last. After 1.03 it should ask for about 0.971, and then for 1. If it asked for
    // 0.971 each time, every click would make the sound softer.
    for (int clicks = 0; clicks < 3; clicks++)
        plugin.ApplyOutputGain(plugin.MeasureOutputGain());
    EXPECT_NEAR(plugin.MeasureOutputGain(), 1, 0.001);
}

TEST(PlayingOn, AutomaticGainKnowsHowMuchOfTheSoundTheOutputGainMoves) {
    const struct {
        double wet;
        YChannelMode mode;
    } cases[] = {{0.5, YChannelMode::LeftRight}, {0.1, YChannelMode::LeftRight}, {1, YChannelMode::Side}};
    TestLibrary library;
    for (const auto& [wet, mode] : cases)
        for (const double change : {0.25, 4.0}) {
            TestPlugin plugin;
            plugin.agc = true;
            plugin.channelMode = mode;
            plugin.SetParameter(plugin.FindParameterIndex(u"General parameters - Dry/wet"), wet);
            Player player(plugin);
            player.PlayTone(400);
            const size_t start = player.output.size();
            plugin.ApplyOutputGain(change);
            player.PlayTone(100);
            const Range range = Look(player.output, start);
            EXPECT_GT(range.quietest, 0.42) << wet << ", " << YEnumName(mode) << ", " << change;
            EXPECT_LT(range.loudest, 0.58) << wet << ", " << YEnumName(mode) << ", " << change;
        }
}

// One tone is several decibels louder for the processors at one quality than at another.
TEST(PlayingOn, AutomaticGainFollowsAnotherQualityAtOnce) {
    TestLibrary library;
    for (const double quality : {0.0, 1.0}) {
        TestPlugin plugin;
        plugin.agc = true;
        Compress(plugin);
        plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Threshold"), 0.35);
        const int index = plugin.FindParameterIndex(u"Spectrum - Quality");
        // Starts at the opposite end, so the change goes once from 1 to 0 and once from 0 to 1.
        plugin.SetParameter(index, 1 - quality);
        Player player(plugin);
        player.PlayTone(400);
        plugin.SetParameter(index, quality);
        // 24 blocks are 12288 samples, more than the longest latency of 8192, so what is measured
        // afterwards was played at the new quality.
        player.PlayTone(24);
        const size_t start = player.output.size();
        player.PlayTone(60);
        const Range range = Look(player.output, start);
        EXPECT_GT(range.quietest, 0.42) << quality;
        EXPECT_LT(range.loudest, 0.6) << quality;
    }
}

// Between the beats a compressor wants another gain than on them.
TEST(PlayingOn, AutomaticGainLetsStatesSoundAlikeFromTheirFirstMoment) {
    TestLibrary library;
    Sound beats(6 * kRate);
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> noise(-0.5f, 0.5f);
    // A beat begins every 24000 samples, half a second, and fades to exp(-7.2), less than a
    // thousandth, before the next.
    for (size_t i = 0; i < beats.size(); i++)
        beats[i] = noise(random) * static_cast<float>(std::exp(-0.0003 * (i % (kRate / 2))));
    using SetUp = std::function<void(TestPlugin&)>;
    // Fills state 1 with b and state 0 with a, and starts in state 0. When it compares, it changes
    // states after each quarter of a second in the second half, first at sample 168000. A quarter
    // is half a beat, so the changes fall on a beat and between two beats in turn.
    const auto play = [&](const SetUp& a, const SetUp& b, bool compares) {
        TestPlugin plugin;
        plugin.agc = true;
        plugin.SelectState(1);
        b(plugin);
        plugin.SelectState(0);
        a(plugin);
        Player player(plugin);
        for (size_t start = 0; start < beats.size(); start += kRate / 4) {
            player.Play(Sound(beats.begin() + start, beats.begin() + start + kRate / 4));
            if (compares && start > beats.size() / 2)
                plugin.SelectPreviousState();
        }
        return player.output;
    };
    const SetUp compressed = [](TestPlugin& plugin) { Compress(plugin); };
    const SetUp louder = [](TestPlugin& plugin) {
        Compress(plugin);
        plugin.ApplyOutputGain(3);
    };
    const SetUp quiet = [](TestPlugin& plugin) { plugin.ApplyOutputGain(0.1); };
    const Sound expected = play(compressed, compressed, false);
    // Changing between equal states must not alter a single sample.
    EXPECT_TRUE(play(compressed, compressed, true) == expected);

    const struct {
        const char* what;
        SetUp other;
        double tolerance;  // dB
    } cases[] = {{"another output gain", louder, 2}, {"another sound", quiet, 3}};
    for (const auto& [what, other, tolerance] : cases) {
        const Sound output = play(compressed, other, true), alone = play(other, other, false);
        for (size_t start = 0; start < output.size(); start += kRate / 20) {
            const auto getLevel = [&](const Sound& sound) {
                const float* first = &sound[start];
                // The sum starts at 1e-6, so silence gives -60 dB and not the logarithm of zero.
                // The windows have 2400 samples and 288000 is a multiple of that, so the last one
                // ends with the sound.
                return 10 * std::log10(std::inner_product(first, first + kRate / 20, first, 1e-6));
            };
            // The output must lie between what the two states sound like alone, give or take the
            // tolerance. The braces make minmax return values; with two plain arguments it would
            // return references to temporaries that are gone by the next line.
            const auto [low, high] = std::minmax({getLevel(expected), getLevel(alone)});
            EXPECT_GT(getLevel(output), low - tolerance) << what << ", " << start;
            EXPECT_LT(getLevel(output), high + tolerance) << what << ", " << start;
        }
    }
}

TEST(PlayingOn, AutomaticGainStaysCalmWhileStatesChange) {
    TestLibrary library;
    for (const double otherQuality : {0.0, 1.0}) {
        TestPlugin plugin;
        plugin.agc = true;
        Player player(plugin);
        plugin.SelectState(1);
        plugin.ApplyOutputGain(0.1);
        plugin.SetParameter(plugin.FindParameterIndex(u"Spectrum - Quality"), otherQuality);
        player.PlayTone(400);
        // Up to here AGC has raised the tone against a gain of 0.1. If that tenfold raise stayed
        // on in state 0, the tone would come out at 5.
        const size_t start = player.output.size();
        plugin.SelectState(0);
        player.PlayTone(100);
        EXPECT_LT(Look(player.output, start).loudest, 0.75) << otherQuality;
    }
}

TEST(PlayingOn, AutomaticGainTakesAQuieterStateAlsoRightAfterTheStart) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    plugin.SelectState(1);
    plugin.ApplyOutputGain(0.2);
    plugin.SelectState(0);
    Player player(plugin);
    player.PlayTone(100);
    const size_t start = player.output.size();
    // Leaves out the first half of the 100 blocks, in which the plugin still fills its latency and
    // the output has gaps of its own.
    const float quietest = Look(player.output, start / 2).quietest;
    plugin.SelectState(1);
    player.PlayTone(200);
    const Range range = Look(player.output, start);
    EXPECT_GT(range.quietest, 0.9f * quietest);
    EXPECT_LT(range.loudest, 0.58);
    EXPECT_LT(range.largestStep, 0.03);  // the tone's own reach 0.025
}

TEST(PlayingOn, AutomaticGainTakesAMuchQuieterStateWhileItStillListensToTheLast) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    Player player(plugin);
    player.PlayTone(400);
    plugin.SelectState(1);
    Compress(plugin);
    // State 1 is left and chosen again without a block between, and 40 blocks later, in less than
    // half a second, its gain falls to 0.07. Without AGC the tone would then stay below 0.035.
    plugin.SelectState(0);
    plugin.SelectState(1);
    player.PlayTone(40);
    const size_t start = player.output.size();
    plugin.ApplyOutputGain(0.07);
    player.PlayTone(100);
    const Range range = Look(player.output, start);
    EXPECT_GT(range.quietest, 0.4);
    EXPECT_LT(range.largestStep, 0.03);  // the tone's own reach 0.025
}

TEST(PlayingOn, AutomaticGainStaysCalmWhenAClosedGateComes) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    CloseGateInOtherState(plugin);
    Compress(plugin);
    Player player(plugin);
    player.PlayTone(400);
    const size_t start = player.output.size();
    // Takes the last 100 of the 400 blocks, after the compressor and AGC have settled, as the
    // level that must not be passed by more than a hundredth.
    const float loudest = Look(player.output, start - 100 * kBlock).loudest;
    plugin.SelectState(1);
    player.PlayTone(200);
    EXPECT_LT(Look(player.output, start).loudest, 1.01f * loudest);
    // The last block must be silent: AGC may not raise what little the closed gate lets through.
    EXPECT_LT(Look(player.output, player.output.size() - kBlock).loudest, 1e-5);
}

// The gate takes most of the soft ones.
TEST(PlayingOn, HitsBehindAGateStayAsLoudWithAutomaticGainWhileSomethingIsAutomated) {
    TestLibrary library;
    const auto play = [](bool isAutomated) {
        TestPlugin plugin;
        plugin.agc = true;
        plugin.SetParameter(plugin.FindParameterIndex(u"Gate - Gate"), 1);
        plugin.SetParameter(plugin.FindParameterIndex(u"Gate - Threshold"), 0.6);
        const int outputGain = plugin.FindParameterIndex(u"General parameters - Output gain");
        Player player(plugin);
        std::vector<float> loudest;
        for (int hit = 0, time = 0; hit < 16; hit++) {
            for (int block = 0; block < 47; block++) {
                // The first 10 blocks of each half second are the hit, loud in even rounds and
                // soft in odd ones; the other 37 are nearly silent. Even after 16 blocks of
                // latency a hit ends in its own round, so each entry of the result belongs to one
                // hit.
                const double level = block >= 10 ? 0.001 : hit % 2 ? 0.07 : 0.5;
                Sound sound(kBlock);
                for (float& sample : sound)
                    sample = static_cast<float>(level * std::sin(0.05 * time++));
                if (isAutomated)
                    plugin.SetParameter(outputGain, block % 2 ? 0.5 : 0.501);
                player.Play(sound);
            }
            loudest.push_back(Look(player.output, 1).loudest);
            player.output.clear();
        }
        return loudest;
    };
    const std::vector<float> still = play(false), automated = play(true);
    for (size_t i = 0; i < still.size(); i++)
        EXPECT_NEAR(automated[i], still[i], 0.005) << i;
}

TEST(PlayingOn, AutomaticGainStaysAwakeWhileAClosedGateComesAndGoesQuickly) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.agc = true;
    CloseGateInOtherState(plugin);
    plugin.ApplyOutputGain(0.25);
    Player player(plugin);
    for (int block = 0; block < 390; block++) {
        // For 300 blocks only the open state plays. Then the states change before each block, so
        // neither stays for longer than 512 samples.
        if (block >= 300)
            plugin.SelectPreviousState();
        // 10 blocks of tone are followed by 20 of silence. The last 30 blocks, which are checked,
        // hold one whole turn of both.
        block / 10 % 3 == 0 ? player.PlayTone(1) : player.Play(Sound(kBlock));
    }
    EXPECT_GT(Look(player.output, player.output.size() - 30 * kBlock).loudest, 0.1);
}

TEST(PlayingOn, AutomaticGainStaysCalmWhileChannelsChange) {
    TestLibrary library;
    for (const YChannelMode mode : {YChannelMode::Left, YChannelMode::MidSide})
        for (const int blocksBefore : {20, 400}) {  // it raises nothing in its first two seconds
            TestPlugin plugin;
            plugin.ApplyOutputGain(0.1);
            plugin.agc = true;
            Player player(plugin);
            player.PlayTone(blocksBefore);
            // Looks at the right side, which the Left mode doesn't process. If the raise against
            // the gain of 0.1 went on there, the tone would come out at 5 and not at 0.5.
            const size_t start = player.right.size();
            plugin.channelMode = mode;
            plugin.InitProcessing();
            player.PlayTone(100);
            const Range range = Look(player.right, start);
            EXPECT_LT(range.loudest, 0.75) << YEnumName(mode) << ", " << blocksBefore;
            EXPECT_LT(range.largestStep, 0.04) << YEnumName(mode) << ", " << blocksBefore;
        }
}
