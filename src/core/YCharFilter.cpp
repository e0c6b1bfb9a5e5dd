/*
 * Defines the ready-made filters, each a test for one character paired with a hand-written summary
 * of what it lets through. Nothing derives one from the other, so change both together.
 */
#include "core/YCharFilter.h"

namespace {

// ASCII only: an accented letter passes AllFilter alone.
bool IsLetter(char16_t c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); }
bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }

}  // namespace

constinit const YCharFilter YCharFilter::AllFilter([](char16_t) { return true; },
                                                   Letters | Digits | Punctuation | Others);
constinit const YCharFilter YCharFilter::LettersFilter(IsLetter, Letters);
constinit const YCharFilter YCharFilter::AlphaFilter(
    [](char16_t c) { return IsLetter(c) || IsDigit(c) || c == u' ' || c == u'-' || c == u'.'; },
    Letters | Digits | Punctuation);
constinit const YCharFilter YCharFilter::AlphaStrictFilter([](char16_t c) { return IsLetter(c) || IsDigit(c); },
                                                           Letters | Digits);
constinit const YCharFilter YCharFilter::IntegerHexaFilter(
    [](char16_t c) { return IsDigit(c) || (c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F'); }, Digits | HexLetters);
constinit const YCharFilter YCharFilter::IntegerFilter([](char16_t c) { return IsDigit(c) || c == u'-'; }, Digits);
// A filter doesn't know where a character stands, so each one in "1-.2." passes; whether the whole
// text is a number must be checked elsewhere.
constinit const YCharFilter YCharFilter::FloatFilter([](char16_t c) { return IsDigit(c) || c == u'-' || c == u'.'; },
                                                     Digits | Punctuation);
