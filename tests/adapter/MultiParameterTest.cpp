/*
 * Exercises the multiparameters, knobs that each move several other parameters, through the plugin
 * that owns them. Tests choose targets and settings with Edit, set the knob with SetParameter as a
 * host would, and read the targets back. In the modes Normal and Banks targets follow at once;
 * Switch and Trigger travel in time, so their tests set a sample rate and channel counts and let
 * Play pass the time. The tests' own random numbers come from generators with the default seed, so
 * every run draws the same ones.
 */
#include <gmock/gmock.h>

#include <random>

#include "adapter/TestPlugin.h"
#include "io/YClipboard.h"

using testing::ElementsAre;

namespace {

// Places in the plugin's parameter list, written out as numbers: a parameter added ahead of them
// shifts them all.
constexpr int kInputGain = 6;
constexpr int kOutputGain = 7;
constexpr int kAttack = 11;
constexpr int kGate = 18;               // a switch
// The knob of multiparameter i stands at 33 + i; the tests reach up to 36, the fourth one.
constexpr int kFirstValue = 33;         // of the multiparameters in the host's list
constexpr int kFirstTargetsValue = 37;  // of the first multiparameter, as the next one
constexpr int kSecondTargetsValue = 73;

class MultiParameter : public testing::Test {
protected:
    // Makes parameters the targets, each over the whole range.
    void SetTargets(YMultiParameter& multi, const std::vector<int>& indices) {
        multi.Edit([&](YMultiParameterSettings& settings) {
            settings.targets.clear();
            for (const int index : indices) {
                YMultiParameterParameter& target = settings.targets.emplace_back();
                target.Init(plugin, index);
                // Set after Init so that it replaces whatever range Init chose. From 0 to 1 a
                // target simply takes the position of the knob, which is why tests can expect 0.7
                // for 0.7.
                target.range = {0, 1, 1, YRangeMode::Interval};
            }
        });
    }
    // A disabled target reads as -1. A multiparameter that has lost its targets keeps one such
    // empty place, so tests expect {-1} and not an empty list.
    std::vector<int> GetTargets(const YMultiParameter& multi) {
        std::vector<int> indices;
        for (const YMultiParameterParameter& target : multi.GetSettings().targets)
            indices.push_back(target.enabled ? target.index : -1);
        return indices;
    }
    // Plays silence in place, with one buffer for both channels and for input and output. Only two
    // of the 16 pointers are set and the others are null, so the plugin must run with no more than
    // two channels. At 44100 Hz, 22050 samples are half a second.
    void Play(int samples) {
        std::vector<float> sound(samples);
        std::array<const float*, 16> in{sound.data(), sound.data()};
        std::array<float*, 16> out{sound.data(), sound.data()};
        plugin.ProcessBlock(in.data(), out.data(), samples, true);
    }

    TestLibrary library;
    TestPlugin plugin;
    YMultiParameter& first = plugin.multiParameters[0];
    YMultiParameter& second = plugin.multiParameters[1];
};

}  // namespace

TEST(ParameterRange, LiesAroundItsValue) {
    // The numbers are value, second end, depth and mode. UpAndDown goes the same way to both
    // sides, by the depth times the distance to the nearer end: 0.5 with 0.2 gives 0.5 -/+ 0.1.
    // FullRange keeps its width and is pushed back inside: 0.1 with 0.5 would be -0.15 to 0.35 and
    // becomes 0 to 0.5. UpOnly and DownOnly are cut off at the ends, so 0.8 + 0.5 stops at 1, and
    // DownOnly runs from high to low. Interval goes from the first number to the second and
    // ignores the depth.
    const struct {
        YParameterRange range;
        double low;
        double high;
    } cases[] = {
        {{0.1, 0.5, 1.0, YRangeMode::UpAndDown}, 0, 0.2},  {{0.5, 0.5, 0.2, YRangeMode::UpAndDown}, 0.4, 0.6},
        {{0.1, 0.5, 0.5, YRangeMode::FullRange}, 0, 0.5},  {{0.5, 0.5, 0.5, YRangeMode::FullRange}, 0.25, 0.75},
        {{0.9, 0.5, 0.5, YRangeMode::FullRange}, 0.5, 1},  {{0.1, 0.5, 0.5, YRangeMode::UpOnly}, 0.1, 0.6},
        {{0.8, 0.5, 0.5, YRangeMode::UpOnly}, 0.8, 1},     {{0.2, 0.5, 0.5, YRangeMode::DownOnly}, 0.2, 0},
        {{0.2, 0.8, 0.3, YRangeMode::Interval}, 0.2, 0.8},
    };
    for (const auto& [range, low, high] : cases) {
        EXPECT_NEAR(range.GetPosition(0), low, 1e-12) << YEnumName(range.mode) << " " << range.value;
        EXPECT_NEAR(range.GetPosition(1), high, 1e-12) << YEnumName(range.mode) << " " << range.value;
    }
}

