/*
 * Tests saving where it takes more than one process: a writer killed halfway, a file size limit, a
 * lock of another user and several writers at once. Children do the saving and report through
 * their exit code alone, while the parent waits for them and checks the files.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <functional>

#include "io/YConfiguration.h"
#include "io/YFileLock.h"
#include "io/YPath.h"
#include "io/YStdFileStream.h"
#include "support/TestHome.h"

namespace {

pid_t StartProcess(const std::function<void()>& body) {
    const pid_t process = fork();
    if (process != 0)
        return process;
    // The child must not return into the test program, or it would go on running tests. _exit also
    // skips the exit handlers and buffered output that it got from the parent.
    try {
        body();
    } catch (...) {
        _exit(1);
    }
    _exit(0);
}

bool Succeeded(pid_t process) {
    int status = 0;
    // A process that was ended by a signal counts as failed.
    return waitpid(process, &status, 0) == process && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

void Save(const YString& path, const std::string& text) {
    YStdFileStream file(path, YStdFileStream::Mode::Replace);
    // Many small writes give a kill or a full disk the chance to strike in the middle.
    for (size_t at = 0; at < text.size(); at += 1000)
        file.Write(text.data() + at, std::min<size_t>(1000, text.size() - at));
    // Closed by hand so that an error at the end reaches the caller as an exception.
    file.Close();
}

}  // namespace

TEST(Saving, AProcessThatDiesLeavesTheOldOrTheNewFile) {
    const TestFolder folder;
    const YString path = YPathFromBytes(folder / "presets");
    // The versions differ in length and letter, so a cut or mixed file equals neither.
    const std::string versions[] = {std::string(100000, 'a'), std::string(150000, 'b')};
    // Ordinary memory would be copied by fork. In this mapping the parent sees the child's counter
    // move.
    void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto& savesBegun = *new (shared) std::atomic<int>;
    Save(path, versions[0]);
    for (int i = 0; i < 200; i++) {
        savesBegun = 0;
        const pid_t process = StartProcess([&] {
            // The counter goes up after each finished save, so it also tells which version is
            // being written: even for the first, odd for the second.
            for (;; savesBegun++)
                Save(path, versions[savesBegun % 2]);
        });
        // Waits for one finished save in even rounds and two in odd ones, so the kills fall on
        // both versions in turn.
        while (savesBegun < 1 + i % 2)
            usleep(20);
        // Spreads the kills over a millisecond: 0, 37, 74 and so on up to 999, then 36.
        usleep(static_cast<useconds_t>(i * 37 % 1000));
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        const std::string content = folder.ReadFile("presets");
        ASSERT_TRUE(content == versions[0] || content == versions[1]) << content.size() << " bytes after kill " << i;
    }
    munmap(shared, sizeof(int));
    EXPECT_LE(folder.CountFiles(), 2);  // the last half-written one is used again
    Save(path, "end");
    EXPECT_EQ(folder.CountFiles(), 1);
}

TEST(Saving, AFullDiskIsReportedAndLeavesTheOldFile) {
    const TestFolder folder;
    const YString path = YPathFromBytes(folder / "presets");
    Save(path, "old");
    for (const size_t size : {2000, 100000}) {  // found out when closing, and while writing
        const pid_t process = StartProcess([&] {
            // Going over the limit would otherwise kill the process by signal; ignored, it makes
            // the write fail. The limit is set in the child so that the parent can still write.
            signal(SIGXFSZ, SIG_IGN);
            const rlimit full{1000, 1000};
            setrlimit(RLIMIT_FSIZE, &full);
            try {
                Save(path, std::string(size, 'x'));
            } catch (const YException& failure) {
                // Returning makes the child exit with 0. Another message, or no exception at all,
                // leads to exit code 1.
                if (failure.GetMessage().FindNoCase(u"disk full") >= 0)
                    return;
            }
            _exit(1);
        });
        EXPECT_TRUE(Succeeded(process)) << size;
        EXPECT_EQ(folder.ReadFile("presets"), "old");
        EXPECT_EQ(folder.CountFiles(), 1);
    }
}

TEST(Saving, WorksWhereTheLockBelongsToRoot) {
    const TestFolder folder;
    folder.WriteFile("presets.lock", "");
    // Nobody but root can write to the lock, while the open folder lets any user create files
    // beside it.
    chmod((folder / "presets.lock").c_str(), 0444);
    chmod((folder / "").c_str(), 0777);
    const YString path = YPathFromBytes(folder / "presets");
    const auto leaveRoot = [&] {  // who may write everywhere
        constexpr uid_t kNobody = 65534;
        // Without root rights at the start nothing changes. The access check catches a parent
        // folder that keeps the new user out.
        if (getuid() == 0 && (setuid(kNobody) != 0 || access((folder / "").c_str(), W_OK) != 0))
            _exit(1);
    };
    // Tried in a child of its own first, so that a failed change of user skips the test instead of
    // failing it.
    if (!Succeeded(StartProcess(leaveRoot)))
        GTEST_SKIP() << "root can't become somebody else here";
    EXPECT_TRUE(Succeeded(StartProcess([&] {
        leaveRoot();
        const YFileLock lock(path);
        Save(path, "new");
    })));
    EXPECT_EQ(folder.ReadFile("presets"), "new");
}

TEST(Saving, SeveralProcessesLoseNothingOfEachOther) {
    const TestHome home;
    constexpr int kProcesses = 5, kEntries = 20;
    std::vector<pid_t> processes;
    for (int number = 0; number < kProcesses; number++) {
        processes.push_back(StartProcess([=] {
            for (int i = 0; i < kEntries; i++)
                YSavePluginConfiguration([](YXMLItem& settings) { settings.AddSubItem(u"entry"); });
        }));
    }
    for (const pid_t process : processes)
        EXPECT_TRUE(Succeeded(process));
    // Five processes with 20 entries each make 100. If two of them read the same old settings, one
    // entry would be overwritten and missing here.
    EXPECT_EQ(YLoadPluginConfiguration().GetSubItems().size(), size_t{kProcesses * kEntries});
}
