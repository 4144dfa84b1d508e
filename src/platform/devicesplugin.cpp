#include "platform/devices.h"
#include <QBluetoothDeviceDiscoveryAgent>
#include <QLowEnergyController>
#include <QPointer>
#include <QSerialPort>
#include <QSerialPortInfo>
#include <QThread>
#include <QTimer>
#include <QWebSocket>

/// Calls its owner's listener later, on the thread that made it, and not at all once it is gone.
class Teller
{
public:
    template <class... Values>
    void tell(const std::function<void(const Values &...)> &listener, const std::type_identity_t<Values> &...values)
    {
        QMetaObject::invokeMethod(
            &m_here, [=] { listener(values...); }, Qt::QueuedConnection);
    }

private:
    QObject m_here;
};

/// Has a thread of its own, because some ports take seconds to open: those that lead to a Bluetooth device that is switched off.
/// Nobody waits for such a port, also not to be rid of it; its thread ends by itself.
class SerialLink : public DeviceLink
{
public:
    SerialLink(const QString &name, int baudRate, const DeviceEvents &events, QObject *threads) : m_thread(new QThread(threads))
    {
        auto *port = new QSerialPort(name);
        port->setBaudRate(baudRate);
        port->moveToThread(m_thread);
        // By way of the thread's own object, which lives on this side: the link may be going while the port speaks.
        const auto tell = [thread = m_thread, link = QPointer(&m_here)](const std::function<void()> &listener) {
            QMetaObject::invokeMethod(
                thread,
                [=] {
                    if (link)
                        listener();
                },
                Qt::QueuedConnection);
        };
        QObject::connect(port, &QSerialPort::readyRead, port,
                         [=] { tell([received = events.received, bytes = port->readAll()] { received(bytes); }); });
        QObject::connect(port, &QSerialPort::errorOccurred, port, [=](QSerialPort::SerialPortError error) {
            if (error != QSerialPort::NoError)
                tell([lost = events.lost, reason = port->errorString()] { lost(reason); });
        });
        QObject::connect(m_thread, &QThread::started, port, [=] {
            if (port->open(QIODevice::ReadWrite))
                tell(events.opened);
        });
        QObject::connect(m_thread, &QThread::finished, port, &QObject::deleteLater);
        QObject::connect(m_thread, &QThread::finished, m_thread, &QObject::deleteLater);
        m_thread->start();
    }
    ~SerialLink() override
    {
        m_thread->quit();
        m_thread->wait(200); // ms; an open port closes at once, and can then be opened again
    }

private:
    QObject m_here;
    QThread *m_thread;
};

class QtWebSocketLink : public WebSocketLink
{
public:
    QtWebSocketLink(const QUrl &url, const DeviceEvents &events)
    {
        const auto end = [=, this] {
            m_teller.tell(events.lost, m_socket.closeReason().isEmpty() ? m_socket.errorString() : m_socket.closeReason());
        };
        QObject::connect(&m_socket, &QWebSocket::connected, &m_socket, [=, this] { m_teller.tell(events.opened); });
        QObject::connect(&m_socket, &QWebSocket::textMessageReceived, &m_socket,
                         [=, this](const QString &text) { m_teller.tell(events.received, text.toUtf8()); });
        QObject::connect(&m_socket, &QWebSocket::disconnected, &m_socket, end);
        QObject::connect(&m_socket, qOverload<QAbstractSocket::SocketError>(&QWebSocket::error), &m_socket, end);
        m_socket.open(url);
    }
    void send(const QString &text) override { m_socket.sendTextMessage(text); }

private:
    Teller m_teller;
    QWebSocket m_socket;
};

