#pragma once

#include <functional>

#include "io/YFileFilter.h"

enum class YSystemFolder {
    Data,      // of the maker, for all users
    UserData,  // of the maker, for this user
    User,
    Documents,  // for all users; where the system has none, the user's
    UserDocuments,
    ProgramFiles,
    Components,  // what programs share
    StartMenu,   // the entries of the menu of programs, for all users
    UserStartMenu,
    StartMenuPrograms,  // on Linux the same as the two before
    UserStartMenuPrograms,
    Desktop,  // for all users, as Documents
    UserDesktop,
    System,
    Fonts,
    UserFonts,
    Temp,
};

struct YFileListOptions {
    bool folders = false;
    bool files = true;
    bool recursive = false;                                  // then in the order of the disk, else sorted by name
    YString relativeTo = {};                                 // what the names start from; empty: full paths
    std::span<const YFileFilter> filters = {};               // for files
    std::function<bool(const YString& folder)> enters = {};  // false keeps the listing out of that folder
};

// What the library does with files and folders by their paths. Failures raise with the path and the system's reason.
class YFile {
public:
    static bool Exists(const YString& path);       // also true for the empty path, which stands for the machine
    static bool IsDirectory(const YString& path);  // as above
    // Whether the system says that nothing is there. For a disk that doesn't answer this is as false as Exists().
    static bool IsMissing(const YString& path);
    static bool IsAccessibleDirectory(const YString& path);
    static bool IsWritableDirectory(const YString& path);
    static YString GetSystemPath(YSystemFolder folder);  // doesn't create the folder
    static YStringList GetDrives();                      // "/" and the removable disks in use

    static YStringList GetFileList(const YString& path, const YFileListOptions& options = {});

    static void CreateDirectory(const YString& path);
    static void CreatePath(const YString& path);                         // with all folders on the way
    static void Rename(const YString& oldPath, const YString& newPath);  // never over something that is there
    static void Delete(const YString& path);                             // a file or a link
    static void RemoveDirectory(const YString& path);                    // an empty one
    static YString FindBackupPath(const YString& path);  // the first free one of "file.bak", "file.bak2" …
    static YString BackUp(const YString& path);          // copies the file there and answers where that is
    // Visits everything in the folder, the contents of each folder before itself, and at last the path, unless it is a
    // folder to keep. Links count as files. A visit that answers false ends the walk, which then answers false, too.
    using Visit = std::function<bool(const YString& path, bool isFolder)>;
    static bool WalkTree(const YString& path, const Visit& visit, bool keepFolder = false);
    // Refuses disks and the user's folder. Asks before each file whether it goes on; when not, the answer is false.
    static bool DeleteTree(const YString& path, bool keepFolder = false, const std::function<bool()>& goesOn = {});

    // Starts a program, which is looked for along the search path, with that working folder. A page, or a document by
    // its full path, is opened with the program that the user has chosen for it. Answers the exit code when it waits,
    // else 0.
    static int Execute(const YString& file, const YStringList& arguments = {}, const YString& workingFolder = {},
                       bool waits = false);
    // Opens a page, or a file by its full path, with the program that the user has chosen for it. Nothing happens
    // when there is none.
    static void ExecuteWWW(const YString& address);
    static void ExecuteMail(const YString& address, const YString& subject);  // raises when it can't be started
    static void RecordOpened(YStringList* addresses);  // for tests: lists what would be opened; null ends that
};
