#include "io/YDiskAnswer.h"

#include <dirent.h>
#include <fcntl.h>
#include <linux/openat2.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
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

using Question = std::function<void(const std::string& path)>;

void ReadFirst(const std::string& path) {
    if (DIR* folder = opendir(path.c_str())) {
        readdir(folder);
        closedir(folder);
    }
}

// Answers -1 when the system can't go all of the way under this condition.
int Follow(int start, const std::string& path, std::uint64_t condition) {
    open_how how = {};
    how.flags = O_PATH | O_CLOEXEC;
    how.resolve = condition;
    return static_cast<int>(syscall(SYS_openat2, start, path.c_str(), &how, sizeof how));
}

// Whether all of the way lies on one disk, or leads to nothing. Another disk isn't touched.
bool StaysOnDisk(int start, const std::string& path) {
    const int found = Follow(start, path, RESOLVE_NO_XDEV);
    if (found < 0)
        return errno == ENOENT;
    close(found);
    return true;
}

// As the system knows it: the disk may have fallen silent since.
bool IsFolder(int start, const std::string& path) {
    struct statx status = {};
    statx(start, path.c_str(), AT_EMPTY_PATH | AT_STATX_DONT_SYNC | AT_NO_AUTOMOUNT, STATX_TYPE, &status);
    return S_ISDIR(status.stx_mode);
}

// The system takes links that begin with "/" for a way to another disk, unless the path begins with it, too.
bool IsOnDiskOfFolder(const YString& path) {
    const std::string whole = YPathToBytes(path), folder = YPathToBytes(YGetPathDirectory(path));
    if (folder.empty() || StaysOnDisk(AT_FDCWD, whole))
        return true;
    const int start = open(folder.c_str(), O_PATH | O_CLOEXEC);
    const bool stays = StaysOnDisk(start, YPathToBytes(YGetFileName(path)));
    if (start >= 0)
        close(start);
    return stays;
}

// The system can't be asked to give up, so a thread of its own asks. While it hangs, nobody waits for the same path
// again.
bool Answers(const YString& path, const Question& ask, std::chrono::milliseconds patienceWhileOthersHang) {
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
    for (const std::uint64_t condition : {RESOLVE_CACHED, RESOLVE_NO_XDEV}) {  // these need no thread
        const int found = Follow(AT_FDCWD, YPathToBytes(link), condition);
        if (found >= 0) {
            const bool isFolder = IsFolder(found, "");
            close(found);
            return isFolder;
        }
        if (errno == ENOENT || errno == ENOTDIR || errno == ELOOP || errno == EACCES)
            return false;
    }
    const auto isFolder = std::make_shared<std::atomic<bool>>(true);
    const Question ask = [isFolder](const std::string& path) { *isFolder = IsFolder(AT_FDCWD, path); };
    return !Answers(link, ask, kMoment) || *isFolder;
}
