/*
 * Checks how shops are kept in a data folder: their ids and current shop in a settings file, their
 * databases, their names and their pictures. The fixture makes a data folder of its own under a
 * temporary one. Tests write damaged files there directly and then ask the same profiles object,
 * so its answers have to come from the disk at the time of the call. The two tests whose names
 * start with DISABLED_ are bodies for child processes, which other tests start on the same folder
 * and then kill.
 */
#include "base/files.h"
#include "data/databaseworker.h"
#include "data/mediapath.h"
#include "testing/childprocess.h"
#include "testing/printing.h"
#include "upkeep/datafolder.h"
#include "upkeep/posprofiles.h"
#include <QDir>
#include <QImage>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct ProfilesTest : testing::Test
{
    /// A shop with a database that was last used at some minute.
    void addShop(const QString &id, const QString &name, int minute)
    {
        QDir(data).mkdir(id);
        const QString path = posDatabasePath(data, id);
        {
            // The block closes the database before the time is set below. Anything still written
            // on closing would otherwise move the modification time.
            DatabaseService db(path);
            db.execute("INSERT INTO Settings (id, posName, defaultFont, defaultLanguageId) VALUES ('1', ?, '', '')", name);
        }
        QFile file(path);
        file.open(QIODevice::ReadWrite);
        // Qt sets file times only on an open file. Minute 3 gives 08:03, later than 08:02.
        file.setFileTime(QDateTime({2024, 1, 1}, {8, minute}), QFileDevice::FileModificationTime);
    }

    // The order of these members matters: data is made from folder, and settings and profiles are
    // made from data.
    QTemporaryDir folder;
    QString data = ensureDataFolder(folder.path()).data;
    QString settings = localSettingsJsonPath(data);
    PosProfiles profiles{data};
};

TEST_F(ProfilesTest, ANewShopCountsOnceItIsNamed)
{
    EXPECT_FALSE(profiles.repairSettings()) << "nothing is set up yet";
    const QString first = profiles.createPosProfile(), second = profiles.createPosProfile();
    EXPECT_NE(first, second);
    EXPECT_TRUE(QDir(posPicturesFolder(data, second)).exists());
    EXPECT_EQ(profiles.currentPos(), QString());

    // The list starts empty here, so both ids get into it through setCurrentPos alone.
    replaceFile(settings, R"({"other": 10.0, "posList": []})");
    profiles.setCurrentPos(first);
    profiles.setCurrentPos(second);
    profiles.setCurrentPos(first);
    // The third call moves currentPOS back to the first id without listing it twice. The foreign
    // key "other" has to survive, with 10.0 still written as 10.0.
    EXPECT_EQ(readFile(settings),
              QStringLiteral("{\n  \"other\": 10.0,\n  \"posList\": [\n    \"%1\",\n    \"%2\"\n  ],\n  \"currentPOS\": \"%1\"\n}")
                  .arg(first, second)
                  .toUtf8());
}

TEST_F(ProfilesTest, AnIdNeverLeadsOutOfTheDataFolder)
{
    // None of these is a plain folder name: the empty one and "." mean the data folder itself,
    // others climb or hold separators, and Windows drops a space or dot at the end, which would
    // make two ids one folder.
    for (const char *id : {"", ".", "..", "../POS-1", "POS-1/..", "a\\b", "C:", "POS-1 ", "POS-1."}) {
        EXPECT_THROW(posDatabasePath(data, id), Failure) << id;
        EXPECT_THROW(profiles.setCurrentPos(id), Failure) << id;
    }
    // Ids from the file are checked as well. "../x" leads out, 5 is no text and the second "POS-1"
    // is a duplicate, which leaves one entry and no current shop.
    replaceFile(settings, R"({"posList": ["../x", 5, "POS-1", "POS-1"], "currentPOS": "../x"})");
    EXPECT_EQ(profiles.posList(), QStringList("POS-1"));
    EXPECT_EQ(profiles.currentPos(), QString());
}

