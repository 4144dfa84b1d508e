#include "paper/element.h"
#include <QPaintEngine>
#include <algorithm>
#include <numeric>

namespace paper {

void Canvas::note(const QString &text, double y)
{
    if (!m_words)
        return;
    if (!m_words->isEmpty())
        *m_words += std::abs(y - m_lineOfWords) < 1 ? QStringLiteral(", ") : QStringLiteral("\n");
    *m_words += text.trimmed();
    m_lineOfWords = y;
}

void Canvas::fill(const QRectF &area, const QColor &colour)
{
    const double left = toDots(area.left()), top = toDots(area.top());
    const double width = std::max(toDots(area.right()) - left, m_dot), height = std::max(toDots(area.bottom()) - top, m_dot);
    // Whoever prints a file blackens every dot that it touches, were it by a rounding.
    const double spare = m_isOneColour && m_painter.paintEngine()->type() == QPaintEngine::Pdf ? m_dot / 8 : 0;
    m_painter.fillRect(QRectF(left, top, width, height).adjusted(spare, spare, -spare, -spare), colour);
}

void Canvas::line(double left, double right, double y, double thickness, const QColor &colour, double dash)
{
    const double thick = std::max(toDots(thickness), m_dot);
    if (dash == 0)
        return fill(QRectF(left, y - thick / 2, right - left, thick), ink(colour));
    QPen pen(ink(colour), thick, Qt::CustomDashLine, Qt::FlatCap);
    const double stroke = std::max(toDots(dash), m_dot) / thick; // pens count in their own width
    pen.setDashPattern({stroke, stroke});
    m_painter.setPen(pen);
    const double middle = toDots(y - thick / 2) + thick / 2;
    m_painter.drawLine(QPointF(toDots(left), middle), QPointF(toDots(right), middle));
}

void Part::paint(Canvas &canvas, QPointF at) const
{
    if (ink)
        ink(canvas, at);
    for (const auto &[place, part] : inside)
        part.paint(canvas, at + place);
}

Style Style::with(const TextStyle &own) const
{
    Style style = *this;
    if (own.size > 0)
        style.size = own.size;
    style.isBold = own.isBold.value_or(isBold);
    if (own.align != Align::Inherited)
        style.align = own.align;
    if (own.colour.isValid())
        style.colour = own.colour;
    return style;
}

double Style::offset(double width, double room) const
{
    if (align == Align::Centre || align == Align::Figures)
        return (room - width) / 2;
    return (align == Align::End) == isRightToLeft ? 0 : room - width;
}

std::optional<Part> Whole::next(double room, bool isWholePage)
{
    if (m_part->height > room && !isWholePage)
        return {};
    return std::exchange(m_part, {});
}

CellsFlow::CellsFlow(std::vector<Cell> cells, double verticalPadding) : m_cells(std::move(cells)), m_padding(verticalPadding) { restart(); }

void CellsFlow::restart()
{
    m_flows.clear();
    for (const Cell &cell : m_cells)
        m_flows.push_back(cell.block ? cell.block->flow(cell.width, cell.style) : nullptr);
}

Part CellsFlow::beside(double room, bool isWholePage)
{
    std::vector<std::optional<Part>> parts;
    double height = 0;
    for (const auto &flow : m_flows) {
        parts.push_back(flow && !flow->isAtEnd() ? flow->next(room - 2 * m_padding, isWholePage) : std::nullopt);
        if (parts.back())
            height = std::max(height, parts.back()->height);
    }
    Part row{height + 2 * m_padding};
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i]) {
            const QPointF at(m_cells[i].x, m_padding + (height - parts[i]->height) / 2);
            row.add(at, std::move(*parts[i]));
        }
    return row;
}

std::optional<Part> CellsFlow::next(double room, bool isWholePage)
{
    if (!m_isDivided) {
        if (!m_whole)
            m_whole = beside(endless, false);
        if (m_whole->height <= room) {
            m_isAtEnd = true;
            return std::exchange(m_whole, {});
        }
        if (!isWholePage)
            return {};
        m_whole.reset();
        m_isDivided = true;
        restart();
    }
    Part part = beside(room, true);
    m_isAtEnd = std::all_of(m_flows.begin(), m_flows.end(), [](const auto &flow) { return !flow || flow->isAtEnd(); });
    return part;
}

std::vector<double> dividedWidths(const std::vector<Wish> &wishes, double room, double kept)
{
    std::vector<double> widths;
    double shares = 0;
    for (const Wish &wish : wishes) {
        widths.push_back(wish.share > 0 ? 0 : wish.natural);
        shares += wish.share;
    }
    const double forOthers = shares > 0 ? room - kept : room;
    if (std::accumulate(widths.begin(), widths.end(), 0.0) > forOthers) {
        std::vector<double> sorted = widths;
        std::sort(sorted.begin(), sorted.end());
        double left = forOthers, limit = 0;
        for (size_t i = 0; i < sorted.size(); ++i) {
            limit = left / double(sorted.size() - i);
            if (sorted[i] > limit)
                break;
            left -= sorted[i];
        }
        for (double &width : widths)
            width = std::min(width, limit);
    }
    double free = room - std::accumulate(widths.begin(), widths.end(), 0.0);
    for (bool isSettled = false; !isSettled && shares > 0;) {
        isSettled = true;
        for (size_t i = 0; i < wishes.size(); ++i)
            if (widths[i] == 0 && wishes[i].share > 0 && wishes[i].natural > free * wishes[i].share / shares && wishes[i].natural < free) {
                widths[i] = wishes[i].natural;
                free -= widths[i];
                shares -= wishes[i].share;
                isSettled = false;
            }
    }
    for (size_t i = 0; i < wishes.size(); ++i)
        if (widths[i] == 0 && wishes[i].share > 0)
            widths[i] = free * wishes[i].share / shares;
    return widths;
}

}
