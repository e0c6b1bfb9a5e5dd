#pragma once

#include <unistd.h>

// The process in which an object was made. One that is forked from it, as Python's workers are, inherits the object but
// not its threads, for which its end would wait, and shares its windows. There it can play, but nothing of it is ended:
// the process takes the memory with it.
class HomeProcess {
public:
    bool IsHere() const { return getpid() == id_; }

private:
    const pid_t id_ = getpid();
};
