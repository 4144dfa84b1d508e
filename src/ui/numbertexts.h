#pragma once
#include <QObject>
#include <qqmlintegration.h>

/// base/numbers.h for QML, under the name `Numbers`.
class NumberTexts : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Numbers)
    QML_SINGLETON
public:
    Q_INVOKABLE static QString formatNumberTrimmed(double number, int digits = 4);
    Q_INVOKABLE static QString formatTrimmedDecimal(double number, int digits = 3);
    Q_INVOKABLE static double roundTo3Decimals(double number);
    Q_INVOKABLE static double parseDecimal(const QString &text); ///< NaN when the text is no number
    Q_INVOKABLE static double parseInteger(const QString &text); ///< NaN when the text is no whole number
};
