#pragma once
#include "base/failure.h"
#include "paper/block.h"
#include <QImage>
#include <QMarginsF>
#include <QSizeF>

class QIODevice;
class QPagedPaintDevice;

namespace paper {

/// What is printed on, and how texts look there unless their blocks say otherwise. Lengths are points.
struct Paper
{
    QSizeF size;
    QMarginsF margins;
    QMarginsF edges; ///< that printers don't reach: margins are never smaller
    double fontSize = 12;
    bool isBold = false;
    double fontFactor = 1;
    QString fontFamily;                           ///< none: the program's own
    bool isThermal = false;                       ///< black dots
    std::optional<Qt::LayoutDirection> direction; ///< none: that of the program's language
    double dotsPerInch = 203;                     ///< of a thermal printer
    QPointF firstDot;                             ///< of the printer, on its sheet
    /// What the printer has for a page of this size, and at most for an endless one. None: any size is fine.
    std::function<QSizeF(const QSizeF &page)> sheetFor;

    bool isRoll() const;                     ///< has no height of its own: each page is as high as what stands on it
    double highest() const;                  ///< that a page can be
    double dotsOn(double dotsPerInch) const; ///< of what it is painted on, as the eye sees them
    bool isRightToLeft() const;

    static Paper a4();
    static Paper a5();
    static Paper roll(); ///< 75 mm wide
};

/// Everything that comes out of the printer for one thing: `body` runs over as many pages as it needs.
struct Printout
{
    QString title; ///< of the file, and of the job in the printer's queue
    Paper paper;
    Block body;
    std::function<Block(int page)> header;            ///< pages count from 1
    std::function<Block(int page, int pages)> footer; ///< equally high on all pages of a sheet
};

/// A page that is laid out.
class Page
{
public:
    Page(const Paper &paper, QSizeF size, std::function<void(class Canvas &)> ink) : m_paper(paper), m_size(size), m_ink(std::move(ink)) {}

    QSizeF size() const { return m_size; }
    /// At the top of a sheet, in its middle. Where the sheet is too small the page gets smaller. The painter's unit is the point.
    void paintOn(const QSizeF &sheet, QPainter &painter, double dotsPerInch) const;
    QImage picture(double dotsPerInch) const;
    QString text() const; ///< what a reader finds on it, line by line

private:
    void paint(QPainter &painter, double dotsPerInch) const;

    Paper m_paper;
    QSizeF m_size;
    std::function<void(Canvas &)> m_ink;
};

class PageLimitExceeded : public Failure
{
public:
    explicit PageLimitExceeded(int limit);
    const int limit;
};
constexpr int pageLimit = 1000, previewPageLimit = 50;

/// Hands over the pages one after the other. Memory grows with a page, not with their number.
void forEachPage(const Printout &printout, const std::function<void(const Page &)> &use, int limit = pageLimit);

/// The device is a printer or a PDF writer that nothing paints on yet. False when it refused the pages.
bool print(const Printout &printout, QPagedPaintDevice &device);
void writePdf(const Printout &printout, QIODevice &file);

}
