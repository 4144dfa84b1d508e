/*
 * Leads from a search for Bluetooth devices to the channel that carries the weights. The stages go
 * from Scanning through Connecting to Testing, where the channels that notify or indicate are
 * listened to and the first whose bytes begin a weight frame is chosen; when none does in time,
 * Selecting leaves the choice to the user. One timer, m_patience, serves the search, its retries
 * and the test, so what its end means depends on m_stage and m_searchFailed. A lost link starts
 * the scan again, except in Selecting.
 */
#include "scales/scalefinder.h"
#include "base/failure.h"
#include "base/translator.h"
#include "scales/weightframes.h"
#include "ui/messages.h"

ScaleFinder::ScaleFinder(QObject *parent) : QObject(parent)
{
    m_patience.setSingleShot(true);
    m_patience.callOnTimeout(this, [this] {
        if (m_stage == Testing) {
            letChoose(qtTrId("Automatic detection failed. Please select manually."));
        } else if (m_searchFailed) { // somebody may have turned Bluetooth on
            search();
        } else {
            // A second went by without a failure, so Bluetooth counts as working. Until then a
            // retry leaves m_hasBluetooth false, and it does not flip with each try.
            m_hasBluetooth = true;
            emit changed();
        }
    });
}

void ScaleFinder::show(Stage stage, const QString &progress)
{
    m_stage = stage;
    m_progress = progress;
    emit changed();
}

void ScaleFinder::scan()
{
    m_link.reset();
    m_known.clear();
    m_channels.clear();
    emit scanStarted();
    show(Scanning);
    search();
}

void ScaleFinder::search()
{
    m_searchFailed = false;
    // Started before the search: a failure during the call below starts it again with 3000 ms,
    // which a later start here would cut to 1000.
    m_patience.start(1000);
    const auto found = [this](const BluetoothDevice &device) {
        // The addresses outlast the retries, so a device is not announced again by them; only
        // scan() forgets them.
        if (m_known.contains(device.address))
            return;
        m_known.append(device.address);
        emit deviceFound(device.address, device.name);
    };
    const auto failed = [this](const QString &reason) {
        // Only the first failure in a row is logged, not each retry 3 seconds later.
        if (m_hasBluetooth)
            qInfo("Bluetooth: %s", qUtf8Printable(reason));
        m_hasBluetooth = false;
        m_searchFailed = true;
        m_patience.start(3000);
        emit changed();
    };
    try {
        m_search = devices().searchBluetooth(found, failed);
    } catch (const std::exception &error) {
        failed(messageOf(error));
    }
}

void ScaleFinder::pick(const QString &address, const QString &name)
{
    m_search.reset();
    m_patience.stop();
    m_device = {address, name};
    show(Connecting, qtTrId("Connecting..."));
    const auto opened = [this] { show(Connecting, qtTrId("Discovering Services...")); };
    const auto described = [this](const QList<BluetoothChannel> &channels) { listen(channels); };
    const auto received = [this](const QString &channel, const QByteArray &bytes) {
        // Bytes that come after the test has given up change nothing, as the user is choosing by
        // then.
        if (m_stage == Testing && WeightFrames::begins(bytes))
            choose(channel);
    };
    const auto lost = [this](const QString &reason) { fail(reason); };
    m_link = devices().openBluetooth(address, {opened, described, received, lost});
}

void ScaleFinder::listen(const QList<BluetoothChannel> &channels)
{
    // Kept before the candidates are checked, so that services() can show the channels even where
    // none of them notifies.
    m_channels = channels;
    QList<BluetoothChannel> candidates;
    std::copy_if(channels.begin(), channels.end(), std::back_inserter(candidates),
                 [](const BluetoothChannel &channel) { return channel.notifies || channel.indicates; });
    if (candidates.isEmpty()) {
        letChoose(qtTrId("No notify characteristics found."));
        return;
    }
    for (const BluetoothChannel &channel : candidates)
        m_link->listen(channel);
    // From here a channel has 4 seconds to send a frame; then the timer lets the user choose.
    m_patience.start(4000);
    show(Testing,
         Translator::filled(qtTrId("Analyzing data stream ({count} channels)..."), {{QStringLiteral("count"), candidates.size()}}));
}

void ScaleFinder::letChoose(const QString &why)
{
    Messages::instance()->showInfoFlash(why);
    show(Selecting);
}

void ScaleFinder::fail(const QString &reason)
{
    if (m_stage == Selecting) // the user can choose without it
        return;
    qInfo("Bluetooth: %s", qUtf8Printable(reason));
    Messages::instance()->showErrorToast(qtTrId("Connection failed: ") + qtTrId("scale out of reach"));
    scan();
}

void ScaleFinder::choose(const QString &channel)
{
    m_patience.stop();
    m_link.reset();
    emit found(
        {{QStringLiteral("name"), m_device.name}, {QStringLiteral("address"), m_device.address}, {QStringLiteral("notifyUUID"), channel}});
}

QVariantList ScaleFinder::services() const
{
    QVariantList services;
    QVariantList channels;
    for (qsizetype i = 0; i < m_channels.size(); ++i) {
        const BluetoothChannel &channel = m_channels[i];
        channels.append(QVariantMap{{QStringLiteral("id"), channel.id},
                                    {QStringLiteral("notifies"), channel.notifies},
                                    {QStringLiteral("indicates"), channel.indicates},
                                    {QStringLiteral("canRead"), channel.canRead},
                                    {QStringLiteral("canWrite"), channel.canWrite}});
        // A service ends with the last channel or where the next one belongs to another. Channels
        // of A, A, B give two entries, with two channels and one; A, B, A would give three, as
        // only neighbours are put together. The exchange leaves an empty list for the next
        // service.
        if (i + 1 == m_channels.size() || m_channels[i + 1].service != channel.service)
            services.append(
                QVariantMap{{QStringLiteral("id"), channel.service}, {QStringLiteral("channels"), std::exchange(channels, {})}});
    }
    return services;
}
