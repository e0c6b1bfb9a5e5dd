/*
 * Drives the preset window on a simulated desktop, then checks the presets file, the target's
 * settings and the window itself. The fixture stores p1 and p2 at the top and p3 in a folder F.
 * Tests open the window, click its buttons by name and compare the file as a one-line outline. A
 * click on a button that asks something returns after the question is answered, so answers are
 * queued with WhenIdle before the click. Edits made through the manager while the window is open
 * stand for another program that changes the file.
 */
#include <fstream>
#include <thread>

#include "gui/TestDesktop.h"
#include "presets/PresetFixture.h"
#include "presets/editor/PresetWindow.h"
#include "presets/editor/YPresetButtons.h"
#include "support/TestServer.h"
#include "support/WaitUntil.h"

namespace {

// Searches depth first and returns the first match, or null if there is none. Click, GetList and
// GetTree dereference the result at once, so the names they pass must exist in the window.
YControl* FindControl(YControl& parent, std::u16string_view name) {
    for (const auto& child : parent.GetChildren()) {
        if (child->GetName() == name)
            return child.get();
        if (YControl* found = FindControl(*child, name))
            return found;
    }
    return nullptr;
}

// "a b [F: c]"
std::string Outline(const YXMLItem& folder) {
    // Whatever isn't a preset is shown as a folder, so an empty folder G gives "[G: ]". The item
    // passed in isn't shown itself, just what it holds.
    std::string text;
    for (const auto& item : folder.GetSubItems()) {
        text += text.empty() ? "" : " ";
        text += item->GetName() == u"preset" ? YGetPresetCaption(*item).ToUtf8()
                                             : "[" + item->GetAttribute(u"Name").ToUtf8() + ": " + Outline(*item) + "]";
    }
    return text;
}

class PresetWindows : public PresetFixture {
protected:
    using Tree = YTreeControlT<YPresetManagerBase::PresetTree>;

    PresetWindows() {
        desk.windows.asksBeforeLoss = false;  // no matter: presets can't be brought back
        // The number is stored as the value, so target.value tells later which preset was loaded:
        // p3 gives 3.
        for (int i = 1; i <= 3; i++)
            Store(i, YFormat(u"p{0}", i));
        manager.EditDocument([](YXMLItem& document) {
            YXMLItem& folder = document.AddSubItem(u"Directory");
            folder.SetAttribute(u"Name", u"F");
            // The copy has to be made before the original at index 2 is deleted. F then moves from
            // index 3 to 2, where later tests look for it.
            folder.AddSubItem(std::make_unique<YXMLItem>(*document.GetSubItems()[2]));
            document.GetSubItems()[2]->Delete();
            return true;
        });
        editor.Open();
        manager.currentPresetIndex = -1;
    }
    // The manager belongs to the base class and outlives desk and editor. Its window has to go
    // here, while both still exist.
    ~PresetWindows() override { manager.window.reset(); }

    YControl& Open() {
        YOpenPresetWindow(editor, manager);
        desk.Pump();
        return GetWindow();
    }
    // A window that has closed after its work is still held by the manager, so it can be asked
    // whether it is visible. After a reset it can't.
    YControl& GetWindow() { return dynamic_cast<YControl&>(*manager.window); }
    YListBoxBase& GetList() { return dynamic_cast<YListBoxBase&>(*FindControl(GetWindow(), u"listbox")); }
    Tree& GetTree() { return dynamic_cast<Tree&>(*FindControl(GetWindow(), u"tree")); }
    void Click(std::u16string_view list, std::u16string_view button) {
        desk.user.Advance(200);
        // The list and the tree both have buttons such as "add" and "delete", so the search for
        // the button starts within one of them.
        desk.Click(*FindControl(*FindControl(GetWindow(), list), button));
    }
    std::string InFile() const { return Outline(manager.ReadDocument()); }

    TestDesktop desk;
    TestWindow editor;
};

}  // namespace

