#pragma once
#include "platform/printers.h"
#include <QtPlugin>

/// What the plug-in for printers offers. It is loaded when it is first needed: no start of the program waits for it.
class PrintersPlugin
{
public:
    virtual ~PrintersPlugin() = default;
    virtual QList<SystemPrinter> printers() = 0;
    /// The layouts of the device are sheets that its media allow, without margins.
    using PaintSheets = std::function<bool(QPagedPaintDevice &device, const PrinterMedia &media)>;
    virtual void printPages(const QString &queue, const QString &job, const PaintSheets &paint, const QByteArray &commands) = 0;
    virtual void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) = 0;
    virtual void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until) = 0;
    virtual int waitingJobs(const QString &queue) = 0;
};
Q_DECLARE_INTERFACE(PrintersPlugin, "talvoro.PrintersPlugin")
