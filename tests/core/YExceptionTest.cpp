/*
 * Checks the guard that keeps exceptions from leaving a function, the texts for system errors, and
 * the translation of messages. The report function and the translation table are set for more than
 * one call, so the tests that set them also take them back.
 */
#include "core/YException.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "core/YTranslation.h"

static YString reported;

TEST(Guard, EndsWhateverIsThrownAndReportsWhatIsNotOurs) {
    YSetErrorReport([](const YString& text) { reported = text; });
    EXPECT_EQ(YGuard("A::B", -1, [] { return 5; }), 5);
    // An exception of the program's own type gives the fallback value and no report; any other
    // gives the fallback and a report that names the place.
    EXPECT_EQ(YGuard("A::B", -1, []() -> int { YRaise(YErrorCode::Data, u"No {0}.", u"data"); }), -1);
    EXPECT_EQ(reported, u"");
    EXPECT_EQ(YGuard("A::B", -1, []() -> int { throw std::runtime_error("x"); }), -1);
    EXPECT_EQ(reported, u"SYSTEM EXCEPTION! A::B");
    // Even a report function that throws must not get an exception past the guard.
    YSetErrorReport([](const YString&) { throw 1; });
    YGuard("A::B", [] { throw 2; });
    YSetErrorReport(nullptr);
}

#ifndef NDEBUG
TEST(Guard, TellsDevelopersWhatFailed) {
    testing::internal::CaptureStderr();
    // The placeholder is already filled in when the message is printed.
    YGuard("A::B", [] { YRaise(u"No {0}.", u"data"); });
    YGuard("C", [] { throw std::runtime_error("x"); });
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "A::B: No data.\nC: x\n");
}
#endif

TEST(LastErrorText, SaysWhatTheSystemKnows) {
    EXPECT_EQ(YGetLastErrorText(ENOENT), u"No such file or directory");
    EXPECT_EQ(YGetLastErrorText(123456), u"No error description available.");
}

TEST(Translation, IsFoundByTextAndContextInAnyCase) {
    const YTranslation table[] = {
        {u"Cancel", u"", u"Abbrechen"}, {u"Cancel", u"sale", u"Stornieren"}, {u"No {0}.", u"", u"Kein {0}."}};
    YInstallTranslations(table);
    // Case and accents don't matter, but the context must match: "dialog" does not fall back to
    // the entry without context, and the text comes back as it was.
    struct {
        YString text, context, translation;
    } cases[] = {{u"cancél", u"", u"Abbrechen"},
                 {u"Cancel", u"SALE", u"Stornieren"},
                 {u"Cancel", u"dialog", u"Cancel"},
                 {u"Close", u"", u"Close"}};
    for (const auto& [text, context, translation] : cases)
        EXPECT_EQ(YTranslate(text, context), translation) << text << ", " << context;
    try {
        // The pattern is translated before the argument goes in: "No {0}." becomes "Kein {0}." and
        // then "Kein Ton."
        YRaise(u"No {0}.", u"Ton");
    } catch (const YException& failure) {
        EXPECT_EQ(failure.GetMessage(), u"Kein Ton.");
    }
    YInstallTranslations({});
    EXPECT_EQ(YTranslate(u"Cancel"), u"Cancel");
}
