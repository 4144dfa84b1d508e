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
    static const QRegularExpression betweenPieces(QStringLiteral(R"("\s+")"));
    static const QRegularExpression commentLines(QStringLiteral(R"((?m)^[ \t]*//.*$)"));

    QMap<QString, QString> keys;
    for (QDirIterator files(folder + QStringLiteral("/src"), {"*.cpp", "*.h", "*.qml"}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        const QString path = files.next();
        const QString source = QString::fromUtf8(contentOf(path)).remove(commentLines);
        for (auto found = uses.globalMatch(source); found.hasNext();) {
            const QRegularExpressionMatch use = found.next();
            const auto line = QStringView(source).left(use.capturedStart()).count(u'\n') + 1;
            for (QString literal : use.capturedTexts().mid(1)) {
                if (literal.isEmpty())
                    continue;
                const QString key = *Json::parse(literal.remove(betweenPieces).toUtf8()).as<QString>();
                if (!keys.contains(key))
                    keys[key] = QStringLiteral("%1:%2").arg(path.mid(folder.size() + 1)).arg(line);
            }
        }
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
