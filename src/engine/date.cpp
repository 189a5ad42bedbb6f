/*
 * Converts between moments, Unix seconds and text, counting in steps of 100 ns from the start of
 * year 1. Fill writes dates and spans by walking a format run by run, and ParseDate walks it in
 * the same runs, so that text and format must match place by place. What can't be read becomes the
 * minimum date or a zero span, not an exception. UtcNow asks the source that SetSource keeps for
 * the whole program.
 */
#include "engine/date.h"

#include <algorithm>
#include <charconv>
#include <ctime>

#include <unicode/udat.h>
#include <unicode/ustring.h>

#include "engine/numbers.h"

using namespace std::chrono;

namespace {

std::function<Date()> source;

constexpr sys_days yearOne = year(1) / 1 / 1;
// Year 1 begins 719162 days before 1970, a negative count that is turned round here: 62135596800
// seconds.
constexpr seconds unixStart = -yearOne.time_since_epoch();

// The last run has no other letter after it, so the search gives npos and min cuts that to the
// size: "HH:mm" from 3 gives 5 - 3 = 2.
size_t RunLength(std::string_view format, size_t start) {
    return std::min(format.find_first_not_of(format[start], start), format.size()) - start;
}

// Each run of a letter that stands for a number becomes that number with as many digits.
template <class NumberOf> std::string Fill(std::string_view format, NumberOf numberOf) {
    std::string text;
    for (size_t i = 0; i < format.size();) {
        size_t length = RunLength(format, i);
        int number = numberOf(format[i]);
        // A negative number marks a letter that stands for itself, so its run is copied.
        text += number < 0 ? std::string(format.substr(i, length)) : PaddedNumber(number, int(length));
        i += length;
    }
    return text;
}

bool ReadDigits(std::string_view text, int& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops with an error on empty text, before text[0] is looked at. It does accept a
    // minus, and "-0" would pass as 0 without the last test.
    return error == std::errc() && end == text.data() + text.size() && number >= 0 && text[0] != '-';
}

} // namespace

Date Calendar::UtcNow() {
    return source ? source() : Date(floor<TimeSpan>(system_clock::now().time_since_epoch()) + unixStart);
}

Date Calendar::ToLocal(Date utc) {
    // Rounded down, because a plain cast goes towards zero: half a second before 1970 belongs to
    // second -1, not to 0.
    auto time = time_t(std::floor(ToUnix(utc)));
    tm local{};
    localtime_r(&time, &local);
    return utc + seconds(local.tm_gmtoff);
}

void Calendar::SetSource(std::function<Date()> utcNow) { source = std::move(utcNow); }

Date Calendar::FromUnix(double seconds) {
    return Date(unixStart + floor<TimeSpan>(std::chrono::duration<double>(seconds)));
}

double Calendar::ToUnix(Date date) { return TotalSeconds(date.time_since_epoch() - unixStart); }

std::string DateText(Date date, std::string_view format) {
    auto sinceYearOne = date.time_since_epoch();
    // Rounding down keeps the time of day between 0 and 24 hours, even for a date before year 1.
    auto wholeDays = floor<days>(sinceYearOne);
    year_month_day day(yearOne + wholeDays);
    hh_mm_ss time(floor<seconds>(sinceYearOne - wholeDays));
    return Fill(format, [&](char letter) {
        switch (letter) {
        case 'y': return int(day.year());
        case 'M': return int(unsigned(day.month()));
        case 'd': return int(unsigned(day.day()));
        case 'H': return int(time.hours().count());
        case 'm': return int(time.minutes().count());
        case 's': return int(time.seconds().count());
        default: return -1;
        }
    });
}

Date ParseDate(std::string_view text, std::string_view format) {
    if (text.size() != format.size()) return {};
    // What the format doesn't name keeps these values: "yyyy" alone gives midnight on 1 January.
    int parts[] = {1, 1, 1, 0, 0, 0};
    for (size_t i = 0; i < format.size();) {
        size_t length = RunLength(format, i);
        size_t part = std::string_view("yMdHms").find(format[i]);
        bool fits = part == std::string_view::npos ? text.substr(i, length) == format.substr(i, length)
                                                   : ReadDigits(text.substr(i, length), parts[part]);
        if (!fits) return {};
        i += length;
    }
    auto day = year(parts[0]) / parts[1] / parts[2];
    // ok() refuses days such as 30 February.
    if (!day.ok() || parts[0] < 1 || parts[3] > 23 || parts[4] > 59 || parts[5] > 59) return {};
    return Date(sys_days(day) - yearOne + hours(parts[3]) + minutes(parts[4]) + seconds(parts[5]));
}

