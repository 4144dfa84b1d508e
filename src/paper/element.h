#pragma once
#include "paper/block.h"
#include <QPainter>
#include <limits>

// What blocks are made of. Only this folder needs it.
namespace paper {

constexpr double endless = std::numeric_limits<double>::infinity();

/// A painter that counts in points and keeps lines as sharp as the paper allows.
class Canvas
{
public:
    /// `dot` is the smallest that the paper can show.
    Canvas(QPainter &painter, double dot, bool isOneColour) : m_painter(painter), m_dot(dot), m_isOneColour(isOneColour) {}

    QPainter &painter() { return m_painter; }
    double dot() const { return m_dot; }
    bool isOneColour() const { return m_isOneColour; }
    double toDots(double length) const { return std::round(length / m_dot) * m_dot; }
    /// On one-coloured paper a grey would be noise: lines and letters are black there, grounds white.
    QColor ink(const QColor &colour) const { return m_isOneColour && colour != Qt::white ? QColor(Qt::black) : colour; }

    /// For those who hear the page: what is painted is noted, too, line by line.
    void noteInto(QString &words) { m_words = &words; }
    void note(const QString &text, double y);

    /// Whole dots, at least one.
    void fill(const QRectF &area, const QColor &colour);
    /// A horizontal line around `y`.
    void line(double left, double right, double y, double thickness, const QColor &colour, double dash = 0);

private:
    QPainter &m_painter;
    const double m_dot;
    const bool m_isOneColour;
    QString *m_words = nullptr;
    double m_lineOfWords = 0;
};

/// What of a block lies on one page, ready to be painted.
struct Part
{
    struct Placed;

    double height = 0;
    std::function<void(Canvas &, QPointF at)> ink;
    std::vector<Placed> inside;

    void add(QPointF at, Part part);
    void paint(Canvas &canvas, QPointF at) const;
};
struct Part::Placed
{
    QPointF at;
    Part part;
};
inline void Part::add(QPointF at, Part part) { inside.push_back({at, std::move(part)}); }

/// The look that texts inherit, and what the paper says about all blocks.
struct Style
{
    QString family;
    double size = 12;
    bool isBold = false;
    Align align = Align::Start;
    QColor colour = Qt::black;
    double fontFactor = 1;
    bool isRightToLeft = false;
    double dot = 0.1;  ///< the smallest that the paper can show
    double margin = 0; ///< of the paper, at each side, into which bars may reach
    double point = 0;  ///< where the decimal points of `Align::Figures` stand, from the left

    Style with(const TextStyle &own) const;
    /// Where something lies in a room that is wider.
    double offset(double width, double room) const;
};

/// A block's way over the pages.
class Flow
{
public:
    virtual ~Flow() = default;
    /// The next part, no higher than `room`. Nothing when it has to wait for the next page, which doesn't help it any more
    /// when the room is a whole page.
    virtual std::optional<Part> next(double room, bool isWholePage) = 0;
    virtual bool isAtEnd() const = 0;
};

class Element
{
public:
    virtual ~Element() = default;
    /// As wide as it is when nothing has to wrap.
    virtual double naturalWidth(const Style &style) const = 0;
    /// Hands over the texts that stand below each other in it. A table makes room for them.
    virtual void eachText(const std::function<void(const QString &)> &) const {}
    virtual std::unique_ptr<Flow> flow(double width, const Style &style) const = 0;
    virtual double stretch() const { return 0; }  ///< its share of a page's free height
    virtual bool isRoom() const { return false; } ///< nothing but a distance
    virtual bool breaksPage() const { return false; }
    virtual bool leads() const { return false; } ///< never stands at the end of a page, away from what follows
};

template <class Kind, class... Arguments> Block made(Arguments &&...arguments)
{
    return Block(std::make_shared<const Kind>(std::forward<Arguments>(arguments)...));
}

inline double naturalWidth(const Block &block, const Style &style) { return block ? block->naturalWidth(style) : 0; }

/// Where the digits before its decimal point end in a text that says one number, such as "-12.5 LYD"; else -1.
int pointOf(const QString &text);
/// How far such a text reaches to both sides of that place.
struct Reach
{
    double left = 0, right = 0;
};
Reach reachOf(const QString &figure, const Style &style);

/// Something that is never divided.
class Whole : public Flow
{
public:
    explicit Whole(Part part) : m_part(std::move(part)) {}
    std::optional<Part> next(double room, bool isWholePage) override;
    bool isAtEnd() const override { return !m_part; }

private:
    std::optional<Part> m_part;
};

struct Cell
{
    Block block;
    double x, width;
    Style style;
};

/// Blocks beside each other. They go over to the next page together, and are only divided where they are higher than a page.
class CellsFlow : public Flow
{
public:
    explicit CellsFlow(std::vector<Cell> cells, double verticalPadding = 0);
    std::optional<Part> next(double room, bool isWholePage) override;
    bool isAtEnd() const override { return m_isAtEnd; }

private:
    void restart();
    Part beside(double room, bool isWholePage);

    std::vector<Cell> m_cells;
    double m_padding;
    std::vector<std::unique_ptr<Flow>> m_flows;
    std::optional<Part> m_whole;
    bool m_isDivided = false;
    bool m_isAtEnd = false;
};

struct Wish
{
    double natural; ///< what it would like to have; with a share, what it has at least
    double share;
};
/// Fits the wishes into the room: first those without a share, the widest of which give way, then the others share the rest,
/// which is at least `kept`.
std::vector<double> dividedWidths(const std::vector<Wish> &wishes, double room, double kept);

}
