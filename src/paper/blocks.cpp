#include "paper/element.h"
#include <QImageReader>

namespace paper {

class Gap : public Element
{
public:
    explicit Gap(double size) : m_size(size) {}
    double naturalWidth(const Style &) const override { return m_size; }
    std::unique_ptr<Flow> flow(double, const Style &) const override { return std::make_unique<Whole>(Part{m_size}); }
    bool isRoom() const override { return true; }

private:
    const double m_size;
};
Block gap(double size) { return made<Gap>(size); }

class Stretch : public Gap
{
public:
    explicit Stretch(double share) : Gap(0), m_share(share) {}
    double stretch() const override { return m_share; }

private:
    const double m_share;
};
Block stretch(double share) { return {std::make_shared<Stretch>(share), share}; }

class PageBreak : public Gap
{
public:
    PageBreak() : Gap(0) {}
    bool breaksPage() const override { return true; }
};
Block pageBreak() { return made<PageBreak>(); }

class Divider : public Element
{
public:
    explicit Divider(const DividerLook &look) : m_look(look) {}
    double naturalWidth(const Style &) const override { return 0; }
    std::unique_ptr<Flow> flow(double width, const Style &) const override
    {
        return std::make_unique<Whole>(Part{m_look.height,
                                            [look = m_look, width](Canvas &canvas, QPointF at) {
                                                const double inset = std::min(look.inset, width / 3); // some rolls are narrow
                                                canvas.line(at.x() + inset, at.x() + width - inset, at.y() + look.height / 2,
                                                            look.thickness, look.colour, look.dash);
                                            },
                                            {}});
    }

private:
    const DividerLook m_look;
};
Block divider(const DividerLook &look) { return {std::make_shared<Divider>(look), 1}; }

/// A column on its way over the pages.
class ColumnFlow : public Flow
{
public:
    ColumnFlow(int count, const std::function<Block(int)> &block, double width, const Style &style)
        : m_count(count), m_block(block), m_width(width), m_style(style)
    {
        findNext();
    }

    std::optional<Part> next(double room, bool isWholePage) override
    {
        Part part;
        std::vector<int> leading;                         // the latest ones that stay with what follows them
        std::vector<std::pair<size_t, double>> stretches; // after how many parts, and its share
        double end = room;
        bool isFull = false;
        while (!isFull && m_flow) {
            const bool breaksPage = m_current->breaksPage();
            if (const double share = m_current->stretch(); share > 0)
                stretches.emplace_back(part.inside.size(), share);
            std::optional<Part> next = m_flow->next(end - part.height, isWholePage && part.height == 0);
            if (!next) {
                if (leading.empty() && m_current->isRoom()) { // the next page needs no distance from this one, which is full
                    end = part.height;
                    findNext();
                    continue;
                }
                if (leading.size() < part.inside.size() || !isWholePage) // headings that fill a page stay
                    takeBack(part, leading);
                break;
            }
            if (m_current->leads() || (m_current->isRoom() && !leading.empty()))
                leading.push_back(m_next - 1);
            else
                leading.clear();
            const double y = part.height;
            part.height += next->height;
            part.add({0, y}, std::move(*next));
            isFull = !m_flow->isAtEnd() || breaksPage;
            if (m_flow->isAtEnd())
                findNext();
        }
        if (part.inside.empty() && m_flow)
            return {};
        if (!m_flow && room < endless)
            stretchTo(room, part, stretches);
        return part;
    }
    bool isAtEnd() const override { return !m_flow; }

private:
    /// Blocks that are nothing are passed over, so that the end is known as soon as it is reached.
    void findNext()
    {
        m_flow.reset();
        while (!m_flow && m_next < m_count) {
            m_current = m_block(m_next++);
            if (m_current)
                m_flow = m_current->flow(m_width, m_style);
            if (m_flow && m_flow->isAtEnd())
                m_flow.reset();
        }
    }

    void takeBack(Part &part, const std::vector<int> &blocks)
    {
        if (blocks.empty())
            return;
        const size_t kept = part.inside.size() - blocks.size();
        part.height = part.inside[kept].at.y();
        part.inside.resize(kept);
        m_next = blocks.front();
        findNext();
    }

