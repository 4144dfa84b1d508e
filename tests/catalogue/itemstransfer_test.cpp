#include "base/files.h"
#include "catalogue/items/itemscanner.h"
#include "catalogue/items/itemstransfer.h"
#include "catalogue/shopwithitems.h"
#include <QSignalSpy>

using ItemsTransferTest = ShopWithItems;

TEST_F(ItemsTransferTest, AnImportAsksAboutWhatTheShopHas)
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

TEST_F(ItemsTransferTest, AnImportThatIsGivenUpChangesNothing)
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

TEST_F(ItemsTransferTest, EveryScannedCodeIsAnsweredInItsTurn)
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

TEST_F(ItemsTransferTest, AScanEndsWithItsPage)
{
    alignas(ItemScanner) std::array<char, sizeof(ItemScanner)> place;
    auto *scanner = new (place.data()) ItemScanner;
    scanner->submit(QStringLiteral("1"));
    scanner->submit(QStringLiteral("2"));
    scanner->~ItemScanner();
    place.fill(char(0xff)); // whoever still looks there falls
    QTest::qWait(100);
    EXPECT_EQ(messages.rowCount(), 0);
}
