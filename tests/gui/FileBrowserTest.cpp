/*
 * Works the file selector, its folder tree and its file list on real files in a temporary folder.
 * A test opens the selector on some root, presses buttons through Press, which queues the answers
 * to the boxes, and then compares what the controls show with what is on the disk. Selecting a
 * folder in the tree decides what the list shows, and filters decide which files and how much of
 * their names. Further tests cover icons and settings that folders carry, and icons looked up in a
 * made-up desktop theme.
 */
#include <gmock/gmock.h>

#include "gui/TestDesktop.h"
#include "io/YModule.h"
#include "io/YPath.h"
#include "lists/YDirectoryTreeControl.h"
#include "lists/YFileIcons.h"
#include "lists/YFileListBox.h"
#include "lists/YFileSelector.h"
#include "support/TestHome.h"
#include "tools/window/YControlsWindow.h"

namespace fs = std::filesystem;

namespace {

constexpr int kTab = native::kTab, kEnter = native::kEnter;

struct FileBrowser : testing::Test {
    // The files hold their own letter, so a rename that overwrites another file shows in the
    // content. "outside" lies beside the root "disk" and is reached from it through the link in
    // Video, so deleting Video tells whether links are followed.
    FileBrowser() {
        fs::create_directories(folder / "disk/Music/live");
        fs::create_directories(folder / "disk/Video");
        fs::create_directories(folder / "outside");
        folder.WriteFile("outside/song.wav", "kept");
        folder.WriteFile("disk/Music/a.ypresets", "a");
        folder.WriteFile("disk/Music/b.ypresets", "b");
        folder.WriteFile("disk/Music/c.wav", "");
        fs::create_directory_symlink(folder / "outside", folder / "disk/Video/link");
    }

    YFileSelector& Open(const YString& rootPath, std::vector<YFileFilter> filters = {{u"Presets", {u"ypresets"}}}) {
        auto& selector = window.AddChild<YFileSelector>(u"files", rootPath, std::move(filters));
        window.SetClientControl(&selector);
        window.SetWindowRect(YRect::At({0, 0}, 800, 500));
        window.Open();
        desk.Pump();
        return selector;
    }
    YString Path(const std::string& name) const { return YPathFromBytes(folder / name); }
    // Found by name in the window, so Tree and Press also work for a test that adds a control of
    // that name itself instead of opening a selector. List works the same way.
    YDirectoryTreeControl& Tree() { return YGetControl<YDirectoryTreeControl>(window, u"DirectoryTree"); }
    YFileListBox& List() { return YGetControl<YFileListBox>(window, u"FileList"); }
    // Gives the names as the user reads them, which may lack the ending, not the names on the
    // disk.
    std::vector<std::string> Listed() {
        std::vector<std::string> names;
        for (int i = 0; i < List().GetItemCount(); i++)
            names.push_back(List().GetItemAt(i).shownText.ToUtf8());
        return names;
    }

    // The user answers every box that comes. Without keys none may come.
    void Press(YControl& control, std::u16string_view button, std::u16string typed, std::vector<int> keys) {
        // The answers are queued before the click because the box they are meant for appears as a
        // result of it. The typed text comes before the keys, and the actions hold copies, as they
        // run later.
        if (!typed.empty())
            desk.user.WhenIdle([=, this] { desk.user.Type(typed); });
        for (const int key : keys)
            desk.user.WhenIdle([=, this] { desk.user.Key(key); });
        YGetControl<YButton>(control, button).Click({});
        desk.Pump();
        desk.Pump();
    }

    // Selects the folder on the way, so the selection of the tree is changed afterwards.
    const YContentDataRef ContentOf(const std::string& path) {
        Tree().SelectPath(Path(path));
        return Tree().GetSelected()->GetContent(Tree());
    }

    // Everything on the disk, files with their content.
    std::string Describe() const {
        // Sorted through a set, as the order in which a directory is read isn't defined.
        std::set<std::string> entries;
        for (const auto& entry : fs::recursive_directory_iterator(folder / "")) {
            const std::string name = fs::relative(entry.path(), folder / "").string();
            entries.insert(entry.is_regular_file() ? name + "=" + folder.ReadFile(name) : name);
        }
        std::string all;
        for (const std::string& entry : entries)
            all += entry + "\n";
        return all;
    }

