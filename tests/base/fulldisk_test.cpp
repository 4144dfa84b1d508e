/*
 * Simulates a full disk with a file size limit of zero, and checks that a failed replacement keeps
 * the old content and leaves no other file behind.
 */
#include "base/failure.h"
#include "base/files.h"
#include <QTemporaryDir>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

TEST(Files, AFullDiskLeavesTheOldFile)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("settings.json");
    replaceFile(path, "old");

    // Left at its default, this signal would end the process instead of letting the write fail.
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit none{0, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    EXPECT_THROW(replaceFile(path, "new"), Failure);
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, before);

    EXPECT_EQ(readFile(path), "old");
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("settings.json"));
}
