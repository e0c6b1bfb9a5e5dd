/*
 * Looks up, lists, creates, renames, copies and deletes files and folders through Linux system
 * calls, and finds the usual folders of the system and the user. Questions about a single path
 * answer false when the system call fails, while changes raise with the text of the last system
 * error, so errno must survive until that text is made. Listing and walking both read a folder
 * completely through ReadFolder before they go deeper. DeleteTree is a WalkTree whose visits
 * delete, after RefuseWholeDisks has let the folder pass.
 */
#include "io/YFile.h"

#include <fcntl.h>
#include <mntent.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <optional>
#include <set>

#include "io/YDirectoryEnumerator.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"

namespace {

// The last part of the paths for Data and UserData.
constexpr YString kMaker = u"Arvenlab";

// Follows links, so a link that leads nowhere has no status. Nor has a path that the system
// refuses to look at.
std::optional<struct stat> GetStatus(const YString& path) {
    struct stat status;
    return stat(YPathToBytes(path).c_str(), &status) == 0 ? std::optional(status) : std::nullopt;
}

// The empty path is the machine. A link to a folder is none.
bool IsFolderItself(const YString& path) {
    struct stat status;
    // lstat looks at the link itself, where GetStatus would see the folder behind it and a walk
    // would go into that.
    return path.IsEmpty() || (lstat(YPathToBytes(path).c_str(), &status) == 0 && S_ISDIR(status.st_mode));
}

YString GetEnvironmentPath(const char* name) {  // only full paths count
    const char* value = std::getenv(name);
    // An unset, empty or relative value gives the empty path, which the callers take as a sign to
    // use their default.
    return value && *value == '/' ? YMakeAbsolutePath(YPathFromBytes(value)) : YString();
}

YString GetHome() {
    const YString home = GetEnvironmentPath("HOME");
    if (!home.IsEmpty())
        return home;
    passwd user;
    passwd* found = nullptr;
    // The strings of `user` lie in here, so pw_dir has to be turned into a path before this
    // function ends.
    char texts[4096];
    // A user without an entry is no error for getpwuid_r: it answers 0 and leaves `found` null.
    if (getpwuid_r(getuid(), &user, texts, sizeof texts, &found) != 0 || !found)
        YRaise(u"Could not retrieve system path. {0}", YGetLastErrorText());
    return YMakeAbsolutePath(YPathFromBytes(user.pw_dir));
}

YString GetUserFolder(const char* variable, std::u16string_view insideHome) {
    const YString folder = GetEnvironmentPath(variable);
    // Without XDG_DATA_HOME, for example, ".local/share" is looked for in the home folder.
    return folder.IsEmpty() ? YCombinePath(GetHome(), insideHome) : folder;
}

// The desktop keeps lines such as XDG_DESKTOP_DIR="$HOME/Desktop" for the folders that it shows.
YString GetDesktopFolder(std::string_view variable) {
    const YString list = YCombinePath(GetUserFolder("XDG_CONFIG_HOME", u".config"), u"user-dirs.dirs");
    // Without this list, or without a usable line in it, the home folder takes the place of the
    // wanted one.
    if (!YFile::Exists(list))
        return GetHome();
    YStdFileStream file(list, YStdFileStream::Mode::Read);
    const std::string start = std::string(variable) + "=\"";
    for (std::string line; file.ReadLine(line);) {
        if (!line.starts_with(start) || !line.ends_with('"'))
            continue;
        // Cuts out what is between the quotes. In the line above, of 31 characters, `start` takes
        // 17 and the last quote 1, which leaves the 13 of $HOME/Desktop.
        const std::string_view value = std::string_view(line).substr(start.size(), line.size() - start.size() - 1);
        constexpr std::string_view kHome = "$HOME";
        if (value.starts_with(kHome))
            return YCombinePath(GetHome(), YPathFromBytes(value.substr(kHome.size())));
        // Any other value, such as a relative path, is passed over and the search goes on.
        if (value.starts_with('/'))
            return YMakeAbsolutePath(YPathFromBytes(value));
    }
    return GetHome();
}

// Reads it to its end first: the disk may reorder what is being deleted, and deep trees would keep many folders open.
YList<YDirectoryEntry> ReadFolder(const YString& folder, const YDirectoryEnumerator::Wanted& wanted = {}) {
    YList<YDirectoryEntry> entries;
    YDirectoryEnumerator enumerator(folder, wanted);
    for (YDirectoryEntry entry; enumerator.Next(entry);)
        entries.Add(entry);
    return entries;
}

// Collects names for GetFileList, each folder before its contents. It keeps a reference to the
// options, which must outlive it.
class FileLister {
public:
    explicit FileLister(const YFileListOptions& options) : options_(options) {}

