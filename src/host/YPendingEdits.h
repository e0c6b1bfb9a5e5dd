#pragma once

#include <atomic>
#include <vector>

#include "core/YRelaxed.h"

// Parameters that the plug-in moved by itself and of which its host hasn't heard yet. Any thread adds them and goes
// on, whatever locks it holds; a thread to which the host listens takes them. The newest position of each counts.
class YPendingEdits {
public:
    explicit YPendingEdits(int parameters) : edits_(parameters) {}

    void Add(int index, double position) {
        if (index < 0 || index >= static_cast<int>(edits_.size()))
            return;
        edits_[index].position = position;
        edits_[index].isPending = true;
        any_ = true;
    }

    // Calls send(index, position) for each.
    template <class Send>
    void Take(Send send) {
        if (!any_ || !any_.exchange(false))
            return;
        for (int i = 0; i < static_cast<int>(edits_.size()); i++)
            if (edits_[i].isPending.exchange(false))
                send(i, edits_[i].position.Get());
    }

private:
    struct YEdit {
        YRelaxed<double> position;
        std::atomic<bool> isPending{false};
    };

    std::vector<YEdit> edits_;
    std::atomic<bool> any_{false};
};
