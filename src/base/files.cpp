#include "base/files.h"
#include "base/background.h"
#include <QDateTime>
#include <QDir>
#include <QSaveFile>
#include <QStorageInfo>

Failure pathFailure(const char *key, const QString &path, const QString &reason)
{
    const QString place = QStringLiteral(": \u2068%1\u2069").arg(path);
    return Failure({Failure::key(QString::fromLatin1(key)), Failure::fixed(reason.isEmpty() ? place : QStringLiteral("%1 (%2)").arg(place, reason))});
}

/// Not every system names a full disk as the reason.
static void checkSpace(const QString &path, qint64 size)
{
    const QStorageInfo disk(QFileInfo(path).path());
    if (disk.isValid() && disk.bytesAvailable() < size)
        throw Failure(QStringLiteral("disk full"));
}

QByteArray readFile(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw pathFailure("file cannot be read", path, file.errorString());
    const QByteArray content = file.readAll();
    if (file.error() != QFileDevice::NoError)
        throw pathFailure("file cannot be read", path, file.errorString());
    return content;
}

void replaceFile(const QString &path, const QByteArray &content)
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.commit()) {
        checkSpace(path, content.size());
        throw pathFailure("file cannot be written", path, file.errorString());
    }
}

void copyFile(const QString &source, const QString &target)
{
    QFile file(source);
    if (!file.copy(target)) {
        checkSpace(target, file.size());
        throw pathFailure("file cannot be copied", source, file.errorString());
    }
}

bool isExistingFolder(const QString &path) { return !path.trimmed().isEmpty() && QFileInfo(path).isDir(); }

QFuture<bool> folderExists(const QString &path)
{
    return runOn(*QThreadPool::globalInstance(), [path] { return isExistingFolder(path); });
}

void makeFolder(const QString &path)
{
    if (!QDir().mkpath(path))
        throw pathFailure("folder cannot be made", path);
}

qint64 freeTimeNumber(const std::function<bool(qint64)> &isTaken)
{
    qint64 number = QDateTime::currentMSecsSinceEpoch();
    while (isTaken(number))
        ++number;
    return number;
}
