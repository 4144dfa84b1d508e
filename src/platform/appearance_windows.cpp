#include "platform/appearance.h"
#include <QSettings>

bool prefersDark()
{
    const QSettings choices(QStringLiteral("HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize"),
                            QSettings::NativeFormat);
    return !choices.value(QStringLiteral("AppsUseLightTheme"), true).toBool();
}
