#pragma once
#include <QImage>
#include <QPainter>
#include <zbar.h>

/// What a scanner reads from something that a thermal printer has printed.
inline QString scanned(const QImage &printed)
{
    const QImage dots = printed.convertToFormat(QImage::Format_Mono, Qt::MonoOnly | Qt::ThresholdDither);
    QImage seen((dots.size() + QSize(40, 40)) * 2, QImage::Format_Grayscale8);
    seen.fill(Qt::white);
    QPainter(&seen).drawImage(QRect(QPoint(40, 40), dots.size() * 2), dots);
    QByteArray bytes;
    for (int y = 0; y < seen.height(); ++y)
        bytes.append(reinterpret_cast<const char *>(seen.constScanLine(y)), seen.width());
    zbar::ImageScanner scanner;
    scanner.set_config(zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 1);
    zbar::Image image(seen.width(), seen.height(), "Y800", bytes.constData(), bytes.size());
    scanner.scan(image);
    for (auto symbol = image.symbol_begin(); symbol != image.symbol_end(); ++symbol)
        return QString::fromStdString(symbol->get_data());
    return {};
}
