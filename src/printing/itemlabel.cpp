/*
 * Lays out an item's label as one centred column of shop name, item name, price and barcode, as
 * the settings choose. The parts are built and measured again at a smaller font factor until they
 * fit on one page. A code that can't be drawn as a barcode leaves a red message in its place.
 */
#include "printing/itemlabel.h"
#include "base/translator.h"
#include "paper/barcode.h"

using namespace paper;

static Barcode barcodeOf(const ItemLabelSettings &settings)
{
    const int index = settings.barcodeTypeIndex.value_or(-1);
    // A missing index counts as -1 and, like one beyond the names, ends at EAN-13.
    return index >= 0 && index < barcodeNames().size() ? Barcode(index) : Barcode::Ean13;
}

static Block priceLine(const ItemPrice &price, const Settings &shop)
{
    const double net = priceAfterDiscount(price.value, price.discount);
    const QString list = price.price.name.isEmpty() ? QString() : qtTrId(price.price.name.toUtf8().constData());
    // A price of 10 that a discount brings to 8 reads 8, then 10 struck through in red. Without a
    // discount this stays empty, and its gap goes, too.
    const Block before =
        net == price.value ? Block()
                           : text(shortestDecimal(price.value), {.size = 7, .isBold = true, .colour = Qt::red, .line = TextStyle::Through});
    return row({list.isEmpty() ? Block() : Block(labelled(list)), gap(4), shortestDecimal(toAmount(net)), gap(4), before,
                before ? gap(4) : Block(), shop.currencySymbol},
               Arrange::Centre);
}

static Block codeBlock(const QString &code, Barcode kind, double height)
{
    const TextStyle problem{.colour = Qt::red, .maxLines = 3};
    // An empty block means that the code doesn't suit this kind, which leads to the message below.
    if (const Block bars = barcode(kind, code, height, text(qtTrId("barcode too long for label"), problem)))
        return isArea(kind) ? bars : column({bars, text(code, {.size = 6})});
    return text(Translator::filled(qtTrId("invalid code for barcode type"),
                                   {{QStringLiteral("code"), code}, {QStringLiteral("type"), barcodeNames()[int(kind)]}}),
                problem);
}

Printout itemLabel(const LabelContent &content, const ItemLabelSettings &settings, const PaperFrame &frame)
{
    constexpr double millimetre = 72 / 25.4;
    const QString title = qtTrId("Item Label");
    Printout label{.title = content.name.isEmpty() ? title : QStringLiteral("%1 (%2)").arg(title, content.name)};
    label.paper = {.size = QSizeF(std::max(settings.paperWidth, 5.0), std::max(settings.paperHeight, 5.0)) * millimetre,
                   .margins = QMarginsF(settings.padLeft, settings.padTop, settings.padRight, settings.padBottom) * millimetre,
                   .fontSize = 8,
                   .isThermal = true};
    constexpr double smallest = 0.3;
    // The factor is a reference into the label's paper, so each step changes what forEachPage
    // measures.
    for (double &factor = label.paper.fontFactor;; factor -= 0.1) {
        std::vector<Block> parts;
        if (const Block shop = text(frame.shopName(), {.maxLines = 1}); settings.withCompany && shop)
            parts.push_back(column({shop, divider({.height = 1, .thickness = 0.1, .colour = Qt::black})}));
        if (settings.withName)
            parts.push_back(text(content.name, {.maxLines = 2}));
        if (settings.withPrice && content.price)
            parts.push_back(priceLine(*content.price, frame.settings));
        // The height of the bars has to shrink along with the text: 15 at a factor of 1, 7.5 at
        // 0.5.
        if (settings.withBarcode && !content.code.isEmpty())
            parts.push_back(codeBlock(content.code, barcodeOf(settings), 15 * factor));
        std::vector<Block> spread;
        for (const Block &part : parts)
            spread.insert(spread.end(), {stretch(), part, stretch()});
        label.body = column(std::move(spread), {.align = Align::Centre});
        int pages = 0;
        forEachPage(label, [&](const Page &) { ++pages; });
        // The lower bound ends the loop whatever the page count is.
        if (pages <= 1 || factor <= smallest)
            return label;
    }
}
