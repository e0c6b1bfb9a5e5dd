/*
 * Runs file dialogs, the directory tree and file listing against a small real folder, with a
 * simulated user who types and clicks. Steps for a modal dialog are queued with WhenIdle before
 * ShowModal, because that call returns only when the dialog has closed; modeless dialogs are
 * driven with Pump. Two system calls are replaced for this program, so that a folder can act as a
 * silent disk or refuse writing. The atomics link the tests with the replaced opendir, which may
 * run on other threads.
 */
#include <dirent.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>

#include "controls/YEdit.h"
#include "gui/TestDesktop.h"
#include "io/YDiskAnswer.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YDirectoryTreeControl.h"
#include "lists/YFileDialog.h"
#include "support/TestFolder.h"
#include "support/WaitUntil.h"
#include "tools/window/YControlsWindow.h"

namespace {

YString PathOf(const std::filesystem::path& path) { return YPathFromBytes(path.string()); }

struct FileDialogs : testing::Test {
    // The tests count on this content: a.ypresets is the one file in Music that passes the filter,
    // and both Music/live and Video are empty.
    FileDialogs() {
        std::filesystem::create_directories(folder / "Music/live");
        std::filesystem::create_directory(folder / "Video");
        folder.WriteFile("Music/a.ypresets", "old");
        folder.WriteFile("Music/b.txt", "");
    }
    const std::vector<YFileFilter> filters{{u"Preset directories", {u"ypresets"}}};
    const TestFolder folder;
    TestDesktop desk;
};

// The test's thread sets and clears this while other threads poll it in opendir, so it has to be
// atomic.
std::atomic<bool> isDead = false;
std::atomic<int> openedLinks = 0;  // to folders

}  // namespace

// Stands in for the system's: folders named "dead" are on a disk that doesn't answer for a while.
DIR* opendir(const char* path) {
    // RTLD_NEXT finds the definition after this one, the C library's. Calling opendir by name here
    // would enter this function again without end.
    static const auto open = reinterpret_cast<DIR* (*)(const char*)>(dlsym(RTLD_NEXT, "opendir"));
    openedLinks += std::string_view(path).ends_with("/link");
    // The whole path is searched, so folders below count too: "Music/dead/sys" waits just as
    // "Music/dead" does. The flag is read again in each round, and clearing it ends the wait.
    while (isDead && std::string_view(path).find("/dead") != std::string_view::npos) {
        // On Linux the main thread's id equals the process id. Waiting there would never end,
        // because the test that must clear isDead runs on that same thread. So this records a
        // failure and returns as if the folder could not be opened.
        if (gettid() == getpid()) {
            ADD_FAILURE() << "The host would stand still for " << path;
            return nullptr;
        }
        usleep(1000);
    }
    return open(path);
}

// Stands in for the system's: in folders named "media" only the system may write, even if this user may do everything.
int access(const char* path, int mode) noexcept {
    static const auto ask = reinterpret_cast<int (*)(const char*, int)>(dlsym(RTLD_NEXT, "access"));
    // Refuses if writing is among the rights asked for and the path ends in "/media". Reading
    // there, and anything asked about "media/stick", gets the system's own answer.
    return (mode & W_OK) && std::string_view(path).ends_with("/media") ? -1 : ask(path, mode);
}

