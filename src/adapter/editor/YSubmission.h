#pragma once

#include <stop_token>

#include "core/YMaker.h"

// A text for the maker, on its way from any thread.
struct YSubmission {
    YString address;    // of the page that takes it
    YString checkCode;  // keeps robots out
    YString subject;
    YString text;
    YString email;  // of the user, for an answer
    YString attachmentName = {};
    YString attachment = {};  // its bytes as hexadecimal digits; only with a name

    // Raises when it has not arrived, also with the message of a server that refuses it.
    void Post(const std::stop_token& cancel) const;
};

// The server knows the same rule.
YString YMakeSubmissionCheckCode(int year, const YMaker& maker);
YString YMakeSubmissionCheckCode(const YMaker& maker);  // of today's year, UTC
