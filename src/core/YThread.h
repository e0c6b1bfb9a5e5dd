#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "core/YEnum.h"
#include "core/YEvent.h"

using YOnThreadNotifyParams = YOnNotifyParams;

// A thread with a body of its own: override Run. A class that does so calls Stop in its own destructor, since the
// body uses its members.
class YThread : public YObject {
public:
    enum class Priority { Idle, Lowest, Low, Normal, High, Highest, Critical };

    ~YThread() override;

    void Start();        // does nothing when it runs already; raises when the system refuses
    void RequestStop();  // asks the body to end and wakes it
    void Stop();         // the same, and waits for the end; not to be called on the thread itself
    void Wake();
    bool Wait(int timeoutMs = -1);        // false when it still runs
    void SetPriority(Priority priority);  // raises when the system refuses; before the start that doesn't matter
    bool IsRunning() const;
    int GetResult() const;  // what the body returned; -2 while there is nothing

    // Posted with the thread as its sender when the body has ended.
    YEvent<YOnThreadNotifyParams> onFinished;
    void SetFinishProcessor(YEventProcessor* processor) { finishProcessor_ = processor; }

protected:
    virtual int Run() = 0;
    // In the body: sleeps until Wake or for that long; false when the body is asked to end.
    bool WaitForWake(int timeoutMs = -1);
    bool IsStopRequested() const;

private:
    enum class Phase { Ended, Running, Finishing };

    void Body();
    bool ApplyPriority(Priority priority) const;

    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::thread thread_;
    YEventProcessor* finishProcessor_ = nullptr;
    Priority priority_ = Priority::Normal;
    Phase phase_ = Phase::Ended;
    int threadId_ = 0;  // the system's number of it, for its priority
    int result_ = -2;
    bool stopRequested_ = false;
    bool woken_ = false;
};

template <>
struct YEnumTable<YThread::Priority> {
    static constexpr std::u16string_view names[] = {u"Idle", u"Lowest",  u"Low",     u"Normal",
                                                    u"High", u"Highest", u"Critical"};
    static constexpr YThread::Priority fallback = YThread::Priority::Idle;
};