// Result 1 means that the name was accepted, 2 that the dialog was left with Escape. "a" becomes
// a.ypresets, which exists, so a question comes up: Enter alone returns to the dialog, while Tab
// moves to the other button first. A typed ending gets the filter's ending as well, and an empty
// name doesn't close the dialog.
TEST_F(FileDialogs, SaveUnderANewNameOrAskBeforeOneThatExists) {
    const struct {
        std::u16string name;
        std::vector<int> keys;  // then Escape until the dialog has gone
        int result;
        const char16_t* saved;
    } cases[] = {
        {u"new", {native::kEnter}, 1, u"new.ypresets"},
        {u"b.ypresets", {native::kEnter}, 1, u"b.ypresets.ypresets"},
        {u"a", {native::kEnter, native::kTab, native::kEnter}, 1, u"a.ypresets"},  // "No" is the default
        {u"a", {native::kEnter, native::kEnter}, 2, u"a.ypresets"},
        {u"", {native::kEnter}, 2, u""},
    };
    for (const auto& [name, keys, result, saved] : cases) {
        YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters, PathOf(folder / ""));
        dialog.GetWindowOptions().savesFile = false;
        dialog.SetCurrentDirectory(PathOf(folder / "Music"));
        desk.user.WhenIdle([&] { desk.user.Type(name); });
        for (const int key : keys)
            desk.user.WhenIdle([&, key] { desk.user.Key(key); });
        if (result == 2)
            for (int i = 0; i < 2; i++)
                desk.user.WhenIdle([&] {
                    if (dialog.IsVisible())
                        desk.user.Key(native::kEscape);
                });
        EXPECT_EQ(dialog.ShowModal(), result) << YString(saved).ToUtf8();
        EXPECT_EQ(dialog.GetFileName(), saved);
        EXPECT_EQ(dialog.GetFilePath(), PathOf(folder / "Music") + (*saved ? u"/" : u"") + saved);
    }
}

TEST_F(FileDialogs, ClickedFilesGiveTheirNames) {
    folder.WriteFile("Music/c.ypresets", "");
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters, PathOf(folder / "Music"));
    dialog.GetWindowOptions().savesFile = false;
    dialog.ShowModeless();
    desk.Pump();
    EXPECT_EQ(dialog.GetFileName(), u"");
    desk.user.Advance(200);
    const YPoint list = YGetControl(dialog, u"FileList").GetScreenOrigin();
    desk.user.Click({list.x + 10, list.y + 10});  // the first one is the current row already
    desk.Pump();
    EXPECT_EQ(dialog.GetFileName(), u"a.ypresets");
    desk.user.Advance(1000);
    // A click on the empty part of the list must not replace what was typed. GetFileName adds the
    // filter's ending to "new".
    YGetControl<YEdit>(dialog, u"filename").SetText(u"new");
    desk.user.Click({list.x + 10, list.y + 100});  // below all files
    desk.Pump();
    EXPECT_EQ(dialog.GetFileName(), u"new.ypresets");
}

// The double click must mean a.ypresets in Music, the folder that is listed, although "live" was
// typed. That file exists, so a question comes up. Had "live" been used, the name would be free
// and the dialog would end with 1 instead of 2.
TEST_F(FileDialogs, DoubleClicksAskLikeOk) {
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters, PathOf(folder / "Music"));
    dialog.GetWindowOptions().savesFile = false;
    desk.user.WhenIdle([&] {
        YGetControl<YEdit>(dialog, u"path").SetText(u"live");  // but the file isn't there
        desk.user.Advance(200);
        const YPoint list = YGetControl(dialog, u"FileList").GetScreenOrigin();
        for (int i = 0; i < 2; i++)
            desk.user.Click({list.x + 10, list.y + 10});
    });
    desk.user.WhenIdle([&] { desk.user.Key(native::kEnter); });  // "No"
    desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });
    EXPECT_EQ(dialog.ShowModal(), 2);
    EXPECT_EQ(dialog.GetFileName(), u"a.ypresets");
}

// Two levels are missing, so the way up leads from "Music/gone/deeper" past "Music/gone" to
// "Music". The file name is kept, and a filter index of 7 must do no harm although there is one
// filter.
TEST_F(FileDialogs, BeginInTheNearestFolderThatIsLeft) {
    YXMLItem state;
    state.SetAttribute(u"Path", PathOf(folder / "Music/gone/deeper"));
    state.SetAttribute(u"FileName", u"a.ypresets");
    state.SetAttribute(u"filterindex", u"7");
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Open, u"Open", filters);
    dialog.RestoreState(state);
    EXPECT_EQ(dialog.GetCurrentDirectory(), PathOf(folder / "Music"));
    EXPECT_EQ(dialog.GetFileName(), u"a.ypresets");
}

