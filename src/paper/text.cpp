#include "base/fontfiles.h"
#include "paper/element.h"
#include <QTextLayout>

namespace paper {

/// Letters are laid out in twentieths of a point, where no device's resolution moves them.
constexpr double fineness = 20;

static QFont fontOf(const Style &style)
{
    QFont font;
    font.setFamilies({style.family, ownFontFamily()});
    font.setPixelSize(std::max(1, int(std::lround(style.size * style.fontFactor * fineness))));
    font.setBold(style.isBold);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

/// Names, amounts and dates keep their own direction on every paper: "12-AB/7", "-5", "25 Kg".
static Qt::LayoutDirection directionOf(const QString &text) { return text.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight; }

int pointOf(const QString &text)
{
    const auto isDigit = [](QChar letter) { return letter >= u'0' && letter <= u'9'; };
    const auto first = std::find_if(text.begin(), text.end(), [=](QChar letter) { return isDigit(letter) || letter.isLetter(); });
    const auto point = std::find_if_not(first, text.end(), isDigit);
    auto end = point;
    if (text.end() - point > 1 && *point == u'.')
        end = std::find_if_not(point + 1, text.end(), isDigit);
    return point == first || std::any_of(end, text.end(), isDigit) ? -1 : int(point - text.begin());
}

/// The right edge of the last digit before the decimal point.
static double pointAt(const QTextLine &line, int point) { return line.cursorToX(point - 1, QTextLine::Trailing); }

/// Lines that are laid out, and how far the pages have taken them.
class TextFlow : public Flow
{
public:
    TextFlow(const QString &text, const TextStyle &own, double width, const Style &style)
        : m_layout(std::make_shared<QTextLayout>(text, fontOf(style))), m_line(own.line), m_colour(style.colour)
    {
        constexpr double smallest = 0.6; // of the size; a word that needs less is divided after all
        if (const double words = layOut(QTextOption::WordWrap, width, style); words > width) {
            QFont font = m_layout->font();
            if (width > smallest * words)
                font.setPixelSize(int(font.pixelSize() * width / words));
            m_layout->setFont(font);
            layOut(QTextOption::WrapAtWordBoundaryOrAnywhere, width, style);
        }
    }

    int lines() const { return m_layout->lineCount(); }
    int endOfLine(int line) const { return m_layout->lineAt(line).textStart() + m_layout->lineAt(line).textLength(); }

    std::optional<Part> next(double room, bool isWholePage) override
    {
        int end = m_next;
        double height = 0;
        while (end < lines() && height + heightOf(end) <= room)
            height += heightOf(end++);
        if (end < lines() && !isWholePage)
            return {};
        if (end == m_next) // a page lower than a line
            height = heightOf(end++);
        const int first = std::exchange(m_next, end);
        return Part{height,
                    [=, layout = m_layout, line = m_line, colour = m_colour](Canvas &canvas, QPointF at) {
                        paint(canvas, at, *layout, first, end, line, colour);
                    },
                    {}};
    }
    bool isAtEnd() const override { return m_next == lines(); }

private:
    /// How wide the widest line is.
    double layOut(QTextOption::WrapMode wrapMode, double width, const Style &style)
    {
        QTextOption option;
        option.setTextDirection(directionOf(m_layout->text()));
        option.setWrapMode(wrapMode);
        const bool isCentred = style.align == Align::Centre || style.align == Align::Figures;
        const bool isLeft = (style.align == Align::End) == style.isRightToLeft;
        option.setAlignment(isCentred ? Qt::AlignHCenter : (isLeft ? Qt::AlignLeft : Qt::AlignRight) | Qt::AlignAbsolute);
        option.setUseDesignMetrics(true);
        m_layout->setTextOption(option);
        const int point = style.align == Align::Figures ? pointOf(m_layout->text()) : -1;
        double y = 0, widest = 0;
        m_layout->beginLayout();
        for (QTextLine line = m_layout->createLine(); line.isValid(); line = m_layout->createLine()) {
            line.setLineWidth(width * fineness);
            const double height = heightOf(line);
            double x = 0;
            if (point > line.textStart() && point <= line.textStart() + line.textLength()) {
                const QRectF letters = line.naturalTextRect();
                x = std::clamp(style.point * fineness - pointAt(line, point), std::min(-letters.left(), 0.0),
                               std::max(width * fineness - letters.right(), 0.0));
            }
            line.setPosition({x, y + (height - line.height()) / 3});
            y += height;
            widest = std::max(widest, line.naturalTextWidth() / fineness);
        }
        m_layout->endLayout();
        return widest;
    }
    /// Some Arabic letters reach below what their font calls a line.
    double heightOf(const QTextLine &line) const { return std::max(line.height(), 1.3 * m_layout->font().pixelSize()); }
    double heightOf(int line) const { return heightOf(m_layout->lineAt(line)) / fineness; }

    static void paint(Canvas &canvas, QPointF at, const QTextLayout &layout, int first, int end, TextStyle::Line decoration,
                      const QColor &colour)
    {
        QPainter &painter = canvas.painter();
        painter.save();
        painter.setPen(canvas.ink(colour));
        painter.translate(at);
        painter.scale(1 / fineness, 1 / fineness);
        const double top = layout.lineAt(first).y() - layout.lineAt(0).y();
        const int start = layout.lineAt(first).textStart(), last = end - 1;
        canvas.note(layout.text().mid(start, layout.lineAt(last).textStart() + layout.lineAt(last).textLength() - start), at.y());
        for (int i = first; i < end; ++i)
            layout.lineAt(i).draw(&painter, {0, -top});
        painter.restore();
        if (decoration == TextStyle::NoLine)
            return;
        const double size = layout.font().pixelSize() / fineness;
        for (int i = first; i < end; ++i) {
            const QTextLine line = layout.lineAt(i);
            const QRectF letters = line.naturalTextRect();
            const double baseline = at.y() + (line.y() - top + line.ascent()) / fineness;
            const double y = baseline + (decoration == TextStyle::Through ? -0.35 : 0.15) * size;
            canvas.line(at.x() + letters.left() / fineness, at.x() + letters.right() / fineness, y, size / 16, colour);
        }
    }

    const std::shared_ptr<QTextLayout> m_layout; // parts outlive the flow
    const TextStyle::Line m_line;
    const QColor m_colour;
    int m_next = 0;
};

/// Without a limit to its width.
template <class Use> static void layOutWhole(const QString &text, const Style &style, Use use)
{
    QTextLayout layout(text, fontOf(style));
    QTextOption option;
    option.setTextDirection(directionOf(text));
    option.setWrapMode(QTextOption::ManualWrap);
    option.setUseDesignMetrics(true);
    layout.setTextOption(option);
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        line.setLineWidth(1e6);
        use(line);
    }
    layout.endLayout();
}

Reach reachOf(const QString &figure, const Style &style)
{
    Reach reach;
    layOutWhole(figure, style, [&, point = pointOf(figure)](const QTextLine &line) {
        const QRectF letters = line.naturalTextRect();
        reach = {(pointAt(line, point) - letters.left()) / fineness, (letters.right() - pointAt(line, point)) / fineness};
    });
    return reach;
}

class Text : public Element
{
public:
    Text(const QString &text, const TextStyle &own) : m_text(text), m_own(own)
    {
        m_text.remove(u'\r').replace(u'\n', QChar::LineSeparator);
    }

