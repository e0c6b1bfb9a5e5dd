#pragma once

#include <unistd.h>

// Remembers in which process an object was made. One that is forked from it, as Python's workers are, inherits the
// object and shares its windows, but has none of its threads, for which the destructor would wait. There the object can
// play, but is never destroyed: its memory goes with the process.
class ForkCheck {
public:
    bool IsInForkedProcess() const { return getpid() != id_; }

private:
    const pid_t id_ = getpid();
};
