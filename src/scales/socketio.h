#pragma once
#include "base/json.h"
#include "platform/devices.h"
#include <QTimer>

/// One connection to a Socket.IO server (protocol 5), by web socket only.
class SocketIoLink : public DeviceLink
{
public:
    struct Events
    {
        std::function<void()> opened;
        std::function<void(const QString &name, const Json &value)> received;
        std::function<void(const QString &reason)> lost;
    };
    /// An address such as "192.168.1.20:3000" or "https://scales.example/counter", where the path names a part of the server.
    SocketIoLink(const QString &address, const Events &events);

    void send(const QString &event, const Json &value);

private:
    void read(const QByteArray &packet);
    void readMessage(const QByteArray &message);
    void end(const QString &reason);

    const Events m_events;
    QString m_part; ///< as it stands before a message: nothing, or "/counter,"
    QTimer m_patience;
    int m_silence = 20'000; ///< ms without a word from the server after which it is gone
    std::unique_ptr<WebSocketLink> m_socket;
};