TEST_F(PresetWindows, EachButtonChangesTheFile) {
    constexpr int kTab = native::kTab, kEnter = native::kEnter;
    const std::string all = "p1 p2 [F: p3]";
    // Enter takes the button that the question offers first, and Tab moves to the next: with
    // {kTab, kEnter} nothing is deleted. Adding or replacing a preset closes the window, while
    // deleting one, adding a folder or refusing leaves it open.
    const struct {
        const char16_t *list, *button;
        std::u16string typed;   // into the question for a name
        std::vector<int> keys;  // the last question
        std::string left;
        bool staysOpen;
    } cases[] = {
        {u"listbox", u"add", u"new", {kEnter}, "p1 p2 [F: p3] new", false},
        {u"listbox", u"add", u"new", {native::kEscape}, all, true},
        {u"listbox", u"delete", u"", {kEnter}, "p2 [F: p3]", true},
        {u"listbox", u"delete", u"", {kTab, kEnter}, all, true},
        {u"listbox", u"replace", u"", {kEnter}, all, false},
        {u"tree", u"add", u"G", {kEnter}, "p1 p2 [F: p3] [G: ]", true},
        {u"tree", u"add", u"G", {native::kEscape}, all, true},
    };
    const YXMLItem before = manager.ReadDocument();
    for (const auto& [list, button, typed, keys, left, staysOpen] : cases) {
        const std::string which = YString(std::u16string_view(button)).ToUtf8() + " " + left;
        // Earlier cases have changed the file, so it is put back. With the index at -1 as well,
        // the window opens at p1, on which "delete" and "replace" then act.
        manager.EditDocument([&](YXMLItem& document) {
            document = before;
            return true;
        });
        manager.currentPresetIndex = -1;
        Open();
        target.value = 7;
        desk.user.WhenIdle([&] {
            desk.user.Type(typed);
            for (const int key : keys)
                desk.user.Key(key);
        });
        Click(list, button);
        EXPECT_EQ(InFile(), left) << which;
        EXPECT_EQ(GetWindow().IsVisible(), staysOpen) << which;
        if (!staysOpen) {  // the preset is the current one now, with the target's settings
            // Replacing a preset leaves the outline as it was, so the value has to prove it. Once
            // the target is set to 0, its 7 can come back from the stored preset alone.
            target.value = 0;
            manager.LoadPresetRelative(0);
            EXPECT_EQ(target.value, 7) << which;
        }
    }
}

// That is where "Add" puts a preset.
TEST_F(PresetWindows, ShowTheFolderThatWasClosedOverTheSelectedOne) {
    manager.EditDocument([](YXMLItem& document) {
        document.GetSubItems()[2]->AddSubItem(u"Directory").SetAttribute(u"Name", u"G");
        return true;
    });
    Open();
    // The tree has folders but no presets, so F, the third item of the document, is the root's
    // first child.
    YTreeItem& folder = *GetTree().GetRoot()->GetChildren()[0];
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(folder.GetChildren()[0].get()), true);
    desk.Pump();
    EXPECT_EQ(GetList().GetItemCount(), 0);
    const YPoint row = GetTree().GetScreenOrigin() + GetTree().GetItemRect(folder).TopLeft();
    desk.user.Advance(200);
    desk.user.Click({row.x + 2 + 14 + 5, row.y + 10});  // the box on its line
    desk.Pump();
    EXPECT_EQ(GetTree().GetSelected(), &folder);
    EXPECT_EQ(GetList().GetItemCount(), 1);
}

TEST_F(PresetWindows, ProposeAFreeName) {
    // Enter alone accepts the proposed name. The expected names lie one above the highest number
    // in use, whatever its case: "preset 3" leads to "Preset 4".
    const auto add = [&] {
        desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
        Click(u"listbox", u"add");
    };
    Open();
    // The window is already open, so the proposal has to come from the file as it is now.
    Store(4, u"preset 3");  // by another program, meanwhile
    add();
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] preset 3 Preset 4");
    Open();
    // Item 3 is "preset 3", behind p1, p2 and F. "Preset 4" stays, so 5 comes next although 3 is
    // free again.
    manager.EditDocument([](YXMLItem& document) { return document.GetSubItems()[3]->Delete(), true; });
    add();
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] Preset 4 Preset 5");
    manager.EditDocument([](YXMLItem& document) {
        document.GetSubItems()[2]->GetSubItems()[0]->SetAttribute(u"name", u"Preset 6");
        return true;
    });
    Open();
    add();
    EXPECT_EQ(InFile(), "p1 p2 [F: Preset 6] Preset 4 Preset 5 Preset 7") << "also in other folders";
}

