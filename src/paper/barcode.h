#pragma once
#include "paper/block.h"
#include <QStringList>

namespace paper {

/// In the order in which they are offered; settings store the position.
enum class Barcode {
    Itf16,
    Itf14,
    Ean13,
    Ean8,
    Ean5,
    Ean2,
    Isbn,
    Code39,
    Code93,
    UpcA,
    UpcE,
    Code128,
    Gs128,
    Telepen,
    QrCode,
    Codabar,
    Pdf417,
    DataMatrix,
    Aztec,
    Rm4scc,
    Postnet,
    Itf
};
const QStringList &barcodeNames();
bool isArea(Barcode kind); ///< made of squares, not of bars

/// Black on white in whole dots, as wide as fits. Bars are `height` high; what is made of squares takes the height that is left
/// on the page. No block when the kind can't hold the code. Where the paper is too small for it, `otherwise` stands there.
Block barcode(Barcode kind, const QString &code, double height, const Block &otherwise = {});

}
