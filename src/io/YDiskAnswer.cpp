#include "io/YDiskAnswer.h"

#include <dirent.h>
#include <fcntl.h>
#include <linux/openat2.h>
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

// Whether all of the way lies on one disk, or leads to nothing. Another disk isn't touched.
bool StaysOnDisk(int start, const std::string& path) {
    open_how how = {};
    how.flags = O_PATH | O_CLOEXEC;
    how.resolve = RESOLVE_NO_XDEV;
    const long found = syscall(SYS_openat2, start, path.c_str(), &how, sizeof how);
    if (found < 0)
        return errno == ENOENT;
    close(static_cast<int>(found));
    return true;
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
bool Answers(const YString& path, std::chrono::milliseconds patienceWhileOthersHang) {
    static const auto questions = std::make_shared<OpenQuestions>();  // a thread may return when this one has gone
    const std::string name = YPathToBytes(path);
    std::thread thread;
    std::unique_lock lock(questions->mutex);
    if (!questions->ends.contains(name)) {
        thread = std::thread([questions = questions, name] {
            ReadFirst(name);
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

bool YDiskAnswers(const YString& path) { return Answers(path, kPatience); }

// A dialog looks into many folders, and the disks of a server fall silent together.
bool YDiskAnswersInside(const YString& path) {
    constexpr std::chrono::milliseconds kMoment{50};
    return IsOnDiskOfFolder(path) || Answers(path, kMoment);
}
