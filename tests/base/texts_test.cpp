#include "base/json.h"
#include "testing/printing.h"
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QMap>
#include <QRegularExpression>
#include <gtest/gtest.h>

// Every text that the program shows stands in assets/translations, in Arabic and in English. A key that is chosen at run
// time is found here when it is written as QT_TRID_NOOP("key").

static const QString folder = QStringLiteral(SOURCE_FOLDER);

static QByteArray contentOf(const QString &path)
{
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << path.toStdString();
    return file.readAll();
}

static QMap<QString, QString> textsIn(const QString &language)
{
    const Json file = Json::parse(contentOf(folder + QStringLiteral("/assets/translations/%1.json").arg(language)));
    QMap<QString, QString> texts;
    for (const auto &[key, text] : *file.as<Json::Object>()) {
        EXPECT_FALSE(texts.contains(key)) << language.toStdString() << ".json has twice: " << key.toStdString();
        texts[key] = *text.as<QString>();
    }
    return texts;
}

/// A literal that stands in several pieces, as one.
static QString joined(QString literal) { return literal.remove(QRegularExpression(QStringLiteral(R"("\s+")"))); }

struct Source
{
    QString path, content;
};

static const QList<Source> &sources()
{
    static const QRegularExpression commentLines(QStringLiteral(R"((?m)^[ \t]*//.*$)"));
    static const QList<Source> sources = [] {
        QList<Source> sources;
        for (QDirIterator files(folder + QStringLiteral("/src"), {"*.cpp", "*.h", "*.qml"}, QDir::Files, QDirIterator::Subdirectories);
             files.hasNext();) {
            const QString path = files.next();
            sources.append({path.mid(folder.size() + 1), QString::fromUtf8(contentOf(path)).remove(commentLines)});
        }
        return sources;
    }();
    return sources;
}

/// The keys that the sources name, each with the first place.
static QMap<QString, QString> keysInSources()
{
    // `text` is a literal, perhaps in several pieces; a translation call may choose between two of them.
    const QString text = QStringLiteral(R"(((?:"(?:[^"\\]|\\.)*"\s*)+))");
    const QString condition = QStringLiteral(R"((?:(?:[^?()\n]|\([^()\n]*\))*\?\s*)?)");
    const QRegularExpression uses(QStringLiteral(R"(\b(?:qsTrId|qtTrId|QT_TRID_NOOP)\()") + condition + text +
                                  QStringLiteral(R"((?:\)|:\s*)") + text + QStringLiteral(R"(\)))") +
                                  QStringLiteral(R"(|\b(?:Failure(?:::key)?|pathFailure|refuse)\((?:QStringLiteral\()?)") + text +
                                  QStringLiteral(R"(|\b(?:notFoundText|takenText|editText|inUseText|inUseReason|refusal)\s*=\s*)") + text);

    QMap<QString, QString> keys;
    for (const auto &[path, source] : sources())
        for (auto found = uses.globalMatch(source); found.hasNext();) {
            const QRegularExpressionMatch use = found.next();
            const auto line = QStringView(source).left(use.capturedStart()).count(u'\n') + 1;
            for (const QString &literal : use.capturedTexts().mid(1))
                if (!literal.isEmpty())
                    if (const QString key = *Json::parse(joined(literal).toUtf8()).as<QString>(); !keys.contains(key))
                        keys[key] = QStringLiteral("%1:%2").arg(path).arg(line);
        }
    return keys;
}

static QStringList placesIn(const QString &text)
{
    static const QRegularExpression place(QStringLiteral(R"(\{\w+\})"));
    QStringList places;
    for (auto found = place.globalMatch(text); found.hasNext();)
        places.append(found.next().captured());
    places.sort();
    return places;
}

TEST(Texts, HaveEveryKeyThatTheSourcesUse)
{
    const QMap<QString, QString> keys = keysInSources();
    EXPECT_TRUE(keys.contains(QStringLiteral("disk full"))) << "the sources are not read";
    const QMap<QString, QString> arabic = textsIn(QStringLiteral("ar"));
    const QMap<QString, QString> english = textsIn(QStringLiteral("en"));
    QStringList missing;
    for (auto key = keys.begin(); key != keys.end(); ++key)
        if (!arabic.contains(key.key()) || !english.contains(key.key()))
            missing.append(QStringLiteral("  \"%1\" (%2)").arg(key.key(), key.value()));
    EXPECT_TRUE(missing.isEmpty()) << "assets/translations/ar.json or en.json lacks\n" << missing.join(u'\n').toStdString();
}

/// Some languages have more forms of a text with a number: "days ago (two)" is one of "days ago".
static QString withoutForm(QString key) { return key.remove(QRegularExpression(QStringLiteral(" \\((one|two|few)\\)$"))); }

TEST(Texts, AreTheSameInAllLanguages)
{
    const QMap<QString, QString> english = textsIn(QStringLiteral("en"));
    QStringList faults;
    for (const QFileInfo &file : QDir(folder + QStringLiteral("/assets/translations")).entryInfoList({QStringLiteral("*.json")})) {
        const QMap<QString, QString> texts = textsIn(file.baseName());
        for (auto text = texts.begin(); text != texts.end(); ++text) {
            if (!english.contains(withoutForm(text.key())))
                faults.append(QStringLiteral("  only in %1: \"%2\"").arg(file.fileName(), text.key()));
            else if (placesIn(text.value()) != placesIn(english[withoutForm(text.key())]))
                faults.append(QStringLiteral("  other places in braces in %1: \"%2\"").arg(file.fileName(), text.key()));
        }
        for (auto text = english.begin(); text != english.end(); ++text)
            if (!texts.contains(withoutForm(text.key())))
                faults.append(QStringLiteral("  %1 lacks \"%2\"").arg(file.fileName(), text.key()));
    }
    EXPECT_TRUE(faults.isEmpty()) << '\n' << faults.join(u'\n').toStdString();
}

/// A text whose key stands nowhere in the sources can't be shown. Many are chosen at run time, so any literal counts.
TEST(Texts, HaveAUser)
{
    static const QRegularExpression literal(QStringLiteral(R"("(?:[^"\\\n]|\\.)*"(?:\s+"(?:[^"\\\n]|\\.)*")*)"));
    // Codes of countries, names of rights, and of rows that a new shop begins with, or did so once.
    static const QRegularExpression composed(
        QStringLiteral(R"(^(flags\.\w+|can[A-Z]\w+|(languages|nativeLanguages|countries)\.[\w-]+|retail price)$)"));
    QSet<QString> literals;
    for (const Source &source : sources())
        for (auto found = literal.globalMatch(source.content); found.hasNext();)
            literals.insert(joined(found.next().captured()));
    QStringList unused;
    for (const QString &text : textsIn(QStringLiteral("en")).keys()) {
        const QString key = QString::fromUtf8(Json(withoutForm(text)).toText());
        if (!literals.contains(key) && !composed.match(text).hasMatch())
            unused.append(QStringLiteral("  ") + key);
    }
    EXPECT_TRUE(unused.isEmpty()) << "assets/translations has texts that nothing shows:\n" << unused.join(u'\n').toStdString();
}
