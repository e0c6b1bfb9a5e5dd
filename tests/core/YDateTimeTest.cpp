/*
 * Checks reading, writing and counting of dates, and the text for time spans. Seconds count from
 * the start of year 1, so 62135596800 has to be subtracted to compare with the system's time since
 * 1970.
 */
#include "core/YDateTime.h"

#include <gtest/gtest.h>

#include <ctime>

#include "core/YException.h"

TEST(DateTime, ReadsWhatItWritesAndWhatIsNearlyThat) {
    // Missing seconds read as 0, and the digits after the point fill the last field as they stand.
    // A second blank between date and time loses the time, and unreadable text gives year 0, month
    // 1, day 1.
    struct {
        YString text;
        YDateTime value;
    } cases[] = {
        {u"2012-07-31 09:05:00", {2012, 7, 31, 9, 5, 0}}, {u"  2012-07-31 10:11:12  ", {2012, 7, 31, 10, 11, 12}},
        {u"2012-07-31 9:5", {2012, 7, 31, 9, 5, 0}},      {u"2012-07-31 10:00:00.7", {2012, 7, 31, 10, 0, 0, 7}},
        {u"2012-07-31  10:11:12", {2012, 7, 31}},         {u"x y", {0, 1, 1}},
    };
    for (const auto& [text, value] : cases)
        EXPECT_EQ(YDateTime::Parse(text), value) << text;
    EXPECT_EQ(cases[0].value.FormatDateTime(), cases[0].text);
    EXPECT_EQ(cases[3].value.FormatDate() + u" " + cases[3].value.FormatTime(true), cases[3].text);
    EXPECT_THROW(YDateTime::Parse(u"2012-07-31"), YException);
}

TEST(DateTime, CountsSecondsAcrossLeapYears) {
    // Days of the year count from 0: March 1 is 31 + 29 = 60 in 2000, but 59 in 1900, which has no
    // leap day.
    struct {
        YDateTime date;
        int dayOfYear;
        int64_t seconds;
    } cases[] = {
        {{1, 1, 1, 0, 0, 1}, 0, 1},
        {{1970, 1, 1}, 0, 62135596800},
        {{2000, 3, 1}, 60, 62135596800 + 951868800},
        {{1900, 3, 1}, 59, 62135596800 - 2203891200},
        {{2000, 99, 1}, 335, 62135596800 + 975628800},  // what no calendar has counts as December
    };
    for (const auto& [date, dayOfYear, seconds] : cases) {
        EXPECT_EQ(date.GetDayOfYear(), dayOfYear) << date.FormatDateTime();
        EXPECT_EQ(date.ToSeconds(), seconds) << date.FormatDateTime();
    }
    const time_t now = time(nullptr);
    tm local{};
    localtime_r(&now, &local);
    // Now gives local time, hence the offset.
    EXPECT_NEAR(YDateTime::Now().ToSeconds() - 62135596800, now + local.tm_gmtoff, 2);
    EXPECT_NEAR(YDateTime::NowUtc().ToSeconds() - 62135596800, now, 2);
}

TEST(DateTime, SaysHowLongSomethingTakes) {
    // 86400 + 3600 + 60 + 1 seconds; only the two largest units are shown.
    EXPECT_EQ(YFormatTimeSpan(90061), u"1 days, 1 hours");
    EXPECT_EQ(YFormatTimeSpan(3660), u"1 hours, 1 min");
    EXPECT_EQ(YFormatTimeSpan(59), u"0 min, 59 sec");
    EXPECT_EQ(YFormatTimeSpan(-30), u"0 min, -30 sec");
}