    // Declared in the order they are needed: the window is destroyed first, then the desktop, and
    // the folder with its files last.
    const TestFolder folder;
    TestDesktop desk;
    TestWindow window;
};

}  // namespace

TEST_F(FileBrowser, FoldersAreCreatedRenamedAndDeleted) {
    Open(Path("disk"));
    // The steps run on the same disk and depend on the ones before: "new" of the first row is what
    // the fifth tries to rename. A second Enter closes the message that follows a refusal, for
    // example when "c.wav" is already a file or "../Music" would leave the folder. Creating
    // "live", which exists, just goes there. Enter alone on a delete box keeps the folder; Tab has
    // to move to the other button first.
    const struct {
        const char* selected;
        const char16_t* button;
        const char16_t* typed;
        std::vector<int> keys;
        const char* current;  // afterwards
        const char* gone;
        const char* there;
    } cases[] = {
        {"disk/Music", u"create", u" new/deeper ", {kEnter}, "disk/Music/new/deeper", "", "disk/Music/new/deeper"},
        {"disk/Music", u"create", u"live", {kEnter}, "disk/Music/live", "", "disk/Music/live"},
        {"disk/Music", u"create", u"c.wav", {kEnter, kEnter}, "disk/Music", "", "disk/Music/c.wav"},
        {"disk/Music/live", u"rename", u"<b>", {kEnter}, "disk/Music/<b>", "disk/Music/live", "disk/Music/<b>"},
        {"disk/Music/new", u"rename", u"<b>", {kEnter, kEnter}, "disk/Music/new", "", "disk/Music/new/deeper"},
        {"disk/Music", u"rename", u"../Music", {kEnter, kEnter}, "disk/Music", "Music", "disk/Music"},
        {"disk/Music", u"rename", u" ", {kEnter}, "disk/Music", "", "disk/Music"},
        {"disk", u"rename", u"", {}, "disk", "", "disk"},
        {"disk", u"delete", u"", {}, "disk", "", "disk"},
        {"disk/Video", u"delete", u"", {kEnter}, "disk/Video", "", "disk/Video"},
        {"disk/Video", u"delete", u"", {kTab, kEnter}, "disk/Music", "disk/Video", "outside/song.wav"},
    };
    for (const auto& step : cases) {
        Tree().SelectPath(Path(step.selected), true);
        Press(Tree(), step.button, step.typed, step.keys);
        EXPECT_EQ(Tree().GetCurrentPath(), Path(step.current)) << step.selected;
        EXPECT_EQ(List().GetFolderPath(), Path(step.current)) << step.selected;
        EXPECT_TRUE(fs::exists(folder / step.there)) << step.there;
        // An empty name means there is nothing to check; without this condition it would stand for
        // the test folder itself, which exists.
        EXPECT_FALSE(*step.gone && fs::exists(folder / step.gone)) << step.gone;
    }
    // Looks at the whole disk once more, so a stray folder or a lost file is noticed even where no
    // step asked for it. The song is still there although the link to its folder was deleted with
    // Video.
    EXPECT_EQ(Describe(),
              "disk\ndisk/Music\ndisk/Music/<b>\ndisk/Music/a.ypresets=a\ndisk/Music/b.ypresets=b\n"
              "disk/Music/c.wav=\ndisk/Music/new\ndisk/Music/new/deeper\noutside\noutside/song.wav=kept\n");
}

