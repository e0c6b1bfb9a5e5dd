/*
 * Tests the pad that blends four states, from the drag across it to the question whether the blend
 * is to be kept as state 4. The fixture gives the states different thresholds and remembers them
 * as text, so a test can tell which state sounds and whether a stored one was damaged. DragToD()
 * needs the pad's window to be open and leaves the blend on state 3 with that window still open,
 * ready for "Ok", "Cancel" or an interruption.
 */
#include <gmock/gmock.h>

#include "adapter_editor/EditorWindowsFixture.h"

using testing::Contains;
using testing::IsEmpty;

namespace {

struct MorphTest : testing::Test, EditorWindowsFixture {
    MorphTest() {
        // Thresholds become 0.2, 0.3, 0.4 and 0.5 for states 0 to 3. Counting down leaves state 0
        // selected, which is where the pad's handle then starts.
        for (int state = 3; state >= 0; state--) {
            plugin.SelectState(state);
            plugin.SetParameter(threshold, 0.2 + 0.1 * state);
            open.Tick();
        }
        // State 0 is still being edited, so its present settings are stored before the states are
        // read as text.
        plugin.KeepCurrentState();
        for (int state = 0; state < 4; state++)
            states.push_back(ToText(plugin.GetState(state)));
        open.Click(open.Find(u"Morph"));
    }
    // From the corner of "A", where the handle is, to that of "D".
    void DragToD() {
        open.host.edits.clear();
        open.host.values.clear();
        YControl& pad = Find(u"Pad");
        const YPoint corner = pad.GetScreenOrigin();
        user.MoveTo({corner.x + 10, corner.y + 10});
        user.Press();
        open.Tick();
        EXPECT_THAT(open.host.edits, Contains(threshold));
        user.MoveTo({corner.x + pad.GetSize().width / 2, corner.y + pad.GetSize().height / 2});
        open.Tick();
        for (const auto& [index, positions] : open.host.values)
            EXPECT_NEAR(positions.back(), plugin.GetParameter(index), 1e-6) << plugin.GetParameterID(index);
        // Fifty pixels beyond the corner: the handle must stop at the edge, where state 3 counts
        // alone and the threshold is 0.5.
        user.MoveTo({corner.x + pad.GetSize().width + 50, corner.y + pad.GetSize().height + 50});
        open.Tick();
        EXPECT_NEAR(plugin.GetParameter(threshold), 0.5, 2e-5);
        EXPECT_THAT(open.host.edits, testing::Not(Contains(-threshold)));
        user.Release();
        open.Tick();
        EXPECT_THAT(open.host.edits, Contains(-threshold));
    }

    const int threshold = plugin.FindParameterIndex(u"Processor 1 - Threshold");
    std::vector<std::string> states;
};

}  // namespace

TEST_F(MorphTest, TheBlendBecomesStateEWhenTheUserWantsIt) {
    for (const bool isWanted : {true, false}) {
        DragToD();
        open.Click(Find(u"okbutton"));
        ASSERT_TRUE(open.Window().IsBlocked());  // by the question
        const int told = open.host.changes;
        // Tab moves on to the other answer, so Enter then declines. The sound stays at the blend
        // either way; what differs is whether it becomes state 4.
        if (!isWanted)
            user.Key(native::kTab);
        user.Key(native::kEnter);
        open.Tick();
        open.Tick();
        EXPECT_EQ(open.host.changes > told, isWanted) << "the project is to be saved again";
        ASSERT_FALSE(open.Window().IsBlocked());
        EXPECT_EQ(plugin.GetCurrentState(), isWanted ? 4 : 0);
        EXPECT_NEAR(plugin.GetParameter(threshold), 0.5, 2e-5);
        for (int state = 0; state < 4; state++)
            EXPECT_EQ(ToText(plugin.GetState(state)), states[state]) << state;
        if (isWanted) {
            plugin.SelectState(0);
            open.Tick();
            open.Click(open.Find(u"Morph"));
        }
    }
}

TEST_F(MorphTest, AProgramChangeMeanwhileDestroysNoState) {
    const auto selectB = [this] {
        plugin.ProcessProgramChange(0, 0, 0, 1);
        open.Tick();
    };
    selectB();
    DragToD();
    selectB();
    open.Click(Find(u"okbutton"));
    // The third program change, after one before the drag and one during it. None of them may
    // divert the blend into state 1 or overwrite a stored state.
    selectB();  // below the question
    user.Key(native::kEnter);
    open.Tick();
    EXPECT_EQ(plugin.GetCurrentState(), 4);
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.5, 2e-5);
    for (int state = 0; state < 4; state++)
        EXPECT_EQ(ToText(plugin.GetState(state)), states[state]) << state;
    selectB();
    EXPECT_EQ(plugin.GetCurrentState(), 1);
}

