/*
 * Drives menus, a menu bar and the popups of an embedded editor on an X display, with the mouse
 * and keys of a second program. That program, user, sends input to the server, and the windows
 * under test see it only once Pump has fetched and handled their messages. So a step sends input
 * and then waits with PumpUntil for what should follow. Rest comes before a click, because a press
 * made too early does not count. The whole suite runs twice, once per value of the parameter.
 */
#include "controls/YEdit.h"
#include "controls/YLayoutSide.h"
#include "controls/YSwitcher.h"
#include "gui/TestDesktop.h"
#include "io/YValueChoice.h"
#include "io/YValueNumber.h"
#include "lists/YMenuBar.h"
#include "support/WaitUntil.h"
#include "support/XServer.h"
#include "window/XProgram.h"

// An open menu holds the pointer and the keys of the whole display. Without and with a window manager.

namespace {

// Of the keyboard of the display.
constexpr int kEscapeCode = 9, kEnterCode = 36, kUpCode = 111, kLeftCode = 113, kRightCode = 114, kDownCode = 116;

struct MenusOnDisplay : testing::TestWithParam<bool> {
    // Both windows are initialized after server, windows and user, whatever stands here, because
    // members follow the order of their declaration.
    MenusOnDisplay() : window(std::make_unique<TestWindow>()), other(std::make_unique<TestWindow>()) {
        other->SetWindowRect(YRect::At({800, 100}, 300, 200));
        for (TestWindow* opened : {other.get(), window.get()}) {
            opened->Open();
            // Waits until the window has painted: the pixel 50 to the right of its origin, at
            // height 200, is no longer 0. For the other window that is (850, 200), inside its
            // rectangle.
            PumpUntil([&] { return user.ColorAt(opened->GetScreenOrigin().x + 50, 200) != 0; });
        }
        button = &window->AddButton(u"below", YRect::At({20, 100}, 50, 20));
        button->onClick.AddHandler(window.get(), [this](const YOnClickParams&) { clicks++; });
        // Belongs to the user's connection, so to our windows it is a foreign one. It spans x 1200
        // to 1500 and y 100 to 300, and the presses at (1300, 200) land in it.
        const xcb_window_t mixer = user.MakeWindow({1200, 100, 1500, 300}, XCB_NONE, GetParam());
        user.connection.SetText(mixer, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, "Mixer");
        user.Sync();
    }
    void Pump() {
        windows.GetSystem().GetCursorPosition();  // the server has sent what it has for us when it answers
        windows.GetSystem().ProcessPendingMessages();
    }
    // Pumps between the looks at the condition, since nothing else handles messages while a test
    // waits. The answer has to be checked by the caller.
    bool PumpUntil(const std::function<bool()>& done) {
        return test::WaitUntil(done, [this] { Pump(); });
    }
    // No press counts before, and the window manager has moved the keys.
    void Rest() {
        EXPECT_TRUE(PumpUntil([&] { return windows.IsClickGuardOver(); }));
        EXPECT_TRUE(PumpUntil(user.AskManager()));
        Pump();
    }
    // Shows the menu modeless, so the call returns while the menu is open and the test can go on
    // sending input and pumping.
    void Open(YMenu& menu) {
        Rest();
        user.MoveTo(600, 500);
        menu.ShowModeless();
        EXPECT_TRUE(PumpUntil([&] { return menu.IsWindowVisible(); }));
    }
    // Only sends the click and makes sure that the server has it. Our windows react when the
    // caller pumps next.
    void Click(YPoint place) {
        Rest();
        user.MoveTo(place.x, place.y);
        user.Press();
        user.Release();
        user.Sync();
    }
    // The id of a row equals its index, 0 to 2, so GetChosenId tells directly which row was taken.
    std::unique_ptr<YMenu> MakeMenu() {
        auto menu = std::make_unique<YMenu>(window.get());
        for (int i = 0; i < 3; i++)
            menu->Add(YString::FromInteger(i), std::nullopt, i);
        return menu;
    }