TEST_F(PresetWindows, FoldersAreRenamedAndDeletedWithTheirPresets) {
    // The index counts presets through the folders in order: p1 is 0, p2 is 1, p3 is 2.
    manager.LoadPresetByIndex(2);
    Open();
    GetTree().SetSelected(GetTree().GetRoot(), true);
    desk.Pump();
    EXPECT_FALSE(FindControl(GetTree(), u"delete")->IsEnabled());
    // Names are found whatever their case, so "f" finds F.
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(u"f")), true);
    desk.Pump();
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    // The new name looks like a tag and has to come through as plain text.
    desk.user.WhenIdle([&] {
        desk.user.Type(u"<b>");
        desk.user.Key(native::kEnter);
    });
    Click(u"tree", u"rename");
    EXPECT_EQ(InFile(), "p1 p2 [<b>: p3]");
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    manager.EditDocument([](YXMLItem& document) { return document.GetSubItems()[0]->Delete(), true; });
    // Both calls below give pointers into the document they are passed, so they need the same copy
    // to be comparable. Without p1, p3 has moved from index 2 to 1.
    YXMLItem document = manager.ReadDocument();
    EXPECT_EQ(manager.FindCurrentPreset(document), YCollectPresets(document)[1]) << "which moves along";
    desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
    Click(u"tree", u"delete");
    EXPECT_EQ(InFile(), "p2");
    EXPECT_EQ(GetTree().GetSelected(), GetTree().GetRoot());
    EXPECT_EQ(GetList().GetItemCount(), 1);
}

TEST_F(PresetWindows, FoldersTravelAsFiles) {
    // Exports go below the home folder, here the fixture's own, where the loop further down finds
    // them.
    setenv("HOME", (user / "").c_str(), 1);
    Open();
    // An empty text accepts the file that the dialog proposes. After an export, that is the one
    // just written.
    const auto move = [&](YPresetManagerBase::PresetTree* folder, std::u16string_view button, std::u16string typed) {
        GetTree().SetSelected(folder, true);
        desk.Pump();
        desk.user.WhenIdle([this, typed] {
            desk.user.Type(typed);
            desk.user.Key(native::kEnter);
        });
        Click(u"tree", button);
    };
    const auto getFolder = [&](std::u16string_view name) {
        return static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(name));
    };
    move(getFolder(u"F"), u"export", u"mine");
    // The new folder takes its name from the file and not from F, and is selected at once.
    move(GetTree().GetRoot(), u"import", u"");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [mine: p3]");
    EXPECT_EQ(GetTree().GetSelected(), getFolder(u"mine"));
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    // F holds a preset, so the import goes beside it and not into it. "mine" is taken there, which
    // makes this one "mine 2".
    move(getFolder(u"F"), u"import", u"");
    const std::string all = "p1 p2 [F: p3] [mine: p3] [mine 2: p3]";
    EXPECT_EQ(InFile(), all) << "beside a folder with presets";
    EXPECT_EQ(GetTree().GetSelected(), getFolder(u"mine 2"));
    // Counted through the folders, p1, p2 and p3 come first, then the preset in "mine", and at 4
    // the one in "mine 2".
    manager.LoadPresetByIndex(4);
    EXPECT_EQ(target.value, 3);

    move(GetTree().GetRoot(), u"export", u"all");
    move(GetTree().GetRoot(), u"import", u"");
    EXPECT_EQ(InFile(), all + " [all: " + all + "]");
    const YXMLItem document = manager.ReadDocument();
    // Imported presets carry an ExchangeIndex. Of the ten here, five came with "all" and two with
    // "mine" and "mine 2", which leaves p1, p2 and the p3 in F.
    const auto isOwn = [](const YXMLItem* preset) { return !preset->HasAttribute(u"ExchangeIndex"); };
    EXPECT_EQ(std::ranges::count_if(YCollectPresets(document), isOwn), 3) << "what came from a file is never published";

    // Whichever file the dialog proposes next, it has no presets now.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(user / ""))
        if (entry.path().extension() == ".ypresets")
            std::ofstream(entry.path()) << "<other><thing/></other>";
    // This answer and the one that move queues are both a plain Enter. One takes the file and the
    // other closes the message, so their order doesn't matter.
    desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });  // that it holds none
    move(GetTree().GetRoot(), u"import", u"");
    EXPECT_EQ(InFile(), all + " [all: " + all + "]");
}

