#pragma once
#include <QQuickImageProvider>

/// Small copies of the shop's pictures for QML, as `Picture.qml` asks for them: made beside the interface, and kept in a folder
/// for the next time. In place of a picture that can't be read stands a sign.
class PictureProvider : public QQuickImageProvider
{
public:
    PictureProvider() : QQuickImageProvider(Image, ForceAsynchronousImageLoading) {}
    /// `id` is a path and, behind a #, the colour of the sign.
    QImage requestImage(const QString &id, QSize *size, const QSize &requestedSize) override;

    /// Where copies are kept; nowhere at first. Copies that are months old are deleted.
    static void setCopiesFolder(const QString &folder);
};

/// A picture that fits into a square, upright and no larger than it is. Null when the file holds none.
QImage readSmallPicture(const QString &path, int edge);
