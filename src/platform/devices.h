#pragma once
#include <QByteArray>
#include <QList>
#include <QString>
#include <QUrl>
#include <QtPlugin>
#include <functional>
#include <memory>

// Connections to devices beside the till. Each is open from the moment it is made, and closes when it is deleted. What it tells
// comes on the thread that made it, never before the maker has it in hand, and a call may delete the connection. `lost` is also
// said of one that could not be opened; nothing comes after it.

class DeviceLink
{
public:
    virtual ~DeviceLink() = default;
};

struct DeviceEvents
{
    std::function<void()> opened;
    std::function<void(const QByteArray &bytes)> received;
    std::function<void(const QString &reason)> lost;
};

class WebSocketLink : public DeviceLink
{
public:
    virtual void send(const QString &text) = 0;
};

struct BluetoothDevice
{
    QString address, name;
};

/// One of the values that a device offers (a "characteristic"), and the service that it belongs to.
struct BluetoothChannel
{
    QString service, id;
    bool notifies = false, indicates = false, canRead = false, canWrite = false;
};

struct BluetoothEvents
{
    std::function<void()> opened;
    std::function<void(const QList<BluetoothChannel> &channels)> described; ///< when it has said what it offers
    std::function<void(const QString &channel, const QByteArray &bytes)> received;
    std::function<void(const QString &reason)> lost;
};

class BluetoothLink : public DeviceLink
{
public:
    virtual void listen(const BluetoothChannel &channel) = 0; ///< to each new value
};

/// What the plug-in for devices offers.
class Devices
{
public:
    virtual ~Devices() = default;
    virtual QStringList serialPorts() = 0;
    virtual std::unique_ptr<DeviceLink> openSerialPort(const QString &port, int baudRate, const DeviceEvents &events) = 0;
    virtual std::unique_ptr<WebSocketLink> openWebSocket(const QUrl &url, const DeviceEvents &events) = 0;
    virtual std::unique_ptr<BluetoothLink> openBluetooth(const QString &address, const BluetoothEvents &events) = 0;
    /// Tells of each device in reach that has a name, maybe more than once, for as long as the search is kept.
    virtual std::unique_ptr<DeviceLink> searchBluetooth(const std::function<void(const BluetoothDevice &)> &found,
                                                        const std::function<void(const QString &reason)> &failed) = 0;
};
Q_DECLARE_INTERFACE(Devices, "talvoro.Devices")

/// Loads the plug-in at the first call: a shop without devices never does. Throws std::runtime_error when it is missing.
Devices &devices();