// Saving would fail each time in what is left of a stick's path.
TEST_F(FileDialogs, SaveWhereTheUserMayWriteWhenAStickHasGone) {
    std::filesystem::create_directories(folder / "media/stick");
    const YString media = PathOf(folder / "media");
    // What is left of "media/gone/Presets" is "media", where access refuses writing. Open can
    // still use it, but Save returns to the folder in which a new dialog begins. "media/stick"
    // exists and may be written to, so Save keeps it.
    const struct {
        YFileDialog::Mode mode;
        YString last, opened;  // empty: as the first time
    } cases[] = {
        {YFileDialog::Mode::Save, media + u"/stick", media + u"/stick"},
        {YFileDialog::Mode::Save, media + u"/gone/Presets", u""},
        {YFileDialog::Mode::Open, media + u"/gone/Presets", media},
    };
    for (const auto& [mode, last, opened] : cases) {
        YXMLItem state;
        state.SetAttribute(u"Path", last);
        YFileDialog dialog(nullptr, u"dialog", mode, u"Files", filters);
        const YString usual = dialog.GetCurrentDirectory();
        dialog.RestoreState(state);
        EXPECT_EQ(dialog.GetCurrentDirectory(), opened.IsEmpty() ? usual : opened) << last.ToUtf8();
    }
}

TEST_F(FileDialogs, WaitForNoDiskThatDoesNotAnswer) {
    std::filesystem::create_directory_symlink("/proc", folder / "Music/dead");
    // The first state ends in a folder that answers, but the "dead" branch was open in its tree,
    // which must not hold up the restoring. The second state's own folder is on the silent disk,
    // so with dead set the dialog stays in its usual folder.
    for (const char* lastFolder : {"Music/live", "Music/dead/sys"}) {
        YFileDialog last(nullptr, u"dialog", YFileDialog::Mode::Save, u"Last time", filters);
        last.SetCurrentDirectory(PathOf(folder / "Music/dead/sys"));  // it stays open in the tree
        last.SetCurrentDirectory(PathOf(folder / lastFolder));
        YXMLItem state;
        last.SaveState(state);
        for (const bool dead : {false, true}) {
            isDead = dead;
            YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Now", filters);
            const YString usual = dialog.GetCurrentDirectory();
            dialog.RestoreState(state);
            dialog.GetWindowOptions().savesFile = false;
            dialog.ShowModeless();
            desk.Pump();
            const bool isThere = !dead || lastFolder == std::string_view("Music/live");
            EXPECT_EQ(dialog.GetCurrentDirectory(), isThere ? PathOf(folder / lastFolder) : usual) << lastFolder;
        }
        // Threads may still wait in opendir, and clearing the flag lets them go. The next round
        // visits the disk again to build its state, so this waits until it answers.
        isDead = false;
        EXPECT_TRUE(test::WaitUntil([&] { return YDiskAnswers(PathOf(folder / "Music/dead/sys")); }));
    }
}

// There may be thousands of them, and each would take as long as its disk.
TEST_F(FileDialogs, ListLinksWithoutOpeningThem) {
    // One link leads to a folder, the other to a file. Asked for folders alone, the list must tell
    // them apart without calling opendir on the link.
    std::filesystem::create_directory_symlink("/proc", folder / "Music/link");
    std::filesystem::create_symlink("/proc/version", folder / "Music/file");
    openedLinks = 0;
    EXPECT_THAT(YFile::GetFileList(PathOf(folder / "Music"), {.folders = true, .files = false}),
                testing::UnorderedElementsAre(PathOf(folder / "Music/link"), PathOf(folder / "Music/live")));
    EXPECT_EQ(openedLinks, 0);
}

// The state brings last time's folder and name, but the caller has set a name before RestoreState.
// Folder and name must then come from different sources: Music/c.ypresets, not Music/a.ypresets.
// Both files exist, so neither is passed over as missing.
TEST_F(FileDialogs, KeepTheNameThatTheirCallerProposes) {
    folder.WriteFile("Music/c.ypresets", "");
    for (const auto mode : {YFileDialog::Mode::Save, YFileDialog::Mode::Open}) {
        YFileDialog last(nullptr, u"dialog", mode, u"Last time", filters);
        last.SetCurrentDirectory(PathOf(folder / "Music"));
        last.SetFileName(u"a.ypresets");
        YXMLItem state;
        last.SaveState(state);
        YFileDialog dialog(nullptr, u"dialog", mode, u"Now", filters);
        dialog.SetFileName(u"c.ypresets");
        dialog.RestoreState(state);
        EXPECT_EQ(dialog.GetFilePath(), PathOf(folder / "Music/c.ypresets"));
    }
}

