/*
 * Carries failures as YExceptions and ends them at the entry points. YGuard catches what a body
 * throws and calls YEndException, which throws it again to learn its type: a YException goes at
 * most to the error stream, anything else also to the installed report.
 */
#include "core/YException.h"

#include <atomic>
#include <cstdio>
#include <cstring>

// utf8_ is made from message_, which must therefore stay declared before it.
YException::YException(YString message, YErrorCode code)
    : message_(std::move(message)), utf8_(message_.ToUtf8()), code_(code) {}

YString YGetLastErrorText(int error) {
    const char* text = strerrordesc_np(error);  // the same in every locale and thread
    return text ? YString(text) : YString(u"No error description available.");
}

static std::atomic<YErrorReport> errorReport = nullptr;

void YSetErrorReport(YErrorReport report) { errorReport = report; }

static void WriteForDevelopers([[maybe_unused]] const char* method, [[maybe_unused]] const char* text) {
#ifndef NDEBUG
    std::fprintf(stderr, "%s: %s\n", method, text);
#endif
}

static void ReportSystemException(const char* method) noexcept {
    // Read once, so that a change on another thread can't put null between the test and the call.
    const YErrorReport report = errorReport;
    if (!report)
        return;
    try {
        report(YFormat(u"SYSTEM EXCEPTION! {0}", std::string_view(method)));
    } catch (...) {
        // A report that fails must not end the host's process.
    }
}

void YEndException(const char* method) noexcept {
    try {
        // Needs an exception that is being handled; without one this ends the process. YException
        // is caught before its base class, or it would be reported as a system exception.
        throw;
    } catch (const YException& failure) {
        WriteForDevelopers(method, failure.what());
    } catch (const std::exception& failure) {
        WriteForDevelopers(method, failure.what());
        ReportSystemException(method);
    } catch (...) {
        WriteForDevelopers(method, "an exception without a text");
        ReportSystemException(method);
    }
}