TEST_F(MultiParameter, MovesItsTargetsWithinTheirRanges) {
    SetTargets(first, {kOutputGain, kInputGain, kAttack});
    first.Edit([](YMultiParameterSettings& settings) {
        settings.targets[0].range = {0.2, 0.8, 1, YRangeMode::Interval};
        // Borrows 0.2 to 0.8 from the first target but runs through it backwards: with the knob at
        // 1 the first one stands at 0.8 and this one at 0.2.
        settings.targets[1].usesFirstRange = settings.targets[1].inverts = true;
        settings.targets[2].enabled = false;
    });
    const double attack = plugin.GetParameter(kAttack);
    plugin.SetParameter(kFirstValue, 0.5);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.5);
    plugin.SetParameter(kFirstValue, 1);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.8);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kInputGain), 0.2);
    EXPECT_EQ(plugin.GetParameter(kAttack), attack);

    first.Edit([](YMultiParameterSettings& settings) {
        settings.targets[0].hasShape = true;
        settings.targets[0].shape.SetLine(1, 0.5);
    });
    // Nobody moves the knob here, so Apply has to carry the new shape to the targets. The line
    // falls from 1 to 0.5, and with the knob at 1 the target gets 0.2 + 0.5 * 0.6 = 0.5.
    first.Apply();
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.5);
}

TEST_F(MultiParameter, MayMoveOthersAndItself) {
    // A circle on purpose: the first knob moves the second and itself, and the second moves the
    // first. The 0.7 must still reach the output gain, and the chain must end.
    SetTargets(first, {kFirstValue + 1, kFirstValue});
    SetTargets(second, {kFirstValue, kOutputGain});
    plugin.SetParameter(kFirstValue, 0.7);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.7);
    for (const int index : {kFirstValue, kFirstValue + 1})
        EXPECT_EQ(plugin.GetParameterValueName(index), u"70.0%");
}

// Each target would move all targets of the next one: 1.6 KB of state held a host up for seconds.
TEST_F(MultiParameter, MovesAParameterOnceHoweverOftenItIsNamed) {
    // Each of the first three knobs names the next one 30 times; followed one by one, that would
    // make 30 * 30 * 30 = 27000 moves of the fourth.
    for (int i = 0; i < 3; i++)
        SetTargets(plugin.multiParameters[i], std::vector(30, kFirstValue + i + 1));
    second.Edit([](YMultiParameterSettings& settings) {
        settings.targets[28].range = {0.25, 0.25, 1, YRangeMode::Interval};
        settings.targets[29].enabled = false;
    });
    const uint32_t before = plugin.parameterChanges.Get();
    plugin.SetParameter(kFirstValue, 1);
    // One change for each of the four knobs, including the one that was set.
    EXPECT_EQ(plugin.parameterChanges.Get() - before, 4);
    EXPECT_EQ(plugin.GetParameter(kFirstValue + 3), 0.25) << "the last one that is enabled counts";
    EXPECT_EQ(GetTargets(first).size(), 30) << "hosts automate them by their place";
}

// Each name that nobody knows is compared with those of all parameters.
TEST_F(MultiParameter, NoDocumentHoldsTheHostUpByItsTargets) {
    SetTargets(first, {kOutputGain});
    YXMLItem state = plugin.Save();
    YXMLItem& item = state.GetRequiredSubItem(u"MultiParameters").GetRequiredSubItem(u"MultiParameter0");
    for (int i = 0; i < 20000; i++)
        item.AddSubItem(u"Parameter").SetAttribute(u"ParameterName", u"Gain of it");
    // The output gain, which was saved as a valid target, is given up together with the 20000
    // unknown ones.
    plugin.Load(state);
    EXPECT_THAT(GetTargets(first), ElementsAre(-1));

    // Each round doubles the name and adds 14 characters, which ends at 14 * (2^20 - 1), or about
    // 14.7 million.
    YString name;
    for (int i = 0; i < 20; i++)
        name = name + name + u"(Output) gain ";
    EXPECT_EQ(plugin.FindParameterIndex(name), -1);
}

TEST_F(MultiParameter, BlendsBanks) {
    SetTargets(first, {kOutputGain, kInputGain});
    first.Edit([](YMultiParameterSettings& settings) {
        settings.mode = YMultiParameterMode::Banks;
        for (YMultiParameterParameter& target : settings.targets)
            std::ranges::copy(std::array{0.25f, 0.75f, 0.5f, 0.125f}, target.banks.begin());
        settings.targets[1].interpolates = false;
    });
    // Four banks lie at 0, 1/3, 2/3 and 1, so a knob at 0.1 stands at 0.1 * 3 = 0.3 of the way
    // from the first bank to the second: 0.25 + 0.3 * 0.5 = 0.4, shown as 1.30. The target that
    // doesn't interpolate takes the nearest bank, 0.25. At 0.5, right between two banks, it takes
    // the upper one.
    const struct {
        double value;
        double blended;
        double nearest;
        const char* text;
    } cases[] = {
        {0, 0.25, 0.25, "1.00"}, {0.5, 0.625, 0.5, "2.50"}, {0.1, 0.4, 0.25, "1.30"}, {1, 0.125, 0.125, "4.00"}};
    for (const auto& [value, blended, nearest, text] : cases) {
        plugin.SetParameter(kFirstValue, value);
        EXPECT_NEAR(plugin.GetParameter(kOutputGain), blended, 1e-9) << value;
        EXPECT_NEAR(plugin.GetParameter(kInputGain), nearest, 1e-9) << value;
        EXPECT_EQ(plugin.GetParameterValueName(kFirstValue).ToUtf8(), text);
        EXPECT_NEAR(plugin.ParseParameterValueName(kFirstValue, YString(text)).value_or(-1), value, 1e-9);
    }
    // As a float, 1/3 lies slightly above the place of the second bank. The result must still be
    // exactly that bank's 0.75, without a trace of the next one.
    plugin.SetParameter(kFirstValue, static_cast<float>(1 / 3.0));  // as hosts keep it
    EXPECT_EQ(plugin.GetParameter(kOutputGain), 0.75);
    plugin.SetParameter(kOutputGain, 1);
    first.StoreBank(3);
    // Takes the gain away from 1 first, or the last check would pass without the stored bank.
    plugin.SetParameter(kFirstValue, 0);
    plugin.SetParameter(kFirstValue, 1);
    EXPECT_EQ(plugin.GetParameter(kOutputGain), 1);
}

