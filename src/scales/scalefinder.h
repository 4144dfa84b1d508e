#pragma once
#include "platform/devices.h"
#include <QObject>
#include <QTimer>
#include <QVariantMap>
#include <qqmlintegration.h>

/// Finds a Bluetooth scale, and by what it sends the channel on which its weights come.
class ScaleFinder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Stage stage READ stage NOTIFY changed)
    Q_PROPERTY(QString progress READ progress NOTIFY changed) ///< what is being done, in words
    Q_PROPERTY(bool hasBluetooth READ hasBluetooth NOTIFY changed)
    /// Of the device, each with its `id` and `channels`, whose keys are those of `BluetoothChannel`.
    Q_PROPERTY(QVariantList services READ services NOTIFY changed)
public:
    enum Stage { Scanning, Connecting, Testing, Selecting };
    Q_ENUM(Stage)

    explicit ScaleFinder(QObject *parent = nullptr);

    Stage stage() const { return m_stage; }
    QString progress() const { return m_progress; }
    bool hasBluetooth() const { return m_hasBluetooth; }
    QVariantList services() const;

    Q_INVOKABLE void scan(); ///< begins anew
    Q_INVOKABLE void pick(const QString &address, const QString &name);
    Q_INVOKABLE void choose(const QString &channel); ///< ends with `found`

signals:
    void changed();
    void scanStarted();
    void deviceFound(const QString &address, const QString &name); ///< once for each
    void found(const QVariantMap &scale);                          ///< its `name`, `address` and `notifyUUID`

private:
    void search();
    void listen(const QList<BluetoothChannel> &channels);
    void letChoose(const QString &why);
    void fail(const QString &reason);
    void show(Stage stage, const QString &progress = {});

    Stage m_stage = Scanning;
    QString m_progress;
    bool m_hasBluetooth = true;
    bool m_searchFailed = false; ///< this time
    QStringList m_known;         ///< addresses
    BluetoothDevice m_device;
    QList<BluetoothChannel> m_channels;
    QTimer m_patience;
    std::unique_ptr<DeviceLink> m_search;
    std::unique_ptr<BluetoothLink> m_link;
};
