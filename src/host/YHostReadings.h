#pragma once

#include <cstdint>
#include <vector>

#include "core/YRelaxed.h"

// What multiparameters and MIDI have moved is no edit: the host reads all values anew once they are at rest, and may
// hand back what it has read. What the host has moved itself, and what moved along with that, it needn't read until a
// hand edits it. Any thread.
class YHostReadings {
public:
    explicit YHostReadings(int parameters) : parameters_(parameters) {}

    void MarkMoved(int index, int mover);  // by another parameter; -1: by MIDI
    void MarkMovedByHost(int index);
    void MarkMovedByEdit(int index);

    // Answers whether the host is to read all values now, once for all moves. `soon`: whether they rest or not.
    bool TakeMoves(bool soon);
    void Read(int index, double position);
    // Answers whether the host only hands back what it has read. From the first other value on it means what it says.
    bool IsEcho(int index, double position);
    void Forget(int index);
    void Forget();  // the host has loaded a state

private:
    struct YParameter {
        YRelaxed<bool> hasMoved = false;       // itself or others, and the host hasn't read them
        YRelaxed<bool> isMovedByHost = false;  // as it moved last
        YRelaxed<double> read;
        YRelaxed<std::int64_t> readUntil = 0;  // until when the host may hand that back
    };
    bool Has(int index) const { return index >= 0 && index < static_cast<int>(parameters_.size()); }

    std::vector<YParameter> parameters_;
    YRelaxed<bool> hasMoved_ = false;
    YRelaxed<std::int64_t> movedAt_ = 0;
};
