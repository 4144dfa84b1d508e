#pragma once
#include <QQuickImageProvider>

/// Pictures of the asset bundle for QML: "image://asset/icons/regular/plus.svg". Vector pictures are drawn at the size
/// that the `sourceSize` asks for, and in one colour when one follows: "…/plus.svg#1f5aa6". A `BorderImage` can't ask, and takes what it
/// gets for a picture at the screen's scale: it names that, "…/shadow.svg@1.25".
class AssetImageProvider : public QQuickImageProvider
{
public:
    AssetImageProvider() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString &id, QSize *size, const QSize &requestedSize) override;
};
