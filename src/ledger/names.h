#pragma once
#include "data/databaseservice.h"

// What people call the records that figures know by their ids. These run on a thread of the database, inside a task.

/// "First Last" of the row of Users with this name in a query.
QByteArray userNameSql(const QByteArray &user = "Users");

/// By id, from a query of ids and names.
QHash<QString, QString> readNames(DatabaseService &db, const QByteArray &query);
QHash<QString, QString> readUserNames(DatabaseService &db);
QHash<QString, QString> readClientNames(DatabaseService &db);
QHash<QString, QString> readFundAccountNames(DatabaseService &db);
QHash<QString, QString> readPaymentMethodNames(DatabaseService &db);
/// Those of expenses, with the ones above them: "Car / Fuel".
QHash<QString, QString> readCategoryPaths(DatabaseService &db);
