#include "scales/scalelink.h"
#include "testing/waiting.h"
#include <QFile>
#include <QTemporaryDir>
#include <QWebSocket>
#include <QWebSocketServer>
#include <cstdlib>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

TEST(WeightFrames, GiveTheNewestWholeWeight)
{
    const QByteArray one = "WGT:1 1.250  0.000 0 0 0\r\n", two = "WGT:0 2.500  0.100 0 0 0\r\n";
    struct Case
    {
        const char *name;
        QList<QByteArray> bytes;
        double weight; ///< after the last of them; not a number when that said nothing
    };
    const Case cases[]{
        {"a line", {one}, 1.25},
        {"several lines", {one + two}, 2.5},
        {"a line that is cut", {one + two.first(12)}, 1.25},
        {"its end", {one + two.first(12), two.sliced(12)}, 2.5},
        {"a cut prefix", {"WG", "T:1 1.250  0.000 0 0 0\n"}, 1.25},
        {"lines without an end", {one.trimmed(), two.trimmed()}, 2.5},
        {"a heavy one", {"WGT:112.250  0.000 0 0 0\n"}, 12.25},
        {"less than nothing", {"WGT:1-0.050  0.000 0 0 0\n"}, -0.05},
        {"no number", {"WGT:1 -----  0.000 0 0 0\n"}, 0},
        {"an infinite one", {"WGT:1   inf  0.000 0\n"}, 0},
        {"something else", {"\xff\xfe hello\n"}, qQNaN()},
        {"too few pieces", {"WGT:1 1.250  0.000\n"}, qQNaN()},
    };
    for (const Case &c : cases) {
        WeightFrames frames;
        std::optional<ScaleReading> reading;
        for (const QByteArray &bytes : c.bytes)
            reading = frames.read(bytes);
        EXPECT_EQ(reading ? QByteArray::number(reading->weight) : "nan", QByteArray::number(c.weight)) << c.name;
    }
    EXPECT_TRUE(WeightFrames().read(one)->isStable);
    EXPECT_FALSE(WeightFrames().read(two)->isStable);
    EXPECT_EQ(WeightFrames().read(two)->tare, 0.1);
}

/// The scale's end of a serial cable.
class Cable
{
public:
    explicit Cable(const QString &port)
    {
        m_end = posix_openpt(O_RDWR | O_NOCTTY);
        grantpt(m_end);
        unlockpt(m_end);
        QFile::remove(port);
        QFile::link(QString::fromLocal8Bit(ptsname(m_end)), port);
    }
    ~Cable() { close(m_end); }
    void send(const QByteArray &bytes) { EXPECT_EQ(write(m_end, bytes.constData(), bytes.size()), bytes.size()); }

private:
    int m_end;
};

TEST(ScaleLink, ReadsASerialPortAndOpensItAgainAfterALoss)
{
    const QTemporaryDir folder;
    const QString port = folder.filePath("scale");
    std::optional<Cable> cable(port);
    ScaleLink link;
    EXPECT_EQ(link.status(), ScaleLink::Disconnected);
    link.setScaleMap({{"type", "serial"}, {"name", "Till"}, {"port", port}, {"baudRate", 9600}});
    EXPECT_EQ(link.status(), ScaleLink::Connecting);
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Connected; }));
    EXPECT_TRUE(std::isnan(link.weight()));
    cable->send("WGT:1 1.2");
    cable->send("50  0.000 0 0 0\r\n");
    ASSERT_TRUE(comes([&] { return link.weight() == 1.25; }));
    EXPECT_TRUE(link.stable());

    cable.reset();
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Disconnected; }));
    EXPECT_TRUE(std::isnan(link.weight())); // it may be long ago
    EXPECT_FALSE(link.stable());
    cable.emplace(port);
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Connected; }));
    cable->send("WGT:0 0.400  0.000 0 0 0\r\n");
    ASSERT_TRUE(comes([&] { return link.weight() == 0.4; }));

    link.setScaleMap({});
    EXPECT_EQ(link.status(), ScaleLink::Disconnected);
    EXPECT_TRUE(std::isnan(link.weight()));
}

