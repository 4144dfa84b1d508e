#pragma once
#include "data/databaseservice.h"
#include "records/documenttype.h"
#include <QHash>

struct FundAccount;

// What clients owe or are owed, and what lies in fund accounts, by the documents that are confirmed. These run on a thread of
// the database, inside a task.

// Reading does these by itself, when there is a worker that can do it later: see ledger/carrying.h.
void carryClientsForward(DatabaseService &db, const QStringList &clientIds, int rowsOfStep, const std::function<void()> &meanwhile = {});
void carryAccountsForward(DatabaseService &db, int rowsOfStep, const std::function<void()> &meanwhile = {});

/// By client: positive when the shop owes, negative when the client does. Those without documents are missing.
QHash<QString, double> readClientBalances(DatabaseService &db, const QStringList &clientIds);

/// A client's balance before a document and after it, together with what was confirmed in the same moment: a bill and its own payment.
struct BalanceChange
{
    double before = 0, after = 0;
    bool operator==(const BalanceChange &) const = default;
};
/// By document. Those that don't count are missing.
QHash<QString, BalanceChange> readBalanceChanges(DatabaseService &db, const QStringList &clientIds, const QStringList &documentIds);

/// When documents were confirmed: in a shift, whose end says which one it is, or from when to when, both included. What is missing
/// bounds nothing.
struct ConfirmedIn
{
    QDateTime from, to;
    QDateTime shiftEnd = {};
};

/// What a voucher does to the accounts that its payments name. What a transfer takes away arrives in another one.
int fundSign(const DocumentRules &rules);

/// What vouchers have put into fund accounts and taken out of them; bills count through the vouchers that pay them. Accounts
/// that have never seen money are missing.
QHash<QString, double> readFundBalances(DatabaseService &db, const ConfirmedIn &period = {});

/// Where money from the till goes: the first account that isn't `till`, into which sales are paid. Without an id where there is no other.
FundAccount readTransferGoal(DatabaseService &db, const QString &till);

/// What a voucher did to a fund account.
struct FundMovement
{
    QString documentId;
    DocumentType type = DocumentType::PaymentIn;
    std::optional<int> number;
    QDateTime submittedAt;
    QString method; ///< the title of the voucher's last payment method
    double change = 0;
    double balance = 0; ///< what was there afterwards
};

struct FundHistory
{
    double initial = 0;            ///< what was there at the start of the period; 0 where that has none
    QList<FundMovement> movements; ///< in the order that was asked for
};

enum class FundOrder { OldestFirst, NewestFirst };
/// A page of an account's history: the first one of a period, or the one behind `last`, whose `initial` is left out.
FundHistory readFundHistory(DatabaseService &db, const QString &accountId, const ConfirmedIn &period = {},
                            FundOrder order = FundOrder::OldestFirst, const std::optional<FundMovement> &last = {}, int limit = 100);
