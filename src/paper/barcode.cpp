#include "paper/barcode.h"
#include "base/numbers.h"
#include "paper/element.h"
#include <QRegularExpression>
#include <zint.h>

namespace paper {

struct Kind
{
    const char *name; ///< as people know it
    int symbology;
    const char *codes; ///< that are read as they are written; zint takes more, and changes them
    bool hasCheckDigit = false;
    bool isArea = false;
    int mode = UNICODE_MODE;
};

static const Kind &kindOf(Barcode kind)
{
    static constexpr char ascii[] = "[ -~]+", all[] = ".+";
    static const Kind kinds[] = {{"ITF-16", BARCODE_C25INTER, "[0-9]{16}", true},
                                 {"ITF-14", BARCODE_C25INTER, "[0-9]{14}", true},
                                 {"EAN-13", BARCODE_EANX, "[0-9]{13}", true},
                                 {"EAN-8", BARCODE_EANX, "[0-9]{8}", true},
                                 {"EAN-5", BARCODE_EANX, "[0-9]{5}"},
                                 {"EAN-2", BARCODE_EANX, "[0-9]{2}"},
                                 {"ISBN", BARCODE_EANX, "97[89][0-9]{10}", true},
                                 {"Code 39", BARCODE_CODE39, "[0-9A-Z. $/+%-]+"},
                                 {"Code 93", BARCODE_CODE93, ascii},
                                 {"UPC-A", BARCODE_UPCA, "[0-9]{12}", true},
                                 {"UPC-E", BARCODE_UPCE, "[01][0-9]{7}"},
                                 {"Code 128", BARCODE_CODE128, ascii},
                                 {"GS1-128", BARCODE_GS1_128, ascii, false, false, GS1_MODE | GS1PARENS_MODE},
                                 {"Telepen", BARCODE_TELEPEN, ascii},
                                 {"QR", BARCODE_QRCODE, all, false, true},
                                 {"Codabar", BARCODE_CODABAR, "[A-D][0-9$:/.+-]+[A-D]"},
                                 {"PDF417", BARCODE_PDF417, all, false, true},
                                 {"Data Matrix", BARCODE_DATAMATRIX, all, false, true},
                                 {"Aztec", BARCODE_AZTEC, all, false, true},
                                 {"RM4SCC", BARCODE_RM4SCC, "[0-9A-Z]+"},
                                 {"POSTNET", BARCODE_POSTNET, "[0-9]+"},
                                 {"ITF", BARCODE_C25INTER, "([0-9][0-9])+"}};
    return kinds[int(kind)];
}

const QStringList &barcodeNames()
{
    static const QStringList names = [] {
        QStringList all;
        for (int kind = 0; kind <= int(Barcode::Itf); ++kind)
            all.append(QLatin1String(kindOf(Barcode(kind)).name));
        return all;
    }();
    return names;
}

bool isArea(Barcode kind) { return kindOf(kind).isArea; }

/// What the bars say: the code, in one of the spellings by which it is found again. Nothing when the kind can't say it.
static QString readable(const Kind &kind, const QString &code)
{
    const QRegularExpression codes(QRegularExpression::anchoredPattern(QLatin1String(kind.codes)));
    for (const QString &text : codeSpellings(code))
        if (codes.match(text).hasMatch() && (!kind.hasCheckDigit || text.back() == checkDigit(text.chopped(1))))
            return text;
    return {};
}

/// Black and white modules. A row is as high as `heights` says, counted in modules.
struct Modules
{
    int columns = 0;
    std::vector<std::vector<bool>> rows;
    std::vector<double> heights;
};

static std::optional<Modules> encoded(Barcode barcode, const QString &code)
{
    const Kind &kind = kindOf(barcode);
    QByteArray text = readable(kind, code).toUtf8();
    if (text.isEmpty())
        return {};
    if (kind.hasCheckDigit && kind.symbology != BARCODE_C25INTER)
        text.chop(1); // zint adds the check digit itself, and takes eight digits for the end of thirteen
    const std::unique_ptr<zint_symbol, decltype(&ZBarcode_Delete)> symbol(ZBarcode_Create(), ZBarcode_Delete);
    symbol->symbology = kind.symbology;
    symbol->input_mode = kind.mode;
    if (ZBarcode_Encode(symbol.get(), reinterpret_cast<const unsigned char *>(text.constData()), int(text.size())) >= ZINT_ERROR)
        return {};
    Modules modules{symbol->width};
    for (int row = 0; row < symbol->rows; ++row) {
        std::vector<bool> &line = modules.rows.emplace_back(symbol->width);
        for (int column = 0; column < symbol->width; ++column)
            line[column] = symbol->encoded_data[row][column / 8] >> column % 8 & 1;
        modules.heights.push_back(symbol->row_height[row] > 0 ? symbol->row_height[row] : 1);
    }
    return modules;
}

class BarcodeFlow : public Flow
{
public:
    BarcodeFlow(const Modules &modules, bool isArea, double height, const Block &otherwise, double width, const Style &style)
        : m_modules(modules), m_isArea(isArea), m_height(height), m_otherwise(otherwise), m_width(width), m_style(style)
    {}