TEST_F(ProfilesTest, ALostListIsRebuiltFromTheShops)
{
    // POS-2 has the latest time though it is neither first nor last by name, so the repairs below
    // can choose it by time alone.
    addShop("POS-1", "A", 1);
    addShop("POS-2", "B", 3);
    addShop("POS-3", "C", 2);
    QDir(data).mkdir("POS-4"); // never got its database

    struct Case
    {
        QByteArray before;
        QStringList list;
        QString current;
        // isRepaired says whether repairSettings returns a value, isKept whether the old file
        // remains under a new name.
        bool isRepaired, isKept;
    };
    const QStringList all{"POS-1", "POS-2", "POS-3"};
    // Listed shops keep their order and the others follow: "POS-3", "POS-1" becomes "POS-3",
    // "POS-1", "POS-2". While the current shop is valid this does not count as a repair. Empty
    // text and "{}" hold nothing worth keeping, but cut text, zero bytes and a wrong top-level
    // type are kept.
    for (const Case &c :
         {Case{R"({"posList": ["POS-3", "POS-1"], "currentPOS": "POS-1"})", {"POS-3", "POS-1", "POS-2"}, "POS-1", false, false},
          {"", all, "POS-2", true, false},
          {"{}", all, "POS-2", true, false},
          {R"({"posList": ["POS-3"]})", {"POS-3", "POS-1", "POS-2"}, "POS-2", true, false},
          {R"({"posList": ["POS-3", "POS)", all, "POS-2", true, true},
          {QByteArray(50, '\0'), all, "POS-2", true, true},
          {"[]", all, "POS-2", true, true}}) {
        SCOPED_TRACE(c.before.toStdString());
        replaceFile(settings, c.before);
        EXPECT_EQ(profiles.repairSettings().has_value(), c.isRepaired);
        EXPECT_EQ(profiles.posList(), c.list);
        EXPECT_EQ(profiles.currentPos(), c.current);
        const QStringList kept = QDir(data).entryList({"settings.json.damaged-*"});
        ASSERT_EQ(kept.size(), c.isKept ? 1 : 0);
        if (c.isKept) {
            EXPECT_EQ(readFile(data + '/' + kept.first()), c.before);
            // Removed so that the next case counts its own copy alone.
            QFile::remove(data + '/' + kept.first());
        }
    }
    QFile::remove(settings);
    EXPECT_TRUE(profiles.repairSettings());
    EXPECT_EQ(profiles.posList(), all);
}

TEST_F(ProfilesTest, OneUnreadableShopLeavesTheOtherNames)
{
    addShop("POS-1", "متجر", 1);
    addShop("POS-2", "B", 1);
    // With a second row in Settings the name is ambiguous, so this shop shows neither "B" nor "C".
    DatabaseService(posDatabasePath(data, "POS-2"))
        .execute("INSERT INTO Settings (id, posName, defaultFont, defaultLanguageId) VALUES ('2', 'C', '', '')");
    QDir(data).mkdir("POS-3");
    replaceFile(posDatabasePath(data, "POS-3"), "no database");

    DatabaseWorker worker;
    worker.openPosDatabase(posDatabasePath(data, "POS-1"), data);
    // Names come back in the order of the ids asked for. POS-4 has no folder and POS-3 holds no
    // database, and neither stops the reading of POS-1, which the worker has open.
    EXPECT_EQ(profiles.loadPosNames({"POS-4", "POS-1", "POS-2", "POS-3"}, worker).result(), QStringList({"---", "متجر", "---", "---"}));
    EXPECT_FALSE(QFile::exists(posFolder(data, "POS-4"))) << "looking makes nothing";
}

TEST_F(ProfilesTest, PicturesGetNamesOfTheirOwnAndOnlyCopiesAreDeleted)
{
    const QString pictures = posPicturesFolder(data, profiles.createPosProfile());
    const QString picked = folder.filePath("picked.PNG");
    QImage(20, 10, QImage::Format_RGB32).save(picked);
    // A repeated path would vanish in the set, so twenty entries mean twenty different names.
    QSet<QString> saved;
    for (int i = 0; i < 20; ++i)
        saved.insert(savePictureToPosFolder(picked, pictures));
    EXPECT_EQ(saved.size(), 20);
    const QString copy = *saved.begin();
    EXPECT_EQ(readFile(copy), readFile(picked));
    // The stored form must not depend on where the data folder lies. Resolved against another
    // folder, the last two parts, folder and file name, stay the same.
    EXPECT_EQ(resolveMediaUri(toStoredMediaPath(copy, data), "/elsewhere").section('/', -2), copy.section('/', -2));

    // The second path begins with the pictures folder but leaves it through "..", so comparing
    // beginnings would not be enough.
    const QString other = pictures + "/notes.txt", deeper = pictures + "/../outside.png";
    replaceFile(other, "x");
    replaceFile(deeper, "x");
    for (const QString &path : {picked, other, deeper, settings, QString(), QString("http://a/b.png"), pictures + "/gone.png"})
        deletePicture(path, pictures);
    for (const QString &path : {picked, other, deeper, copy})
        EXPECT_TRUE(QFile::exists(path)) << path.toStdString();
    deletePicture(copy, pictures);
    EXPECT_FALSE(QFile::exists(copy));
}

