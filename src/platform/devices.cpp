#include "platform/devices.h"
#include <QPluginLoader>
#include <stdexcept>

Devices &devices()
{
    static QPluginLoader loader(QStringLiteral("talvoro-devices"));
    const auto plugin = qobject_cast<Devices *>(loader.instance());
    if (!plugin)
        throw std::runtime_error(loader.errorString().toStdString());
    return *plugin;
}
