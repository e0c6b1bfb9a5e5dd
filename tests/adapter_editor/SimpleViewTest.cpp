/*
 * Checks the simple view, which shows presets, levels and named multiparameters in place of all
 * the parameters. Tests that open the whole plugin first write a file of presets to the user's
 * data folder, and only then build the editor that lists them. The others put a single view into a
 * bare test window and bring it up to date by calling it directly.
 */
#include <gmock/gmock.h>

#include "adapter/editor/YActivePresetsView.h"
#include "adapter/editor/YMultiParameterControl.h"
#include "adapter/editor/YUserControls.h"
#include "adapter_editor/EditorFixture.h"
#include "controls/YButton.h"
#include "controls/YSelector.h"
#include "io/YFile.h"
#include "io/YPath.h"

using testing::ElementsAre;

namespace {

// The gains of the two presets, in the order of the list. They also serve as the two ends of the
// range that a multiparameter learns.
constexpr double kGains[] = {0.25, 0.75};

// Replaces the file that the preset list is read from, so a test does not depend on what an
// earlier one left there. The folder may be missing and is made first.
void Save(YXMLItem& activePresets) {
    const YString folder = YFile::GetSystemPath(YSystemFolder::UserData);
    YFile::CreatePath(folder);
    activePresets.SaveFile(YCombinePath(folder, u"Quellformpresets.active"), YXMLLayout::Indented);
}

// Presets that differ in their output gain, each several times.
void WriteActivePresets(int times = 1) {
    YXMLItem document(u"presets");
    TestPlugin plugin;
    // The settings are stored and packed once for each gain and then written into each copy. With
    // times at 40 the list gets 80 entries, named 0.25 or 0.75.
    for (const double gain : kGains) {
        plugin.SetParameter(plugin.FindParameterIndex(u"Output gain"), gain);
        YXMLItem settings(u"preset");
        plugin.StorePresetSettings(settings);
        YMemoryStream stream;
        settings.SaveCompressed(stream);
        for (int i = 0; i < times; i++) {
            YXMLItem& preset = document.AddSubItem(u"preset");
            preset.SetAttribute(u"Name", YString::FromDouble(gain, 2));
            preset.WriteBinaryStream(stream, false);
        }
    }
    Save(document);
}

// Takes the first button among the column's children as its readout. A column without one gives an
// empty text, which differs from "silence".
std::string GetReadout(const YControl& column) {
    for (const auto& part : column.GetChildren())
        if (const auto* readout = dynamic_cast<YButton*>(part.get()))
            return readout->GetContent()->GetText().ToUtf8();
    return {};
}

}  // namespace

TEST_F(EditorTest, WhoOnlyWantsToPlaySeesPresetsAndLevels) {
    WriteActivePresets();
    OpenPlugin open(*this);
    YControl& simple = open.Find(u"ActivePresets");
    YControl& whole = open.Find(u"PluginParametersContainer");
    EXPECT_TRUE(simple.IsShowing());
    EXPECT_FALSE(whole.IsShowing());
    // Plays before the tick, so the meters have levels to show while the simple view is open.
    Player(open.plugin).PlayTone(10);
    open.Tick();

    open.Press(u"EditButton");
    EXPECT_FALSE(simple.IsShowing());
    EXPECT_TRUE(whole.IsShowing());
    open.Press(u"EditButton");
    open.Tick();
    // A second way to the parameters, by another control than the button that switches back and
    // forth.
    open.Click(open.Find(u"Edit"));
    EXPECT_TRUE(whole.IsShowing());
    EXPECT_EQ(open.host.changes, 2) << "the project is to be saved again";
    open.Press(u"EditButton");
    const YPoint place = open.Find(u"Selector").GetScreenOrigin();
    for (int i = 0; i < 2; i++) {  // the second click brings back what was changed since
        // Three pixels above the lower edge lies the last entry, here the second preset, whose
        // gain is 0.75.
        user.Click({place.x + 3, place.y + open.Find(u"Selector").GetSize().height - 3});
        open.Tick();
        EXPECT_NEAR(open.Get(u"Output gain"), kGains[1], 1e-6);
        // Moves the gain away from the preset. The next click meets an entry that is already
        // selected and still has to load it, or the gain would stay at 0.1.
        open.plugin.SetParameter(open.plugin.FindParameterIndex(u"Output gain"), 0.1);
    }
    EXPECT_TRUE(simple.IsShowing());
}

