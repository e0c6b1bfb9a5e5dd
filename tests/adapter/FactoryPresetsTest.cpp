/*
 * Loads the factory presets into plugins and checks that they settle the settings, lead back to
 * the initial state, change levels by the expected amount and follow each other without a hole in
 * the sound. Settings are compared as XML text, after the helpers have removed what a preset
 * leaves to the user. Sound is compared as one level per block from Play. Start goes before Play,
 * because it sets the rate for which the tones are computed and resets the sample count from which
 * they take their phase.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <numeric>
#include <random>
#include <set>

#include "adapter/FactoryLibrary.h"
#include "presets/YPresetDocument.h"

// The presets that everybody starts with, on the plug-in that they are made for.

namespace {

class FactoryPresets : public testing::Test {
protected:
    // What a preset settles, without what belongs to the user.
    static YXMLItem GetWholeSettings(TestPlugin& plugin) {
        YXMLItem settings(u"preset");
        plugin.StorePresetSettings(settings);
        for (const auto name :
             {u"Controllers", u"NoteControllers", u"MultiParameters", u"ActivePreset", u"CurrentPreset"})
            settings.RemoveSubItemsNamed(name);
        // Presets leave the quality as the user set it, and the index tells which preset was
        // chosen rather than what it settles, so neither may count as a difference.
        for (const auto name : {u"CurrentPresetIndex", u"parameterqualityEnum"})
            settings.RemoveAttribute(name);
        return settings;
    }
    // And without shapes that are off.
    static std::string GetSettings(TestPlugin& plugin) {
        YXMLItem settings = GetWholeSettings(plugin);
        settings.RemoveSubItemsNamed(u"CustomShapes");
        return ToText(settings);
    }

    static YRelaxed<bool>& GetSideChain(TestPlugin& plugin) {
        return static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect()).sideChain;
    }

    // Every switch, choice and number stands elsewhere, and curves are bent.
    static void ChangeEverything(TestPlugin& plugin) {
        plugin.GenerateRandomSettings(1);
        YXMLItem settings(u"preset");
        plugin.StorePresetSettings(settings);
        // The loop runs over a copy, because setting attributes while walking the item's own list
        // could disturb the iteration. A stored 0 becomes 1 and a 1 becomes 0; a number that
        // happens to be exactly 0 or 1 is flipped as well.
        for (const YAttribute& attribute :
             std::vector(settings.GetAttributes().begin(), settings.GetAttributes().end()))
            if (attribute.value == u"0" || attribute.value == u"1")
                settings.SetAttributeInt(attribute.name, attribute.value == u"0");
        // These choices are stored as names, which the flip above does not reach.
        for (const auto name : {u"AttackMode", u"ReleaseMode"})
            settings.SetAttribute(name, u"Custom");
        // Moving the points makes a preset that leaves a curve alone show up where
        // GetWholeSettings is compared, since that text still has the shapes.
        settings.Walk([](YXMLItem& item) {
            if (YSameName(item.GetName(), u"Point"))
                item.SetAttributeDouble(u"y", item.GetAttributeDouble(u"y") - 7);
            return true;
        });
        plugin.LoadPresetSettings(settings);
    }

    void Start() {
        plugin.SetSampleRate(kRate);
        plugin.SetChannelCounts(2, 2);
        plugin.Start();
        played = 0;
    }

    // Plays a tone on, or noise of the same power; answers the level of each block in decibels.
    std::vector<double> Play(double frequency, double level, double seconds) {
        // The level refers to the peak of a sine: -20 dB gives an amplitude of 0.1.
        const double amplitude = std::pow(10, level / 20);
        std::vector<double> levels;
        // Whole blocks are played, so a call can last a little longer than asked: 0.5 seconds are
        // 24000 samples, which take 47 blocks or 24064 samples. Since played moves on with them,
        // the next call continues the tone without a jump in phase.
        for (const int end = played + static_cast<int>(seconds * kRate); played < end; played += kBlock) {
            std::array<float, kBlock> tone, left, right;
            for (int i = 0; i < kBlock; i++) {
                // Uniform noise between -1 and 1 has a power of 1/3. The factor, squared, makes
                // that 1/2, which is the power of a sine of amplitude 1.
                const double wave = frequency == kNoise
                                        ? std::sqrt(1.5) * (2.0 * random() / std::minstd_rand::max() - 1)
                                        : std::sin(2 * std::numbers::pi * frequency * (played + i) / kRate);
                tone[static_cast<size_t>(i)] = static_cast<float>(amplitude * wave);
            }
            std::array<const float*, 16> in{tone.data(), tone.data()};
            std::array<float*, 16> out{left.data(), right.data()};
            plugin.ProcessBlock(in.data(), out.data(), kBlock, true);
            double energy = 0;
            for (const float sample : left)
                energy += double{sample} * sample;
            // The mean square of a sine is half its squared amplitude, so doubling it gives back
            // the level that went in: 0.1 has a mean square of 0.005 and reads -20 dB. The floor
            // of -100 replaces the minus infinity of a silent block.
            levels.push_back(std::max(10 * std::log10(energy / kBlock * 2), -100.0));
        }
        return levels;
    }

    static constexpr int kRate = 48000, kBlock = 512;
    static constexpr double kNoise = 0;  // in place of a frequency
    std::minstd_rand random;
    int played = 0;  // samples since the start

    // Stands before the plugin so that the presets exist when it is built and until it is gone.
    FactoryLibrary library;
    TestPlugin plugin;
};

}  // namespace

TEST_F(FactoryPresets, SettleEverythingButWhatTheUserHasTaught) {
    const YXMLItem document = plugin.presetManager.ReadDocument();
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    EXPECT_EQ(presets.size(), 11u);
    for (const YXMLItem* preset : presets) {
        // A new pair for each preset, so that nothing one preset forgets is hidden by the one
        // loaded before it.
        TestPlugin untouched, changed;
        ChangeEverything(changed);
        changed.controllers.Attach(u"Ratio");
        const int quality = changed.FindParameterIndexExact(u"Spectrum - Quality");
        changed.SetParameter(quality, 0.5);
        untouched.presetManager.LoadPreset(*preset);
        changed.presetManager.LoadPreset(*preset);
        // This preset leaves the side chain switch as it finds it: on in the changed plugin, off
        // in the untouched one. The switch is then set alike by hand, so that all other settings
        // can still be compared.
        if (YGetPresetCaption(*preset) == u"Make room for a voice") {  // the voice comes through the side chain
            EXPECT_TRUE(GetSideChain(changed));
            EXPECT_FALSE(GetSideChain(untouched));
            GetSideChain(untouched) = true;
        }
        EXPECT_EQ(GetSettings(changed), GetSettings(untouched)) << YGetPresetCaption(*preset);
        EXPECT_EQ(changed.GetParameter(quality), 0.5) << "it would delay who plays live";
        EXPECT_TRUE(changed.controllers.controllers[0].enabled.IsOn());
    }
}

TEST_F(FactoryPresets, LeadBackToWhatThePluginCameWith) {
    TestPlugin untouched;
    // Loading its own state takes this plugin through a document too, so that two loaded states
    // are compared.
    untouched.Load(untouched.Save());
    ChangeEverything(plugin);
    const YXMLItem document = plugin.presetManager.ReadDocument();
    EXPECT_EQ(YGetPresetCaption(*YCollectPresets(document).back()), u"Original settings");
    // One step back from the start, where no preset has been chosen, wraps around to the last one.
    ASSERT_TRUE(plugin.presetManager.LoadPresetRelative(-1));
    EXPECT_EQ(ToText(GetWholeSettings(plugin)), ToText(GetWholeSettings(untouched)));
}

TEST_F(FactoryPresets, DoWhatTheirNamesPromise) {
    // The gain is the output level minus the input level, both in decibels: at -60 dB a gain of
    // -12 asks for an output within 1 dB of -72. A gain of -40 stands for forty or more.
    const struct {
        YString preset;
        double frequency, level;
        double gain;
    } cases[] = {
        {u"Softer S", 7000, -20, -5.5},
        {u"Softer S", 1000, -20, 0},
        {u"Less room", 1000, -20, 0},
        {u"Less room", 1000, -60, -12},
        {u"Silence between words", 1000, -20, 0},
        {u"Silence between words", 1000, -30, 0},  // who speaks softly
        {u"Silence between words", 1000, -60, -40},
        {u"Silence between words", kNoise, -40, -40},
        {u"Calm resonances", 3150, -20, -6.5},
        {u"Calm resonances", 200, -20, 0},
        {u"Calm resonances", kNoise, -20, 0},
        {u"Even bass", 80, -10, -4},
        {u"Even bass", 80, -40, 7.5},
        {u"More punch", 1000, -10, -3},
        {u"More punch", 1000, -40, 3},
        {u"Make room for a voice", 1000, -20, -3.5},
        {u"Make room for a voice", 100, -20, 0},
        {u"Bring up detail", 1000, -10, -1},
        {u"Bring up detail", 1000, -40, 5},
        {u"Even tone", 1000, -10, 0},
        {u"Even tone", 1000, -40, 7},
        {u"Glue", 1000, -10, 1.5},
        {u"Glue", 1000, -40, 5},
    };
    const YXMLItem document = plugin.presetManager.ReadDocument();
    const std::vector<YXMLItem*> presets = YCollectPresets(document);
    for (const auto& [name, frequency, level, gain] : cases) {
        const auto hasName = [&](const YXMLItem* preset) { return preset->GetAttribute(u"name") == name; };
        const auto preset = std::ranges::find_if(presets, hasName);
        ASSERT_NE(preset, presets.end()) << name;
        plugin.presetManager.LoadPreset(**preset);
        Start();
        // An amplitude of 1e-10 is silence in practice. The tone then gets 1.5 seconds to settle,
        // and only the half second after that is measured.
        Play(frequency, -200, 0.2);
        Play(frequency, level, 1.5);
        const std::vector<double> levels = Play(frequency, level, 0.5);
        const double mean = std::accumulate(levels.begin(), levels.end(), 0.0) / static_cast<double>(levels.size());
        // Play reports nothing below -100 dB, so an input at -60 cannot show more than 40 dB of
        // reduction. Cutting all results at -40 lets the rows with louder input use the same
        // number, however far the gate closes.
        const double found = std::max(mean - level, -40.0);
        EXPECT_NEAR(found, gain, 1) << name << ", " << frequency << " Hz, " << level << " dB";
    }
}

TEST_F(FactoryPresets, TheReducedEditionGetsNoGateThatItCannotShow) {
    TestPlugin reduced(kReducedEdition);
    const int gate = reduced.FindParameterIndexExact(u"Gate - Gate");
    ASSERT_GE(gate, 0);
    std::vector<int> places;
    // Stepping passes over the preset at index 2 in both directions, so the third step lands on 3
    // and the fourth on 1. Indices are not renumbered for the missing one.
    for (const int step : {1, 1, 1, -1, -1}) {
        ASSERT_TRUE(reduced.presetManager.LoadPresetRelative(step));
        EXPECT_EQ(reduced.GetParameter(gate), 0);
        places.push_back(reduced.presetManager.currentPresetIndex);
    }
    EXPECT_EQ(places, (std::vector{0, 1, 3, 1, 0})) << "the others stay where projects know them";
    // A single random preset could have its gate off by chance, hence twenty of them.
    for (int i = 0; i < 20; i++) {
        reduced.presetManager.GenerateRandomPreset();
        EXPECT_EQ(reduced.GetParameter(gate), 0);
    }
}

TEST_F(FactoryPresets, FollowEachOtherWithoutAGap) {
    constexpr double kLevel = -20;
    plugin.controllers.Attach(u"Dry/wet");
    Start();
    Play(1000, kLevel, 0.5);
    std::set<int> seen;
    // Eleven steps from the start reach each of the eleven presets once, which the size of the set
    // confirms below.
    for (int step = 0; step < 11; step++) {
        ASSERT_TRUE(plugin.presetManager.LoadPresetRelative(1));
        seen.insert(plugin.presetManager.currentPresetIndex);
        // Sound goes on right after the change, so the first of these blocks already covers the
        // transition.
        const std::vector<double> levels = Play(1000, kLevel, 0.5);
        // Each block of about 11 ms must stay above -32 dB, so even a short dropout at the change
        // fails.
        EXPECT_GT(std::ranges::min(levels), kLevel - 12) << "after step " << step;
    }
    EXPECT_EQ(seen.size(), 11u);
    EXPECT_TRUE(plugin.controllers.controllers[0].enabled.IsOn());
}
