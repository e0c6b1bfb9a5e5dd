#pragma once

#include <string>

#include "io/YReadBuffer.h"
#include "io/YWriteBuffer.h"

// The ways in which text is written as bytes: UTF-8, UTF-16, plain ASCII and the code pages of old documents.
class YEncoding {
public:
    class Codec;

    // Finds "utf-8", "windows-1252" and their like, in any case. The empty name means ASCII; an unknown one raises.
    static const Codec& FindCodec(std::u16string_view name);
};

// One encoding. It keeps nothing between two calls, so all threads share it. Damaged text never fails: what can't be
// read becomes a character that nobody uses, what can't be written is left out.
class YEncoding::Codec {
public:
    virtual ~Codec() = default;
    virtual YString GetName() const = 0;

    virtual YString Decode(std::string_view bytes) const = 0;  // up to the first zero character
    virtual std::string Encode(std::u16string_view text) const = 0;

    // The mark that a text of this encoding begins with, if it has one.
    virtual void ReadHeader(YStream&) const {}
    virtual void WriteHeader(YStream&) const {}

    // Reads up to a line feed or a zero character and drops carriage returns. False when there is nothing left.
    virtual bool ReadLine(YReadBuffer& buffer, YString& line) const = 0;
    virtual void Write(YWriteBuffer& buffer, std::u16string_view text) const { buffer.Write(Encode(text)); }
    void WriteLine(YWriteBuffer& buffer, std::u16string_view text) const;
};
