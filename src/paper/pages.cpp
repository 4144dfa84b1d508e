#include "paper/pages.h"
#include "base/fontfiles.h"
#include "paper/element.h"
#include <QGuiApplication>
#include <QIODevice>
#include <QPageSize>
#include <QPaintEngine>
#include <QPdfWriter>

namespace paper {

constexpr double pointsPerInch = 72, millimetre = pointsPerInch / 25.4;

bool Paper::isRoll() const { return size.height() == endless; }
double Paper::highest() const { return isRoll() && sheetFor ? sheetFor(size).height() : size.height(); }
bool Paper::isRightToLeft() const { return direction.value_or(QGuiApplication::layoutDirection()) == Qt::RightToLeft; }

static Paper sheet(double width, double height)
{
    constexpr double margin = 20 * millimetre;
    constexpr double edge = 5 * millimetre;
    return {.size = QSizeF(width, height) * millimetre, .margins = {margin, margin, margin, margin}, .edges = {edge, edge, edge, edge}};
}
Paper Paper::a4() { return sheet(210, 297); }
Paper Paper::a5() { return sheet(148, 210); }
Paper Paper::roll()
{
    constexpr double edge = 2 * millimetre; // what receipt printers print is 72 mm wide
    return {.size = {75 * millimetre, endless}, .edges = {edge, 0, edge, 0}, .fontSize = 8, .isBold = true, .isThermal = true};
}

double Paper::dotsOn(double dotsPerInch) const { return isThermal ? std::min(dotsPerInch, this->dotsPerInch) : dotsPerInch; }

void Page::paint(QPainter &painter, double dotsPerInch) const
{
    Canvas canvas(painter, pointsPerInch / dotsPerInch, m_paper.isThermal);
    m_ink(canvas);
}

void Page::paintOn(const QSizeF &sheet, QPainter &painter, double dotsPerInch) const
{
    constexpr double rounding = 1 * millimetre;
    const bool fits = m_size.width() <= sheet.width() + rounding && m_size.height() <= sheet.height() + rounding;
    const QPointF first = m_paper.firstDot;
    const double scale =
        fits ? 1 : std::min((sheet.width() - 2 * first.x()) / m_size.width(), (sheet.height() - 2 * first.y()) / m_size.height());
    const double dots = m_paper.dotsOn(dotsPerInch), dot = pointsPerInch / dots;
    const double beside = std::max((sheet.width() - m_size.width() * scale) / 2, 0.0);
    painter.translate(std::floor(beside / dot) * dot + std::fmod(first.x(), dot), fits ? std::fmod(first.y(), dot) : first.y());
    painter.scale(scale, scale);
    paint(painter, dots * scale);
}

QImage Page::picture(double dotsPerInch) const
{
    const double scale = dotsPerInch / pointsPerInch;
    QImage picture((m_size * scale).toSize().expandedTo({1, 1}), QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
    painter.scale(scale, scale);
    paint(painter, m_paper.dotsOn(dotsPerInch));
    return picture;
}

QString Page::text() const
{
    QString words;
    QImage nothing(1, 1, QImage::Format_RGB32);
    QPainter painter(&nothing);
    Canvas canvas(painter, 1, m_paper.isThermal);
    canvas.noteInto(words);
    m_ink(canvas);
    return words;
}

PageLimitExceeded::PageLimitExceeded(int limit)
    : Failure({key(QStringLiteral("Report exceeded ")), fixed(QString::number(limit)), key(QStringLiteral(" pages"))}), limit(limit)
{}

static QMarginsF largestOf(const QMarginsF &one, const QMarginsF &other)
{
    return {std::max(one.left(), other.left()), std::max(one.top(), other.top()), std::max(one.right(), other.right()),
            std::max(one.bottom(), other.bottom())};
}

/// The printout on its way over the pages.
class PageFlow
{
public:
    explicit PageFlow(const Printout &printout)
        : m_printout(printout), m_paper(printout.paper), m_margins(largestOf(m_paper.margins, m_paper.edges))
    {
        constexpr double finest = 720;
        m_style = {.family = m_paper.fontFamily.isEmpty() ? ownFontFamily() : m_paper.fontFamily,
                   .size = m_paper.fontSize,
                   .isBold = m_paper.isBold,
                   .fontFactor = m_paper.fontFactor,
                   .isRightToLeft = m_paper.isRightToLeft(),
                   .dot = pointsPerInch / m_paper.dotsOn(finest),
                   .margin = std::min(m_margins.left(), m_margins.right())};
        m_width = m_paper.size.width() - m_margins.left() - m_margins.right();
        m_height = m_paper.highest() - m_margins.top() - m_margins.bottom();
        m_body = column({printout.body})->flow(m_width, m_style);
    }

    struct Content
    {
        Part header, body;
        int number;
    };
    std::optional<Content> next()
    {
        if (m_page > 0 && m_body->isAtEnd())
            return {};
        ++m_page;
        Content page{m_printout.header ? whole(m_printout.header(m_page)) : Part(), {}, m_page};
        constexpr int manyPages = 1000;
        const double footer = m_printout.footer && m_height < endless ? whole(m_printout.footer(m_page, manyPages)).height : 0;
        if (std::optional<Part> body =
                m_body->isAtEnd() ? std::nullopt : m_body->next(std::max(m_height - page.header.height - footer, 1.0), true))
            page.body = std::move(*body);
        return page;
    }

    Page finished(Content content, int pages) const
    {
        const double left = m_margins.left(), top = m_margins.top();
        const Part footer = m_printout.footer ? whole(m_printout.footer(content.number, pages)) : Part();
        const double bodyAt = top + content.header.height;
        const double footerAt =
            m_paper.isRoll() ? bodyAt + content.body.height : m_paper.size.height() - m_margins.bottom() - footer.height;
        // Files and printers round their pages to points, which must not cost a receipt its last line.
        const double height = m_paper.isRoll() ? std::min(std::ceil(footerAt + footer.height + m_margins.bottom()), m_paper.highest())
                                               : m_paper.size.height();
        return Page(m_paper, {m_paper.size.width(), std::max(height, 1.0)}, [=, content = std::move(content)](Canvas &canvas) {
            content.header.paint(canvas, {left, top});
            content.body.paint(canvas, {left, bodyAt});
            footer.paint(canvas, {left, footerAt});
        });
    }

private:
    Part whole(const Block &block) const
    {
        const std::unique_ptr<Flow> flow = block ? block->flow(m_width, m_style) : nullptr;
        return flow && !flow->isAtEnd() ? *flow->next(endless, true) : Part();
    }

    const Printout &m_printout;
    const Paper &m_paper;
    const QMarginsF m_margins;
    Style m_style;
    double m_width, m_height;
    std::unique_ptr<Flow> m_body;
    int m_page = 0;
};

void forEachPage(const Printout &printout, const std::function<void(const Page &)> &use, int limit)
{
    // Footers say how many pages there are. Most printouts are short: they are kept until that is known.
    constexpr size_t keptPages = 8;
    std::vector<PageFlow::Content> kept;
    int pages = 0;
    PageFlow counting(printout);
    while (std::optional<PageFlow::Content> page = counting.next()) {
        if (++pages > limit)
            throw PageLimitExceeded(limit);
        if (kept.size() < keptPages)
            kept.push_back(std::move(*page));
    }
    if (size_t(pages) == kept.size()) {
        for (PageFlow::Content &page : kept)
            use(counting.finished(std::move(page), pages));
        return;
    }
    kept.clear();
    PageFlow flow(printout);
    while (std::optional<PageFlow::Content> page = flow.next())
        use(flow.finished(std::move(*page), pages));
}

/// What a thermal printer burns, from the top of its sheet to the page's end.
static QImage dotsOf(const Page &page, const QSizeF &sheet, double dotsPerInch)
{
    const double scale = dotsPerInch / pointsPerInch;
    QImage dots((sheet.boundedTo({sheet.width(), page.size().height()}) * scale).toSize().expandedTo({1, 1}), QImage::Format_RGB32);
    dots.fill(Qt::white);
    QPainter painter(&dots);
    painter.scale(scale, scale);
    page.paintOn(sheet, painter, dotsPerInch);
    painter.resetTransform();
    painter.setCompositionMode(QPainter::CompositionMode_Multiply); // darker, else thin strokes are lost
    painter.drawImage(0, 0, dots.copy());
    painter.end();
    return dots.convertToFormat(QImage::Format_Mono, Qt::ThresholdDither);
}

bool print(const Printout &printout, QPagedPaintDevice &device)
{
    QPainter painter;
    bool isWell = true;
    QSizeF size;
    forEachPage(printout, [&](const Page &page) {
        if (!isWell)
            return;
        const QSizeF sheet = printout.paper.sheetFor ? printout.paper.sheetFor(page.size()) : page.size();
        const QPageLayout layout(QPageSize(sheet, QPageSize::Point, {}, QPageSize::ExactMatch), QPageLayout::Portrait, {});
        const bool isAnotherSize = std::exchange(size, sheet) != sheet;
        if (isAnotherSize && !device.setPageLayout(layout) && painter.isActive()) {
            isWell = painter.end(); // a printer keeps its paper until the job is done
            device.setPageLayout(layout);
        }
        isWell = isWell && (painter.isActive() ? device.newPage() : painter.begin(&device));
        if (!isWell)
            return;
        const double dotsPerInch = device.logicalDpiX();
        constexpr double coarse = 400; // drivers make uneven letters of so few dots
        if (printout.paper.isThermal && dotsPerInch < coarse && painter.paintEngine()->type() != QPaintEngine::Pdf) {
            painter.drawImage(QPointF(), dotsOf(page, sheet, dotsPerInch));
            return;
        }
        painter.save();
        painter.scale(dotsPerInch / pointsPerInch, dotsPerInch / pointsPerInch);
        page.paintOn(sheet, painter, dotsPerInch);
        painter.restore();
    });
    return painter.end() && isWell;
}

void writePdf(const Printout &printout, QIODevice &file)
{
    QPdfWriter writer(&file);
    writer.setTitle(printout.title);
    writer.setCreator(QGuiApplication::applicationName());
    if (!print(printout, writer))
        throw std::runtime_error("no room to print");
}

}
