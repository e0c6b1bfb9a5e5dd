#pragma once

#include <functional>
#include <list>
#include <memory>
#include <thread>
#include <vector>

namespace native {

class TurnStack;

// Lets code wait for the end of a dialog without keeping the host waiting. Each turn of a host's pump has a stack of
// its own; a modal loop in it hands that stack back, later turns deliver the messages, and the code behind the loop
// goes on as soon as its own dialog has ended, whatever was opened later.
class ModalLoops {
public:
    ModalLoops();
    ~ModalLoops();

    void RunTurn(const std::function<void()>& turn);
    // Comes back when `ended` answers true (then true), when End was called for this owner, or when `step` answers
    // false. `step` delivers one message; it is only called where there is no turn that could stand aside.
    bool Run(const void* owner, const std::function<bool()>& ended, const std::function<bool()>& step);
    // `letOthersIn` gives the threads whose turns stand aside a moment to let the code behind them run, until it
    // answers false. What hasn't gone on by then never does.
    void End(const void* owner, const std::function<bool()>& letOthersIn);
    void EndAll();
    void ResumeEnded();

    // A call of the host that must return a value can't stand aside, even when it comes in the middle of a turn.
    TurnStack* LeaveTurn();
    void ReturnToTurn(TurnStack* turn) { turn_ = turn; }

private:
    struct Loop {
        const void* owner;
        const std::function<bool()>* ended;
        TurnStack* stack;  // null for a plain nested loop
        bool standsAside = false;
        bool closed = false;
        bool abandoned = false;
        std::thread::id thread = std::this_thread::get_id();

        bool CanResume() const { return standsAside && !abandoned && thread == std::this_thread::get_id(); }
    };

    bool IsClosing(const void* owner) const;
    void Close(const void* owner, bool all);
    void Resume(Loop& loop);
    bool RunOn(TurnStack& stack, const std::function<bool()>& run);

    std::list<Loop> loops_;
    std::vector<const void*> closing_;
    bool closingAll_ = false;
    std::vector<std::unique_ptr<TurnStack>> stacks_;  // standing aside, or going on right now
    std::unique_ptr<TurnStack> spare_;                // saves a new one for each turn
    TurnStack* turn_ = nullptr;                       // the stack that runs now, when it may stand aside
};

}  // namespace native
