#include "ui/assetimageprovider.h"
#include "base/assetbundle.h"
#include <QBuffer>
#include <QImageReader>
#include <QtDebug>

QImage AssetImageProvider::requestImage(const QString &id, QSize *size, const QSize &requestedSize)
{
    try {
        QByteArray data = AssetBundle::load(id);
        QBuffer buffer(&data);
        QImageReader reader(&buffer);
        const QSize own = reader.size();
        if (requestedSize.width() > 0 && requestedSize.height() > 0)
            reader.setScaledSize(own.scaled(requestedSize, Qt::KeepAspectRatio));
        else if (requestedSize.width() > 0 || requestedSize.height() > 0)
            reader.setScaledSize(requestedSize.width() > 0 ? own * requestedSize.width() / own.width() : own * requestedSize.height() / own.height());
        const QImage image = reader.read();
        if (size)
            *size = image.size();
        return image;
    } catch (const std::exception &error) {
        qWarning("%s", error.what());
        return {};
    }
}