    // `folder` is where the disk is read, `prefix` what the names in the list begin with. Both
    // grow by the same entry on the way down.
    void AddFolder(const YString& folder, const YString& prefix) {
        if (options_.enters && !options_.enters(folder))
            return;
        const auto status = GetStatus(folder);
        // Device and inode name a folder whatever path leads to it. That ends circles of links,
        // and a folder reached in two ways is listed by its first one only.
        if (status && !entered_.emplace(status->st_dev, status->st_ino).second)
            return;  // a link leads back to it
        // A recursive listing needs the subfolders to enter them, even when their own names aren't
        // wanted; those are held back below.
        const bool needsFolders = options_.folders || options_.recursive;
        for (const YDirectoryEntry& entry : ReadFolder(folder, {needsFolders, options_.files, options_.filters})) {
            const YString name = YCombinePath(prefix, entry.name);
            if (!entry.isFolder || options_.folders)
                names.Add(name);
            const YString path = YCombinePath(folder, entry.name);
            // A subfolder that this user can't read is not entered, so the listing goes on with
            // the next entry.
            if (entry.isFolder && options_.recursive && YFile::IsAccessibleDirectory(path))
                AddFolder(path, name);
        }
    }

    YStringList names;

private:
    const YFileListOptions& options_;
    // Device and inode of the folders entered so far.
    std::set<std::pair<dev_t, ino_t>> entered_;
};

// Names that differ only in case are compared once more exactly, so that their order doesn't
// depend on that of the disk.
bool SortsBefore(const YString& a, const YString& b) {
    const int order = YString::CompareNoCase(a, b);
    return order != 0 ? order < 0 : a.View() < b.View();
}

// Resolves links and dots. The answer is empty when the path can't be resolved; realpath allocates
// its text with malloc, hence std::free.
std::string GetRealPath(const YString& path) {
    const std::unique_ptr<char, void (*)(void*)> real(realpath(YPathToBytes(path).c_str(), nullptr), std::free);
    return real ? real.get() : "";
}

std::vector<std::string> GetMountPoints() {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> mounts(setmntent("/proc/self/mounts", "re"), endmntent);
    std::vector<std::string> paths;
    mntent mount;
    std::vector<char> line(1 << 16);  // blanks and the like take four characters each
    // When the list can't be opened there are no mount points. The strings of `mount` lie in
    // `line`, which the next turn overwrites, so the path is copied.
    while (mounts && getmntent_r(mounts.get(), &mount, line.data(), static_cast<int>(line.size())))
        paths.emplace_back(mount.mnt_dir);
    return paths;
}

// Deleting one of these is never what anybody meant.
void RefuseWholeDisks(const YString& folder) {
    const std::string path = GetRealPath(folder);
    // True also when both are the same. The added slashes compare whole names: "/home/ab/" doesn't
    // begin with "/home/a/". If the folder couldn't be resolved, `path` is empty and the "/" left
    // of it begins every real path, so the folder is refused.
    const auto isInside = [&](const std::string& other) { return (other + "/").starts_with(path + "/"); };
    // The root needs its own test, because "/" and the added slash make "//", with which no other
    // path begins.
    if (path == "/" || isInside(GetRealPath(GetHome())) || std::ranges::any_of(GetMountPoints(), isInside))
        YRaise(YErrorCode::Argument, u"The folder \"{0}\" is not deleted: a whole disk or your home folder is in it.",
               folder);
}

bool WalkFolder(const YString& folder, const YFile::Visit& visit, bool keepFolder) {
    for (const YDirectoryEntry& entry : ReadFolder(folder)) {
        const YString path = YCombinePath(folder, entry.name);
        // Only true folders are walked; a link to a folder is visited like a file, so nothing
        // behind it is touched. `keepFolder` is meant for the topmost folder, hence false for
        // those inside.
        if (!(entry.isFolder && !entry.isLink ? WalkFolder(path, visit, false) : visit(path, false)))
            return false;
    }
    // The folder comes after its contents, since rmdir takes only empty ones.
    return keepFolder || visit(folder, true);
}

}  // namespace

