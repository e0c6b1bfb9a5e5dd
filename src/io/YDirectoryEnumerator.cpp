/*
 * Lists the entries of one folder, or the machine's drives when the path is empty, and hands out
 * those that are wanted. The constructor opens one source or the other, and Next draws from it
 * until an entry passes Accepts. A link is judged by where it leads, so one to a folder counts as
 * a folder.
 */
#include "io/YDirectoryEnumerator.h"

#include <fcntl.h>
#include <sys/stat.h>

#include "io/YDiskAnswer.h"
#include "io/YFile.h"
#include "io/YPath.h"

YDirectoryEnumerator::YDirectoryEnumerator(const YString& folder, const Wanted& wanted)
    : wanted_(wanted), path_(folder) {
    if (folder.IsEmpty()) {
        drives_ = YFile::GetDrives();
        // Next takes from the end, so reversing keeps the order of GetDrives.
        std::reverse(drives_.begin(), drives_.end());
        return;
    }
    folder_.reset(opendir(YPathToBytes(folder).c_str()));
    if (!folder_)
        YRaise(u"Could not access path \"{0}\" to get file list. {1}", folder, YGetLastErrorText());
}

// Rejected entries are written to `entry` as well, so its content means nothing after false.
bool YDirectoryEnumerator::Next(YDirectoryEntry& entry) {
    while (!drives_.IsEmpty()) {
        entry = {drives_.RemoveAt(drives_.GetCount() - 1), true, false};
        if (Accepts(entry))
            return true;
    }
    while (const dirent* found = folder_ ? readdir(folder_.get()) : nullptr) {
        const std::string_view name = found->d_name;
        if (name == "." || name == "..")
            continue;
        // Most disks tell the kind with the name. To ask for every file takes long on a disk in the network.
        const auto ask = [&] {
            // If fstatat fails, the mode stays 0 and the entry counts as a file.
            struct stat status = {};
            fstatat(dirfd(folder_.get()), found->d_name, &status, AT_SYMLINK_NOFOLLOW);
            return status.st_mode;
        };
        const mode_t kind = found->d_type == DT_UNKNOWN ? ask() : DTTOIF(found->d_type);
        const bool isLink = S_ISLNK(kind);
        entry = {YPathFromBytes(name), S_ISDIR(kind), isLink};
        // A link whose disk doesn't answer in time counts as one to a folder.
        if (isLink)
            entry.isFolder = YLeadsToFolder(YCombinePath(path_, entry.name));
        if (Accepts(entry))
            return true;
    }
    return false;
}

bool YDirectoryEnumerator::Accepts(const YDirectoryEntry& entry) const {
    // Folders pass whatever their names are; only files have to match the filters.
    return entry.isFolder ? wanted_.folders : wanted_.files && YMatchesFilters(entry.name, wanted_.filters);
}