TEST_F(MultiParameter, BanksChangePlacesTogether) {
    YMultiParameterSettings settings;
    settings.targets.resize(2);
    const std::array values{0.2f, 0.9f, 0.5f, 0.1f};
    std::ranges::copy(values, settings.targets[0].banks.begin());
    std::ranges::copy(std::array{1.f, 2.f, 3.f, 4.f}, settings.targets[1].banks.begin());
    const auto getOrder = [&] {
        const auto& banks = settings.targets[1].banks;
        return std::vector<float>(banks.begin(), banks.begin() + 4);
    };
    // The second target holds the numbers 1 to 4 to show where each bank went. The first one sorts
    // them by 0.2, 0.9, 0.5, 0.1: downwards that is 2, 3, 1, 4, and with `true` upwards.
    settings.SortBanks(0, false);
    EXPECT_THAT(getOrder(), ElementsAre(2, 3, 1, 4));
    settings.SortBanks(0, true);
    EXPECT_THAT(getOrder(), ElementsAre(4, 1, 3, 2));
    // The bank is taken out and put in at its new place, and those between close up; the two don't
    // swap.
    settings.MoveBank(0, 2);
    EXPECT_THAT(getOrder(), ElementsAre(1, 3, 4, 2));
    settings.MoveBank(3, 0);
    EXPECT_THAT(getOrder(), ElementsAre(2, 1, 3, 4));
    settings.ReverseBanks();
    EXPECT_THAT(getOrder(), ElementsAre(4, 3, 1, 2));
}

TEST_F(MultiParameter, SwitchesGoInTheirTimeAlsoInBypass) {
    plugin.SetChannelCounts(2, 2);
    plugin.SetSampleRate(44100);
    SetTargets(first, {kOutputGain});
    const auto playHalfASecond = [&] {
        Play(22050);
        return plugin.GetParameter(kOutputGain);
    };
    for (const bool isBypassed : {false, true}) {
        SCOPED_TRACE(isBypassed);
        plugin.bypass = isBypassed;
        plugin.Start();
        first.Edit([](YMultiParameterSettings& settings) {
            settings.mode = YMultiParameterMode::Switch;
            settings.value = 0;
        });
        plugin.SetParameter(kFirstValue, 1);
        EXPECT_NEAR(playHalfASecond(), 0.5, 1e-6);
        EXPECT_TRUE(first.IsSwitchOn());
        playHalfASecond();
        // The travel takes one second. The half second before this one has completed it, so the
        // end can be compared exactly.
        EXPECT_EQ(playHalfASecond(), 1);
        first.ToggleSwitch();
        EXPECT_EQ(plugin.GetParameter(kFirstValue), 0);
        EXPECT_NEAR(playHalfASecond(), 0.5, 1e-6);
        playHalfASecond();
        EXPECT_EQ(playHalfASecond(), 0);

        // A trigger rises for one second and falls for another. After the press it stands at 0.5,
        // 1 and, on its way down, 0.5 again. The second press turns it round there, so half a
        // second later it is back at 1 and needs a full second to reach 0.
        first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Trigger; });
        plugin.SetParameter(kFirstValue, 1);
        EXPECT_NEAR(playHalfASecond(), 0.5, 1e-6);
        EXPECT_EQ(plugin.GetParameter(kFirstValue), 0) << "a trigger can be fired again at once";
        playHalfASecond();
        EXPECT_NEAR(playHalfASecond(), 0.5, 0.01);
        plugin.SetParameter(kFirstValue, 1);
        EXPECT_NEAR(playHalfASecond(), 1, 0.01) << "on its way back it rises again";
        playHalfASecond();
        playHalfASecond();
        EXPECT_EQ(playHalfASecond(), 0);
    }
}