TEST(ScalePace, TellsWhenASilenceMeansThatTheScaleIsOff)
{
    const auto constant = [](int) { return 2.5; };
    const struct
    {
        const char *name;
        std::function<double(int)> weight; ///< of each time that it speaks
        int pause, times;                  ///< in ms, and how often it speaks
        bool isAlwaysSpeaking;
    } cases[] = {{"ten times a second", constant, 100, 15, true},
                 {"about once a second", constant, 850, 5, true},
                 {"every two seconds", constant, 2000, 5, true},
                 {"a weight that wavers", [](int i) { return 2.5 + 0.002 * (i % 3 - 1); }, 200, 20, true},
                 {"a weight that settles, then nothing", [](int i) { return 2.5 + 0.004 * (i % 2) / (i + 1); }, 100, 12, false},
                 {"what is poured slowly", [](int i) { return 2.4 + 0.001 * i; }, 300, 60, false},
                 {"one customer behind the other", [](int i) { return i % 2 ? 0 : 0.5 + 0.1 * (i % 7); }, 20'000, 60, false}};
    for (const auto &[name, weight, pause, times, isAlwaysSpeaking] : cases) {
        ScalePace pace;
        for (int i = 0; i < times; ++i)
            pace.hear(weight(i), 50'000 + i * pause);
        ASSERT_EQ(pace.patience().has_value(), isAlwaysSpeaking) << name;
        EXPECT_GE(pace.patience().value_or(1e6), 2 * pause) << name;
        EXPECT_LE(pace.patience().value_or(0), std::max(2000, 4 * pause)) << name;
    }
}

TEST(ScaleLink, BelievesNoWeightOfAScaleThatFellSilent)
{
    const QTemporaryDir folder;
    Cable talkative(folder.filePath("one")), quiet(folder.filePath("other"));
    ScaleLink switchedOff, sparing;
    switchedOff.setScaleMap({{"type", "serial"}, {"port", folder.filePath("one")}});
    sparing.setScaleMap({{"type", "serial"}, {"port", folder.filePath("other")}});
    ASSERT_TRUE(comes([&] { return switchedOff.status() == ScaleLink::Connected && sparing.status() == ScaleLink::Connected; }));
    const QByteArray weight = "WGT:1 2.500  0.000 0 0 0\r\n";
    for (int grams = 0; grams < 15; ++grams) { // rice that is poured, told ten times a second
        quiet.send("WGT:0 2.4" + QByteArray::number(10 + grams) + "  0.000 0 0 0\r\n");
        talkative.send(weight);
        QTest::qWait(100);
    }
    quiet.send(weight);
    ASSERT_TRUE(comes([&] { return switchedOff.weight() == 2.5 && sparing.weight() == 2.5; }));
    EXPECT_TRUE(comes([&] { return std::isnan(switchedOff.weight()) && !switchedOff.stable(); }));
    EXPECT_EQ(switchedOff.status(), ScaleLink::Connected);
    EXPECT_EQ(sparing.weight(), 2.5) << "it speaks only when the weight changes";
    talkative.send(weight);
    EXPECT_TRUE(comes([&] { return switchedOff.weight() == 2.5; }));
}

static std::atomic_bool portsAreSlow = false, slowPortOpens = false, slowPortIsOpened = false;

/// Takes the place of the system's, for the serial ports too: some take seconds to open.
extern "C" int open64(const char *path, int flags, ...)
{
    if (portsAreSlow && QByteArrayView(path).endsWith("/scale")) {
        slowPortOpens = true;
        QThread::sleep(2);
        slowPortIsOpened = true;
    }
    va_list more;
    va_start(more, flags);
    const int mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, int) : 0;
    va_end(more);
    return int(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}

TEST(ScaleLink, DoesNotWaitForAPortThatOpensSlowly)
{
    const QTemporaryDir folder;
    const Cable cable(folder.filePath("scale"));
    ScaleLink link;
    portsAreSlow = true;
    link.setScaleMap({{"type", "serial"}, {"port", folder.filePath("scale")}});
    ASSERT_TRUE(comes([] { return slowPortOpens.load(); }));
    QElapsedTimer time;
    time.start();
    link.setScaleMap({});
    portsAreSlow = false;
    EXPECT_LT(time.elapsed(), 1000) << "whoever signs out waits for the scale";
    EXPECT_TRUE(comes([] { return slowPortIsOpened.load(); }));
    QTest::qWait(100);
    EXPECT_EQ(link.status(), ScaleLink::Disconnected) << "it listens to a port that it has given up";
}

/// Speaks with one client as a Socket.IO server does.
class ScaleServer
{
public:
    explicit ScaleServer(quint16 port = 0, const QString &pings = QStringLiteral(R"("pingInterval":25000,"pingTimeout":20000)"))
        : m_server({}, QWebSocketServer::NonSecureMode)
    {
        EXPECT_TRUE(m_server.listen(QHostAddress::LocalHost, port));
        QObject::connect(&m_server, &QWebSocketServer::newConnection, &m_server, [this, pings] {
            client.reset(m_server.nextPendingConnection());
            QObject::connect(client.get(), &QWebSocket::textMessageReceived, &m_server, [this](const QString &text) {
                said.append(text);
                if (text.startsWith("40"))
                    client->sendTextMessage(text + R"({"sid":"b"})");
            });
            client->sendTextMessage(R"(0{"sid":"a","upgrades":[],)" + pings + R"(,"maxPayload":1000000})");
        });
    }
    quint16 port() const { return m_server.serverPort(); }

    QStringList said; ///< by the client
    std::unique_ptr<QWebSocket> client;

private:
    QWebSocketServer m_server;
};

TEST(ScaleLink, SubscribesToAScaleServerAgainAfterEachLoss)
{
    std::optional<ScaleServer> server(std::in_place);
    const quint16 port = server->port();
    ScaleLink link;
    link.setScaleMap({{"type", "server"}, {"url", QStringLiteral("127.0.0.1:%1").arg(port)}, {"scaleId", 3}});
    const QStringList greeting{"40", R"(42["subscribe",{"scale_id":3,"mode":"continuous"}])"};
    ASSERT_TRUE(comes([&] { return server->said.size() == 2; }));
    EXPECT_EQ(server->said, greeting);
    EXPECT_EQ(server->client->requestUrl().toString(QUrl::RemoveScheme | QUrl::RemoveAuthority), "/socket.io/?EIO=4&transport=websocket");
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Connected; }));

    server->client->sendTextMessage("2");
    ASSERT_TRUE(comes([&] { return server->said.last() == "3"; }));
    server->client->sendTextMessage(R"(42["reading",{"weight":0.75,"tare":0,"isStable":true,"isZero":false}])");
    ASSERT_TRUE(comes([&] { return link.weight() == 0.75; }));
    EXPECT_TRUE(link.stable());
    server->client->sendTextMessage(R"(42["reading",5])");
    server->client->sendTextMessage(R"(42["other",{"weight":9}])");
    server->client->sendTextMessage("2");
    ASSERT_TRUE(comes([&] { return server->said.size() == 4; }));
    EXPECT_EQ(link.weight(), 0.75);

    server->client->sendTextMessage("41");
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Disconnected; }));
    EXPECT_TRUE(std::isnan(link.weight()));
    server.reset();
    server.emplace(port);
    ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Connected; }));
    EXPECT_TRUE(comes([&] { return server->said == greeting; }));
}