    static void stretchTo(double room, Part &part, const std::vector<std::pair<size_t, double>> &stretches)
    {
        double shares = 0;
        for (const auto &[index, share] : stretches)
            shares += share;
        if (shares == 0)
            return;
        const double free = room - part.height;
        for (const auto &[index, share] : stretches)
            for (size_t i = index; i < part.inside.size(); ++i)
                part.inside[i].at.ry() += free * share / shares;
        part.height = room;
    }

    const int m_count;
    const std::function<Block(int)> m_block;
    const double m_width;
    const Style m_style;
    Block m_current;
    std::unique_ptr<Flow> m_flow;
    int m_next = 0;
};

class ColumnBlock : public Element
{
public:
    ColumnBlock(int count, std::function<Block(int)> block, const TextStyle &own) : m_count(count), m_block(std::move(block)), m_own(own) {}
    double naturalWidth(const Style &around) const override
    {
        const Style style = around.with(m_own);
        double width = 0;
        for (int i = 0; i < m_count; ++i)
            width = std::max(width, paper::naturalWidth(m_block(i), style));
        return width;
    }
    void eachText(const std::function<void(const QString &)> &use) const override
    {
        for (int i = 0; i < m_count; ++i)
            if (const Block block = m_block(i))
                block->eachText(use);
    }
    std::unique_ptr<Flow> flow(double width, const Style &around) const override
    {
        return std::make_unique<ColumnFlow>(m_count, m_block, width, around.with(m_own));
    }
    bool leads() const override
    {
        bool leads = m_own.isHeading;
        for (int i = 0; i < m_count && !m_own.isHeading; ++i)
            if (const Block block = m_block(i); block && !block->isRoom() && !(leads = block->leads()))
                return false;
        return leads;
    }

private:
    const int m_count;
    const std::function<Block(int)> m_block;
    const TextStyle m_own;
};
Block column(int count, std::function<Block(int)> block, const TextStyle &style)
{
    return made<ColumnBlock>(count, std::move(block), style);
}
Block column(std::vector<Block> blocks, const TextStyle &style)
{
    const int count = int(blocks.size());
    return column(
        count, [blocks = std::move(blocks)](int index) { return blocks[index]; }, style);
}

class Row : public Element
{
public:
    Row(std::vector<Block> blocks, Arrange arrange, const TextStyle &own) : m_blocks(std::move(blocks)), m_arrange(arrange), m_own(own)
    {
        std::erase_if(m_blocks, [](const Block &block) { return !block; });
    }

    double naturalWidth(const Style &around) const override
    {
        double width = 0;
        for (const Block &block : m_blocks)
            width += block->naturalWidth(around.with(m_own));
        return width;
    }

    std::unique_ptr<Flow> flow(double room, const Style &around) const override
    {
        const Style style = around.with(m_own);
        std::vector<Wish> wishes;
        bool isShared = false;
        for (const Block &block : m_blocks) {
            wishes.push_back({block.share() > 0 ? 0 : block->naturalWidth(style), block.share()});
            isShared |= block.share() > 0 && !block->isRoom();
        }
        const std::vector<double> widths = dividedWidths(wishes, room, isShared ? room / 5 : 0);
        double free = room;
        for (double width : widths)
            free -= width;
        const auto [before, between] = distances(std::max(free, 0.0));
        std::vector<Cell> cells;
        double x = before;
        for (size_t i = 0; i < m_blocks.size(); ++i) {
            if (!m_blocks[i]->isRoom())
                cells.push_back({m_blocks[i], style.isRightToLeft ? room - x - widths[i] : x, widths[i], style});
            x += widths[i] + between;
        }
        return std::make_unique<CellsFlow>(std::move(cells));
    }

