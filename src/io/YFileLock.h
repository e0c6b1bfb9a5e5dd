#pragma once

#include "core/YString.h"

// Whoever reads a file, changes it and writes it back holds this meanwhile: other threads and processes wait. The
// lock lies in a file of its own beside the other one, because saving puts a new file in the old one's place.
class YFileLock {
public:
    explicit YFileLock(const YString& path);
    ~YFileLock();
    YFileLock(const YFileLock&) = delete;
    YFileLock& operator=(const YFileLock&) = delete;

private:
    int descriptor_;
};
