#include "host/YHostEdits.h"

#include <algorithm>

using namespace YHostTime;

bool YHostEdits::YEcho::IsDue() const { return dueUntil != 0 && GetTime() < dueUntil; }

bool YHostEdits::YEcho::IsOfEdit(double position) const {
    const unsigned count = std::min<unsigned>(sentCount, sent.size());
    return std::any_of(sent.begin(), sent.begin() + count, [position](float other) { return IsSame(other, position); });
}

void YHostEdits::YHeard::Set(double value, bool isWindowValue, unsigned presentBlock) {
    position = value;
    isForWindow = isWindowValue;
    block = presentBlock;
    waits = true;
}

bool YHostEdits::YAutomation::IsRunning() const { return runsUntil != 0 && GetTime() < runsUntil; }

bool YHostEdits::YAutomation::TakeRepetition(double value) {
    return IsSame(value, position) && mayRepeat.Exchange(false);
}

// The host knows the newest position, and what it said before is older.
void YHostEdits::YParameter::EndEcho() {
    echo.dueUntil = 0;
    heard.waits = false;
}

// With `soon`, a value for the host's windows counts where no block has come since: nothing plays that would bring it.
bool YHostEdits::YParameter::CountsNow(bool soon, unsigned presentBlock) const {
    if (edit.isHeld || (!soon && echo.IsDue()))
        return false;
    return !heard.isForWindow || !automation.IsRunning() || (soon && heard.block == presentBlock);
}

void YHostEdits::Add(int index, double position, Source source) {
    if (!Has(index))
        return;
    auto& [edit, echo, heard, automation] = parameters_[index];
    if (!echo.IsDue())
        echo.sentCount = 0;  // no older edit can come back any more
    edit.position = position;
    echo.dueUntil = GetTime() + kLongestWay;
    echo.counts = false;
    heard.waits = false;  // it is older than this edit
    Source before = edit.source;
    while (before < source && !edit.source.compare_exchange_weak(before, source)) {
    }
    hasNews_ = true;
    if (source == Source::Sound)
        hasSoundNews_ = true;
}

void YHostEdits::Hold(int index, bool isHeld) {
    if (Has(index) && parameters_[index].edit.isHeld.Exchange(isHeld) != isHeld)
        hasNews_ = true;
}

// A value that the host's windows have said first is no automation, and they don't follow it: what they say next
// counts. But when a hand ends an automation, some repeat the last value of that once more.
void YHostEdits::HearAutomation(int index, double position) {
    constexpr int kLongestRepetition = 100;  // ms
    if (!Has(index) || IsSame(position, parameters_[index].automation.windowPosition.Exchange(-1)))
        return;
    auto& [edit, echo, heard, automation] = parameters_[index];
    automation.runsUntil = GetTime() + kLongestWay;
    const bool byHand =
        echo.IsOfEdit(position) || (heard.waits && heard.isForWindow && IsSame(position, heard.position));
    if (byHand && !IsSame(position, automation.position)) {
        automation.repeatsUntil = GetTime() + kLongestRepetition;
    } else {
        automation.position = position;
        automation.mayRepeat = true;
        automation.repeatsUntil = 0;
    }
}

bool YHostEdits::Hear(int index, double position) {
    if (!Has(index))
        return false;
    YParameter& parameter = parameters_[index];
    auto& [edit, echo, heard, automation] = parameter;
    const bool isAnswer = echo.teller.load() == std::this_thread::get_id();
    if (!isAnswer && !edit.isHeld && !echo.IsDue()) {
        heard.waits = false;
        return true;
    }
    if (IsSame(position, edit.position)) {
        parameter.EndEcho();
        return echo.counts.Exchange(false);
    }
    if (!isAnswer && !echo.IsOfEdit(position)) {
        heard.Set(position, false, blocks_);
        hasHeard_ = true;
    }
    return false;
}

bool YHostEdits::HearForWindow(int index, double position) {
    if (!Has(index))
        return false;
    auto& [edit, echo, heard, automation] = parameters_[index];
    const bool isRunning = automation.IsRunning();
    const bool repeats = automation.TakeRepetition(position);
    const bool isHeldElsewhere = edit.isHeld && !IsSame(position, edit.position);
    if (isRunning && repeats && (isHeldElsewhere || GetTime() < automation.repeatsUntil))
        return false;
    if (!isRunning)
        automation.windowPosition = position;
    if (!isRunning || edit.isHeld || echo.IsDue())
        return Hear(index, position);
    heard.Set(position, true, blocks_);
    hasHeard_ = true;
    return false;
}

void YHostEdits::ExpectNoEcho(int index) {
    if (Has(index))
        parameters_[index].EndEcho();
}

void YHostEdits::ForgetHeardForWindow(int index) {
    if (Has(index) && parameters_[index].heard.isForWindow)
        parameters_[index].heard.waits = false;
}

void YHostEdits::Forget() {
    for (YParameter& parameter : parameters_) {
        parameter.edit.source = Source::None;
        parameter.automation.runsUntil = 0;
        parameter.EndEcho();
    }
}
