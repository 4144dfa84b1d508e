/*
 * Checks how a moment is written for a locale and a pattern: which digits appear, which language
 * names the day and the month, and which clock is used. A table sends one fixed moment through
 * formatDateTime, and two smaller tests look at the conversion of digits and the choice of clock
 * on their own.
 */
#include "base/dateformat.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

TEST(DateFormat, WritesEveryLocalesWay)
{
    const QString usual = "E yyyy/MM/dd a HH:mm";
    struct Case
    {
        QString locale, pattern;
        const char *text;
    };
    // Every row writes Wednesday, 1 May 2024, 17:05:09, so HH gives 17 and hh gives 05. For yMd
    // and jm the locale chooses order and separators: together they give 5/1/2024 5:05 PM for
    // en_US but 01/05/2024 17:05 for en_UK. Upper and lower case in the locale's name don't
    // matter, as AR_ly shows.
    for (const auto &[locale, pattern, text] : {Case{"ar_LY", usual, "الأربعاء 2024/05/01 م 17:05"},
                                                {"ar", usual, "الأربعاء 2024/05/01 م 17:05"},
                                                {"AR_ly", usual, "الأربعاء 2024/05/01 م 17:05"},
                                                {"ar_EG", usual, "الأربعاء ٢٠٢٤/٠٥/٠١ م ١٧:٠٥"},
                                                {"ar_LB", usual, "الأربعاء 2024/05/01 م 17:05"},
                                                {"en_US", usual, "Wed 2024/05/01 PM 17:05"},
                                                {"en_US", "dd / MMMM / yyyy - hh:mm", "01 / May / 2024 - 05:05"},
                                                {"ar_LY", "dd / MMMM / yyyy - hh:mm", "01 / مايو / 2024 - 05:05"},
                                                {"en_US", "E yyyy-MM-dd a HH;mm;ss", "Wed 2024-05-01 PM 17;05;09"},
                                                {"en_US", "EEEE d MMM yy 'o''clock' h", "Wednesday 1 May 24 o'clock 5"},
                                                {"en_US", "yMd jm", "5/1/2024 5:05 PM"},
                                                {"en_UK", "yMd jm", "01/05/2024 17:05"},
                                                {"ar_LY", "jm", "5:05 م"},
                                                {"ar_LY", "Hm", "17:05"},
                                                {"fr_CA", "Hm", "17 h 05"},
                                                {"en_US", "yMMMMd", "May 1, 2024"},
                                                {"ar_LY", "yMMMMd", "1 مايو 2024"},
                                                {"en_IE", "yMMMMd", "1 May 2024"}})
        EXPECT_EQ(formatDateTime(QDateTime(QDate(2024, 5, 1), QTime(17, 5, 9)), locale, pattern), QString::fromUtf8(text))
            << locale.toStdString();

    const QDateTime midnight(QDate(2024, 5, 1), QTime(0, 0));
    // Hour 0 is written as 12 on the twelve-hour clock.
    EXPECT_EQ(formatDateTime(midnight, "en_US", "h a"), "12 AM");
    // A null QDateTime gives empty text.
    EXPECT_EQ(formatDateTime({}, "en_US"), "");
}

TEST(DateFormat, LeavesPersianDigits)
{
    // The two fives are different characters: U+0665 is Arabic-Indic and becomes 5 for ar_LY,
    // U+06F5 is Persian and stays.
    EXPECT_EQ(normaliseDigitsForLocale(QString::fromUtf8("٥ ۵"), "ar_LY"), QString::fromUtf8("5 ۵"));
    EXPECT_EQ(normaliseDigitsForLocale(QString::fromUtf8("٥"), "ar_EG"), QString::fromUtf8("٥"));
}

TEST(DateFormat, PicksOnTwelveHoursOnlyWherePmIsWritten)
{
    // The answer can't be taken from the pattern jm, which gives 5:05 م for ar_LY although that
    // locale counts as 24-hour here.
    EXPECT_FALSE(uses24HourClock("en_US"));
    for (const char *locale : {"ar_LY", "ar", "en_UK", "fr"})
        EXPECT_TRUE(uses24HourClock(locale)) << locale;
}
