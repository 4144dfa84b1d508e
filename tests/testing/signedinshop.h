#pragma once
#include "session/session.h"
#include "testing/sampleshop.h"
#include <QTemporaryDir>
#include <QTest>

/// A shop of its own with the administrator signed in, for pages to be shown in.
struct SignedInShop
{
    SignedInShop()
    {
        makeShop(folders, QStringLiteral("Oasis"));
        session.openShop();
        waitFor(Session::SignedOut);
        session.signIn(QStringLiteral("admin"), QStringLiteral("secret"));
        waitFor(Session::SignedIn);
    }
    void waitFor(Session::State state)
    {
        if (!QTest::qWaitFor([&] { return session.state() == state; }))
            qFatal("not signed in %s", qPrintable(session.error()));
    }

    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Session session{folders};
};
