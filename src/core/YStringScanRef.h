#pragma once

#include <memory>

#include "core/YString.h"

// Reads back what a message template displayed: YStringScanRef(u"{0} dB", text).ReadDouble(value). A text that
// doesn't fit ends the scan early; the variables of what was not found keep their values.
class YStringScanRef {
public:
    YStringScanRef(std::u16string_view format, const YString& text);
    ~YStringScanRef();

    YStringScanRef& ReadInt64(int64_t& value);
    YStringScanRef& ReadInt32(int32_t& value);  // a capture without a number ends all further reading
    YStringScanRef& ReadDouble(double& value);
    YStringScanRef& ReadString(YString& value);
    int GetPlaceholdersMet() const { return placeholdersMet_; }
    bool IsHexadecimal() const;  // what is read next

private:
    struct Capture;
    std::unique_ptr<Capture[]> captures_;  // by argument number
    int placeholdersMet_ = 0;
    int readIndex_ = 0;
};
