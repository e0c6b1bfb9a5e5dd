#pragma once

#include "windows/YWindows.h"

// Shows normal pointers until the end of the scope, also during long work that shows another one in all windows.
class YPointerGuard {
public:
    YPointerGuard() {
        if (YWindows* windows = YWindows::Get()) {
            forced_ = windows->GetForcedPointer();
            windows->SetForcedPointer({});
        }
    }
    ~YPointerGuard() {
        if (YWindows* windows = YWindows::Get())
            windows->SetForcedPointer(forced_);
    }
    YPointerGuard(const YPointerGuard&) = delete;
    YPointerGuard& operator=(const YPointerGuard&) = delete;

private:
    std::optional<YStdCursor> forced_;
};
