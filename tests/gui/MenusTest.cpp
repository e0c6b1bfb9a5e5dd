/*
 * Checks menus, sub-menus and the menu bar on a simulated desktop, where the test moves the mouse,
 * presses keys and lets time pass itself. A modal menu blocks its caller, so ShowAndDo queues the
 * steps first and they run inside the menu's loop. Menus shown modeless, and those of the bar, are
 * driven directly, with Pump after the input so that it is handled before the checks. A modal menu
 * answers 1 when a row was chosen and 2 when it ended without a choice; in the latter case the
 * chosen id is -1.
 */
#include "controls/YLayoutSide.h"
#include "controls/YTabSet.h"
#include "gui/TestDesktop.h"
#include "lists/YMenuBar.h"
#include "windows/YWindowMenu.h"

namespace {

struct MenusTest : testing::Test, TestDesktop {
    MenusTest() {
        // Set before the window opens, because the sizes checked below count on rows 20 high.
        style.font.SetSize(10);
        window.Open();
        user.Advance(200);
    }
    // Ids equal the row indexes as long as the menu was empty before.
    void AddRows(YMenu& menu, int count) {
        for (int i = 0; i < count; i++)
            menu.Add(YString::FromInteger(i), std::nullopt, i);
    }
    // A point on the screen 3 pixels inside the row's top left corner. The menu must be shown, as
    // its origin is part of the sum.
    native::Point InRow(const YMenu& menu, int row) {
        const YPoint place = menu.GetScreenOrigin() + menu.GetItemRect(row).TopLeft();
        return {place.x + 3, place.y + 3};
    }
    // The menu sees the pointer arrive before the press, and 120 of time pass in between. One test
    // below presses at once on purpose and so does not use this.
    void ClickRow(const YMenu& menu, int row) {
        user.MoveTo(InRow(menu, row));
        Pump();
        user.Advance(120);
        user.Click(InRow(menu, row));
    }
    // Answers how it ended.
    int ShowAndDo(YMenu& menu, std::initializer_list<std::function<void()>> steps) {
        for (const auto& step : steps)
            user.WhenIdle(step);
        return menu.ShowModal();
    }

    TestWindow window;
};

}  // namespace

TEST_F(MenusTest, AnswerWhatWasChosen) {
    YMenu menu(&window);
    AddRows(menu, 3);
    menu.AddSeparator();
    menu.Add(u"last", YStdIcon::Ok, 7);
    user.MoveTo({500, 300});
    int events = 0;
    // Row 4 is the one with id 7, as the separator takes up row 3. Of the cases below only the one
    // with End and Enter reaches it, so the handler runs once.
    menu.GetItemAt(4).onChosen.AddHandler(&window, [&](const YOnNotifyParams&) { events++; });
    struct {
        const char* how;
        std::function<void()> step;
        int id;
    } cases[] = {
        {"a click", [&] { ClickRow(menu, 2); }, 2},
        {"keys", [&] { user.Key(native::kEnd), user.Key(native::kEnter); }, 7},
        {"Space", [&] { user.Key(native::kHome), user.Key(native::kSpace); }, 0},
        {"Escape", [&] { user.Key(native::kEscape); }, -1},
        {"the window closes", [&] { window.CloseAll(); }, -1},
    };
    // One menu serves all cases. Escape follows Space, so it has to replace the id 0 with -1.
    for (const auto& [how, step, id] : cases) {
        EXPECT_EQ(ShowAndDo(menu, {step}), id < 0 ? 2 : 1) << how;
        EXPECT_EQ(menu.GetChosenId(), id) << how;
        EXPECT_FALSE(menu.IsWindowVisible()) << how;
        // What the closing left in the queue is handled, and time passes, before the menu opens
        // again.
        Pump();
        user.Advance(200);
    }
    EXPECT_EQ(events, 1);
}

