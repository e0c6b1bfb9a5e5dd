#include "host/YHostReadings.h"

#include <algorithm>

#include "host/YHostTime.h"

using namespace YHostTime;

void YHostReadings::Lead(int index, int mover) {
    if (!Has(index))
        return;
    parameters_[index].isLedByHost = Has(mover) && parameters_[mover].isLedByHost;
    parameters_[Has(mover) ? mover : index].hasLed = true;
    movedAt_ = GetTime();
    hasMoved_ = true;
}

void YHostReadings::LeadByHost(int index) {
    if (Has(index))
        parameters_[index].isLedByHost = true;
}

void YHostReadings::LeadByEdit(int index) {
    if (Has(index))
        parameters_[index].isLedByHost = false;
}

bool YHostReadings::TakeMoves(bool soon) {
    constexpr int kRest = 200;  // ms without a move
    const auto isNews = [](const YParameter& parameter) { return parameter.hasLed && !parameter.isLedByHost; };
    if (!hasMoved_ || (!soon && (GetTime() < movedAt_ + kRest || std::ranges::none_of(parameters_, isNews))))
        return false;
    hasMoved_ = false;
    for (YParameter& parameter : parameters_)
        parameter.hasLed = false;
    return true;
}

void YHostReadings::Read(int index, double position) {
    if (!Has(index))
        return;
    parameters_[index].read = position;
    parameters_[index].readUntil = GetTime() + kLongestWay;
}

bool YHostReadings::IsHandedBack(int index, double position) {
    if (!Has(index) || parameters_[index].readUntil == 0 || GetTime() >= parameters_[index].readUntil)
        return false;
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
        parameter.hasLed = false;
        parameter.readUntil = 0;
    }
    hasMoved_ = false;
}