// Neither by "Ok" nor by the answer to the question that follows.
TEST_F(MorphTest, AProjectThatIsLoadedMeanwhileKeepsItsStates) {
    // Saved with state 1 current, while the blend starts from state 0, so the text comparison also
    // shows whether the loaded choice of state survives.
    plugin.SelectState(1);
    const YXMLItem project = plugin.Save();
    plugin.SelectState(0);
    for (const bool isAsked : {false, true}) {
        DragToD();
        if (isAsked)
            open.Click(Find(u"okbutton"));
        plugin.Load(project);
        open.Tick();
        if (isAsked)
            user.Key(native::kEnter);
        else
            open.Click(Find(u"okbutton"));
        open.Tick();
        ASSERT_FALSE(open.Window().IsBlocked());
        EXPECT_EQ(ToText(plugin.Save()), ToText(project)) << isAsked;
        plugin.SelectState(0);
        open.Tick();
        open.Click(open.Find(u"Morph"));
    }
    // A drag after the load blends the states that have just arrived, so the question must come
    // again and "yes" must work as usual.
    DragToD();
    plugin.Load(project);
    open.Tick();
    DragToD();
    open.Click(Find(u"okbutton"));
    EXPECT_TRUE(open.Window().IsBlocked()) << "this is a blend of the new states";
    user.Key(native::kEnter);
    open.Tick();
    EXPECT_EQ(plugin.GetCurrentState(), 4);
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.5, 2e-5);
    for (int state = 0; state < 4; state++) {
        YXMLItem now = plugin.GetState(state);
        // The element's name may differ after a load, so it is made equal and the comparison
        // concerns the contents.
        now.SetName(u"settings");
        EXPECT_EQ(ToText(now), states[state]) << state;
    }
}

// Audacity 3 does so with each "Play": first a document, then the sliders.
TEST_F(MorphTest, ABlendIsOneWhenTheHostLoadsItOnceMore) {
    const YXMLItem project = plugin.Save();
    const auto loadOnceMore = [&] {
        std::vector<float> positions;
        // The positions are read before the load and kept as float, as a host may hold them. That
        // rounding is one reason for the tolerance of 2e-5 below.
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            positions.push_back(static_cast<float>(plugin.GetParameter(i)));
        plugin.Load(project);
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            plugin.SetParameter(i, positions[i]);
        open.Tick();
    };
    loadOnceMore();
    DragToD();
    loadOnceMore();
    DragToD();
    open.Click(Find(u"cancelbutton"));
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.2, 2e-5);
    open.Click(open.Find(u"Morph"));
    DragToD();
    loadOnceMore();
    open.Click(Find(u"okbutton"));
    ASSERT_TRUE(open.Window().IsBlocked());  // by the question
    user.Key(native::kEnter);
    open.Tick();
    EXPECT_EQ(plugin.GetCurrentState(), 4);
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.5, 2e-5);
    plugin.SelectState(0);
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.2, 2e-5);
}

TEST_F(MorphTest, APressOnALetterMeansThatStateAlone) {
    constexpr int kLetter = 16;
    const YControl& pad = Find(u"Pad");
    const YPoint corner = pad.GetScreenOrigin();
    // State 3 comes first because the handle already rests at state 0, where a press that did
    // nothing would pass unnoticed.
    for (const int state : {3, 0, 1, 2})
        for (const int inside : {0, 6, kLetter - 1})
            for (const int tremor : {0, 2}) {
                // Odd states lie on the right and states 2 and 3 at the bottom. On a pad 200
                // pixels wide, state 1 with inside 6 is pressed at x = 193.
                const int x = state % 2 ? pad.GetSize().width - 1 - inside : inside;
                const int y = state / 2 ? pad.GetSize().height - 1 - inside : inside;
                user.MoveTo({corner.x + x, corner.y + y});
                user.Press();
                user.MoveTo({corner.x + x - tremor, corner.y + y + tremor});
                user.Release();
                open.Tick();
                // Much stricter than the 2e-5 elsewhere: a press on a letter, even with a tremor
                // of two pixels, must give the state itself and not a blend close to it.
                EXPECT_NEAR(plugin.GetParameter(threshold), 0.2 + 0.1 * state, 1e-9)
                    << state << " " << inside << " " << tremor;
            }
}

TEST_F(MorphTest, WhoOnlyLooksAtItChangesNothing) {
    const int told = open.host.changes;
    for (const YString& button : {YString(u"cancelbutton"), YString(u"okbutton")}) {
        open.Click(Find(button));
        open.Tick();
        EXPECT_FALSE(open.Window().IsBlocked()) << "there is no blend that needs a state";
        EXPECT_EQ(open.host.changes, told) << "the project is as it was saved";
        open.Click(open.Find(u"Morph"));
    }
}

TEST_F(MorphTest, CancelAndAClosedEditorBringEverythingBack) {
    DragToD();
    open.Click(Find(u"cancelbutton"));
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.2, 2e-5);
    EXPECT_NEAR(open.host.values[threshold].back(), 0.2, 2e-5);
    open.Click(open.Find(u"Morph"));
    DragToD();
    // Detaching with the blend still open has to restore the old settings just as "Cancel" does,
    // without a tick to help.
    open.Editor().Detach();
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.2, 2e-5);
}
