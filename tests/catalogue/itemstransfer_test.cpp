#include "app/features.h"
#include "base/files.h"
#include "catalogue/itemscanner.h"
#include "catalogue/itemstransfer.h"
#include "items/itemsrepository.h"
#include "session/recordlists.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/waiting.h"
#include "ui/messages.h"
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct CatalogueTest : testing::Test
{
    CatalogueTest()
    {
        setUpFeatures();
        makeShop(folders, "Oasis");
        session = std::make_unique<Session>(folders);
        session->openShop();
        comes([&] { return session->state() == Session::SignedOut; });
        session->signIn("admin", "secret");
        comes([&] { return session->state() == Session::SignedIn; });
    }
    Item item(const QString &name, const QStringList &codes)
    {
        return session->worker().runOnDatabaseWorker([=](DatabaseService &db) {
            Item made = makeNewItem(db, {}, {});
            made.name = name;
            made.codes = codes;
            return saveItem(db, made);
        }).result();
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

TEST_F(CatalogueTest, AnImportAsksAboutWhatTheShopHas)
{
    for (int i = 0; i < 5; ++i)
        item(QString::number(i), {QString::number(i)});
    const QUrl file = QUrl::fromLocalFile(folder.filePath("items.json"));
    ItemsTransfer transfer;
    transfer.exportItems(file);
    ASSERT_TRUE(comes([&] { return !transfer.isRunning(); }));

    QSignalSpy asked(&transfer, &ItemsTransfer::conflictFound), imported(&transfer, &ItemsTransfer::imported);
    transfer.importItems(file);
    const auto answer = [&](int question, ItemsTransfer::Choice choice, bool forAll = false) {
        ASSERT_TRUE(comes([&] { return asked.size() == question; }));
        EXPECT_EQ(asked.last()[0], QString::number(question - 1));
        transfer.answer(choice, forAll);
    };
    answer(1, ItemsTransfer::Skip);
    answer(2, ItemsTransfer::Duplicate);
    answer(3, ItemsTransfer::Replace);
    answer(4, ItemsTransfer::Duplicate, true);
    ASSERT_TRUE(comes([&] { return imported.size() == 1; }));
    EXPECT_EQ(asked.size(), 4);
    const QVariantMap report = imported[0][0].toMap();
    EXPECT_EQ(report["skipped"], 1);
    EXPECT_EQ(report["duplicated"], 3);
    EXPECT_EQ(report["replaced"], 1);
    EXPECT_EQ(names().size(), 8);
}

TEST_F(CatalogueTest, AnImportThatIsGivenUpChangesNothing)
{
    item("Tea", {"1"});
    const QString path = folder.filePath("items.json");
    const QByteArray prices = R"("salePriceList": [{"value": 1}], "defaultSalePrice": {"value": 1})";
    replaceFile(path, "[{\"name\": \"New\", \"codes\": [], " + prices + "}, {\"name\": \"Tea\", \"codes\": [\"1\"], " + prices + "}]");
    auto transfer = std::make_unique<ItemsTransfer>();
    QSignalSpy asked(transfer.get(), &ItemsTransfer::conflictFound), imported(transfer.get(), &ItemsTransfer::imported);
    transfer->importItems(QUrl::fromLocalFile(path));
    ASSERT_TRUE(comes([&] { return asked.size() == 1; }));
    transfer->cancel();
    ASSERT_TRUE(comes([&] { return !transfer->isRunning(); }));
    EXPECT_EQ(messages.rowCount(), 1) << "says so";

    transfer->importItems(QUrl::fromLocalFile(path));
    ASSERT_TRUE(comes([&] { return asked.size() == 2; }));
    transfer.reset(); // its page closes
    QTest::qWait(100);
    EXPECT_EQ(imported.size(), 0);
    EXPECT_EQ(names(), QStringList("Tea"));
}

TEST_F(CatalogueTest, EveryScannedCodeIsAnsweredInItsTurn)
{
    QStringList codes, answers;
    for (int i = 0; i < 10; ++i) {
        codes.append(QString::number(1000 + i));
        if (i != 4)
            item("item " + codes.last(), {codes.last()});
    }
    ItemScanner scanner;
    QObject::connect(&scanner, &ItemScanner::found, [&](const QVariantMap &item) { answers.append(item["codes"].toStringList()); });
    QObject::connect(&scanner, &ItemScanner::unknown, [&](const QString &code) { answers.append(code); });
    for (const QString &code : codes)
        scanner.submit(code);
    ASSERT_TRUE(comes([&] { return answers.size() == 10; }));
    EXPECT_EQ(answers, codes);
}