TEST(ScaleLink, BelievesNoServerThatTalksNonsense)
{
    for (const char *pings : {R"("pingInterval":0,"pingTimeout":0)", R"("pingInterval":1e300,"pingTimeout":-5)"}) {
        ScaleServer server(0, pings);
        ScaleLink link;
        link.setScaleMap({{"type", "server"}, {"url", QStringLiteral("127.0.0.1:%1").arg(server.port())}});
        ASSERT_TRUE(comes([&] { return link.status() == ScaleLink::Connected; })) << pings;
        server.client->sendTextMessage(R"(42["reading",{"weight":0.75}])");
        ASSERT_TRUE(comes([&] { return link.weight() == 0.75; }));
        server.client->sendTextMessage(R"(42["reading",{"weight":1e999}])");
        EXPECT_TRUE(comes([&] { return std::isnan(link.weight()); })) << "an infinite weight could be sold";
        QTest::qWait(100);
        EXPECT_EQ(link.status(), ScaleLink::Connected) << pings;
    }
}

TEST(ScaleLink, SaysThatThereIsNoSuchDevice)
{
    for (const QVariantMap &scale : {QVariantMap{{"type", "serial"}, {"port", "/nowhere/scale"}},
                                     {{"type", "server"}, {"url", "127.0.0.1:1"}},
                                     {{"type", "server"}, {"url", ""}},
                                     {{"type", "bluetooth"}, {"address", "F0:00:00:00:00:01"}, {"notifyUUID", "ffe1"}}}) {
        ScaleLink link;
        link.setScaleMap(scale);
        EXPECT_TRUE(comes([&] { return link.status() == ScaleLink::Disconnected; })) << scale["type"].toString().toStdString();
    }
}

TEST(ScaleLink, KnowsADeviceByWhereItIs)
{
    const QVariantMap serial{{"type", "serial"}, {"name", "Till"}, {"port", "COM3"}, {"baudRate", 9600}},
        server{{"type", "server"}, {"url", "10.0.0.2:3000"}, {"scaleId", 1}};
    const auto with = [](QVariantMap scale, const char *key, const QVariant &value) {
        scale[key] = value;
        return scale;
    };
    EXPECT_TRUE(ScaleLink::isSameScale(serial, with(with(serial, "baudRate", 115200), "name", "Other")));
    EXPECT_FALSE(ScaleLink::isSameScale(serial, with(serial, "port", "COM4")));
    EXPECT_FALSE(ScaleLink::isSameScale(server, with(server, "scaleId", 2)));
    EXPECT_FALSE(ScaleLink::isSameScale(server, with(server, "url", "10.0.0.3:3000"))) << "a wrong address seems to work";
    EXPECT_FALSE(ScaleLink::isSameScale(serial, server));
    EXPECT_FALSE(ScaleLink::isSameScale({}, {}));
}