    std::optional<Part> next(double room, bool isWholePage) override
    {
        const double quiet = m_isArea ? 2 : 10; // modules that stay white at each side
        const double above = m_isArea ? 1 : 0;  // and above and below: no scanner finds a Data Matrix that touches a text
        double rows = 2 * above;
        for (double height : m_modules.heights)
            rows += height;
        const double least = m_isArea ? std::max(rows * m_style.dot, m_height) : m_height;
        if (least > room && !isWholePage)
            return {};
        const double widest = m_width / (m_modules.columns + 2 * quiet);
        const double highest = room < endless ? room : least;
        if (m_otherwise && (m_modules.columns * m_style.dot > m_width + 2 * m_style.margin || (m_isArea && rows * m_style.dot > room))) {
            m_isAtEnd = true;
            return m_otherwise->flow(m_width, m_style)->next(room, true);
        }
        const double module = m_isArea ? std::min(widest, highest / rows) : widest;
        const double height = m_isArea ? module * rows : std::min(m_height, room);
        m_isAtEnd = true;
        return Part{height,
                    [=, modules = m_modules, width = m_width, style = m_style, isArea = m_isArea](Canvas &canvas, QPointF at) {
                        // A scanner tells widths apart, so each module has the same number of dots.
                        const double size = std::max(std::floor(module / canvas.dot() + 1e-6) * canvas.dot(), canvas.dot());
                        const double unit = isArea ? size : height / rows;
                        const double left = at.x() + style.offset((modules.columns + 2 * quiet) * size, width) + quiet * size;
                        double y = canvas.toDots(at.y() + above * unit);
                        for (size_t row = 0; row < modules.rows.size(); y += modules.heights[row++] * unit)
                            paintRow(canvas, modules.rows[row], canvas.toDots(left), y, size, modules.heights[row] * unit);
                    },
                    {}};
    }
    bool isAtEnd() const override { return m_isAtEnd; }

private:
    static void paintRow(Canvas &canvas, const std::vector<bool> &row, double left, double y, double size, double height)
    {
        for (size_t from = 0, to; from < row.size(); from = to) {
            for (to = from + 1; to < row.size() && row[to] == row[from]; ++to) {
            }
            if (row[from])
                canvas.fill(QRectF(left + double(from) * size, y, double(to - from) * size, height), Qt::black);
        }
    }

    const Modules m_modules;
    const bool m_isArea;
    const double m_height;
    const Block m_otherwise;
    const double m_width;
    const Style m_style;
    bool m_isAtEnd = false;
};

class BarcodeBlock : public Element
{
public:
    BarcodeBlock(Modules modules, bool isArea, double height, const Block &otherwise)
        : m_modules(std::move(modules)), m_isArea(isArea), m_height(height), m_otherwise(otherwise)
    {}
    double naturalWidth(const Style &) const override { return endless; }
    std::unique_ptr<Flow> flow(double width, const Style &style) const override
    {
        return std::make_unique<BarcodeFlow>(m_modules, m_isArea, m_height, m_otherwise, width, style);
    }

private:
    const Modules m_modules;
    const bool m_isArea;
    const double m_height;
    const Block m_otherwise;
};

Block barcode(Barcode kind, const QString &code, double height, const Block &otherwise)
{
    std::optional<Modules> modules = encoded(kind, code);
    return modules ? made<BarcodeBlock>(std::move(*modules), kindOf(kind).isArea, height, otherwise) : Block();
}

}
