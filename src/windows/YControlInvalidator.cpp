/*
 * Hands repaint wishes from other threads to the GUI thread by two levels of flags: one in each
 * object, and a common one that tells that a pass is due.
 */
#include "windows/YControlInvalidator.h"

#include <vector>

#include "controls/YControl.h"
#include "windows/YWindows.h"

namespace {

std::atomic<bool> isAnyMarked;

std::vector<YControlInvalidator*>& All() {
    static std::vector<YControlInvalidator*> all;
    return all;
}

}  // namespace

YControlInvalidator::YControlInvalidator(YControl* control) : control_(control) {
    if (control)
        All().push_back(this);
}

YControlInvalidator::~YControlInvalidator() { std::erase(All(), this); }

void YControlInvalidator::InvalidateAll() {
    if (!IsActive())
        return;
    // The own mark comes before the common one. The other way round, a pass between the two would
    // clear the common flag and miss this control.
    isMarked_ = true;
    // Only the call that turns the flag from false to true requests an update, so ten marks before
    // a pass cost one request.
    if (!isAnyMarked.exchange(true))
        YWindows::Get()->RequestUpdate();
}

bool YControlInvalidator::IsActive() const { return control_ && YWindows::Get(); }

bool YControlInvalidator::IsAnyMarked() { return isAnyMarked; }

void YControlInvalidator::RepaintMarked() {
    isAnyMarked = false;  // first: a mark that comes meanwhile asks again
    for (YControlInvalidator* invalidator : All())
        if (invalidator->isMarked_.exchange(false))
            invalidator->control_->Invalidate();
}