TEST_F(MenusTest, WhatIsDisabledStays) {
    YMenu menu(&window);
    AddRows(menu, 2);
    menu.AddSeparator();
    user.MoveTo({500, 300});
    // Row 2 is the separator. Neither a click on it nor End and Enter may end the menu, so a
    // second step with Escape is needed to get out of the loop.
    EXPECT_EQ(ShowAndDo(menu, {[&] {
                                   ClickRow(menu, 2);
                                   Pump();
                                   user.Key(native::kEnd);
                                   user.Key(native::kEnter);
                                   // The keys must have been handled before the menu is asked
                                   // whether it is open.
                                   Pump();
                                   EXPECT_TRUE(menu.IsOpen());
                               },
                               [&] { user.Key(native::kEscape); }}),
              2);
}

TEST_F(MenusTest, AreAsLargeAsTheirRowsAndTheScreen) {
    YMenu menu(&window);
    // Close to the bottom right corner, so the menu has no room to the right or below. It must
    // move back until its last pixels are at 1919 and 1039.
    user.MoveTo({1900, 1030});
    struct {
        int rows;
        int columns, height;
    } cases[] = {{120, 3, 800}, {10, 1, 200}, {3, 1, 60}};
    // A row is 20 high: 10 rows make 200 and 3 make 60. 120 rows would need 2400, so they are
    // split into 3 columns of 40, which gives 800.
    for (const auto& [rows, columns, height] : cases) {
        menu.RemoveAllItems();
        AddRows(menu, rows);
        ShowAndDo(menu, {[&] {
                      EXPECT_EQ(menu.GetSize().height, height);
                      EXPECT_EQ(menu.GetGeometry().columnCount, columns);
                      const YRect rect = menu.GetRect().MovedBy(menu.GetScreenOrigin());
                      EXPECT_EQ(rect.right, 1919);
                      EXPECT_EQ(rect.bottom, 1039);
                      // Ends the loop from inside the step; the sizes can only be read while the
                      // menu is shown.
                      menu.CloseWindow(2);
                  }});
    }
}

TEST_F(MenusTest, SubMenusOpenBesideTheirRow) {
    YMenu menu(&window);
    AddRows(menu, 3);
    auto owned = std::make_unique<YMenu>();
    // Taken before the pointer is moved into the item. The item then owns the sub-menu, and the
    // reference stays good while the menu has that item.
    YMenu& submenu = *owned;
    submenu.Add(u"a", std::nullopt, 10);
    submenu.Add(u"b", std::nullopt, 11);
    menu.GetItemAt(1).SetSubmenu(std::move(owned));
    user.MoveTo({500, 300});

    // Resting on row 1 opens the sub-menu at the right edge of the menu, 20 down, which is the
    // height of the one row above.
    const auto open = [&] {
        user.MoveTo(InRow(menu, 1));
        Pump();
        ASSERT_TRUE(submenu.IsWindowVisible());
        EXPECT_EQ(submenu.GetScreenOrigin(), menu.GetScreenOrigin() + (YPoint{menu.GetSize().width, 20}));
    };
    // A choice in the sub-menu ends both menus. The outer one answers for it, with the id 11 and
    // the very item of the sub-menu.
    EXPECT_EQ(ShowAndDo(menu, {open, [&] { ClickRow(submenu, 1); }}), 1);
    EXPECT_EQ(menu.GetChosenId(), 11);
    EXPECT_EQ(menu.GetChosenItem(), &submenu.GetItemAt(1));
    EXPECT_FALSE(submenu.IsWindowVisible());

    user.Advance(200);
    EXPECT_EQ(ShowAndDo(menu, {open,
                               [&] {
                                   // Moving to another row hides the sub-menu but leaves the menu
                                   // open. From row 0, Down and Right bring the sub-menu back and
                                   // Left closes it alone. Escape, pressed after another Right,
                                   // ends the whole menu in one go.
                                   user.MoveTo(InRow(menu, 0));
                                   Pump();
                                   EXPECT_FALSE(submenu.IsWindowVisible());
                                   user.Key(native::kDown);
                                   user.Key(native::kRight);
                                   Pump();
                                   EXPECT_TRUE(submenu.IsWindowVisible());
                                   user.Key(native::kLeft);
                                   Pump();
                                   EXPECT_FALSE(submenu.IsWindowVisible());
                                   EXPECT_TRUE(menu.IsOpen());
                                   user.Key(native::kRight);
                                   user.Key(native::kEscape);
                               }}),
              2);
    // The 11 of the earlier choice must be gone.
    EXPECT_EQ(menu.GetChosenId(), -1);
    EXPECT_FALSE(submenu.IsWindowVisible());

    user.Advance(200);
    // Move and press go out together, with no pumping and no time between them. The sub-menu is
    // still open when the press is made, and the row must be chosen all the same.
    const auto clickAtOnce = [&] {
        user.MoveTo(InRow(menu, 0));
        user.Click(InRow(menu, 0));
    };
    EXPECT_EQ(ShowAndDo(menu, {open, clickAtOnce}), 1) << "hiding the sub-menu costs no click";

    // The pointer meets the row and the user gives up before the loop comes to it.
    user.Advance(200);
    EXPECT_EQ(ShowAndDo(menu, {[&] {
                            user.MoveTo(InRow(menu, 0));
                            Pump();
                            // Row 1 is selected and Escape sent within one step, so the sub-menu
                            // is due to open just as the menu ends. It must not appear afterwards,
                            // neither alone nor with the menu when that is shown again.
                            menu.SetSelected(1, true);
                            user.Key(native::kEscape);
                        }}),
              2);
    Pump();
    EXPECT_FALSE(submenu.IsWindowVisible());
    menu.ShowModeless();
    EXPECT_FALSE(submenu.IsWindowVisible()) << "it does not come back with its menu";
    menu.CloseWindow(2);
}

