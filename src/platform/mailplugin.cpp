#include "platform/mailplugin.h"
#include <QPluginLoader>
#include <stdexcept>

MailPlugin &mailPlugin()
{
    static QPluginLoader loader(QStringLiteral("talvoro-mail"));
    const auto plugin = qobject_cast<MailPlugin *>(loader.instance());
    if (!plugin) {
        qWarning("%s", qUtf8Printable(loader.errorString()));
        throw std::runtime_error("program incomplete");
    }
    return *plugin;
}
