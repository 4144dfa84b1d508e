/*
 * Keeps one scale connected and turns what it sends into readings. openDevice() chooses between
 * serial port, Bluetooth and server, and all three report through opened(), take() and lost(). A
 * loss or a failed opening goes through close() and starts m_retry, which calls open() again, so
 * the tries go on until the scale is changed or removed. Each reading passes through take(), which
 * also teaches m_pace how long a silence is normal; m_silence then drops the weight of a scale
 * that has gone quiet, while the status stays Connected.
 */
#include "scales/scalelink.h"
#include "base/failure.h"
#include "records/recordjson.h"
#include "scales/socketio.h"
#include <QUuid>

ScaleLink::ScaleLink(QObject *parent) : QObject(parent)
{
    m_retry.setSingleShot(true);
    m_retry.callOnTimeout(this, &ScaleLink::open);
    m_silence.setSingleShot(true);
    m_silence.callOnTimeout(this, [this] { // it was switched off, or its cable pulled, while the port stays open
        m_reading = {};
        emit weighed();
    });
    // Must run before the first take(), which even close() calls, since that reads the elapsed
    // time.
    m_clock.start();
}

// Defined here because the header only declares DeviceLink, and the unique_ptr needs the whole
// type to delete it.
ScaleLink::~ScaleLink() = default;

static std::optional<SmartScale> scaleIn(const QVariantMap &record)
{
    return record.isEmpty() ? std::nullopt : std::optional(fromJson<SmartScale>(Json::fromVariant(record)));
}

QVariantMap ScaleLink::scaleMap() const { return m_scale ? toJson(*m_scale).toVariant().toMap() : QVariantMap(); }

void ScaleLink::setScaleMap(const QVariantMap &record)
{
    const std::optional<SmartScale> scale = scaleIn(record);
    // Setting an equal record again must not interrupt a working connection.
    if (scale == m_scale)
        return;
    m_scale = scale;
    emit scaleChanged();
    reconnect();
}

bool ScaleLink::isSameScale(const QVariantMap &one, const QVariantMap &other)
{
    // Two empty records are not the same scale: both must hold one.
    const std::optional<SmartScale> a = scaleIn(one), b = scaleIn(other);
    // A port opens only once, at whatever speed.
    return a && b && a->type == b->type && a->port == b->port && a->address.compare(b->address, Qt::CaseInsensitive) == 0 &&
           a->url == b->url && a->scaleId == b->scaleId;
}

void ScaleLink::reconnect()
{
    m_failures = 0;
    m_problem.clear();
    // Ends the old device and any waiting retry first. Without a scale no retry may be left, as
    // open() reads m_scale unchecked.
    close();
    if (m_scale)
        open();
    else
        setStatus(Disconnected);
}

void ScaleLink::open()
{
    setStatus(Connecting);
    try {
        m_device = openDevice();
    } catch (const std::exception &error) {
        // A device that can't even be opened is treated like a lost one, and so is tried again.
        lost(messageOf(error));
    }
}

std::unique_ptr<DeviceLink> ScaleLink::openDevice()
{
    if (m_scale->type == SmartScaleType::Bluetooth)
        return openBluetooth();
    if (m_scale->type == SmartScaleType::Server)
        return openServer();
    // Any type but the two above is a serial port, at 9600 baud where the record names no speed.
    return devices().openSerialPort(m_scale->port, m_scale->baudRate.value_or(9600),
                                    {
                                        .opened = [this] { opened(); },
                                        .received = [this](const QByteArray &bytes) { take(m_frames.read(bytes)); },
                                        .lost = [this](const QString &reason) { lost(reason); },
                                    });
}

/// Usual devices have short ids, such as "FFE1" or "0xFFE1", which stand for long ones.
static QUuid bluetoothId(QString id)
{
    id = id.trimmed();
    if (id.startsWith(QLatin1String("0x"), Qt::CaseInsensitive))
        id.remove(0, 2);
    // "0xFFE1" has lost its prefix by now and is filled up to "0000FFE1", which gives
    // 0000FFE1-0000-1000-8000-00805f9b34fb. Ids of more than 8 characters are taken as they are.
    // Comparing them as QUuid makes upper and lower case equal.
    return QUuid(id.size() > 8 ? id : id.rightJustified(8, u'0') + QLatin1String("-0000-1000-8000-00805f9b34fb"));
}

