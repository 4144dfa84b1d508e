#include "base/objectid.h"
#include "ledger/balances.h"
#include "ledger/documentsrepository.h"
#include "ledger/ledgershop.h"
#include "ledger/shopwithdocuments.h"
#include "ledger/stock.h"
#include "testing/damage.h"
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>
#include <random>

using enum DocumentType;

struct CarriedSums : testing::Test, ShopWithDocuments
{
    int upTo(int end) { return int(random() % unsigned(end)); }
    template <class List> auto any(const List &list) { return list[upTo(int(list.size()))]; }
    QDateTime anyTime() { return start.addSecs(3600 * upTo(hours + 1)); }
    QString text(const QByteArray &sql)
    {
        Statement row = db.selectWithArguments(sql);
        return row.next() ? row.text(0) : QString();
    }
    QString anyId(const QByteArray &table)
    {
        const int rows = text("SELECT count(*) FROM " + table).toInt();
        return text("SELECT id FROM " + table + " ORDER BY rowid LIMIT 1 OFFSET " + QByteArray::number(upTo(rows)));
    }

    /// All that may come from sums, at one moment or now.
    QStringList answers(const QDateTime &time, const QStringList &documents)
    {
        QStringList found;
        const auto add = [&](const char *what, const QHash<QString, double> &values) {
            for (const QString &id : QStringList(values.keys()).toVector())
                found.append(QString("%1 %2 %3").arg(what, id).arg(values[id], 0, 'f', 3));
        };
        for (const struct Inventory &place : {store, cellar}) {
            add("stock", readStock(db, place.id, items, time));
            add("all stock", readWholeStock(db, place.id, time));
        }
        add("client", readClientBalances(db, clients));
        add("account", readFundBalances(db, {.to = time}));
        add("since", readFundBalances(db, {.from = time}));
        const QHash<QString, BalanceChange> changes = readBalanceChanges(db, clients, documents);
        for (auto change = changes.begin(); change != changes.end(); ++change)
            found.append(QString("%1 %2 %3").arg(change.key()).arg(change->before, 0, 'f', 3).arg(change->after, 0, 'f', 3));
        for (const FundOrder order : {FundOrder::OldestFirst, FundOrder::NewestFirst})
            for (const FundMovement &movement : readFundHistory(db, drawer.id, {.from = time}, order, {}, 3).movements)
                found.append(movement.documentId + QString(" %1").arg(movement.balance, 0, 'f', 3));
        for (const Qt::SortOrder order : {Qt::AscendingOrder, Qt::DescendingOrder})
            for (const QDateTime &from : {QDateTime(), time}) {
                std::optional<StockMovement> last;
                for (int page = 0; page < 3; ++page)
                    for (const StockMovement &movement : readStockHistory(db, store.id, items[0], from, {}, order, last, 4).movements) {
                        found.append(movement.documentId + QString(" %1").arg(movement.balance, 0, 'f', 3));
                        last = movement;
                    }
            }
        found.sort();
        return found;
    }
    /// The same from the whole history.
    QStringList wholeAnswers(const QDateTime &time, const QStringList &documents)
    {
        db.execute("SAVEPOINT whole");
        db.executeBatch("DELETE FROM CarriedStock; DELETE FROM CarriedClients; DELETE FROM CarriedAccounts");
        const QStringList found = answers(time, documents);
        db.executeBatch("ROLLBACK TO whole; RELEASE whole");
        return found;
    }

    void addAnything()
    {
        Document document;
        document.type = any(documentTypesWhere([](const DocumentRules &rules) { return rules.canBeMade; }));
        if (document.type == Inventory && upTo(4)) // else nothing matters that is old
            document.type = GoodsTransfer;
        const DocumentRules &rules = rulesOf(document.type);
        if (rules.hasClient() && upTo(8))
            document.client = *readById<Client>(db, any(clients));
        if (upTo(3) == 0)
            document.discount = percent(10);
        if (upTo(5) == 0) { // a count that is dated back, or a sale that was forgotten
            document.date = anyTime();
            document.submittedAt = start.addSecs(3600 * ++hours);
        }
        for (int i = upTo(4); rules.hasLines() && i >= 0; --i) {
            Line added = line(any(goods), 1 + upTo(5), rules.isBill() ? 1 + upTo(9) : 0);
            if (upTo(3) == 0)
                added.inventory = cellar;
            document.lines.append(added);
        }
        if (rules.party == DocumentParty::Inventory)
            document.inventory = upTo(2) ? store : cellar;
        if (rules.isVoucher())
            document.payments = {payment(upTo(20), drawer), payment(upTo(20), safe)};
        if (rules.party == DocumentParty::FundAccount)
            document.toFundAccount = upTo(2) ? drawer : safe;
        isDraft = !document.submittedAt.isValid() && upTo(8) == 0;
        if (upTo(5) == 0) // made on another computer, or while the clock was wrong
            document.id = anyId("Documents") + QString::number(hours);
        add(document);
    }