// Also those that hold only folders, as an own folder does that collects them.
TEST_F(PresetWindows, ImportedFoldersLieSideBySide) {
    const TestFolder states;
    // The window keeps the selected folder here from one opening to the next, which the reopening
    // below needs.
    desk.windows.stateFolder = YString(states / "");
    setenv("HOME", (user / "").c_str(), 1);
    WriteDocument(R"(<p><Directory Name="own"/></p>)");
    user.WriteFile("pack.ypresets",
                   R"(<Directory Name="pack"><Directory Name="G"><preset name="p"/></Directory></Directory>)");
    Open();
    const auto click = [&](std::u16string_view button, const std::u16string& typed) {
        desk.user.WhenIdle([&] {
            desk.user.Type(typed);
            desk.user.Key(native::kEnter);
        });
        Click(u"tree", button);
    };
    const std::u16string file = std::filesystem::path(user / "pack.ypresets").u16string();
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(u"own")), true);
    // The first import goes into "own", which is empty, and is selected as "pack". The second lies
    // beside it, although "pack" holds just a folder, and becomes "pack 2".
    for (int i = 0; i < 2; i++)
        click(u"import", file);
    // Renames the selected "pack 2", which frees that name for the next import.
    click(u"rename", u"mine");
    click(u"import", file);
    GetWindow().CloseWindow(1);
    // The window opens at the last import again, so the next one lands beside it within "own", as
    // "pack 3".
    Open();
    click(u"import", file);
    EXPECT_EQ(InFile(), "[own: [pack: [G: p]] [mine: [G: p]] [pack 2: [G: p]] [pack 3: [G: p]]]");
}

TEST_F(PresetWindows, OpenAtTheLoadedPresetAfterAnImport) {
    const TestFolder states;
    desk.windows.stateFolder = YString(states / "");
    setenv("HOME", (user / "").c_str(), 1);
    // The outer folder has no name, so the imported one is called "friend" after the file.
    user.WriteFile("friend.ypresets", R"(<Directory><Directory Name="G"><preset name="p"/></Directory></Directory>)");
    manager.LoadPresetByIndex(2);
    Open();
    desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
    Click(u"tree", u"import");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [friend: [G: p]]");
    GetWindow().CloseWindow(1);
    // The import had selected "friend", but p3 is still the loaded preset and decides where the
    // window opens.
    Open();
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(u"friend")),
                          true);
    desk.Pump();
    // Done twice because opening the window must not itself undo the choice.
    for (int i = 0; i < 2; i++) {
        GetWindow().CloseWindow(1);
        Open();
        EXPECT_EQ(GetTree().GetSelected()->GetText(), u"friend") << "which was chosen since";
    }
}

