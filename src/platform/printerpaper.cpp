/*
 * Works out, in points, the paper for a page: its width, edges, first dot and a function that
 * picks a sheet. A page of infinite height looks for a roll first; without one, and for all other
 * pages, the sheet of the same size is taken, else the first. paperFor narrows a copy of the media
 * to what suits, and sheetFor later chooses from that copy.
 */
#include "platform/printers.h"
#include <algorithm>
#include <cmath>

constexpr double millimetre = 72 / 25.4;
constexpr double same = 1 * millimetre; // by which drivers differ about one paper

using Sheet = PrinterMedia::Sheet;

/// The one that lies in a receipt printer: the usual one, unless that is a large sheet because nobody has set up the driver.
static const Sheet *rollIn(const PrinterMedia &media, double width)
{
    constexpr double widest = 120 * millimetre, aboutAsWide = 20 * millimetre;
    if (media.sheets.first().size.width() <= widest)
        return &media.sheets.first();
    const Sheet *roll = nullptr;
    const auto strangeness = [width](const Sheet &sheet) { return std::abs(sheet.size.width() - width); };
    for (const Sheet &sheet : media.sheets) {
        const bool isCard = sheet.size.height() < 2.3 * sheet.size.width(); // or an envelope, of an office printer
        // For a width of 80 mm, a sheet of 72 x 200 mm will do: 200 is above 2.3 * 72 = 165.6, and
        // 8 mm off is within 20. Of equally near sheets the last wins.
        if (!isCard && strangeness(sheet) <= (roll ? strangeness(*roll) : aboutAsWide))
            roll = &sheet;
    }
    return roll;
}

static QMarginsF edgesOf(const Sheet &roll)
{
    constexpr double reserve = 1; // drivers cut off parts of a point
    double left = roll.edges.left(), right = roll.edges.right();
    // The widest head that fits counts. An 80 mm roll without edges is too narrow for 104, but 72
    // leaves 8, so right becomes 8 mm and left 4, before the reserve.
    if (left + right < 2 * millimetre) // who claims to reach both edges doesn't know how wide the print head is, nor where it begins
        for (const double head : {104 * millimetre, 72 * millimetre, 64 * millimetre, 48 * millimetre})
            if (const double beside = roll.size.width() - head; beside > -same) {
                right = std::max(beside, right);
                left = std::max(beside / 2, left);
                break;
            }
    return {left + reserve, roll.edges.top(), right + reserve, roll.edges.bottom()};
}

/// The lowest that is high enough, else the highest.
static QSizeF sheetFor(const QSizeF &page, const PrinterMedia &media)
{
    // A largest size means that sizes between the two limits can be had, so no listed sheet is
    // needed.
    if (!media.largest.isEmpty())
        return page.expandedTo(media.smallest).boundedTo(media.largest);
    // Relies on sheets that are sorted by height and not empty.
    const auto enough =
        std::find_if(media.sheets.begin(), media.sheets.end(), [&](const Sheet &sheet) { return sheet.size.height() >= page.height(); });
    return enough == media.sheets.end() ? media.sheets.last().size : enough->size;
}

PrinterPaper paperFor(const QSizeF &page, const PrinterMedia &media)
{
    PrinterPaper paper{page.width(), {}, [](const QSizeF &page) { return page; }, media.dotsPerInch};
    if (media.sheets.isEmpty())
        return paper;
    const auto isSame = [](double one, double other) { return std::abs(one - other) <= same; };
    PrinterMedia fit = media;
    if (const Sheet *roll = std::isinf(page.height()) ? rollIn(media, page.width()) : nullptr) {
        paper.width = roll->size.width();
        paper.edges = edgesOf(*roll);
        // The driver's own edges, without what edgesOf adds.
        paper.firstDot = {roll->edges.left(), roll->edges.top()};
        // The roll itself always stays, so the list can't become empty.
        fit.sheets.removeIf([&](const Sheet &sheet) { return !isSame(sheet.size.width(), paper.width); });
        if (paper.width > media.largest.width() + same)
            fit.largest = {};
    } else {
        const auto own = std::find_if(media.sheets.begin(), media.sheets.end(), [&](const Sheet &sheet) {
            return isSame(sheet.size.width(), page.width()) && isSame(sheet.size.height(), page.height());
        });
        const Sheet sheet = own == media.sheets.end() ? media.sheets.first() : *own;
        fit.sheets = {sheet};
        paper.firstDot = {sheet.edges.left(), sheet.edges.top()};
        // Without a largest size sheetFor keeps to the one listed sheet. An infinite height ends
        // here, too.
        if (own != media.sheets.end() || page.width() > media.largest.width() || page.height() > media.largest.height())
            fit.largest = {};
        // A page 148 mm wide on a sheet of 210 leaves 31 on each side, which swallows a side edge
        // of 5 mm.
        const double beside = fit.largest.isEmpty() ? std::max((sheet.size.width() - page.width()) / 2, 0.0) : 0;
        const QMarginsF edges(std::max(sheet.edges.left() - beside, 0.0), sheet.edges.top(), std::max(sheet.edges.right() - beside, 0.0),
                              sheet.edges.bottom());
        if (!edges.isNull())
            paper.edges = edges;
    }
    std::sort(fit.sheets.begin(), fit.sheets.end(),
              [](const Sheet &one, const Sheet &other) { return one.size.height() < other.size.height(); });
    // Holds its own copy, so it outlives the caller's media.
    paper.sheetFor = [fit](const QSizeF &page) { return sheetFor(page, fit); };
    return paper;
}
