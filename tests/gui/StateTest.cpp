/*
 * Checks that windows store their place and the state of their controls when they close, and take
 * both up when they open again. Tests close a window or write a state file themselves, then open a
 * window of the same name and compare what the simulated desktop reports. The state folder has to
 * be set before a window opens, since the files are looked for there. The remaining tests call
 * SaveState and RestoreState directly, or count the files that closing leaves behind.
 */
#include "controls/YEdit.h"
#include "gui/TestDesktop.h"
#include "support/TestFolder.h"

namespace {

// The folder is a member, so it exists by the time the constructor's body hands its path to the
// desktop. Every test gets a new fixture and so starts without any stored state.
struct StateTest : testing::Test, TestDesktop {
    StateTest() { windows.stateFolder = YString(folder / ""); }

    // Reads the rectangle while the window is still open and returns it after closing. Closing
    // stores the state again, so a test that wrote the file by hand has to write it anew before
    // the next call.
    YRect OpenAndClose() {
        TestWindow window(nullptr, u"Presets");
        window.ShowWindow();
        const YRect rect = system.GetRect(window);
        window.CloseTree();
        return rect;
    }

    TestFolder folder;
};

}  // namespace

TEST_F(StateTest, WindowsComeBackWhereTheyWere) {
    {
        TestWindow window(nullptr, u"Presets");
        window.ShowWindow();
        // The right and bottom edges belong to the rectangle: 500 to 899 is a width of 400, 300 to
        // 599 a height of 300.
        window.SetWindowRect({500, 300, 899, 599});
        window.CloseTree();
    }
    EXPECT_TRUE(std::filesystem::exists(folder / "Presets.winstate"));
    EXPECT_EQ(OpenAndClose(), (YRect{500, 300, 899, 599}));
}

// The stored place is relative to the owner. Moved to (200, 300) over the first editor at (0,
// 100), the window lies (200, 200) from its corner, so over the second editor at (900, 150) it
// opens at (1100, 350).
TEST_F(StateTest, WindowsOpenOverTheirOwnEditor) {
    TestWindow first, second;
    const auto showAt = [](TestWindow& window, int x, int y) {
        window.ShowWindow();
        window.SetWindowRect(YRect::At({x, y}, 800, 600));
    };
    showAt(first, 0, 100);
    showAt(second, 900, 150);
    const auto open = [&](TestWindow& owner, std::optional<YPoint> movedTo) {
        TestWindow window(&owner, u"Presets");
        window.ShowWindow();
        // Taken before the move below, so the result tells what the former closing stored, not
        // where this call leaves the window.
        const YPoint place = system.GetRect(window).TopLeft();
        if (movedTo)
            window.SetWindowPosition(*movedTo);
        window.CloseTree();
        return place;
    };
    open(first, YPoint{200, 300});
    EXPECT_EQ(open(first, {}), (YPoint{200, 300}));
    EXPECT_EQ(open(second, {}), (YPoint{1100, 350}));
    // Still answers the old place, but stores the new distance: (1000, 200) less (900, 150) is
    // (100, 50). Over the first editor that makes (100, 150) in the next line.
    EXPECT_EQ(open(second, YPoint{1000, 200}), (YPoint{1100, 350}));
    EXPECT_EQ(open(first, {}), (YPoint{100, 150}));
}

// Beside a wide screen stands a smaller one. Nobody moves the window, so it finds the middle of its editor each time.
TEST(State, WindowsOpenOverTheMiddleOfTheirEditor) {
    const TestFolder folder;
    // Here the right and bottom edges are exclusive, unlike those of YRect. The first screen's
    // work area is 40 rows lower than the screen itself; the second screen can be used as a whole.
    TestDesktop desk(std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{
        {{0, 0, 1920, 1080}, {0, 0, 1920, 1040}}, {{1920, 0, 3200, 1024}, {1920, 0, 3200, 1024}}}));
    desk.windows.stateFolder = YString(folder / "");
    const struct {
        const char* editor;
        // The window is 600 x 300 and the editors are 800 x 600, so the middle lies (100, 150)
        // from the editor's corner. For the first case that is (1400, 1050), which is pulled back
        // to 1920 - 600 = 1320 and 1040 - 300 = 740. The editor on both screens has 480 of its 800
        // columns on the second, so the window goes there and starts at 1920 instead of 1700.
        YRect rect;
        YPoint place;
    } cases[] = {
        {"beyond the corner", {1300, 900, 2099, 1499}, {1320, 740}},
        {"in the middle", {200, 100, 999, 699}, {300, 250}},
        {"on both screens", {1600, 300, 2399, 899}, {1920, 450}},
        {"on the second one", {2380, 300, 3179, 899}, {2480, 450}},
        {"beyond the left edge", {-500, -60, 299, 539}, {0, 90}},
    };
    // A named window finds the file of the case before it. As it was not moved, that file must not
    // keep it from being centred over the new rectangle.
    for (const bool isNamed : {true, false})
        for (const auto& [editor, rect, place] : cases) {
            TestWindow owner;
            owner.ShowWindow();
            owner.SetWindowRect(rect);
            TestWindow window(&owner, isNamed ? u"Presets" : YString());
            window.SetWindowRect(YRect::At({0, 0}, 600, 300));
            window.GetWindowOptions().centred = true;
            // The right screen must be known before the window is shown, as its place is worked
            // out from that work area.
            EXPECT_EQ(window.GetScreenWorkArea(), owner.GetScreenWorkArea()) << editor;
            window.ShowWindow();
            EXPECT_EQ(desk.system.GetRect(window), YRect::At(place, 600, 300)) << editor;
            window.CloseTree();
        }
}

