#include "base/dateformat.h"
#include "base/localetext.h"
#include <QRegularExpression>

/// The locale's pattern for one of the words that stand for it, else the word itself.
static QString localePattern(const QString &word, const QLocale &locale)
{
    static const QRegularExpression dayPeriod(QStringLiteral("ap"),
                                              QRegularExpression::CaseInsensitiveOption); // what "a" is in Qt's patterns
    static const QRegularExpression weekday(QStringLiteral("^dddd\\W*"), QRegularExpression::UseUnicodePropertiesOption);
    if (word == u"jm")
        return locale.timeFormat(QLocale::ShortFormat).replace(dayPeriod, QStringLiteral("a"));
    if (word == u"Hm") {
        const QString pattern = locale.timeFormat(QLocale::ShortFormat);
        return pattern.contains(dayPeriod) ? QStringLiteral("HH:mm") : pattern;
    }
    if (word == u"yMd") {
        QString pattern = locale.dateFormat(QLocale::ShortFormat);
        return pattern.contains(u"yyyy") ? pattern : pattern.replace(QStringLiteral("yy"), QStringLiteral("yyyy"));
    }
    if (word == u"yMMMMd")
        return locale.dateFormat(QLocale::LongFormat).remove(weekday);
    if (word == u"yMMMM")
        return QStringLiteral("MMMM yyyy");
    return word;
}

/// `length` equal pattern letters, written out.
static QString field(QChar letter, int length, const QDateTime &time, const QLocale &locale)
{
    const auto number = [&](int value) {
        QString text = QString::number(value).rightJustified(length, u'0');
        const char16_t zero = locale.zeroDigit().front().unicode();
        for (QChar &digit : text)
            digit = QChar(zero + (digit.unicode() - u'0'));
        return text;
    };
    const int hour = time.time().hour();
    switch (letter.unicode()) {
    case u'E':
        return locale.dayName(time.date().dayOfWeek(), length > 4   ? QLocale::NarrowFormat
                                                       : length > 3 ? QLocale::LongFormat
                                                                    : QLocale::ShortFormat);
    case u'y': return number(length == 2 ? time.date().year() % 100 : time.date().year());
    case u'M':
        if (length > 2)
            return locale.monthName(time.date().month(), length > 3 ? QLocale::LongFormat : QLocale::ShortFormat);
        return number(time.date().month());
    case u'd': return number(time.date().day());
    case u'a': return hour < 12 ? locale.amText() : locale.pmText();
    case u'H': return number(hour);
    case u'h': return number((hour + 11) % 12 + 1);
    case u'm': return number(time.time().minute());
    case u's': return number(time.time().second());
    default: return QString(length, letter);
    }
}

QString formatDateTime(const QDateTime &time, const QString &localeText, const QString &pattern)
{
    if (!time.isValid())
        return {};
    const QLocale locale = toQLocale(localeText);
    QStringList words = pattern.split(u' ');
    for (QString &word : words)
        word = localePattern(word, locale);
    const QString full = words.join(u' ');

    QString text;
    bool fixed = false;
    for (qsizetype at = 0; at < full.size();) {
        const QChar letter = full[at];
        qsizetype end = at + 1;
        while (end < full.size() && full[end] == letter)
            ++end;
        if (letter == u'\'') { // two in a row are one to show
            text += QString((end - at) / 2, letter);
            fixed ^= (end - at) % 2;
        } else {
            text += fixed ? QString(end - at, letter) : field(letter, int(end - at), time, locale);
        }
        at = end;
    }
    return normaliseDigitsForLocale(text, localeText);
}

QString normaliseDigitsForLocale(const QString &text, const QString &locale)
{
    return isDigitNormalisedLocale(locale) ? replaceArabicIndicDigits(text) : text;
}

bool isDigitNormalisedLocale(const QString &locale)
{
    static const QStringList locales = QStringLiteral("ar_ly ar_tn ar_dz ar_ma ar_mr ar_jo ar_lb").split(u' ');
    return locales.contains(locale, Qt::CaseInsensitive);
}

QString replaceArabicIndicDigits(const QString &text)
{
    QString western = text;
    for (qsizetype i = 0; i < text.size(); ++i)
        if (const int digit = text[i].unicode() - 0x0660; digit >= 0 && digit <= 9)
            western[i] = QChar(u'0' + digit);
    return western;
}

bool uses24HourClock(const QString &locale)
{
    // Only a locale that writes "PM" in these letters picks on a clock of 12 hours; Arabic has its own word and doesn't.
    return !formatDateTime(QDateTime(QDate(2000, 1, 1), QTime(17, 0)), locale, QStringLiteral("jm")).contains(u"PM");
}