    bool leads() const override
    {
        return std::any_of(m_blocks.begin(), m_blocks.end(), [](const Block &block) { return block->leads(); });
    }

private:
    /// Before the first block and between each two.
    std::pair<double, double> distances(double free) const
    {
        const double count = double(m_blocks.size());
        switch (m_arrange) {
        case Arrange::Start: return {0, 0};
        case Arrange::Centre: return {free / 2, 0};
        case Arrange::End: return {free, 0};
        case Arrange::Between: return {0, count > 1 ? free / (count - 1) : 0};
        case Arrange::Around: return {free / count / 2, free / count};
        }
        return {};
    }

    std::vector<Block> m_blocks;
    const Arrange m_arrange;
    const TextStyle m_own;
};
Block row(std::vector<Block> blocks, Arrange arrange, const TextStyle &style) { return made<Row>(std::move(blocks), arrange, style); }

class Ends : public Element
{
public:
    Ends(const Block &first, const Block &last) : m_line(row({first, paper::stretch(), last})), m_lines(column({first, gap(4), last})) {}

    double naturalWidth(const Style &style) const override { return m_line->naturalWidth(style); }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        return (naturalWidth(style) > width ? m_lines : m_line)->flow(width, style);
    }
    bool leads() const override { return m_line->leads(); }

private:
    const Block m_line, m_lines;
};
Block ends(const Block &first, const Block &last) { return made<Ends>(first, last); }

class IndentedFlow : public Flow
{
public:
    IndentedFlow(std::unique_ptr<Flow> content, double x) : m_content(std::move(content)), m_x(x) {}
    std::optional<Part> next(double room, bool isWholePage) override
    {
        std::optional<Part> inside = m_content->next(room, isWholePage);
        if (!inside)
            return {};
        Part part{inside->height};
        part.add({m_x, 0}, std::move(*inside));
        return part;
    }
    bool isAtEnd() const override { return m_content->isAtEnd(); }

private:
    const std::unique_ptr<Flow> m_content;
    const double m_x;
};

class Indented : public Element
{
public:
    Indented(const Block &content, double start, double end) : m_content(content), m_start(start), m_end(end) {}
    double naturalWidth(const Style &style) const override { return m_content->naturalWidth(style) + m_start + m_end; }
    void eachText(const std::function<void(const QString &)> &use) const override { m_content->eachText(use); }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        return std::make_unique<IndentedFlow>(m_content->flow(width - m_start - m_end, style), style.isRightToLeft ? m_end : m_start);
    }
    bool leads() const override { return m_content->leads(); }

private:
    const Block m_content;
    const double m_start, m_end;
};
Block indented(const Block &content, double start, double end) { return content ? made<Indented>(content, start, end) : Block(); }

class BoxFlow : public Flow
{
public:
    BoxFlow(const Block &content, const BoxLook &look, double horizontal, double width, const Style &style)
        : m_content({Cell{content, horizontal, width - 2 * horizontal, style}}, look.padding + look.border), m_look(look), m_width(width)
    {}
    std::optional<Part> next(double room, bool isWholePage) override
    {
        std::optional<Part> part = m_content.next(room, isWholePage);
        if (part)
            part->ink = [look = m_look, size = QSizeF(m_width, part->height)](Canvas &canvas, QPointF at) {
                paint(canvas, QRectF(at, size), look);
            };
        return part;
    }
    bool isAtEnd() const override { return m_content.isAtEnd(); }

private:
    static void paint(Canvas &canvas, const QRectF &area, const BoxLook &look)
    {
        const bool isFilled = look.fill.isValid() && !canvas.isOneColour();
        const double border = look.border > 0 ? std::max(canvas.toDots(look.border), canvas.dot()) : 0;
        if (look.radius > 0) {
            QPainter &painter = canvas.painter();
            painter.setBrush(isFilled ? QBrush(look.fill) : Qt::NoBrush);
            painter.setPen(border > 0 ? QPen(canvas.ink(look.colour), border) : QPen(Qt::NoPen));
            painter.drawRoundedRect(area.adjusted(border / 2, border / 2, -border / 2, -border / 2), look.radius, look.radius);
            return;
        }
        if (isFilled)
            canvas.fill(area, look.fill);
        if (border == 0)
            return;
        const QColor ink = canvas.ink(look.colour);
        const QPointF corners[] = {area.topLeft(), area.bottomRight() - QPointF(border, border)};
        for (const QPointF &corner : corners) {
            canvas.fill(QRectF(area.left(), corner.y(), area.width(), border), ink);
            canvas.fill(QRectF(corner.x(), area.top(), border, area.height()), ink);
        }
    }