TEST(State, LargeWindowsComeBackOnTheScreenOfTheirEditor) {
    const TestFolder folder;
    TestDesktop desk(std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{
        {{0, 0, 1920, 1080}, {0, 0, 1920, 1040}}, {{1920, 0, 3200, 1024}, {1920, 0, 3200, 1024}}}));
    desk.windows.stateFolder = YString(folder / "");
    TestWindow owner;
    owner.ShowWindow();
    owner.SetWindowRect({2100, 200, 2899, 799});
    // The first round maximizes the window and stores that; the second must open maximized without
    // being told, and on the editor's screen rather than the first one.
    for (int opened = 1; opened <= 2; opened++) {
        TestWindow window(&owner, u"Presets");
        window.GetWindowOptions().centred = true;
        window.ShowWindow();
        if (opened == 1)
            window.Maximize();
        EXPECT_EQ(desk.system.GetRect(window), (YRect{1920, 0, 3199, 1023})) << opened;
        if (opened == 2) {
            window.Restore();
            const YRect rect = desk.system.GetRect(window);
            // Left plus right is twice the middle, so this compares the centres without knowing
            // the restored size. The tolerance of 1 allows for sizes that can't be halved evenly.
            EXPECT_NEAR(rect.left + rect.right, 2100 + 2899, 1);
            EXPECT_NEAR(rect.top + rect.bottom, 200 + 799, 1);
        }
        window.CloseTree();
    }
}

// A window partly outside is moved in and, if too large, cut to the work area of 1920 x 1040: 1800
// with a width of 300 becomes 1620. A place wholly off the screen, a number too large or a missing
// position drops the stored rectangle altogether, size included, and gives the usual {100, 50,
// 399, 249}. The scales are in thousandths: a width of 800 stored at 2000 is 400 here, thus 10 to
// 409.
TEST_F(StateTest, SavedPlacesArePulledIntoTheScreen) {
    const struct {
        const char* attributes;
        YRect rect;
    } cases[] = {
        {R"(windowposx="1800" windowposy="900" windowsizex="300" windowsizey="200")", {1620, 840, 1919, 1039}},
        {R"(windowposx="-50" windowposy="-9" windowsizex="300" windowsizey="200")", {0, 0, 299, 199}},
        {R"(windowposx="10" windowposy="20" windowsizex="3000" windowsizey="200")", {0, 20, 1919, 219}},
        {R"(windowposx="9000" windowposy="20" windowsizex="300" windowsizey="200")", {100, 50, 399, 249}},
        {R"(windowposx="10" windowposy="20" windowsizex="9223372036854775807" windowsizey="200")", {100, 50, 399, 249}},
        {R"(windowsizex="500" windowsizey="500")", {100, 50, 399, 249}},
        {R"(windowposx="10" windowposy="20" windowsizex="800" windowsizey="300" windowscalex="2000" windowscaley="1000")",
         {10, 20, 409, 319}},
        {R"(maximized="1" windowposx="10")", {0, 0, 1919, 1039}},
    };
    for (const auto& [attributes, rect] : cases) {
        folder.WriteFile("Presets.winstate", std::string("<ControlState ") + attributes + "/>");
        EXPECT_EQ(OpenAndClose(), rect) << attributes;
    }
    // A size of zero or less still leaves a usable position, so only the size is replaced, by the
    // smallest one the window allows.
    folder.WriteFile("Presets.winstate",
                     R"(<ControlState windowposx="10" windowposy="20" windowsizex="0" windowsizey="-5"/>)");
    TestWindow window(nullptr, u"Presets");
    window.ShowWindow();
    EXPECT_EQ(window.GetSize(), window.GetMinimalSize());
}

TEST_F(StateTest, DamagedFilesLeaveAUsableWindow) {
    // The contents run from an empty file to tags closed in the wrong order. Each must lead to the
    // same rectangle as a file without a position.
    for (const std::string content : {"", "<ControlState", "\xFF\xFE\x01", "<a><b></a>", "plain"}) {
        folder.WriteFile("Presets.winstate", content);
        EXPECT_EQ(OpenAndClose(), (YRect{100, 50, 399, 249})) << content;
    }
}

