#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include "core/YException.h"
#include "core/YRandom.h"
#include "presets/PresetFixture.h"

namespace {

using PresetManager = PresetFixture;
using testing::ElementsAre;
using testing::HasSubstr;

// Without any code of the library.
std::string Inflate(std::string_view digits) {
    std::string bytes;
    for (size_t i = 0; i + 1 < digits.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    std::string text(100000, 0);
    uLongf size = text.size();
    EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(text.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
                         bytes.size()),
              Z_OK);
    text.resize(size);
    return text;
}

}  // namespace

TEST_F(PresetManager, NewPresetsAreKeptCompressedAndCanBeStepped) {
    Store(1, u"One");
    Store(2, u"Zwei ü");
    Store(3, u"Three");
    EXPECT_THAT(GetNames(), ElementsAre("One", "Zwei ü", "Three"));

    const YXMLItem document = manager.ReadDocument();
    EXPECT_EQ(document.GetName(), u"Testpresets");
    const std::string digits = YCollectPresets(document)[1]->GetText().ToUtf8();
    EXPECT_TRUE(digits.starts_with("78DA"));
    EXPECT_THAT(Inflate(digits), testing::AllOf(HasSubstr("Zwei ü"), HasSubstr("Value=\"2\"")));

    const struct {
        int step;
        int value;
    } steps[] = {{1, 2}, {1, 3}, {1, 1}, {-1, 3}, {-1, 2}, {-1000, 1}};
    for (const auto& [step, value] : steps) {
        EXPECT_TRUE(manager.LoadPresetRelative(step));
        EXPECT_EQ(target.value, value) << step;
        EXPECT_EQ(manager.currentPresetIndex, value - 1) << step;
    }
}

TEST_F(PresetManager, ReplacingKeepsNameAndPlace) {
    Store(1, u"One");
    Store(2, u"Two");
    EXPECT_TRUE(manager.LoadPresetByIndex(0));
    target.value = 7;
    EXPECT_TRUE(manager.ReplaceCurrentPreset());
    EXPECT_TRUE(manager.LoadPresetByIndex(1));
    EXPECT_TRUE(manager.LoadPresetByIndex(0));
    EXPECT_EQ(target.value, 7);
    EXPECT_THAT(GetNames(), ElementsAre("One", "Two"));
}

TEST_F(PresetManager, AnIndexOutsideTheDocumentChangesNothing) {
    EXPECT_FALSE(manager.LoadPresetRelative(1));
    EXPECT_FALSE(manager.LoadRandomPreset());
    EXPECT_EQ(manager.CountPresets(), 0);
    Store(1, u"One");
    const std::string before = user.ReadFile(file);
    for (int index : {-1, 1, 1000}) {
        target.value = 5;
        EXPECT_FALSE(manager.LoadPresetByIndex(index));
        manager.currentPresetIndex = index;
        EXPECT_FALSE(manager.ReplaceCurrentPreset());
        EXPECT_EQ(target.value, 5);
    }
    EXPECT_EQ(user.ReadFile(file), before);
}

TEST_F(PresetManager, ADocumentThatCannotBeReadIsNeverReplaced) {
    for (const std::string content : {"Notes of my own", "<presets><preset name=\"A\" <"}) {
        WriteDocument(content);
        EXPECT_THROW(manager.StoreNewPreset(u"New"), YException);
        EXPECT_THROW(manager.ReplaceCurrentPreset(), YException);
        EXPECT_FALSE(manager.LoadPresetRelative(1));
        EXPECT_EQ(manager.CountPresets(), 0);
        EXPECT_EQ(user.ReadFile(file), content);
    }
}

TEST_F(PresetManager, ADamagedPresetIsSteppedOver) {
    WriteDocument(R"(<p><preset name="A" Value="1"/><preset name="B" compressed="1">78DA00</preset>)"
                  R"(<preset name="C" Value="3"/></p>)");
    EXPECT_THROW(manager.LoadPresetRelative(1), YException);
    EXPECT_EQ(target.value, 0);
    EXPECT_TRUE(manager.LoadPresetRelative(1));
    EXPECT_EQ(target.value, 3);
}

