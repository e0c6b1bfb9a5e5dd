#pragma once

#include <ucontext.h>

#include <cstddef>
#include <exception>
#include <functional>
#include <utility>

namespace native {

// A stack of its own for one turn of a host's pump. Work on it can stand aside in the middle and go on later, on the
// same thread and from any place.
class TurnStack {
public:
    TurnStack();  // 8 MB are reserved, memory is used as the stack grows
    ~TurnStack();
    TurnStack(const TurnStack&) = delete;
    TurnStack& operator=(const TurnStack&) = delete;

    // Both answer true when the work has ended. An exception that leaves the work leaves these calls.
    bool Run(std::function<void()> work);
    bool Resume();

    void StandAside();  // called by the work: Run or Resume returns
    bool HasEnded() const { return ended_; }

private:
    static void Enter(unsigned high, unsigned low);
    void Work();
    void SwitchIn();
    void SwitchOut(bool forEver);

    std::function<void()> work_;
    std::exception_ptr failure_;
    bool ended_ = true;
    std::byte* memory_ = nullptr;
    ucontext_t inside_{}, outside_{};
    std::byte exceptions_[16]{};  // the run time's record of caught exceptions belongs to a stack, not to a thread

    // What the sanitizers want to know at each switch.
    void* outsideShadow_ = nullptr;
    void* insideShadow_ = nullptr;
    const void* outsideBottom_ = nullptr;
    std::size_t outsideSize_ = 0;
    void* outsideFiber_ = nullptr;
    void* insideFiber_ = nullptr;
};

}  // namespace native
