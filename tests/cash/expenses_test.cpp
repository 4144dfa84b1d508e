#include "cash/expenses/expensesrepository.h"
#include "data/deleterecords.h"
#include "ledger/ledgershop.h"
#include <gtest/gtest.h>

struct ExpensesTest : testing::Test
{
    Document voucher(double value, bool isConfirmed = true, const Maybe<Client> &client = {})
    {
        Document paid = newDocument(DocumentType::PaymentOut, shop.seller, QDateTime::currentDateTime());
        paid.client = client;
        paid.payments = {shop.payment(value)};
        if (isConfirmed)
            paid.submittedAt = paid.date;
        return shop.documents.save(paid).result();
    }
    /// Why it isn't saved; empty when it is.
    QString save(Expense &expense)
    {
        try {
            expense = expenses.save(expense).result();
            return {};
        } catch (const Failure &failure) {
            return failure.what();
        }
    }
    Expense paidBy(const Document &voucher) { return {{}, "Rent", voucher.id, {}, {}, {}, QDateTime::currentDateTime(), User()}; }
    QStringList offered(const QString &expense)
    {
        DocumentFilter filter;
        filter.types = {DocumentType::PaymentOut};
        filter.onlyUnlinked = true;
        filter.unlessOfExpense = expense;
        return shop.run([&](DatabaseService &db) { return readDocumentIds(db, filter); });
    }

    LedgerShop shop;
    const ExpensesRepository expenses{shop.worker};
};

TEST_F(ExpensesTest, MoneyIsSpentOnce)
{
    const Document rent = voucher(91.37), other = voucher(5);
    Document returned = shop.newBill(DocumentType::SaleReturn);
    returned.submittedAt = returned.date = QDateTime::currentDateTime();
    const Document refund = shop.documents.pay(returned, {shop.payment(24.5)}, shop.seller).result().voucher.value();

    const Document debt = voucher(80, true, shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Supplier"}); }));

    Expense first = paidBy(rent), second = paidBy(rent), third = paidBy(refund), fourth = paidBy(debt);
    EXPECT_EQ(save(first), "");
    EXPECT_EQ(offered({}), QStringList(other.id));
    EXPECT_EQ(offered(first.id), (QStringList{other.id, rent.id})) << "the form of an expense offers its own as well";
    const char *refusal = "voucher pays something else";
    EXPECT_EQ(save(second), refusal);
    EXPECT_EQ(save(third), refusal) << "a customer has got it";
    EXPECT_EQ(save(fourth), refusal) << "the shop owed it to its supplier";
    second.voucher = other.id;
    EXPECT_EQ(save(second), "");
    second.voucher = rent.id;
    EXPECT_EQ(save(second), refusal);

    shop.documents.remove({rent.id}).waitForFinished();
    first.description = "of March";
    EXPECT_EQ(save(first), "") << "whatever has become of its voucher";
    const auto problem = [&](const Expense &expense) {
        return VoucherProblem(int(expenses.voucherProblems({expense.id}, nullptr).result().value(expense.id)));
    };
    EXPECT_EQ(problem(first), VoucherProblem::Deleted);
    EXPECT_EQ(problem(second), VoucherProblem::None);
    shop.run([&](DatabaseService &db) {
        deleteRecord<Document>(db, other.id);
        return 0;
    });
    EXPECT_EQ(problem(second), VoucherProblem::Deleted) << "it stays at 0 without a word";
    Expense draft = paidBy(voucher(7, false));
    EXPECT_EQ(save(draft), "");
    EXPECT_EQ(problem(draft), VoucherProblem::Unconfirmed);
    Expense unpaid = paidBy({});
    EXPECT_EQ(save(unpaid), "");
    EXPECT_EQ(problem(unpaid), VoucherProblem::None) << "nobody has deleted anything";
}
