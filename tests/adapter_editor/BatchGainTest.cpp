/*
 * Tests a run that measures presets one after the other and stores an output gain in each. The
 * fixture makes three presets and keeps their contents; a test starts the run with a click, lets
 * ticks pass with or without sound, and compares the stored presets with that copy. A preset's
 * turn takes about 100 ticks, and the tests rest on this: 110 ticks end the first turn, 320 all
 * three. Some tests load a project in the midst, which must end the run and leave the project as
 * loaded.
 */
#include <gtest/gtest.h>

#include <thread>

#include "adapter_editor/EditorWindowsFixture.h"
#include "presets/YPresetDocument.h"

namespace {

struct BatchGain : testing::Test, EditorWindowsFixture {
    BatchGain() {
        // Emptying the document first gives the three presets below the indexes 0 to 2, which the
        // tests count on.
        manager.EditDocument([](YXMLItem& document) {
            document.RemoveAllSubItems();
            return true;
        });
        Compress(plugin);
        for (const YString& name : {YString(u"one"), YString(u"two"), YString(u"three")}) {
            plugin.ProcessUpdate();
            manager.StoreNewPreset(name);
        }
        manager.EditDocument([](YXMLItem& document) {
            YCollectPresets(document)[1]->SetAttributeInt(u"ExchangeIndex", 7);  // somebody else's
            return true;
        });
        before = GetPresets();
    }
    std::vector<YXMLItem> GetPresets() const {
        // The collected pointers lead into this document, so it must live until their contents are
        // copied.
        YXMLItem document = manager.ReadDocument();
        std::vector<YXMLItem> presets;
        for (const YXMLItem* preset : YCollectPresets(document))
            presets.push_back(YGetPresetContent(*preset));
        return presets;
    }
    // A preset without the attribute counts as gain 0.
    static double GetOutputGain(const YXMLItem& preset) { return preset.GetAttributeDouble(u"parameteroutputgain", 0); }

    // The keys must be down while the button is clicked: the tests use this click where the
    // presets are to be measured, and a plain one where none of them may change.
    void ClickSetWithAllKeys() {
        constexpr int kKeys[] = {native::kControlKey, native::kAltKey, native::kShiftKey};
        for (const int key : kKeys)
            user.KeyDown(key);
        open.Click(open.Find(u"SetAGC"));
        for (const int key : kKeys)
            user.KeyUp(key);
    }
    void Run(int ticks, bool isPlaying) {
        for (int tick = 0; tick < ticks; tick++) {
            // The tone comes before the tick, so that the tick finds new sound to go by.
            if (isPlaying)
                player.PlayTone(5);
            open.Tick();
        }
    }

    Player player{plugin};
    YPresetManagerBase& manager = plugin.presetManager;
    std::vector<YXMLItem> before;
};

}  // namespace

TEST_F(BatchGain, MakesEachPresetAsLoudAsItsInput) {
    ClickSetWithAllKeys();
    // Enough for the first turn and not for the second; the 170 ticks further down end the other
    // two.
    Run(150, true);
    std::vector<YXMLItem> now = GetPresets();
    EXPECT_NE(ToText(now[0]), ToText(before[0]));
    EXPECT_EQ(ToText(now[1]), ToText(before[1]));  // its turn hasn't ended
    EXPECT_EQ(plugin.Save().GetAttribute(u"AGC"), u"0") << "it listens, and the project is saved";
    Run(170, true);
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_TRUE(plugin.agc);
    now = GetPresets();
    ASSERT_EQ(now.size(), 3u);
    for (size_t i = 0; i < now.size(); i++) {
        EXPECT_GT(GetOutputGain(now[i]), GetOutputGain(before[i]) + 0.5);
        // These two may differ after the run, so they are taken out of both copies and all the
        // rest must match.
        for (YXMLItem* preset : {&now[i], &before[i]})
            for (const auto name : {u"parameteroutputgain", u"CurrentPresetIndex"})
                preset->RemoveAttribute(name);
        EXPECT_EQ(ToText(now[i]), ToText(before[i]));
    }
    const YXMLItem document = manager.ReadDocument();
    for (const YXMLItem* preset : YCollectPresets(document))
        EXPECT_EQ(preset->GetAttribute(u"ExchangeIndex"), preset->GetAttribute(u"name") == u"two" ? u"7" : u"");
}

// Most presets leave these as the user has them.
TEST_F(BatchGain, StoresNothingElseOfTheUsers) {
    manager.EditDocument([](YXMLItem& document) {
        for (YXMLItem* preset : YCollectPresets(document)) {
            YXMLItem content = YGetPresetContent(*preset);
            content.RemoveAttribute(u"parameterquality");
            // The name is copied into the content first, because the content then replaces the
            // item that held it.
            content.SetAttribute(u"name", preset->GetAttribute(u"name"));
            *preset = std::move(content);
        }
        return true;
    });
    before = GetPresets();
    plugin.SetParameter(plugin.FindParameterIndex(u"Quality"), 0);
    plugin.multiParameters[0].Edit([](YMultiParameterSettings& settings) { settings.targets[0].enabled = true; });
    plugin.controllers.Attach(u"Ratio");
    ClickSetWithAllKeys();
    Run(320, true);
    const std::vector<YXMLItem> now = GetPresets();
    for (size_t i = 0; i < now.size(); i++) {
        EXPECT_GT(GetOutputGain(now[i]), GetOutputGain(before[i]) + 0.5);
        // The gain is meant to change, so it is taken over and any other difference shows.
        before[i].SetAttribute(u"parameteroutputgain", now[i].GetAttribute(u"parameteroutputgain"));
        EXPECT_EQ(ToText(now[i]), ToText(before[i]));
    }
}