TEST_F(MenusTest, EndWhenTheUserTurnsElsewhere) {
    YButton& button = window.AddButton(u"below", YRect::At({0, 0}, 50, 20));
    TestWindow other;
    other.SetWindowRect(YRect::At({700, 50}, 300, 200));
    other.Open();
    // The other window was opened last; this makes the first one active again.
    window.ActivateWindow();
    int clicks = 0;
    button.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks++; });
    YMenu menu(&window);
    AddRows(menu, 3);
    auto submenu = std::make_unique<YMenu>();
    AddRows(*submenu, 3);
    menu.GetItemAt(1).SetSubmenu(std::move(submenu));
    // Inside the button, so a press that got through to the window would be counted.
    const native::Point below{button.GetScreenOrigin().x + 5, button.GetScreenOrigin().y + 5};
    struct {
        const char* where;
        std::function<void()> step;
    } cases[] = {
        {"the window below", [&] { user.Click(below); }},
        {"another window of ours",
         [&] {
             user.Click({750, 100});
         }},
        {"the bare desktop",
         [&] {
             user.Click({1500, 900});
         }},
        {"the host's mixer",
         [&] {
             user.SetTitleUnderPointer("Mixer"), user.Click({1500, 900});
         }},
        {"another program", [&] { user.FocusElsewhere(); }},
    };
    // Each way of turning elsewhere is tried without and with an open sub-menu, ten rounds in all.
    for (const auto& [where, step] : cases) {
        for (const bool withSubmenu : {false, true}) {
            // Clears the title set by the mixer case, which would otherwise still hold in the next
            // round.
            user.SetTitleUnderPointer("");
            // The round before may have left another window or program active, so the window is
            // clicked first. The place is clear of the button.
            user.Click({300, 200});
            Pump();
            EXPECT_EQ(system.GetActiveWindow(), &window);
            user.Advance(200);
            user.MoveTo({500, 300});
            // The first step does nothing when no sub-menu is wanted, so both variants run in two
            // steps.
            EXPECT_EQ(ShowAndDo(menu, {[&] {
                                           if (withSubmenu)
                                               user.MoveTo(InRow(menu, 1));
                                       },
                                       step}),
                      2)
                << where << (withSubmenu ? " with a sub-menu" : "");
            Pump();
        }
    }
    EXPECT_EQ(system.GetActiveWindow(), nullptr) << "the other program keeps the keys";
    // Two of the rounds pressed right on the button.
    EXPECT_EQ(clicks, 0) << "the press only ended the menu";

    // From here on the menu cannot hold the pointer. The press still ends it, but also reaches the
    // program it fell on, so none of our windows is active afterwards. The button then answers a
    // click as usual.
    user.ForbidPointerControl();
    user.Click({300, 200});
    user.Advance(200);
    EXPECT_EQ(ShowAndDo(menu, {[&] { user.Click({1500, 900}); }}), 2);
    Pump();
    EXPECT_EQ(system.GetActiveWindow(), nullptr) << "the press has reached another program";
    user.Advance(120);
    user.Click(below);
    Pump();
    EXPECT_EQ(clicks, 1);
}