TEST_F(MultiParameter, WhatMovesGoesOnInTheNextSession) {
    constexpr int kHalfASecond = 22050;
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    // Both triggers are saved at 0.5, one on its way up after half a second and the other on its
    // way down after one and a half. The position alone can't tell them apart, so the state has to
    // keep the direction too.
    const struct {
        YMultiParameterMode mode;
        int played;                      // half seconds before the project is saved
        std::array<double, 3> expected;  // after each further half
    } cases[] = {{YMultiParameterMode::Switch, 1, {1, 1, 1}},
                 {YMultiParameterMode::Trigger, 1, {1, 0.5, 0}},
                 {YMultiParameterMode::Trigger, 3, {0, 0, 0}}};
    for (const auto& [mode, played, expected] : cases) {
        // Loads the state of a fresh plugin so that no motion is left over from the case before.
        plugin.Load(TestPlugin().Save());
        SetTargets(first, {kOutputGain});
        first.Edit([mode](YMultiParameterSettings& settings) {
            settings.mode = mode;
            settings.value = 0;
        });
        first.ToggleSwitch();
        for (int i = 0; i < played; i++)
            Play(kHalfASecond);
        ASSERT_NEAR(plugin.GetParameter(kOutputGain), 0.5, 0.01) << "the first press jumps";
        plugin.Load(plugin.Save());
        for (const double position : expected) {
            Play(kHalfASecond);
            EXPECT_NEAR(plugin.GetParameter(kOutputGain), position, 0.01) << YEnumName(mode) << " " << played;
        }
    }
}

TEST_F(MultiParameter, APadFiresATriggerHoweverShortItIsHit) {
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    SetTargets(first, {kOutputGain});
    first.Edit([](YMultiParameterSettings& settings) {
        settings.mode = YMultiParameterMode::Trigger;
        settings.value = 0;
    });
    plugin.SetParameter(kFirstValue, 1);
    // No block is played between press and release, so the press must be noticed when the
    // parameter is set; by the time sound is processed, the knob is down again.
    plugin.SetParameter(kFirstValue, 0);
    Play(22050);
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.5, 0.01);
}

// A wheel sends many values above the middle, and each of them is a press.
TEST_F(MultiParameter, AWheelFiresATriggerThatRisesInItsTime) {
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    SetTargets(first, {kOutputGain, kGate});
    first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Trigger; });
    plugin.SetParameter(kGate, 0);
    // Ten values from 0.55 to 1, each followed by 0.1 s, fill the one second of the rise. If every
    // value started the trigger afresh, it wouldn't be at the top by the end.
    for (int i = 1; i <= 10; i++) {
        plugin.SetParameter(kFirstValue, 0.5 + i * 0.05);
        Play(4410);
    }
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 1, 0.01);
    EXPECT_EQ(plugin.GetParameter(kGate), 1);
}

TEST_F(MultiParameter, ATriggerThatIsChosenWaitsForItsPress) {
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    SetTargets(first, {kOutputGain});
    const double gain = plugin.GetParameter(kOutputGain);
    first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Trigger; });
    // Even this short a piece of a rise would add 100 / 44100, about 0.002, which the exact
    // comparison below would notice.
    Play(100);
    EXPECT_EQ(plugin.GetParameter(kOutputGain), gain);
}

TEST_F(MultiParameter, ANewSwitchGoesOnFromWhereTheKnobStood) {
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    for (const double knob : {0.3, 0.7})
        for (const double host : {0.0, 1.0})
            for (const bool isReloaded : {false, true}) {
                SetTargets(first, {kOutputGain});
                first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Normal; });
                plugin.SetParameter(kFirstValue, knob);
                first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Switch; });
                if (isReloaded)
                    plugin.Load(plugin.Save());
                // As a float, 0.3 isn't quite the double that was set before, yet this must count
                // as a repetition and not as a press.
                plugin.SetParameter(kFirstValue, static_cast<float>(knob));  // some hosts repeat what they know
                Play(4410);
                EXPECT_NEAR(plugin.GetParameter(kOutputGain), knob, 1e-6) << "nobody has pressed it";
                plugin.SetParameter(kFirstValue, host);
                Play(4410);
                // A tenth of a second moves it by 0.1 from where it stood: from 0.3 to 0.4 when
                // the host sends 1, and to 0.2 when it sends 0.
                EXPECT_NEAR(plugin.GetParameter(kOutputGain), knob + (host > knob ? 0.1 : -0.1), 1e-6);
                Play(44100);
                EXPECT_EQ(plugin.GetParameter(kOutputGain), host) << knob << isReloaded;
            }
}

TEST_F(MultiParameter, ASwitchLeadsNoParameterTheWrongWay) {
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    const std::vector<int> targets{kOutputGain, kInputGain, kGate};
    SetTargets(first, targets);
    first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Switch; });
    for (const double end : {0, 1, 0, 1}) {
        plugin.SetParameter(kOutputGain, 0.6);
        // One target starts between the ends, one at the far end and one already at its goal. In
        // each tenth of a second none of them may get further away from the goal, not even the
        // last one, which has nowhere to go.
        plugin.SetParameter(kInputGain, 1 - end);
        plugin.SetParameter(kGate, end);
        plugin.SetParameter(kFirstValue, end);
        for (int i = 0; i < 12; i++) {
            std::vector<double> before;
            for (const int target : targets)
                before.push_back(std::abs(plugin.GetParameter(target) - end));
            Play(4410);
            for (size_t target = 0; target < targets.size(); target++)
                EXPECT_LE(std::abs(plugin.GetParameter(targets[target]) - end), before[target]) << target << " " << i;
        }
        for (const int target : targets)
            EXPECT_EQ(plugin.GetParameter(target), end);
    }
}