TEST_F(FileDialogs, NeedNoMouse) {
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters);
    dialog.GetWindowOptions().savesFile = false;
    const auto then = [&](std::function<void()> step) { desk.user.WhenIdle(std::move(step)); };
    // Queues two steps: one reaches an edit by Tab and replaces its text, the next presses Enter.
    // The edit's name and the text are copied into the step, because it runs after write has
    // returned.
    const auto write = [&](std::u16string_view edit, const YString& text) {
        then([&, edit, text] {
            // The limit of 20 ends the loop if Tab never reaches the edit.
            for (int i = 0; i < 20 && !YGetControl(dialog, edit).HasFocus(); i++) {
                desk.user.Key(native::kTab);
                desk.Pump();
            }
            desk.user.KeyDown(native::kControlKey);
            desk.user.Key('A');
            desk.user.KeyUp(native::kControlKey);
            desk.user.Type(std::u16string(text.View()));
        });
        then([&] { desk.user.Key(native::kEnter); });
    };
    // The first Enter brings up a message about the missing folder, the second closes it. There is
    // no file name yet, so Enter after "live/" just goes to that folder. "new" then completes the
    // path and ends the dialog with 1.
    write(u"path", PathOf(folder / "gone"));
    then([&] { desk.user.Key(native::kEnter); });  // it is not accessible
    write(u"path", PathOf(folder / "Music/live/"));
    write(u"filename", u"new");
    EXPECT_EQ(dialog.ShowModal(), 1);
    EXPECT_EQ(dialog.GetFilePath(), PathOf(folder / "Music/live/new.ypresets"));
}

TEST_F(FileDialogs, OkGoesToTheTypedFolderFirst) {
    using Mode = YFileDialog::Mode;
    const YString music = PathOf(folder / "Music"), video = PathOf(folder / "Video");
    // Save accepts the typed folder and ends at once. Open merely shows a different folder and
    // stays, but with "Music/" the folder is the same as before, so its file is opened. Paths are
    // also tidied: "Music/..//Video" leaves the dialog in "Video".
    const struct {
        Mode mode;
        YString typed;
        int boxes;
        YString folder;  // afterwards
        int result;
    } cases[] = {
        {Mode::Save, music + u"/newer", 0, music + u"/newer", 1},  // than what the tree has listed
        {Mode::Save, video + u"/", 0, video, 1},
        {Mode::Save, PathOf(folder / "gone"), 1, music, 2},
        {Mode::Save, music + u"/..//Video", 0, video, 1},
        {Mode::Save, PathOf(folder / "video"), 0, PathOf(folder / "video"), 1},  // newer, too, and beside "Video"
        {Mode::Open, video, 0, video, 2},                                        // one looks first what is there
        {Mode::Open, music + u"/", 0, music, 1},
    };
    for (const auto& [mode, typed, boxes, left, result] : cases) {
        YFileDialog dialog(nullptr, u"dialog", mode, u"Files", filters);
        dialog.GetWindowOptions().savesFile = false;
        dialog.SetCurrentDirectory(music);
        dialog.SetFileName(u"a.ypresets");
        desk.user.WhenIdle([&, typed = typed] {
            std::filesystem::create_directory(folder / "Music/newer");
            std::filesystem::create_directory(folder / "video");
            YGetControl<YEdit>(dialog, u"path").SetText(typed);
            YGetControl<YButton>(dialog, u"okbutton").Click({});
        });
        // One Escape for each message and one more for a dialog that is still open: the missing
        // folder needs 1 + 1, opening "Video" 0 + 1.
        for (int i = 0; i < boxes + (result == 2); i++)
            desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });
        EXPECT_EQ(dialog.ShowModal(), result) << typed;
        EXPECT_EQ(dialog.GetCurrentDirectory(), left) << typed;
    }
}