    /// What people, other versions of the program and repairs do to documents that are there.
    void changeAnything()
    {
        static constexpr const char *changes[] = {
            "UPDATE Documents SET deletedAt = date WHERE id = $document", "UPDATE Documents SET deletedAt = NULL",
            "UPDATE Documents SET submittedAt = CASE WHEN submittedAt IS NULL THEN $time END WHERE id = $document",
            "UPDATE Documents SET inventoryDate = $time WHERE id = $document",
            "UPDATE Documents SET client = $client WHERE id = $document AND client IS NOT NULL",
            "UPDATE Documents SET discount = '{\"type\":\"Value\",\"value\":1.0}' WHERE id = $document",
            "UPDATE Documents SET toFundAccount = $account WHERE toFundAccount IS NOT NULL",
            "UPDATE DocumentItems SET quantity = quantity + 1 WHERE id = $line",
            "UPDATE DocumentItems SET itemId = $item, inventory = $store WHERE id = $line",
            "UPDATE DocumentItems SET documentId = $document WHERE id = $line",
            "UPDATE ItemPrices SET value = value + 1 WHERE itemId IN (SELECT l.id FROM DocumentItems l JOIN Documents d ON d.id = documentId WHERE client = $client)",
            "UPDATE Payments SET fundAccount = $account, value = value + 1 WHERE id = $payment",
            "INSERT INTO DocumentItems (id, itemId, name, costPrice, quantity, inventory, documentId) VALUES ($new, $item, '', 0, 3, $store, $document)",
            "INSERT INTO Payments (id, value, method, fundAccount, voucherId) SELECT $new, 7, method, $account, voucherId FROM Payments WHERE id = $payment",
            // The table deletes the document whose number another one takes.
            "INSERT INTO Documents (id, number, type, date) SELECT $new, number, type, date FROM Documents WHERE client = $client AND submittedAt IS NOT NULL AND deletedAt IS NULL LIMIT 1",
            "UPDATE Documents SET number = (SELECT min(number) FROM Documents d WHERE d.type = Documents.type) WHERE id = $document",
            "UPDATE Documents SET number = (SELECT min(number) FROM Documents WHERE type = 'Sale'), type = 'Sale' WHERE id = $document"};
        QByteArray sql = changes[changed++ % std::size(changes)];
        if (upTo(3) == 0) { // rows that are taken away, and put back later
            const QByteArray table = any(QByteArrayList{"Documents", "DocumentItems", "ItemPrices", "Payments", "Inventories"});
            const QByteArray taken = "Taken" + table, some = table + " WHERE rowid % 10 = " + QByteArray::number(upTo(10));
            db.execute("CREATE TEMP TABLE IF NOT EXISTS " + taken + " AS SELECT * FROM " + table + " WHERE false");
            sql = text("SELECT count(*) FROM " + taken) == "0"
                      ? "INSERT INTO " + taken + " SELECT * FROM " + some + "; DELETE FROM " + some
                      : "INSERT OR IGNORE INTO " + table + " SELECT * FROM " + taken + "; DELETE FROM " + taken;
        }
        for (const auto &[name, value] :
             std::initializer_list<std::pair<const char *, QString>>{{"$document", anyId("Documents")},
                                                                     {"$line", anyId("DocumentItems")},
                                                                     {"$payment", anyId("Payments")},
                                                                     {"$new", generateObjectId()},
                                                                     {"$item", any(items)},
                                                                     {"$client", any(clients)},
                                                                     {"$time", toDateTimeText(anyTime())},
                                                                     {"$store", upTo(2) ? store.id : cellar.id},
                                                                     {"$account", upTo(2) ? drawer.id : safe.id}})
            sql.replace(name, '\'' + value.toUtf8() + '\'');
        lastChange = sql;
        db.executeBatch(sql);
    }

    size_t changed = 0;
    QByteArray lastChange;
    std::mt19937 random{1};
    const QList<Item> goods{item("tea"), item("milk"), item("salt")};
    const QStringList items{goods[0].id, goods[1].id, goods[2].id}, clients{client("Mona").id, client("عمر").id};
};

