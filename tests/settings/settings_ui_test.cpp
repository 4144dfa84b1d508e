#include "base/translator.h"
#include "testing/signedinshop.h"
#include "testing/uitest.h"
#include <QtQuickTest>

/// The pages in English, in a shop of their own, for its administrator.
class SettingsTestSetup : public UiTestSetup
{
    Q_OBJECT
public slots:
    void applicationAvailable() override
    {
        UiTestSetup::applicationAvailable();
        Translator::instance().setLocale(QStringLiteral("en_US"));
        m_shop = std::make_unique<SignedInShop>();
    }
    void cleanupTestCase() override
    {
        m_shop.reset();
        UiTestSetup::cleanupTestCase();
    }

private:
    std::unique_ptr<SignedInShop> m_shop;
};

QUICK_TEST_MAIN_WITH_SETUP(settings, SettingsTestSetup)
#include "settings_ui_test.moc"
