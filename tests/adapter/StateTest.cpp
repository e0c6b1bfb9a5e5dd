/*
 * Checks how a plugin saves its settings, takes them back and switches between its eight states.
 * Documents travel either as trees through Save and Load of TestPlugin or as bytes through
 * SaveState and LoadState, and are mostly compared as text or as lists of parameter positions.
 * Further tests feed in damaged input, which must be refused without a trace or loaded completely.
 * The last ones cover settings of the user, which are shared by the instances and not part of a
 * project.
 */
#include <gmock/gmock.h>

#include <random>

#include "adapter/TestPlugin.h"
#include "core/YRandom.h"
#include "io/YMemoryStream.h"
#include "plugin/YUserSettings.h"

namespace {

// Tests make their own plugins, often several, so the fixture holds only the library, which is
// there before the first of them and outlives the last.
class State : public testing::Test {
protected:
    static std::vector<double> GetValues(const YAudioPlugin& plugin) {
        std::vector<double> values;
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            values.push_back(plugin.GetParameter(i));
        return values;
    }
    // Pointwise also fails if the lists differ in length, so a parameter that comes or goes is
    // noticed too.
    static auto Equals(const std::vector<double>& values) {  // as far as documents store digits
        return testing::Pointwise(testing::DoubleNear(1e-8), values);
    }
    // An index into the parameter list, as SetParameter takes it; it has to follow if the order of
    // the parameters changes.
    static constexpr int kOutputGain = 7;

    TestLibrary library;
};

}  // namespace

// Besides the parameters this covers fields that aren't among them, such as bypass and
// channelMode, and a state other than the first.
TEST_F(State, ComesBackWholeInAnotherInstance) {
    TestPlugin plugin;
    plugin.GenerateRandomSettings(1);
    plugin.SelectState(3);
    plugin.SetParameter(kOutputGain, 0.9);
    plugin.bypass = plugin.agc = true;
    plugin.channelMode = YChannelMode::Side;
    YMemoryStream stream;
    plugin.SaveState(stream);

    TestPlugin other;
    // Saving leaves the stream at its end, and loading reads from where the stream stands.
    stream.Seek(0);
    other.LoadState(stream);
    EXPECT_EQ(ToText(other.Save()), ToText(plugin.Save()));
    EXPECT_EQ(other.GetCurrentState(), 3);
    EXPECT_TRUE(other.bypass && other.agc);
    EXPECT_EQ(other.channelMode, YChannelMode::Side);
    EXPECT_NEAR(other.GetParameter(kOutputGain), 0.9, 1e-9);
    // State 0 wasn't current when the document was saved, so this shows that the states in the
    // background travel too.
    other.SelectState(0);
    plugin.SelectState(0);
    EXPECT_EQ(GetValues(other), GetValues(plugin));
}

TEST_F(State, HostsGetEveryParameterBack) {
    TestPlugin plugin;
    // Draws between 0.1 and 1: a draw of 0.5 gives 0.1 + 0.45 = 0.55.
    const auto setAll = [&] {  // not at the very start, where the digits of a document mean large steps
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            plugin.SetParameter(i, 0.1 + 0.9 * YRandom::Draw01());
        plugin.InitProcessing();
    };
    plugin.InitProcessing();
    for (const char* what : {"defaults", "random values"}) {
        const std::vector<double> before = GetValues(plugin);
        // Saved before setAll() overwrites everything, so the load can't pass by leaving the
        // values alone.
        const YXMLItem state = plugin.Save();
        setAll();
        plugin.Load(state);
        EXPECT_THAT(GetValues(plugin), Equals(before)) << what;
        // Prepares the second round, whose values before saving are these random ones.
        setAll();
    }
}

TEST_F(State, DocumentHoldsVersionAndStates) {
    TestPlugin plugin;
    const YXMLItem item = plugin.Save();
    EXPECT_EQ(item.GetAttributeInt(u"Version"), 461312);
    EXPECT_EQ(item.GetAttribute(u"ChannelMode"), u"Left + Right");
    // State 0 is current in a new plugin, and the settings of the current state stand in the root
    // instead of an element of their own.
    EXPECT_FALSE(item.HasSubItem(u"Preset0"));
    for (int i = 1; i < 8; i++)
        EXPECT_TRUE(item.HasSubItem(u"Preset" + YString::FromInteger(i))) << i;
}