TEST_F(CarriedSums, AnswerAsTheWholeHistoryDoes)
{
    for (int i = 0; i < 100; ++i)
        addAnything();
    const auto others = [this] {
        if (upTo(10) == 0)
            changeAnything();
    };
    int carried = 0;
    for (int round = 0; round < 500; ++round) {
        carryStockForward(db, items, 20, others);
        carryClientsForward(db, clients, 20, others);
        carryAccountsForward(db, 20, others);
        upTo(2) ? changeAnything() : addAnything();
        carried += text("SELECT (SELECT count(*) > 3 FROM CarriedStock) + (SELECT count(*) > 1 FROM CarriedClients) +"
                        " (SELECT count(*) > 2 FROM CarriedAccounts)")
                       .toInt();
        const QDateTime time = upTo(2) ? anyTime() : QDateTime();
        const QStringList documents{anyId("Documents"), anyId("Documents")};
        ASSERT_EQ(answers(time, documents), wholeAnswers(time, documents)) << "round " << round << ": " << lastChange.toStdString();
    }
    EXPECT_GT(carried, 500) << "seldom is there a sum that survives a change";

    db.execute("DELETE FROM Inventories");
    carryStockForward(db, items, 20); // ends
}

/// Readers let the sums be made, each in a few tasks, while others change what they hold.
TEST(CarryingForward, MissesNoChangeAmidIt)
{
    const QTemporaryDir folder;
    LedgerShop shop(folder.filePath("pos.db"));
    const auto stock = [&] {
        return shop.worker
            .readOnDatabaseWorker([&](DatabaseService &db) { return readStock(db, shop.shelf.id, {shop.tea.id}).value(shop.tea.id); })
            .result();
    };
    const auto isCarried = [&] { return stock() != 0 && shop.count("CarriedStock WHERE run IS NULL") > 0; };
    double left = 0;
    shop.worker
        .runOnDatabaseWorker([&](DatabaseService &db) {
            for (int i = 0; i < 300; ++i, left -= 2) {
                Document sale = shop.newBill();
                sale.submittedAt = QDateTime::currentDateTime();
                saveDocument(db, sale);
            }
        })
        .waitForFinished();
    EXPECT_EQ(stock(), left);
    EXPECT_TRUE(QTest::qWaitFor(isCarried));
    for (int i = 0; i < 200; ++i) {
        shop.execute(
            "UPDATE DocumentItems SET quantity = quantity + 1 WHERE rowid = (SELECT min(rowid) FROM DocumentItems WHERE itemId = '" +
            shop.tea.id.toUtf8() + "')");
        ASSERT_EQ(stock(), left -= 1) << i;
    }
    EXPECT_TRUE(QTest::qWaitFor(isCarried));
    EXPECT_EQ(stock(), left);
}

/// So many documents that they don't look for their sums one by one.
TEST(CarryingForward, ForgetsWhatADeletionOfThousandsHasMadeWrong)
{
    const QTemporaryDir folder;
    LedgerShop shop(folder.filePath("pos.db"));
    QStringList sales;
    for (int i = 0; i < 60; ++i)
        sales.append(shop.documents.pay(shop.newBill(), {shop.payment(24.5)}, shop.seller).result().bill.id);
    const auto stock = [&] {
        return shop.worker
            .readOnDatabaseWorker([&](DatabaseService &db) { return readStock(db, shop.shelf.id, {shop.tea.id}).value(shop.tea.id); })
            .result();
    };
    const auto carry = [&] {
        shop.run([&](DatabaseService &db) { carryStockForward(db, {shop.tea.id}, 20); });
        ASSERT_GT(shop.count("CarriedStock"), 0);
    };
    carry();
    QStringList going = sales.first(10);
    while (going.size() <= 10'000)
        going.append(generateObjectId());
    shop.documents.remove(going).waitForFinished();
    EXPECT_EQ(stock(), -100);
    carry();
    shop.documents.remove({sales[10]}).waitForFinished();
    EXPECT_EQ(stock(), -98) << "nobody watches over the sums any more";
}

/// Nobody hears of it: neither who reads nor who sells.
TEST(CarryingForward, BeginsAnewWhereItsTablesAreDamaged)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    Document bill;
    Payment payment;
    QString tea, shelf;
    {
        LedgerShop shop(path);
        bill = shop.newBill();
        payment = shop.payment(24.5);
        tea = shop.tea.id;
        shelf = shop.shelf.id;
        for (int i = 0; i < 60; ++i)
            shop.documents.pay(shop.newBill(), {payment}, shop.seller).waitForFinished();
        shop.run([&](DatabaseService &db) { carryStockForward(db, {tea}, 20); });
        EXPECT_GT(shop.count("CarriedStock"), 0);
    }
    for (const bool readsFirst : {true, false}) {
        for (const char *table : {"CarriedStock", "CarriedClients", "CarriedAccounts"})
            damageTable(path, table);
        DatabaseWorker worker;
        worker.openPosDatabase(path, {});
        const auto stock = [&] {
            return worker.readOnDatabaseWorker([&](DatabaseService &db) { return readStock(db, shelf, {tea}).value(tea); }).result();
        };
        if (readsFirst)
            EXPECT_EQ(stock(), -120);
        bill.key = generateObjectId();
        StoredDocuments{worker}.pay(bill, {payment}, bill.by).waitForFinished();
        EXPECT_EQ(stock(), readsFirst ? -122 : -124);
    }
}
