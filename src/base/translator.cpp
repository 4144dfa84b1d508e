#include "base/translator.h"
#include "base/assetbundle.h"
#include "base/localetext.h"
#include <QCoreApplication>
#include <QJsonDocument>
#include <QRegularExpression>

Translator &Translator::instance()
{
    static Translator translator(QStringLiteral("assets/translations"));
    return translator;
}

Translator::Translator(const QString &folder) : m_folder(folder) { QCoreApplication::installTranslator(this); }

void Translator::start(const QString &savedLocale)
{
    if (!setLocale(savedLocale.isEmpty() ? QStringLiteral("ar") : savedLocale))
        setLocale(QString::fromLatin1(fallbackLocale));
}

bool Translator::setLocale(const QString &locale)
{
    if (!supportedLocales().contains(locale))
        return false;
    if (locale == this->locale())
        return true;
    m_language = std::make_shared<const Language>(Language{locale, readTexts(locale)});
    QLocale::setDefault(toQLocale(locale));
    QEvent change(QEvent::LanguageChange);
    QCoreApplication::sendEvent(QCoreApplication::instance(), &change);
    emit localeChanged();
    return true;
}

/// A country has a file of its own only where its texts differ from its language's; a language without a file is shown in English.
QJsonObject Translator::readTexts(const QString &locale) const
{
    const auto file = [this](QString name) { return QStringLiteral("%1/%2.json").arg(m_folder, name.replace(u'_', u'-')); };
    QString path = file(locale);
    if (!AssetBundle::contains(path))
        path = file(locale.section(u'_', 0, 0));
    if (!AssetBundle::contains(path))
        path = file(QStringLiteral("en"));
    return QJsonDocument::fromJson(AssetBundle::load(path)).object();
}

/// Which of a text's forms goes with a number; null where the text itself does.
static QString formFor(const QString &locale, int number)
{
    const QString language = locale.section(u'_', 0, 0);
    const bool countsNoneAsOne = language == QLatin1String("fr") || language == QLatin1String("zu");
    if (number == 1 || (number == 0 && countsNoneAsOne))
        return QStringLiteral("one");
    if (language != QLatin1String("ar"))
        return {};
    return number == 2 ? QStringLiteral("two") : number % 100 >= 3 && number % 100 <= 10 ? QStringLiteral("few") : QString();
}

/// The key of one of Qt's own texts that people see: those of its file window, which stands in where the system has none. Qt has no
/// Arabic for some, and the rest in other words than ours.
static const char *keyOfQt(QByteArrayView text)
{
    static constexpr std::pair<const char *, const char *> keys[] = {{"Open", QT_TRID_NOOP("open")},
                                                                     {"Save", QT_TRID_NOOP("save")},
                                                                     {"Cancel", QT_TRID_NOOP("cancel")},
                                                                     {"File name", QT_TRID_NOOP("file name")},
                                                                     {"Filter", QT_TRID_NOOP("file type")}};
    const auto found = std::find_if(std::begin(keys), std::end(keys), [&](const auto &entry) { return text == entry.first; });
    return found == std::end(keys) ? "" : found->second;
}

QString Translator::translate(const char *context, const char *key, const char *, int number) const
{
    const std::shared_ptr<const Language> language = m_language;
    const bool isOfQt = context && *context;            // texts by key have no context
    if (isOfQt && !qstrcmp(key, "QT_LAYOUT_DIRECTION")) // decides the direction of the application
        return toQLocale(language->locale).textDirection() == Qt::RightToLeft ? QStringLiteral("RTL") : QStringLiteral("LTR");
    const QString name = QString::fromUtf8(isOfQt ? keyOfQt(key) : key);
    if (const QString form = number < 0 ? QString() : formFor(language->locale, number); !form.isEmpty())
        if (const QString text = language->texts.value(QStringLiteral("%1 (%2)").arg(name, form)).toString(); !text.isEmpty())
            return text;
    return language->texts.value(name).toString();
}

QString Translator::isolated(const QString &text) { return text.isEmpty() ? text : QChar(0x2068) + text + QChar(0x2069); }

/// What is to stand in a sentence: a text or a number, or a list of texts.
static QString inSentence(const QVariant &value)
{
    if (value.typeId() != QMetaType::QStringList && value.typeId() != QMetaType::QVariantList)
        return Translator::isolated(value.toString());
    QStringList texts = value.toStringList();
    std::transform(texts.begin(), texts.end(), texts.begin(), &Translator::isolated);
    return texts.join(qtTrId(", "));
}

QString Translator::filled(const QString &text, const QVariantMap &values)
{
    static const QRegularExpression place(QStringLiteral("\\{(\\w+)\\}"));
    QString result;
    qsizetype from = 0;
    for (auto places = place.globalMatch(text); places.hasNext();) {
        const QRegularExpressionMatch match = places.next();
        const auto value = values.find(match.captured(1));
        if (value == values.end())
            continue;
        result += QStringView(text).sliced(from, match.capturedStart() - from);
        result += inSentence(*value);
        from = match.capturedEnd();
    }
    return result += QStringView(text).sliced(from);
}
