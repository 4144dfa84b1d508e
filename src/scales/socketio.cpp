/*
 * Speaks the part of Socket.IO that a scale server needs, over a WebSocket. The server's first
 * packet is answered with a request to join, and only when that is granted does the listener hear
 * `opened`; from then on send() may be used and events arrive through `received`. Every packet
 * restarts m_patience, so a server that falls silent ends the link just as a closed socket, a
 * refusal or unreadable data does.
 */
#include "scales/socketio.h"
#include "base/failure.h"

/// Calls a listener that may delete the link, and itself with it.
template <class Listener, class... Values> static void tell(Listener listener, const Values &...values) { listener(values...); }

SocketIoLink::SocketIoLink(const QString &address, const Events &events) : m_events(events)
{
    QUrl url(address.contains(QLatin1String("://")) ? address.trimmed() : QStringLiteral("http://") + address.trimmed());
    if (url.path().size() > 1)
        m_part = url.path() + u',';
    url.setScheme(url.scheme() == QLatin1String("https") || url.scheme() == QLatin1String("wss") ? QStringLiteral("wss")
                                                                                                 : QStringLiteral("ws"));
    url.setPath(QStringLiteral("/socket.io/"));
    url.setQuery(QStringLiteral("EIO=4&transport=websocket"));

    m_patience.setSingleShot(true);
    m_patience.callOnTimeout([this] { end(QStringLiteral("no answer")); });
    // Runs before the socket is opened, so a server that never answers is noticed too.
    m_patience.start(m_silence);
    m_socket = devices().openWebSocket(url, {.opened = [] {},
                                             .received = [this](const QByteArray &packet) { read(packet); },
                                             .lost = [this](const QString &reason) { end(reason); }});
}

void SocketIoLink::send(const QString &event, const Json &value)
{
    // With the part "/scales," this sends 42/scales,["subscribe",{...}].
    m_socket->send(QStringLiteral("42") + m_part + QString::fromUtf8(Json(Json::Array{event, value}).toText()));
}

void SocketIoLink::end(const QString &reason)
{
    m_patience.stop();
    // Stays the last step, since the listener may have deleted this link when it returns.
    tell(m_events.lost, reason);
}

void SocketIoLink::read(const QByteArray &packet)
{
    m_patience.start(m_silence);
    try {
        if (packet.startsWith('0')) { // the server's first word
            const Json session = Json::parse(packet.sliced(1));
            const Json &interval = session[QStringLiteral("pingInterval")], &timeout = session[QStringLiteral("pingTimeout")];
            // An interval of 25000 and a timeout of 20000 allow 45000 ms of silence. The timer was
            // already started with the old value, so this counts from the next packet on. Without
            // both numbers the old value stays.
            if (interval.isNumber() && timeout.isNumber())
                m_silence = int(std::clamp(interval.toDouble() + timeout.toDouble(), 2'000.0, 600'000.0)); // whatever it says
            m_socket->send(QStringLiteral("40") + m_part);
        } else if (packet.startsWith('1')) {
            end(QStringLiteral("closed by the server"));
        } else if (packet.startsWith('2')) {
            m_socket->send(QStringLiteral("3")); // still here
        } else if (packet.startsWith('4')) {
            readMessage(packet.sliced(1));
        }
    } catch (const Failure &failure) {
        end(QString::fromUtf8(failure.what()));
    }
}

void SocketIoLink::readMessage(const QByteArray &message)
{
    if (message.startsWith('0')) {
        tell(m_events.opened);
    } else if (message.startsWith('1') || message.startsWith('4')) { // sent away, or not let in
        end(QString::fromUtf8(message.sliced(1)));
    } else if (message.startsWith('2')) {
        // From 2/scales,7["reading",{...}] only the array is parsed. Without a bracket indexOf()
        // gives -1, which max() turns into 0, as sliced() takes no negative position.
        const Json event = Json::parse(message.sliced(std::max<qsizetype>(0, message.indexOf('[')))); // behind the part and a number
        const auto values = event.as<Json::Array>();
        // An empty array or a first value that is no text has no event name and is passed over.
        const QString *name = values && !values->empty() ? values->front().as<QString>() : nullptr;
        if (name)
            tell(m_events.received, *name, values->size() > 1 ? (*values)[1] : Json());
    }
}