// "gone" leads nowhere, but the click comes after it and picks a file in the listed folder, so OK
// must open that file without a message.
TEST_F(FileDialogs, OpenTheFileThatWasClickedWhateverWasTyped) {
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Open, u"Open", filters, PathOf(folder / "Music"));
    dialog.GetWindowOptions().savesFile = false;
    desk.user.WhenIdle([&] {
        YGetControl<YEdit>(dialog, u"path").SetText(u"gone");
        desk.user.Advance(200);
        const YPoint list = YGetControl(dialog, u"FileList").GetScreenOrigin();
        desk.user.Click({list.x + 10, list.y + 10});
    });
    desk.user.WhenIdle([&] { YGetControl<YButton>(dialog, u"okbutton").Click({}); });
    EXPECT_EQ(dialog.ShowModal(), 1);
    EXPECT_EQ(dialog.GetFilePath(), PathOf(folder / "Music/a.ypresets"));
}

// Typing a path leaves Music selected in the tree. A click on its row changes no selection, so
// reacting to changed selections alone would leave "Video" in the edit.
TEST_F(FileDialogs, ShowTheFolderThatIsClickedAlsoWhenItWasSelected) {
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters);
    dialog.GetWindowOptions().savesFile = false;
    dialog.SetCurrentDirectory(PathOf(folder / "Music"));
    dialog.ShowModeless();
    desk.Pump();
    auto& path = YGetControl<YEdit>(dialog, u"path");
    path.SetText(PathOf(folder / "Video"));
    desk.user.Advance(200);
    const auto& tree = YGetControl<YDirectoryTreeControl>(dialog, u"DirectoryTree");
    const YRect row = tree.GetItemRect(*tree.GetSelected()).MovedBy(tree.GetScreenOrigin());
    desk.user.Click({row.right - 10, row.top + 5});
    desk.Pump();
    EXPECT_EQ(path.GetText(), PathOf(folder / "Music"));
}

// Where the host was started, neither "Path" nor "Filename" leads.
TEST_F(FileDialogs, KeepOutOfTheFolderOfTheHost) {
    // The working folder belongs to the whole process, so it is put back at the end. From inside
    // Music, the relative "live" would name a real folder, and it must be refused nevertheless.
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(folder / "Music");
    const YString whole = PathOf(folder / "Music/live/new");
    const struct {
        std::u16string_view edit;
        YString text;
        int boxes;
        YString path;  // of the file; empty: none
    } cases[] = {
        {u"path", u"live", 1, u""},
        {u"filename", u"lost", 1, u""},
        {u"filename", PathOf(folder / "Music/"), 1, u""},
        {u"filename", whole, 0, whole + u".ypresets"},
    };
    for (const auto& [edit, text, boxes, path] : cases) {
        YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", filters);
        dialog.GetWindowOptions().savesFile = false;
        dialog.SetCurrentDirectory({});  // among the disks
        desk.user.WhenIdle([&, edit = edit, text = text] {
            YGetControl(dialog, edit).SetFocus();
            desk.user.Type(std::u16string(text.View()));
            desk.user.Key(native::kEnter);
        });
        for (int box = 0; box < boxes; box++)
            desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });
        if (path.IsEmpty())
            desk.user.WhenIdle([&] { desk.user.Key(native::kEscape); });
        EXPECT_EQ(dialog.ShowModal(), path.IsEmpty() ? 2 : 1) << text;
        EXPECT_EQ(dialog.GetCurrentDirectory(), u"");
        if (path.IsEmpty())
            continue;
        EXPECT_EQ(dialog.GetFilePath(), path);
        YXMLItem state;
        dialog.SaveState(state);
        // The dialog's own folder stays empty, but the state splits the typed path, so the name is
        // stored without its folder.
        EXPECT_EQ(YCombinePath(state.GetAttribute(u"Path"), state.GetAttribute(u"FileName")), path);
        EXPECT_EQ(state.GetAttribute(u"FileName"), u"new.ypresets");
    }
    std::filesystem::current_path(before);
}

