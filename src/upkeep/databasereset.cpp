#include "upkeep/databasereset.h"
#include "base/files.h"
#include "data/carriedsums.h"
#include "data/migrations.h"
#include "upkeep/backups.h"
#include "upkeep/databasecopy.h"
#include <QMap>

std::span<const ResetCategoryInfo> allResetCategories()
{
    using enum ResetCategory;
    static const ResetCategoryInfo categories[] = {
        {Documents, QT_TRID_NOOP("Documents & Transactions"),
         QT_TRID_NOOP("All sales, purchases, returns, payments and inventory movements"), "receipt", "Documents", R"(
            DELETE FROM KitchenOrders;
            DELETE FROM KitchenTickets;
            DELETE FROM BillItemKitchenNotes;
            DELETE FROM PaymentsDetails;
            DELETE FROM Payments;
            DELETE FROM DocumentItemsCosts;
            DELETE FROM DocumentsCosts;
            DELETE FROM ItemPrices WHERE itemId IN (SELECT id FROM DocumentItems);
            DELETE FROM DocumentItems;
            DELETE FROM Documents;
            UPDATE Expenses SET voucher = NULL;)"},
        {Items,
         QT_TRID_NOOP("Items & Products"),
         QT_TRID_NOOP("The product catalog, prices, barcodes, media and item groups"),
         "package",
         "Items",
         R"(
            DELETE FROM ItemPrinters;
            DELETE FROM ItemNotes;
            DELETE FROM ItemTags;
            DELETE FROM ItemsTaxes;
            DELETE FROM Media;
            DELETE FROM Codes;
            DELETE FROM ItemPrices;
            DELETE FROM Items;
            DELETE FROM ItemGroup;)",
         {Documents}},
        {Clients, QT_TRID_NOOP("Clients (Customers & Suppliers)"),
         QT_TRID_NOOP("Customers, suppliers, their contacts, categories and addresses"), "users-three", "Clients", R"(
            DELETE FROM ClientTags;
            DELETE FROM Contacts;
            DELETE FROM Addresses WHERE id IN (SELECT addressId FROM Clients WHERE addressId IS NOT NULL);
            DELETE FROM Clients;
            DELETE FROM ClientsCategory;
            UPDATE Documents SET client = NULL;)"},
        {Expenses, QT_TRID_NOOP("Expenses"), QT_TRID_NOOP("Expense vouchers, their categories and cost links"), "coins", "Expenses", R"(
            DELETE FROM ExpenseTags;
            DELETE FROM DocumentItemsCosts;
            DELETE FROM DocumentsCosts;
            DELETE FROM Expenses;
            DELETE FROM ExpensesCategory;)"},
        {Shifts, QT_TRID_NOOP("Shifts"), QT_TRID_NOOP("Closed work shifts"), "clock", "Shifts", "DELETE FROM Shifts;"},
        {Notifications, QT_TRID_NOOP("Notifications"), QT_TRID_NOOP("In-app notifications"), "bell", "Notifications",
         "DELETE FROM Notifications;"},
        {Alerts, QT_TRID_NOOP("Alerts"), QT_TRID_NOOP("Stock and value alerts"), "megaphone", "Alerts", "DELETE FROM Alerts;"},
        {Shortages, QT_TRID_NOOP("Shortages"), QT_TRID_NOOP("Shortage records"), "warning", "Shortages", "DELETE FROM Shortages;"},
        {AutomatedReports, QT_TRID_NOOP("Automated Reports"), QT_TRID_NOOP("Scheduled report definitions and recipients"),
         "paper-plane-tilt", "AutomatedReports", R"(
            DELETE FROM AutomatedReportRecipients;
            DELETE FROM AutomatedReports;)"},
        {Logs, QT_TRID_NOOP("Activity Log"), QT_TRID_NOOP("The internal audit/activity log"), "clock-counter-clockwise", "Logs",
         "DELETE FROM Logs;"},
    };
    return categories;
}

ResetCategories expandResetCategories(const ResetCategories &chosen)
{
    ResetCategories all = chosen;
    for (const ResetCategoryInfo &category : allResetCategories())
        if (chosen.contains(category.kind))
            for (const ResetCategoryInfo &other : allResetCategories())
                if (category.dependencies.contains(other.kind))
                    all.insert(other.kind);
    return all;
}

static qint64 countRows(DatabaseService &db, const QByteArray &table)
{
    Statement row = db.selectWithArguments("SELECT COUNT(*) FROM \"" + table + '"');
    row.next();
    return row.integer(0);
}

QList<qint64> countResetCategoryRows(DatabaseService &db)
{
    QList<qint64> counts;
    for (const ResetCategoryInfo &category : allResetCategories()) {
        qint64 count = 0;
        try {
            count = countRows(db, category.countTable);
        } catch (const DatabaseError &error) { // the others count all the same
            qWarning("%s: %s", category.countTable, error.what());
        }
        counts.append(count);
    }
    return counts;
}

static QMap<QByteArray, qint64> countAllRows(DatabaseService &db)
{
    QMap<QByteArray, qint64> counts;
    for (Statement table = db.selectWithArguments("SELECT name FROM sqlite_schema WHERE type = 'table'"); table.next();) {
        const QByteArray name = table.text(0).toUtf8();
        if (!isOfCarriedSums(name)) // they come and go while nobody works
            counts.insert(name, countRows(db, name));
    }
    return counts;
}

void runResetStatements(DatabaseService &db, const ResetCategories &categories)
{
    for (const ResetCategoryInfo &category : allResetCategories())
        if (categories.contains(category.kind))
            db.executeBatch(category.statements);
}

/// Clears the categories in the open database, provided that it is the one that `copy` was made of and nothing has been added
/// since.
static void clear(DatabaseService &db, const QString &copy, const ResetCategories &categories)
{
    db.inTransaction([&] {
        const auto saved = countAllRows(*DatabaseService::openReadOnly(copy));
        addEmptyLogs(copy);
        if (countAllRows(db) != saved)
            throw Failure(QStringLiteral("changed since the backup"));
        dropCarriedSums(db);
        runResetStatements(db, categories);
        bringCarriedSumsUpToDate(db);
    });
    removeFile(copyBeforeUpdate(db.path())); // holds what was cleared
    try {
        db.execute("VACUUM");
    } catch (const DatabaseError &error) { // then the file keeps its size
        qWarning("VACUUM: %s", error.what());
    }
}

QFuture<QString> resetDatabase(Backups &backups, DatabaseWorker &worker, const QString &posId, const ResetCategories &chosen)
{
    return backups.makeManualBackup(backups.loadDefaultBackupPath(),
                                    [=, &worker, categories = expandResetCategories(chosen)](const QString &backup) {
                                        // One task, so that nothing comes between. It doesn't wait for a database as others do: the next might be another shop's.
                                        worker
                                            .sendWorkerTask([=](DatabaseService *db) {
                                                if (!db || db->path() != posDatabasePath(db->dataFolder(), posId))
                                                    throw Failure(QStringLiteral("Not initialized yet"));
                                                clear(*db, posDatabasePath(backup, posId), categories);
                                            })
                                            .waitForFinished();
                                    });
}
