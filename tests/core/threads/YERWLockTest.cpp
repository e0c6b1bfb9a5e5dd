/*
 * Tests the lock under load and then in small staged scenes. In the first test eight threads nest
 * reading and writing at random, and the counters in the tree record when a writer wasn't alone.
 * The other tests send threads to sleep behind the lock, since the order of arrival decides who
 * may enter, and read their state from /proc to know that they wait. A Sleeper joins its thread
 * when it is destroyed, so a thread that stays stuck hangs the test.
 */
#include "core/YERWLock.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <deque>
#include <fstream>
#include <functional>
#include <random>

#include "core/YException.h"
#include "support/WaitUntil.h"

using namespace std::chrono_literals;

namespace {

// What the lock protects. A thread that waits to write keeps its shared hold but doesn't read meanwhile.
struct Tree {
    YERWLock lock;
    std::atomic<int> readers = 0;
    std::atomic<int> writers = 0;
    std::atomic<int> wrong = 0;
    int64_t changes = 0;  // not atomic: the thread sanitizer sees every access that the lock lets slip

    void Write(bool reads) {
        // Of two readers that both want to write, one gets in while the other waits with its
        // shared hold; left in the count, the waiting one would look like an intruder.
        if (reads)
            readers--;
        const YWriteGuard guard(&lock);
        if (writers++ != 0 || readers != 0)
            wrong++;
        {
            const YReadGuard reader(&lock);  // a writer may read and write again
            const YWriteGuard again(&lock);
            changes++;
        }
        // The counts are set back while the guard still holds; later the next writer could find
        // them stale.
        writers--;
        if (reads)
            readers++;
    }
    int64_t Read(bool thenWrite) {
        const YReadGuard guard(&lock);
        readers++;
        if (writers != 0)
            wrong++;
        int64_t seen = changes;
        {
            const YReadGuard again(&lock);
            seen += changes;
        }
        if (thenWrite)
            Write(true);
        readers--;
        return seen;
    }
    void ReadAfterGivingUpToWrite() {
        const YReadGuard guard(&lock);
        // A refused attempt must leave the shared hold intact, so the thread then counts as a
        // reader like the rest.
        if (lock.LockExclusive(0))
            return lock.UnlockExclusive();
        readers++;
        if (writers != 0)
            wrong++;
        readers--;
    }
};

double CpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec + time.tv_nsec * 1e-9;
}

// A thread that tells whether it sleeps, as behind a lock.
class Sleeper {
public:
    // The thread starts inside this initializer and writes id_, so id_ has to be declared before
    // thread_.
    explicit Sleeper(std::function<void()> work)
        : thread_([this, work = std::move(work)] {
              id_ = gettid();
              work();
          }) {}

    bool FallsAsleep() const {
        // Until the thread has set id_, the path names task 0, which can't be read, and the wait
        // goes on.
        return test::WaitUntil([this] {
            std::ifstream file("/proc/self/task/" + std::to_string(id_) + "/stat");
            std::string number, name, state;  // the name has no blank
            return file >> number >> name >> state && state == "S";
        });
    }

private:
    std::atomic<pid_t> id_ = 0;
    std::jthread thread_;
};

}  // namespace

TEST(WindowLock, AWriterIsAloneWhateverTheThreadsNest) {
    Tree tree;
    std::atomic<bool> done = false;
    std::atomic<int64_t> writes = 0;
    std::vector<std::thread> threads;
    for (unsigned seed = 0; seed < 8; seed++)
        threads.emplace_back([&, seed] {
            // This engine gives the same sequence for the seeds 0 and 1, hence the 1 added.
            std::minstd_rand random(seed + 1);
            while (!done) {
                const auto choice = random() % 10;
                if (choice == 0)
                    tree.Write(false);
                else if (choice == 2)
                    tree.ReadAfterGivingUpToWrite();
                else
                    tree.Read(choice == 1);
                // Choices 0 and 1 write once each, so after the joins the sum must match changes.
                writes += choice < 2;
            }
        });
    std::this_thread::sleep_for(3s);
    EXPECT_TRUE(test::WaitUntil([&] { return writes > 1000; }));
    done = true;
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(tree.wrong, 0);
    EXPECT_EQ(tree.changes, writes);
}

TEST(WindowLock, NewReadersWaitBehindAWriterButThoseInsideGoOn) {
    YERWLock lock;
    std::atomic<int> order = 0;
    int writerCame = 0;
    int readerCame = 0;
    lock.LockShared();
    {
        const Sleeper writer([&] {
            const YWriteGuard guard(&lock);
            writerCame = ++order;
            std::this_thread::sleep_for(20ms);
        });
        EXPECT_TRUE(writer.FallsAsleep());
        const Sleeper reader([&] {
            const YReadGuard guard(&lock);
            readerCame = ++order;
        });
        EXPECT_TRUE(reader.FallsAsleep());
        lock.LockShared();  // would never end if it waited for the writer
        EXPECT_EQ(order, 0);
        lock.UnlockShared();
        lock.UnlockShared();
    }
    EXPECT_EQ(writerCame, 1);
    EXPECT_EQ(readerCame, 2);
}

TEST(WindowLock, AWriterThatGivesUpLetsTheReadersBehindItGoOn) {
    YERWLock lock;
    lock.LockShared();
    {
        const Sleeper writer([&] { EXPECT_THROW(YWriteGuard(&lock, 200), YException); });
        EXPECT_TRUE(writer.FallsAsleep());
        // Its join returns only if the writer, on giving up, no longer holds back those behind it.
        const Sleeper reader([&] { const YReadGuard guard(&lock); });
    }
    lock.UnlockShared();
    const YWriteGuard guard(&lock, 0);
    const Sleeper reader([&] { EXPECT_THROW(YReadGuard(&lock, 0), YException); });
}

TEST(WindowLock, WaitingTakesNoProcessorTime) {
    YERWLock lock;
    lock.LockExclusive();
    // A deque builds its elements in place and doesn't move them, as the captured this requires.
    std::deque<Sleeper> threads;
    for (int i = 0; i < 6; i++)
        threads.emplace_back([&, i] {
            if (i % 2)
                const YWriteGuard guard(&lock);
            else
                const YReadGuard guard(&lock);
        });
    for (const Sleeper& thread : threads)
        EXPECT_TRUE(thread.FallsAsleep());
    const double before = CpuSeconds();
    std::this_thread::sleep_for(500ms);
    // A single spinning thread would already use about 0.5 s.
    EXPECT_LT(CpuSeconds() - before, 0.05);
    lock.UnlockExclusive();
}
