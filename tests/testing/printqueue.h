#pragma once
#include "testing/waiting.h"
#include <QDir>
#include <QFile>
#include <QLocalServer>
#include <QLocalSocket>
#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QThread>
#include <QTimer>
#include <csignal>
#include <pwd.h>
#include <unistd.h>

/// A real print server with a queue "till", whose printer is a listener here: it gets the bytes as a receipt printer in the
/// network does. Only root can run one.
class PrintQueue
{
public:
    static bool isPossible() { return geteuid() == 0 && getpwnam("lp"); }

    PrintQueue()
    {
        QObject::connect(&m_printer, &QTcpServer::newConnection, &m_printer, [this] {
            QTcpSocket *job = m_printer.nextPendingConnection();
            QObject::connect(job, &QTcpSocket::disconnected, &m_printer, [this, job] { m_jobs.append(job->readAll()); });
        });
        switchOn();
        const QString folder = m_folder.path();
        for (const char *below : {"spool", "spool/tmp", "cache", "state", "root", "log"})
            QDir(folder).mkpath(QLatin1String(below));
        write("cupsd.conf",
              "Listen " + folder +
                  "/socket\nBrowsing Off\nDefaultAuthType None\nWebInterface No\nErrorPolicy retry-job\nJobRetryInterval 1\n"
                  "<Location />\nOrder allow,deny\nAllow all\n</Location>\n<Location /admin>\nOrder allow,deny\nAllow all\n</Location>\n"
                  "<Policy default>\n<Limit All>\nOrder allow,deny\nAllow all\n</Limit>\n</Policy>\n");
        write("cups-files.conf", "User lp\nGroup lp\nSystemGroup root\nServerRoot " + folder + "/root\nRequestRoot " + folder +
                                     "/spool\nTempDir " + folder + "/spool/tmp\nCacheDir " + folder + "/cache\nStateDir " + folder +
                                     "/state\nErrorLog " + folder + "/log/error\nAccessLog " + folder + "/log/access\nPageLog " + folder +
                                     "/log/page\n");
        QProcess::execute("chown", {"-R", "lp:lp", folder});
        qputenv("CUPS_SERVER", QFile::encodeName(folder + "/socket"));
        m_server.start("cupsd", {"-f", "-c", folder + "/cupsd.conf", "-s", folder + "/cups-files.conf"});
        const auto answers = [&] {
            QLocalSocket socket;
            socket.connectToServer(folder + "/socket");
            return socket.waitForConnected();
        };
        if (comes(answers)) // the file is there before the server listens
            addPrinter("till");
    }
    ~PrintQueue()
    {
        goOn();
        m_server.terminate();
        m_server.waitForFinished(-1);
        qunsetenv("CUPS_SERVER");
    }

    void addPrinter(const QString &name, const QStringList &driver = {"-m", "raw"})
    {
        addPrinterAt(QStringLiteral("socket://127.0.0.1:%1/?snmp=no").arg(m_port), name, driver);
    }
    void addDeadPrinter(const QString &name, const QString &protocol = "socket") { addPrinterAt(protocol + "://127.0.0.1:1", name); }
    struct Sheet
    {
        QSize size;                 ///< in points
        double left = 0, right = 0; ///< that the printer doesn't reach
    };
    /// One with a driver that knows these sheets, the usual one first. It sends what lies on its paper: as a file, or as dots.
    void addDrivenPrinter(const QString &name, const QList<Sheet> &sheets, bool takesAnySize, int dotsPerInch = 0)
    {
        const auto list = [&](const char *key, auto value) {
            const auto nameOf = [](const Sheet &sheet) { return QStringLiteral("%1x%2").arg(sheet.size.width()).arg(sheet.size.height()); };
            QString lines = QStringLiteral("*Default%1: %2\n").arg(QLatin1String(key), nameOf(sheets[0]));
            for (const Sheet &sheet : sheets)
                lines += QStringLiteral("*%1 %2: \"%3\"\n").arg(QLatin1String(key), nameOf(sheet), value(sheet));
            return lines;
        };
        const auto command = [](const Sheet &sheet) {
            return QStringLiteral("<</PageSize[%1 %2]/ImagingBBox null>>setpagedevice").arg(sheet.size.width()).arg(sheet.size.height());
        };
        QString driver = QStringLiteral(R"ppd(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*FileVersion: "1.0"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*PCFileName: "TEST.PPD"
*Manufacturer: "Test"
*Product: "(Test)"
*PSVersion: "(3010.000) 0"
*ModelName: "Test"
*ShortNickName: "Test"
*NickName: "Test"
*ColorDevice: False
)ppd");
        driver += dotsPerInch == 0 ? QStringLiteral("*cupsFilter: \"application/vnd.cups-pdf 0 -\"\n")
                                   : QStringLiteral(R"ppd(*cupsFilter: "application/vnd.cups-raster 0 -"
*OpenUI *Resolution: PickOne
*DefaultResolution: %1dpi
*Resolution %1dpi: "<</HWResolution[%1 %1]/cupsBitsPerColor 1/cupsColorSpace 3>>setpagedevice"
*CloseUI: *Resolution
)ppd")
                                         .arg(dotsPerInch);
        driver += "*OpenUI *PageSize: PickOne\n" + list("PageSize", command) + "*CloseUI: *PageSize\n";
        driver += "*OpenUI *PageRegion: PickOne\n" + list("PageRegion", command) + "*CloseUI: *PageRegion\n";
        driver += list("ImageableArea", [](const Sheet &sheet) {
            const auto &[size, left, right] = sheet;
            return QStringLiteral("%1 0 %2 %3").arg(left).arg(size.width() - right).arg(size.height());
        });
        driver += list("PaperDimension",
                       [](const Sheet &sheet) { return QStringLiteral("%1 %2").arg(sheet.size.width()).arg(sheet.size.height()); });
        if (takesAnySize)
            driver += QStringLiteral(R"ppd(*MaxMediaWidth: "%1"
*MaxMediaHeight: "8503"
*HWMargins: %2 0 %3 0
*CustomPageSize True: ""
*ParamCustomPageSize Width: 1 points 72 %1
*ParamCustomPageSize Height: 2 points 72 8503
*ParamCustomPageSize WidthOffset: 3 points 0 0
*ParamCustomPageSize HeightOffset: 4 points 0 0
*ParamCustomPageSize Orientation: 5 int 0 3
)ppd")
                          .arg(sheets[0].size.width())
                          .arg(sheets[0].left)
                          .arg(sheets[0].right);
        write("driver.ppd", driver);
        addPrinter(name, {"-P", m_folder.filePath("driver.ppd")});
    }
    void removePrinter(const QString &name) { QProcess::execute("lpadmin", {"-x", name}); }
    void switchOff() { m_printer.close(); }
    void switchOn()
    {
        m_printer.listen(QHostAddress::LocalHost, m_port);
        m_port = m_printer.serverPort();
    }

