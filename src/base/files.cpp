#include "base/files.h"
#include "base/background.h"
#include "platform/files.h"
#include <QDateTime>
#include <QDir>
#include <QRegularExpression>
#include <QSaveFile>
#include <QStorageInfo>

Failure pathFailure(const char *key, const QString &path, const QString &reason)
{
    return Failure({Failure::key(QString::fromLatin1(key)),
                    Failure::fixed(QStringLiteral(": \u2068%1\u2069").arg(QDir::toNativeSeparators(path))), Failure::logged(reason)});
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
    QString problem;
    const bool isReplaced = insist([&] {
        QSaveFile file(path);
        // A commit doesn't notice that its last piece found no room: the old file would be gone for an empty one.
        const bool isWritten = file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush() && file.commit();
        problem = file.errorString();
        return isWritten;
    });
    if (!isReplaced) {
        checkSpace(path, content.size());
        throw pathFailure("file cannot be written", path, problem);
    }
}

void copyFile(const QString &source, const QString &target)
{
    QFile file(source);
    if (!file.copy(target)) {
        checkSpace(target, file.size());
        throw pathFailure("file cannot be copied", source, file.errorString());
    }
    QFile::setPermissions(target, QFile::permissions(target) | QFile::WriteOwner); // Windows deletes no protected file
}

bool removeFile(const QString &path)
{
    return insist([&] { return QFile::remove(path) || !QFile::exists(path); });
}

QString safeFileName(const QString &title)
{
    static const QRegularExpression forbidden(QStringLiteral(R"([\\/:*?"<>|\x00-\x1f])")), ends(QStringLiteral(R"(^[. ]+|[. ]+$)"));
    static const QRegularExpression device(QStringLiteral(R"(^(con|prn|aux|nul|com\d|lpt\d)(\.|$))"),
                                           QRegularExpression::CaseInsensitiveOption);
    constexpr int longest = 120;
    const QString name = QString(title).replace(forbidden, QStringLiteral("_")).left(longest).remove(ends);
    return name.isEmpty() || device.match(name).hasMatch() ? u'_' + name : name;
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
