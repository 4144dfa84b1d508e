#include "base/assetcipher.h"
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

static constexpr int vectorSize = 16;
static constexpr int tagSize = 16;

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

static const unsigned char *bytes(const QByteArray &data) { return reinterpret_cast<const unsigned char *>(data.constData()); }
static unsigned char *bytes(QByteArray &data) { return reinterpret_cast<unsigned char *>(data.data()); }

static Context start(const QByteArray &key, const unsigned char *vector, bool encipher)
{
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (key.size() != 32 || !context || !EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, nullptr, nullptr, encipher) ||
        !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_IVLEN, vectorSize, nullptr) ||
        !EVP_CipherInit_ex(context.get(), nullptr, nullptr, bytes(key), vector, encipher))
        throw std::runtime_error("the cipher cannot be set up with this key");
    return context;
}

QByteArray encipherAsset(const QByteArray &plain, const QByteArray &key)
{
    QByteArray result(vectorSize + plain.size() + tagSize, Qt::Uninitialized);
    int written = 0, rest = 0;
    if (!RAND_bytes(bytes(result), vectorSize))
        throw std::runtime_error("no random numbers");
    const Context context = start(key, bytes(result), true);
    if (!EVP_CipherUpdate(context.get(), bytes(result) + vectorSize, &written, bytes(plain), int(plain.size())) ||
        !EVP_CipherFinal_ex(context.get(), bytes(result) + vectorSize + written, &rest) ||
        !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, bytes(result) + vectorSize + plain.size()))
        throw std::runtime_error("enciphering failed");
    return result;
}

QByteArray decipherAsset(const QByteArray &enciphered, const QByteArray &key)
{
    const qsizetype size = enciphered.size() - vectorSize - tagSize;
    if (size < 0)
        throw std::runtime_error("no room for the authentication tag");
    QByteArray plain(size, Qt::Uninitialized);
    QByteArray tag = enciphered.last(tagSize);
    int written = 0, rest = 0;
    const Context context = start(key, bytes(enciphered), false);
    if (!EVP_CipherUpdate(context.get(), bytes(plain), &written, bytes(enciphered) + vectorSize, int(size)) ||
        !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) ||
        !EVP_CipherFinal_ex(context.get(), bytes(plain) + written, &rest))
        throw std::runtime_error("the authentication tag does not match");
    return plain;
}