    /// The server takes what is sent to it, and answers nothing.
    void hang() { kill(pid_t(m_server.processId()), SIGSTOP); }
    void goOn() { kill(pid_t(m_server.processId()), SIGCONT); }

    /// All that was printed, one entry for each job.
    const QList<QByteArray> &jobs() const { return m_jobs; }

private:
    void addPrinterAt(const QString &address, const QString &name, const QStringList &driver = {"-m", "raw"})
    {
        QProcess::execute("lpadmin", QStringList{"-p", name, "-v", address, "-E", "-D", "The till's printer"} + driver);
    }
    void write(const char *name, const QString &content)
    {
        QFile file(m_folder.filePath(QLatin1String(name)));
        if (file.open(QIODevice::WriteOnly))
            file.write(content.toUtf8());
    }

    QTemporaryDir m_folder;
    QTcpServer m_printer;
    quint16 m_port = 0;
    QList<QByteArray> m_jobs;
    QProcess m_server;
};

/// A line to the print server that breaks while a job is sent. Threads take it that first print while it is there.
class FrailLine
{
public:
    FrailLine()
    {
        QObject::connect(&m_line, &QLocalServer::newConnection, &m_line, [this] {
            QLocalSocket *const program = m_line.nextPendingConnection();
            const auto server = new QLocalSocket(program);
            server->connectToServer(m_server);
            QObject::connect(program, &QLocalSocket::readyRead, server, [=, this] {
                const QByteArray question = program->readAll();
                constexpr QByteArrayView sendDocument("\x02\x00\x00\x06", 4);
                m_left -= question.contains(sendDocument);
                if (m_left == 0 && !m_isHeard)
                    breakOff(program);
                else
                    server->write(question);
            });
            QObject::connect(server, &QLocalSocket::readyRead, program, [=, this] {
                const QByteArray answer = server->readAll();
                if (m_left == 0 && answer.contains(" 200 OK"))
                    breakOff(program);
                else
                    program->write(answer);
            });
            QObject::connect(program, &QLocalSocket::disconnected, program, &QObject::deleteLater);
        });
        m_line.listen(m_server + "-line");
        qputenv("CUPS_SERVER", QFile::encodeName(m_line.fullServerName()));
    }
    ~FrailLine() { qputenv("CUPS_SERVER", QFile::encodeName(m_server)); }

    /// At the next documents that are sent, which the server still gets or doesn't.
    void breakAt(int document, bool isHeard)
    {
        m_left = document;
        m_isHeard = isHeard;
    }

private:
    void breakOff(QLocalSocket *program)
    {
        m_left = -1;
        program->abort();
    }

    const QString m_server = qEnvironmentVariable("CUPS_SERVER");
    QLocalServer m_line;
    int m_left = -1;
    bool m_isHeard = false;
};
