#include "ui/pictureprovider.h"
#include "base/background.h"
#include "base/files.h"
#include "ui/assetimageprovider.h"
#include <QBuffer>
#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QImageReader>
#include <QPainter>
#include <QUrl>
#include <QtDebug>
#include <bit>

static constexpr int daysKept = 60;
static constexpr qint64 worthACopy = 100'000; ///< bytes; smaller files are read as fast as their copies

static QString s_copiesFolder; // set before there is a window

void PictureProvider::setCopiesFolder(const QString &folder)
{
    s_copiesFolder = folder;
    if (folder.isEmpty())
        return;
    runOn(*QThreadPool::globalInstance(), [folder] {
        const QDateTime oldest = QDateTime::currentDateTime().addDays(-daysKept);
        for (const QFileInfo &copy : QDir(folder).entryInfoList({QStringLiteral("*.copy")}, QDir::Files))
            if (copy.lastModified() < oldest)
                QFile::remove(copy.filePath());
    });
}

QImage readSmallPicture(const QString &path, int edge)
{
    QImageReader::setAllocationLimit(1024); // MB: photographs come in any size
    QImageReader reader(path);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    const QSize own = reader.size();
    if (own.isValid() && (std::max(own.width(), own.height()) > edge || reader.format().startsWith("svg")))
        reader.setScaledSize(own.scaled(edge, edge, Qt::KeepAspectRatio).expandedTo({1, 1}));
    return reader.read();
}

static QString copyOf(const QFileInfo &picture, int edge)
{
    const QString version =
        QStringLiteral("%1 %2 %3 %4").arg(picture.filePath()).arg(picture.lastModified().toMSecsSinceEpoch()).arg(picture.size()).arg(edge);
    return s_copiesFolder + u'/' + QString::fromLatin1(QCryptographicHash::hash(version.toUtf8(), QCryptographicHash::Sha1).toHex()) +
           QStringLiteral(".copy");
}

static void keepCopy(const QString &path, const QImage &image)
{
    QByteArray content;
    QBuffer buffer(&content);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, image.hasAlphaChannel() ? "PNG" : "JPG", image.hasAlphaChannel() ? -1 : 90);
    try {
        makeFolder(s_copiesFolder);
        replaceFile(path, content);
    } catch (const Failure &failure) { // the picture is there all the same
        qWarning("%s", failure.what());
    }
}

static QImage smallPicture(const QString &path, int edge)
{
    const QFileInfo picture(path);
    if (s_copiesFolder.isEmpty() || picture.size() < worthACopy)
        return readSmallPicture(path, edge);
    const QString copy = copyOf(picture, edge);
    QImage image = QFile::exists(copy) ? readSmallPicture(copy, edge) : QImage();
    if (image.isNull()) {
        image = readSmallPicture(path, edge);
        if (!image.isNull())
            keepCopy(copy, image);
    }
    return image;
}

/// Takes the corners off, as the sheets have it that a picture lies on.
static QImage rounded(const QImage &picture)
{
    QImage image(picture.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(picture);
    const double radius = std::min(picture.width(), picture.height()) / 16.0;
    painter.drawRoundedRect(image.rect(), radius, radius);
    return image;
}

QImage PictureProvider::requestImage(const QString &id, QSize *size, const QSize &requestedSize)
{
    const qsizetype end = id.lastIndexOf(u'#');
    // Few sizes, so that a window that changes its width a little finds its copies again.
    const int edge = int(std::bit_ceil(unsigned(std::clamp(std::max(requestedSize.width(), requestedSize.height()), 64, 2048))));
    QImage image = smallPicture(QUrl::fromPercentEncoding(id.left(end).toUtf8()), edge);
    if (image.isNull())
        image = AssetImageProvider().requestImage(QStringLiteral("icons/regular/image-broken.svg") + id.sliced(end < 0 ? id.size() : end),
                                                  size, {edge, edge});
    else
        image = rounded(image);
    if (size)
        *size = image.size();
    return image;
}