TEST_F(StateTest, ControlsFindTheirOwnState) {
    const auto build = [](TestWindow& window) {
        std::vector<YControl*> panels;
        // The two panels without a name can only be told apart by something other than their
        // names, and the third name holds characters that have a meaning in XML.
        for (const auto& name : {YString(u"Same"), YString(), YString(u"<>()~"), YString(), YString(u"Unsaved")}) {
            panels.push_back(&window.AddChild<YControl>(name));
            panels.back()->SetCollapsable(true);
        }
        // The last panel opts out, so its collapsed state must be lost although it is set below.
        panels.back()->options.savesState = false;
        return panels;
    };
    {
        TestWindow window(nullptr, u"a/../b");
        const auto panels = build(window);
        window.ShowWindow();
        panels[2]->SetCollapsed(true);
        panels[3]->SetCollapsed(true);
        panels[4]->SetCollapsed(true);
        window.CloseTree();
    }
    // The window's name contains a way up out of the folder. Exactly one file inside shows that
    // the name was not followed as a path.
    EXPECT_EQ(folder.CountFiles(), 1) << "inside the folder";
    TestWindow window(nullptr, u"a/../b");
    const auto panels = build(window);
    window.ShowWindow();
    std::string collapsed;
    for (const YControl* panel : panels)
        collapsed += panel->IsCollapsed() ? '1' : '0';
    // One digit for each panel, in order: the third and fourth come back collapsed, the fifth was
    // not saved.
    EXPECT_EQ(collapsed, "00110");
}

// Changes the list of children while it is being restored. Of the four controls, the handler
// deletes two and adds sixteen, which leaves 18, or kCount - 2.
TEST_F(StateTest, AddAndDeleteNeighboursWhenOneIsRestored) {
    constexpr int kCount = 20;
    const auto add = [](YControl& window, int i) -> YEdit& {
        return window.AddChild<YEdit>(YFormat(u"Edit{0}", i), u"new", false);
    };
    YXMLItem state;
    TestWindow before, after;
    for (int i = 0; i < kCount; i++)
        add(before, i).SetText(YString::FromInteger(i));
    before.SaveState(state);

    for (int i = 0; i < 4; i++)
        add(after, i);
    const auto children = [&] { return after.GetChildren(); };
    // Fetched before restoring, because the handler changes the list and positions in it no longer
    // mean the same controls.
    YControl &first = *children()[0], &last = *children()[3];
    children()[1]->onRestored.AddHandler(&after, [&](const YOnNotifyParams&) {
        after.DeleteChild(first);
        after.DeleteChild(last);
        for (int i = 4; i < kCount; i++)
            add(after, i);
    });
    after.RestoreState(state);
    ASSERT_EQ(children().size(), kCount - 2u);
    // The saved text of each control is its number, so the name can be rebuilt from it. A control
    // that was skipped would still say "new" and give "Editnew"; this covers those added during
    // the restoring as well.
    for (const auto& child : children())
        EXPECT_EQ(YFormat(u"Edit{0}", static_cast<YEdit&>(*child).GetText()), child->GetName());
}

TEST_F(StateTest, SomeWindowsSaveNothing) {
    const struct {
        const char* why;
        YString name;
        std::function<void(YWindowOptions&)> set;
        int result;
        bool saves;
    } cases[] = {
        {"no name", {}, [](auto&) {}, 1, false},
        {"switched off", u"Off", [](auto& options) { options.savesFile = false; }, 1, false},
        {"cancelled", u"Files", [](auto& options) { options.savesOnlyAccepted = true; }, 2, false},
        {"accepted", u"Files", [](auto& options) { options.savesOnlyAccepted = true; }, 1, true},
    };
    for (const auto& [why, name, set, result, saves] : cases) {
        TestWindow window(nullptr, name);
        set(window.GetWindowOptions());
        window.ShowModeless();
        window.CloseWindow(result);
        // The flag compares as a number: no file for false, one for true.
        EXPECT_EQ(folder.CountFiles(), saves) << why;
    }
}

// The first round closes the window and stores the choice; the second destroys it while open. By
// the time a base class destructor runs, the override of SaveState is out of reach, so saving
// there would write a file without the choice.
TEST_F(StateTest, AWindowThatIsDeletedWhileOpenKeepsWhatItSaved) {
    struct Chooser : TestWindow {
        using TestWindow::TestWindow;
        bool SaveState(YXMLItem& item) const override {
            TestWindow::SaveState(item);
            item.SetAttributeInt(u"choice", 7);
            return true;
        }
        void RestoreState(const YXMLItem& item) override { choice = item.GetAttributeInt(u"choice"); }
        int64_t choice = 0;
    };
    for (const bool isClosed : {true, false}) {
        Chooser window(nullptr, u"Chooser");
        window.ShowWindow();
        if (isClosed)
            window.CloseAll();
    }
    Chooser window(nullptr, u"Chooser");
    window.ShowWindow();
    EXPECT_EQ(window.choice, 7);
}
