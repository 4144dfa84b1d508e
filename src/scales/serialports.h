#pragma once
#include <QObject>
#include <qqmlintegration.h>

/// The serial ports of this machine.
class SerialPorts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QStringList names(); ///< none where they can't be found out
};
