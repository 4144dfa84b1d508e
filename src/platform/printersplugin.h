#pragma once
#include "platform/printers.h"
#include <QtPlugin>

/// What the plug-in for printers offers. It is loaded when it is first needed: no start of the program waits for it.
class PrintersPlugin
{
public:
    virtual ~PrintersPlugin() = default;
    virtual QList<SystemPrinter> printers() = 0;
    virtual void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint) = 0;
    virtual void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) = 0;
    virtual void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes) = 0;

protected:
    static constexpr int patience = 5000; ///< of `printRawNow`, in ms
};
Q_DECLARE_INTERFACE(PrintersPlugin, "talvoro.PrintersPlugin")