    // The server comes first since the connections below need it, and so it is also the last to
    // go. The test windows are destroyed before the window system they live in.
    test::XServer server{GetParam()};
    YWindows windows{std::make_unique<YWindowSystemNative>(), std::make_unique<PlainStyle>()};
    native::XProgram user;
    std::unique_ptr<TestWindow> window, other;
    YButton* button;
    int clicks = 0;
};

}  // namespace

TEST_P(MenusOnDisplay, APressElsewhereEndsThemAndDoesNothingElse) {
    auto& bar = window->AddChild<YMenuBar>(u"bar");
    bar.Add(YContentDataRef::FromText(u"File"), MakeMenu());
    window->AddLayout<YLayoutTop>().Add(bar);
    window->InvalidateMinimalSizes();
    const auto menu = MakeMenu();
    // Row 2 owns the sub-menu, so the reference taken next holds as long as the menu does.
    menu->GetItemAt(2).SetSubmenu(MakeMenu());
    YMenu& submenu = *menu->GetItemAt(2).GetSubmenu();

    const YPoint below = button->GetScreenOrigin() + YPoint{5, 5};
    const struct {
        const char* where;
        YPoint place;
    } places[] = {{"the window below", below},
                  {"another window of ours", {900, 200}},
                  {"the host's mixer", {1300, 200}},
                  {"the bare desktop", {1700, 900}}};
    // Each place is pressed three times: over a plain menu, over a menu with its sub-menu open,
    // and over a menu of the bar. The same menu is shown again each time, so it must also come
    // back properly after being ended.
    for (const auto& [where, place] : places) {
        Open(*menu);
        Click(place);
        EXPECT_TRUE(PumpUntil([&] { return !menu->IsWindowVisible(); })) << where;

        Open(*menu);
        const YPoint last = menu->GetScreenOrigin() + menu->GetItemRect(2).TopLeft();
        // Resting on the row is enough to open its sub-menu; no press is needed.
        user.MoveTo(last.x + 5, last.y + 5);
        EXPECT_TRUE(PumpUntil([&] { return submenu.IsWindowVisible(); })) << where;
        Click(place);
        EXPECT_TRUE(PumpUntil([&] { return !menu->IsWindowVisible() && !submenu.IsWindowVisible(); })) << where;

        Click(bar.GetScreenOrigin() + YPoint{10, 5});
        YMenu& barMenu = *bar.GetEntry(0).GetMenu();
        EXPECT_TRUE(PumpUntil([&] { return barMenu.IsWindowVisible(); })) << where;
        Click(place);
        EXPECT_TRUE(PumpUntil([&] { return !barMenu.IsWindowVisible(); })) << where << ", menu bar";
    }
    // Three of the presses fell on the button itself, and none may have come through. The click
    // after this shows that the button does count when no menu is open.
    EXPECT_EQ(clicks, 0);
    Click(below);
    EXPECT_TRUE(PumpUntil([&] { return clicks == 1; })) << "nothing holds the pointer any more";
}

TEST_P(MenusOnDisplay, AnswerClicksAndKeys) {
    const auto menu = MakeMenu();
    Open(*menu);
    Click(menu->GetScreenOrigin() + menu->GetItemRect(1).TopLeft() + YPoint{5, 5});
    EXPECT_TRUE(PumpUntil([&] { return !menu->IsWindowVisible(); }));
    EXPECT_EQ(menu->GetChosenId(), 1);

    Open(*menu);
    // Id 2 is expected, which differs from the 1 of the click before, so a stale answer would
    // show. Likewise Escape must put -1 in place of this 2.
    for (const int code : {kDownCode, kDownCode, kEnterCode}) {
        user.KeyDown(code);
        user.KeyUp(code);
    }
    EXPECT_TRUE(PumpUntil([&] { return !menu->IsWindowVisible(); }));
    EXPECT_EQ(menu->GetChosenId(), 2);
    Open(*menu);
    user.KeyDown(kEscapeCode);
    user.KeyUp(kEscapeCode);
    EXPECT_TRUE(PumpUntil([&] { return !menu->IsWindowVisible(); }));
    EXPECT_EQ(menu->GetChosenId(), -1);
}

