/*
 * Supplies what a stream does unless its class says otherwise: basic operations raise as not
 * provided, while seeking and the helpers for lines, text, hex and copying are built on them. A
 * class that offers Read thus gets the reading helpers, and one that offers Write the writing
 * ones. They rely on Read filling the whole request unless the data ends, or at least answering 0
 * only at the end.
 */
#include "io/YStream.h"

#include <algorithm>

#include "core/YException.h"
#include "core/YUtf.h"

namespace {

[[noreturn]] void RaiseNotProvided(const YString& service) {
    YRaise(YErrorCode::NotProvided, u"Service \"{0}\" is not implemented.", service);
}

}  // namespace

void YStream::Write(const void*, size_t) { RaiseNotProvided(u"write to stream"); }
size_t YStream::Read(void*, size_t) { RaiseNotProvided(u"read from stream"); }
int64_t YStream::GetPosition() { RaiseNotProvided(u"get stream position"); }
int64_t YStream::GetSize() { RaiseNotProvided(u"stream size detection"); }
bool YStream::IsEndOfStream() { RaiseNotProvided(u"end of stream test"); }
void YStream::Flush() { RaiseNotProvided(u"flush stream"); }
void YStream::Truncate() { RaiseNotProvided(u"truncate stream"); }
YStream* YStream::GetSubStream() { RaiseNotProvided(u"return substream"); }

void YStream::Seek(int64_t offset, YSeekOrigin origin) {
    // The distance to go from here. At position 100, seeking to 300 reads 200 bytes away, and
    // seeking to 50 gives -50, which raises. From the current position, GetPosition isn't needed,
    // so a stream that can only read may still skip.
    int64_t distance = offset;
    if (origin == YSeekOrigin::Start)
        distance -= GetPosition();
    else if (origin == YSeekOrigin::End)
        distance += GetSize() - GetPosition();
    if (distance < 0)
        RaiseNotProvided(u"backward seek in a stream");

    char skipped[1024];
    while (distance > 0) {
        const size_t count = static_cast<size_t>(std::min<int64_t>(distance, sizeof skipped));
        // The data has ended: the seek stops there without raising.
        if (Read(skipped, count) < count)
            return;
        distance -= static_cast<int64_t>(count);
    }
}

bool YStream::ReadLine(std::string& line) {
    line.clear();
    // Taken byte by byte, so that the stream stands right behind the line's end and nothing that
    // follows is lost.
    for (char byte; Read(&byte, 1) == 1;) {
        if (byte == '\n' || byte == '\0')
            return true;
        if (byte != '\r')
            line += byte;
    }
    // A last line without an end still counts. "a\n\nb" gives "a", an empty line and "b", each
    // with true, and then false.
    return !line.empty();
}

void YStream::WriteString(std::u16string_view text) {
    const std::string utf8 = YUtf8FromUtf16(text);
    Write(utf8.data(), utf8.size());
}

void YStream::WriteLine(std::u16string_view text) {
    WriteString(text);
    Write("\n", 1);
}

void YStream::WritePadding(size_t count) {
    static constexpr char kZeros[1024] = {};
    // 2500 zeros go out as 1024, 1024 and 452.
    for (size_t left = count; left > 0;) {
        const size_t step = std::min(left, sizeof kZeros);
        Write(kZeros, step);
        left -= step;
    }
}

void YStream::ReadExactly(void* buffer, size_t count) {
    if (Read(buffer, count) < count)
        RaiseMissingData();
}

void YStream::CopyTo(YStream& target) {
    char block[4096];
    while (const size_t count = Read(block, sizeof block))
        target.Write(block, count);
}

bool YStream::ReadStringLine(YString& line) {
    std::string utf8;
    // Converted only when the line is whole, so a character of several bytes isn't cut.
    const bool found = ReadLine(utf8);
    line = YString(utf8);
    return found;
}

YString YStream::ReadRequiredLine() {
    YString line;
    if (!ReadStringLine(line))
        YRaise(YErrorCode::Data, u"Could not load a line from stream.");
    return line;
}

YString YStream::ReadAllAsText(bool fromStart) {
    if (fromStart)
        Seek(0);
    // Collects everything before converting, because a block may end within a character.
    std::string utf8;
    char block[4096];
    while (const size_t count = Read(block, sizeof block))
        utf8.append(block, count);
    // A zero byte ends a line, as in ReadLine. This has to come before control characters are
    // removed.
    std::replace(utf8.begin(), utf8.end(), '\0', '\n');
    YString text(utf8);
    text.RemoveControlCharacters();
    return text;
}

YString YStream::ReadAllAsHex(bool fromStart) {
    static constexpr char16_t kDigits[] = u"0123456789ABCDEF";
    if (fromStart)
        Seek(0);
    YString hex;
    unsigned char block[128];
    while (const size_t count = Read(block, sizeof block)) {
        // The high four bits come first: byte 0x4F gives "4F".
        for (size_t i = 0; i < count; i++)
            hex.AppendChar(kDigits[block[i] >> 4]).AppendChar(kDigits[block[i] & 15]);
    }
    return hex;
}

void YStream::WriteHexText(std::u16string_view hex) {
    // A last digit without a partner is ignored: "4F2" writes the single byte 0x4F.
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        const auto byte = static_cast<char>(YHexDigitValue(hex[i]) * 16 + YHexDigitValue(hex[i + 1]));
        Write(&byte, 1);
    }
}

void YStream::RaiseMissingData() { YRaise(YErrorCode::Data, u"Could not read required data from stream."); }
