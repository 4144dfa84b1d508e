#include "platform/devices.h"
#include <QPluginLoader>
#include <stdexcept>

Devices &devices()
{
    static QPluginLoader loader(QStringLiteral("talvoro-devices"));
    const auto plugin = qobject_cast<Devices *>(loader.instance());
    if (!plugin) {
        qWarning("%s", qUtf8Printable(loader.errorString()));
        throw std::runtime_error("program incomplete");
    }
    return *plugin;
}
