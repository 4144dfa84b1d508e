#include "platform/mailplugin.h"
#include <QPluginLoader>
#include <stdexcept>

MailPlugin &mailPlugin()
{
    static QPluginLoader loader(QStringLiteral("talvoro-mail"));
    const auto plugin = qobject_cast<MailPlugin *>(loader.instance());
    if (!plugin)
        throw std::runtime_error(loader.errorString().toStdString());
    return *plugin;
}
