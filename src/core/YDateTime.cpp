/*
 * Reads the clock, converts dates to and from text, and counts days and seconds. The fields are
 * plain numbers that are not checked when set; the counting goes through CountDays, which finds
 * the first of a month, and its callers add the day themselves.
 */
#include "core/YDateTime.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "core/YException.h"
#include "core/YStringScanRef.h"

// The converter decides between local time and UTC. tm counts years from 1900 and months from 0;
// nanoseconds are cut, so 1999 become 1 microsecond.
static YDateTime ReadClock(tm* (*convert)(const time_t*, tm*)) {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    tm date{};
    convert(&now.tv_sec, &date);
    return {date.tm_year + 1900,
            date.tm_mon + 1,
            date.tm_mday,
            date.tm_hour,
            date.tm_min,
            date.tm_sec,
            static_cast<int>(now.tv_nsec / 1000)};
}

YDateTime YDateTime::Now() { return ReadClock(localtime_r); }

YDateTime YDateTime::NowUtc() { return ReadClock(gmtime_r); }

YDateTime YDateTime::Parse(const YString& text) {
    const YString trimmed = text.TrimmedCopy();
    const int space = trimmed.FindChar(u' ');
    if (space < 0)
        throw YException(u"Invalid datetime format.");
    YDateTime result;
    YStringScanRef(u"{0}-{1}-{2}", trimmed.Mid(0, space))
        .ReadInt32(result.year)
        .ReadInt32(result.month)
        .ReadInt32(result.day);
    YStringScanRef(u"{0}:{1}:{2}.{3}", trimmed.Mid(space + 1, trimmed.GetLength()))
        .ReadInt32(result.hour)
        .ReadInt32(result.minute)
        .ReadInt32(result.second)
        .ReadInt32(result.microseconds);
    return result;
}

YString YDateTime::FormatDate() const { return YFormat(u"{0:04}-{1:02}-{2:02}", year, month, day); }

YString YDateTime::FormatTime(bool withMicroseconds) const {
    const YString time = YFormat(u"{0:02}:{1:02}:{2:02}", hour, minute, second);
    // The microseconds are a count, not a decimal fraction: 5 is written as ".5", and Parse reads
    // it back as 5.
    return withMicroseconds ? YFormat(u"{0}.{1}", time, microseconds) : time;
}

static int64_t CountDays(int year, int month) {  // from the start of year 1
    using namespace std::chrono;
    // The clamp keeps the month one that chrono can convert: month 0 counts as January, 13 as
    // December.
    const auto first = std::chrono::year(year) / std::clamp(month, 1, 12) / 1;
    return (sys_days(first) - sys_days(std::chrono::year(1) / 1 / 1)).count();
}

// For 1 March 2012 this is 31 + 29 days before the month, plus 1 - 1, so 60.
int YDateTime::GetDayOfYear() const { return static_cast<int>(CountDays(year, month) - CountDays(year, 1)) + day - 1; }

int64_t YDateTime::ToSeconds() const {
    const int64_t hours = (CountDays(year, month) + day - 1) * 24 + hour;
    return (hours * 60 + minute) * 60 + second;
}

// Smaller units are dropped, not rounded: 93784 seconds are 1563 minutes, then 26 hours, and read
// "1 days, 2 hours".
YString YFormatTimeSpan(int64_t seconds) {
    const int64_t minutes = seconds / 60;
    const int64_t hours = minutes / 60;
    if (hours >= 24)
        return YFormat(YTranslate(u"{0} days, {1} hours"), hours / 24, hours % 24);
    if (hours > 0)
        return YFormat(YTranslate(u"{0} hours, {1} min"), hours, minutes % 60);
    return YFormat(YTranslate(u"{0} min, {1} sec"), minutes, seconds % 60);
}