bool YFile::Exists(const YString& path) { return path.IsEmpty() || GetStatus(path); }

bool YFile::IsDirectory(const YString& path) {
    if (path.IsEmpty())
        return true;
    const auto status = GetStatus(path);
    return status && S_ISDIR(status->st_mode);
}

bool YFile::IsMissing(const YString& path) {
    const std::string name = YPathToBytes(path);
    struct stat status;
    // ENOTDIR means that a part of the path is a file. Other errors, such as denied access, leave
    // open whether something is there and answer false.
    return stat(name.c_str(), &status) != 0 && (errno == ENOENT || errno == ENOTDIR);
}

bool YFile::IsAccessibleDirectory(const YString& path) {
    // Listing a folder takes the right to read, reaching what is in it the right to execute.
    return path.IsEmpty() || (IsDirectory(path) && access(YPathToBytes(path).c_str(), R_OK | X_OK) == 0);
}

bool YFile::IsWritableDirectory(const YString& path) {
    // Creating or deleting entries takes both rights on Linux.
    return IsDirectory(path) && access(YPathToBytes(path).c_str(), W_OK | X_OK) == 0;
}

YString YFile::GetSystemPath(YSystemFolder folder) {
    switch (folder) {
        case YSystemFolder::Data:
            return YCombinePath(u"/usr/share", kMaker);
        case YSystemFolder::UserData:
            return YCombinePath(GetUserFolder("XDG_DATA_HOME", u".local/share"), kMaker);
        case YSystemFolder::Documents:
        case YSystemFolder::UserDocuments:
            return GetDesktopFolder("XDG_DOCUMENTS_DIR");
        case YSystemFolder::Desktop:
        case YSystemFolder::UserDesktop:
            return GetDesktopFolder("XDG_DESKTOP_DIR");
        case YSystemFolder::ProgramFiles:
            return u"/opt";
        case YSystemFolder::Components:
            return u"/usr/lib";
        case YSystemFolder::StartMenu:
        case YSystemFolder::StartMenuPrograms:
            return u"/usr/share/applications";
        case YSystemFolder::UserStartMenu:
        case YSystemFolder::UserStartMenuPrograms:
            return YCombinePath(GetUserFolder("XDG_DATA_HOME", u".local/share"), u"applications");
        case YSystemFolder::System:
            return u"/usr";
        case YSystemFolder::Temp: {
            const YString folder = GetEnvironmentPath("TMPDIR");
            return folder.IsEmpty() ? u"/tmp" : folder;
        }
        case YSystemFolder::Fonts:
            return u"/usr/share/fonts";
        case YSystemFolder::UserFonts:
            return YCombinePath(GetUserFolder("XDG_DATA_HOME", u".local/share"), u"fonts");
        // Leaves the switch for the home folder, which is also the answer to a value outside the
        // enumeration.
        case YSystemFolder::User:
            break;
    }
    return GetHome();
}

YStringList YFile::GetDrives() {
    YStringList drives{u"/"};
    // Other mounts, such as /proc or a separate /home, are no drives for the user and stay out.
    for (const std::string& path : GetMountPoints())
        if (path.starts_with("/media/") || path.starts_with("/run/media/") || path.starts_with("/mnt/"))
            drives.Add(YPathFromBytes(path));
    return drives;
}

YStringList YFile::GetFileList(const YString& path, const YFileListOptions& options) {
    const YString start = YMakeAbsolutePath(path);
    const YString& base = options.relativeTo;
    // With "/a/b" to list and "/a" as base, the names begin with "b".
    const YString prefix = base.IsEmpty() ? start : YMakeRelativePath(start, YMakeAbsolutePath(base));
    // A path that is no folder is listed as itself if it exists and suits the options; otherwise
    // the list is empty.
    if (!IsDirectory(start)) {
        const bool isWanted = options.files && Exists(start) && YMatchesFilters(start, options.filters);
        return isWanted ? YStringList{prefix} : YStringList();
    }
    FileLister lister(options);
    lister.AddFolder(start, prefix);
    if (!options.recursive)
        lister.names.Sort(SortsBefore);
    return std::move(lister.names);
}