// Nobody would know why it doesn't move anything.
TEST_F(EditorTest, AMultiparameterThatNobodySeesLearnsNoLonger) {
    WriteActivePresets();
    OpenPlugin open(*this);
    open.Press(u"EditButton");
    // The editor needs a host window of its own here, because two of the ways below take it out of
    // that window or hide the window.
    const uintptr_t host = user.MakeHostWindow({100, 20, 1300, 800});
    open.Editor().AttachTo(host);
    open.Tick();
    YMultiParameter& multiParameter = open.plugin.multiParameters[0];
    const int gain = open.Index(u"Output gain");
    // Each way back must restore the view of all parameters, since the next case begins there.
    const struct {
        const char* way;
        std::function<void()> leave, comeBack;
    } cases[] = {{"the host closes it", [&] { open.Editor().Detach(); }, [&] { open.Editor().AttachTo(host); }},
                 {"the host hides its window", [&] { user.ShowHost(host, false); }, [&] { user.ShowHost(host, true); }},
                 {"the simple view", [&] { open.Press(u"EditButton"); }, [&] { open.Press(u"EditButton"); }}};
    for (const auto& [way, leave, comeBack] : cases) {
        SCOPED_TRACE(way);
        multiParameter.StartLearning(true);
        // Learning was started past the editor, so this signal makes the button show it.
        open.plugin.stateLoads.Raise();
        open.Tick();
        const auto& name = open.Find<YButton>(u"multiparam0");
        EXPECT_EQ(name.GetContent()->GetText(), u"REC");
        for (const double position : kGains) {
            // Each position is set and also reported as automation, as when somebody moves the
            // control. The multiparameter thus learns the range from 0.25 to 0.75.
            open.plugin.SetParameter(gain, position);
            open.plugin.SendAutomation(gain, position);
        }
        open.Tick();
        // Counted just before leaving, so the one change expected below can only come from the end
        // of learning.
        const int changes = open.host.changes;
        leave();
        open.Tick();
        EXPECT_FALSE(multiParameter.IsLearning());
        EXPECT_EQ(open.host.changes, changes + 1);
        // What was learned has to survive the end: at 0 the multiparameter puts the gain at the
        // lower end, 0.25.
        open.plugin.SetParameter(open.Index(u"MultiParameter 1"), 0);
        EXPECT_NEAR(open.Get(u"Output gain"), kGains[0], 1e-6);
        comeBack();
        open.Tick();
        EXPECT_NE(name.GetContent()->GetText(), u"REC");
    }
}

TEST_F(EditorTest, TheMetersTellTheHighestLevelsSinceTheLastReset) {
    WriteActivePresets();
    OpenPlugin open(*this);
    const auto getTexts = [&] {
        return std::array{GetReadout(open.Find(u"In")), GetReadout(open.Find(u"Side")), GetReadout(open.Find(u"Out"))};
    };
    Player player(open.plugin);
    player.PlayTone(100);
    open.Tick();
    // The tone peaks at 0.5, and 20 * log10(0.5) is -6.02. Nothing is fed to the side input. The
    // output depends on the effect, so it only has to be something other than silence.
    EXPECT_THAT(getTexts(), ElementsAre("-6.02", "silence", testing::Not("silence")));
    open.Press(u"Panic");
    // The zeros alone would not lower a highest level that is kept, so the readouts can only turn
    // to silence through the reset before them.
    player.Play(Sound(100 * kBlock));
    open.Tick();
    EXPECT_THAT(getTexts(), ElementsAre("silence", "silence", "silence"));
}