TEST_F(PresetWindows, ExportAFolderUnderItsNameWithWhatOthersHaveAdded) {
    setenv("HOME", (user / "").c_str(), 1);
    WriteDocument(R"(<p><Directory Name="a/b"><preset name="p"/></Directory></p>)");
    Open();
    // Comes after Open, so the window shows p alone. The export has to read the file again to
    // include "new".
    manager.EditDocument([](YXMLItem& document) {
        document.GetSubItems()[0]->AddSubItem(u"preset").SetAttribute(u"name", u"new");
        return true;
    });
    // Enter accepts the proposed file name, so finding the presets at the expected path also
    // proves the name: "a/b" has become "a-b".
    const auto exportTo = [&](const char* path) {
        desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
        Click(u"tree", u"export");
        YXMLItem exported;
        exported.LoadFile(YString(user / path));
        return Outline(exported);
    };
    EXPECT_EQ(exportTo("a-b.ypresets"), "p new");
    GetTree().SetSelected(GetTree().GetRoot(), true);
    // Neither text is a whole document. When the file can't be read, the export falls back on what
    // the window shows, which is from before "new" was added.
    for (const std::string damaged : {"", "<p>"}) {
        user.WriteFile(file, damaged);
        EXPECT_EQ(exportTo("Default.ypresets"), "[a/b: p]") << "as shown";
        // Otherwise the second round would meet the file of the first, and could pass by reading
        // that one.
        std::filesystem::remove(user / "Default.ypresets");
    }
}

TEST_F(PresetWindows, OpenAtTheCurrentPresetAndLoadAnother) {
    manager.LoadPresetByIndex(2);
    Open();
    EXPECT_EQ(GetTree().GetSelected()->GetText(), u"F");
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    GetWindow().CloseWindow(1);
    manager.LoadPresetByIndex(1);
    Open();
    desk.Pump();
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p2");
    GetList().SetFocus();
    desk.user.Key(native::kUp);
    desk.user.Key(native::kEnter);
    desk.Pump();
    EXPECT_EQ(target.value, 1);
    EXPECT_EQ(manager.currentPresetIndex, 0);
}

TEST_F(PresetWindows, ADoubleClickLoadsOnlyWhatItIsOn) {
    Open();
    const YPoint corner = GetList().GetScreenOrigin();
    const YRect row = GetList().GetItemRect(1);
    // The first pair clicks 150 below row 1, past the two presets, and must leave the 0. The
    // second clicks on row 1, which is p2, and loads 2.
    for (const auto& [below, value] : {std::pair(150, 0), {0, 2}}) {
        target.value = 0;
        // Keeps the clicks of this round apart from those of the last. The two below have no time
        // between them and so make a double click.
        desk.user.Advance(1000);
        for (int i = 0; i < 2; i++)
            desk.user.Click({corner.x + row.left + 5, corner.y + row.top + 3 + below});
        desk.Pump();
        EXPECT_EQ(target.value, value);
    }
}

TEST_F(PresetWindows, OpenOnPresetsWhenTheFirstFolderHasNone) {
    manager.EditDocument([](YXMLItem& document) {
        // After the first deletion p2 has moved to place 0, so the same index serves twice and F
        // is left.
        for (int i = 0; i < 2; i++)
            document.GetSubItems()[0]->Delete();
        return true;
    });
    Open();
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3");
    // Selecting p3 in the list hasn't loaded it.
    EXPECT_EQ(manager.currentPresetIndex, -1);
}

// The next preset belongs into it.
TEST_F(PresetWindows, OpenAtTheFolderWithoutPresetsThatWasSelectedLast) {
    const TestFolder states;
    desk.windows.stateFolder = YString(states / "");
    manager.LoadPresetByIndex(1);
    // The first name proposed for a folder is "New folder " with a blank at its end, which the
    // outlines below show before the colon.
    const auto add = [&](std::u16string_view list) {
        desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
        Click(list, u"add");
    };
    Open();
    add(u"tree");
    GetWindow().CloseWindow(1);
    // p2 is still the loaded preset, but the empty folder was selected after it was loaded, so the
    // window opens there.
    Open();
    add(u"listbox");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [New folder : Preset 1]");

    Open();
    // A new folder is selected and takes in the next, so three of the same name now lie in each
    // other. Going back to the middle one shows that the window remembers the whole path and not
    // just a name.
    add(u"tree");
    add(u"tree");
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetSelected()->GetParent()), true);
    GetWindow().CloseWindow(1);
    Open();
    add(u"listbox");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [New folder : Preset 1 [New folder : [New folder : ] Preset 2]]");

    Open();
    add(u"tree");
    GetWindow().CloseWindow(1);
    // Here the loading comes after the selection, so the preset wins. p3 is still at index 2, as F
    // stands before the new folders.
    manager.LoadPresetByIndex(2);
    Open();
    EXPECT_EQ(GetList().GetCurrentItemText(), u"p3") << "which was loaded since";
}

