/*
 * Gives tests of pages a signed-in shop in a temporary folder. The base setup comes first, then
 * the language, the shop and a session on it. A state that is not reached in time ends the whole
 * run.
 */
#pragma once
#include "app/allfeatures.h"
#include "base/translator.h"
#include "session/session.h"
#include "testing/sampleshop.h"
#include "testing/uitest.h"
#include "testing/waiting.h"
#include <QTemporaryDir>

/// Pages in a shop of their own, where its administrator is signed in.
class ShopTestSetup : public UiTestSetup
{
    Q_OBJECT
public slots:
    void applicationAvailable() override
    {
        UiTestSetup::applicationAvailable();
        setUpFeatures();
        Translator::instance().setLocale(QStringLiteral("en_US"));
        const ProgramFolders folders = ensureDataFolder(m_folder.path());
        makeShop(folders, QStringLiteral("Oasis"));
        m_session = std::make_unique<Session>(folders);
        m_session->openShop();
        const auto reaches = [this](Session::State state) { return comes([=, this] { return m_session->state() == state; }); };
        // Signing in has to wait until the opened shop is in the state SignedOut.
        if (!reaches(Session::SignedOut))
            qFatal("%s", qUtf8Printable(m_session->error()));
        m_session->signIn(QStringLiteral("admin"), QStringLiteral("secret"));
        if (!reaches(Session::SignedIn))
            qFatal("not signed in");
    }
    void cleanupTestCase() override
    {
        // m_folder is declared after m_session and is therefore destroyed before it. Ending the
        // session here keeps it from outliving its folder.
        m_session.reset();
        UiTestSetup::cleanupTestCase();
    }

protected:
    std::unique_ptr<Session> m_session;

private:
    QTemporaryDir m_folder;
};
