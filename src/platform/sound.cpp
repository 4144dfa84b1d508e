#include "platform/sound.h"
#include "platform/soundplugin.h"
#include <QPluginLoader>
#include <stdexcept>

void playSound(const QByteArray &wav, double volume)
{
    static QPluginLoader loader(QStringLiteral("talvoro-sound"));
    const auto plugin = qobject_cast<SoundPlugin *>(loader.instance());
    if (!plugin)
        throw std::runtime_error(loader.errorString().toStdString());
    plugin->play(wav, volume);
}
