#pragma once
#include <QColor>
#include <QString>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

/// What comes out of a printer is a tree of blocks:
///
///     const Block total = row({"Total", stretch(), text(amount, {.size = 13, .isBold = true})});
///     const Block bill = column({
///         text(company.name, {.size = 14, .align = Align::Centre}),
///         divider(),
///         table<Line>(lines, {{.title = "Name", .cell = &Line::name, .share = 2.5, .align = Align::Start},
///                             {.title = "Price", .cell = [](const Line &line) { return priceText(line); }}}),
///         client.isEmpty() ? Block() : row({"Client", gap(4), client}),
///         total,
///     });
///     writePdf({.title = "Bill", .paper = Paper::roll(), .body = bill}, file);
///
/// The tree measures itself, goes on to the next page where one is full, and looks the same on a printer, in a PDF file and
/// as a picture. It reads in the direction of its paper: on an Arabic page the first block of a row, the first column of a
/// table and `Align::Start` lie at the right. All lengths are points (1/72 inch). A tree doesn't change once it is made, and
/// can be made and painted on any thread.
namespace paper {

class Element;
enum class Align {
    Inherited,
    Start,
    Centre,
    End,
    Figures ///< in the columns of a table: in the middle, where the decimal points of numbers stand below each other
};

/// A piece of a page. One that was made without anything takes no room, and neither does an empty text.
class Block
{
public:
    Block() = default;
    Block(const QString &text);
    Block(const char *text) : Block(QString::fromUtf8(text)) {}
    Block(std::shared_ptr<const Element> element, double share = 0) : m_element(std::move(element)), m_share(share) {}

    /// The same block, which takes this share of the width that others leave in a row. Without one it is as wide as its content.
    Block shared(double share = 1) const { return {m_element, share}; }
    double share() const { return m_share; }
    const Element *operator->() const { return m_element.get(); }
    explicit operator bool() const { return bool(m_element); }

private:
    std::shared_ptr<const Element> m_element;
    double m_share = 0;
};

/// How texts look. What isn't said is as in the block around them. Where a word, such as an amount, is wider than its place, the letters
/// get smaller before it is divided.
struct TextStyle
{
    double size = 0; ///< grows with the paper's `fontFactor`
    std::optional<bool> isBold;
    Align align = Align::Inherited;
    QColor colour; ///< black on paper that knows no other
    enum Line { NoLine, Through, Under } line = NoLine;
    int maxLines = 0;       ///< what doesn't fit ends with an ellipsis; 0: as many as it takes
    bool isHeading = false; ///< stays on the page of what follows it, with its row or box
};

inline const QColor dividerGrey(158, 158, 158), lineGrey(189, 189, 189), headerGrey(238, 238, 238);

Block text(const QString &text, const TextStyle &style);
Block gap(double size);          ///< empty room, high in a column and wide in a row
Block stretch(double share = 1); ///< takes the room that is left, in a row or on a page
Block pageBreak();               ///< what follows in the column begins a new page

struct DividerLook
{
    double height = 16; ///< of the band in whose middle the line runs
    double thickness = 1;
    QColor colour = dividerGrey;
    double inset = 0; ///< at both ends
    double dash = 0;  ///< the length of the strokes and of what is between them; 0: one stroke
};
Block divider(const DividerLook &look = {});
/// Leads the eye from a label to its value in a row.
inline Block leader(double dash = 1) { return divider({.height = 1, .thickness = 0.5, .colour = Qt::black, .inset = 4, .dash = dash}); }

/// Blocks below each other. Those that don't fit any more go on to the next page.
Block column(std::vector<Block> blocks, const TextStyle &style = {});
/// The same for very many: each is made when its page comes.
Block column(int count, std::function<Block(int index)> block, const TextStyle &style = {});

/// Blocks below each other that stay together, and on the page of what follows them.
Block heading(std::vector<Block> blocks);

enum class Arrange { Start, Centre, End, Between, Around };
/// Blocks beside each other, all centred on one line. Where they are too wide, the widest wrap first.
Block row(std::vector<Block> blocks, Arrange arrange = Arrange::Start, const TextStyle &style = {});

/// At both ends of a line. On narrow paper the last stands below.
Block ends(const Block &first, const Block &last);

/// The same block, which begins and ends further inside. Unlike in a row, it may go on to the next page.
Block indented(const Block &content, double start, double end = 0);

struct BoxLook
{
    double padding = 0;
    double border = 0; ///< thickness
    QColor colour = Qt::black;
    QColor fill;
    double radius = 0;
    std::optional<double> horizontalPadding; ///< where it isn't `padding`
};
/// A block with room, a border or a ground around it. It moves to the next page as a whole.
Block box(const Block &content, const BoxLook &look);

/// The picture of a file, as large as fits. No block when the file is gone or can't be read.
Block image(const QString &file, double maxWidth, double maxHeight);

struct TableLook
{
    double padding = 5;
    QColor grid = lineGrey; ///< none: dotted lines between the rows instead, as on receipts; transparent: not even these
    QColor headerFill = headerGrey;
    double headerSize = 0;
    std::optional<double> verticalPadding; ///< where it isn't `padding`
    int firstNumber = 0;                   ///< of the rows, in a column of its own; 0: they have none
    double nameAboveUpTo = 0;              ///< on what is no wider, or beside long figures, the first column stands above the others
    Block foot;                            ///< stands below the table, never on a page without its last row
};
constexpr double anyWidth = std::numeric_limits<double>::infinity();
constexpr double narrowRoll = 170; ///< wider than what is printed of a roll of 58 mm
inline const TableLook receiptTable{.padding = 3, .grid = QColor(), .headerFill = QColor(), .verticalPadding = 2};

/// What a table needs to know of a column. `cell` may be a member: `&Line::name`.
template <class Row> struct Column
{
    QString title;
    std::function<Block(const Row &)> cell;
    double share = 1; ///< of the width that others leave; 0: as wide as its content
    double width = 0; ///< fixed
    Align align = Align::Figures;
    bool isShown = true;
    Block total; ///< below the last row
};

struct TableColumn
{
    Block title;
    std::function<Block(int row)> cell;
    double share, width;
    Align align;
    Block total;
};
/// The rows are asked for when their page comes; the titles stand on every page.
Block table(int rows, std::vector<TableColumn> columns, const TableLook &look = {});

/// `Rows` is a QList or a vector; it is kept.
template <class Row, class Rows> Block table(Rows rows, const std::vector<Column<Row>> &columns, const TableLook &look = {})
{
    const auto kept = std::make_shared<const Rows>(std::move(rows));
    std::vector<TableColumn> shown;
    for (const Column<Row> &column : columns)
        if (column.isShown)
            shown.push_back({column.title, [kept, cell = column.cell](int row) { return cell((*kept)[row]); }, column.share, column.width,
                             column.align, column.total});
    return table(int(kept->size()), std::move(shown), look);
}

}