TEST_F(PresetManager, ProgramsThatStorePresetsAtTheSameTimeLoseNone) {
    constexpr int programs = 4, presetsEach = 25;
    for (int program = 0; program < programs; program++) {
        if (fork() != 0)
            continue;
        for (int i = 0; i < presetsEach; i++)
            Store(i, YString::FromInteger(program * presetsEach + i));
        _exit(0);
    }
    for (int status = 0; wait(&status) > 0;)
        EXPECT_EQ(status, 0);
    std::vector<std::string> names = GetNames();
    std::ranges::sort(names);
    EXPECT_EQ(names.size(), static_cast<size_t>(programs * presetsEach));
    EXPECT_EQ(std::ranges::adjacent_find(names), names.end());
}

TEST_F(PresetManager, PresetsOfOlderVersionsMoveIntoTheDocument) {
    user.WriteFile("Testpresets.xml", R"(<p><preset name="one" Value="8"/><preset name="Old" Value="9"/></p>)");
    EXPECT_EQ(manager.CountPresets(), 0);  // the old file waits until there is a new one
    Store(1, u"One");
    EXPECT_THAT(GetNames(), ElementsAre("One", "Old"));
    EXPECT_TRUE(manager.LoadPresetByIndex(1));
    EXPECT_EQ(target.value, 9);
    EXPECT_FALSE(std::filesystem::exists(user / "Testpresets.xml"));
    EXPECT_THAT(user.ReadFile("Testpresets.xml.bak"), HasSubstr(R"(Value="8")"));
}

TEST_F(PresetManager, RandomSettingsAreBredFromTheFoldersForIt) {
    const std::string two = R"(<preset name="A" Value="1" X="1"/><preset name="B" Value="2" Y="1"/>)";
    const std::string single = R"(<Directory Name="randomizer">)" + two + "</Directory>";
    const std::string multi =
        R"(<Directory Name="Randomizer Multi">)" + two + R"(<preset name="C" Value="3"/></Directory>)";
    const std::string other = R"(<preset name="No" Value="99"/>)";
    const struct {
        std::string presets;
        std::vector<int> results;
        bool usesOthers;
    } cases[] = {
        {"", {0}, false},
        {other, {0}, false},
        {two + other, {3}, true},
        {single + other, {2}, false},
        {multi + other, {9}, false},
        {single + multi + other, {2, 9}, false},
    };
    for (const auto& [presets, results, usesOthers] : cases) {
        WriteDocument("<presets>" + presets + "</presets>");
        for (uint32_t seed = 0; seed < 30; seed++) {
            YRandom::SetSeed(seed * 12345);
            target.value = 0;
            const int result = manager.GenerateRandomPreset();
            EXPECT_THAT(results, testing::Contains(result)) << presets;
            if (result == 0)
                continue;
            EXPECT_TRUE(target.value > 0 && (usesOthers || target.value <= 3)) << presets;
            EXPECT_EQ(target.settings.GetRequiredSubItem(u"ActivePreset").GetAttribute(u"Edit"), u"1");
        }
    }
}

TEST_F(PresetManager, TellsOthersOnTheGUIThreadThatAPresetWasApplied) {
    struct : YEventTarget {
        int calls = 0;
    } editor;
    manager.onPresetLoaded.AddHandler(&editor, [&](const YOnNotifyParams& params) {
        EXPECT_EQ(params.sender, &manager);
        editor.calls++;
    });
    Store(1, u"One");
    const YEventProcessor::Loop loop(YGlobalEventProcessor());
    manager.LoadPresetByIndex(0);
    EXPECT_EQ(editor.calls, 0);
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(editor.calls, 1);
}
