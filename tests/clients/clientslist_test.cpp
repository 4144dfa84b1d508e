#include "app/allfeatures.h"
#include "clients/clientslist.h"
#include "documents/lists/documentslist.h"
#include "lists/recordfilter.h"
#include "session/recordlists.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/signin.h"
#include "testing/waiting.h"
#include "ui/messages.h"
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct ClientsListTest : testing::Test
{
    ClientsListTest()
    {
        setUpFeatures();
        makeShop(folders, "Oasis");
        signIn(session);
        list = session.lists().list("clients");
    }
    Client add(const QString &name, const QString &phone = {})
    {
        Client client;
        client.name = name;
        if (!phone.isEmpty())
            client.contacts = {{{}, ContactType::Phone, phone}};
        return session.repository<ClientsRepository>().save(client).result();
    }
    /// Money that the client has brought.
    void receive(const Client &client, double amount)
    {
        Document voucher = newDocument(DocumentType::PaymentIn, Author(*session.user()), QDateTime::currentDateTime());
        voucher.client = client;
        Payment payment;
        payment.value = amount;
        payment.method =
            session.worker().runOnDatabaseWorker([](DatabaseService &db) { return readRecords<PaymentMethod>(db).first(); }).result();
        payment.fundAccount =
            session.worker().runOnDatabaseWorker([](DatabaseService &db) { return readRecords<FundAccount>(db).first(); }).result();
        voucher.payments = {payment};
        voucher.submittedAt = voucher.date;
        QSignalSpy stored(&DocumentsList::of(session), &RecordList::added);
        launch(DocumentsList::of(session).saveDocument(voucher));
        EXPECT_TRUE(comes([&] { return stored.size() == 1; }));
    }
    int count(const QByteArray &sql)
    {
        return session.worker()
            .runOnDatabaseWorker([sql](DatabaseService &db) {
                Statement row = db.prepare("SELECT count(*) FROM " + sql);
                row.next();
                return int(row.integer(0));
            })
            .result();
    }

    Messages messages{nullptr};
    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Session session{folders};
    RecordList *list = nullptr;
};

TEST_F(ClientsListTest, ShowsBalancesThatFollowTheDocuments)
{
    const Client omar = add("عمر"), mona = add("Mona");
    RecordFilter shown;
    shown.setList(list);
    ASSERT_TRUE(comes([&] { return shown.count() == 2; }));
    const auto value = [&](const char *role, int row) { return shown.data(shown.index(row, 0), shown.roleNames().key(role)); };
    const auto balance = [&](int row) { return value("balance", row); };
    EXPECT_TRUE(comes([&] { return balance(0) == QVariant(0.0) && balance(1) == QVariant(0.0); }));

    receive(mona, 12.5);
    EXPECT_TRUE(comes([&] { return balance(1) == QVariant(12.5); }));
    EXPECT_EQ(balance(0), QVariant(0.0));
    EXPECT_EQ(value("balanceDecimals", 0), 1);

    list->setPermissionCheck([](const QString &right) { return right != u"canShowClientsBalance"; });
    emit list->rightsChanged();
    EXPECT_FALSE(balance(1).isValid());
}

TEST_F(ClientsListTest, FindsNamesOnEitherSideOfTheSearch)
{
    add("Ali"), add("أحمد سالم"), add("Ali");
    RecordFilter shown;
    shown.setList(list);
    for (const auto &[typed, found] : {std::pair("", 3), {"ali baba", 2}, {"احمد", 1}, {"Mona", 0}}) {
        shown.setSearchText(typed);
        EXPECT_TRUE(comes([&] { return shown.count() == found; })) << typed;
    }
}

TEST_F(ClientsListTest, KeepsWhoOwesMoneyWhenAClientIsDeleted)
{
    const Client debtor = add("Omar", "091"), other = add("Mona", "092");
    receive(debtor, 5);
    RecordFilter shown;
    shown.setList(list);
    ASSERT_TRUE(comes([&] { return shown.count() == 2; }));
    QSignalSpy asked(&messages, &Messages::questionAsked);
    const auto answer = [&](int question, int answer) {
        ASSERT_TRUE(comes([&] { return asked.size() == question; }));
        messages.answer(asked[question - 1][0].toInt(), answer);
    };
    enum { Yes, No, Cancel };

    list->planRemoval({debtor.id, other.id});
    answer(1, Yes);
    answer(2, Cancel);
    list->planRemoval({debtor.id, other.id});
    answer(3, Yes);
    ASSERT_TRUE(comes([&] { return asked.size() == 4; }));
    EXPECT_EQ(shown.count(), 2) << "the first deletion was given up";
    answer(4, No);
    ASSERT_TRUE(comes([&] { return shown.count() == 0; }));
    EXPECT_EQ(count("Documents d JOIN Clients c ON c.id = d.client WHERE c.name = 'Omar' AND d.deletedAt IS NULL"), 1);
    EXPECT_EQ(count("Clients"), 1);
    EXPECT_EQ(count("Contacts"), 1);
}

TEST_F(ClientsListTest, DeletesDocumentsTogetherWithTheirClient)
{
    const Client client = add("Omar");
    receive(client, 5);
    RecordFilter documents;
    documents.setList(session.lists().list("documents"));
    ASSERT_TRUE(comes([&] { return documents.count() == 1; }));
    QSignalSpy asked(&messages, &Messages::questionAsked);
    list->planRemoval({client.id});
    for (int question = 1; question <= 2; ++question) {
        ASSERT_TRUE(comes([&] { return asked.size() == question; }));
        messages.answer(asked[question - 1][0].toInt(), 0);
    }
    EXPECT_TRUE(comes([&] { return documents.count() == 0; }));
    EXPECT_TRUE(comes([&] { return count("Clients WHERE deletedAt IS NULL") == 0; }));
}
