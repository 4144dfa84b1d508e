#pragma once
#include "base/assetbundle.h"
#include "base/dateformat.h"
#include "base/mailaddress.h"
#include "base/numbers.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "platform/appearance.h"
#include "records/money.h"
#include "records/paymenticons.h"
#include "records/recordjson.h"
#include "ui/accessibleitem.h"
#include <QColor>
#include <QDir>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QUrl>

// What QML knows of the folders below, under the same names.

struct TranslatorForQml
{
    Q_GADGET
    QML_FOREIGN(Translator)
    QML_NAMED_ELEMENT(Translator)
    QML_SINGLETON
public:
    static Translator *create(QQmlEngine *, QJSEngine *)
    {
        QJSEngine::setObjectOwnership(&Translator::instance(), QJSEngine::CppOwnership);
        return &Translator::instance();
    }
};

struct SoundCuesForQml
{
    Q_GADGET
    QML_FOREIGN(SoundCues)
    QML_NAMED_ELEMENT(SoundCues)
    QML_SINGLETON
public:
    static SoundCues *create(QQmlEngine *, QJSEngine *)
    {
        QJSEngine::setObjectOwnership(&SoundCues::instance(), QJSEngine::CppOwnership);
        return &SoundCues::instance();
    }
};

class DateFormats : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Dates)
    QML_SINGLETON
public:
    /// Give `Translator.locale`, so that the text changes with the language.
    Q_INVOKABLE static QString formatDateTime(const QDateTime &time, const QString &locale, const QString &pattern)
    {
        return ::formatDateTime(time, locale, pattern);
    }
    Q_INVOKABLE static QDateTime startOfDay(const QDateTime &time) { return time.date().startOfDay(); }
    /// Its last millisecond.
    Q_INVOKABLE static QDateTime endOfDay(const QDateTime &time) { return time.date().endOfDay(); }
    Q_INVOKABLE static bool uses24HourClock(const QString &locale) { return ::uses24HourClock(locale); }
};

class MailAddresses : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(MailAddresses)
    QML_SINGLETON
public:
    Q_INVOKABLE static bool isValid(const QString &text) { return isMailAddress(text); }
};

class NumberFormats : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Numbers)
    QML_SINGLETON
public:
    Q_INVOKABLE static QString formatNumberTrimmed(double number, int digits = 4) { return ::formatNumberTrimmed(number, digits); }
    Q_INVOKABLE static QString formatTrimmedDecimal(double number, int digits = 3) { return ::formatTrimmedDecimal(number, digits); }
    /// "12.5 د.ل": the number is read first, whatever letters the unit has. Beside Arabic ones its minus would move to the other end.
    Q_INVOKABLE static QString withUnit(double number, int digits, const QString &unit)
    {
        const QString text = ::formatNumberTrimmed(number, digits);
        if (unit.isEmpty())
            return text;
        const bool isMirrored = QGuiApplication::layoutDirection() == Qt::RightToLeft;
        const QString mark = unit.isRightToLeft() == isMirrored ? QString() : QString(QChar(isMirrored ? 0x200f : 0x200e));
        return mark + (number < 0 ? Translator::isolated(text) : text) + u' ' + unit;
    }
    Q_INVOKABLE static double roundTo3Decimals(double number) { return ::roundTo3Decimals(number); }
    /// NaN when the text is no number.
    Q_INVOKABLE static double parseDecimal(const QString &text) { return ::parseDecimal(text).value_or(qQNaN()); }
};

class Platform : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static bool prefersDark() { return ::prefersDark(); }
    /// For those who hear instead of seeing.
    Q_INVOKABLE static void announce(const QString &text) { ::announce(text); }
};

class PaymentIcons : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// Of a payment method's `icon`, which may be null.
    Q_INVOKABLE static QString nameOf(const QVariant &icon) { return QString::fromLatin1(paymentIconName(icon.toInt())); }
};

/// The arithmetic of prices, as `records/money.h` has it. A discount is a map with the keys of the record, or nothing.
class PriceArithmetic : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Prices)
    QML_SINGLETON
public:
    Q_INVOKABLE static double afterDiscount(double price, const QVariant &discount)
    {
        return priceAfterDiscount(price, discountIn(discount));
    }
    /// The price that comes to `net` after its discount. A discount of everything leaves no such price, and `net` itself.
    Q_INVOKABLE static double forNet(double net, const QVariant &discount) { return priceForNet(net, discountIn(discount)).value_or(net); }
    /// In percent of the cost; infinite without one.
    Q_INVOKABLE static double markup(double net, double cost) { return markupOf(net, cost); }
    Q_INVOKABLE static double forMarkup(double markup, double cost) { return priceForMarkup(markup, cost); }

private:
    static Maybe<Discount> discountIn(const QVariant &discount)
    {
        const QVariantMap map = discount.toMap();
        return map.isEmpty() ? Maybe<Discount>() : fromJson<Discount>(Json::fromVariant(map));
    }
};

class Colours : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// Of a record's colour, which is a number (ARGB).
    Q_INVOKABLE static QColor fromNumber(double number) { return QColor::fromRgba(QRgb(number)); }
    Q_INVOKABLE static double toNumber(const QColor &colour) { return colour.rgba(); }
    /// What can be read on a colour.
    Q_INVOKABLE static QColor inkOn(const QColor &colour) { return qGray(colour.rgb()) < 140 ? QColor(Qt::white) : QColor(0, 0, 0, 222); }
};

class FileNames : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Files)
    QML_SINGLETON
public:
    /// Of a file's path, as an `Image` wants it. A web address stays as it is, and nothing stays nothing.
    Q_INVOKABLE static QUrl urlOf(const QString &path)
    {
        return path.isEmpty() || path.startsWith(QLatin1String("http")) ? QUrl(path) : QUrl::fromLocalFile(path);
    }
    Q_INVOKABLE static QString pathOf(const QUrl &file) { return file.toLocalFile(); }
    /// A path as people know it from this system.
    Q_INVOKABLE static QString shown(const QString &path) { return QDir::toNativeSeparators(path); }
    /// Opens a dialog that chooses files or folders, or says why it can't be opened. The first time it begins in the user's documents.
    Q_INVOKABLE static void choose(QObject *dialog);
    /// The text of a file below assets/.
    Q_INVOKABLE static QString assetText(const QString &path)
    {
        return QString::fromUtf8(AssetBundle::load(QStringLiteral("assets/") + path));
    }
};