TEST_F(EditorTest, AnEffectMayShowWhatItTakesAway) {
    TestPlugin plugin;
    // Set before the view is made, so that the view finds it when it builds its columns.
    plugin.GetEffect().GetDescription().showsReductionMeter = true;
    TestWindow window;
    auto& view = window.AddChild<YActivePresetsView>(plugin);
    // A reduction to half the level reads as -6.02, like a level of 0.5.
    plugin.reductions.Measure(0, 0.5f, 512);
    view.FollowLevels();
    const auto& strip = view.GetChildren().back()->GetChildren();
    const auto column = std::ranges::find(strip, u"R", [](const auto& part) { return part->GetName(); });
    // Without this column the iterator would be at the end, and the line below would read through
    // it.
    ASSERT_NE(column, strip.end());
    EXPECT_EQ(GetReadout(**column), "-6.02");
}

TEST_F(EditorTest, ManyPresetsScroll) {
    YSize smallest;
    for (const int times : {1, 40}) {
        WriteActivePresets(times);
        OpenPlugin open(*this);
        const YSize size = open.Window().GetMinimalSize();
        if (times > 1) {
            // The first round, with 2 presets, only notes the size. With 80 the window must not
            // need more height, so the list has to scroll instead of growing.
            EXPECT_EQ(size.height, smallest.height);
        }
        smallest = size;
    }
}

// What is too long is cut off at its end, and shows nothing of a second line.
TEST_F(EditorTest, NamesOfPresetsStandOnOneLine) {
    const YString start = u"A voice that is very warm and has much air, for somebody who sings ";
    YXMLItem document(u"presets");
    // Entries 1 and 2 differ only behind the place where the line is cut off, entry 3 already in
    // its first letter.
    for (const YString& name : {YString(u"Bass"), start, start + u"alone", u"B" + start})
        document.AddSubItem(u"preset").SetAttribute(u"Name", name);
    Save(document);
    OpenPlugin open(*this);
    const auto& list = open.Find<YSelector>(u"Selector");
    // Collects the pixels of one entry from the window's image, borders included. The entry's
    // rectangle is relative to the list, so it is moved to the list's place in the window first.
    const auto getPicture = [&](int item) {
        const YRect rect = list.GetItemRect(item).MovedBy(list.GetWindowPosition());
        std::vector<YColor> picture;
        for (int y = rect.top; y <= rect.bottom; y++)
            for (int x = rect.left; x <= rect.right; x++)
                picture.push_back(open.Window().GetWindowRecord().image.GetRow(y)[x]);
        return picture;
    };
    EXPECT_TRUE(getPicture(1) == getPicture(2));
    // Shows that the pictures can differ at all. Otherwise the line above would also pass if no
    // text were drawn.
    EXPECT_FALSE(getPicture(1) == getPicture(3));
}

TEST_F(EditorTest, NamedMultiparametersStandInTheirGroups) {
    TestPlugin plugin;
    const char16_t* const names[][2] = {{u"First", u"B"}, {u"Second", u"a"}, {u"Third", u"b"}, {u"*Hidden", u"a"}};
    // The table needs a row for each multiparameter, as the loop runs to their count and not to
    // the end of the table.
    for (int i = 0; i < YMultiParameters::kCount; i++)
        plugin.multiParameters[i].Edit([&](YMultiParameterSettings& settings) {
            settings.name = YString(std::u16string_view(names[i][0]));
            settings.group = YString(std::u16string_view(names[i][1]));
        });
    TestWindow window;
    auto& controls = window.AddChild<YUserControls>(plugin);
    controls.Actualise();
    std::vector<std::string> shown;
    for (const auto& group : controls.GetChildren())
        for (const auto& place : group->GetChildren())
            shown.push_back((group->GetName() + u":" + place->GetName()).ToUtf8());
    // Groups are sorted and joined without regard to case: "b" goes into "B", which keeps the
    // spelling that came first, and "a" stands before it. A name that begins with an asterisk is
    // left out.
    EXPECT_THAT(shown, ElementsAre("a:Second", "B:First", "B:Third"));
    // The hidden one has no control either, so whoever asks for it must be ready to get none.
    EXPECT_FALSE(controls.GetControl(3));
}