TEST_F(FileBrowser, FilesAreRenamedAndDeleted) {
    Open(Path("disk/Music"));
    EXPECT_THAT(Listed(), testing::ElementsAre("a", "b"));
    List().SetSelected(0);
    // The hidden ending is added to what is typed, so "b" means b.ypresets, which exists. The
    // rename is refused, and both files must keep their own content.
    Press(List(), u"rename", u"b", {kEnter, kEnter});
    EXPECT_EQ(folder.ReadFile("disk/Music/a.ypresets"), "a");
    EXPECT_EQ(folder.ReadFile("disk/Music/b.ypresets"), "b");
    List().multiSelection = true;
    // Blanks around the name are dropped and the ending is added. The renamed file moves behind
    // "b" in the sorted list, and the selection has to go with it from row 0 to row 1.
    Press(List(), u"rename", u" z ", {kEnter});
    EXPECT_FALSE(List().GetItemAt(0).isSelected);
    EXPECT_TRUE(List().GetItemAt(1).isSelected);
    EXPECT_THAT(Listed(), testing::ElementsAre("b", "z"));
    EXPECT_EQ(List().GetSelectedName(), u"z.ypresets");
    EXPECT_EQ(folder.ReadFile("disk/Music/z.ypresets"), "a");
    // Enter alone answers the question with no, so nothing is deleted.
    Press(List(), u"delete", u"", {kEnter});
    EXPECT_THAT(Listed(), testing::ElementsAre("b", "z"));
    Press(List(), u"delete", u"", {kTab, kEnter});
    EXPECT_THAT(Listed(), testing::ElementsAre("b"));
    EXPECT_FALSE(fs::exists(folder / "disk/Music/z.ypresets"));
    Press(List(), u"delete", u"", {kTab, kEnter});
    // With the shown files gone there is nothing to delete or rename, so no box may come. The file
    // c.wav is still in the folder but hidden by the filter, and must not be hit instead.
    Press(List(), u"delete", u"", {});
    Press(List(), u"rename", u"", {});
    EXPECT_TRUE(fs::exists(folder / "disk/Music/c.wav"));
}

TEST_F(FileBrowser, DisksAreNeitherRenamedNorDeleted) {
    Open({});
    for (const YString& path : {YString(), YString(u"/")})
        for (const std::u16string_view button : {u"rename", u"delete"}) {
            // Both the top of the tree and "/" can be selected, but the buttons must do nothing:
            // no keys are given, so no box may come.
            Tree().SelectPath(path);
            EXPECT_EQ(Tree().GetCurrentPath(), path);
            Press(Tree(), button, u"", {});
        }
    Tree().SelectPath({});
    // There is no folder to create this in at the top of the tree. Joined to nothing, the name
    // would be a relative path and end up in the working directory of the process, which is what
    // the check looks at.
    Press(Tree(), u"create", u"quellform", {kEnter, kEnter});
    EXPECT_FALSE(fs::exists("quellform")) << "in the folder of the host";
}

TEST_F(FileBrowser, FilesFollowFolderAndFilters) {
    YFileSelector& selector = Open(Path("disk"), {{u"Presets", {u"ypresets"}}});
    // Collects both notifications in one string, so their order and number are checked together at
    // the end.
    std::string heard;
    selector.onFolderChanged.AddHandler(&window, [&](const YOnNotifyParams&) { heard += "folder "; });
    selector.onFileActivated.AddHandler(&window, [&](const YOnNotifyParams&) { heard += "file "; });
    Tree().SelectPath(Path("disk/Music"), true);
    desk.Pump();
    EXPECT_THAT(Listed(), testing::ElementsAre("a", "b"));
    // Finds the file despite the different letter case, and the selection outlives the change of
    // filters on the next line.
    selector.SelectFile(u"B.YPRESETS");
    selector.SetFilters({{u"All", {u"wav", u"ypresets"}}});
    // With two endings in one filter the names are shown in full, as they couldn't be told apart
    // otherwise. With the single ending before, it was left out.
    EXPECT_THAT(Listed(), testing::ElementsAre("a.ypresets", "b.ypresets", "c.wav"));
    EXPECT_EQ(selector.GetSelectedFileName(), u"b.ypresets");
    EXPECT_EQ(selector.GetCurrentDirectory(), u"Music");
    // The filters act together: the one without endings lets c.wav in, while the ending known from
    // the first one stays hidden.
    selector.SetFilters({{u"Presets", {u"ypresets"}}, {u"All", {}}});
    EXPECT_THAT(Listed(), testing::ElementsAre("a", "b", "c.wav"));
    List().SetSelected(2);
    // This name is shown with its ending, so the typed one is taken as it stands, and c.wav can
    // become d.wav and back.
    Press(List(), u"rename", u"d.wav", {kEnter});
    Press(List(), u"rename", u"c.wav", {kEnter});
    EXPECT_EQ(selector.GetSelectedFileName(), u"c.wav");

    const YPoint row = List().GetScreenOrigin() + List().GetItemRect(2).TopLeft() + YPoint{5, 5};
    desk.user.Advance(200);
    desk.user.Click({row.x, row.y});
    desk.user.Click({row.x, row.y});
    desk.Pump();
    // Enough time that the next clicks aren't counted together with the two before.
    desk.user.Advance(1000);
    // Three row heights below the third row, where the list is empty. A double click there must
    // neither activate a file nor drop the selection.
    const YPoint below = row + YPoint{0, 3 * List().GetItemRect(2).Height()};
    desk.user.Click({below.x, below.y});
    desk.user.Click({below.x, below.y});
    desk.Pump();
    // One folder change and one activated file. Filters, renames and the double click on empty
    // space have added nothing.
    EXPECT_EQ(heard, "folder file ");
    EXPECT_EQ(selector.GetSelectedFileName(), u"c.wav");

    YXMLItem state;
    selector.SaveState(state);
    selector.SelectFolder(Path("disk/Video"));
    // Video contains just a link, which isn't listed as a file. Restoring the state must then
    // bring back both the folder and the file in it.
    EXPECT_THAT(Listed(), testing::IsEmpty());
    selector.RestoreState(state);
    EXPECT_EQ(selector.GetCurrentDirectory(), u"Music");
    EXPECT_EQ(selector.GetSelectedFileName(), u"c.wav");

    // Tells sorting by shown names from sorting by file names: a blank comes before a dot, so "a
    // b.ypresets" would stand before "a.ypresets", but "a" stands before "a b".
    folder.WriteFile("disk/Music/a b.ypresets", "");
    selector.SetFilters({{u"Presets", {u"ypresets"}}});
    EXPECT_THAT(Listed(), testing::ElementsAre("a", "a b", "b")) << "as they are shown";

    // The folder vanishes behind the back of the selector. Listing again must cope with that and
    // leave an empty list that can't be used.
    fs::remove_all(folder / "disk/Music");
    selector.Relist();
    EXPECT_THAT(Listed(), testing::IsEmpty());
    EXPECT_FALSE(List().IsEnabled());
}