TEST_F(ProfilesTest, OnlyPicturesAreTakenAndLargeOnesGetSmaller)
{
    const QString picked = folder.filePath("picked.png"), pictures = folder.filePath("Pictures");
    struct Case
    {
        QSize size;
        QImage::Format format;
        QSize stored;
        const char *extension;
    };
    // The longer side is limited to 1600 and the proportions stay: 3200 x 1000 is halved to 1600 x
    // 500, and 100 x 4000 becomes 40 x 1600. Transparent pictures stay PNG, as JPEG has no
    // transparency.
    for (const auto &[size, format, stored, extension] : {Case{{1600, 20}, QImage::Format_ARGB32, {1600, 20}, "png"},
                                                          {{3200, 1000}, QImage::Format_RGB32, {1600, 500}, "jpg"},
                                                          {{100, 4000}, QImage::Format_ARGB32, {40, 1600}, "png"}}) {
        QImage image(size, format);
        image.fill(Qt::transparent);
        image.save(picked);
        const QString copy = savePictureToPosFolder(picked, pictures);
        EXPECT_EQ(QImage(copy).size(), stored);
        EXPECT_EQ(QFileInfo(copy).suffix(), extension);
    }
    const QByteArray drawing = R"(<svg xmlns="http://www.w3.org/2000/svg" width="9000" height="9000"><circle r="9"/></svg>)";
    // A drawing has no pixels to reduce, so it is stored unchanged in spite of its 9000 x 9000.
    replaceFile(picked, drawing);
    const QString copy = savePictureToPosFolder(picked, pictures);
    EXPECT_EQ(readFile(copy), drawing);
    EXPECT_EQ(QFileInfo(copy).suffix(), "svg") << "what it is, not what it was called";

    // A refused file must leave nothing behind. The last content has a correct PNG signature, so
    // looking at the first bytes alone would accept it.
    const QStringList before = QDir(pictures).entryList(QDir::Files);
    for (const char *content : {"", "Dear diary", "\x89PNG\r\n\x1a\n and no more"}) {
        replaceFile(picked, content);
        EXPECT_THROW(savePictureToPosFolder(picked, pictures), Failure) << content;
    }
    EXPECT_EQ(QDir(pictures).entryList(QDir::Files), before);
}

TEST(Child, DISABLED_HoldsTheDataFolder)
{
    // The variable keeps the lock until the process ends. The word is sent after locking, so the
    // parent tries its own lock while this one is held.
    const auto lock = lockDataFolder(ensureDataFolder().data);
    tell("held");
    QThread::sleep(60);
}

TEST_F(ProfilesTest, OnlyOneProgramRunsInADataFolder)
{
    QString refusal;
    {
        ChildProcess first("Child.DISABLED_HoldsTheDataFolder", folder.path());
        first.waitForWord();
        try {
            lockDataFolder(data);
        } catch (const Failure &failure) {
            refusal = failure.what();
        }
    }
    EXPECT_EQ(refusal, "program already running");
    EXPECT_TRUE(lockDataFolder(data)) << "a killed program holds nothing";
}

TEST(Child, DISABLED_KeepsSwitchingShops)
{
    const PosProfiles profiles(ensureDataFolder().data);
    for (int i = 0;; ++i) {
        // From the 501st switch on the list has all its ids, and just the current shop changes.
        profiles.setCurrentPos(QString("POS-%1").arg(i % 500));
        tell("switched");
    }
}

TEST_F(ProfilesTest, AKilledSwitchLeavesTheWholeList)
{
    for (int round = 0; round < 10; ++round) {
        // The delays run from 0 to 63, so that the kills fall at different moments of a switch.
        ChildProcess("Child.DISABLED_KeepsSwitchingShops", folder.path()).killAfter(round * 7);
        EXPECT_FALSE(profiles.currentPos().isEmpty());
        EXPECT_TRUE(profiles.posList().contains(profiles.currentPos()));
    }
}
