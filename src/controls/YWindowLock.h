#pragma once

#include <memory>

#include "core/YERWLock.h"

class YControl;

// Hold the lock of a control's window for the length of a scope: the first to read its tree, the second to change it.
// Re-entrant, and a reader may become the writer. A tree that is no window has no lock, and both hold nothing.
// The lock stays alive even when the window ends inside the scope.
class YWindowReader {
public:
    explicit YWindowReader(const YControl& control);

private:
    std::shared_ptr<YERWLock> lock_;
    YReadGuard guard_;
};

class YWindowWriter {
public:
    explicit YWindowWriter(const YControl& control);

private:
    std::shared_ptr<YERWLock> lock_;
    YWriteGuard guard_;
};
