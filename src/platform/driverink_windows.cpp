#include "platform/driverink_windows.h"
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QPixmap>

constexpr int fineness = 16; ///< parts of a dot, in which the system reckons shapes

void DriverInk::setContext(HDC context)
{
    m_error = context ? 0 : GetLastError();
    DeleteDC(std::exchange(m_context, context));
}

bool DriverInk::isWell(bool result)
{
    if (!result && m_error == 0)
        m_error = GetLastError();
    return result;
}

bool DriverInk::begin(QPaintDevice *)
{
    DOCINFOW job{};
    job.cbSize = sizeof(job);
    job.lpszDocName = m_job.c_str();
    if (!m_context || !isWell(StartDocW(m_context, &job) > 0))
        return false;
    if (startPage())
        return true;
    AbortDoc(m_context);
    return false;
}

bool DriverInk::startPage()
{
    if (!isWell(StartPage(m_context) > 0))
        return false;
    SetMapMode(m_context, MM_ANISOTROPIC);
    SetWindowExtEx(m_context, fineness, fineness, nullptr);
    SetViewportExtEx(m_context, 1, 1, nullptr);
    SetViewportOrgEx(m_context, -capability(PHYSICALOFFSETX), -capability(PHYSICALOFFSETY), nullptr); // the corner of the sheet
    SetStretchBltMode(m_context, COLORONCOLOR);
    return true;
}

bool DriverInk::newPage() { return isWell(EndPage(m_context) > 0) && startPage(); }

bool DriverInk::end()
{
    if (m_error == 0 && isWell(EndPage(m_context) > 0) && isWell(EndDoc(m_context) > 0))
        return true;
    AbortDoc(m_context);
    return false;
}

void DriverInk::updateState(const QPaintEngineState &state)
{
    if (state.state() & DirtyTransform)
        m_transform = state.transform();
    if (state.state() & DirtyPen)
        m_pen = state.pen();
    if (state.state() & DirtyBrush)
        m_brush = state.brush();
}

/// Painters take a printer's dots for square.
QTransform DriverInk::toDots() const
{
    return m_transform * QTransform::fromScale(1, double(capability(LOGPIXELSY)) / capability(LOGPIXELSX));
}

void DriverInk::fill(const QPainterPath &shape, const QColor &colour)
{
    const QPainterPath path = (toDots() * QTransform::fromScale(fineness, fineness)).map(shape);
    const auto point = [&path](int i) { return POINT{qRound(path.elementAt(i).x), qRound(path.elementAt(i).y)}; };
    BeginPath(m_context);
    for (int i = 0; i < path.elementCount(); ++i) {
        const POINT to = point(i);
        switch (path.elementAt(i).type) {
        case QPainterPath::MoveToElement: MoveToEx(m_context, to.x, to.y, nullptr); break;
        case QPainterPath::LineToElement: LineTo(m_context, to.x, to.y); break;
        default:
            const POINT curve[] = {to, point(i + 1), point(i + 2)};
            PolyBezierTo(m_context, curve, 3);
            i += 2;
        }
    }
    EndPath(m_context);
    SetPolyFillMode(m_context, path.fillRule() == Qt::WindingFill ? WINDING : ALTERNATE);
    const HGDIOBJ before = SelectObject(m_context, CreateSolidBrush(RGB(colour.red(), colour.green(), colour.blue())));
    FillPath(m_context);
    DeleteObject(SelectObject(m_context, before));
}

void DriverInk::drawPath(const QPainterPath &path)
{
    if (m_brush.style() != Qt::NoBrush)
        fill(path, m_brush.color());
    if (m_pen.style() != Qt::NoPen)
        fill(QPainterPathStroker(m_pen).createStroke(path), m_pen.color());
}

void DriverInk::drawPolygon(const QPointF *points, int count, PolygonDrawMode mode)
{
    QPainterPath path;
    path.addPolygon(QPolygonF(QList<QPointF>(points, points + count)));
    if (mode != PolylineMode)
        path.closeSubpath();
    drawPath(path);
}

void DriverInk::drawPixmap(const QRectF &target, const QPixmap &picture, const QRectF &source)
{
    drawImage(target, picture.toImage(), source, Qt::AutoColor);
}

void DriverInk::drawImage(const QRectF &target, const QImage &image, const QRectF &source, Qt::ImageConversionFlags)
{
    const QRect place = toDots().mapRect(target).toRect();
    QImage dots = image;
    if (image.depth() > 1 || place.size() != image.size()) {
        dots = QImage(place.size(), QImage::Format_BGR888);
        dots.fill(Qt::white);
        QPainter painter(&dots);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(QRectF(dots.rect()), image, source);
    }
    struct
    {
        BITMAPINFOHEADER header{};
        QRgb colours[2]{};
    } format;
    format.header.biSize = sizeof(format.header);
    format.header.biWidth = dots.width();
    format.header.biHeight = dots.height();
    format.header.biPlanes = 1;
    format.header.biBitCount = WORD(dots.depth());
    for (int i = 0; i < dots.colorCount(); ++i) // of an image of two
        format.colours[i] = dots.color(i) & RGB_MASK;
    dots = dots.mirrored(); // the system begins below
    StretchDIBits(m_context, place.x() * fineness, place.y() * fineness, place.width() * fineness, place.height() * fineness, 0, 0,
                  dots.width(), dots.height(), dots.constBits(), reinterpret_cast<const BITMAPINFO *>(&format), DIB_RGB_COLORS, SRCCOPY);
}
