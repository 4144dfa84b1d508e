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
        QStringList names;
        for (const Item &item : session->repository<ItemsRepository>().page({}, 1000).result())
            names.append(item.name);
        return names;
    }

    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Messages messages{nullptr};
    std::unique_ptr<Session> session;
};