    double naturalWidth(const Style &style) const override
    {
        double width = 0;
        layOutWhole(m_text, style.with(m_own), [&](const QTextLine &line) { width = std::max(width, line.naturalTextWidth()); });
        return (width + 1) / fineness; // never wrapped by a rounding
    }
    void eachText(const std::function<void(const QString &)> &use) const override { use(m_text); }

    std::unique_ptr<Flow> flow(double width, const Style &around) const override
    {
        const Style style = around.with(m_own);
        auto flow = std::make_unique<TextFlow>(m_text, m_own, width, style);
        if (m_own.maxLines == 0 || flow->lines() <= m_own.maxLines)
            return flow;
        for (int length = flow->endOfLine(m_own.maxLines - 1); length >= 0; --length) {
            flow = std::make_unique<TextFlow>(m_text.left(length).trimmed() + QChar(0x2026), m_own, width, style);
            if (flow->lines() <= m_own.maxLines)
                break;
        }
        return flow;
    }

    bool leads() const override { return m_own.isHeading; }

private:
    QString m_text;
    const TextStyle m_own;
};

Block text(const QString &text, const TextStyle &style) { return text.isEmpty() ? Block() : made<Text>(text, style); }
Block::Block(const QString &text) : Block(paper::text(text, {})) {}

}
