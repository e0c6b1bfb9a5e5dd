#pragma once

#include <cerrno>
#include <exception>

#include "core/YStringFormatRef.h"

enum class YErrorCode {
    General = 0,      // invalid state or data
    NotProvided = 1,  // the object has no such operation
    Argument = 2,
    Data = 256,      // reading or decoding failed
    Open = 257,      // a file or a codec can't be opened
    NotReady = 258,  // used before it was set up
    Network = 512,
    HttpReply = 513,
    Graphics = 768,
};

// The failure that every part of the library raises: a sentence that a musician understands.
class YException : public std::exception {
public:
    explicit YException(YString message, YErrorCode code = YErrorCode::General);

    const YString& GetMessage() const { return message_; }
    YErrorCode GetCode() const { return code_; }
    const char* what() const noexcept override { return utf8_.c_str(); }

private:
    YString message_;
    std::string utf8_;
    YErrorCode code_;
};

// The system's words for an error number; taken right after the call that failed.
YString YGetLastErrorText(int error = errno);

// Looks a text up in the installed translation; without one the text itself comes back.
YString YTranslate(const YString& text, std::u16string_view context = {});

// Translates the template, fills in the arguments and throws.
template <class... Arguments>
[[noreturn]] void YRaise(YErrorCode code, const YString& format, const Arguments&... arguments) {
    throw YException(YFormat(YTranslate(format), arguments...), code);
}
template <class... Arguments>
[[noreturn]] void YRaise(const YString& format, const Arguments&... arguments) {
    YRaise(YErrorCode::General, format, arguments...);
}

// Hears of failures that are not YExceptions: "SYSTEM EXCEPTION! Class::Method". The default shows nothing.
using YErrorReport = void (*)(const YString& text);
void YSetErrorReport(YErrorReport report);

// Ends the exception that is being handled. Programs for developers write its text to the error stream.
void YEndException(const char* method) noexcept;

// Runs the body of an entry point that a host, a window or a thread calls; whatever it throws ends here.
template <class Body>
auto YGuard(const char* method, decltype(std::declval<Body>()()) failure, Body&& body) noexcept {
    try {
        return body();
    } catch (...) {
        YEndException(method);
    }
    return failure;
}
template <class Body>
void YGuard(const char* method, Body&& body) noexcept {
    try {
        body();
    } catch (...) {
        YEndException(method);
    }
}