// Whatever was done before: modes, knobs, hands, hosts, projects and another switch on the same parameter.
TEST_F(MultiParameter, SwitchesNeverLeap) {
    constexpr int kPiece = 32, kSteps = 250;
    constexpr double kFastest = 6.1 * kPiece / 44100;  // two switches that go and catch up, each in a second
    plugin.SetSampleRate(44100);
    plugin.SetChannelCounts(2, 2);
    plugin.motionPieceLength = kPiece;
    std::minstd_rand random;
    const auto draw = [&](int count) { return static_cast<int>(random() % count); };
    const auto drawPosition = [&] { return draw(101) / 100.0; };
    SetTargets(first, {kOutputGain, kAttack});
    SetTargets(second, {kOutputGain});
    for (int step = 0; step < kSteps; step++) {
        // Only 0 to 5 have a case of their own; 6 and 7 both toggle, so a quarter of the steps
        // press a switch.
        const int number = draw(2), action = draw(8);
        YMultiParameter& multi = plugin.multiParameters[number];
        switch (action) {
            case 0:
                multi.Edit([&](YMultiParameterSettings& settings) {
                    settings.mode = static_cast<YMultiParameterMode>(draw(4));
                });
                break;
            case 1:
                plugin.SetParameter(kFirstValue + number, drawPosition());
                break;
            case 2:
                plugin.SetParameter(kFirstValue + number, draw(2));
                break;
            case 3:
                plugin.SetParameter(kOutputGain, drawPosition());
                break;
            case 4:
                plugin.Load(plugin.Save());
                break;
            case 5:
                multi.Edit([&](YMultiParameterSettings& settings) {
                    settings.targets[0].range = {drawPosition(), drawPosition(), drawPosition(),
                                                 static_cast<YRangeMode>(draw(5))};
                });
                break;
            default:
                multi.ToggleSwitch();
        }
        // Plays 1 to 400 pieces, at most 0.29 s, so the next action often meets a switch that is
        // still on its way.
        for (int i = draw(400); i >= 0; i--) {
            // Taken after the action, which may itself move the gain at once; only what happens
            // while playing is limited.
            const double before = plugin.GetParameter(kOutputGain);
            Play(kPiece);
            ASSERT_NEAR(plugin.GetParameter(kOutputGain), before, kFastest) << step << ", after " << action;
        }
    }
}

TEST_F(MultiParameter, BanksBeginWithThePresentSound) {
    plugin.SetParameter(kOutputGain, 0.25);
    plugin.SetParameter(kInputGain, 0.75);
    SetTargets(first, {kOutputGain});
    const auto choose = [&](YMultiParameterMode mode) {
        first.Edit([=](YMultiParameterSettings& settings) { settings.mode = mode; });
    };
    const auto expectPositions = [&](double knob, double output, double input) {
        plugin.SetParameter(kFirstValue, knob);
        EXPECT_NEAR(plugin.GetParameter(kOutputGain), output, 1e-6) << knob;
        EXPECT_NEAR(plugin.GetParameter(kInputGain), input, 1e-6) << knob;
    };
    choose(YMultiParameterMode::Banks);
    // All banks have been filled with the present 0.25, so the knob changes nothing wherever it
    // stands. The input gain isn't a target yet and keeps its value.
    expectPositions(0.4, 0.25, 0.75);
    plugin.SetParameter(kInputGain, 0.5);
    first.Edit([&](YMultiParameterSettings& settings) {
        settings.targets.emplace_back().Init(plugin, kInputGain);
        // At 0.9 the knob stands between the fourth bank and the new fifth one, as 0.9 * 4 = 3.6,
        // so that one must hold the present positions too.
        settings.bankCount = 5;
    });
    expectPositions(0.9, 0.25, 0.5);

    choose(YMultiParameterMode::Normal);
    plugin.SetParameter(kOutputGain, 1);
    choose(YMultiParameterMode::Banks);
    expectPositions(0.1, 1, 0.5);
    plugin.SetParameter(kOutputGain, 0.5);
    // Until now, choosing Banks again filled the banks with the present sound. Once one has been
    // stored by hand, that would destroy it, so they must stay as they are.
    first.StoreBank(0);
    for (const YMultiParameterMode mode : {YMultiParameterMode::Normal, YMultiParameterMode::Banks})
        choose(mode);
    expectPositions(0, 0.5, 0.5);  // what was saved stays
    expectPositions(1, 1, 0.5);
}

