/*
 * A lock that its owner may enter repeatedly, built from a count and an owner under a mutex held
 * only briefly, so that all levels can be given up at once and restored later.
 */
#include "platform/window/GuiLock.h"

namespace native {

void GuiLock::Enter() { StepIn(1); }

void GuiLock::StepIn(int depth) {
    if (depth == 0)
        return;
    std::unique_lock lock(mutex_);
    free_.wait(lock, [this] { return depth_ == 0 || owner_ == std::this_thread::get_id(); });
    owner_ = std::this_thread::get_id();
    depth_ += depth;
}

void GuiLock::Leave() {
    std::lock_guard lock(mutex_);
    if (--depth_ == 0)
        free_.notify_one();
}

// A thread that is not the owner gets 0, which StepIn takes as nothing to restore.
int GuiLock::StepOut() {
    std::lock_guard lock(mutex_);
    if (depth_ == 0 || owner_ != std::this_thread::get_id())
        return 0;
    const int depth = depth_;
    depth_ = 0;
    free_.notify_one();
    return depth;
}

bool GuiLock::IsHeldByThisThread() const {
    std::lock_guard lock(mutex_);
    return depth_ > 0 && owner_ == std::this_thread::get_id();
}

bool GuiLock::IsHeldByOtherThread() const {
    std::lock_guard lock(mutex_);
    return depth_ > 0 && owner_ != std::this_thread::get_id();
}

}  // namespace native