TEST_F(State, OlderAndOddDocuments) {
    // Each case is a document with a single attribute. Mono is the written form of Mid, and an
    // unknown channel mode falls back to LeftRight. State numbers outside 0 to 7 give state 0, and
    // a block size of 0 is raised to 1. The last case has no Version and is saved with 328448, not
    // with the number of a new plugin.
    const struct {
        std::u16string_view name;
        std::u16string_view value;
        std::function<bool(TestPlugin&)> isRight;
    } cases[] = {
        {u"ChannelMode", u"Mono", [](auto& plugin) { return plugin.channelMode == YChannelMode::Mid; }},
        {u"ChannelMode", u"Surround", [](auto& plugin) { return plugin.channelMode == YChannelMode::LeftRight; }},
        {u"EnableSurroundProcessing", u"1", [](auto& plugin) { return plugin.channelMode == YChannelMode::LeftRight; }},
        {u"PresetIndex", u"8", [](auto& plugin) { return plugin.GetCurrentState() == 0; }},
        {u"PresetIndex", u"-1", [](auto& plugin) { return plugin.GetCurrentState() == 0; }},
        {u"MaxLFOBlockSize", u"0", [](auto& plugin) { return plugin.Save().GetAttributeInt(u"MaxLFOBlockSize") == 1; }},
        {u"Unknown", u"1", [](auto& plugin) { return plugin.Save().GetAttributeInt(u"Version") == 328448; }},
    };
    for (const auto& [name, value, isRight] : cases) {
        // A new plugin for each case, so that no result can stem from the case before.
        TestPlugin plugin;
        YXMLItem item(u"settings");
        item.SetAttribute(name, YString(value));
        plugin.Load(item);
        EXPECT_TRUE(isRight(plugin)) << YString(name) << "=" << YString(value);
    }
}

TEST_F(State, WhatIsNoStateChangesNothing) {
    TestPlugin plugin;
    plugin.SetParameter(kOutputGain, 0.9);
    YMemoryStream good;
    plugin.SaveState(good);
    const std::string before = ToText(plugin.Save());

    std::string noise(5000, ' ');
    for (char& byte : noise)
        byte = static_cast<char>(YRandom::Draw());
    const std::string block(reinterpret_cast<const char*>(good.Span().data()), good.Span().size());
    // The root takes 10 characters and each element 3, so the loop adds 3,333,330 levels, none of
    // them closed. A parser that recursed without a limit would exhaust the stack here instead of
    // throwing.
    std::string nested = "<settings>";
    while (nested.size() < 10'000'000)
        nested += "<a>";
    const std::pair<const char*, std::string> cases[] = {
        {"nothing", ""},
        {"noise", noise},
        {"half a block", block.substr(0, block.size() / 2)},
        {"another document", "<?xml version=\"1.0\"?><preset Version=\"1\"/>"},
        {"10 MB of nested elements", nested},
    };
    // All cases use the same plugin, so the text must still be the first one after every refusal.
    for (const auto& [what, bytes] : cases) {
        YMemoryStream stream(std::as_bytes(std::span(bytes)));
        EXPECT_THROW(plugin.LoadState(stream), YException) << what;
        EXPECT_EQ(ToText(plugin.Save()), before) << what;
    }
}

