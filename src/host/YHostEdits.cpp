#include "host/YHostEdits.h"

#include <algorithm>

using namespace YHostTime;

bool YHostEdits::YEdit::Waits() const { return waitsUntil != 0 && GetTime() < waitsUntil; }

bool YHostEdits::YEdit::WentOut(double value) const {
    const unsigned count = std::min<unsigned>(sentCount, sent.size());
    return std::any_of(sent.begin(), sent.begin() + count, [value](float other) { return IsSame(other, value); });
}

void YHostEdits::YEdit::ComeHome() {
    waitsUntil = 0;
    hasHeard = false;
}

bool YHostEdits::YEdit::Plays() const { return playsUntil != 0 && GetTime() < playsUntil; }

void YHostEdits::YEdit::Remember(double value, bool forWindow, unsigned block) {
    heard = value;
    isForWindow = forWindow;
    heardInBlock = block;
    hasHeard = true;
}

// Without a block since then nothing plays, and the host says it only this way.
bool YHostEdits::YEdit::Counts(bool soon, unsigned block) const {
    if (isHeld || (!soon && Waits()))
        return false;
    return !isForWindow || !Plays() || (soon && heardInBlock == block);
}

void YHostEdits::Add(int index, double position, Source source) {
    if (!Has(index))
        return;
    YEdit& edit = edits_[index];
    if (!edit.Waits())
        edit.sentCount = 0;  // those before have all come home
    edit.position = position;
    edit.waitsUntil = GetTime() + kLongestWay;
    edit.isOverruled = false;
    edit.hasHeard = false;  // said before
    Source before = edit.source;
    while (before < source && !edit.source.compare_exchange_weak(before, source)) {
    }
    hasNews_ = true;
    if (source == Source::Sound)
        hasSoundNews_ = true;
}

void YHostEdits::Hold(int index, bool isHeld) {
    if (Has(index) && edits_[index].isHeld.Exchange(isHeld) != isHeld)
        hasNews_ = true;
}

void YHostEdits::Forget() {
    for (YEdit& edit : edits_) {
        edit.source = Source::None;
        edit.playsUntil = 0;
        edit.ComeHome();
    }
}

bool YHostEdits::Hear(int index, double position) {
    if (!Has(index))
        return false;
    YEdit& edit = edits_[index];
    const bool isAnswer = edit.sender.load() == std::this_thread::get_id();
    if (!isAnswer && !edit.isHeld && !edit.Waits()) {
        edit.hasHeard = false;
        return true;
    }
    if (IsSame(position, edit.position)) {
        edit.ComeHome();
        return edit.isOverruled.Exchange(false);
    }
    if (!isAnswer && !edit.WentOut(position)) {
        edit.Remember(position, false, blocks_);
        hasHeard_ = true;
    }
    return false;
}

bool YHostEdits::HearForWindow(int index, double position) {
    if (!Has(index))
        return false;
    YEdit& edit = edits_[index];
    const bool plays = edit.Plays();
    const bool repeats = IsSame(position, edit.automated) && edit.mayRepeat.Exchange(false);
    const bool isHeldElsewhere = edit.isHeld && !IsSame(position, edit.position);
    if (plays && repeats && (isHeldElsewhere || GetTime() < edit.repeatsUntil))
        return false;
    if (!plays)
        edit.inWindow = position;
    if (!plays || edit.isHeld || edit.Waits())
        return Hear(index, position);
    edit.Remember(position, true, blocks_);
    hasHeard_ = true;
    return false;
}

// A value that the host's windows have said first is no automation, and they don't follow it: what they say next
// counts. But when a hand ends an automation, some repeat the last value of that once more.
void YHostEdits::Play(int index, double position) {
    constexpr int kLongestRepetition = 100;  // ms
    if (!Has(index) || IsSame(position, edits_[index].inWindow.Exchange(-1)))
        return;
    YEdit& edit = edits_[index];
    edit.playsUntil = GetTime() + kLongestWay;
    const bool byHand = edit.WentOut(position) || (edit.hasHeard && edit.isForWindow && IsSame(position, edit.heard));
    if (byHand && !IsSame(position, edit.automated)) {
        edit.repeatsUntil = GetTime() + kLongestRepetition;
    } else {
        edit.automated = position;
        edit.mayRepeat = true;
        edit.repeatsUntil = 0;
    }
}

void YHostEdits::ComeHome(int index) {
    if (Has(index))
        edits_[index].ComeHome();
}

void YHostEdits::ForgetWindow(int index) {
    if (Has(index) && edits_[index].isForWindow)
        edits_[index].hasHeard = false;
}
