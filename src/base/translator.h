#pragma once
#include <QJsonObject>
#include <QTranslator>
#include <QVariantMap>
#include <atomic>
#include <memory>

/// The program's texts in the language in use: `qtTrId("key")` in C++, `qsTrId("key")` in QML, from any thread.
///
/// A text with a number, `qtTrId("days ago", 2)`, has it at "%n". Where a language needs other words for some numbers, these stand
/// under "days ago (one)", "days ago (two)" and, for 3 to 10 in Arabic, "days ago (few)".
///
/// A key without a text shows itself. Whoever keeps or shows the locale follows `localeChanged`; an engine connects its
/// `retranslate` to it.
class Translator : public QTranslator
{
    Q_OBJECT
    Q_PROPERTY(QString locale READ locale NOTIFY localeChanged)
public:
    static Translator &instance();
    explicit Translator(const QString &folder);

    QString locale() const { return m_language.load()->locale; }
    /// Switches texts, date and number rules, and the direction of reading unless that is forced
    /// (`QGuiApplication::setLayoutDirection`). False, and nothing changes, when the locale is not supported.
    Q_INVOKABLE bool setLocale(const QString &locale);
    /// Starts in the locale saved last time, which may be empty or no longer supported.
    void start(const QString &savedLocale);

    /// A name, code or phone number to insert into a sentence. It keeps its own direction there: without this,
    /// "12-AB/7" reads "AB/7-12" in Arabic.
    Q_INVOKABLE static QString isolated(const QString &text);
    /// Fills places such as {name}, each value isolated, and each text of a list. A place without a value stays.
    Q_INVOKABLE static QString filled(const QString &text, const QVariantMap &values);

    QString translate(const char *context, const char *key, const char *disambiguation, int n) const override;
    bool isEmpty() const override { return false; }

signals:
    void localeChanged();

private:
    struct Language
    {
        QString locale;
        QJsonObject texts;
    };
    QJsonObject readTexts(const QString &locale) const;

    const QString m_folder;
    std::atomic<std::shared_ptr<const Language>> m_language{
        std::make_shared<const Language>()}; ///< replaced whole: other threads may be reading
};
