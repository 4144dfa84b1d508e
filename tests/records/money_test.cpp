/*
 * Checks how the balances of fund accounts follow from vouchers and their payments, and what keeps
 * accounts and payment methods from being removed. The fixture opens a database on a worker, saves
 * its accounts and one method through repositories, and writes vouchers with raw SQL. Repositories
 * answer with futures, whose result() waits and throws the failure if there was one. Planned
 * removals go through a record list instead, which answers with signals.
 */
#include "base/translator.h"
#include "cash/accounts/fundaccountsrepository.h"
#include "lists/recordlist.h"
#include "records/namedrecords.h"
#include "testing/printing.h"
#include "testing/waiting.h"
#include <gtest/gtest.h>

/// A shop without any money yet.
struct Money : testing::Test
{
    // The locale is set because the tests compare English messages. The database has to be open
    // before the first save. Only the bank is supported by the method, which is the one thing that
    // ties it to another record.
    Money()
    {
        Translator::instance().setLocale("en_US");
        worker.openPosDatabase({}, {});
        drawer = accounts.save({{}, "Cash Drawer"}).result();
        safe = accounts.save({{}, "خزنة"}).result();
        bank = accounts.save({{}, "Bank"}).result();
        PaymentMethod method;
        method.title = "Cash";
        method.supportedFundAccounts = {bank};
        cash = methods.save(method).result();
    }
    // Waits for the worker, so that the next statement of a test already sees the change.
    void execute(const QByteArray &sql)
    {
        worker.sendWorkerTask([sql](DatabaseService *db) { db->executeBatch(sql); }).waitForFinished();
    }
    /// A voucher with one payment.
    void book(const QByteArray &type, double value, const FundAccount &from, const FundAccount &to = {},
              const QByteArray &submittedAt = "'2026-01-01'", const QByteArray &deletedAt = "NULL")
    {
        // One number is the id of both the document and its payment and links them through
        // voucherId. The two dates are pasted in as SQL, so callers bring their own quotes and can
        // pass NULL.
        const QByteArray id = QByteArray::number(++vouchers);
        execute("INSERT INTO Documents (id, date, type, submittedAt, deletedAt, toFundAccount) VALUES ('" + id + "', '2026-01-01', '" +
                type + "', " + submittedAt + ", " + deletedAt + ", " + (to.id.isEmpty() ? "NULL" : '\'' + to.id.toUtf8() + '\'') +
                ");"
                "INSERT INTO Payments (id, value, method, fundAccount, voucherId) VALUES ('" +
                id + "', " + QByteArray::number(value) + ", '" + cash.id.toUtf8() + "', '" + from.id.toUtf8() + "', '" + id + "')");
    }
    DatabaseWorker worker;
    const FundAccountsRepository accounts{worker};
    const Repository<PaymentMethod> methods{worker};
    FundAccount drawer, safe, bank;
    PaymentMethod cash;
    int vouchers = 0;
};

TEST_F(Money, LiesWhereVouchersPutIt)
{
    book("PaymentIn", 100.5, drawer);
    book("PaymentOut", 30, drawer);
    book("MoneyTransfer", 20, drawer, safe);
    book("MoneyTransfer", 7, safe, safe);
    book("Sale", 1000, drawer);                  // counts through the voucher that pays it
    book("PaymentIn", 1000, drawer, {}, "NULL"); // a draft
    book("PaymentIn", 1000, drawer, {}, "'2026-01-01'", "'2026-01-02'");
    // The drawer has 100.5 - 30 - 20 = 50.5. The safe gets 20, and the 7 it sends to itself change
    // nothing. The bank has no payments and so no entry at all.
    EXPECT_EQ(accounts.balances().result(), (QHash<QString, double>{{drawer.id, 50.5}, {safe.id, 20}}));
}

// Turns the two possible signals into one text: the reasons when the removal is refused, or else
// the number of ids that may go. The signals are connected before planRemoval is called, so an
// answer can't be missed.
template <class Record> static QString planRemoval(const Repository<Record> &repository, const QList<Record> &records)
{
    ListHolder<Record> list(repository);
    list.assign(repository.all().result());
    QString outcome;
    QObject::connect(&list, &RecordList::removeFailed, [&](const QString &reasons) { outcome = reasons; });
    QObject::connect(&list, &RecordList::removalPlanned, [&](const QStringList &ids) { outcome = QString::number(ids.size()); });
    QStringList ids;
    for (const Record &record : records)
        ids.append(record.id);
    list.planRemoval(ids);
    return comes([&] { return !outcome.isEmpty(); }) ? outcome : QStringLiteral("no answer");
}

TEST_F(Money, KeepsWhatItIsBookedUnder)
{
    // The transfer is deleted, but its payment row still names the drawer and the method, and that
    // is enough to keep both. The bank is kept by the method that supports it.
    book("MoneyTransfer", 20, drawer, safe, "'2026-01-01'", "'2026-01-02'");
    EXPECT_EQ(
        planRemoval(accounts, {drawer, safe, bank}),
        "These fund accounts can't be deleted, because payments, payment methods or the settings use them: \u2068Cash drawer\u2069, \u2068Bank\u2069");
    EXPECT_EQ(planRemoval(accounts, {safe}), "1") << "only a deleted transfer went there";
    EXPECT_EQ(planRemoval(methods, {cash}),
              "These payment methods can't be deleted, because payments or the settings use them: \u2068Cash\u2069");
    EXPECT_THROW(methods.remove(cash).result(), Failure);

    const PaymentMethod unused = methods.save({{}, "Check"}).result();
    EXPECT_EQ(planRemoval(methods, {unused}), "1");
}

TEST_F(Money, HasOneMethodOfEachTitle)
{
    // The second method is stored under a title of its own first, so the clash comes from changing
    // a row and not from adding one.
    PaymentMethod other = methods.save({{}, "Card"}).result();
    other.title = "Cash";
    try {
        methods.save(other).result();
        FAIL() << "two methods of one title";
    } catch (const Failure &failure) {
        EXPECT_STREQ(failure.what(), "payment method already exists");
    }
}
