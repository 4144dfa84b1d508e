#pragma once
#include <QByteArray>
#include <QList>
#include <QString>
#include <functional>

class QPagedPaintDevice;

/// A printer as the system describes it. `queue` is the name under which it takes jobs.
struct SystemPrinter
{
    QString queue, name, model, location, comment;
    bool isDefault = false;
    bool isAvailable = true; ///< takes jobs now
};

// All this takes its time and belongs on a thread of its own. What fails throws std::runtime_error in the system's words. A
// job that was taken waits for a printer that is switched off.

QList<SystemPrinter> systemPrinters();

/// `paint` gets a device that nothing paints on yet, and tells whether it took the pages.
void printPages(const QString &queue, const QString &job, const std::function<bool(QPagedPaintDevice &)> &paint);

/// Sends the bytes as they are: the commands of receipt printers and cash drawers.
void printRaw(const QString &queue, const QString &job, const QByteArray &bytes);
