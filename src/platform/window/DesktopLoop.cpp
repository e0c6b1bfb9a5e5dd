/*
 * Hands out the messages of the windows and sleeps while there are none. Poll looks for posted
 * messages and wakes first, then input, painting and timers; Next repeats it and waits in the
 * backend in between. Dispatch calls the procedure and does the bookkeeping that paints and keys
 * need afterwards. WaitOutside steps out of lock_ for the time of a sleep, while HostCall holds it
 * for the time of a call. Post and Wake do without that lock: they use postLock_ and an atomic
 * exchange.
 */
#include "platform/window/Desktop.h"

#include <cassert>
#include <chrono>
#include <limits>
#include <thread>
#include <utility>

namespace native {

namespace {

constexpr int kShortestTimer = 10;
constexpr std::chrono::seconds kLongestFarewell(1);
constexpr std::int64_t kLongestRest = 500;  // ms; a host that was stopped meanwhile has rested already

}  // namespace

// A window has one timer for each key: setting it again replaces the old one, and 0 or less just
// ends it. A wish for 3 ms becomes 10.
void Desktop::SetTimer(WindowId window, void* key, int milliseconds) {
    KillTimer(window, key);
    Window* found = Find(window);
    if (!found || milliseconds <= 0)
        return;
    const int period = std::max(milliseconds, kShortestTimer);
    found->timers.push_back({key, period, NowMs() + period});
}

void Desktop::KillTimer(WindowId window, void* key) {
    if (Window* found = Find(window))
        std::erase_if(found->timers, [=](const Timer& timer) { return timer.key == key; });
}

// The tag is the key of a timer, so both its timers and its messages not yet taken go.
void Desktop::Forget(void* tag) {
    for (auto& [id, window] : windows_)
        std::erase_if(window.timers, [=](const Timer& timer) { return timer.key == tag; });
    std::lock_guard lock(postLock_);
    std::erase_if(posted_, [=](const Message& message) { return message.tag == tag; });
}

bool Desktop::NextTimer(Message& message) {
    WindowId owner = 0;
    Timer* next = nullptr;
    for (auto& [id, window] : windows_)
        for (Timer& timer : window.timers)
            if (!next || timer.due < next->due) {
                next = &timer;
                owner = id;
            }
    const std::int64_t now = NowMs();
    // Example with a period of 20 and due at 100: taken at 105, it is next due at 120; taken at
    // 175, at 176 instead of 120, so missed ticks don't pile up.
    if (!next || next->due > now)
        return false;
    // Keeps the pace; ticks that nobody took are lost.
    next->due = std::max(next->due + next->period, now + 1);
    message = {.window = owner, .kind = Kind::Timer, .tag = next->key};
    return true;
}

// Answers -1 when no timer runs and no window wants a picture, and 0 when something is due
// already. A window that rests after painting counts from restsUntil.
std::int64_t Desktop::TimeToWork() const {
    std::int64_t due = std::numeric_limits<std::int64_t>::max();
    for (const auto& [id, window] : windows_) {
        for (const Timer& timer : window.timers)
            due = std::min(due, timer.due);
        if (WantsPicture(id, window))
            due = std::min(due, window.restsUntil);
    }
    return due == std::numeric_limits<std::int64_t>::max() ? -1 : std::max<std::int64_t>(due - NowMs(), 0);
}

bool Desktop::WantsPicture(WindowId id, const Window& window) const {
    return !window.invalid.IsEmpty() && !window.minimised && IsVisible(id);
}

// Leaves the invalid area alone, as Dispatch takes it: a Paint that is fetched but not dispatched
// comes up again.
bool Desktop::NextPaint(Message& message) {
    for (const auto& [id, window] : windows_) {
        if (window.restsUntil > NowMs() || !WantsPicture(id, window))
            continue;
        message = {.window = id, .kind = Kind::Paint};
        return true;
    }
    return false;
}

void Desktop::Post(Message message) {
    {
        std::lock_guard lock(postLock_);
        posted_.push_back(std::move(message));
    }
    backend_->Wake();
}

void Desktop::Wake() {
    // Until NextPosted clears the flag, further calls do nothing, so ten in a row make one Wake
    // message.
    if (!woken_.exchange(true))
        backend_->Wake();
}

bool Desktop::NextPosted(Message& message) {
    {
        std::lock_guard lock(postLock_);
        if (!posted_.empty()) {
            message = std::move(posted_.front());
            posted_.pop_front();
            return true;
        }
    }
    // Overwrites the message even when the answer is false.
    message = {.kind = Kind::Wake};
    return woken_.exchange(false);
}

bool Desktop::Poll(Message& message) {
    CheckThread();
    if (NextPosted(message) || NextInput(message))
        return true;
    // After Quit, posted messages and input still go out, but painting and timers, which could go
    // on without end, no longer hold up the end of Next.
    return !quit_ && (NextPaint(message) || NextTimer(message));
}

bool Desktop::Next(Message& message) {
    while (!Poll(message)) {
        // Clears the request, so a loop that starts later runs as usual.
        if (std::exchange(quit_, false))
            return false;
        const std::int64_t time = TimeToWork();
        ReadInput();  // looking for something to paint may have brought input, which would not end the sleep
        // During a paste raw_ may hold input that NextInput keeps back; without the second test
        // the loop would spin on it instead of sleeping.
        if (raw_.empty() || !clipboardRequest_.expired())
            WaitOutside([=, this] { backend_->Wait(time); });
    }
    return true;
}

// Other threads of the host may get in meanwhile.
void Desktop::WaitOutside(const std::function<void()>& wait) {
    sleepers_++;
    // A destructor does the way back, so it also happens when the wait throws. The turn is left
    // before the lock and taken up again after it; a thread that was not inside has depth 0 and
    // takes no lock.
    struct StepIn {
        Desktop& desktop;
        TurnStack* turn;
        int depth;
        ~StepIn() {
            desktop.lock_.StepIn(depth);
            desktop.loops_.ReturnToTurn(turn);
            desktop.sleepers_--;
        }
    } stepIn{*this, loops_.LeaveTurn(), lock_.StepOut()};
    wait();
}

std::intptr_t Desktop::Dispatch(Message& message) {
    CheckThread();
    Window* found = Find(message.window);
    if (message.window && !found)
        return 0;
    if (message.kind == Kind::Paint) {
        // Emptied before the procedure runs, so what it invalidates while painting is kept for
        // another Paint.
        message.rect = std::exchange(found->invalid, {});
        if (message.rect.IsEmpty())
            return 0;
    }
    const auto own = found ? found->procedure : nullptr;  // stays alive when it destroys its window
    const Procedure& procedure = own ? *own : procedure_;
    const std::int64_t start = NowMs();
    const std::intptr_t answer = procedure ? procedure(message) : 0;
    // Rests as long as the painting took: 30 ms of work give 30 ms of rest, 2000 ms give 500,
    // which leaves time for timers. The window is looked up again, as the procedure may have
    // destroyed it.
    if (Window* painted = message.kind == Kind::Paint ? Find(message.window) : nullptr)
        painted->restsUntil = NowMs() + std::min(NowMs() - start, kLongestRest);
    if (message.press)
        KeyAnswered(message, answer != 0);
    return answer;
}

void Desktop::Quit() {
    quit_ = true;
    backend_->Wake();
}

std::int64_t Desktop::NowMs() const { return backend_->NowMs(); }

int Desktop::Descriptor() const { return backend_->Descriptor(); }

void Desktop::RunTurn(const std::function<void()>& turn) {
    const HostCall call(*this);
    loops_.RunTurn(turn);
}

bool Desktop::RunModal(const void* owner, const std::function<bool()>& ended, const std::function<void()>& afterEach) {
    return loops_.Run(owner, ended, [&] {
        Message message;
        if (!Next(message)) {
            // Next has cleared quit_ by now, so it has to be set again.
            Quit();  // the loops around this one must end too
            return false;
        }
        Dispatch(message);
        afterEach();
        loops_.ResumeEnded();
        return true;
    });
}

void Desktop::EndLoops(const void* owner) {
    const auto end = std::chrono::steady_clock::now() + kLongestFarewell;
    // Tries about every millisecond for at most a second. The sleep lies outside the lock, or a
    // loop on another thread could not get in to end.
    loops_.End(owner, [&] {
        backend_->Wake();  // a loop may sleep there
        WaitOutside([] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); });
        return std::chrono::steady_clock::now() < end;
    });
}

void Desktop::Send(Message message) {
    // Without this test, Dispatch would give the message to procedure_.
    if (message.window)
        Dispatch(message);
}

// Also passes while no thread holds the lock; with NDEBUG nothing is checked.
void Desktop::CheckThread() const { assert(!lock_.IsHeldByOtherThread()); }

HostCall::HostCall(Desktop& desktop) : desktop_(desktop) {
    desktop.lock_.Enter();
    turn_ = desktop.loops_.LeaveTurn();
}

// Flushes and wakes while still inside, then undoes the constructor in reverse: first the turn,
// then the lock.
HostCall::~HostCall() {
    desktop_.backend_->Flush();  // nobody may pump after this call
    if (desktop_.sleepers_)      // they can't see the input that this call may have read
        desktop_.backend_->Wake();
    desktop_.loops_.ReturnToTurn(turn_);
    desktop_.lock_.Leave();
}

}  // namespace native
