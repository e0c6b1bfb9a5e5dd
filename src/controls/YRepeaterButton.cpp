/*
 * Clicks at once on a press and then from a timer whose interval shrinks. Mouse and key share that
 * one timer, which runs until neither holds the button.
 */
#include "controls/YRepeaterButton.h"

namespace {

constexpr int kFirstMs = 200, kShortestMs = 40;

}  // namespace

void YRepeaterButton::Begin(YPoint point) {
    // The other one already holds the button, so its rhythm goes on without a restart.
    if (IsPressedByMouse() && IsPressedByKey())
        return;
    intervalMs_ = kFirstMs;
    SetTimer(intervalMs_);
    Click(point);
}

void YRepeaterButton::End() {
    if (!IsPressedByMouse() && !IsPressedByKey())
        KillTimer();
}

void YRepeaterButton::OnTimer() {
    if (!IsPressedByMouse() && !IsPressedByKey())
        return KillTimer();  // no release comes when the mouse was taken away
    // Goes 200, 180, 162 and so on, down to 40.
    intervalMs_ = std::max(kShortestMs, intervalMs_ * 9 / 10);
    SetTimer(intervalMs_);
    Click(GetPointerInWindow());
}