std::string DeviceDateText(Date date) {
    UErrorCode status = U_ZERO_ERROR;
    const UChar utc[] = u"UTC"; // the date is already what shall be shown
    auto* format = udat_open(UDAT_MEDIUM, UDAT_SHORT, nullptr, utc, -1, nullptr, 0, &status);
    UChar text[100];
    int length = udat_format(format, Calendar::ToUnix(date) * 1000, text, 100, nullptr, &status);
    udat_close(format);
    // ICU calls do nothing once the status holds a failure, so one look after all three is enough.
    // It also catches a text too long for the buffer.
    if (U_FAILURE(status)) return DateText(date);
    std::replace(text, text + length, u'\u202F', u' '); // a narrow space that typefaces rarely have
    // One UTF-16 unit takes at most three bytes in UTF-8, so 100 of them fit.
    char bytes[300];
    int32_t size = 0;
    u_strToUTF8(bytes, sizeof bytes, &size, text, length, &status);
    return {bytes, size_t(size)};
}

std::string TimeSpanText(TimeSpan span, std::string_view format) {
    auto size = abs(span);
    bool hasDays = format.find('d') != format.npos;
    hh_mm_ss time(floor<seconds>(hasDays ? size % days(1) : size));
    return Fill(format, [&](char letter) {
        switch (letter) {
        case 'd': return int(floor<days>(size).count());
        case 'h': return int(time.hours().count());
        case 'm': return int(time.minutes().count());
        case 's': return int(time.seconds().count());
        // Steps below a second, 0 to 9999999, so the format needs seven letters: half a second is
        // 5000000.
        case 'f': return int((size % seconds(1)).count());
        default: return -1;
        }
    });
}

std::string TimeSpanText(TimeSpan span) {
    // The sign goes into the format, where it stands for itself, because the other overload drops
    // it: -90 minutes become "-01:30:00".
    std::string format = span < TimeSpan::zero() ? "-" : "";
    if (abs(span) >= days(1)) format += "d.";
    format += "hh:mm:ss";
    if (span % seconds(1) != TimeSpan::zero()) format += ".fffffff";
    return TimeSpanText(span, format);
}

TimeSpan ParseTimeSpan(std::string_view text) {
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"') text = text.substr(1, text.size() - 2);
    bool negative = text.starts_with('-');
    if (negative) text.remove_prefix(1);

    int parts[] = {0, 0, 0, 0, 0}; // days, hours, minutes, seconds, fraction
    size_t point = text.find('.'), colon = text.find(':');
    // A point before the first colon ends the days, a later one begins the fraction. In
    // "1.02:03:04" the 1 is taken off and "02:03:04" remains.
    if (point < colon) {
        if (!ReadDigits(text.substr(0, point), parts[0])) return {};
        text.remove_prefix(point + 1);
    }
    // Either hh:mm:ss or the same with a point and seven digits. The fixed places read below rely
    // on this length.
    if (text.size() != 8 && text.size() != 16) return {};
    if (text[2] != ':' || text[5] != ':' || (text.size() == 16 && text[8] != '.')) return {};
    for (size_t part : {1, 2, 3})
        if (!ReadDigits(text.substr(part * 3 - 3, 2), parts[part])) return {};
    if (text.size() == 16 && !ReadDigits(text.substr(9), parts[4])) return {};
    // The last day that TimeSpan reaches into, 10675199, is refused whole, so adding hours and
    // less can't overflow.
    if (days(parts[0]) >= floor<days>(TimeSpan::max()) || parts[1] > 23 || parts[2] > 59 || parts[3] > 59) return {};
    TimeSpan span = days(parts[0]) + hours(parts[1]) + minutes(parts[2]) + seconds(parts[3]) + TimeSpan(parts[4]);
    return negative ? -span : span;
}

std::string SavedTimeSpan(TimeSpan span) { return '"' + TimeSpanText(span) + '"'; }