TEST_F(MultiParameter, ReadsLikeItsFirstTarget) {
    SetTargets(first, {kOutputGain});
    first.Edit([](YMultiParameterSettings& settings) {
        settings.valueMode = YMultiParameterValueMode::ByFirstParameter;
        settings.targets[0].range = {0.25, 0.75, 1, YRangeMode::Interval};
        settings.targets[0].inverts = true;
    });
    // Inverted, the target stands at 0.75 - 0.25 * 0.5 = 0.625, which reads +6 dB. Parsing goes
    // the same way back: +12 dB is its 0.75 and thus the knob's 0, while 20 dB lies beyond the
    // range and gives nothing.
    plugin.SetParameter(kFirstValue, 0.25);
    const double gain = plugin.GetParameter(kOutputGain);
    const auto parse = [&](const YString& text) {
        return plugin.ParseParameterValueName(kFirstValue, text).value_or(-1);
    };
    EXPECT_EQ(plugin.GetParameterValueName(kFirstValue), u"+6.00 dB");
    EXPECT_NEAR(parse(u"+12.00 dB"), 0, 1e-6);
    EXPECT_NEAR(parse(u"-6 dB"), 0.75, 1e-6);
    EXPECT_EQ(parse(u"20 dB"), -1) << "out of reach";
    EXPECT_EQ(parse(u"loud"), -1);
    EXPECT_EQ(plugin.GetParameter(kOutputGain), gain) << "asking moved the sound";

    first.Edit([](YMultiParameterSettings& settings) {
        settings.mode = YMultiParameterMode::Banks;
        std::ranges::copy(std::array{0.25f, 0.75f, 0.5f, 0.5f}, settings.targets[0].banks.begin());
    });
    // Halfway between the first two banks the target has (0.25 + 0.75) / 2 = 0.5, or 0 dB. The
    // last two banks hold 0.5 as well, and parsing must return the first place that fits.
    EXPECT_EQ(plugin.GetParameterValueNameFrom01(kFirstValue, 1 / 6.0), u"0.00 dB");
    EXPECT_NEAR(parse(u"0 dB"), 1 / 6.0, 1e-6);
    EXPECT_NEAR(parse(u"12 dB"), 1 / 3.0, 1e-6);
}

// They are rounded, and so may stand for a value a hair beyond them.
TEST_F(MultiParameter, TakesTheTextsThatItShowsAtItsEndsAndBanks) {
    SetTargets(first, {kOutputGain});
    std::minstd_rand random;
    const auto draw = [&] { return random() / static_cast<double>(std::minstd_rand::max()); };
    for (const YMultiParameterMode mode : {YMultiParameterMode::Normal, YMultiParameterMode::Banks})
        for (int i = 0; i < 100; i++) {
            first.Edit([&](YMultiParameterSettings& settings) {
                settings.mode = mode;
                settings.valueMode = YMultiParameterValueMode::ByFirstParameter;
                settings.targets[0].range = {draw(), draw(), 1, YRangeMode::Interval};
                std::ranges::generate(settings.targets[0].banks, draw);
            });
            // Both ends and, with four banks, the place of each bank. Only the texts have to
            // agree, since several positions can share one.
            for (const double value : {0 / 3.0, 1 / 3.0, 2 / 3.0, 3 / 3.0}) {
                const YString text = plugin.GetParameterValueNameFrom01(kFirstValue, value);
                const auto parsed = plugin.ParseParameterValueName(kFirstValue, text);
                ASSERT_TRUE(parsed) << text;
                EXPECT_EQ(plugin.GetParameterValueNameFrom01(kFirstValue, *parsed), text);
            }
        }
}

TEST_F(MultiParameter, HostSeesTheRangesOfItsFirstTargets) {
    SetTargets(first, {kOutputGain, kInputGain});
    first.Edit([](YMultiParameterSettings& settings) { settings.targets[1].range.value = 0.3; });
    EXPECT_NEAR(plugin.GetParameter(kSecondTargetsValue), 0.3, 1e-12);
    plugin.SetParameter(kSecondTargetsValue, 0.6);
    // With the knob at 0 the target goes to the lower end of its range, which is the value the
    // host has just set.
    plugin.SetParameter(kFirstValue, 0);
    EXPECT_NEAR(plugin.GetParameter(kInputGain), 0.6, 1e-12);
    const YXMLItem state = plugin.Save();
    // Disturbs everything, so that the 0.6 can only come from the state.
    plugin.GenerateRandomSettings(1);
    plugin.Load(state);
    EXPECT_NEAR(plugin.GetParameter(kSecondTargetsValue), 0.6, 1e-12);
    plugin.SetParameter(kFirstValue, 0);
    EXPECT_NEAR(plugin.GetParameter(kInputGain), 0.6, 1e-12);
}

TEST_F(MultiParameter, ASwitchChangesNothingButItsValueForTheHost) {
    SetTargets(first, {kOutputGain});
    for (const YMultiParameterMode mode : {YMultiParameterMode::Switch, YMultiParameterMode::Trigger}) {
        first.Edit([=](YMultiParameterSettings& settings) { settings.mode = mode; });
        plugin.SetParameter(kSecondTargetsValue, 0.8);  // of a target that isn't there
        first.ToggleSwitch();
        plugin.SetParameter(kFirstValue, 0.3);
        plugin.multiParameters.StopSwitches();
        EXPECT_EQ(plugin.GetParameter(kSecondTargetsValue), 0.8) << YEnumName(mode);
        // No particular value is asked for, only that the host and the settings agree on it after
        // the stop.
        EXPECT_EQ(plugin.GetParameter(kFirstValue), first.GetSettings().value) << YEnumName(mode);
    }
}