TEST_F(FileBrowser, ATreeMayHoldFilesBehindTheFolders) {
    folder.WriteFile("disk/Music/live/one.wav", "");
    // Stands alone, without a selector. The name is the one Tree looks for.
    auto& tree = window.AddChild<YDirectoryTreeControl>(u"DirectoryTree", Path("disk/Music"), true, true);
    auto& row = tree.AddLayout<YLayoutTop>();
    tree.AddDirectoryButtons(&row, true);
    window.SetClientControl(&tree);
    window.SetWindowRect(YRect::At({0, 0}, 400, 400));
    window.Open();
    desk.Pump();

    std::string shown;
    // Handed to itself as an argument, since a lambda has no name to call itself by. Children go
    // in brackets behind their parent, so the folder "live" with one file gives "live(one.wav ) ".
    const auto list = [&](YTreeItem& item, const auto& listItem) -> void {
        for (const auto& child : item.GetChildren()) {
            shown += child->GetText().ToUtf8() + (child->HasChildren() ? "(" : " ");
            listItem(*child, listItem);
            shown += child->HasChildren() ? ") " : "";
        }
    };
    list(*tree.GetRoot(), list);
    EXPECT_EQ(shown, "live(one.wav ) a.ypresets b.ypresets c.wav ");
    tree.SelectPath(Path("disk/Music/a.ypresets"));
    EXPECT_EQ(tree.GetCurrentPath(), Path("disk/Music/a.ypresets"));
    Press(tree, u"delete", u"", {});  // is for folders
    EXPECT_TRUE(fs::exists(folder / "disk/Music/a.ypresets"));

    const auto& button = YGetControl<YButton>(tree, u"create");
    EXPECT_EQ(button.GetControlType(), YControlType::NoBackground);
    EXPECT_LT(button.GetScreenOrigin().y, tree.GetScreenOrigin().y + 50) << "in the row above the tree";

    const auto getRootText = [&] { return tree.GetRoot()->GetContent(tree)->GetText(); };
    tree.SetRootContent(YContentDataRef::FromText(u"My songs"));
    EXPECT_EQ(getRootText(), u"My songs");
    // A new root drops the content that was set for the old one.
    tree.SetRootPath(Path("outside"));
    EXPECT_EQ(getRootText(), u"Root");
}

