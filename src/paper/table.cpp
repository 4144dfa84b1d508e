#include "paper/element.h"

namespace paper {

struct TableContent
{
    int rows;
    std::vector<TableColumn> columns;
    std::function<Block(int, int)> cell;
    TableLook look;
    double verticalPadding = look.verticalPadding.value_or(look.padding);

    bool hasTitles() const
    {
        return std::any_of(columns.begin(), columns.end(), [](const TableColumn &column) { return bool(column.title); });
    }
    bool hasTotals() const
    {
        return std::any_of(columns.begin(), columns.end(), [](const TableColumn &column) { return bool(column.total); });
    }
};

/// A table on its way over the pages: the titles, then as many rows as fit.
class TableFlow : public Flow
{
public:
    TableFlow(std::shared_ptr<const TableContent> table, double width, const Style &style)
        : m_table(std::move(table)), m_width(width), m_style(style), m_rows(m_table->rows + (m_table->hasTotals() ? 1 : 0))
    {
        const std::vector<double> widths = dividedWidths(wishes(width), width, width / 3);
        double x = 0;
        for (double column : widths) {
            m_edges.push_back(style.isRightToLeft ? width - x : x);
            x += column;
        }
        m_edges.push_back(style.isRightToLeft ? width - x : x);
    }

    std::optional<Part> next(double room, bool isWholePage) override
    {
        Part part;
        std::vector<double> lines{0}; // where rows begin and end
        const auto add = [&](Part row) {
            const double y = part.height;
            part.height += row.height;
            part.add({0, y}, std::move(row));
            lines.push_back(part.height);
        };
        const bool hasTitles = m_table->hasTitles();
        if (hasTitles) {
            Part titles = *titleRow().next(endless, true);
            if (m_table->look.headerFill.isValid())
                titles.ink = [fill = m_table->look.headerFill, size = QSizeF(m_width, titles.height)](Canvas &canvas, QPointF at) {
                    if (!canvas.isOneColour())
                        canvas.fill(QRectF(at, size), fill);
                };
            add(std::move(titles));
        }
        const double bare = part.height;
        if (bare > room && !isWholePage)
            return {};
        while (m_next < m_rows) {
            if (!m_row)
                m_row.emplace(cells(m_next));
            std::optional<Part> row = m_row->next(room - part.height, isWholePage && part.height == bare);
            if (!row)
                break;
            add(std::move(*row));
            if (!m_row->isAtEnd())
                break;
            m_row.reset();
            ++m_next;
        }
        if (part.height == bare && m_rows > 0)
            return {};
        m_isAtEnd = m_next == m_rows;
        part.add({}, Part{0,
                          [=, edges = m_edges, grid = m_table->look.grid, width = m_width](Canvas &canvas, QPointF at) {
                              paintLines(canvas, at, width, lines, edges, grid, hasTitles);
                          },
                          {}});
        return part;
    }
    bool isAtEnd() const override { return m_isAtEnd; }

private:
    static void paintLines(Canvas &canvas, QPointF at, double width, const std::vector<double> &lines, const std::vector<double> &edges,
                           const QColor &grid, bool hasTitles)
    {
        const double left = at.x(), right = left + width;
        if (grid.isValid()) {
            constexpr double thickness = 0.5;
            for (double y : lines)
                canvas.line(left, right, at.y() + y, thickness, grid);
            for (double x : edges)
                canvas.fill(QRectF(left + x - thickness / 2, at.y() + lines.front(), thickness, lines.back() - lines.front()),
                            canvas.ink(grid));
            return;
        }
        for (size_t i = 1; i < lines.size(); ++i) {
            const bool isEdge = i + 1 == lines.size() || (hasTitles && i == 1);
            canvas.line(left, right, at.y() + lines[i], isEdge ? 1 : 0.1, Qt::black, isEdge ? 0 : 1);
        }
    }

    Style styleOf(const TableColumn &column) const { return m_style.with({.align = column.align}); }
    Style titleStyle(const TableColumn &column) const { return styleOf(column).with({.size = m_table->look.headerSize, .isBold = true}); }

