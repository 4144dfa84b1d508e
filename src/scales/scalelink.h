#pragma once
#include "records/scales.h"
#include <QObject>
#include <QVariantMap>
#include <qqmlintegration.h>

/// The live connection to one smart scale. It opens with the scale that it is given, and again whenever it is lost.
class ScaleLink : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap scale READ scaleMap WRITE setScaleMap NOTIFY scaleChanged) ///< a record of smart scales; empty for none
    Q_PROPERTY(Status status READ status NOTIFY statusChanged)
    Q_PROPERTY(double weight READ weight NOTIFY weighed) ///< kg; not a number while the scale has not said any
    Q_PROPERTY(double tare READ tare NOTIFY weighed)
    Q_PROPERTY(bool stable READ stable NOTIFY weighed)
public:
    enum Status { Disconnected, Connecting, Connected };
    Q_ENUM(Status)

    explicit ScaleLink(QObject *parent = nullptr);
    ~ScaleLink() override;

    const std::optional<SmartScale> &scale() const { return m_scale; }
    void setScale(const std::optional<SmartScale> &scale);
    QVariantMap scaleMap() const;
    void setScaleMap(const QVariantMap &scale);
    Status status() const { return m_status; }
    double weight() const { return m_weight; }
    double tare() const { return m_tare; }
    bool stable() const { return m_stable; }

    Q_INVOKABLE void reconnect();
    /// Whether this is the link to a scale, also when its record has another name.
    Q_INVOKABLE bool serves(const QVariantMap &scale) const;

signals:
    void scaleChanged();
    void statusChanged();
    void weighed();

private:
    std::optional<SmartScale> m_scale;
    Status m_status = Disconnected;
    double m_weight = qQNaN(), m_tare = qQNaN();
    bool m_stable = false;
};