TEST_F(MultiParameter, ComesBackFromTheState) {
    SetTargets(second, {kOutputGain, kInputGain});
    second.Edit([](YMultiParameterSettings& settings) {
        settings.name = u"Größe";
        settings.mode = YMultiParameterMode::Banks;
        settings.bankCount = 3;
        settings.targets[0].banks[2] = 0.125f;
        settings.targets[1].hasShape = true;
        settings.targets[1].shape.SetLine(1, 0);
    });
    plugin.SetParameter(kFirstValue + 1, 0.25);
    const YXMLItem state = plugin.Save();
    const YXMLItem& list = state.GetRequiredSubItem(u"MultiParameters");
    EXPECT_EQ(list.GetSubItems().size(), 1u) << "only those that are used";
    const YXMLItem& item = list.GetRequiredSubItem(u"MultiParameter1");
    // Only the three banks in use are written, with eight characters for each.
    EXPECT_EQ(item.GetSubItems()[0]->GetText(), u"0000003F0000003F0000003E");
    EXPECT_EQ(item.GetSubItems()[0]->GetAttribute(u"ParameterName"), plugin.GetParameterID(kOutputGain));

    second.Load({});
    // The state has no entry for this one, so loading must empty it and not leave the old target
    // in place.
    SetTargets(first, {kAttack});
    plugin.Load(state);
    EXPECT_THAT(GetTargets(first), ElementsAre(-1));
    EXPECT_THAT(GetTargets(second), ElementsAre(kOutputGain, kInputGain));
    const YMultiParameterSettings settings = second.GetSettings();
    EXPECT_EQ(settings.name, u"Größe");
    EXPECT_EQ(settings.value, 0.25);
    EXPECT_EQ(settings.targets[0].banks[2], 0.125f);
    EXPECT_EQ(settings.targets[1].shape.GetValueAt(0), 1);
}

TEST_F(MultiParameter, AProjectThatIsSavedWhileBanksLearnKeepsTheSound) {
    SetTargets(first, {kInputGain});
    first.Edit([](YMultiParameterSettings& settings) { settings.mode = YMultiParameterMode::Banks; });
    first.StartLearning(false);
    plugin.SetParameter(kOutputGain, 0.7);
    plugin.SendAutomation(kOutputGain, 0.7);
    plugin.Load(plugin.Save());
    // The gain was learned while banks were in use. Had it been saved with banks that hold
    // anything but the present 0.7, this turn of the knob would pull it away.
    plugin.SetParameter(kFirstValue, 0.3);
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.7, 1e-6);
}

// As it will be when "REC" is clicked.
TEST_F(MultiParameter, AProjectThatIsSavedWhileItLearnsHoldsWhatItHasLearned) {
    const struct {
        bool clears;
        std::vector<int> moved, expected;
    } cases[] = {{true, {}, {-1}},
                 {true, {kAttack}, {kAttack}},
                 {true, {kInputGain}, {kInputGain}},  // the first one again
                 {false, {kAttack}, {kInputGain, kOutputGain, kAttack}}};
    for (const auto& [clears, moved, expected] : cases) {
        SetTargets(first, {kInputGain, kOutputGain});
        plugin.SetParameter(kFirstValue, 0.9);
        first.StartLearning(clears);
        // Reported with the value it already has, so it must not be learned. The others go to two
        // positions, at least one of which is a real move.
        plugin.SendAutomation(kGate, plugin.GetParameter(kGate));  // is only touched
        for (const int index : moved)
            for (const double position : {0.3, 0.6}) {
                plugin.SetParameter(index, position);
                plugin.SendAutomation(index, position);
            }
        // Opened in a second plugin because the first is still learning: saving must include what
        // has been learned so far without ending the learning, as the last check shows.
        TestPlugin opened;
        opened.Load(plugin.Save());
        EXPECT_EQ(GetTargets(opened.multiParameters[0]), expected) << clears << " " << moved.size();
        EXPECT_NEAR(opened.GetParameter(kFirstValue), 0.9, 1e-6) << clears << " " << moved.size();
        first.EndLearning();
        EXPECT_EQ(GetTargets(first), expected);
    }
}

TEST_F(MultiParameter, FindsWhatItHasLearnedInTheNextSession) {
    for (const int index : {0, kOutputGain}) {  // an empty one stands for the first parameter, or for its last one
        SetTargets(first, {kOutputGain});
        // Learning nothing leaves one empty target. The next round doesn't clear the list, yet
        // what it learns must replace that target and not stand behind it, even if both have the
        // same index.
        first.StartLearning(true);
        first.EndLearning();
        first.StartLearning(false);
        for (const double position : {0.3, 0.6}) {
            plugin.SetParameter(index, position);
            plugin.SendAutomation(index, position);
        }
        first.EndLearning();
        plugin.Load(plugin.Save());
        EXPECT_THAT(GetTargets(first), ElementsAre(index));
    }
}

