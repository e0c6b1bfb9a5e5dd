/*
 * Tries the file functions on real folders, each test in a temporary one of its own. Much of it is
 * about what must not happen: a deletion that follows a link, reaches another disk or takes the
 * user's folder, a rename that overwrites, or an address that starts a program. Tests that need
 * another view of the disks run in a child process, so their mounts and roots end with it. Those
 * that change environment variables or record what is opened do so for the whole process, so the
 * order of their steps matters.
 */
#include "io/YFile.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "io/YPath.h"
#include "support/TestHome.h"
#include "support/WaitUntil.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

YString PathOf(const TestFolder& folder, const std::string& name) { return YPathFromBytes(folder / name); }

std::vector<YString> List(const YString& path, const YFileListOptions& options = {}) {
    const YStringList names = YFile::GetFileList(path, options);
    return {names.begin(), names.end()};
}

// Sees the disks as the first function has arranged them and expects that none of the folders can be deleted. False
// when the system doesn't let it arrange them.
bool TryInAnotherProcess(const std::function<bool()>& arrange, const std::vector<YString>& folders) {
    // Mounts, a new root and changed variables stay in the child. A failed expectation would stay
    // there too, so the result travels as the exit code: 0 when every folder was refused, 1 when
    // one was not, 2 when the arrangement failed.
    const pid_t process = fork();
    if (process == 0) {
        // _exit leaves out the exit handlers and buffered output that the child has inherited from
        // the test program.
        if (!arrange())
            _exit(2);
        size_t refused = 0;
        for (const YString& folder : folders) {
            try {
                YFile::DeleteTree(folder);
            } catch (const YException&) {
                refused++;
            }
        }
        _exit(refused == folders.size() ? 0 : 1);
    }
    int status = 0;
    waitpid(process, &status, 0);
    if (WIFEXITED(status) && WEXITSTATUS(status) == 2)
        return false;
    // The raw status is also nonzero when a signal has killed the child, so a crash doesn't pass
    // for a refusal.
    EXPECT_EQ(status, 0);
    return true;
}

}  // namespace

TEST(File, ListsAFolderSortedByName) {
    const TestFolder folder;
    for (const char* name : {"b.WAV", "a.wav", "c.txt", ".a", "..b"})
        folder.WriteFile(name, "");
    std::filesystem::create_directory(folder / "sub.wav");
    const YString path = PathOf(folder, "");
    const YFileFilter sounds[] = {{u"Sounds", {u"wav", u"aiff"}}};
    // A filter without extensions lets every file through, and a file needs to match only one of
    // the filters. Extensions match in either case, as b.WAV shows.
    const YFileFilter everything[] = {sounds[0], {u"Everything", {}}};

    EXPECT_THAT(List(path, {.relativeTo = path, .filters = sounds}), ElementsAre(u"a.wav", u"b.WAV"));
    EXPECT_THAT(List(path, {.relativeTo = path, .filters = everything}),
                ElementsAre(u"..b", u".a", u"a.wav", u"b.WAV", u"c.txt"));
    // Without relativeTo the names come back as whole paths.
    EXPECT_THAT(List(path, {.folders = true, .files = false}), ElementsAre(PathOf(folder, "sub.wav")));
    // A folder that doesn't exist gives an empty list and no exception.
    EXPECT_TRUE(List(PathOf(folder, "none")).empty());
}

TEST(File, ListsSubFoldersAndLinksOnce) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "a/b");
    folder.WriteFile("a/b/file", "");
    // This link leads back to the test's folder, so a listing that followed it would find
    // a/loop/a/b/file and go round in circles. The broken link below leads to no folder and is
    // listed like a file.
    std::filesystem::create_directory_symlink("..", folder / "a/loop");
    std::filesystem::create_symlink("nowhere", folder / "a/broken");
    const YString path = PathOf(folder, "");
    EXPECT_THAT(List(path, {.recursive = true, .relativeTo = path}), UnorderedElementsAre(u"a/b/file", u"a/broken"));
}

