#pragma once

#include "core/YString.h"

// A calendar date and a time of day.
struct YDateTime {
    int year = 1980;
    int month = 1;  // from 1, as the day
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int microseconds = 0;

    bool operator==(const YDateTime&) const = default;

    static YDateTime Now();  // local time
    static YDateTime NowUtc();
    // Reads what FormatDateTime writes, also with microseconds behind a point. Raises when there is no space between
    // date and time; a part that can't be read keeps its default.
    static YDateTime Parse(const YString& text);

    YString FormatDate() const;                               // "2012-07-31"
    YString FormatTime(bool withMicroseconds = false) const;  // "09:05:00", or "09:05:00.250" for 250 microseconds
    YString FormatDateTime() const { return FormatDate() + u" " + FormatTime(); }
    int GetDayOfYear() const;  // from 0
    // Counted from the start of year 1, for the time between two dates.
    int64_t ToSeconds() const;
    int64_t ToMicroseconds() const { return ToSeconds() * 1000000 + microseconds; }
};

YString YFormatTimeSpan(int64_t seconds);  // "2 days, 3 hours", "3 hours, 5 min" or "5 min, 10 sec"
