#pragma once

#include "io/YEncoding.h"

// Writes text to a stream in an encoding. The stream stays open; its owner flushes and closes it.
class YBufferedStreamWriter {
public:
    explicit YBufferedStreamWriter(YStream& stream, std::u16string_view encoding = u"utf-8");
    ~YBufferedStreamWriter();  // writes what is left, but can't report a failure: call Close before

    void Write(std::u16string_view text) { codec_.Write(buffer_, text); }
    void WriteLine(std::u16string_view text) { codec_.WriteLine(buffer_, text); }
    void Close() { buffer_.Flush(); }

private:
    const YEncoding::Codec& codec_;
    YWriteBuffer buffer_;
};
