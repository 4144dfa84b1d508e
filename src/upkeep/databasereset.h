#pragma once
#include "data/usersrepository.h"
#include <span>

class Backups;

/// The kinds of data that an owner can clear while the shop's configuration stays.
enum class ResetCategory { Documents, Items, Clients, Expenses, Shifts, Notifications, Alerts, Shortages, AutomatedReports, Logs };
template <> struct EnumTexts<ResetCategory>
{
    static constexpr std::array texts{"documents",     "items",  "clients",   "expenses",         "shifts",
                                      "notifications", "alerts", "shortages", "automatedReports", "logs"};
};
using ResetCategories = EnumSet<ResetCategory>;

struct ResetCategoryInfo
{
    ResetCategory kind;
    const char *label;       ///< translation key
    const char *description; ///< translation key
    const char *icon;
    const char *countTable; ///< whose rows tell how much there is
    const char *statements;
    ResetCategories dependencies = {}; ///< what has to be cleared with it
};

/// All of them, in the order in which they are shown and cleared.
std::span<const ResetCategoryInfo> allResetCategories();

/// The chosen ones with their dependencies.
ResetCategories expandResetCategories(const ResetCategories &chosen);

/// How many rows each of them has, in their order.
QList<qint64> countResetCategoryRows(DatabaseService &db);

void runResetStatements(DatabaseService &db, const ResetCategories &categories);

/// Makes a backup and then clears the categories in the shop: all of them or, after any failure, nothing. The result is the
/// backup's folder.
QFuture<QString> resetDatabase(Backups &backups, DatabaseWorker &worker, const QString &posId, const ResetCategories &chosen);
