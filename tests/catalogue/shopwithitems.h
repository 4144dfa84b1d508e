#pragma once
#include "app/allfeatures.h"
#include "items/itemsrepository.h"
#include "session/recordlists.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/signin.h"
#include "testing/waiting.h"
#include "ui/messages.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// An open shop with its lists, to fill with items.
struct ShopWithItems : testing::Test
{
    ShopWithItems()
    {
        setUpFeatures();
        makeShop(folders, "Oasis");
        session = std::make_unique<Session>(folders);
        signIn(*session);
    }
    Item item(const QString &name, const QStringList &codes)
    {
        return session->worker()
            .runOnDatabaseWorker([=](DatabaseService &db) {
                Item made = makeNewItem(db, {}, {});
                made.name = name;
                made.codes = codes;
                return saveItem(db, made);
            })
            .result();
    }
    QStringList names()
    {
        return session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                QStringList names;
                for (Statement row = db.prepare("SELECT name FROM Items WHERE deletedAt IS NULL ORDER BY rowid"); row.next();)
                    names.append(row.text(0));
                return names;
            })
            .result();
    }

    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Messages messages{nullptr};
    std::unique_ptr<Session> session;
};