    CellsFlow m_content;
    const BoxLook m_look;
    const double m_width;
};

class Box : public Element
{
public:
    Box(const Block &content, const BoxLook &look)
        : m_content(content), m_look(look), m_horizontal(look.horizontalPadding.value_or(look.padding) + look.border)
    {}
    double naturalWidth(const Style &style) const override { return paper::naturalWidth(m_content, style) + 2 * m_horizontal; }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        return std::make_unique<BoxFlow>(m_content, m_look, m_horizontal, width, style);
    }
    bool leads() const override { return m_content->leads(); }

private:
    const Block m_content;
    const BoxLook m_look;
    const double m_horizontal;
};
Block box(const Block &content, const BoxLook &look) { return content ? made<Box>(content, look) : Block(); }
Block heading(std::vector<Block> blocks) { return box(column(std::move(blocks), {.isHeading = true}), {}); }

/// On paper of one colour a picture becomes dots of its own size: what is light stays white, what is dark gets black.
static QImage inDots(const QImage &picture, QSize dots)
{
    QImage grey = picture.scaled(dots, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).convertToFormat(QImage::Format_Grayscale8);
    for (int y = 0; y < grey.height(); ++y) {
        uchar *line = grey.scanLine(y);
        for (int x = 0; x < grey.width(); ++x)
            line[x] = uchar(std::clamp((int(line[x]) - 64) * 2, 0, 255));
    }
    return grey.convertToFormat(QImage::Format_Mono, Qt::MonoOnly | Qt::DiffuseDither);
}

class Picture : public Element
{
public:
    Picture(const QImage &picture, QSizeF size) : m_picture(picture), m_size(size) {}
    double naturalWidth(const Style &) const override { return m_size.width(); }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        const QSizeF size = width < m_size.width() ? m_size.scaled(width, m_size.height(), Qt::KeepAspectRatio) : m_size;
        const double x = style.offset(size.width(), width);
        return std::make_unique<Whole>(Part{size.height(),
                                            [picture = m_picture, size, x](Canvas &canvas, QPointF at) {
                                                const QRectF area(canvas.toDots(at.x() + x), canvas.toDots(at.y()),
                                                                  canvas.toDots(size.width()), canvas.toDots(size.height()));
                                                const QSize dots = (area.size() / canvas.dot()).toSize();
                                                canvas.painter().setRenderHint(QPainter::SmoothPixmapTransform, !canvas.isOneColour());
                                                canvas.painter().drawImage(area, canvas.isOneColour() ? inDots(picture, dots) : picture);
                                            },
                                            {}});
    }

private:
    const QImage m_picture;
    const QSizeF m_size;
};

Block image(const QString &file, double maxWidth, double maxHeight)
{
    if (file.isEmpty())
        return {};
    QImageReader reader(file);
    reader.setAutoTransform(true);
    reader.setDecideFormatFromContent(true);
    constexpr double dotsPerPoint = 300 / 72.0; // finer ones only make files large
    const QSizeF largest(maxWidth, maxHeight);
    const QSize most = (largest * dotsPerPoint).toSize();
    if (const QSize size = reader.size();
        size.isValid() && (size.width() > most.width() || size.height() > most.height() || reader.format() == "svg"))
        reader.setScaledSize(size.scaled(most, Qt::KeepAspectRatio));
    QImage picture = reader.read();
    if (picture.isNull())
        return {};
    if (picture.hasAlphaChannel()) { // paper is white
        QImage onWhite(picture.size(), QImage::Format_RGB32);
        onWhite.fill(Qt::white);
        QPainter(&onWhite).drawImage(0, 0, picture);
        picture = onWhite;
    }
    return made<Picture>(picture, QSizeF(picture.size()).scaled(largest, Qt::KeepAspectRatio));
}

}