// To store a preset takes longer than a tick.
TEST_F(BatchGain, LeavesAGCOnAndItsButtonLit) {
    struct SlowHost : RecordingHost {
        explicit SlowHost(native::MemoryBackend& desktop) : user(desktop) {}
        // The clock moves on by 60 with each value sent, and a tick is 50.
        void SendAutomation(int, double) override { user.Advance(60); }
        native::MemoryBackend& user;
    } host(user);
    plugin.host = &host;
    auto& button = open.Find<YButton>(u"AGC");
    button.SetSwitchedContent({});  // this style shows all buttons alike
    // Taken before the click, so that the button's pixels can be compared with those after the
    // run.
    const YBitmap dark = open.Window().GetWindowRecord().image;
    ClickSetWithAllKeys();
    Run(320, true);
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_TRUE(plugin.agc);
    const YBitmap& lit = open.Window().GetWindowRecord().image;
    const YPoint corner = button.GetWindowPosition();
    int changes = 0;
    for (int y = corner.y; y < corner.y + button.GetSize().height; y++)
        for (int x = corner.x; x < corner.x + button.GetSize().width; x++)
            changes += lit.GetRow(y)[x] != dark.GetRow(y)[x];
    EXPECT_GT(changes, 20);
    // The slow host ends with this function and the plugin does not, so the old host must return
    // first.
    plugin.host = &open.host;
}

TEST_F(BatchGain, ChangesNothingWhileNothingPlays) {
    ClickSetWithAllKeys();
    Run(190, false);
    EXPECT_TRUE(open.Window().IsBlocked());  // by the message
    user.Key(native::kEscape);
    open.Tick();
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_FALSE(plugin.agc);
    const std::vector<YXMLItem> now = GetPresets();
    for (size_t i = 0; i < now.size(); i++)
        EXPECT_EQ(ToText(now[i]), ToText(before[i]));
}

// The host's own menu of presets stays open to the user.
TEST_F(BatchGain, StoresNothingOfWhatTheHostLoadsMeanwhile) {
    manager.LoadPresetByIndex(2);
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Ratio"), 0.9);
    const YXMLItem project = plugin.Save();
    ClickSetWithAllKeys();
    // After 110 ticks the first preset is stored and the second is being measured when the project
    // arrives.
    Run(110, true);
    plugin.Load(project);
    Run(100, true);
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_EQ(ToText(plugin.Save()), ToText(project));
    const std::vector<YXMLItem> now = GetPresets();
    EXPECT_NE(ToText(now[0]), ToText(before[0]));  // its turn had ended
    for (size_t i = 1; i < now.size(); i++)
        EXPECT_EQ(ToText(now[i]), ToText(before[i])) << i;
}

TEST_F(BatchGain, ChangesNothingOfWhatTheHostLoadsWhileItMeasures) {
    // The cases share one document and the copy in before is not taken anew, so they stand in
    // order of the turns that end: the third changes preset 0, and the fourth compares none.
    const struct {
        const char* what;
        bool hasAGC;
        size_t presets;  // whose turns end
    } cases[] = {{"four seconds", false, 0},
                 {"AGC has listened", true, 0},
                 {"the first preset", false, 1},
                 {"the last preset", false, 3}};
    for (const auto& [what, hasAGC, presets] : cases) {
        manager.LoadPresetByIndex(2);
        plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Ratio"), 0.9);
        plugin.agc = hasAGC;
        plugin.InitProcessing();
        const YXMLItem project = plugin.Save();
        manager.LoadPresetByIndex(0);
        Run(60, true);
        if (!hasAGC)
            presets > 0 ? ClickSetWithAllKeys() : open.Click(open.Find(u"SetAGC"));
        // With 3 this runs twice, so the load falls into the third turn.
        for (size_t i = 1; i < presets; i++)
            Run(100, true);
        std::thread host;
        duringRehearsal = [&] { host = std::thread([&] { plugin.Load(project); }); };
        if (hasAGC)
            open.Click(open.Find(u"SetAGC"));
        Run(110, true);
        // The hook is empty once it has been called; before that no thread would have started and
        // join would throw.
        ASSERT_FALSE(duringRehearsal) << what;
        host.join();
        EXPECT_FALSE(open.Window().IsBlocked()) << what;
        EXPECT_EQ(ToText(plugin.Save()), ToText(project)) << what;
        const std::vector<YXMLItem> now = GetPresets();
        for (size_t i = presets; i < now.size(); i++)
            EXPECT_EQ(ToText(now[i]), ToText(before[i])) << what << ", " << i;
    }
}
