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

    void Start();                   // raises when the system refuses
    void Stop();                    // asks the body to end, wakes it and waits for it; not on the thread itself
    bool Wait(int timeoutMs = -1);  // false when it still runs
    void Wake();
    void SetPriority(Priority priority);  // a refusal is ignored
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
    void Body();

    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::thread thread_;
    YEventProcessor* finishProcessor_ = nullptr;
    Priority priority_ = Priority::Normal;
    int threadId_ = 0;  // the system's number of it, for its priority
    int result_ = -2;
    bool running_ = false;
    bool stopRequested_ = false;
    bool woken_ = false;
};

template <>
struct YEnumTable<YThread::Priority> {
    static constexpr std::u16string_view names[] = {u"Idle", u"Lowest",  u"Low",     u"Normal",
                                                    u"High", u"Highest", u"Critical"};
    static constexpr YThread::Priority fallback = YThread::Priority::Idle;
};