// The window below hears of a move whenever a menu opens or closes over the pointer.
TEST_P(MenusOnDisplay, FollowTheKeysWhileTheMouseRests) {
    auto& bar = window->AddChild<YMenuBar>(u"bar");
    for (const char16_t* name : {u"File", u"Edit", u"View"})
        bar.Add(YContentDataRef::FromText(YString(std::u16string_view(name))), MakeMenu());
    window->AddLayout<YLayoutTop>().Add(bar);
    window->InvalidateMinimalSizes();
    // Rests after each key, so that the moves caused by menus opening and closing have been
    // handled before anything is checked. They must not take the selection back to the pointer.
    const auto press = [&](int code) {
        user.KeyDown(code);
        user.KeyUp(code);
        Rest();
    };
    Click(bar.GetScreenOrigin() + YPoint{10, 5});
    Rest();
    // Starts with the menu of entry 0 open. Escape closes the menu but leaves entry 1 active,
    // which is why Enter can open it again.
    for (const auto& [code, entry, isOpen] : {std::tuple(kRightCode, 1, true),
                                              {kRightCode, 2, true},
                                              {kLeftCode, 1, true},
                                              {kEscapeCode, 1, false},
                                              {kEnterCode, 1, true}}) {
        press(code);
        EXPECT_EQ(bar.GetActiveEntry(), entry) << code;
        EXPECT_EQ(bar.GetEntry(entry).GetMenu()->IsWindowVisible(), isOpen) << code;
    }
    // The pointer has stayed over entry 0 since the click, while the keys went to entry 1. One
    // pixel of real movement brings back entry 0.
    user.MoveBy(1, 0);
    EXPECT_TRUE(PumpUntil([&] { return bar.GetActiveEntry() == 0; })) << "the mouse leads again";
    press(kEscapeCode);

    const auto menu = MakeMenu();
    // Three levels: row 0 of the menu leads to inner, and row 1 of inner leads to innermost.
    menu->GetItemAt(0).SetSubmenu(MakeMenu());
    YMenu* const inner = menu->GetItemAt(0).GetSubmenu();
    inner->GetItemAt(1).SetSubmenu(MakeMenu());
    YMenu* const innermost = inner->GetItemAt(1).GetSubmenu();
    Open(*menu);
    const YPoint row = menu->GetScreenOrigin() + menu->GetItemRect(1).TopLeft();
    user.MoveTo(row.x + 5, row.y + 5);
    ASSERT_TRUE(PumpUntil([&] { return menu->GetSelected() == 1; }));
    // The pointer rests on row 1 throughout. Up goes to row 0 and already shows inner with its row
    // 0 chosen; Right then changes nothing visible, but the next Down moves within inner. Left
    // closes the deepest open menu and leaves the row in its parent chosen. Row 2 of inner has no
    // sub-menu, so only two menus are open there.
    const struct {
        int code;
        std::vector<std::pair<YMenu*, int>> open;  // with the rows that are chosen
    } steps[] = {{kUpCode, {{menu.get(), 0}, {inner, 0}}},
                 {kRightCode, {{menu.get(), 0}, {inner, 0}}},
                 {kDownCode, {{menu.get(), 0}, {inner, 1}, {innermost, 0}}},
                 {kRightCode, {{menu.get(), 0}, {inner, 1}, {innermost, 0}}},
                 {kDownCode, {{menu.get(), 0}, {inner, 1}, {innermost, 1}}},
                 {kLeftCode, {{menu.get(), 0}, {inner, 1}}},
                 {kDownCode, {{menu.get(), 0}, {inner, 2}}},
                 {kLeftCode, {{menu.get(), 0}}}};
    for (size_t i = 0; i < std::size(steps); i++) {
        press(steps[i].code);
        std::vector<std::pair<YMenu*, int>> open;
        for (YMenu* shown : {menu.get(), inner, innermost})
            if (shown->IsWindowVisible())
                open.emplace_back(shown, shown->GetSelected());
        EXPECT_EQ(open, steps[i].open) << "step " << i;
    }
    user.MoveBy(1, 0);
    EXPECT_TRUE(PumpUntil([&] { return menu->GetSelected() == 1; })) << "the mouse leads again";
}