TEST_F(MultiParameter, OldAndDamagedDocuments) {
    SetTargets(first, {kAttack});
    SetTargets(second, {kAttack});
    SetTargets(plugin.multiParameters[2], {kAttack, kInputGain});
    YXMLItem state = plugin.Save();
    YXMLItem& list = state.GetRequiredSubItem(u"MultiParameters");
    YXMLItem& old = list.GetRequiredSubItem(u"MultiParameter0");
    // In the old form the only target is named by the item itself, and Value is the start of its
    // range. A negative switch time becomes 0.
    old.RemoveAllSubItems();
    old.SetAttribute(u"ParameterName", u"General parameters - Output gain");
    old.SetAttribute(u"Value", u"0.25");
    old.SetAttribute(u"SwitchTime", u"-5");
    YXMLItem& damaged = list.GetRequiredSubItem(u"MultiParameter1");
    // With Banks chosen, a text that is long enough for one bank only makes the target unusable,
    // and it is dropped.
    damaged.SetAttribute(u"Mode", u"Banks");
    damaged.GetSubItems()[0]->SetText(u"0000003F");
    // An unknown name costs only its own target; the one behind it stays.
    list.GetRequiredSubItem(u"MultiParameter2").GetSubItems()[0]->SetAttribute(u"ParameterName", u"nothing like it");
    plugin.Load(state);
    EXPECT_THAT(GetTargets(first), ElementsAre(kOutputGain));
    EXPECT_EQ(first.GetSettings().targets[0].range.value, 0.25);
    EXPECT_EQ(first.GetSettings().switchTime, 0);
    EXPECT_THAT(GetTargets(second), ElementsAre(-1));
    EXPECT_THAT(GetTargets(plugin.multiParameters[2]), ElementsAre(kInputGain));
}

TEST_F(MultiParameter, IsCopiedThroughTheClipboard) {
    SetTargets(first, {kOutputGain, kInputGain});
    first.Copy();
    second.Paste();
    EXPECT_THAT(GetTargets(second), ElementsAre(kOutputGain, kInputGain));
    // A paste that fails must leave the settings as they were.
    YClipboard::Get().SetText(u"something else");
    EXPECT_THROW(second.Paste(), YException);
    EXPECT_THAT(GetTargets(second), ElementsAre(kOutputGain, kInputGain));
}

TEST_F(MultiParameter, ChangesPlaceWithItsSettings) {
    for (int i = 0; i < 4; i++)
        SetTargets(plugin.multiParameters[i], {kAttack + i});
    const auto getOrder = [&] {
        std::vector<int> order;
        for (int i = 0; i < 4; i++)
            order.push_back(GetTargets(plugin.multiParameters[i])[0] - kAttack);
        return order;
    };
    // The targets serve as labels: the first one goes to place 2, and those it passes move up by
    // one.
    plugin.multiParameters.Move(0, 2);
    EXPECT_THAT(getOrder(), ElementsAre(1, 2, 0, 3));
    plugin.multiParameters.Move(3, 0);
    EXPECT_THAT(getOrder(), ElementsAre(3, 1, 2, 0));
}

TEST_F(MultiParameter, LearnsWhatTheUserMoves) {
    const auto turn = [&](int index, std::initializer_list<double> positions) {
        for (const double position : positions) {
            plugin.SetParameter(index, position);
            plugin.SendAutomation(index, position);
        }
    };
    first.StartLearning(false);
    // The lowest and the highest position become the range, 0.2 to 0.7, no matter in which order
    // they came or where the user stopped.
    turn(kOutputGain, {0.4, 0.2, 0.7, 0.5});
    turn(kAttack, {plugin.GetParameter(kAttack)});
    first.EndLearning();
    EXPECT_THAT(GetTargets(first), ElementsAre(kOutputGain)) << "touching isn't moving";
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kFirstTargetsValue), 0.2);
    plugin.SetParameter(kFirstValue, 1);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.7);
    plugin.SetParameter(kFirstValue, 0);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.2);

    first.StartLearning(false);
    turn(kInputGain, {0.1, 0.2});
    // The knob that learns is turned as well; it must not become its own target.
    turn(kFirstValue, {0.1, 0.9});
    EXPECT_DOUBLE_EQ(plugin.GetParameter(kOutputGain), 0.2) << "it moves nothing meanwhile";
    first.EndLearning();
    EXPECT_THAT(GetTargets(first), ElementsAre(kOutputGain, kInputGain)) << "the old ones stay";
    first.StartLearning(true);
    turn(kAttack, {0.1, 0.2});
    first.EndLearning();
    EXPECT_THAT(GetTargets(first), ElementsAre(kAttack));
    first.StartLearning(true);
    first.EndLearning();
    EXPECT_THAT(GetTargets(first), ElementsAre(-1));

    for (const double clicked : {1, 0}) {
        first.StartLearning(true);
        turn(kGate, {clicked});
        first.EndLearning();
        EXPECT_THAT(GetTargets(first), ElementsAre(kGate)) << "a switch needs only one click";
        for (const double value : {1, 0}) {
            plugin.SetParameter(kFirstValue, value);
            // The clicked position belongs to the knob's 1 and the other one to its 0, so after a
            // click to off the knob works the other way round.
            EXPECT_EQ(plugin.GetParameter(kGate), value == 1 ? clicked : 1 - clicked) << value;
        }
        // The loop above leaves the gate at 1 - clicked, which is 0 after the first round. This
        // puts it back to 1, so that the second click, to 0, is a change again.
        plugin.SetParameter(kFirstValue, 1);
    }
}

TEST_F(MultiParameter, OnlyNamedOnesAreRandomised) {
    second.Edit([](YMultiParameterSettings& settings) { settings.name = u"Size"; });
    plugin.GenerateRandomSettingsForMultiParameters(1);
    EXPECT_EQ(plugin.GetParameter(kFirstValue), 0.5);
    EXPECT_NE(plugin.GetParameter(kFirstValue + 1), 0.5);
}
