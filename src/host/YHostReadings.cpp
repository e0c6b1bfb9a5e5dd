/*
 * Decides when the host should read all parameters anew, and which values it sends afterwards are
 * just those readings coming back. Marks gather until TakeMoves clears them; Read then gives its
 * parameter half a second in which IsEcho compares.
 */
#include "host/YHostReadings.h"

#include <algorithm>

#include "host/YHostTime.h"

using namespace YHostTime;

void YHostReadings::MarkMoved(int index, int mover) {
    if (!Has(index))
        return;
    parameters_[index].isMovedByHost = Has(mover) && parameters_[mover].isMovedByHost;
    // The mover carries the mark because TakeMoves checks its origin: if the host moved 3 and that
    // moved 7, no reading is due until a hand edits 3, unless `soon`.
    parameters_[Has(mover) ? mover : index].hasMoved = true;
    movedAt_ = GetTime();
    hasMoved_ = true;
}

void YHostReadings::MarkMovedByHost(int index) {
    if (Has(index))
        parameters_[index].isMovedByHost = true;
}

void YHostReadings::MarkMovedByEdit(int index) {
    if (Has(index))
        parameters_[index].isMovedByHost = false;
}

bool YHostReadings::TakeMoves(bool soon) {
    constexpr int kRest = 200;  // ms without a move
    const auto isNews = [](const YParameter& parameter) { return parameter.hasMoved && !parameter.isMovedByHost; };
    // Moves that are all the host's stay marked, so a later edit can still make them news.
    if (!hasMoved_ || (!soon && (GetTime() < movedAt_ + kRest || std::ranges::none_of(parameters_, isNews))))
        return false;
    hasMoved_ = false;
    for (YParameter& parameter : parameters_)
        parameter.hasMoved = false;
    return true;
}

void YHostReadings::Read(int index, double position) {
    if (!Has(index))
        return;
    parameters_[index].read = position;
    parameters_[index].readUntil = GetTime() + kLongestWay;
}

bool YHostReadings::IsEcho(int index, double position) {
    if (!Has(index) || parameters_[index].readUntil == 0 || GetTime() >= parameters_[index].readUntil)
        return false;
    // One differing value ends the wait, so even the value read counts from then on.
    if (!IsSame(position, parameters_[index].read))
        Forget(index);
    return parameters_[index].readUntil != 0;
}

void YHostReadings::Forget(int index) {
    if (Has(index))
        parameters_[index].readUntil = 0;
}

void YHostReadings::Forget() {
    for (YParameter& parameter : parameters_) {
        parameter.hasMoved = false;
        parameter.readUntil = 0;
    }
    hasMoved_ = false;
}
