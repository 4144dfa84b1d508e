#include "platform/devices.h"
#include <QObject>
#include <QTimer>
#include <stdexcept>

/// Calls back later, as a device does.
class FakeLink : public BluetoothLink
{
public:
    void later(const std::function<void()> &call) { QMetaObject::invokeMethod(&m_here, call, Qt::QueuedConnection); }
    void listen(const BluetoothChannel &channel) override
    {
        if (channel.id == speakingChannel)
            later([this, channel] { received(channel.id, "WGT:1 1.250  0.000 0 0 0"); });
    }

    QString speakingChannel;
    std::function<void(const QString &, const QByteArray &)> received;

private:
    QObject m_here;
};

/// Takes the place of the program's plug-in for devices in the tests of pages. A serial port sends the weight that it is called by,
/// at 9600 bauds.
/// There are three Bluetooth devices: a scale, one that sends something else, and one that lets nobody in.
class FakeDevicesPlugin : public QObject, public Devices
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.Devices")
    Q_INTERFACES(Devices)
public:
    QStringList serialPorts() override { return {QStringLiteral("COM3")}; }
    std::unique_ptr<DeviceLink> openSerialPort(const QString &port, int baudRate, const DeviceEvents &events) override
    {
        auto link = std::make_unique<FakeLink>();
        bool isWeight = false;
        const QByteArray weight = QByteArray::number(port.toDouble(&isWeight), 'f', 3).rightJustified(6);
        if (isWeight) {
            link->later(events.opened);
            link->later([=] { events.received(baudRate == 9600 ? "WGT:1" + weight + "  0.000 0 0 0\n" : "\xf8\x80\x78"); });
        } else {
            link->later([=] { events.lost(QStringLiteral("no such port")); });
        }
        return link;
    }
    std::unique_ptr<WebSocketLink> openWebSocket(const QUrl &, const DeviceEvents &) override
    {
        throw std::runtime_error("no network in these tests");
    }
    std::unique_ptr<BluetoothLink> openBluetooth(const QString &address, const BluetoothEvents &events) override
    {
        auto link = std::make_unique<FakeLink>();
        const QString battery = QStringLiteral("0000180f-0000-1000-8000-00805f9b34fb"),
                      level = QStringLiteral("00002a19-0000-1000-8000-00805f9b34fb");
        const QString scale = QStringLiteral("0000ffe0-0000-1000-8000-00805f9b34fb"),
                      weight = QStringLiteral("0000ffe1-0000-1000-8000-00805f9b34fb");
        link->received = events.received;
        if (address.endsWith(u'1'))
            link->speakingChannel = weight;
        if (address.endsWith(u'3')) {
            link->later([=] { events.lost(QStringLiteral("refused")); });
            return link;
        }
        link->later(events.opened);
        link->later([=] { events.described({{battery, level, true, false, true}, {scale, weight, true}}); });
        return link;
    }
    std::unique_ptr<DeviceLink> searchBluetooth(const std::function<void(const BluetoothDevice &)> &found,
                                                const std::function<void(const QString &)> &) override
    {
        auto link = std::make_unique<FakeLink>();
        for (const BluetoothDevice &device : {BluetoothDevice{QStringLiteral("A0:00:00:00:00:01"), QStringLiteral("Counter scale")},
                                              {QStringLiteral("A0:00:00:00:00:02"), QStringLiteral("Headphones")},
                                              {QStringLiteral("A0:00:00:00:00:03"), QStringLiteral("Telephone")}}) {
            link->later([=] { found(device); });
            link->later([=] { found(device); });
        }
        return link;
    }
};

#include "fakedevices.moc"