TEST_F(FileBrowser, ShortcutsLeadAnywhereAndBack) {
    YFileSelector& selector = Open({});
    const char* home = std::getenv("HOME");
    Press(Tree(), u"2", u"", {});
    // The shortcut makes the home folder the root of the tree. The current directory is then given
    // as a full path, not as an empty one relative to the root.
    EXPECT_EQ(Tree().GetRootPath(), YPathFromBytes(home));
    EXPECT_EQ(selector.GetCurrentDirectory(), YPathFromBytes(home));
    // This folder isn't below the present root, and the selector has to get there all the same. It
    // answers with the full path, where a folder below the root gives a short one such as "Music".
    selector.SelectFolder(Path("disk/Music"));
    EXPECT_EQ(selector.GetCurrentDirectory(), Path("disk/Music"));
    Press(Tree(), u"0", u"", {});
    EXPECT_EQ(Tree().GetCurrentPath(), u"");
}

TEST_F(FileBrowser, DrivesAreChosenFromAMenu) {
    YFileSelector& selector = Open({});
    // Leaving the menu with Escape must keep the root as it was; the second time the first entry
    // is chosen and becomes the root.
    Press(Tree(), u"Drives", u"", {native::kEscape});
    EXPECT_EQ(Tree().GetRootPath(), u"");
    desk.user.Advance(200);
    Press(Tree(), u"Drives", u"", {native::kHome, kEnter});
    EXPECT_EQ(Tree().GetRootPath(), u"/");
    EXPECT_EQ(selector.GetCurrentDirectory(), u"/");
}

TEST_F(FileBrowser, AnyNameCanBeAskedFor) {
    // Names that are easily damaged on their way through a box: markup, a line break, bytes that
    // aren't UTF-8, blanks at the ends, a placeholder, and 255 letters, the longest name that
    // common Linux file systems take.
    const std::string names[] = {"<b>&amp;<", "two\nlines", "bytes\xff\xfe", " spaces ", "{0}", std::string(255, 'x')};
    for (const std::string& name : names) {
        folder.WriteFile("outside/" + name, "old");
        fs::create_directory(folder / ("disk/Music/" + name));
    }
    Open(Path("disk/Music"), {});
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        Tree().SelectPath(Path("disk/Music/" + name), true);
        // Draws the names as well, since painting has to get along with them too.
        window.PaintWindow(true);
        // Accepts the name the box offers without typing. The folder must keep its exact name,
        // though blanks around a typed one are dropped.
        Press(Tree(), u"rename", u"", {kEnter});
        EXPECT_TRUE(fs::exists(folder / ("disk/Music/" + name)));
        Press(Tree(), u"delete", u"", {kTab, kEnter});
        EXPECT_FALSE(fs::exists(folder / ("disk/Music/" + name)));
    }
    List().SetFolder(Path("outside"), {});
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        List().SetSelected(List().FindItemByText(YPathFromBytes(name)));
        // Compares bytes, so a name that isn't valid UTF-8 must survive the way into a string and
        // back.
        EXPECT_EQ(YPathToBytes(List().GetSelectedPath()), folder / ("outside/" + name));
        window.PaintWindow(true);
        Press(List(), u"rename", u"", {kEnter});
        EXPECT_EQ(folder.ReadFile("outside/" + name), "old");
        Press(List(), u"delete", u"", {kTab, kEnter});
        EXPECT_FALSE(fs::exists(folder / ("outside/" + name)));
    }
    // What was there before is still there, so each delete has hit its own file.
    EXPECT_THAT(Listed(), testing::ElementsAre("song.wav"));
}

TEST_F(FileBrowser, LinksMayLeadInCircles) {
    // Leads back to the folder above it, so a walk that follows links would never end.
    fs::create_directory_symlink(folder / "disk", folder / "disk/Music/again");
    YFileSelector& selector = Open(Path("disk"));
    // The path is kept as it was asked for, with its rounds, and isn't shortened to "Music".
    selector.SelectFolder(Path("disk/Music/again/Music/again/Music"));
    EXPECT_EQ(selector.GetCurrentDirectory(), u"Music/again/Music/again/Music");
    EXPECT_THAT(Listed(), testing::ElementsAre("a", "b"));
    selector.SelectFolder(Path("disk/Music/again"));
    // Takes away the link itself. If the delete went through it, it would empty the whole disk
    // folder, including a.ypresets.
    Press(Tree(), u"delete", u"", {kTab, kEnter});
    EXPECT_EQ(folder.ReadFile("disk/Music/a.ypresets"), "a");
    EXPECT_FALSE(fs::exists(folder / "disk/Music/again"));
}