    Style cellStyle(int row, size_t column) const
    {
        const Style style = styleOf(m_table->columns[column]);
        return row < m_table->rows ? style : style.with({.isBold = true});
    }
    Block block(int row, size_t column) const
    {
        return row < m_table->rows ? m_table->cell(row, int(column)) : m_table->columns[column].total;
    }

    std::vector<Wish> wishes(double room) const
    {
        std::vector<Wish> wishes;
        for (size_t i = 0; i < m_table->columns.size(); ++i) {
            const TableColumn &column = m_table->columns[i];
            if (column.width > 0)
                wishes.push_back({column.width, 0});
            else if (column.share > 0)
                wishes.push_back({std::min(wordWidth(i) + 2 * m_table->look.padding, room / 4), column.share});
            else
                wishes.push_back({contentWidth(i) + 2 * m_table->look.padding, 0});
        }
        return wishes;
    }
    double contentWidth(size_t column) const
    {
        double width = naturalWidth(m_table->columns[column].title, titleStyle(m_table->columns[column]));
        for (int row = 0; row < m_rows; ++row)
            width = std::max(width, naturalWidth(block(row, column), cellStyle(row, column)));
        return width;
    }
    /// No amount and no title shall be divided. The longest word stands for all.
    double wordWidth(size_t column) const
    {
        const Block &title = m_table->columns[column].title;
        QString longest;
        for (int row = 0; row < m_rows; ++row)
            if (const Block cell = block(row, column))
                if (const QString word = cell->longestWord(); word.size() > longest.size())
                    longest = word;
        return std::max(title ? naturalWidth(title->longestWord(), titleStyle(m_table->columns[column])) : 0,
                        naturalWidth(longest, cellStyle(m_rows - 1, column)));
    }

    Cell cellAt(size_t column, const Block &block, const Style &style) const
    {
        const double left = std::min(m_edges[column], m_edges[column + 1]), right = std::max(m_edges[column], m_edges[column + 1]);
        return {block, left + m_table->look.padding, right - left - 2 * m_table->look.padding, style};
    }
    CellsFlow titleRow() const
    {
        std::vector<Cell> cells;
        for (size_t i = 0; i < m_table->columns.size(); ++i)
            cells.push_back(cellAt(i, m_table->columns[i].title, titleStyle(m_table->columns[i])));
        return CellsFlow(std::move(cells), m_table->verticalPadding);
    }
    CellsFlow cells(int row) const
    {
        std::vector<Cell> cells;
        for (size_t i = 0; i < m_table->columns.size(); ++i)
            cells.push_back(cellAt(i, block(row, i), cellStyle(row, i)));
        return CellsFlow(std::move(cells), m_table->verticalPadding);
    }

    const std::shared_ptr<const TableContent> m_table;
    const double m_width;
    const Style m_style;
    const int m_rows;
    std::vector<double> m_edges; ///< of the columns, in reading order
    std::optional<CellsFlow> m_row;
    int m_next = 0;
    bool m_isAtEnd = false;
};

class Table : public Element
{
public:
    explicit Table(TableContent content) : m_content(std::make_shared<TableContent>(std::move(content))) {}
    double naturalWidth(const Style &) const override { return endless; }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        return std::make_unique<TableFlow>(m_content, width, style);
    }

private:
    const std::shared_ptr<const TableContent> m_content;
};

Block table(int rows, std::vector<TableColumn> columns, std::function<Block(int, int)> cell, const TableLook &look)
{
    if (look.firstNumber > 0) {
        columns.insert(columns.begin(), TableColumn{"#", 0, 0, Align::Centre, {}});
        cell = [cell = std::move(cell), first = look.firstNumber](int row, int column) {
            return column == 0 ? text(QString::number(first + row), {.isBold = true}) : cell(row, column - 1);
        };
    }
    return made<Table>(TableContent{rows, std::move(columns), std::move(cell), look});
}

}