TEST(File, AFolderCanBeKeptOutOfAListingAndAWalkGoesThroughAll) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "a/private");
    folder.WriteFile("a/private/x", "");
    folder.WriteFile("a/y", "");
    const YString root = PathOf(folder, "a");
    const auto isPublic = [](const YString& path) { return YGetFileName(path) != u"private"; };
    EXPECT_THAT(YFile::GetFileList(root, {.recursive = true, .relativeTo = root, .enters = isPublic}).Span(),
                ElementsAre(u"y"));

    // The slash tells folders from files in the record, and returning false at x asks the walk to
    // stop there.
    YStringList visited;
    const auto visit = [&](const YString& path, bool isFolder) {
        visited.Add(YMakeRelativePath(path, root) + (isFolder ? u"/" : u""));
        return YGetFileName(path) != u"x";
    };
    EXPECT_FALSE(YFile::WalkTree(root, visit));
    // Whether y comes before x isn't fixed, so only the last entry is checked: nothing may follow
    // the one that stopped the walk.
    EXPECT_EQ(visited[visited.GetCount() - 1], u"private/x");
    std::filesystem::remove(folder / "a/private/x");
    visited.Clear();
    // With x gone nothing returns false, so the walk reaches its end and says so. The root itself
    // isn't visited.
    EXPECT_TRUE(YFile::WalkTree(root, visit, true));
    EXPECT_THAT(visited.Span(), testing::UnorderedElementsAre(u"private/", u"y"));
}

TEST(File, FilesWhoseNamesAreNoTextCanBeListedAndOpened) {
    const TestFolder folder;
    // These bytes are no valid UTF-8, so the path has to carry them through YString and back
    // unchanged, or the file could not be found again. The last letter is written as \x65 because
    // a plain e would be read as one more digit of \xDF.
    folder.WriteFile("Gr\xF6\xDF\x65", "");
    const std::vector<YString> files = List(PathOf(folder, ""));
    ASSERT_EQ(files.size(), 1u);
    EXPECT_TRUE(YFile::Exists(files[0]));
    YFile::Delete(files[0]);
    EXPECT_EQ(folder.CountFiles(), 0);
}

TEST(File, TheMachineHoldsItsDisks) {
    // The empty path stands for the machine, which has disks as its folders and no files.
    const std::vector<YString> disks = List(u"", {.folders = true});
    ASSERT_FALSE(disks.empty());
    EXPECT_EQ(disks[0], u"/");
    EXPECT_TRUE(List(u"").empty());
}

TEST(File, MakesAndRenames) {
    const TestFolder folder;
    const YString deep = PathOf(folder, "x/y/z");
    YFile::CreatePath(deep);
    // A path that is there already is no error.
    YFile::CreatePath(deep);
    EXPECT_TRUE(YFile::IsDirectory(deep));
    folder.WriteFile("e", "1");
    YFile::Rename(PathOf(folder, "e"), PathOf(folder, "\xC3\xA9"));
    EXPECT_EQ(folder.ReadFile("\xC3\xA9"), "1");
    folder.WriteFile("e", "2");
    // Renaming onto an existing file has to throw and leave both files as they were, while the
    // system's own rename would replace the target. The last check relies on this: "e" must still
    // be a file, so that no folder can be made below it.
    EXPECT_THROW(YFile::Rename(PathOf(folder, "e"), PathOf(folder, "\xC3\xA9")), YException);
    EXPECT_EQ(folder.ReadFile("\xC3\xA9"), "1");
    EXPECT_THROW(YFile::CreatePath(PathOf(folder, "e/sub")), YException);
}

TEST(File, DeletingAFolderLeavesAloneWhatItLinksTo) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "other");
    folder.WriteFile("other/precious", "1");
    std::filesystem::create_directories(folder / "tree/sub");
    folder.WriteFile("tree/sub/file", "");
    std::filesystem::create_directory_symlink(folder / "other", folder / "tree/link");
    std::filesystem::create_directory_symlink(folder / "other", folder / "link");

    // With true the folder is emptied but stays, and the next call removes it too.
    YFile::DeleteTree(PathOf(folder, "tree"), true);
    EXPECT_TRUE(std::filesystem::is_empty(folder / "tree"));
    YFile::DeleteTree(PathOf(folder, "tree"));
    // The system follows a link whose path ends in a slash, so the slashes must not turn the
    // removal of the link into that of "other".
    YFile::DeleteTree(PathOf(folder, "link//"));
    EXPECT_EQ(folder.ReadFile("other/precious"), "1");
    EXPECT_EQ(folder.CountFiles(), 1);
}

