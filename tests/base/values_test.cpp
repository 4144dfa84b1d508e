/*
 * Checks the small conversions between values and text: numbers, object ids, times, searches and
 * failures. Most tests are tables of an input and its expected result, in which an empty optional
 * means that the input is refused. Only the test of the skipped hour changes something outside
 * itself, the time zone of the process, and puts it back.
 */
#include "base/datetimetext.h"
#include "base/failure.h"
#include "base/numbers.h"
#include "base/objectid.h"
#include "base/searchtext.h"
#include "testing/printing.h"
#include <QScopeGuard>
#include <QSet>
#include <gtest/gtest.h>
#include <limits>

TEST(Numbers, AreWrittenWithoutZerosAtTheEnd)
{
    constexpr double inf = std::numeric_limits<double>::infinity();
    struct Case
    {
        double number;
        int digits;
        const char *text;
    };
    // `digits` is the most decimals that are written. 1.005 is a little less than that in binary
    // and still gives 1.01, and 0.333 * 1.5 = 0.4995 rounds to 0.500 and is cut to 0.5. Only zeros
    // behind the point go, so 1200 stays whole. What rounds to zero loses its minus sign, and so
    // does infinity.
    for (const auto &[number, digits, text] : {Case{2.5, 4, "2.5"},
                                               {3.0, 4, "3"},
                                               {100, 4, "100"},
                                               {0.00004, 4, "0"},
                                               {1.23456, 3, "1.235"},
                                               {-0.00001, 3, "0"},
                                               {-2.50, 3, "-2.5"},
                                               {1200, 0, "1200"},
                                               {1.005, 2, "1.01"},
                                               {0.333 * 1.5, 3, "0.5"},
                                               {1e15, 3, "1000000000000000"},
                                               {-inf, 3, "INF"},
                                               {std::nan(""), 3, "NaN"}})
        EXPECT_EQ(formatNumberTrimmed(number, digits), text);
    // Halves go away from zero on the negative side too, and infinity passes through unchanged.
    EXPECT_EQ(roundTo3Decimals(-1.0005), -1.001);
    EXPECT_EQ(roundTo3Decimals(-inf), -inf);
    // Here the zeros at the end stay, unlike in formatNumberTrimmed.
    EXPECT_EQ(formatFixedDecimal(2.4), "2.400");
}

TEST(Numbers, FieldsTakeWhatCanBecomeANumber)
{
    struct Case
    {
        const char *text;
        int decimals;
        std::optional<QString> kept;
    };
    // These are texts in the middle of being typed, so "12." is kept although a digit may still
    // follow. -1 sets no limit to the decimals; with a limit the surplus is cut, not rounded:
    // 12.345 becomes 12.34. With 0 decimals even the point is refused.
    for (const auto &[text, decimals, kept] : {Case{"", -1, ""},
                                               {"12.", -1, "12."},
                                               {".5", -1, ".5"},
                                               {"1.2345", -1, "1.2345"},
                                               {"12.345", 2, "12.34"},
                                               {"١٢٫٥", -1, "12.5"},
                                               {" 12.5 ", -1, "12.5"},
                                               {"1.2.3", -1, {}},
                                               {"12a", -1, {}},
                                               {"12,5", -1, "12.5"},
                                               {"1,250", -1, {}},
                                               {"-1", -1, {}},
                                               {"12", 0, "12"},
                                               {"12.", 0, {}}})
        EXPECT_EQ(numberInput(QString::fromUtf8(text), decimals), kept) << text;
}

TEST(Numbers, AreReadAsPeopleTypeThem)
{
    struct Case
    {
        const char *text;
        std::optional<double> number;
    };
    // When both separators occur, the last one is the decimal point: 1.250,5 is 1250.5. A single
    // comma before three digits is refused only if it could also group thousands; 0,125 and
    // 1250,125 can't be read that way. Groups need three digits, which rules out 1,2,3 and 1.2,5.
    // Words such as inf, which many number parsers accept, are refused.
    for (const auto &[text, number] : {Case{"12.500", 12.5},
                                       {" 12.5 ", 12.5},
                                       {"١٢٫٥", 12.5},
                                       {"۱۲", 12.0},
                                       {"", {}},
                                       {"12,5", 12.5},
                                       {"-12,5", -12.5},
                                       {"١٢،٥", 12.5},
                                       {",5", 0.5},
                                       {"0,125", 0.125},
                                       {"1250,125", 1250.125},
                                       {"1,250.5", 1250.5},
                                       {"1.250,5", 1250.5},
                                       {"1,250,000", 1250000.0},
                                       {"1,250", {}}, // or a little more than 1
                                       {"1,2,3", {}},
                                       {"1.2,5", {}},
                                       {"a", {}},
                                       {"inf", {}},
                                       {"nan", {}}})
        EXPECT_EQ(parseDecimal(QString::fromUtf8(text)), number) << text;
}

TEST(ObjectId, IsUniqueAndChecked)
{
    QSet<QString> ids;
    for (int i = 0; i < 1000; ++i)
        ids.insert(generateObjectId());
    // The set drops duplicates, so its size shows that all ids differ.
    EXPECT_EQ(ids.size(), 1000);
    for (const QString &id : ids)
        ASSERT_TRUE(isObjectIdText(id));
    EXPECT_TRUE(isObjectIdText("0123456789ABCDEFabcdef01"));
    // Empty, one digit short of 24, one digit too many, and the right length with a letter that
    // isn't hexadecimal.
    for (const char *wrong : {"", "0123456789abcdefabcdef0", "0123456789abcdefabcdef012", "0123456789abcdefabcdef0g"})
        EXPECT_THROW(parseObjectIdHex(wrong), Failure) << wrong;
}

