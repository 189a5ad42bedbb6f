/*
 * Checks that dates and time spans come back unchanged from their texts, and that unreadable texts
 * give a fixed value instead of an error: the earliest date or a span of zero. The clock can be
 * replaced for a test, and has to be put back because all share it.
 */
#include "engine/date.h"

#include <gtest/gtest.h>

namespace {

const Date sample = ParseDate("03/07/2025 14:05:09");

TEST(DateTest, IsWrittenAndReadBack) {
    EXPECT_EQ(DateText(sample), "03/07/2025 14:05:09");
    EXPECT_EQ(DateText(sample, "yyyy-MM-ddTHH:mm"), "2025-03-07T14:05");
    // The pattern has no seconds, so they are read as zero, 9s before the sample.
    EXPECT_EQ(ParseDate("2025-03-07 14:05", "yyyy-MM-dd HH:mm"), sample - 9s);
    EXPECT_EQ(DateText({}), "01/01/0001 00:00:00");
    EXPECT_EQ(DateText(sample + 24h * 365), "03/07/2026 14:05:09");
}

TEST(DateTest, IsTheMinimumWhenItCannotBeRead) {
    for (auto* text : {"", "3/7/2025 14:05:09", "02/30/2025 00:00:00", "03/07/2025 24:00:00", "03/07/2025 14:05:-9",
                       "03/07/2025 14:05:09 ", "03-07-2025 14:05:09", "01/01/0000 00:00:00"})
        EXPECT_EQ(ParseDate(text), Date()) << text;
}

TEST(DateTest, CountsFromTheCalendar) {
    EXPECT_EQ(Calendar::FromUnix(1741356309), sample);
    EXPECT_EQ(Calendar::ToUnix(sample), 1741356309);
    EXPECT_GT(Calendar::UtcNow(), sample);
    Calendar::SetSource([] { return sample; });
    EXPECT_EQ(Calendar::UtcNow(), sample);
    // Gives the clock back to the system.
    Calendar::SetSource(nullptr);
    EXPECT_GT(Calendar::UtcNow(), sample);
    EXPECT_NE(DeviceDateText(sample).find("25"), std::string::npos) << DeviceDateText(sample);
}

TEST(TimeSpanTest, IsWrittenAndReadBack) {
    struct Case {
        TimeSpan span;
        std::string text;
    };
    // Days appear only when there are some, before a dot: 25h are "1.01:00:00". A fraction has
    // seven digits, so TimeSpan(1) is the last of them.
    for (auto& [span, text] : std::vector<Case>{{0s, "00:00:00"},
                                                {1h + 2min + 3s, "01:02:03"},
                                                {-(25h + 500ms), "-1.01:00:00.5000000"},
                                                {TimeSpan(1), "00:00:00.0000001"},
                                                {24h * 400, "400.00:00:00"}}) {
        EXPECT_EQ(TimeSpanText(span), text);
        EXPECT_EQ(ParseTimeSpan(text), span) << text;
        EXPECT_EQ(ParseTimeSpan(SavedTimeSpan(span)), span) << text;
    }
    EXPECT_EQ(SavedTimeSpan(3723s), "\"01:02:03\"");
    // 51h are 2 days and 3 hours; without "dd" the hours run on past 24.
    EXPECT_EQ(TimeSpanText(51h + 3s, "dd:hh:mm:ss"), "02:03:00:03");
    EXPECT_EQ(TimeSpanText(51h + 3s, "hh:mm:ss"), "51:00:03");
    for (auto* text : {"", "\"\"", "\"", "24:00:00", "00:60:00", "1:00:00", "x.00:00:00", "99999999999.00:00:00",
                       "2000000000.00:00:00", "00:00:00.5", "--1.00:00:00"})
        EXPECT_EQ(ParseTimeSpan(text), TimeSpan::zero()) << text;
}

} // namespace