void YFile::CreateDirectory(const YString& path) {
    if (IsDirectory(path) || mkdir(YPathToBytes(path).c_str(), 0777) == 0)
        return;
    // Taken at once, because the next look at the disk may overwrite errno.
    const YString reason = YGetLastErrorText();
    if (!IsDirectory(path))  // another process may have been quicker
        YRaise(u"Could not create path \"{0}\". {1}", path, reason);
}

void YFile::CreatePath(const YString& path) {
    if (IsDirectory(path))
        return;
    // Goes up until a folder is there, at the latest at the empty path, which counts as one. On
    // the way back each missing folder is created in its parent.
    CreatePath(YGetPathDirectory(path));
    CreateDirectory(path);
}

void YFile::Rename(const YString& oldPath, const YString& newPath) {
    // The rename below would find its own name taken and fail.
    if (oldPath == newPath)
        return;
    const std::string from = YPathToBytes(oldPath), to = YPathToBytes(newPath);
    int result = renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE);
    if (result != 0 && errno == EINVAL) {  // some network disks can't look and rename in one step
        struct stat status;
        // lstat also finds a link that leads nowhere, which rename would otherwise replace.
        const bool isFree = lstat(to.c_str(), &status) != 0;
        result = isFree ? rename(from.c_str(), to.c_str()) : -1;
        // No system call has failed when the name is taken, so the reason for the message is set
        // by hand.
        errno = isFree ? errno : EEXIST;
    }
    if (result != 0)
        YRaise(u"Could not rename file \"{0}\" to \"{1}\". {2}", oldPath, newPath, YGetLastErrorText());
}

YString YFile::FindBackupPath(const YString& path) {
    YString backup = path + u".bak";
    // The first name has no number, so the second backup is 2, as in "file.bak2".
    for (int number = 2; Exists(backup); number++)
        backup = YFormat(u"{0}.bak{1}", path, number);
    return backup;
}

YString YFile::BackUp(const YString& path) {
    const YString backup = FindBackupPath(path);
    YStdFileStream source(path, YStdFileStream::Mode::Read);
    YStdFileStream copy(backup, YStdFileStream::Mode::Replace);
    source.CopyTo(copy);
    copy.Close();
    return backup;
}

void YFile::Delete(const YString& path) {
    // unlink removes a link itself, not its target, and refuses folders.
    if (unlink(YPathToBytes(path).c_str()) != 0)
        YRaise(u"Could not delete file \"{0}\". {1}", path, YGetLastErrorText());
}

void YFile::RemoveDirectory(const YString& path) {
    if (rmdir(YPathToBytes(path).c_str()) != 0)
        YRaise(u"Could not remove directory \"{0}\". {1}", path, YGetLastErrorText());
}

bool YFile::WalkTree(const YString& path, const Visit& visit, bool keepFolder) {
    const YString start = YMakeAbsolutePath(path);
    // A file, a link or a path where nothing is gets a single visit; `keepFolder` has no effect
    // then.
    return IsFolderItself(start) ? WalkFolder(start, visit, keepFolder) : visit(start, false);
}

bool YFile::DeleteTree(const YString& path, bool keepFolder, const std::function<bool()>& goesOn) {
    const YString start = YMakeAbsolutePath(path);
    // A link to a disk or to the home folder needs no refusal, as only the link would be deleted.
    if (IsFolderItself(start))
        RefuseWholeDisks(start);
    const auto remove = [&](const YString& found, bool isFolder) {
        // Also asked before each folder. What has been deleted until then stays deleted.
        if (goesOn && !goesOn())
            return false;
        isFolder ? RemoveDirectory(found) : Delete(found);  // a link goes, what it leads to stays
        return true;
    };
    return WalkTree(start, remove, keepFolder);
}
