#pragma once

#include "io/YStream.h"

// The standard input and output of the process. They stay open.
class YConsoleStream : public YStream {
public:
    void Write(const void* data, size_t count) override;
    size_t Read(void* buffer, size_t count) override;  // waits for all of it or the end
    void Flush() override;
};