TEST(File, DeletingAFolderMayStopAndGoOn) {
    const TestFolder folder;
    std::filesystem::create_directories(folder / "tree/sub/deeper");
    for (const char* name : {"tree/a", "tree/sub/b", "tree/sub/deeper/c"})
        folder.WriteFile(name, "");
    int stops = 0;
    // Each round starts afresh on what the last one has left. A round that was stopped returns
    // false and is counted, and as it has removed at least one of the three files, there can be no
    // more than three.
    for (bool isDone = false; !isDone; stops += !isDone) {
        int left = 3;  // with the two folders on the way, one file goes at least
        isDone = YFile::DeleteTree(PathOf(folder, "tree"), false, [&] { return left-- > 0; });
        EXPECT_EQ(isDone, !std::filesystem::exists(folder / "tree"));
    }
    EXPECT_GE(stops, 1);
    EXPECT_LE(stops, 3);
}

TEST(File, NeverDeletesDisksOrTheUsersFolder) {
    const TestHome home;  // the test would destroy only this
    std::filesystem::create_directory_symlink(home / "home", home / "link");
    home.WriteFile("home/precious", "1");
    // These are spellings of the user's folder, one of them through a link, and the folder that
    // holds it. All must be refused, so comparing the paths as text would not do.
    for (const YString& path : {PathOf(home, "home"), PathOf(home, "home/"), PathOf(home, "home/../home"),
                                PathOf(home, ""), PathOf(home, "link/.")})
        EXPECT_THROW(YFile::DeleteTree(path), YException) << path;
    EXPECT_EQ(home.ReadFile("home/precious"), "1");

    // A missing refusal does no harm on the real disks: the deletion would be stopped before its
    // first step and return false, and the test would fail for want of an exception.
    const auto neverStarts = [] { return false; };
    for (const YString& drive : YFile::GetDrives())
        for (YString path = drive; !path.IsEmpty(); path = YGetPathDirectory(path))
            EXPECT_THROW(YFile::DeleteTree(path, false, neverStarts), YException) << path;
}

TEST(File, NeverDeletesADiskMountedInAFolder) {
    const TestHome home;
    // Linux writes a space and a backslash in its mount table as \040 and \134, so this name is
    // missed by a search there that doesn't decode them.
    const std::string disk = home / "music/my disk\\1", other = home / "other";
    std::filesystem::create_directories(disk);
    std::filesystem::create_directories(other);
    home.WriteFile("other/precious", "1");
    const bool isPossible = TryInAnotherProcess(
        [&] {
            // Root can have its own mounts directly. Others first need a user namespace, which
            // some systems forbid.
            if (unshare(CLONE_NEWNS) != 0 && unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0)
                return false;
            // Mounts are often shared between namespaces, so they are made private first.
            // Otherwise the next one could show up in the rest of the system.
            return mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
                   mount(other.c_str(), disk.c_str(), nullptr, MS_BIND, nullptr) == 0;
        },
        {PathOf(home, "music"), YPathFromBytes(disk)});
    if (!isPossible)
        GTEST_SKIP() << "This system lets nobody mount a folder.";
    EXPECT_EQ(home.ReadFile("other/precious"), "1");
}

TEST(File, NeverDeletesTheWholeMachine) {
    const TestHome home;
    home.WriteFile("precious", "1");
    const bool isPossible = TryInAnotherProcess(
        [&] {  // there "/" is the test's own folder, whatever happens
            const std::string root = home / "";
            // The paths are seen from the new root, where the user's folder is /home. The variable
            // changes in the child only.
            setenv("HOME", "/home", 1);
            return chroot(root.c_str()) == 0 || (unshare(CLONE_NEWUSER) == 0 && chroot(root.c_str()) == 0);
        },
        {u"", u"/", u"//", u"/home/.."});
    if (!isPossible)
        GTEST_SKIP() << "This system lets nobody make a disk of a folder.";
    EXPECT_EQ(home.ReadFile("precious"), "1");
}

