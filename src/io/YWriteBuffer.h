#pragma once

#include <string>

#include "io/YStream.h"

// Collects bytes and hands them to a stream in blocks of 1024.
class YWriteBuffer {
public:
    explicit YWriteBuffer(YStream& target) : target_(target) {}

    void Write(std::string_view bytes);
    void Flush();  // whoever writes calls it at the end

private:
    YStream& target_;
    std::string pending_;
};