// The window finds folders by their names.
TEST_F(PresetWindows, KeepNewFoldersApart) {
    Open();
    for (int i = 0; i < 3; i++) {
        // The folder just added is selected, and the next would land within it. Starting from the
        // root makes them neighbours that need numbers.
        GetTree().SetSelected(GetTree().GetRoot(), true);
        desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
        Click(u"tree", u"add");
    }
    desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });
    Click(u"listbox", u"add");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [New folder : ] [New folder 2: ] [New folder 3: Preset 1]");

    Open();
    // A folder may keep its own name, so the first round changes nothing. In the second, "f"
    // counts as the name of F and becomes "f 2".
    for (const char16_t* name : {u"New folder 3", u"f"}) {
        desk.user.WhenIdle([&] {
            desk.user.Type(name);
            desk.user.Key(native::kEnter);
        });
        Click(u"tree", u"rename");
    }
    EXPECT_EQ(InFile(), "p1 p2 [F: p3] [New folder : ] [New folder 2: ] [f 2: Preset 1]");
}

// While a question is open, another program changes the presets.
TEST_F(PresetWindows, ActOnTheNewestDocument) {
    Open();
    // p2 goes while the question about p1 is open. Writing back the window's older copy would
    // bring p2 back.
    desk.user.WhenIdle([&] {
        manager.EditDocument([](YXMLItem& document) {
            document.GetSubItems()[1]->Delete();
            return true;
        });
        desk.user.Key(native::kEnter);
    });
    Click(u"listbox", u"delete");  // p1
    EXPECT_EQ(InFile(), "[F: p3]");
    EXPECT_EQ(GetList().GetItemCount(), 0);

    // x stands behind F at index 1, and the window opens at it.
    manager.StoreNewPreset(u"x");
    Open();
    desk.user.WhenIdle([&] {
        manager.EditDocument([](YXMLItem& document) {
            document.GetSubItems()[1]->Delete();
            return true;
        });
        desk.user.Key(native::kEnter);  // "Yes"
    });
    bool isTold = false;
    // Runs after the "Yes" above. By then a message has to be the active window, because x has
    // gone and must not be stored anew.
    desk.user.WhenIdle([&] {
        isTold = desk.system.GetActiveWindow() != &GetWindow();
        desk.user.Key(native::kEscape);
    });
    Click(u"listbox", u"replace");
    EXPECT_TRUE(isTold);
    EXPECT_EQ(InFile(), "[F: p3]");
}

// The host may load a project while the window asks.
TEST_F(PresetWindows, KeepTheSettingsForWhichTheUserHasAskedToReplaceOne) {
    Open();
    // The settings are those at the time of the click. Taking them after the answer would store
    // 55.
    target.value = 44;
    desk.user.WhenIdle([&] {
        target.value = 55;
        desk.user.Key(native::kEnter);  // "Yes"
    });
    Click(u"listbox", u"replace");
    EXPECT_EQ(YGetPresetContent(*manager.ReadDocument().GetSubItems()[0]).GetAttributeInt(u"Value"), 44);
}

TEST_F(PresetWindows, StayInTheFolderWhosePresetAnotherProgramDeletes) {
    Open();
    GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(u"F")), true);
    desk.Pump();
    // The deletion leaves F empty. The window has to stay there all the same and not move on to
    // the root, which has presets.
    desk.user.WhenIdle([&] {
        manager.EditDocument([](YXMLItem& document) {
            document.GetSubItems()[2]->GetSubItems()[0]->Delete();
            return true;
        });
        desk.user.Key(native::kEnter);  // "Yes"
    });
    desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });  // that it has gone
    Click(u"listbox", u"replace");
    EXPECT_EQ(InFile(), "p1 p2 [F: ]");
    EXPECT_EQ(GetTree().GetSelected(), GetTree().GetRoot()->FindChild(u"F"));
}

