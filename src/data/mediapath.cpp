#include "data/mediapath.h"
#include "base/files.h"
#include "platform/files.h"
#include <QBuffer>
#include <QDir>
#include <QImageReader>

/// Of the shop's own pictures.
static const QStringList &pictureFormats()
{
    static const QStringList formats{QStringLiteral("png"), QStringLiteral("jpg"), QStringLiteral("jpeg"), QStringLiteral("svg"),
                                     QStringLiteral("webp")};
    return formats;
}

static bool staysAsItIs(const QString &path) { return path.isEmpty() || path.startsWith(QLatin1String("http")); }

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

static constexpr int largestSide = 1600;
static constexpr qint64 largestFile = 1'000'000;

/// The content of a picture's file, and in which format it is. Nothing when the picked one can be taken as it is.
struct StoredPicture
{
    QByteArray content;
    QString format;
};

static StoredPicture readPicture(const QString &path)
{
    QImageReader reader(path);
    reader.setDecideFormatFromContent(true); // files are often named wrongly
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    const QString format = QString::fromLatin1(reader.format());
    const bool isTooLarge = std::max(size.width(), size.height()) > largestSide;
    if (isTooLarge)
        reader.setScaledSize(size.scaled(largestSide, largestSide, Qt::KeepAspectRatio));
    const QImage image = reader.read();
    if (image.isNull()) {
        if (QFile file(path); !file.open(QIODevice::ReadOnly)) // another program has it
            throw pathFailure("file cannot be read", path, file.errorString());
        throw pathFailure("picture unreadable", path);
    }
    const bool isDrawing = format == QLatin1String("svg"); // has no size of its own
    if (pictureFormats().contains(format) && (!isTooLarge || isDrawing) && QFileInfo(path).size() <= largestFile)
        return {{}, format};

    StoredPicture stored{{}, image.hasAlphaChannel() ? QStringLiteral("png") : QStringLiteral("jpg")};
    QBuffer buffer(&stored.content);
    if (!image.save(&buffer, stored.format.toLatin1().constData(), stored.format == QLatin1String("jpg") ? 90 : -1))
        throw pathFailure("picture unreadable", path);
    return stored;
}

QString savePictureToPosFolder(const QString &pickedFile, const QString &picturesFolder)
{
    const auto [content, extension] = readPicture(pickedFile);
    const auto pathOf = [&](qint64 number) { return QStringLiteral("%1/%2.%3").arg(picturesFolder, QString::number(number), extension); };
    const QString target = pathOf(freeTimeNumber([&](qint64 number) { return QFile::exists(pathOf(number)); }));
    makeFolder(picturesFolder); // a shop of an older version may lack it
    if (content.isEmpty()) {
        copyFile(pickedFile, target);
        syncFile(target); // the record that names it outlives a power cut
    } else {
        replaceFile(target, content);
    }
    return target;
}

void demandPicture(const QString &pickedFile) { readPicture(pickedFile); }

bool isPictureName(const QString &path) { return pictureFormats().contains(QFileInfo(path).suffix().toLower()); }

void deletePicture(const QString &path, const QString &picturesFolder)
{
    const QFileInfo picture(path);
    const QString folder = picture.canonicalPath(); // empty when there is none
    if (folder.isEmpty() || folder != QFileInfo(picturesFolder).canonicalFilePath() || !isPictureName(path))
        return;
    if (!removeFile(path))
        qWarning("%s cannot be deleted", qUtf8Printable(path));
}
