#include "paper/element.h"

namespace paper {

struct TableContent
{
    int rows;
    std::vector<TableColumn> columns;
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

/// A column that has its width.
struct PlacedColumn : TableColumn
{
    double point = 0; ///< where the decimal points of its figures stand
};

/// How wide a column should be. The longest texts stand for all.
struct ColumnNeed
{
    double least = 0; ///< no word and no figure is divided
    double whole = 0; ///< no line is; of the cells only known where the column has no share
    Reach figures;    ///< to both sides of their decimal points
};

/// Cells that have their places already.
class Beside : public Element
{
public:
    explicit Beside(std::vector<Cell> cells) : m_cells(std::move(cells)) {}
    double naturalWidth(const Style &) const override { return endless; }
    std::unique_ptr<Flow> flow(double, const Style &) const override { return std::make_unique<CellsFlow>(m_cells); }

private:
    const std::vector<Cell> m_cells;
};

/// A table on its way over the pages: the titles, then as many rows as fit.
class TableFlow : public Flow
{
public:
    TableFlow(std::shared_ptr<const TableContent> table, double width, const Style &style)
        : m_table(std::move(table)), m_width(width), m_around(style), m_style(style), m_rows(m_table->rows + (m_table->hasTotals() ? 1 : 0))
    {
        for (const TableColumn &column : m_table->columns)
            m_columns.push_back({column});
        const TableLook &look = m_table->look;
        const auto number = [first = look.firstNumber](int row) { return text(QString::number(first + row), {.isBold = true}); };
        if (look.nameAboveUpTo > 0 && (width <= look.nameAboveUpTo || isCrowded())) {
            m_name = m_columns.front();
            m_columns.erase(m_columns.begin());
            if (look.firstNumber > 0)
                m_name->cell = [=, name = m_name->cell](int row) { return paper::row({number(row), gap(4), name(row).shared()}); };
        } else if (look.firstNumber > 0) {
            m_columns.insert(m_columns.begin(), PlacedColumn{{"#", number, 0, 0, Align::Figures, {}}});
        }
        const double padding = 2 * look.padding;
        std::vector<ColumnNeed> needs;
        double least = 0;
        for (const PlacedColumn &column : m_columns) {
            needs.push_back(needOf(column, width / 4 - padding));
            least += needs.back().least;
        }
        // Where they don't fit beside each other, all letters get smaller, not only those of the longest figures.
        constexpr double smallest = 0.7;
        const double smaller = std::clamp((width - padding * double(needs.size())) / std::max(least, 1.0), smallest, 1.0);
        m_style.fontFactor *= smaller;

        std::vector<Wish> wishes;
        for (size_t i = 0; i < needs.size(); ++i) {
            const TableColumn &column = m_columns[i];
            const double share = m_name && i == 0 ? std::max(column.share, 1.0) : column.share; // else nobody may want the rest
            const double content = share > 0 ? needs[i].least : std::max(needs[i].least, needs[i].whole);
            wishes.push_back(column.width > 0 ? Wish{column.width, 0} : Wish{content * smaller + padding, share});
        }
        const std::vector<double> widths = dividedWidths(wishes, width, width / 3);
        double x = 0;
        for (size_t i = 0; i < widths.size(); ++i) {
            m_edges.push_back(style.isRightToLeft ? width - x : x);
            x += widths[i];
            m_columns[i].point = (widths[i] - padding + (needs[i].figures.left - needs[i].figures.right) * smaller) / 2;
        }
        m_edges.push_back(style.isRightToLeft ? width - x : x);
    }

