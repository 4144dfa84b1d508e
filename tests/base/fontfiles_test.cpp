/*
 * Checks which font files are listed and which family a file is said to have, with Almarai as the
 * answer for a file that can't be used. The fonts for the second test are altered copies of a real
 * one.
 */
#include "base/background.h"
#include "base/files.h"
#include "base/fontfiles.h"
#include "testing/printing.h"
#include <QDir>
#include <QTemporaryDir>
#include <QtEndian>
#include <gtest/gtest.h>

TEST(FontFiles, AreThoseOfTheSystemAndTheProgramsOwn)
{
#ifdef Q_OS_WIN
    GTEST_SKIP() << "only Linux lets a test choose where its fonts lie";
#endif
    const QTemporaryDir home;
    // On Linux this variable names the user's data folder, so it is set before fontFiles looks for
    // fonts.
    qputenv("XDG_DATA_HOME", home.path().toUtf8());
    ASSERT_TRUE(QDir(home.path()).mkpath("fonts/below"));
    for (const char *name : {"fonts/zebra.ttf", "fonts/below/Yak.otf", "fonts/SHOUTED.TTF", "fonts/notes.txt"})
        ASSERT_TRUE(QFile(home.filePath(name)).open(QIODevice::WriteOnly));
    QStringList files = fontFiles();
    EXPECT_EQ(files.takeLast(), standardFont());
    // Neither the text file nor the name with the upper-case extension is listed.
    EXPECT_EQ(files.filter(home.path()), (QStringList{home.filePath("fonts/below/Yak.otf"), home.filePath("fonts/zebra.ttf")}));
}

TEST(FontFiles, BelongToAFamilyThatCanBeRead)
{
    QFile almarai(SOURCE_FOLDER "/assets/fonts/Almarai-Regular.ttf");
    ASSERT_TRUE(almarai.open(QIODevice::ReadOnly));
    const QByteArray letters = almarai.readAll();
    // The name is stored in UTF-16 with the high byte first. Its zero bytes make the explicit
    // length of 14 necessary, and the new name has seven letters too, so no table in the font
    // moves.
    const QByteArray renamed =
        QByteArray(letters).replace(QByteArray("\0A\0l\0m\0a\0r\0a\0i", 14), QByteArray("\0O\0t\0h\0e\0r\0e\0r", 14));
    QByteArray symbols = renamed;
    const qsizetype entry = symbols.indexOf("OS/2"); // tag, checksum, place, length
    // The table's place stands 8 bytes into its directory entry, and byte 32 of the table is the
    // first PANOSE byte, the kind of family.
    symbols[qFromBigEndian<quint32>(symbols.constData() + entry + 8) + 32] = 5;

    const QTemporaryDir folder;
    const QString file = folder.filePath("font.ttf");
    for (const auto &[content, family] :
         {std::pair<QByteArray, QString>{renamed, "Otherer"}, {symbols, "Almarai"}, {"no font", "Almarai"}}) {
        replaceFile(file, content);
        EXPECT_EQ(BackgroundThread().run([file] { return fontFamily(file); }).result(), family);
    }
    EXPECT_EQ(fontFamily("/gone.ttf"), "Almarai");
    EXPECT_EQ(fontFamily(standardFont()), "Almarai");
}
