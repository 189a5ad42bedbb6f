// Dates and spans of time: the calendar's, not the game clock's.
//
//     if (Calendar::UtcNow() - lastClaim >= 24h) ...
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <string_view>

using namespace std::chrono_literals;

// In steps of 100 ns. Whole hours and the like: std::chrono::floor<std::chrono::hours>(span).
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

class Calendar;
// A moment without a time zone: whoever keeps one knows whether it is UTC or local.
// Date() is the minimum, 01/01/0001 00:00:00, which also stands for "never" and "unreadable".
using Date = std::chrono::time_point<Calendar, TimeSpan>;

class Calendar {
public:
    using rep = TimeSpan::rep;
    using period = TimeSpan::period;
    using duration = TimeSpan;
    using time_point = Date;
    static constexpr bool is_steady = false;

    static Date UtcNow();
    static Date Now() { return ToLocal(UtcNow()); } // as the device's clock shows it
    static Date ToLocal(Date utc);
    static void SetSource(std::function<Date()> utcNow); // for tests; none brings the device's clock back

    static Date FromUnix(double seconds);
    static double ToUnix(Date date);
};

// A format holds yyyy, MM, dd, HH, mm and ss; everything else stands for itself.
constexpr std::string_view invariantDate = "MM/dd/yyyy HH:mm:ss";
std::string DateText(Date date, std::string_view format = invariantDate);
// The minimum date when the text has not exactly this form or there is no such day.
Date ParseDate(std::string_view text, std::string_view format = invariantDate);
std::string DeviceDateText(Date date); // as people write it where the device is at home

// [-][d.]hh:mm:ss[.fffffff]
std::string TimeSpanText(TimeSpan span);
// The parts that a format names, without the sign: "hh:mm:ss" of four days has 96 hours, "dd:hh:mm:ss" four days.
std::string TimeSpanText(TimeSpan span, std::string_view format);
// Zero when it cannot be read. Saved spans have quotes around them; they may be there or not.
TimeSpan ParseTimeSpan(std::string_view text);
std::string SavedTimeSpan(TimeSpan span); // with the quotes
inline double TotalSeconds(TimeSpan span) { return std::chrono::duration<double>(span).count(); }