// The panel has lost the keys to the menu already, and hears nothing when that one loses them to another program.
TEST_F(MenusTest, AMenuTakesThePanelBelowAlongWhenTheUserTurnsToAnotherProgram) {
    YWindowMenu panel(u"panel");
    panel.SetOwner(&window);
    YMenu menu(&panel);
    AddRows(menu, 3);
    // The first step runs in the panel's loop and opens a second loop for the menu; the next step
    // runs in that inner one. If only the menu ended, the panel's ShowModal would never return.
    user.WhenIdle([&] { menu.ShowModal(); });
    user.WhenIdle([&] { user.FocusElsewhere(); });
    EXPECT_EQ(panel.ShowModal(), 2);
    EXPECT_EQ(system.GetActiveWindow(), nullptr);
}

// The host goes on meanwhile, and takes the editor away under the open menu.
TEST_F(MenusTest, HostsNeedNotWaitForThem) {
    // Once with the handler waiting inside ShowModal, once with a menu that is merely shown.
    for (const bool isModal : {true, false}) {
        auto editor = std::make_unique<TestWindow>();
        YButton& button = editor->AddButton(u"menu", YRect::At({0, 0}, 50, 20));
        // A modeless menu has to outlive the handler that opens it, so it is kept here. The modal
        // one is local to the handler.
        std::unique_ptr<YMenu> kept;
        int answer = 0;
        const auto fill = [&](YMenu& menu) {
            AddRows(menu, 3);
            menu.GetItemAt(0).SetSubmenu(std::make_unique<YMenu>());
            AddRows(*menu.GetItemAt(0).GetSubmenu(), 3);
        };
        button.onClick.AddHandler(editor.get(), [&](const YOnClickParams&) {
            if (!isModal) {
                kept = std::make_unique<YMenu>(editor.get());
                fill(*kept);
                return kept->ShowModeless();
            }
            YMenu menu(editor.get());
            fill(menu);
            answer = menu.ShowModal();
        });
        const auto host = user.MakeHostWindow({600, 300, 1000, 700});
        editor->SetNativeParent(host);
        editor->ShowWindow();
        user.Advance(200);
        system.RunTurn();
        // The host begins at (600, 300), so this is (5, 15) in the editor, within the button's 50
        // by 20.
        user.Click({605, 315});
        system.RunTurn();
        // With a modal menu the handler has not returned yet, and still the turn above came back
        // with the menu open.
        auto* menu = dynamic_cast<YMenu*>(editor->FindShownDialog());
        ASSERT_TRUE(menu);
        user.MoveTo(InRow(*menu, 0));
        system.RunTurn();
        system.RunTurn();
        EXPECT_TRUE(menu->GetItemAt(0).GetSubmenu()->IsWindowVisible());

        // Lasts to the end of the round, so the editor is closed and destroyed within the host's
        // call.
        const native::HostCall call(system.GetDesktop());
        editor->CloseAll();
        editor.reset();
        // The 2 is stored after ShowModal in the handler, so that call has come to its end
        // although its editor is gone. Without a modal menu nothing writes the answer.
        EXPECT_EQ(answer, isModal ? 2 : 0);
        system.ProcessPendingMessages();
        // The modeless menu is destroyed after its owner, which has to work as well.
        kept.reset();
        user.DestroyHost(host);
        // Only the fixture's own window is left; a menu or sub-menu left behind would raise the
        // count.
        EXPECT_EQ(windows.GetWindows().size(), 1u);
    }
}

