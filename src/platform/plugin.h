#pragma once
#include <QPluginLoader>
#include <stdexcept>

/// What a plug-in that lies beside the program offers. It is loaded at the first call; one that fails is tried again at the next.
/// Threads that call meanwhile wait for it: a `QPluginLoader` would have nothing for them.
template <class Plugin> Plugin &loadPlugin(const char *name)
{
    static Plugin &loaded = [name]() -> Plugin & {
        QPluginLoader loader(QString::fromLatin1(name));
        if (const auto plugin = qobject_cast<Plugin *>(loader.instance()))
            return *plugin;
        qWarning("%s", qUtf8Printable(loader.errorString()));
        throw std::runtime_error("program incomplete");
    }();
    return loaded;
}