TEST(File, KnowsTheSystemsFolders) {
    const TestHome home;
    const YString user = PathOf(home, "home");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserData), user + u"/.local/share/Arvenlab");
    // Without the file that names the desktop, the user's own folder takes its place.
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserDesktop), user);
    std::filesystem::create_directory(home / "home/.config");
    // The line that is commented out must not count, $HOME must be filled in, and the slash at the
    // end of "/texts/" must go. As the desktop was asked for before, an answer kept from then
    // would be wrong now.
    home.WriteFile(
        "home/.config/user-dirs.dirs",
        "# XDG_DESKTOP_DIR=\"/no\"\nXDG_DESKTOP_DIR=\"$HOME/Schreibtisch\"\nXDG_DOCUMENTS_DIR=\"/texts/\"\n");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserDesktop), user + u"/Schreibtisch");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserDocuments), u"/texts");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::Documents), u"/texts");
    setenv("TMPDIR", "/short/", 1);
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::Temp), u"/short");
    unsetenv("TMPDIR");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::Temp), u"/tmp");
    setenv("XDG_DATA_HOME", "/data", 1);
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserStartMenu), u"/data/applications");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::UserData), u"/data/Arvenlab");
    EXPECT_EQ(YFile::GetSystemPath(YSystemFolder::User), user);
}

TEST(File, OpensPagesFilesAndMailsOnly) {
    const TestFolder folder;
    folder.WriteFile("page.htm", "");
    const YString page = PathOf(folder, "page.htm");
    YStringList opened;
    // From here on addresses are noted in the list and nothing is started. The list is local, so
    // the recording has to end before it goes.
    YFile::RecordOpened(&opened);
    for (const YString& address : {YString(u""), YString(u"example.org/a"), YString(u"HTTPS://example.org"), page,
                                   YString(u"javascript:alert(1)"), YString(u"/bin/none"), YString(u"-v:1")})
        YFile::ExecuteWWW(address);
    // The & has to be encoded, or the subject would end there and "cc" would become a field of its
    // own.
    YFile::ExecuteMail(u"help@example.org", u"a&cc=x é");
    YFile::RecordOpened(nullptr);
    EXPECT_THAT(opened.Span(), ElementsAre(u"http://example.org/a", u"HTTPS://example.org", page,
                                           u"mailto:help@example.org?subject=a%26cc%3Dx%20%C3%A9"));
}

TEST(File, StartsProgramsInAFolderOfTheirOwn) {
    const TestFolder folder;
    const YString here = YGetCurrentDirectory();
    // The shell takes "sh" as $0 and "a b" as $1. The file then holds just "a b" if the argument
    // stayed in one piece and the program didn't get our LD_LIBRARY_PATH.
    const YStringList arguments{u"-c", u"printf %s \"$1$LD_LIBRARY_PATH\" > out; exit 7", u"sh", u"a b"};
    setenv("LD_LIBRARY_PATH", "/host's own libraries", 1);
    EXPECT_EQ(YFile::Execute(u"sh", arguments, PathOf(folder, ""), true), 7);
    unsetenv("LD_LIBRARY_PATH");
    EXPECT_EQ(folder.ReadFile("out"), "a b");
    EXPECT_EQ(YGetCurrentDirectory(), here);
    EXPECT_THROW(YFile::Execute(u"no such program"), YException);
    YStringList opened;
    YFile::RecordOpened(&opened);
    // "out" is no program, so it is handed to the desktop to be opened, and the result is 0.
    EXPECT_EQ(YFile::Execute(PathOf(folder, "out")), 0);
    YFile::RecordOpened(nullptr);
    EXPECT_THAT(opened.Span(), ElementsAre(PathOf(folder, "out")));
}

TEST(File, StartsTheDesktopsProgramWithoutAShell) {
    const TestFolder folder(std::filesystem::current_path());  // temporary ones may start no programs
    // The script writes to "new" and renames it, so that whoever waits for "opened" never finds it
    // half written. It notes the number of its arguments and the first one.
    folder.WriteFile("xdg-open",
                     "#!/bin/sh\nprintf '%s|%s' $# \"$1\" > \"$(dirname \"$0\")/new\"\n"
                     "mv \"$(dirname \"$0\")/new\" \"$(dirname \"$0\")/opened\"\n");
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    // Kept as a copy, since setenv may invalidate what getenv has returned.
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder / "" + ":" + path).c_str(), 1);
    YFile::ExecuteWWW(u"http://example.org/?a=$(id) b");
    EXPECT_TRUE(test::WaitUntil([&] { return std::filesystem::exists(folder / "opened"); }));
    // A shell on the way would have run $(id) and split the address at the blank.
    EXPECT_EQ(folder.ReadFile("opened"), "1|http://example.org/?a=$(id) b");
    setenv("PATH", "/none", 1);
    EXPECT_THROW(YFile::ExecuteMail(u"help@example.org", u""), YException);
    setenv("PATH", path.c_str(), 1);
}
