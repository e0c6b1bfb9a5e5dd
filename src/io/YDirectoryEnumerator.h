#pragma once

#include <dirent.h>

#include "io/YFileFilter.h"

struct YDirectoryEntry {
    YString name;
    bool isFolder = false;  // for a link: whether it leads to one
    bool isLink = false;
};

// Goes through one folder, in the order of the disk. The empty path holds the disks of the machine.
class YDirectoryEnumerator {
public:
    struct Wanted {
        bool folders = true;
        bool files = true;
        std::span<const YFileFilter> filters = {};  // for files; they must outlive the enumerator
    };

    explicit YDirectoryEnumerator(const YString& folder) : YDirectoryEnumerator(folder, Wanted()) {}
    YDirectoryEnumerator(const YString& folder, const Wanted& wanted);  // raises when it can't be read

    bool Next(YDirectoryEntry& entry);  // false at the end

private:
    struct CloseFolder {
        void operator()(DIR* folder) const { closedir(folder); }
    };
    bool Accepts(const YDirectoryEntry& entry) const;

    Wanted wanted_;
    YString path_;
    std::unique_ptr<DIR, CloseFolder> folder_;
    YStringList drives_;  // still to be answered, the next one last
};
