#pragma once
#include <QPaintEngine>
#include <QPen>
#include <QTransform>
#include <string>
#include <windows.h>

/// A job that a Windows printer's own driver paints. Letters are shapes for it: Qt's own way has the driver write each part of a line
/// from the left, which costs Arabic its spaces and colons.
class DriverInk : public QPaintEngine
{
public:
    explicit DriverInk(const QString &job) : QPaintEngine(AllFeatures), m_job(job.toStdWString()) {}
    ~DriverInk() override { DeleteDC(m_context); }

    /// Where the next job goes. Takes it over; null when there is none, with the reason in the system's last error.
    void setContext(HDC context);
    int capability(int which) const { return GetDeviceCaps(m_context, which); }
    DWORD error() const { return m_error; } ///< why anything here failed

    bool begin(QPaintDevice *) override;
    bool newPage();
    bool end() override; ///< nothing is printed of a job that has failed

    Type type() const override { return User; }
    void updateState(const QPaintEngineState &state) override;
    void drawPath(const QPainterPath &path) override;
    void drawPolygon(const QPointF *points, int count, PolygonDrawMode mode) override;
    void drawPixmap(const QRectF &target, const QPixmap &picture, const QRectF &source) override;
    void drawImage(const QRectF &target, const QImage &image, const QRectF &source, Qt::ImageConversionFlags) override;

private:
    bool isWell(bool result);
    bool startPage();
    QTransform toDots() const;
    void fill(const QPainterPath &shape, const QColor &colour);

    const std::wstring m_job;
    HDC m_context = nullptr;
    DWORD m_error = 0;
    QTransform m_transform;
    QPen m_pen;
    QBrush m_brush;
};