std::unique_ptr<DeviceLink> ScaleLink::openBluetooth()
{
    const auto isWanted = [wanted = bluetoothId(m_scale->notifyUUID)](const QString &channel) { return bluetoothId(channel) == wanted; };
    return devices().openBluetooth(m_scale->address, {
                                                         .opened = [this] { opened(); },
                                                         .described =
                                                             [this, isWanted](const QList<BluetoothChannel> &channels) {
                                                                 const auto found = std::find_if(
                                                                     channels.begin(), channels.end(),
                                                                     [&](const BluetoothChannel &channel) { return isWanted(channel.id); });
                                                                 if (found != channels.end())
                                                                     static_cast<BluetoothLink &>(*m_device).listen(*found);
                                                             },
                                                         .received =
                                                             [this, isWanted](const QString &channel, const QByteArray &bytes) {
                                                                 // Bytes of another channel would get mixed into the
                                                                 // frame that m_frames is putting together.
                                                                 if (isWanted(channel))
                                                                     take(m_frames.read(bytes));
                                                             },
                                                         .lost = [this](const QString &reason) { lost(reason); },
                                                     });
}

std::unique_ptr<DeviceLink> ScaleLink::openServer()
{
    return std::make_unique<SocketIoLink>(
        m_scale->url,
        SocketIoLink::Events{
            .opened =
                [this] {
                    const Json wanted =
                        Json::Object{{QStringLiteral("scale_id"), m_scale->scaleId.value_or(1)}, {QStringLiteral("mode"), "continuous"}};
                    static_cast<SocketIoLink &>(*m_device).send(QStringLiteral("subscribe"), wanted);
                    opened();
                },
            .received =
                [this](const QString &event, const Json &value) {
                    const auto number = [&value](const QString &key) {
                        // A missing or wrong value becomes not a number, rather than a 0 that
                        // would look like an empty scale.
                        const double number = value[key].isNumber() ? value[key].toDouble() : qQNaN();
                        return std::isfinite(number) ? number : qQNaN(); // "1e999" is a number, too
                    };
                    const bool *isStable = value[QStringLiteral("isStable")].as<bool>();
                    // Other events, and readings that are no object, leave the last weight as it
                    // is. Without a true `isStable` a reading counts as unstable.
                    if (event == QLatin1String("reading") && value.as<Json::Object>())
                        take(ScaleReading{number(QStringLiteral("weight")), number(QStringLiteral("tare")), isStable && *isStable});
                },
            .lost = [this](const QString &reason) { lost(reason); },
        });
}

/// What it has said last is no weight any more.
void ScaleLink::close()
{
    m_retry.stop();
    m_device.reset();
    // Half a frame from the old connection must not be joined to the first bytes of the next.
    m_frames = {};
    // This can start m_silence again where a patience is already known, so the pace is cleared and
    // the timer stopped only afterwards.
    take(ScaleReading());
    m_pace = {};
    m_silence.stop();
}

void ScaleLink::opened()
{
    m_failures = 0;
    m_problem.clear();
    setStatus(Connected);
}

void ScaleLink::lost(const QString &reason)
{
    // A scale that stays away is logged once and not at each retry. opened() and reconnect() clear
    // m_problem, so that a later loss is logged again.
    if (reason != m_problem)
        qInfo("Scale %s: %s", qUtf8Printable(m_scale->name), qUtf8Printable(reason));
    m_problem = reason;
    // Has to come before the retry is started, because it stops that timer.
    close();
    // A server may serve many tills.
    m_retry.start(m_scale->type == SmartScaleType::Server ? std::min(1000 << std::min(m_failures, 3), 5000) : 3000);
    // Counted after the delay is chosen, so a server is tried again after 1000, 2000 and 4000 ms,
    // then every 5000, as 8000 is over the limit. Other scales wait 3000 ms each time.
    ++m_failures;
    setStatus(Disconnected);
}

void ScaleLink::take(const std::optional<ScaleReading> &reading)
{
    // No reading means that the bytes so far gave no weight, so the last one stays.
    if (!reading)
        return;
    m_pace.hear(reading->weight, m_clock.elapsed());
    // A scale that repeats one weight every 1000 ms has a patience of 3 * 1000 = 3000 ms from its
    // fourth reading on, and each further reading starts the timer anew. Without a patience the
    // timer is not started, so a scale that speaks only on changes keeps its weight.
    if (const std::optional<int> patience = m_pace.patience())
        m_silence.start(*patience);
    m_reading = *reading;
    emit weighed();
}

void ScaleLink::setStatus(Status status)
{
    if (status == m_status)
        return;
    m_status = status;
    emit statusChanged();
}
