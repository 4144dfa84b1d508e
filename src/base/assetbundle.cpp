#include "base/assetbundle.h"
#include "assetkey.h"
#include "base/assetcipher.h"
#include <QFile>
#include <stdexcept>

static void initResources()
{
    static const bool once = [] {
        Q_INIT_RESOURCE(assets);
        return true;
    }();
    Q_UNUSED(once)
}

static std::runtime_error failure(const QString &text) { return std::runtime_error(text.toStdString()); }

QString AssetBundle::encryptedAssetPath(const QString &key)
{
    if (key.startsWith(QLatin1String("assets_encrypted/")))
        return key;
    const QString rest = key.startsWith(QLatin1String("assets/")) ? key.sliced(7) : key;
    return QStringLiteral("assets_encrypted/%1.enc").arg(rest);
}

bool AssetBundle::contains(const QString &key)
{
    initResources();
    return QFile::exists(QStringLiteral(":/") + encryptedAssetPath(key));
}

QByteArray AssetBundle::load(const QString &key)
{
    initResources();
    const QString path = encryptedAssetPath(key);
    QFile file(QStringLiteral(":/") + path);
    if (!file.open(QIODevice::ReadOnly))
        throw failure(
            QStringLiteral(
                "EncryptedAssetBundle could not load encrypted asset \"%1\" (logical key \"%2\"). Does the file lie under assets/, and was it there when the program was built?\nUnderlying error: %3")
                .arg(path, key, file.errorString()));
    const QByteArray enciphered = file.readAll();
    if (enciphered.size() < 17)
        throw failure(
            QStringLiteral(
                "EncryptedAssetBundle: encrypted asset \"%1\" is too small (%2 bytes) to contain a 16-byte IV plus ciphertext. The file is corrupt or was not produced by the asset tool.")
                .arg(path)
                .arg(enciphered.size()));
    try {
        return decipherAsset(enciphered, QByteArray::fromBase64(assetKeyBase64));
    } catch (const std::exception &error) {
        throw failure(
            QStringLiteral(
                "EncryptedAssetBundle failed to decrypt asset \"%1\" (logical key \"%2\"). This usually means ASSET_ENCRYPTION_KEY does not match the key used to encrypt the assets, or the file was tampered with (GCM authentication failed).\nUnderlying error: %3")
                .arg(path, key, QString::fromUtf8(error.what())));
    }
}
