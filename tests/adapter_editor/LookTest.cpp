/*
 * Checks the look of the editor by counting pixels that differ between two pictures of the same
 * window. A test keeps a copy of the picture, changes the focus, the style or a parameter, lets a
 * tick repaint, and compares. Thresholds leave room for small differences, except where the old
 * picture must return exactly.
 */
#include <set>

#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/StyledEditor.h"
#include "lists/YListBox.h"

namespace {

struct Look : testing::Test, StyledEditor {
    // How many pixels of a part look clearly different.
    static int CountChanges(const YBitmap& before, const YBitmap& after, const YRect& part) {
        constexpr int kClear = 25;
        int changes = 0;
        for (int y = part.top; y <= part.bottom; y++)
            for (int x = part.left; x <= part.right; x++) {
                const YColor a = before.GetRow(y)[x], b = after.GetRow(y)[x];
                // The channel that differs most decides, and the comparison adds 0 or 1. A pixel
                // whose red differs by 26 counts; one whose three channels differ by 20 each does
                // not.
                changes += std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)}) >
                           kClear;
            }
        return changes;
    }
    const YBitmap& GetPicture() { return Window().GetWindowRecord().image; }
};

}  // namespace

TEST_F(Look, ShowsWhereTheKeyboardIs) {
    user->Click({530, 570});  // where no control is
    Tick();
    std::set<const YControl*> seen;
    // GetPicture() refers to the live image, so a copy is needed to have something to compare with
    // after the repaint. The loop ends when Tab arrives at a control it has already visited.
    for (YBitmap before = GetPicture();; before = GetPicture()) {
        user->Key(native::kTab);
        Tick();
        const YControl* focused = Window().GetWindowRecord().focused;
        ASSERT_TRUE(focused);
        if (!seen.insert(focused).second)
            break;
        const YPoint corner = focused->GetWindowPosition();
        const YRect place = YRect::At(corner, focused->GetSize().width, focused->GetSize().height);
        EXPECT_GT(CountChanges(before, GetPicture(), place), 30) << focused->GetName();
    }
    EXPECT_GT(seen.size(), 30u);
}

TEST_F(Look, TakesEachColourOfTheStyle) {
    YStyle& style = windows.GetDefaultStyle();
    YXMLItem usual;
    style.StoreConfiguration(usual);
    const YBitmap before = GetPicture();
    for (int i = 0; i < 4; i++) {
        // Starts from the usual configuration each time, so a single colour differs and a colour
        // that is used nowhere cannot hide behind the one before.
        YXMLItem look(usual);
        look.SetAttribute(YFormat(u"maincolor{0}", i), u"FF0000FF");
        style.ApplyConfiguration(look);
        style.LoadDefinition(windows);
        dynamic_cast<YAudioPlugin::YEditor&>(Window()).RecreateEditor();
        Tick();
        EXPECT_GT(CountChanges(before, GetPicture(), before.GetBounds()), 2000) << i;
    }
}

// An automation that plays answers a click at once.
TEST_F(Look, TicksWhatTheHostHasSwitchedAfterAHand) {
    YShowControllerEditor(Window(), plugin);
    Tick();
    YControl& window = *Window().GetWindowRecord().owned.back();
    auto& list = dynamic_cast<YListBoxBase&>(*FindControl(window, u"NoteControllers"));
    const int enabled = plugin.FindParameterIndex(u"Note controller 3 Enabled");
    const YRect place = YRect::At(list.GetWindowPosition(), list.GetSize().width, list.GetSize().height);
    // Selected before the picture is taken, so that the highlight of the row is in both pictures
    // and the check mark alone makes the difference.
    list.SetSelected(2, true);
    Tick();
    const YBitmap off = window.GetWindowRecord().image;
    for (const int ticksBetween : {0, 1, 3}) {
        // Row 2 is "Note controller 3", since rows count from 0. The host switches it off 0, 1 or
        // 3 ticks after the hand, and a single tick must then suffice to show it.
        list.SetItemCheck(2, YCheckBoxState::On, true);
        plugin.GetEditor()->RunTurn();
        EXPECT_GT(CountChanges(off, window.GetWindowRecord().image, place), 5);
        for (int i = 0; i < ticksBetween; i++)
            Tick();
        plugin.SetParameter(enabled, 0);
        Tick();
        EXPECT_EQ(CountChanges(off, window.GetWindowRecord().image, place), 0) << ticksBetween;
    }
}
