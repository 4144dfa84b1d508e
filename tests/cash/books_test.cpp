#include "cash/accounts/fundaccountsrepository.h"
#include "cash/expenses/expensesrepository.h"
#include "cash/shifts/shiftfigures.h"
#include "clients/clientsrepository.h"
#include "ledger/balances.h"
#include "ledger/ledgershop.h"
#include "records/documentfigures.h"
#include <QRandomGenerator>
#include <gtest/gtest.h>

using enum DocumentType;

/// A month in which much is undone and taken back again. Whoever is asked whether a payment goes with its bill says yes.
struct Books : testing::Test, LedgerShop
{
    int below(int bound) { return int(dice.bounded(bound)); }
    /// With three decimals, as the smallest coins have them.
    double money(int most) { return below(most * 1000) / 1000.0; }
    template <class List> auto &any(List &list) { return list[below(int(list.size()))]; }

    void trade()
    {
        Document bill = newBill(below(4) ? Sale : SaleReturn);
        bill.lines[0].quantity = 1 + money(5);
        bill.lines[1].discount = Discount{AmountType::Percentage, money(50)};
        if (below(2))
            bill.discount = Discount{AmountType::Percentage, money(90)};
        if (below(2))
            bill.client = any(clients);
        const double total = figuresOf(bill).total, first = below(2) ? total : toAmount(total / 3);
        QList<Payment> payments{payment(first), {{}, toAmount(total - first), cash, safe}};
        if (bill.client && below(2))
            payments[1].value = below(2) ? 0 : toAmount(payments[1].value + 5); // owes the rest, or has something left
        documents.pay(bill, payments, seller).result();
    }
    void move()
    {
        Document voucher = newDocument(std::array{PaymentIn, PaymentOut, MoneyTransfer}[size_t(below(3))], seller);
        voucher.payments = {payment(money(20))};
        voucher.submittedAt = QDateTime::currentDateTime();
        if (voucher.type == MoneyTransfer)
            voucher.toFundAccount = below(2) ? safe : bank;
        else
            voucher.client = any(clients);
        documents.save(voucher).result();
    }
    void spend()
    {
        Document voucher = newDocument(PaymentOut, seller);
        voucher.payments = {payment(money(20))};
        voucher.submittedAt = QDateTime::currentDateTime();
        expenses.save({{}, "tea", documents.save(voucher).result().id, {}, {}, {}, QDateTime::currentDateTime(), User()}).result();
    }
    QStringList ids(const QByteArray &where)
    {
        return run([where](DatabaseService &db) {
            QStringList ids;
            for (Statement row = db.selectWithArguments("SELECT id FROM Documents WHERE " + where + " ORDER BY rowid"); row.next();)
                ids.append(row.text(0));
            return ids;
        });
    }
    void undo()
    {
        QStringList all = ids("deletedAt IS NULL AND id NOT IN (SELECT voucher FROM Expenses)");
        if (all.isEmpty())
            return;
        const QString id = any(all);
        documents.remove(QStringList{id} + run([id](DatabaseService &db) { return readLeftovers(db, {id}); })).waitForFinished();
    }
    /// Deletes a client with all that he has done, and the bank once nothing lies there. New documents name both even so, as those do that
    /// were open meanwhile.
    void part()
    {
        const Client client = any(clients);
        const QStringList own = ids("deletedAt IS NULL AND client = '" + client.id.toLatin1() + '\'');
        run([&](DatabaseService &db) {
            markDeleted(db, own);
            if (readById<Client>(db, client.id))
                knownClients.remove(db, client);
            if (!isUsed<FundAccount>(db, bank.id))
                accounts.remove(db, bank);
        });
    }
    void redoOrErase()
    {
        QStringList all = ids("deletedAt IS NOT NULL");
        if (all.isEmpty())
            return;
        if (const QString id = any(all); below(3))
            documents.restore(id).waitForFinished();
        else
            documents.erase(id).waitForFinished();
    }

    QRandomGenerator dice{7};
    const ExpensesRepository expenses{worker};
    const FundAccountsRepository accounts{worker};
    const ClientsRepository knownClients{worker};
    const FundAccount bank = accounts.save({{}, "Bank"}).result();
    QList<Client> clients = run([](DatabaseService &db) {
        return QList{insertRecord(db, Client{{}, "Ali"}), insertRecord(db, Client{{}, "Mona"})};
    });
};

TEST_F(Books, ExplainAllMoney)
{
    for (int step = 0; step < 400; ++step) {
        switch (below(7)) {
        case 0:
        case 1: trade(); break;
        case 2: move(); break;
        case 3: spend(); break;
        case 4: undo(); break;
        case 5: redoOrErase(); break;
        case 6: part(); break;
        }
        double money = 0, credit = 0; // as the pages show them
        const ShiftFigures shift = run([&](DatabaseService &db) {
            for (const FundAccount &account : accounts.readAll(db))
                money = toAmount(money + readFundBalances(db).value(account.id));
            for (const Client &client : readRecords<Client>(db, "WHERE deletedAt IS NULL"))
                credit += readClientBalances(db, {client.id}).value(client.id);
            return readShiftFigures(db, QDateTime::currentDateTime()).first();
        });
        ASSERT_EQ(shift.balance, money) << step;
        // What was sold and not given back is in the accounts, was spent, or is still owed.
        ASSERT_EQ(toAmount(shift[Sale].total - shift[SaleReturn].total), toAmount(money + shift.expenses - credit)) << step;
    }
}
