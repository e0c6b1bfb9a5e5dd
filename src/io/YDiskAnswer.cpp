#include "io/YDiskAnswer.h"

#include <dirent.h>
#include <fcntl.h>
#include <linux/openat2.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "core/YKeepLibrary.h"
#include "io/YPath.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds kPatience{500};
constexpr std::chrono::milliseconds kMoment{50};  // a dialog looks into many folders, and disks fall silent together

// What has been asked and not answered yet: the paths, and until when somebody waits.
struct OpenQuestions {
    std::mutex mutex;
    std::condition_variable changed;
    std::map<std::string, Clock::time_point> ends;
};

void ReadFirst(const std::string& path) {
    if (DIR* folder = opendir(path.c_str())) {
        readdir(folder);
        closedir(folder);
    }
}

// As the system remembers it, without asking the disk, which may have fallen silent.
bool IsFolder(const std::string& path) {
    struct statx status = {};
    statx(AT_FDCWD, path.c_str(), AT_STATX_DONT_SYNC | AT_NO_AUTOMOUNT, STATX_TYPE, &status);
    return S_ISDIR(status.stx_mode);
}

void ReadKind(const std::string& path) { IsFolder(path); }

// Whether the system can follow the path to its end under this condition, or finds that it leads to nothing.
bool CanFollow(int start, const std::string& path, std::uint64_t condition) {
    open_how how = {};
    how.flags = O_PATH | O_CLOEXEC;
    how.resolve = condition;
    const long found = syscall(SYS_openat2, start, path.c_str(), &how, sizeof how);
    if (found < 0)
        return errno == ENOENT || errno == ENOTDIR || errno == ELOOP || errno == EACCES;
    close(static_cast<int>(found));
    return true;
}

// Touches no other disk. The system takes a link that begins with "/" for one to another disk, unless the path begins
// with it, too.
bool IsOnDiskOfFolder(const YString& path) {
    const std::string whole = YPathToBytes(path), folder = YPathToBytes(YGetPathDirectory(path));
    if (folder.empty() || CanFollow(AT_FDCWD, whole, RESOLVE_NO_XDEV))
        return true;
    const int start = open(folder.c_str(), O_PATH | O_CLOEXEC);
    const bool stays = CanFollow(start, YPathToBytes(YGetFileName(path)), RESOLVE_NO_XDEV);
    if (start >= 0)
        close(start);
    return stays;
}

// The system can't be asked to give up, so a thread of its own asks. While it hangs, nobody waits for the same path
// again.
bool Answers(const YString& path, void (*ask)(const std::string&), std::chrono::milliseconds patienceWhileOthersHang) {
    static const auto questions = std::make_shared<OpenQuestions>();  // a thread may return when this one has gone
    const std::string name = YPathToBytes(path);
    std::thread thread;
    std::unique_lock lock(questions->mutex);
    if (!questions->ends.contains(name)) {
        thread = std::thread([questions = questions, name, ask] {
            ask(name);
            const std::lock_guard lock(questions->mutex);
            questions->ends.erase(name);
            questions->changed.notify_all();
        });
        questions->ends[name] = Clock::now() + (questions->ends.empty() ? kPatience : patienceWhileOthersHang);
    }
    const Clock::time_point end = questions->ends[name];
    const bool answers = questions->changed.wait_until(lock, end, [&] { return !questions->ends.contains(name); });
    lock.unlock();
    if (answers && thread.joinable())
        thread.join();
    if (thread.joinable()) {
        YKeepLibraryLoaded();
        thread.detach();
    }
    return answers;
}

}  // namespace

bool YDiskAnswers(const YString& path) { return Answers(path, ReadFirst, kPatience); }

bool YDiskAnswersInside(const YString& path) { return IsOnDiskOfFolder(path) || Answers(path, ReadFirst, kMoment); }

bool YLeadsToFolder(const YString& link) {
    const std::string path = YPathToBytes(link);
    const bool answers =
        CanFollow(AT_FDCWD, path, RESOLVE_CACHED) || IsOnDiskOfFolder(link) || Answers(link, ReadKind, kMoment);
    return !answers || IsFolder(path);
}
