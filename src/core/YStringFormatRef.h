#pragma once

#include <concepts>
#include <memory>

#include "core/YString.h"

// Fills a message template such as u"{0;.2} dB" or u"{0:04}-{1:02}". Arguments come in the order of their numbers.
// Behind the number: '+' shows a plus sign, '.n' n decimals (4 without it), '0n' or ' n' at least n digits filled
// with zeros or blanks, 'x' hexadecimal. Doubled braces stand for one. A template that ends inside a placeholder
// raises; so does an argument number above 31.
class YStringFormatRef {
public:
    explicit YStringFormatRef(std::u16string_view format);
    ~YStringFormatRef();

    YStringFormatRef& ArgString(std::u16string_view text);
    YStringFormatRef& ArgInt64(int64_t value);
    YStringFormatRef& ArgUInt64(uint64_t value);
    YStringFormatRef& ArgDouble(double value);
    YString GetResult() const;

    YStringFormatRef& Arg(std::u16string_view text) { return ArgString(text); }
    YStringFormatRef& Arg(std::string_view utf8) { return ArgString(YString(utf8)); }
    YStringFormatRef& Arg(std::signed_integral auto value) { return ArgInt64(value); }
    YStringFormatRef& Arg(std::unsigned_integral auto value) { return ArgUInt64(value); }
    YStringFormatRef& Arg(std::floating_point auto value) { return ArgDouble(value); }

private:
    struct Placeholder;
    std::unique_ptr<Placeholder[]> placeholders_;  // by argument number
    YString result_;
    int argumentCount_ = 0;
    int nextArgument_ = 0;
};

template <class... Arguments>
YString YFormat(std::u16string_view format, const Arguments&... arguments) {
    YStringFormatRef result(format);
    (result.Arg(arguments), ...);
    return result.GetResult();
}