// Values that no version has written, anywhere in a document that uses everything.
TEST_F(State, DamagedOnesAreRefusedOrLoadedWhole) {
    // Covers what a check of numbers easily lets through: nan compares false with everything,
    // 1e308 fits a double but not a float, and the long row of nines exceeds 64 bits.
    static constexpr const char* kValues[] = {"nan", "-inf", "1e308", "-1", "99999999999999999999", "", "x"};
    TestPlugin source, plugin, reopened;
    source.GenerateRandomSettings(1);
    for (YMIDIControllerRecord& record : source.controllers.controllers)
        record.enabled.value = 1;
    for (int i = 0; i < YMultiParameters::kCount; i++)
        source.multiParameters[i].Edit([&](YMultiParameterSettings& settings) {
            // Each multiparameter gets the mode of its own index, so that the document contains
            // different ones.
            settings.mode = static_cast<YMultiParameterMode>(i);
            settings.targets.resize(3);
            for (YMultiParameterParameter& target : settings.targets) {
                target.Init(source, kOutputGain);
                target.enabled = target.hasShape = true;
            }
        });
    const std::string whole = ToText(source.Save());
    // The fixed seed makes the engine yield the same sequence in every run.
    std::minstd_rand random(1);
    int loaded = 0;
    for (int round = 0; round < 40; round++) {
        std::string text = whole;
        for (int damage = 0; damage < 10; damage++) {
            // Skips the XML declaration and stays at least 900 characters from the end, so that
            // another attribute follows. The 2 steps over the equals sign and the quote: in
            // Flags="13" start lands on the 1, and the two characters up to the closing quote are
            // replaced. The text must be longer than 1000 characters.
            const size_t start = text.find("=\"", 100 + random() % (text.size() - 1000)) + 2;
            text.replace(start, text.find('"', start) - start, kValues[random() % std::size(kValues)]);
        }
        // Taken anew in each round, because the plugin keeps what an earlier damaged document has
        // loaded.
        const std::string before = ToText(plugin.Save());
        YMemoryStream stream(std::as_bytes(std::span(text)));
        try {
            plugin.LoadState(stream);
        } catch (const YException&) {
            EXPECT_EQ(ToText(plugin.Save()), before) << round;
            continue;
        }
        loaded++;
        // A nan fails here as well, since it is neither at least 0 nor at most 1.
        EXPECT_THAT(GetValues(plugin), testing::Each(testing::AllOf(testing::Ge(0), testing::Le(1)))) << round;
        YMemoryStream project;
        plugin.SaveState(project);
        project.Seek(0);
        // What was accepted must be stable: saved and loaded once more, it has to give the same
        // text.
        reopened.LoadState(project);
        EXPECT_EQ(ToText(reopened.Save()), ToText(plugin.Save())) << round;
    }
    // Without this the test would pass even if every document were refused and the checks above
    // never ran.
    EXPECT_GT(loaded, 10);
}

TEST_F(State, EightStatesKeepTheirSettings) {
    TestPlugin plugin;
    plugin.InitProcessing();
    const std::vector<double> initial = GetValues(plugin);
    plugin.SelectState(2);
    EXPECT_THAT(GetValues(plugin), Equals(initial)) << "all states begin equal";
    plugin.SetParameter(kOutputGain, 0.9);
    // The way back works as a toggle: from 2 to 0, then from 0 to 2 again.
    plugin.SelectPreviousState();
    EXPECT_THAT(GetValues(plugin), Equals(initial));
    plugin.SelectPreviousState();
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.9, 1e-9);
    // States are numbered 0 to 7, so 8 is ignored and state 2 stays.
    plugin.SelectState(8);
    EXPECT_EQ(plugin.GetCurrentState(), 2);
}

TEST_F(State, TheWayBackLeadsToAnotherOne) {
    for (const int saved : {0, 1, 2}) {
        TestPlugin plugin;
        plugin.SelectState(saved);
        TestPlugin reopened;
        reopened.Load(plugin.Save());
        reopened.SelectPreviousState();
        // The previous state isn't taken from the document: with 2 saved, the plugin came from 0,
        // yet the reopened one goes to 1. Only for state 1 does it go to 0, as the way back would
        // otherwise lead to the state itself.
        EXPECT_EQ(reopened.GetCurrentState(), saved == 1 ? 0 : 1);
        reopened.SelectPreviousState();
        EXPECT_EQ(reopened.GetCurrentState(), saved);
    }
}

TEST_F(State, MovesToAnotherWithTheLiveSettings) {
    TestPlugin plugin;
    plugin.SetParameter(kOutputGain, 0.25);
    // Stores 0.25 in state 0. MoveToState then takes the live 0.75 along to state 4 without
    // storing it in state 0, so going back finds 0.25 again.
    plugin.KeepCurrentState();
    plugin.SetParameter(kOutputGain, 0.75);
    plugin.MoveToState(4);
    EXPECT_EQ(plugin.GetParameter(kOutputGain), 0.75);
    plugin.SelectPreviousState();
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.25, 1e-9);
    plugin.SelectPreviousState();
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.75, 1e-9);
}