TEST_F(PresetWindows, GoOnWhenAnotherProgramHasRenamedTheirFolder) {
    Open();
    const auto selectFolder = [&](std::u16string_view name) {
        GetTree().SetSelected(static_cast<YPresetManagerBase::PresetTree*>(GetTree().GetRoot()->FindChild(name)), true);
        desk.Pump();
    };
    const auto editFolder = [&](const std::function<void(YXMLItem & folder)>& change) {
        manager.EditDocument([&](YXMLItem& document) { return change(*document.GetSubItems()[2]), true; });
    };
    selectFolder(u"F");
    editFolder([](YXMLItem& folder) { folder.SetAttribute(u"Name", u"G"); });
    // The window still looks for F, which the file no longer has, so a message takes the place of
    // loading.
    desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });
    target.value = 0;
    Click(u"listbox", u"load");
    EXPECT_EQ(target.value, 0);

    // Finding G in the tree shows that the failed attempt has also brought the window up to date.
    selectFolder(u"G");
    // MakePreset takes the target's settings, so 33 is set first. The 0 that follows proves that
    // the 33 is loaded from the file, as the window's older copy of p3 holds 3.
    editFolder([&](YXMLItem& folder) {  // replaced there
        target.value = 33;
        *folder.GetSubItems()[0] = manager.MakePreset(u"p3");
    });
    target.value = 0;
    Click(u"listbox", u"load");
    EXPECT_EQ(target.value, 33);
    EXPECT_EQ(manager.currentPresetIndex, 2);
}

TEST_F(PresetWindows, AnEditorMayCloseThemDuringAQuestion) {
    Open();
    // Destroys the window while its own click is still being handled. The click has to return
    // without touching it, and nothing may be deleted.
    desk.user.WhenIdle([&] { manager.window.reset(); });
    Click(u"listbox", u"delete");
    EXPECT_EQ(InFile(), "p1 p2 [F: p3]");
}

TEST_F(PresetWindows, TellWhyPresetsCannotBeRead) {
    std::filesystem::remove(user / file);
    // A folder in its place exists but can't be read as a file.
    std::filesystem::create_directory(user / file);
    bool isTold = false;
    // The message comes while Open is still running, so its answer is queued before.
    desk.user.WhenIdle([&] {
        isTold = desk.system.GetActiveWindow() != &GetWindow();
        desk.user.Key(native::kEscape);
    });
    Open();
    EXPECT_TRUE(isTold);
    EXPECT_EQ(GetList().GetItemCount(), 0);
}

TEST_F(PresetWindows, ButtonsStepAndOpenThem) {
    YCaptionButton& presets = YAddPresetButtons(editor, manager);
    const auto buttons = editor.GetExtraCaptionButtons();
    ASSERT_EQ(buttons.size(), 3u);
    manager.currentPresetIndex = 0;
    const auto click = [&](YCaptionButton& button) {
        button.OnStyleButtonClick(editor, false);
        desk.Pump();
    };
    // From p1 the button goes to p2, on into the folder to p3 and around to p1. The other one then
    // goes around backwards to p3.
    for (const int value : {2, 3, 1}) {
        click(*buttons[2]);
        EXPECT_EQ(target.value, value);
    }
    click(*buttons[1]);
    EXPECT_EQ(target.value, 3);
    target.value = 0;
    // With Control held, the same button changes the target's settings and doesn't open the
    // window.
    desk.user.KeyDown(native::kControlKey);
    click(presets);
    desk.user.KeyUp(native::kControlKey);
    EXPECT_NE(target.value, 0);
    EXPECT_FALSE(manager.window);
    click(presets);
    EXPECT_TRUE(GetWindow().IsVisible());
}

