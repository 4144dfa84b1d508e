#pragma once
#include <QByteArray>
#include <QList>
#include <QMarginsF>
#include <QSizeF>
#include <QString>
#include <functional>
#include <optional>

class QPagedPaintDevice;

/// A printer as the system describes it. `queue` is the name under which it takes jobs.
struct SystemPrinter
{
    QString queue, name, model, location, comment;
    bool isDefault = false;
    bool isAvailable = true; ///< takes jobs now
};

// All this takes its time and belongs on a thread of its own. What fails throws std::runtime_error, whose words are the key of a
// text for the user; the system's own are in the log. A job that was taken waits for a printer that is switched off.

QList<SystemPrinter> systemPrinters();

/// Gets a device that nothing paints on yet, and tells whether it took the pages. `edges` is what the printer doesn't reach on
/// them, in points, if it says that.
using PaintPages = std::function<bool(QPagedPaintDevice &device, const std::optional<QMarginsF> &edges)>;
/// Prints on pages of about this size, in points. A roll is infinitely high: each of its pages is as high as it is painted.
void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint);

/// Sends the bytes as they are: the commands of receipt printers.
void printRaw(const QString &queue, const QString &job, const QByteArray &bytes);

/// The same for what nobody wants any more in a few seconds, such as an open drawer. By then it has come to the printer, or it
/// never will, which is a failure.
void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes);