TEST_F(FileBrowser, FoldersCarryTheirOwnLook) {
    YBitmap picture(64, 32);
    picture.Fill(YColor(255, 0, 0));
    picture.SavePNGFile(Path("disk/.directoryicon"));
    picture.Fill(YColor(0, 0, 255));
    picture.SavePNGFile(Path("disk/Music/.directoryicon"));
    // Can't be read as a picture, so Video is expected to show the red one of the folder above. In
    // the same way "live", which has none of its own, gets the blue one of Music.
    folder.WriteFile("disk/Video/.directoryicon", "no picture");
    // The name of the font is found in any letter case. An unknown one, as in "live", gives the
    // normal font, while a file that can't be parsed, as in Video, gives none.
    folder.WriteFile("disk/Music/.dirsettings", "<settings font=\"BOLD\"/>");
    folder.WriteFile("disk/Music/live/.dirsettings", "<settings font=\"Gothic\"/>");
    folder.WriteFile("disk/Video/.dirsettings", "<settings");
    fs::create_directory(folder / "disk/Endless");
    // Reading from here never reaches an end, so the settings and the picture must be given up
    // instead of being read to the last byte.
    fs::create_symlink("/dev/zero", folder / "disk/Endless/.dirsettings");
    fs::create_symlink("/dev/zero", folder / "disk/Endless/.directoryicon");
    Open(Path("disk"));
    const struct {
        const char* folder;
        bool isBlue;
        std::optional<YStdFont> font;
    } cases[] = {
        {"disk/Music", true, YStdFont::Bold},
        {"disk/Music/live", true, YStdFont::Normal},
        {"disk/Video", false, {}},
        {"disk/Endless", false, {}},
    };
    for (const auto& [path, isBlue, font] : cases) {
        const YContentDataRef content = ContentOf(path);
        EXPECT_EQ(content->font, font) << path;
        const auto* icon = std::get_if<std::shared_ptr<const YBitmap>>(&content->picture);
        ASSERT_TRUE(icon) << path;
        // The pictures are 64 by 32 and are made smaller with their proportions kept, which gives
        // 16 by 8.
        EXPECT_EQ((*icon)->GetWidth(), 16) << path;
        EXPECT_EQ((*icon)->GetHeight(), 8) << path;
        // Row 4, column 8 is the middle of the small picture, away from edges that scaling may
        // have blended.
        const YColor middle = (*icon)->GetRow(4)[8];
        EXPECT_EQ(middle.blue > middle.red, isBlue) << path;
    }
}

