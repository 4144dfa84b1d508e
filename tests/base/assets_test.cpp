/*
 * Checks that assets are found by their plain path, and that the cipher returns what was put in
 * and refuses a wrong key, a changed bit or input that is too short.
 */
#include "base/assetbundle.h"
#include "base/assetcipher.h"
#include "testing/printing.h"
#include <gtest/gtest.h>
#include <stdexcept>

TEST(AssetBundle, HoldsTheRepositorysFiles)
{
    EXPECT_EQ(AssetBundle::encryptedAssetPath("assets/fonts/a.ttf"), "assets_encrypted/fonts/a.ttf.enc");
    // A path that already has the encrypted form comes back unchanged.
    EXPECT_EQ(AssetBundle::encryptedAssetPath("assets_encrypted/fonts/a.ttf.enc"), "assets_encrypted/fonts/a.ttf.enc");
    EXPECT_TRUE(AssetBundle::load("assets/icons/regular/plus.svg").startsWith("<svg"));
    EXPECT_THROW(AssetBundle::load("assets/no such file"), std::runtime_error);
}

TEST(AssetCipher, NoticesEveryChange)
{
    const QByteArray key(32, 'k');
    for (const QByteArray &plain : {QByteArray(), QByteArray("a"), QByteArray(100'000, 'x')}) {
        QByteArray enciphered = encipherAsset(plain, key);
        EXPECT_EQ(decipherAsset(enciphered, key), plain);
        EXPECT_THROW(decipherAsset(enciphered, QByteArray(32, 'j')), std::runtime_error);
        // One flipped bit leaves the length as it was, so only a check of the content can notice
        // it. The index also needs a result with at least one byte for the empty plaintext.
        enciphered[enciphered.size() / 2] = char(enciphered[enciphered.size() / 2] ^ 1);
        EXPECT_THROW(decipherAsset(enciphered, key), std::runtime_error);
    }
    EXPECT_THROW(decipherAsset(QByteArray(31, 'x'), key), std::runtime_error);
}
