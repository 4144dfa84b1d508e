#include "ui/assetimageprovider.h"
#include "base/assetbundle.h"
#include <QPainter>
#include <QSvgRenderer>
#include <QtDebug>

/// The size that fits what was asked for; 0 leaves a side free.
static QSize fitted(const QSize &own, const QSize &requested)
{
    const QSize room(requested.width() > 0 ? requested.width() : INT_MAX, requested.height() > 0 ? requested.height() : INT_MAX);
    return requested.width() > 0 || requested.height() > 0 ? own.scaled(room, Qt::KeepAspectRatio) : own;
}

/// Drawn by hand, because Qt's own way loads the plug-ins of all picture formats first, which costs a fifth of the start.
static QImage drawSvg(const QByteArray &data, double scale, const QSize &requestedSize, const QColor &tint)
{
    QSvgRenderer svg(data);
    QImage image(fitted(svg.defaultSize() * scale, requestedSize), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    svg.render(&painter);
    if (tint.isValid()) {
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(image.rect(), tint);
    }
    return image;
}

QImage AssetImageProvider::requestImage(const QString &id, QSize *size, const QSize &requestedSize)
{
    try {
        const qsizetype end = id.indexOf(u'#'); // -1 without a colour
        const QString path = id.left(end).section(u'@', 0, 0), scale = id.left(end).section(u'@', 1);
        const QByteArray data = AssetBundle::load(path);
        QImage image;
        if (path.endsWith(QLatin1String(".svg"))) {
            image = drawSvg(data, scale.isEmpty() ? 1 : scale.toDouble(), requestedSize,
                            end < 0 ? QColor() : QColor(QStringView(id).sliced(end)));
        } else {
            image = QImage::fromData(data);
            image = image.scaled(fitted(image.size(), requestedSize), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        }
        if (size)
            *size = image.size();
        return image;
    } catch (const std::exception &error) {
        qWarning("%s", error.what());
        return {};
    }
}
