#include "platform/secrets.h"
#include <QFile>
#include <QSaveFile>
#include <libsecret/secret.h>
#include <stdexcept>

// The Secret Service of the desktop. Machines without a desktop have none; there a file that only this account can read does.

static const SecretSchema *schema()
{
    static const SecretSchema schema{
        "talvoro.pos", SECRET_SCHEMA_NONE, {{"name", SECRET_SCHEMA_ATTRIBUTE_STRING}, {nullptr, SECRET_SCHEMA_ATTRIBUTE_STRING}}};
    return &schema;
}

/// True when the call went well.
static bool succeeded(GError *error)
{
    const bool isWell = !error;
    g_clear_error(&error);
    return isWell;
}

static QString filePath(const QString &folder, const QString &name)
{
    return folder + QStringLiteral("/secret-") + QString::fromLatin1(name.toUtf8().toHex());
}

static void keepInFile(const QString &path, const QString &secret)
{
    QSaveFile file(path);
    const QByteArray bytes = secret.toUtf8();
    if (!file.open(QIODevice::WriteOnly) || !file.setPermissions(QFile::ReadOwner | QFile::WriteOwner) ||
        file.write(bytes) != bytes.size() || !file.flush() || !file.commit()) {
        qWarning("%s: %s", qUtf8Printable(path), qUtf8Printable(file.errorString()));
        throw std::runtime_error("password not kept");
    }
}

void keepSecret(const QString &folder, const QString &name, const QString &secret)
{
    const QByteArray key = name.toUtf8();
    const QString path = filePath(folder, name);
    GError *error = nullptr;
    if (secret.isEmpty()) {
        secret_password_clear_sync(schema(), nullptr, &error, "name", key.constData(), nullptr);
        succeeded(error);
        QFile::remove(path);
        return;
    }
    secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, ("Talvoro POS: " + key).constData(), secret.toUtf8().constData(),
                               nullptr, &error, "name", key.constData(), nullptr);
    if (succeeded(error))
        QFile::remove(path);
    else
        keepInFile(path, secret);
}

QString readSecret(const QString &folder, const QString &name)
{
    GError *error = nullptr;
    gchar *found = secret_password_lookup_sync(schema(), nullptr, &error, "name", name.toUtf8().constData(), nullptr);
    succeeded(error);
    if (found) {
        const QString secret = QString::fromUtf8(found);
        secret_password_free(found);
        return secret;
    }
    QFile file(filePath(folder, name));
    if (!file.exists())
        return {};
    if (!file.open(QIODevice::ReadOnly)) {
        qWarning("%s: %s", qUtf8Printable(file.fileName()), qUtf8Printable(file.errorString()));
        throw std::runtime_error("password not read");
    }
    return QString::fromUtf8(file.readAll());
}