TEST_F(State, ProgramChangesSelectOneWhileTheEditorIsOpen) {
    TestPlugin plugin;
    // A program change on the first channel. Program 10 exceeds the eight states and selects 10 -
    // 8 = 2.
    const uint8_t message[] = {0xC0, 10};
    plugin.ProcessMIDIEvent(0, message);
    plugin.ProcessUpdate();
    EXPECT_EQ(plugin.GetCurrentState(), 0);
    plugin.SetEditorOpen(true);
    plugin.ProcessMIDIEvent(0, message);
    EXPECT_EQ(plugin.GetCurrentState(), 0) << "changed on the audio thread";
    // The change takes effect only here, outside the MIDI call.
    plugin.ProcessUpdate();
    EXPECT_EQ(plugin.GetCurrentState(), 2);
}

TEST_F(State, NewInstancesStartWithTheDefaultOfTheUser) {
    TestPlugin plugin;
    plugin.SetParameter(kOutputGain, 0.9);
    plugin.bypass = true;  // to compare
    plugin.SetDefaultSettingsToCurrent();
    // Writes another setting in between, which the stored default has to survive.
    YUserSettings::SetEditorMode(YEditorMode::Knobs);
    const TestPlugin other;
    EXPECT_NEAR(other.GetParameter(kOutputGain), 0.9, 1e-9);
    EXPECT_FALSE(other.bypass);
}

TEST_F(State, PresetsAreTradedOnlyWhenTheUserWants) {
    const YMaker maker{"Test", "http://localhost:1", "", 0};
    // A copy, since the test exchanges the maker; it is declared before the plugin that is built
    // from it.
    YEdition edition = kFullEdition;
    edition.maker = &maker;
    TestPlugin plugin(edition);
    // A reference, so every check below sees what the latest FollowExchangeSwitch has set.
    const YString& endpoint = plugin.presetManager.exchangeEndpoint;
    plugin.FollowExchangeSwitch();
    EXPECT_EQ(endpoint, u"");
    EXPECT_EQ(YUserSettings::GetOnlinePresetExchange(), false);
    YUserSettings::SetOnlinePresetExchange(true);
    plugin.FollowExchangeSwitch();
    EXPECT_EQ(endpoint, u"http://localhost:1/yonlinepresetexchange.php");
    edition.maker = &kMaker;  // without an address
    plugin.FollowExchangeSwitch();
    // Compares with the first character of the address, so the check holds whether or not kMaker
    // has one.
    EXPECT_EQ(endpoint.IsEmpty(), *kMaker.web == 0);
}

TEST_F(State, SettingsOfTheUser) {
    // These four need a home in which nothing has been stored yet.
    EXPECT_FALSE(YUserSettings::GetSurround());
    EXPECT_TRUE(YUserSettings::GetConfirmationEnabled());
    EXPECT_EQ(YUserSettings::GetEditorMode(), YEditorMode::Sliders);
    EXPECT_EQ(YUserSettings::GetDefaultEditorSize(u"Quellform").width, 0);

    YUserSettings::SetSurround(true);
    YUserSettings::SetConfirmationEnabled(false);
    YUserSettings::SetEditorMode(YEditorMode::Buttons);
    YUserSettings::SetDefaultEditorSize(u"Quellform", {800, 600});
    // Made after SetSurround, since the names of the inputs are looked at in a new instance.
    EXPECT_EQ(TestPlugin().inputNames[15], u"Sidechain 7");
    EXPECT_FALSE(YUserSettings::GetConfirmationEnabled());
    EXPECT_EQ(YUserSettings::GetDefaultEditorSize(u"Quellform").height, 600);
    YUserSettings::ResetDefaultEditorSize(u"Quellform");
    EXPECT_EQ(YUserSettings::GetDefaultEditorSize(u"Quellform").height, 0);
    EXPECT_EQ(YUserSettings::GetEditorMode(), YEditorMode::Buttons);
}
