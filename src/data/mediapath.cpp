#include "data/mediapath.h"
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
