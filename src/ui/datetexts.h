#pragma once
#include <QDateTime>
#include <qqmlintegration.h>

/// Dates and times in the words of the language in use.
class DateTexts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// `skeleton` names what to show, and the language puts it in order: "jm" time, "yMd" day in figures, "yMMMMd" day
    /// in words, "yMMMM" month, "EEEEE" weekday in a letter. Several of them stand with a space between.
    Q_INVOKABLE static QString format(const QDateTime &time, const QString &skeleton);
    Q_INVOKABLE static bool uses24HourClock();
};
