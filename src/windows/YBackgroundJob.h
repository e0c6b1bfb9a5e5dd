#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <stop_token>

#include "core/YString.h"

class YControl;

// What would keep the GUI waiting, such as a request to a server.
struct YBackgroundWork {
    YString text;  // for the user
    // Runs on another thread, maybe for longer than anybody waits: it holds copies of all that it needs.
    std::function<void(const std::stop_token& cancel)> run;
    int steps = 0;  // that getStep counts; 0: none
    std::function<int()> getStep = {};
    YString nextText = {};  // in place of the first one from step 1 on
};

// Work on a thread of its own. Whoever loses interest deletes the job: the work is asked to give up, and nobody waits
// for it but the release of the library. GUI thread.
class YBackgroundJob {
public:
    explicit YBackgroundJob(std::function<void(const std::stop_token& cancel)> run);
    ~YBackgroundJob();
    YBackgroundJob(const YBackgroundJob&) = delete;
    YBackgroundJob& operator=(const YBackgroundJob&) = delete;

    bool HasEnded() const;
    std::exception_ptr GetFailure() const;  // what the work has raised; only after its end

    // Both show how far the work is, with a button that cancels it, over the window of a control.

    // As a dialog. False when the user has cancelled or the window has been closed meanwhile; raises what the work
    // raised.
    static bool Run(YControl& owner, const YBackgroundWork& work);
    // Comes back at once, and the user goes on. The function is called when the work is done, unless it was cancelled,
    // has failed or the window has gone. Another call for the same window cancels the first.
    static void RunBeside(YControl& owner, const YBackgroundWork& work, std::function<void()> onDone);

private:
    class Thread;
    std::shared_ptr<Thread> thread_;
};