// The editor stands in a window of another program, and controls open menus, tables and keys over it.
TEST_P(MenusOnDisplay, OfAnEditorEndWithAPressOnTheHost) {
    const xcb_window_t host = user.MakeWindow({100, 450, 800, 950}, XCB_NONE, GetParam());
    TestWindow editor;
    YStringList names;
    // Gives 30 names in three groups of ten; for i = 12 the name is "Family1 12".
    for (int i = 0; i < 30; i++)
        names.Add(YFormat(u"Family{0} {1}", i / 10, i));
    auto& few = editor.AddChild<YSwitcher>(u"few", std::make_unique<YValueNumber<int>>(5, 0, 9));
    auto& many = editor.AddChild<YSwitcher>(u"many", std::make_unique<YValueList>(3, names));
    auto& edit = editor.AddChild<YEdit>(u"edit", u"text");
    int top = 0;
    for (YControl* control : std::initializer_list<YControl*>{&few, &many, &edit}) {
        control->SetPosition({0, top});
        control->SetSize({150, 20});
        top += 30;
    }
    editor.SetNativeParent(host);
    editor.ShowWindow();
    // The host begins at height 450, so an origin below 400 means that the editor is not in it
    // yet. Places taken from the corner before that would be wrong.
    ASSERT_TRUE(PumpUntil([&] { return editor.GetScreenOrigin().y >= 400; }));
    Rest();
    const YPoint corner = editor.GetScreenOrigin();
    const auto isOpen = [&] {
        const YControl* popup = editor.FindShownDialog();
        return popup && popup->IsWindowVisible();
    };
    // The controls end at height 80, so 190 is clear of them. The host is 700 wide, so 690 is
    // still within it.
    const struct {
        const char* where;
        YPoint place;
    } places[] = {{"the editor", corner + YPoint{10, 190}},
                  {"the host", corner + YPoint{690, 10}},
                  {"the host's mixer", {1300, 200}},
                  {"the bare desktop", {1700, 900}}};
    for (const auto& [where, place] : places)
        for (YControl* control : std::initializer_list<YControl*>{&few, &many, &edit}) {
            const bool isEdit = control == &edit;
            if (isEdit && place != places[0].place)  // the host would take the keys, and so end the keyboard
                continue;
            // The edit answers near its right end, the switchers at x 20.
            Click(control->GetScreenOrigin() + YPoint{isEdit ? edit.GetSize().width - 5 : 20, 5});
            ASSERT_TRUE(PumpUntil(isOpen)) << control->GetName() << ", " << where;
            const YControl& popup = *editor.FindShownDialog();
            // The popup may cover the place, and a press there would be a choice and not a press
            // elsewhere. Such a pair is closed and passed over.
            if (popup.GetRect().MovedBy(popup.GetScreenOrigin()).Contains(place)) {
                editor.FindShownDialog()->CloseAll();
                continue;
            }
            Click(place);
            EXPECT_TRUE(PumpUntil([&] { return !isOpen(); })) << control->GetName() << ", " << where;
        }
    // The presses have ended the edit's popup without typing anything.
    EXPECT_EQ(edit.GetText(), u"text");
    editor.CloseAll();
    // Leaves the host before the editor is destroyed at the end of the test.
    editor.SetNativeParent(0);
}

// The parameter decides whether the server runs with a window manager, and is also handed to each
// window the user makes.
INSTANTIATE_TEST_SUITE_P(Displays, MenusOnDisplay, testing::Bool(),
                         [](const auto& info) { return info.param ? "Managed" : "Bare"; });
