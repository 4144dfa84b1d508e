/*
 * Checks that titles become valid file names, that replacing and removing a file outlast another
 * reader, and that the copy of a read-only file can be deleted.
 */
#include "base/files.h"
#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <thread>

TEST(Files, ATitleNamesAFileOnEverySystem)
{
    // In "../Bill: 5" the leading dots go, and slash and colon become underscores: "_Bill_ 5".
    // Windows reserves device names such as con and LPT1 even before an extension, so they get an
    // underscore in front; Console only begins like one.
    const std::pair<const char *, const char *> names[] = {
        {"فاتورة مبيعات - 2026", "فاتورة مبيعات - 2026"},
        {"../Bill: 5", "_Bill_ 5"},
        {R"(C:\Users|"A" <b>?*)", "C__Users__A_ _b___"},
        {"two\nlines\t", "two_lines_"},
        {"Tea & Co. ", "Tea & Co"},
        {"con", "_con"},
        {"LPT1.pdf", "_LPT1.pdf"},
        {"Console", "Console"},
        {" .. ", "_"},
    };
    for (const auto &[title, name] : names)
        EXPECT_EQ(safeFileName(title), name) << title;
}

TEST(Files, WaitWhileAnotherProgramLooksIntoThem)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("shop/settings.json");
    makeFolder(folder.filePath("shop"));
    replaceFile(path, "old");
    // Runs the work while the file is open, which on Windows can block replacing and deleting. The
    // thread closes it after 300 ms and is joined before `scanned` is destroyed, because it is
    // declared later.
    const auto whileOpen = [&](const auto &work) {
        QFile scanned(path);
        ASSERT_TRUE(scanned.open(QIODevice::ReadOnly));
        std::jthread scanner([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
            scanned.close();
        });
        work();
    };
    whileOpen([&] { EXPECT_NO_THROW(replaceFile(path, "new")); });
    EXPECT_EQ(readFile(path), "new");
    whileOpen([&] { EXPECT_TRUE(removeFile(path)); });
    EXPECT_FALSE(QFile::exists(path));
}

TEST(Files, TheCopyOfAProtectedFileCanBeDeleted)
{
    const QTemporaryDir folder;
    const QString original = folder.filePath("a.png"), copy = folder.filePath("b.png");
    replaceFile(original, "a picture from a disc");
    // QFile's copy takes over permissions, and Windows refuses to delete a read-only file.
    QFile::setPermissions(original, QFile::ReadOwner);
    copyFile(original, copy);
    EXPECT_TRUE(QFileInfo(copy).isWritable());
    EXPECT_TRUE(removeFile(copy));
}
