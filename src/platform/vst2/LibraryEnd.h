#pragma once

#include <atomic>

// Some hosts close their plug-ins only when the process ends, behind the static objects of the library. Nothing works
// there any more, so what the host calls then does nothing, and the process takes the memory with it.
class LibraryEnd {
public:
    static bool HasCome() { return hasCome_; }

private:
    struct Sign {
        ~Sign() { hasCome_ = true; }
    };
    static inline std::atomic<bool> hasCome_ = false;
    static inline Sign sign_;
};
