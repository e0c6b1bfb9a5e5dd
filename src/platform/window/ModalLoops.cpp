#include "platform/window/ModalLoops.h"

#include <algorithm>
#include <utility>

#include "platform/window/TurnStack.h"

namespace native {

namespace {

constexpr int kTurnsInOneCall = 2;  // when a dialog has opened and stands aside, a second turn shows it at once

}  // namespace

ModalLoops::ModalLoops() = default;
ModalLoops::~ModalLoops() = default;

void ModalLoops::RunTurn(const std::function<void()>& turn) {
    for (int i = 0; i < kTurnsInOneCall; i++) {
        std::unique_ptr<TurnStack> stack = spare_ ? std::move(spare_) : std::make_unique<TurnStack>();
        TurnStack& running = *stack;
        stacks_.push_back(std::move(stack));
        if (RunOn(running, [&] { return running.Run(turn); }))
            break;
    }
    ResumeEnded();
}

bool ModalLoops::Run(const void* owner, const std::function<bool()>& ended, const std::function<bool()>& step) {
    if (IsClosing(owner))
        return false;
    const auto loop = loops_.insert(loops_.end(), Loop{owner, &ended, turn_});
    struct Remove {
        std::list<Loop>& loops;
        std::list<Loop>::iterator loop;
        ~Remove() { loops.erase(loop); }
    } remove{loops_, loop};

    while (!ended()) {
        if (loop->closed)
            return false;
        if (loop->stack) {
            loop->standsAside = true;
            loop->stack->StandAside();
        } else if (!step()) {
            return false;
        }
    }
    return true;
}

void ModalLoops::End(const void* owner, const std::function<bool()>& letOthersIn) {
    closing_.push_back(owner);
    Close(owner, false);
    const auto isElsewhere = [=](const Loop& loop) {
        return loop.owner == owner && !loop.abandoned && loop.thread != std::this_thread::get_id();
    };
    while (std::ranges::any_of(loops_, isElsewhere) && letOthersIn()) {
    }
    for (Loop& loop : loops_)
        loop.abandoned |= isElsewhere(loop);
    closing_.erase(std::ranges::find(closing_, owner));
}

void ModalLoops::EndAll() {
    closingAll_ = true;
    Close(nullptr, true);
    closingAll_ = false;
}

void ModalLoops::ResumeEnded() {
    const auto canGoOn = [](const Loop& loop) { return loop.CanResume() && (loop.closed || (*loop.ended)()); };
    for (auto loop = loops_.begin(); (loop = std::ranges::find_if(loops_, canGoOn)) != loops_.end();)
        Resume(*loop);
}

TurnStack* ModalLoops::LeaveTurn() { return std::exchange(turn_, nullptr); }

bool ModalLoops::IsClosing(const void* owner) const { return closingAll_ || std::ranges::count(closing_, owner) > 0; }

void ModalLoops::Close(const void* owner, bool all) {
    for (Loop& loop : loops_)
        loop.closed |= all || loop.owner == owner;
    const auto isClosed = [&](const Loop& loop) { return loop.CanResume() && (all || loop.owner == owner); };
    for (auto loop = loops_.begin(); (loop = std::ranges::find_if(loops_, isClosed)) != loops_.end();)
        Resume(*loop);
}

void ModalLoops::Resume(Loop& loop) {
    loop.standsAside = false;
    TurnStack& stack = *loop.stack;
    RunOn(stack, [&] { return stack.Resume(); });
}

bool ModalLoops::RunOn(TurnStack& stack, const std::function<bool()>& run) {
    struct Restore {
        ModalLoops& loops;
        TurnStack& stack;
        TurnStack* before;
        ~Restore() {
            loops.turn_ = before;
            if (!stack.HasEnded())
                return;
            const auto place = std::ranges::find(loops.stacks_, &stack, &std::unique_ptr<TurnStack>::get);
            loops.spare_ = std::move(*place);
            loops.stacks_.erase(place);
        }
    } restore{*this, stack, std::exchange(turn_, &stack)};
    return run();
}

}  // namespace native