TEST_F(PresetWindows, ButtonsTellWhyPresetsCannotBeRead) {
    YAddRandomButton(editor, manager);
    YAddPresetButtons(editor, manager);
    bool isTold = false;
    for (const bool isReadable : {true, false}) {
        WriteDocument("<p/>");  // that there is no preset needs no words
        if (!isReadable) {
            std::filesystem::remove(user / file);
            std::filesystem::create_directory(user / file);
        }
        for (const auto& button : editor.GetExtraCaptionButtons()) {
            isTold = false;
            desk.user.WhenIdle([&] {
                isTold = isTold || desk.system.GetActiveWindow() != &editor;
                desk.user.Key(native::kEscape);
            });
            button->OnStyleButtonClick(editor, false);
            desk.Pump();
            EXPECT_EQ(isTold, !isReadable) << button->name;
        }
    }
}

TEST_F(PresetWindows, MenuListsPresetsOutsideOfFolders) {
    YCaptionButton& presets = YAddPresetButtons(editor, manager, {.opensMenu = true});
    // The menu starts on its first entry. With p1, p2, "Add" and "Edit" in it, one step down
    // reaches p2 and three reach "Edit", while p3 is left out because it lies in F.
    const auto choose = [&](int downs) {
        desk.user.WhenIdle([&, downs] {
            for (int i = 0; i < downs; i++)
                desk.user.Key(native::kDown);
            desk.user.Key(native::kEnter);
        });
        presets.OnStyleButtonClick(editor, false);
        desk.Pump();
    };
    target.value = 0;
    choose(1);
    EXPECT_EQ(target.value, 2);
    EXPECT_FALSE(manager.window);
    choose(3);  // "Edit" stands behind "Add"
    EXPECT_TRUE(GetWindow().IsVisible());
}

TEST_F(PresetWindows, TakeInWhatAnExchangeBrings) {
    std::string digits;
    // The reply is hexadecimal, two digits for a byte: "<" gives 3C. The text has to be plain
    // ASCII, as a higher byte would give a negative index where char is signed.
    for (const char byte : std::string("<presets><preset name=\"Theirs\" ExchangeIndex=\"3\"/></presets>")) {
        digits += "0123456789ABCDEF"[byte >> 4];
        digits += "0123456789ABCDEF"[byte & 15];
    }
    const TestServer server([&](const TestServer::Client& client, const std::string& request) {
        client.Send(TestServer::Reply(request.find("cmd=receive") != std::string::npos ? digits : "OK"));
    });
    manager.exchangeEndpoint = YString(server.GetURL() + "/exchange");
    Open();
    // The window shows what the file has and doesn't wait for the server.
    EXPECT_EQ(GetList().GetItemCount(), 2);
    // The reply comes in real time but the desktop's clock is simulated, so the wait has to move
    // that clock and handle events itself.
    EXPECT_TRUE(test::WaitUntil([&] { return GetList().GetItemCount() == 3; },
                                [&] {
                                    desk.user.Advance(60);
                                    desk.Pump();
                                }));
    const size_t requests = server.GetRequests().size();
    Open();  // again, on the same day
    EXPECT_EQ(server.GetRequests().size(), requests);
}

TEST_F(PresetWindows, AnExchangeTellsThatItHasMendedTheFile) {
    const std::string whole = user.ReadFile(file);
    // Cuts off the end, so the document isn't closed and counts as damaged.
    user.WriteFile(file, whole.substr(0, whole.size() - 20));
    manager.exchangeEndpoint = u"http://127.0.0.1:1/";  // nobody is there
    YString message;
    desk.user.WhenIdle([&] {
        // The window opened last is the message, and its text is in the control "Info".
        if (YControl* info = FindControl(*desk.windows.GetWindows().back(), u"Info"))
            message = dynamic_cast<YControlContent&>(*info).GetContent()->GetText();
        desk.user.Key(native::kEnter);
    });
    Open();
    EXPECT_GE(message.FindNoCase(u"Testpresets.xml.bak"), 0) << message;
}