TEST_F(MenusTest, TabsAreChosenFromAMenuToo) {
    auto& tabs = window.AddChild<YTabSet>(u"tabs");
    for (const char16_t* name : {u"Curve", u"Detector", u"Mix"})
        tabs.AddTab(YContentDataRef::FromText(YString(std::u16string_view(name))));
    window.AddLayout<YLayoutTop>().Add(tabs);
    window.InvalidateMinimalSizes();
    Pump();
    const YPoint place = tabs.GetScreenOrigin();
    // The right button brings up a menu with a row per tab, and row 2 selects the tab "Mix".
    user.Click({place.x + 20, place.y + 3}, native::Button::Right);
    Pump();
    YMenu* menu = dynamic_cast<YMenu*>(window.FindShownDialog());
    ASSERT_TRUE(menu);
    ClickRow(*menu, 2);
    Pump();
    EXPECT_EQ(tabs.GetSelected(), 2);
}

TEST_F(MenusTest, ComeFromLayoutDocuments) {
    YXMLItem element(u"menu");
    YXMLItem& first = element.AddSubItem(u"item");
    first.SetAttribute(u"text", u"First");
    first.SetAttribute(u"id", u"5");
    YXMLItem& second = element.AddSubItem(u"item");
    second.SetAttribute(u"text", u"More");
    // An item inside an item makes a sub-menu of the outer one; the first item's id is read from
    // its text as the number 5.
    second.AddSubItem(u"item").SetAttribute(u"text", u"Inner");
    YMenu menu;
    menu.LoadFromXml(element);
    ASSERT_EQ(menu.GetItemCount(), 2);
    EXPECT_EQ(menu.GetItemAt(0).id, 5);
    ASSERT_TRUE(menu.GetItemAt(1).GetSubmenu());
    EXPECT_EQ(menu.GetItemAt(1).GetSubmenu()->GetItemCount(), 1);
}

namespace {

// Adds a bar with three entries to the window of the base fixture, each with a menu of three rows.
// Choices are gathered in chosen as they are reported.
struct MenuBarTest : MenusTest {
    MenuBarTest() {
        // Pictures of fixed width make the sizes of the entries independent of text.
        for (const int width : {40, 50, 60}) {
            const auto picture = std::make_shared<YBitmap>();
            picture->Create(width, 12);
            auto menu = std::make_unique<YMenu>();
            AddRows(*menu, 3);
            bar.Add(YContentDataRef::FromPicture(picture), std::move(menu));
        }
        // An entry chosen without a menu reports no item and is noted as -2, which is no row's id.
        bar.onMenuChosen.AddHandler(
            &window, [this](const YOnMenuParams& params) { chosen.push_back(params.item ? params.item->id : -2); });
        window.AddLayout<YLayoutTop>().Add(bar);
        window.InvalidateMinimalSizes();
        Pump();
    }
    // The entry must have a menu; OpenMenu asks for that before it calls this.
    YMenu& MenuOf(int entry) { return *bar.GetEntry(entry).GetMenu(); }
    native::Point InEntry(int entry) {
        const YPoint place = bar.GetScreenOrigin() + bar.GetEntryRect(entry).TopLeft();
        return {place.x + 10, place.y + 3};
    }
    void ClickEntry(int entry) {
        user.Advance(120);
        user.Click(InEntry(entry));
        Pump();
    }
    int OpenMenu() {  // -1: none
        int open = -1;
        for (int i = 0; i < bar.GetEntryCount(); i++)
            if (bar.GetEntry(i).GetMenu() && MenuOf(i).IsWindowVisible())
                open = open < 0 ? i : 100;
        return open;
    }

    // The window owns the bar, and it exists by now because the base is built first.
    YMenuBar& bar = window.AddChild<YMenuBar>(u"bar");
    std::vector<int> chosen;
};

}  // namespace

