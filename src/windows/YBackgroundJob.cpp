/*
 * Runs work on a thread of its own and can show a progress window that follows it from the GUI
 * thread. A thread has two owners, its YBackgroundJob and the list in Threads: deleting the job
 * only asks the work to stop, while the list holds the thread until it has ended or the module is
 * released. JobWindow looks at the job on each tick and closes when the work ends or the user
 * cancels. Failures are caught on the thread and raised again by Run.
 */
#include "windows/YBackgroundJob.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "core/YThread.h"
#include "io/YModule.h"
#include "windows/YPointerGuard.h"
#include "windows/YProgressWindow.h"

class YBackgroundJob::Thread : public YThread {
public:
    explicit Thread(std::function<void(const std::stop_token&)> run) : run_(std::move(run)) {}
    // Must happen here and not in the base class: by then run_ and cancel_ would be gone while Run
    // might still use them.
    ~Thread() override { End(); }

    void Cancel() { cancel_.request_stop(); }
    void End() {
        Cancel();
        Stop();
    }
    std::exception_ptr failure;  // written before the thread ends

protected:
    int Run() override {
        try {
            run_(cancel_.get_token());
        } catch (const std::exception&) {
            failure = std::current_exception();
        }
        return 0;
    }

private:
    std::function<void(const std::stop_token&)> run_;
    std::stop_source cancel_;
};

namespace {

// All threads that may still run. The library must not be unloaded below them.
template <class Thread>
class Threads {
public:
    // Registers EndAll with the module once, until it has run, and takes the chance to drop
    // threads that have ended.
    void Add(std::shared_ptr<Thread> thread) {
        const std::lock_guard lock(mutex_);
        if (!endsWithModule_ && YHasModuleInstance()) {
            YGetModuleInstance().AtRelease([this] { EndAll(); });
            endsWithModule_ = true;
        }
        std::erase_if(threads_, [](const auto& other) { return !other->IsRunning(); });
        threads_.push_back(std::move(thread));
    }

private:
    void EndAll() {
        const std::lock_guard lock(mutex_);
        // All are asked before the first is ended, so they wind down side by side and not one
        // after the other.
        for (const auto& thread : threads_)
            thread->Cancel();
        for (const auto& thread : threads_)
            thread->End();
        threads_.clear();
        endsWithModule_ = false;
    }

    std::mutex mutex_;
    std::vector<std::shared_ptr<Thread>> threads_;
    bool endsWithModule_ = false;
};

class JobWindow : public YProgressWindow {
public:
    static constexpr int kDone = 1, kCancelled = 2;

    JobWindow(YControl& owner, const YBackgroundWork& work)
        : YProgressWindow(&owner, {.text = YContentDataRef::FromText(work.text),
                                   .maximum = static_cast<double>(std::max(work.steps, 1))}),
          job_(std::make_unique<YBackgroundJob>(work.run)),
          getStep_(work.getStep),
          nextText_(work.nextText) {
        onTick = [this] { Follow(); };
        onCancel = [this] {
            job_.reset();
            CloseWindow(kCancelled);
        };
    }
    void ShowBeside() {  // as a dialog it would block its owner
        constexpr int kTickMs = 50;
        SetTimer(kTickMs);
        ShowWindow();
    }
    std::exception_ptr GetFailure() const { return job_ ? job_->GetFailure() : nullptr; }

    YEvent<YOnNotifyParams> onDone;  // posted, since its handlers may end this window

private:
    void Follow() {
        if (!job_)
            return;
        if (const int step = getStep_ ? getStep_() : 0; step > 0) {
            SetProgress(step);
            if (!nextText_.IsEmpty())
                SetItemText(YContentDataRef::FromText(std::exchange(nextText_, {})));
        }
        if (!job_->HasEnded())
            return;
        // A failed job also closes with kDone. Run learns of the failure through GetFailure, while
        // onDone stays silent.
        if (!GetFailure())
            onDone.Post(YGlobalEventProcessor(), {.sender = this});
        CloseWindow(kDone);
    }

    std::unique_ptr<YBackgroundJob> job_;
    std::function<int()> getStep_;
    YString nextText_;
};

}  // namespace

YBackgroundJob::YBackgroundJob(std::function<void(const std::stop_token&)> run)
    : thread_(std::make_shared<Thread>(std::move(run))) {
    static Threads<Thread> threads;
    thread_->Start();
    threads.Add(thread_);
}

// The list in Threads may still hold the thread, so work that is slow to stop outlives its job.
YBackgroundJob::~YBackgroundJob() { thread_->Cancel(); }

bool YBackgroundJob::HasEnded() const { return !thread_->IsRunning(); }

// The thread writes failure without a lock, so it must not be read before the end.
std::exception_ptr YBackgroundJob::GetFailure() const { return HasEnded() ? thread_->failure : nullptr; }

bool YBackgroundJob::Run(YControl& owner, const YBackgroundWork& work) {
    const YPointerGuard pointer;
    YControl& top = owner.GetTopLevel();
    std::exception_ptr failure;
    {
        JobWindow window(top, work);
        // The owner's window may have gone while the dialog ran, so its address is looked up
        // first.
        if (window.ShowModal() != JobWindow::kDone || !YWindows::Get()->IsRegisteredWindow(&top))
            return false;
        // Taken out here because the window, and the job with it, is gone after this block, before
        // the failure is raised.
        failure = window.GetFailure();
    }
    if (failure)
        std::rethrow_exception(failure);
    return true;
}

void YBackgroundJob::RunBeside(YControl& owner, const YBackgroundWork& work, std::function<void()> onDone) {
    YControl& top = owner.GetTopLevel();
    auto window = std::make_unique<JobWindow>(top, work);
    // Taken now, since the move below leaves the pointer null.
    JobWindow& shown = *window;
    shown.onDone.AddHandler(&owner, [onDone = std::move(onDone)](const YOnNotifyParams&) { onDone(); });
    top.attachments.SetOwned(YTag("BgJb"), std::move(window));
    shown.ShowBeside();
}
