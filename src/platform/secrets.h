#pragma once
#include <QString>

// The system's own store of secrets. These are `MailPlugin::keepSecret` and `MailPlugin::secret`.

void keepSecret(const QString &folder, const QString &name, const QString &secret);
QString readSecret(const QString &folder, const QString &name);
