#pragma once

#include "io/YEncoding.h"

// Reads a stream as lines of text. It reads ahead, so afterwards the stream stands behind the last line that was asked
// for; a block of one byte avoids that.
class YTextReader {
public:
    // An unknown encoding raises, and so does a text that lacks the mark of UTF-16 where that is asked for. A text
    // that has this mark is read as UTF-16 where UTF-8 is expected.
    explicit YTextReader(YStream& stream, std::u16string_view encoding = u"utf-8", size_t blockSize = 1024);

    // A line without its end. False when there is nothing left.
    bool ReadLine(YString& line);

    // What the text says of itself; counts from the next line on.
    void SetDeclaredEncoding(std::u16string_view name);

private:
    YReadBuffer buffer_;
    const YEncoding::Codec* codec_;
    bool mayHaveMark_;  // true until the first line of a text in UTF-8 is read
};