TEST_F(FileBrowser, FilesHaveTheIconsOfTheDesktop) {
    const TestHome home;
    const std::string data = "home/.local/share/";
    for (const char* path : {"mime", "icons/default", "icons/Mine/16/files", "icons/Mine/32/files", "icons/Base/small"})
        fs::create_directories(home / (data + path));
    // Each line is a weight, a type and a pattern. "my.best.SONG.gz" fits both *.song.gz and *.gz,
    // and has to get the type of the first.
    home.WriteFile(data + "mime/globs2",
                   "# made\n60:application/x-song:*.song.gz\n50:application/gzip:*.gz\n"
                   "50:audio/x-wav:*.wav\n50:text/x-notes:*.notes\n");
    home.WriteFile(data + "mime/generic-icons", "text/x-notes:my-notes\n");
    // The themes form a chain: default leads to Mine, and Mine to Gone and Base. No theme named
    // Gone is made here, so the search has to pass over it to reach Base.
    home.WriteFile(data + "icons/default/index.theme", "[Icon Theme]\nInherits=Mine\n");
    home.WriteFile(data + "icons/Mine/index.theme",
                   "[Icon Theme]\nInherits=Gone,Base\n[16/files]\nSize=16\nContext=MimeTypes\n"
                   "[32/files]\nContext=MimeTypes\nSize=32\n");
    // The second section has the smallest int as its size, which can't be negated, so comparing
    // sizes must cope with it.
    home.WriteFile(data + "icons/Base/index.theme",
                   "[small]\nSize=8\nContext=mimetypes\n[broken]\nSize=-2147483648\nContext=mimetypes\n");
    const auto draw = [&](const std::string& name, int size, YColor color) {
        YBitmap picture(size, size);
        picture.Fill(color);
        picture.SavePNGFile(YPathFromBytes(home / (data + "icons/" + name)));
    };
    const YColor red(255, 0, 0), green(0, 255, 0), blue(0, 0, 255);
    // There is no icon for audio/x-wav itself, so a.wav falls back to this general one, made
    // smaller from 32 to 16.
    draw("Mine/32/files/audio-x-generic.png", 32, red);
    draw("Mine/32/files/application-x-song.png", 32, red);
    draw("Mine/16/files/application-x-generic.png", 16, blue);
    draw("Base/small/my-notes.png", 8, blue);
    // In the second round the song icon of size 16 is green while the one of size 32 stays red. So
    // the right size must be chosen, and nothing may be left over from the first round.
    for (const YColor song : {red, green}) {  // a new module looks again
        draw("Mine/16/files/application-x-song.png", 16, song);
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
        // The small icon of b.notes keeps its 8 pixels and isn't blown up to 16. A name like
        // ".wav" counts as having no ending, and gets the same general icon as an unknown ending.
        const struct {
            YString name;
            int size;
            uint8_t YColor::*channel;
        } cases[] = {{u"my.best.SONG.gz", 16, song == red ? &YColor::red : &YColor::green},
                     {u"a.wav", 16, &YColor::red},
                     {u"b.notes", 8, &YColor::blue},
                     {u".wav", 16, &YColor::blue},
                     {u"a.no such ending", 16, &YColor::blue}};
        for (const auto& [name, size, channel] : cases) {
            const auto icon = YFindFileIcon(name, 16);
            ASSERT_TRUE(icon) << name;
            EXPECT_EQ(icon->GetWidth(), size) << name;
            EXPECT_GT(icon->GetRow(4)[4].*channel, 200) << name;
        }
        // Icons are expected where files of any kind are listed, and none where a filter leaves
        // just one kind.
        const std::pair<std::vector<YFileFilter>, bool> lists[] = {{{}, true}, {{{u"Sounds", {u"wav"}}}, false}};
        for (const auto& [filters, hasIcons] : lists) {
            YFileSelector selector(nullptr, u"files", Path("disk/Music"), filters);
            const auto& list = YGetControl<YFileListBox>(selector, u"FileList");
            // c.wav is the last row in both lists, so the same file is compared with and without
            // the filter.
            EXPECT_EQ(list.GetItemAt(list.GetItemCount() - 1).icon != nullptr, hasIcons) << "c.wav";
        }
        // Lets go of the module, so the next round makes a new one that reads the icons again.
        YReleaseModuleInstance();
    }
}

TEST_F(FileBrowser, RowsHaveRoomForTheirIcons) {
    // Changed before the controls are made. The list and the tree must then both go beyond the row
    // height of the style, to 36.
    desk.style.scale = 2;  // but its rows stay 20 high
    Open(Path("disk/Music"), {});
    EXPECT_EQ(List().GetItemRect(0).Height(), 36);
    EXPECT_EQ(Tree().GetItemRect(*Tree().GetRoot()).Height(), 36);
}

TEST_F(FileBrowser, ListsMayShowFoldersBehindTheFiles) {
    fs::create_directory(folder / "disk/Music/Aa");
    auto& list = window.AddChild<YFileListBox>(u"FileList", true);
    list.SetFolder(Path("disk/Music"), {});
    // The folders are sorted among themselves behind the files, so "Aa" comes after "c.wav".
    EXPECT_THAT(Listed(), testing::ElementsAre("a.ypresets", "b.ypresets", "c.wav", "Aa", "live"));
    list.SetSelected(3);
    // Row 3 is the folder "Aa". It can be selected, but the list gives no path for it, so a caller
    // can't take it for a file.
    EXPECT_EQ(list.GetSelectedPath(), u"");
    // A row has one line, so a line break in a name is shown as a blank.
    EXPECT_EQ(YFileListBoxItem(u"two\nlines", u"two\nlines").GetContent(list, false)->GetText(), u"two lines");
}
