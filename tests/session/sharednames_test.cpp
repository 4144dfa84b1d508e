#include "app/allfeatures.h"
#include "session/recordlists.h"
#include <QDirIterator>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// What QML reads by name from the session is undefined when the name has a typing mistake, and hides a button without a word.
TEST(SharedNames, ThatPagesUseExist)
{
    setUpFeatures();
    const QTemporaryDir folder;
    Session session(ensureDataFolder(folder.path()));
    QHash<QString, QSet<QString>> known;
    for (const char *name : {"rights", "settings", "lists"}) {
        const QStringList keys = session.property(name).value<QQmlPropertyMap *>()->keys();
        known.insert(QString::fromLatin1(name), QSet(keys.begin(), keys.end()));
    }

    static const QRegularExpression use(QStringLiteral("Session\\.(rights|settings|lists)\\??\\.(\\w+)"));
    int uses = 0;
    for (QDirIterator files(QStringLiteral(SOURCE_FOLDER "/src"), {"*.qml"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        QFile file(files.next());
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        for (const QRegularExpressionMatch &found : use.globalMatch(QString::fromUtf8(file.readAll()))) {
            EXPECT_TRUE(known[found.captured(1)].contains(found.captured(2)))
                << found.captured().toStdString() << " in " << file.fileName().toStdString();
            ++uses;
        }
    }
    EXPECT_GT(uses, 100);
}
