#include "host/YHostEdits.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace {

constexpr int kLongestWay = 500;        // ms that a host may take to hand an edit back, or to update its windows
constexpr int kRest = 200;              // ms without a move
constexpr double kSmallestStep = 1e-6;  // hosts keep positions as floats

std::int64_t GetTime() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

bool IsSame(double a, double b) { return std::abs(a - b) < kSmallestStep; }

}  // namespace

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

bool YHostEdits::YEdit::WasRead(double value) {
    if (readUntil == 0 || GetTime() >= readUntil)
        return false;
    if (!IsSame(value, read))
        readUntil = 0;  // from now on the host means what it says
    return readUntil != 0;
}

void YHostEdits::Add(int index, double position, Source source) {
    if (!Has(index))
        return;
    YEdit& edit = edits_[index];
    if (!edit.Waits())
        edit.sentCount = 0;  // those before have all come home
    edit.position = position;
    edit.isLedByHost = false;
    edit.waitsUntil = GetTime() + kLongestWay;
    if (edit.isForWindow)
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
        edit.playsUntil = edit.readUntil = 0;
        edit.hasLed = false;
        edit.ComeHome();
    }
    hasMoved_ = false;
}

void YHostEdits::Lead(int index, int mover) {
    if (!Has(index))
        return;
    edits_[index].isLedByHost = Has(mover) && edits_[mover].isLedByHost;
    edits_[Has(mover) ? mover : index].hasLed = true;
    movedAt_ = GetTime();
    hasMoved_ = true;
}

void YHostEdits::LeadByHost(int index) {
    if (Has(index))
        edits_[index].isLedByHost = true;
}

bool YHostEdits::TakeMoves(bool soon) {
    const auto isNews = [](const YEdit& edit) { return edit.hasLed && !edit.isLedByHost; };
    if (!hasMoved_ || (!soon && (GetTime() < movedAt_ + kRest || std::ranges::none_of(edits_, isNews))))
        return false;
    hasMoved_ = false;
    for (YEdit& edit : edits_)
        edit.hasLed = false;
    return true;
}

void YHostEdits::Read(int index, double position) {
    if (!Has(index))
        return;
    edits_[index].read = position;
    edits_[index].readUntil = GetTime() + kLongestWay;
}

bool YHostEdits::Hear(int index, double position) {
    if (!Has(index))
        return false;
    YEdit& edit = edits_[index];
    if (edit.WasRead(position))
        return false;
    const bool isAnswer = edit.sender.load() == std::this_thread::get_id();
    if (!isAnswer && !edit.isHeld && !edit.Waits()) {
        edit.hasHeard = false;
        return true;
    }
    if (IsSame(position, edit.position)) {
        edit.ComeHome();
    } else if (!isAnswer && !edit.WentOut(position)) {
        edit.Remember(position, false, blocks_);
        hasHeard_ = true;
    }
    return false;
}

bool YHostEdits::HearForWindow(int index, double position) {
    if (!Has(index) || !edits_[index].Plays() || edits_[index].isHeld || edits_[index].Waits())
        return Hear(index, position);
    if (edits_[index].WasRead(position))
        return false;
    edits_[index].Remember(position, true, blocks_);
    hasHeard_ = true;
    return false;
}

void YHostEdits::Play(int index) {
    if (Has(index))
        edits_[index].playsUntil = GetTime() + kLongestWay;
}

void YHostEdits::ComeHome(int index) {
    if (!Has(index))
        return;
    edits_[index].ComeHome();
    edits_[index].readUntil = 0;
}
