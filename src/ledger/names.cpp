#include "ledger/names.h"

QByteArray userNameSql(const QByteArray &user) { return "trim(" + user + ".firstName || ' ' || ifnull(" + user + ".lastName, ''))"; }

QHash<QString, QString> readNames(DatabaseService &db, const QByteArray &query)
{
    QHash<QString, QString> names;
    for (Statement row = db.selectWithArguments(query); row.next();)
        names.insert(row.text(0), row.text(1));
    return names;
}

QHash<QString, QString> readUserNames(DatabaseService &db) { return readNames(db, "SELECT id, " + userNameSql() + " FROM Users"); }
QHash<QString, QString> readClientNames(DatabaseService &db) { return readNames(db, "SELECT id, name FROM Clients"); }
QHash<QString, QString> readFundAccountNames(DatabaseService &db) { return readNames(db, "SELECT id, title FROM FundAccounts"); }
QHash<QString, QString> readPaymentMethodNames(DatabaseService &db) { return readNames(db, "SELECT id, title FROM PaymentMethods"); }

QHash<QString, QString> readCategoryPaths(DatabaseService &db)
{
    return readNames(db, R"(
        WITH RECURSIVE paths(id, path) AS (
            SELECT id, title FROM ExpensesCategory WHERE parent IS NULL OR parent NOT IN (SELECT id FROM ExpensesCategory)
            UNION ALL SELECT c.id, path || ' / ' || title FROM ExpensesCategory c JOIN paths ON c.parent = paths.id)
        SELECT id, path FROM paths)");
}
