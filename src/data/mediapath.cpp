#include "data/mediapath.h"
#include "base/files.h"
#include <QDir>

static bool staysAsItIs(const QString &path)
{
    return path.isEmpty() || path.startsWith(QLatin1String("http"));
}

QString toStoredMediaPath(const QString &path, const QString &dataFolder)
{
    if (staysAsItIs(path))
        return path;
    const QString clean = QDir::fromNativeSeparators(path);
    const QString folder = QDir::fromNativeSeparators(dataFolder) + u'/';
    return folder.size() > 1 && clean.startsWith(folder) ? clean.sliced(folder.size()) : path;
}

QString resolveMediaUri(const QString &stored, const QString &dataFolder)
{
    return staysAsItIs(stored) || QDir::isAbsolutePath(stored) ? stored : QDir(dataFolder).filePath(stored);
}

QString savePictureToPosFolder(const QString &pickedFile, const QString &picturesFolder)
{
    const QString extension = QFileInfo(pickedFile).suffix();
    const auto pathOf = [&](qint64 number) { return QStringLiteral("%1/%2.%3").arg(picturesFolder, QString::number(number), extension); };
    const QString target = pathOf(freeTimeNumber([&](qint64 number) { return QFile::exists(pathOf(number)); }));
    makeFolder(picturesFolder); // a shop of an older version may lack it
    copyFile(pickedFile, target);
    return target;
}

bool isPictureName(const QString &path)
{
    static const QStringList extensions{QStringLiteral("png"), QStringLiteral("jpg"), QStringLiteral("jpeg"), QStringLiteral("svg"), QStringLiteral("webp")};
    return extensions.contains(QFileInfo(path).suffix().toLower());
}

void deletePicture(const QString &path, const QString &picturesFolder)
{
    const QFileInfo picture(path);
    const QString folder = picture.canonicalPath(); // empty when there is none
    if (folder.isEmpty() || folder != QFileInfo(picturesFolder).canonicalFilePath() || !isPictureName(path))
        return;
    if (picture.exists() && !QFile::remove(path))
        qWarning("%s cannot be deleted", qPrintable(path));
}
