/*
 * Runs a piece of work on a second stack of the calling thread and lets it pause in the middle.
 * Run lays a fresh context over the mapped memory and enters it through SwitchIn, as Resume does
 * for a context that has paused. The work comes back through SwitchOut, from StandAside or for
 * good at the end of Enter. Resume therefore makes sense only after a Run or Resume that answered
 * false.
 */
#include "platform/window/TurnStack.h"

#include <cxxabi.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstring>
#include <new>

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/common_interface_defs.h>
#endif
#if defined(__SANITIZE_THREAD__)
#include <sanitizer/tsan_interface.h>
#endif

namespace native {

namespace {

constexpr std::size_t kStackSize = 8 << 20;

}  // namespace

TurnStack::TurnStack() {
    void* memory = mmap(nullptr, kStackSize, PROT_READ | PROT_WRITE,
                        MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_STACK, -1, 0);
    if (memory == MAP_FAILED)
        throw std::bad_alloc();
    memory_ = static_cast<std::byte*>(memory);
    // Stacks grow downwards, so a closed lowest page turns an overflow into a fault instead of a
    // write into foreign memory.
    mprotect(memory_, static_cast<std::size_t>(sysconf(_SC_PAGESIZE)), PROT_NONE);
}

TurnStack::~TurnStack() {
#if defined(__SANITIZE_THREAD__)
    if (insideFiber_)
        __tsan_destroy_fiber(insideFiber_);
#endif
    munmap(memory_, kStackSize);
}

bool TurnStack::Run(std::function<void()> work) {
    work_ = std::move(work);
    ended_ = false;
    insideShadow_ = nullptr;
    std::memset(exceptions_, 0, sizeof exceptions_);
#if defined(__SANITIZE_THREAD__)
    if (insideFiber_)
        __tsan_destroy_fiber(insideFiber_);
    insideFiber_ = __tsan_create_fiber(0);
#endif
    getcontext(&inside_);
    inside_.uc_stack.ss_sp = memory_;
    inside_.uc_stack.ss_size = kStackSize;
    inside_.uc_link = nullptr;
    const auto self = reinterpret_cast<std::uintptr_t>(this);
    // makecontext hands on plain ints only, so the pointer travels in two halves that Enter joins
    // again.
    makecontext(&inside_, reinterpret_cast<void (*)()>(&TurnStack::Enter), 2, static_cast<unsigned>(self >> 32),
                static_cast<unsigned>(self));
    return Resume();
}

bool TurnStack::Resume() {
    SwitchIn();
    // Thrown here, on the caller's stack, since no exception can unwind across the switch.
    if (failure_)
        std::rethrow_exception(std::exchange(failure_, nullptr));
    return ended_;
}

void TurnStack::StandAside() { SwitchOut(false); }

void TurnStack::Enter(unsigned high, unsigned low) {
    auto* self = reinterpret_cast<TurnStack*>(static_cast<std::uintptr_t>(high) << 32 | low);
#if defined(__SANITIZE_ADDRESS__)
    __sanitizer_finish_switch_fiber(nullptr, &self->outsideBottom_, &self->outsideSize_);
#endif
    self->Work();
    // Must not return: with uc_link null, leaving Enter would end the thread.
    self->SwitchOut(true);
}

void TurnStack::Work() {
    try {
        work_();
    } catch (...) {
        failure_ = std::current_exception();
    }
    // Frees what the work captured while still on this stack, which nobody enters again.
    work_ = nullptr;
    ended_ = true;
}

void TurnStack::SwitchIn() {
    std::byte outsideExceptions[sizeof exceptions_];
    void* exceptions = abi::__cxa_get_globals();
    std::memcpy(outsideExceptions, exceptions, sizeof exceptions_);
    std::memcpy(exceptions, exceptions_, sizeof exceptions_);
#if defined(__SANITIZE_ADDRESS__)
    __sanitizer_start_switch_fiber(&outsideShadow_, memory_, kStackSize);
#endif
#if defined(__SANITIZE_THREAD__)
    outsideFiber_ = __tsan_get_current_fiber();
    __tsan_switch_to_fiber(insideFiber_, 0);
#endif
    swapcontext(&outside_, &inside_);
#if defined(__SANITIZE_ADDRESS__)
    __sanitizer_finish_switch_fiber(outsideShadow_, nullptr, nullptr);
#endif
    std::memcpy(exceptions_, exceptions, sizeof exceptions_);
    std::memcpy(exceptions, outsideExceptions, sizeof exceptions_);
}

void TurnStack::SwitchOut([[maybe_unused]] bool forEver) {
#if defined(__SANITIZE_ADDRESS__)
    // A null in place of the slot tells the sanitizer that this stack is done with, so it frees
    // its shadow frames.
    __sanitizer_start_switch_fiber(forEver ? nullptr : &insideShadow_, outsideBottom_, outsideSize_);
#endif
#if defined(__SANITIZE_THREAD__)
    __tsan_switch_to_fiber(outsideFiber_, 0);
#endif
    swapcontext(&inside_, &outside_);
#if defined(__SANITIZE_ADDRESS__)
    __sanitizer_finish_switch_fiber(insideShadow_, &outsideBottom_, &outsideSize_);
#endif
}

}  // namespace native