    std::optional<Part> next(double room, bool isWholePage) override
    {
        if (m_next == m_rows && m_foot) { // the last row has left it no room
            std::optional<Part> foot = m_foot->next(room, isWholePage);
            m_isAtEnd = m_foot->isAtEnd();
            return foot;
        }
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
            const bool isAtTop = isWholePage && part.height == bare;
            if (!m_row && m_next == m_table->rows - 1 && !isAtTop && endHeight() > room - part.height)
                break;
            if (!m_row)
                m_row.emplace(cells(m_next));
            std::optional<Part> row = m_row->next(room - part.height, isAtTop);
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
        part.add({}, Part{0,
                          [=, edges = m_edges, grid = m_table->look.grid, width = m_width](Canvas &canvas, QPointF at) {
                              paintLines(canvas, at, width, lines, edges, grid, hasTitles);
                          },
                          {}});
        if (m_next == m_rows && m_table->look.foot) {
            m_foot = m_table->look.foot->flow(m_width, m_around);
            if (std::optional<Part> foot = m_foot->next(room - part.height, false)) {
                const double y = part.height;
                part.height += foot->height;
                part.add({0, y}, std::move(*foot));
            }
        }
        m_isAtEnd = m_next == m_rows && (!m_foot || m_foot->isAtEnd());
        return part;
    }
    bool isAtEnd() const override { return m_isAtEnd; }

private:
    static void paintLines(Canvas &canvas, QPointF at, double width, const std::vector<double> &lines, const std::vector<double> &edges,
                           const QColor &grid, bool hasTitles)
    {
        const double left = at.x(), right = left + width;
        if (grid == Qt::transparent)
            return;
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

    /// Whether the other columns would leave a name beside them little more than a word.
    bool isCrowded() const
    {
        double others = 0;
        for (size_t i = 1; i < m_columns.size(); ++i)
            others += needOf(m_columns[i], m_width / 4).least + 2 * m_table->look.padding;
        return others > 0.6 * m_width;
    }

    Style cellStyle(int row, const PlacedColumn &column) const
    {
        Style style = m_style.with({.align = column.align});
        style.point = column.point;
        return row < m_table->rows ? style : style.with({.isBold = true});
    }
    Style titleStyle(const PlacedColumn &column) const
    {
        const Align align = column.align == Align::Figures ? Align::Centre : column.align;
        return m_style.with({.size = m_table->look.headerSize, .isBold = true, .align = align});
    }
    Block block(int row, const PlacedColumn &column) const { return row < m_table->rows ? column.cell(row) : column.total; }

    /// `most` is what a name or a word may ask for, unlike a figure.
    ColumnNeed needOf(const PlacedColumn &column, double most) const
    {
        if (column.width > 0)
            return {column.width - 2 * m_table->look.padding};
        ColumnNeed need{.whole = naturalWidth(column.title, titleStyle(column))};
        QString title, word, before, behind; // the longest: words or names, and figures to both sides of their decimal points
        const auto keepLongest = [](QString &longest, const QStringList &texts) {
            for (const QString &one : texts)
                if (one.size() > longest.size())
                    longest = one;
        };
        if (column.title)
            column.title->eachText([&](const QString &text) { keepLongest(title, text.split(u' ')); });
        for (int row = 0; row < m_rows; ++row) {
            const Block cell = block(row, column);
            if (!cell)
                continue;
            if (column.share == 0)
                need.whole = std::max(need.whole, cell->naturalWidth(cellStyle(row, column)));
            cell->eachText([&](const QString &text) {
                const int point = column.align == Align::Figures ? pointOf(text) : -1;
                if (point < 0)
                    return keepLongest(word, column.align == Align::Start ? QStringList(text) : text.split(u' '));
                if (before.isEmpty() || point > pointOf(before))
                    before = text;
                if (behind.isEmpty() || text.size() - point > behind.size() - pointOf(behind))
                    behind = text;
            });
        }
        const Style style = cellStyle(m_rows - 1, column);
        if (!before.isEmpty())
            need.figures = {reachOf(before, style).left, reachOf(behind, style).right};
        const double words = std::max(naturalWidth(title, titleStyle(column)), naturalWidth(word, style));
        constexpr double rounding = 0.5; // letters come in whole steps
        need.least = std::max(std::min(words, most), need.figures.left + need.figures.right) + rounding;
        return need;
    }

    template <class BlockOf, class StyleOf> CellsFlow rowOf(BlockOf blockOf, StyleOf styleOf) const
    {
        const double padding = m_table->look.padding;
        std::vector<Cell> cells;
        for (size_t i = 0; i < m_columns.size(); ++i) {
            const auto [left, right] = std::minmax(m_edges[i], m_edges[i + 1]);
            cells.push_back({blockOf(m_columns[i]), left + padding, right - left - 2 * padding, styleOf(m_columns[i])});
        }
        if (!m_name)
            return CellsFlow(std::move(cells), m_table->verticalPadding);
        const Cell name{blockOf(*m_name), padding, m_width - 2 * padding, styleOf(*m_name)};
        const Block both = column({made<Beside>(std::vector{name}), made<Beside>(std::move(cells))});
        return CellsFlow({Cell{both, 0, m_width, m_style}}, m_table->verticalPadding);
    }
    CellsFlow titleRow() const
    {
        return rowOf(std::mem_fn(&PlacedColumn::title), [this](const PlacedColumn &column) { return titleStyle(column); });
    }
    CellsFlow cells(int row) const
    {
        return rowOf([=, this](const PlacedColumn &column) { return block(row, column); },
                     [=, this](const PlacedColumn &column) { return cellStyle(row, column); });
    }
    /// Of the last row with all that has to stand on its page.
    double endHeight() const
    {
        const auto height = [](Flow &&flow) { return flow.next(endless, true)->height; };
        double end = 0;
        for (int row = m_table->rows - 1; row < m_rows; ++row)
            end += height(cells(row));
        return m_table->look.foot ? end + height(std::move(*m_table->look.foot->flow(m_width, m_around))) : end;
    }

    const std::shared_ptr<const TableContent> m_table;
    const double m_width;
    const Style m_around;
    Style m_style; ///< of its texts
    const int m_rows;
    std::optional<PlacedColumn> m_name;  ///< stands above the others
    std::vector<PlacedColumn> m_columns; ///< beside each other
    std::vector<double> m_edges;         ///< of those, in reading order
    std::optional<CellsFlow> m_row;
    std::unique_ptr<Flow> m_foot;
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

Block table(int rows, std::vector<TableColumn> columns, const TableLook &look)
{
    return made<Table>(TableContent{rows, std::move(columns), look});
}

}