TEST_F(MenuBarTest, EntriesStandSideBySide) {
    // The pictures take 40 + 50 + 60 = 150 and the other 20 is space around them. Entry 1 starts
    // 46 after entry 0: the picture's 40 and 6 of space.
    EXPECT_EQ(bar.MeasureContent().width, 170);
    EXPECT_EQ(bar.GetEntryRect(1).left - bar.GetEntryRect(0).left, 46);
}

TEST_F(MenuBarTest, ArrowKeysLightAnEntry) {
    for (const int key : {native::kUp, native::kDown, native::kRight}) {
        bar.SetFocus();
        // The key before has left entry 0 active, so each round starts again from none.
        bar.SetActiveEntry(-1);
        user.Key(key);
        Pump();
        EXPECT_EQ(bar.GetActiveEntry(), 0) << key;
    }
}

TEST_F(MenuBarTest, OneMenuGivesWayToTheNext) {
    ClickEntry(0);
    EXPECT_EQ(OpenMenu(), 0);
    EXPECT_EQ(MenuOf(0).GetScreenOrigin().y, bar.GetScreenOrigin().y + bar.GetSize().height);
    // While a menu is open, passing over another entry is enough to switch to it.
    user.MoveTo(InEntry(1));
    Pump();
    EXPECT_EQ(OpenMenu(), 1);
    // The second Right finds the last entry open already and stays there.
    for (const auto& [key, open] : {std::pair(native::kRight, 2), {native::kRight, 2}, {native::kLeft, 1}}) {
        user.Key(key);
        Pump();
        EXPECT_EQ(OpenMenu(), open);
    }
    // A click on the entry whose menu is open closes it and opens no other.
    ClickEntry(1);
    EXPECT_EQ(OpenMenu(), -1);

    ClickEntry(2);
    ClickRow(MenuOf(2), 1);
    Pump();
    EXPECT_EQ(chosen, std::vector{1});
    EXPECT_EQ(OpenMenu(), -1);
    // After a choice no entry stays active, while after Escape below entry 1 does, and so Enter
    // can open its menu again.
    EXPECT_EQ(bar.GetActiveEntry(), -1);

    ClickEntry(1);
    user.Key(native::kEscape);
    Pump();
    EXPECT_EQ(OpenMenu(), -1);
    EXPECT_EQ(bar.GetActiveEntry(), 1);
    user.Key(native::kEnter);
    Pump();
    EXPECT_EQ(OpenMenu(), 1) << "it has the keys again";
    // Still the one choice from before: Escape has reported nothing.
    EXPECT_EQ(chosen.size(), 1u);
}

TEST_F(MenuBarTest, MenusEndWhenTheUserTurnsElsewhere) {
    int clicks = 0;
    YButton& button = window.AddButton(u"below", YRect::At({200, 100}, 50, 20));
    button.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks++; });
    const native::Point below{button.GetScreenOrigin().x + 5, button.GetScreenOrigin().y + 5};
    // The first place is the button itself, and its click must not count; the second is the bare
    // desktop.
    for (const native::Point place : {below, native::Point{1500, 900}}) {
        ClickEntry(0);
        ASSERT_EQ(OpenMenu(), 0);
        user.Advance(120);
        user.Click(place);
        Pump();
        EXPECT_EQ(OpenMenu(), -1) << place.x;
    }
    EXPECT_EQ(clicks, 0);
}

TEST_F(MenuBarTest, EntriesAndMenusEndInAnyOrder) {
    auto menu = std::make_unique<YMenu>();
    // Passed by reference, so the bar does not own this menu. When it is destroyed the entry must
    // forget it, and answers null from then on.
    bar.Add(YContentDataRef::FromText(u"x"), *menu);
    menu.reset();
    EXPECT_EQ(bar.GetEntry(3).GetMenu(), nullptr);
    ClickEntry(3);
    EXPECT_EQ(chosen, std::vector{-2}) << "an entry without a menu is chosen itself";
    ClickEntry(0);
    // Entry 0 has its menu open at this moment, and that must go along with the bar. The fixture's
    // reference is dead afterwards, so only the number of windows is checked.
    window.DeleteChild(bar);
    Pump();
    EXPECT_EQ(windows.GetWindows().size(), 1u);
}
