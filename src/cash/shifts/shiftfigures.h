#pragma once
#include "data/databaseservice.h"
#include "records/documenttype.h"
#include <array>

/// An amount for each fund account or payment method, by its title.
struct NamedAmounts : QList<std::pair<QString, double>>
{
    void add(const QString &name, double value); ///< to what has the same name; nothing without one
};

/// What vouchers moved.
struct MoneyMoved
{
    double total = 0;
    NamedAmounts accounts, methods;
};

/// What one user did in a shift, or all of them.
struct ShiftFigures
{
    QString userId, userName; ///< empty for all
    int documents = 0;
    struct Bills
    {
        double total = 0, discount = 0;
    };
    std::array<Bills, documentRules.size()> bills; ///< by type
    double expenses = 0;
    MoneyMoved paidIn, paidOut, transferred; ///< of a transfer the accounts lose and win; its total is what was on the way
    double balance = 0;                      ///< what came in less what went out
    NamedAmounts accounts;                   ///< the same for each of them

    const Bills &operator[](DocumentType type) const { return bills[size_t(type)]; }
};

/// All together first, then each user with documents or expenses in the shift, whose end says which one it is. Runs on a thread of
/// the database, inside a task.
QList<ShiftFigures> readShiftFigures(DatabaseService &db, const QDateTime &end);

/// How many documents of a closed shift were deleted after its end: they are missing in what was read then.
int countDeletedSince(DatabaseService &db, const QDateTime &end);
