#pragma once
#include <QByteArray>
#include <QDeadlineTimer>
#include <QList>
#include <QMarginsF>
#include <QPointF>
#include <QSizeF>
#include <QString>
#include <functional>
#include <optional>
#include <stdexcept>

class QPagedPaintDevice;

/// A printer as the system describes it. `queue` is the name under which it takes jobs.
struct SystemPrinter
{
    QString queue, name, model, location, comment;
    bool isDefault = false;
    bool isAvailable = true; ///< takes jobs now
};

/// What a driver says of its printer's paper. Lengths are points.
struct PrinterMedia
{
    struct Sheet
    {
        QSizeF size;
        QMarginsF edges; ///< that the printer doesn't reach
    };
    QList<Sheet> sheets;      ///< the usual one first; none where the driver says nothing
    QSizeF smallest, largest; ///< between which any other size will do, too; empty where none does
    double dotsPerInch = 0;   ///< 0: it doesn't say
};

/// What the pages of a printout come out on. A driver turns or crops a page that is larger than its sheet, and says nothing.
struct PrinterPaper
{
    double width;                                       ///< of a page: that of the roll in the printer, else as it was asked for
    std::optional<QMarginsF> edges;                     ///< of a page, which the printer doesn't reach; none: it doesn't know
    std::function<QSizeF(const QSizeF &page)> sheetFor; ///< for an endless page, the highest there is
    double dotsPerInch = 0;                             ///< 0: nobody knows
    QPointF firstDot = {};                              ///< of the printer, on the sheet
};
/// For pages of about this size, which is infinitely high for a roll.
PrinterPaper paperFor(const QSizeF &page, const PrinterMedia &media);

// All this takes its time and belongs on a thread of its own. What fails throws std::runtime_error, whose words are the key of a
// text for the user; the system's own are in the log. A job that was taken waits for a printer that is switched off.

/// The print service fell silent while it was given a job, so that nobody knows whether it has that.
struct Unanswered : std::runtime_error
{
    explicit Unanswered(std::function<bool()> ask) : std::runtime_error("print service is gone"), isTaken(std::move(ask)) {}
    std::function<bool()> isTaken; ///< asks again, and fails while there is no answer. What the service doesn't have, it won't print
};

QList<SystemPrinter> systemPrinters();

/// Gets a device that nothing paints on yet, and tells whether it took the pages. Each of them is a whole sheet.
using PaintPages = std::function<bool(QPagedPaintDevice &device, const PrinterPaper &paper)>;
/// The printer's own `commands`, such as its cut, follow the last page: in the same job where they can, because after a job many
/// printers pause.
void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint, const QByteArray &commands = {});

/// Sends the bytes as they are: commands of receipt printers that nobody wants any more in a few seconds, such as those for an open drawer.
/// By then they have come to the printer, or they never will, which is a failure.
void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until);

/// How many jobs wait for the printer. A print server that has some hundred of them takes no others, whichever printer they are for.
int waitingJobs(const QString &queue);
