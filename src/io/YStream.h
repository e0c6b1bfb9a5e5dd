#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "core/YObject.h"
#include "core/YString.h"

enum class YSeekOrigin { Start, Current, End };

// Whatever bytes are read from or written to. What a stream doesn't offer raises "Service "…" is not implemented.".
class YStream : public YObject {
public:
    // All or an exception.
    virtual void Write(const void* data, size_t count);
    // Answers how many bytes it read; 0 at the end.
    virtual size_t Read(void* buffer, size_t count);
    // A stream without a position of its own can only go forward, by reading.
    virtual void Seek(int64_t offset, YSeekOrigin origin = YSeekOrigin::Start);
    virtual int64_t GetPosition();
    virtual int64_t GetSize();
    virtual bool IsEndOfStream();
    virtual void Flush();
    virtual void Truncate();  // the data ends at the position from now on
    virtual bool IsOpen() { return true; }
    virtual YStream* GetSubStream();  // what a filter reads from or writes to

    // A line without its end; carriage returns are dropped, a zero byte ends a line too. False at the end of the
    // data, before any character.
    virtual bool ReadLine(std::string& line);
    virtual void WriteString(std::u16string_view text);  // as UTF-8
    void WriteLine(std::u16string_view text);
    void WritePadding(size_t count);  // zeros

    void ReadExactly(void* buffer, size_t count);  // raises "Could not read required data from stream." when short
    void CopyTo(YStream& target);                  // the rest of this stream
    bool ReadStringLine(YString& line);
    YString ReadRequiredLine();
    YString ReadAllAsText(bool fromStart);  // UTF-8
    YString ReadAllAsHex(bool fromStart);
    void WriteHexText(std::u16string_view hex);  // the bytes that pairs of digits stand for
    [[noreturn]] static void RaiseMissingData();
};
