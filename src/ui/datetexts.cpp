#include "ui/datetexts.h"
#include <QLocale>

static QString formatOne(const QLocale &locale, const QDateTime &time, QStringView skeleton)
{
    if (skeleton == u"jm")
        return locale.toString(time.time(), QLocale::ShortFormat);
    if (skeleton == u"yMd")
        return locale.toString(time.date(), QLocale::ShortFormat);
    if (skeleton == u"yMMMMd")
        return locale.toString(time.date(), QStringLiteral("d MMMM yyyy"));
    if (skeleton == u"yMMMM")
        return locale.toString(time.date(), QStringLiteral("MMMM yyyy"));
    Q_ASSERT(skeleton == u"EEEEE");
    return locale.standaloneDayName(time.date().dayOfWeek(), QLocale::NarrowFormat);
}

QString DateTexts::format(const QDateTime &time, const QString &skeleton)
{
    const QLocale locale;
    QStringList texts;
    for (const QStringView part : QStringView(skeleton).split(u' '))
        texts.append(formatOne(locale, time, part));
    return texts.join(u' ');
}

bool DateTexts::uses24HourClock()
{
    return !format(QDateTime(QDate(2000, 1, 1), QTime(17, 0)), QStringLiteral("jm")).contains(u"PM");
}