class LowEnergyLink : public BluetoothLink
{
public:
    LowEnergyLink(const QString &address, const BluetoothEvents &events)
    {
        QBluetoothDeviceInfo device(QBluetoothAddress(address), {}, 0);
        device.setCoreConfigurations(QBluetoothDeviceInfo::LowEnergyCoreConfiguration);
        m_controller.reset(QLowEnergyController::createCentral(device));
        QLowEnergyController *controller = m_controller.get();
        QObject::connect(controller, &QLowEnergyController::connected, controller, [=, this] {
            m_patience.stop();
            m_teller.tell(events.opened);
            controller->discoverServices();
        });
        QObject::connect(controller, &QLowEnergyController::discoveryFinished, controller, [=, this] { readServices(events); });
        QObject::connect(controller, &QLowEnergyController::errorOccurred, controller,
                         [=, this] { m_teller.tell(events.lost, controller->errorString()); });
        QObject::connect(controller, &QLowEnergyController::disconnected, controller,
                         [=, this] { m_teller.tell(events.lost, controller->errorString()); });
        QObject::connect(&m_patience, &QTimer::timeout, controller, [=, this] { m_teller.tell(events.lost, QStringLiteral("no answer")); });
        m_patience.setSingleShot(true);
        m_patience.start(60'000);
        controller->connectToDevice();
    }

    void listen(const BluetoothChannel &channel) override
    {
        for (QLowEnergyService *service : m_services) {
            const QLowEnergyCharacteristic value = service->characteristic(QBluetoothUuid(channel.id));
            if (service->serviceUuid() != QBluetoothUuid(channel.service) || !value.isValid())
                continue;
            const bool notifies = value.properties().testFlag(QLowEnergyCharacteristic::Notify);
            service->writeDescriptor(value.clientCharacteristicConfiguration(), notifies ? QLowEnergyCharacteristic::CCCDEnableNotification
                                                                                         : QLowEnergyCharacteristic::CCCDEnableIndication);
        }
    }

private:
    void readServices(const BluetoothEvents &events)
    {
        for (const QBluetoothUuid &id : m_controller->services())
            if (QLowEnergyService *service = m_controller->createServiceObject(id, m_controller.get()))
                m_services.append(service);
        for (QLowEnergyService *service : m_services) {
            QObject::connect(service, &QLowEnergyService::stateChanged, service, [=, this] { describe(events); });
            QObject::connect(service, &QLowEnergyService::characteristicChanged, service,
                             [=, this](const QLowEnergyCharacteristic &value, const QByteArray &bytes) {
                                 m_teller.tell(events.received, value.uuid().toString(QUuid::WithoutBraces), bytes);
                             });
            service->discoverDetails(QLowEnergyService::SkipValueDiscovery);
        }
        describe(events);
    }

    /// Once all services have said what they have.
    void describe(const BluetoothEvents &events)
    {
        using Service = QLowEnergyService;
        using Value = QLowEnergyCharacteristic;
        QList<BluetoothChannel> channels;
        for (const Service *service : m_services) {
            if (service->state() == Service::RemoteService || service->state() == Service::RemoteServiceDiscovering)
                return;
            for (const Value &value : service->characteristics()) {
                const auto can = [&value](Value::PropertyTypes any) { return bool(value.properties() & any); };
                channels.append({service->serviceUuid().toString(QUuid::WithoutBraces), value.uuid().toString(QUuid::WithoutBraces),
                                 can(Value::Notify), can(Value::Indicate), can(Value::Read), can(Value::Write | Value::WriteNoResponse)});
            }
        }
        if (!std::exchange(m_isDescribed, true)) // they also change when the device goes
            m_teller.tell(events.described, channels);
    }

    Teller m_teller;
    QTimer m_patience;
    bool m_isDescribed = false;
    QList<QLowEnergyService *> m_services;
    std::unique_ptr<QLowEnergyController> m_controller; // tells of its end
};

class BluetoothSearch : public DeviceLink
{
public:
    BluetoothSearch(const std::function<void(const BluetoothDevice &)> &found, const std::function<void(const QString &)> &failed)
    {
        const auto tell = [=, this](const QBluetoothDeviceInfo &device) {
            const QString address = device.address().toString(), name = device.name();
            if (!name.isEmpty() && name != QString(address).replace(u':', u'-')) // how the system calls those without a name
                m_teller.tell(found, {address, name});
        };
        using Agent = QBluetoothDeviceDiscoveryAgent;
        QObject::connect(&m_agent, &Agent::deviceDiscovered, &m_agent, tell);
        QObject::connect(&m_agent, &Agent::deviceUpdated, &m_agent, tell); // the name may come later
        QObject::connect(&m_agent, &Agent::errorOccurred, &m_agent, [=, this] { m_teller.tell(failed, m_agent.errorString()); });
        m_agent.setLowEnergyDiscoveryTimeout(0); // until it is deleted
        m_agent.start(Agent::LowEnergyMethod);
    }

private:
    Teller m_teller;
    QBluetoothDeviceDiscoveryAgent m_agent;
};

class DevicesPlugin : public QObject, public Devices
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.Devices")
    Q_INTERFACES(Devices)
public:
    ~DevicesPlugin() override
    {
        for (QThread *thread : findChildren<QThread *>()) { // whose code goes with the plug-in
            thread->quit();
            thread->wait();
        }
    }
    QStringList serialPorts() override
    {
        QStringList names;
        for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
            names.append(port.portName());
        return names;
    }
    std::unique_ptr<DeviceLink> openSerialPort(const QString &port, int baudRate, const DeviceEvents &events) override
    {
        return std::make_unique<SerialLink>(port, baudRate, events, this);
    }
    std::unique_ptr<WebSocketLink> openWebSocket(const QUrl &url, const DeviceEvents &events) override
    {
        return std::make_unique<QtWebSocketLink>(url, events);
    }
    std::unique_ptr<BluetoothLink> openBluetooth(const QString &address, const BluetoothEvents &events) override
    {
        return std::make_unique<LowEnergyLink>(address, events);
    }
    std::unique_ptr<DeviceLink> searchBluetooth(const std::function<void(const BluetoothDevice &)> &found,
                                                const std::function<void(const QString &)> &failed) override
    {
        return std::make_unique<BluetoothSearch>(found, failed);
    }
};

#include "devicesplugin.moc"
