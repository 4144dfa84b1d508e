#include "base/fontfiles.h"
#include "platform/folders.h"
#include <QDirIterator>
#include <QRawFont>

static QString nameOf(const QString &path) { return path.sliced(path.lastIndexOf(u'/') + 1); }

QStringList fontFiles()
{
    QStringList files;
    for (const QString &folder : fontFolders())
        for (QDirIterator found(folder, QDir::Files, QDirIterator::Subdirectories | QDirIterator::FollowSymlinks); found.hasNext();)
            if (const QString file = found.next(); file.endsWith(QLatin1String(".ttf")) || file.endsWith(QLatin1String(".otf")))
                files.append(file);
    std::sort(files.begin(), files.end(),
              [](const QString &a, const QString &b) { return nameOf(a).compare(nameOf(b), Qt::CaseInsensitive) < 0; });
    files.append(standardFont());
    return files;
}

QString fontFamily(const QString &file)
{
    if (file == standardFont())
        return ownFontFamily();
    const QRawFont font(file, 16);
    constexpr int kindAt = 32; // in its table of metrics
    constexpr char symbols = 5;
    const bool readable = font.isValid() && font.fontTable("OS/2").mid(kindAt, 1) != QByteArray(1, symbols);
    return readable ? font.familyName() : ownFontFamily();
}