TEST(DateTimeText, ReadsWhatStoredFilesHold)
{
    const QDateTime time(QDate(2025, 5, 14), QTime(9, 5, 7, 30));
    EXPECT_EQ(toDateTimeText(time), "2025-05-14T09:05:07.030");
    EXPECT_EQ(parseDateTimeText(u"2025-05-14T09:05:07.030"), time);
    // Digits after the milliseconds are cut: rounding .030987 would give .031, which is later than
    // the time itself.
    EXPECT_EQ(parseDateTimeText(u"2025-05-14T09:05:07.030987"), time) << "else it would stand behind what happened at that moment";
    // The Z for UTC survives reading and writing; text without it is local time.
    EXPECT_EQ(toDateTimeText(parseDateTimeText(u"2025-05-14T09:05:07.030987Z")), "2025-05-14T09:05:07.030Z");
    EXPECT_EQ(parseDateTimeText(u"2025-05-14T09:05:07.030Z").timeSpec(), Qt::UTC);
    EXPECT_THROW(parseDateTimeText(u"yesterday"), Failure);
}

TEST(DateTimeText, ReadsWhatWasStoredInAnHourThatTheClockHasSkipped)
{
    // Also runs when the test is skipped halfway. A variable that was unset is removed again, not
    // set to empty text, and tzset makes the C library read it anew.
    const auto restore = qScopeGuard([zone = qgetenv("TZ"), isSet = qEnvironmentVariableIsSet("TZ")] {
        isSet ? qputenv("TZ", zone) : qunsetenv("TZ");
        tzset();
    });
    qputenv("TZ", "EST5EDT"); // one of the few names that Windows knows, too
    tzset();
    // Noon in July is daylight time in this zone, so any other answer means that the zone was not
    // taken over.
    if (!QDateTime(QDate(2024, 7, 1), QTime(12, 0)).isDaylightTime())
        GTEST_SKIP() << "Wine takes the zone only from the machine";
    // On this day the clock goes from 02:00 straight to 03:00, so 02:15 never existed and is read
    // as 03:15. The last millisecond before the gap stays as it is.
    EXPECT_EQ(toDateTimeText(parseDateTimeText(u"2024-03-10T02:15:00.250")), "2024-03-10T03:15:00.250");
    EXPECT_EQ(toDateTimeText(parseDateTimeText(u"2024-03-10T01:59:59.999")), "2024-03-10T01:59:59.999");
    // An hour that exists on no day must not pass as a skipped one.
    EXPECT_THROW(parseDateTimeText(u"2024-03-10T25:15:00.000"), Failure);
}

TEST(SearchText, FindsUsualSpellings)
{
    struct Case
    {
        const char *typed, *text;
        bool isFound;
    };
    // Typed text and searched text are folded alike: forms of alef, ه and ة, ي and ى, digits of
    // both scripts, and upper and lower case count as equal, while vowel signs and lengthening
    // strokes are ignored. A match may begin anywhere, so ٠٩ finds 109. A typed space still
    // counts, and س and ش remain different letters.
    for (const auto &[typed, text, isFound] : {Case{"كرتونه", "كرتونة كبيرة", true},
                                               {"كرتونة", "علبة كرتونه", true},
                                               {"احمد", "أحمد", true},
                                               {"أحمد", "احمد", true},
                                               {"إآأا", "آاإأ", true},
                                               {"علي", "مصطفى وعلى", true},
                                               {"شاي", "شَـــايٌ", true},
                                               {"شَاي", "شاي", true},
                                               {"12", "طماطم ١٢", true},
                                               {"٠٩", "109", true},
                                               {"COLA", "Coca-cola", true},
                                               {"é", "CAFÉ", true},
                                               {"ⱥ", "Ⱥ", true},
                                               {"🍎", "a🍎b", true},
                                               {"", "", true},
                                               {"", "x", true},
                                               {"x", "", false},
                                               {"كرتون ", "كرتونة", false},
                                               {"س", "ش", false},
                                               {"cole", "Cola", false}})
        EXPECT_EQ(SearchText(QString(typed)).isIn(QString(text)), isFound) << typed << " in " << text;
    // These bytes aren't valid UTF-8, some being sequences that break off, yet the same bytes must
    // still be found, without reading past the end.
    for (const QByteArray damaged : {"\xD8", "\xE2\x82", "\xFF\xF0", "a\xC3"}) // what another program may have stored
        EXPECT_TRUE(SearchText(QByteArrayView(damaged)).isIn(QByteArrayView("kg " + damaged)));
    // In UTF-8 Ⱥ takes two bytes but its small form three, so folding makes 15,000 bytes out of
    // 10,000. Room measured by the input would not be enough.
    EXPECT_TRUE(SearchText(QString("ز")).isIn(QString("Ⱥ").repeated(5000) + "ز"));
}

TEST(Failures, KeepTheWordsOfTheSystemForTheLog)
{
    // Only what() carries the logged part, in parentheses; message() leaves it out. No translator
    // is set here, so the key stands for its own text.
    const Failure failure({Failure::key("unreadable"), Failure::fixed(": a.txt"), Failure::logged("No such file or directory")});
    EXPECT_EQ(failure.message(), "unreadable: a.txt");
    EXPECT_STREQ(failure.what(), "unreadable: a.txt (No such file or directory)");
    // The words of any other exception are replaced by a general text.
    EXPECT_EQ(messageOf(std::runtime_error("No such file or directory")), "unexpected failure");
}
