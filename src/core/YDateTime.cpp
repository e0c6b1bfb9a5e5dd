#include "core/YDateTime.h"

#include <algorithm>
#include <chrono>
#include <ctime>

#include "core/YException.h"
#include "core/YStringScanRef.h"

YDateTime YDateTime::Now() {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    tm local{};
    localtime_r(&now.tv_sec, &local);
    return {local.tm_year + 1900,
            local.tm_mon + 1,
            local.tm_mday,
            local.tm_hour,
            local.tm_min,
            local.tm_sec,
            static_cast<int>(now.tv_nsec / 1000)};
}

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

YString YDateTime::FormatDateTime() const {
    return YFormat(u"{0:04}-{1:02}-{2:02} {3:02}:{4:02}:{5:02}", year, month, day, hour, minute, second);
}

int64_t YDateTime::ToSeconds() const {
    using namespace std::chrono;
    const auto firstOfMonth = std::chrono::year(year) / std::clamp(month, 1, 12) / 1;
    const auto days = sys_days(firstOfMonth) - sys_days(std::chrono::year(1) / 1 / 1);
    const int64_t hours = (days.count() + int64_t{day} - 1) * 24 + hour;
    return (hours * 60 + minute) * 60 + second;
}

YString YFormatTimeSpan(int64_t seconds) {
    const int64_t minutes = seconds / 60;
    const int64_t hours = minutes / 60;
    if (hours >= 24)
        return YFormat(YTranslate(u"{0} days, {1} hours"), hours / 24, hours % 24);
    if (hours > 0)
        return YFormat(YTranslate(u"{0} hours, {1} min"), hours, minutes % 60);
    return YFormat(YTranslate(u"{0} min, {1} sec"), minutes, seconds % 60);
}
