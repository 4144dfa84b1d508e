#include "platform/secrets.h"
#include <stdexcept>
#include <windows.h>

#include <wincred.h>

// The Credential Manager encrypts what it keeps with the account's own key.

static std::wstring target(const QString &name) { return (QStringLiteral("Talvoro POS: ") + name).toStdWString(); }

void keepSecret(const QString &, const QString &name, const QString &secret)
{
    std::wstring place = target(name);
    if (secret.isEmpty()) {
        if (!CredDeleteW(place.c_str(), CRED_TYPE_GENERIC, 0) && GetLastError() != ERROR_NOT_FOUND)
            throw std::runtime_error("password not kept");
        return;
    }
    QByteArray bytes = secret.toUtf8();
    CREDENTIALW credential{};
    credential.Type = CRED_TYPE_GENERIC;
    credential.TargetName = place.data();
    credential.CredentialBlobSize = DWORD(bytes.size());
    credential.CredentialBlob = reinterpret_cast<BYTE *>(bytes.data());
    credential.Persist = CRED_PERSIST_LOCAL_MACHINE;
    const bool isKept = CredWriteW(&credential, 0);
    SecureZeroMemory(bytes.data(), size_t(bytes.size()));
    if (!isKept)
        throw std::runtime_error("password not kept");
}

QString readSecret(const QString &, const QString &name)
{
    CREDENTIALW *credential = nullptr;
    if (!CredReadW(target(name).c_str(), CRED_TYPE_GENERIC, 0, &credential)) {
        if (GetLastError() == ERROR_NOT_FOUND)
            return {};
        throw std::runtime_error("password not read");
    }
    const QString secret =
        QString::fromUtf8(reinterpret_cast<const char *>(credential->CredentialBlob), qsizetype(credential->CredentialBlobSize));
    CredFree(credential);
    return secret;
}