TEST_F(FileDialogs, SurviveDamagedStates) {
    YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Save, u"Save", {filters[0], {u"All", {}}});
    dialog.GetWindowOptions().savesFile = false;
    dialog.SetCurrentDirectory(PathOf(folder / "Music"));
    dialog.ShowModeless();
    desk.Pump();
    YXMLItem state(u"state");
    dialog.SaveState(state);
    std::vector<YXMLItem*> items{&state};
    state.Walk([&](YXMLItem& item) {
        items.push_back(&item);
        return true;
    });
    for (YXMLItem* item : items) {
        // The copy serves twice: its attributes are walked while the item itself changes, and it
        // holds the values to put back, so that one item is damaged at a time.
        const YXMLItem before(*item);
        for (const std::u16string_view value : {u"nan", u"-1", u"2147483647", u"../../..", u"\n", u""}) {
            for (const YAttribute& attribute : before.GetAttributes())
                item->SetAttribute(attribute.name, YString(value));
            dialog.RestoreState(state);
            dialog.PaintWindow(true);
            // The slash in front turns an empty path, which stands for the list of disks, into the
            // root folder. On Linux a second slash before other paths changes nothing.
            EXPECT_TRUE(std::filesystem::is_directory("/" + YPathToBytes(dialog.GetCurrentDirectory())));
        }
        for (const YAttribute& attribute : before.GetAttributes())
            item->SetAttribute(attribute.name, attribute.value);
    }
    dialog.RestoreState(state);
    EXPECT_EQ(dialog.GetCurrentDirectory(), PathOf(folder / "Music"));
}

// Both dialogs must be 1920 / 3 = 640 wide, so hiding the path edit and the tree doesn't make the
// window narrower.
TEST_F(FileDialogs, OpenWithAThirdOfTheScreenAndTheWantedParts) {
    for (const bool folders : {true, false}) {
        YFileDialog dialog(nullptr, u"dialog", YFileDialog::Mode::Open, u"Open", filters, PathOf(folder / "Music"),
                           {.folders = folders});
        dialog.ShowModeless();
        desk.Pump();
        EXPECT_EQ(dialog.GetSize().width, 1920 / 3);
        EXPECT_EQ(YGetControl(dialog, u"path").IsShowing(), folders);
        EXPECT_EQ(YGetControl(dialog, u"DirectoryTree").IsShowing(), folders);
    }
}

TEST_F(FileDialogs, FoldersAreListedAnewWhenTheyOpen) {
    TestWindow window;
    auto& tree = window.AddChild<YDirectoryTreeControl>(u"tree", PathOf(folder / ""));
    window.SetClientControl(&tree);
    window.Open();
    auto* music = static_cast<YDirectoryTreeDynamic*>(tree.GetRoot()->FindChild(u"music"));
    ASSERT_TRUE(music);
    EXPECT_TRUE(music->HasChildren());
    EXPECT_FALSE(tree.GetRoot()->FindChild(u"Video")->HasChildren());
    tree.SetOpen(*music, true);
    // The open branch doesn't follow the disk: "live" is still found after its removal. Closing
    // and opening reads the folder again, and then it is missing.
    std::filesystem::create_directory(folder / "Music/studio");
    std::filesystem::remove(folder / "Music/live");
    EXPECT_TRUE(music->FindChild(u"live"));
    tree.SetOpen(*music, false);
    tree.SetOpen(*music, true);
    EXPECT_FALSE(music->FindChild(u"live"));
    tree.SelectPath(PathOf(folder / "Music/studio"));
    EXPECT_EQ(tree.GetCurrentPath(), PathOf(folder / "Music/studio"));
    // The node outlives its folder, so the pointer can still be used. Opening it finds nothing to
    // read and must leave it closed.
    std::filesystem::remove_all(folder / "Music");
    tree.SetOpen(*music, false);
    tree.SetOpen(*music, true);  // it is gone
    EXPECT_FALSE(music->isOpen);
}
