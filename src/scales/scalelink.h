#pragma once
#include "records/scales.h"
#include "scales/scalepace.h"
#include "scales/weightframes.h"
#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <QVariantMap>
#include <memory>
#include <qqmlintegration.h>

class DeviceLink;
class Json;

/// The live connection to one smart scale. It opens with the scale that it is given, and again whenever it is lost.
class ScaleLink : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap scale READ scaleMap WRITE setScaleMap NOTIFY scaleChanged) ///< a record of smart scales; empty for none
    Q_PROPERTY(Status status READ status NOTIFY statusChanged)
    Q_PROPERTY(double weight READ weight NOTIFY weighed) ///< kg; not a number while nobody knows
    Q_PROPERTY(bool stable READ stable NOTIFY weighed)
public:
    enum Status { Disconnected, Connecting, Connected };
    Q_ENUM(Status)

    explicit ScaleLink(QObject *parent = nullptr);
    ~ScaleLink() override;

    QVariantMap scaleMap() const;
    void setScaleMap(const QVariantMap &scale);
    Status status() const { return m_status; }
    double weight() const { return m_reading.weight; }
    bool stable() const { return m_reading.isStable; }

    Q_INVOKABLE void reconnect();
    /// Whether two records lead to the same device.
    Q_INVOKABLE static bool isSameScale(const QVariantMap &one, const QVariantMap &other);

signals:
    void scaleChanged();
    void statusChanged();
    void weighed();

private:
    void open();
    std::unique_ptr<DeviceLink> openDevice();
    std::unique_ptr<DeviceLink> openBluetooth();
    std::unique_ptr<DeviceLink> openServer();
    void close();
    void opened();
    void lost(const QString &reason);
    void take(const std::optional<ScaleReading> &reading);
    void setStatus(Status status);

    std::optional<SmartScale> m_scale;
    Status m_status = Disconnected;
    ScaleReading m_reading;
    WeightFrames m_frames;
    std::unique_ptr<DeviceLink> m_device;
    QTimer m_retry, m_silence;
    QElapsedTimer m_clock;
    ScalePace m_pace;
    int m_failures = 0; ///< since it was connected last
    QString m_problem;  ///< that the log has
};
