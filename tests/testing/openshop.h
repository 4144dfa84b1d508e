#pragma once
#include "app/allfeatures.h"
#include "data/heavyrecords.h"
#include "data/usersrepository.h"
#include "documents/lists/documentslist.h"
#include "session/recordlists.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/signin.h"
#include "testing/waiting.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "upkeep/posprofiles.h"
#include <QJSEngine>
#include <QSemaphore>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// A shop whose user answers every question and dialog at once.
class OpenShop
{
public:
    /// In a folder of its own, or in one where there may be a shop already.
    explicit OpenShop(const QString &folder = {})
        : m_folder(folder.isEmpty() ? std::make_unique<QTemporaryDir>() : nullptr),
          m_folders(ensureDataFolder(m_folder ? m_folder->path() : folder))
    {
        setUpFeatures();
        if (PosProfiles(m_folders.data).currentPos().isEmpty())
            makeShop(m_folders, "Oasis");
        signIn(session);
        documents = &DocumentsList::of(session);
        QObject::connect(&messages, &Messages::questionAsked, &messages, [this](int id, const QVariantMap &question) {
            questions.append(question);
            QMetaObject::invokeMethod(
                &messages, [=, this] { messages.answer(id, answerTo ? answerTo(question) : answer); }, Qt::QueuedConnection);
        });
        QObject::connect(&forms, &Forms::requested, &forms, [this](int id, const QUrl &, const QVariant &properties) {
            ++dialogs;
            const auto line = properties.toMap().value("line").value<Line>();
            const QVariant result = edit ? edit(line) : QVariant();
            QMetaObject::invokeMethod(
                &forms, [=, this] { forms.answer(id, result.isValid() ? m_engine.toScriptValue(result) : QJSValue()); },
                Qt::QueuedConnection);
        });
    }

    template <class Work> auto run(Work work) { return session.worker().runOnDatabaseWorker(work).result(); }
    /// Something long holds the database until it is free, as an import or another program does.
    void holdDatabase(QSemaphore &isFree)
    {
        session.worker().runOnDatabaseWorker([&](DatabaseService &) { isFree.acquire(); });
    }
    Item add(const QString &name, double price, const std::function<void(Item &)> &change = {})
    {
        Item item;
        item.name = name;
        item.costPrice = price / 2;
        ItemPrice own;
        own.value = price;
        own.price = run([](DatabaseService &db) { return readRecords<Price>(db).first(); });
        item.salePriceList = {own};
        item.defaultSalePrice = own;
        if (change)
            change(item);
        return run([=](DatabaseService &db) { return insertRecord(db, item); });
    }
    /// Counts what lies in the shop's inventory.
    void count(const Item &item, double quantity)
    {
        Document counted = newDocument(DocumentType::Inventory, Author(*session.user()), QDateTime::currentDateTime().addDays(-1));
        counted.submittedAt = counted.date;
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.quantity = quantity;
        line.inventory.id = session.settings().defaultInventory;
        counted.lines = {line};
        run([=](DatabaseService &db) { return saveDocument(db, counted); });
    }
    /// Sells one of each.
    void sell(const QList<Item> &items)
    {
        Document sale = newDocument(DocumentType::Sale, Author(*session.user()), QDateTime::currentDateTime());
        sale.submittedAt = sale.date;
        for (const Item &item : items) {
            Line line;
            line.itemId = item.id;
            line.name = item.name;
            line.quantity = 1;
            line.inventory.id = session.settings().defaultInventory;
            sale.lines.append(line);
        }
        bool isSold = false;
        documents->saveDocument(sale).then([&](const Document &) { isSold = true; });
        EXPECT_TRUE(comes([&] { return isSold; }));
    }
    /// One piece, not stored yet.
    Document newSale(const Item &item, DocumentType type = DocumentType::Sale)
    {
        Document sale = newDocument(type, Author(*session.user()));
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.costPrice = item.costPrice;
        line.price = item.defaultSalePrice;
        line.quantity = 1;
        sale.lines = {line};
        return sale;
    }
    /// A station for all that no item names one for. Its printer is off, so that orders wait.
    QString openKitchen()
    {
        PrintStation station;
        station.printer = Printer{"gone", "gone"};
        station.supportedTemplates = {PrintTemplate::KitchenTicket};
        Settings settings = session.settings();
        settings.defaultPrintStation = run([station](DatabaseService &db) { return insertRecord(db, station); }).id;
        session.setSettings(settings);
        return settings.defaultPrintStation;
    }
    int rows(const QByteArray &from)
    {
        return run([from](DatabaseService &db) {
            Statement row = db.selectWithArguments("SELECT count(*) FROM " + from);
            row.next();
            return int(row.integer(0));
        });
    }
    /// Signs somebody in who has these rights only.
    void signInCashier(const Permissions &rights = {})
    {
        const User cashier = run([rights](DatabaseService &db) {
            User user;
            user.firstName = user.username = user.role.name = "cashier";
            user.role.permissions = rights;
            user.role = insertRecord(db, user.role);
            return user;
        });
        session.repository<UsersRepository>().save(cashier, "secret").result();
        session.signOut();
        EXPECT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
        session.signIn("cashier", "secret");
        EXPECT_TRUE(comes([&] { return session.state() == Session::SignedIn; }));
        documents = &DocumentsList::of(session);
    }
    static QVariantMap mapOf(const auto &item) { return toJson(item).toVariant().toMap(); }
    /// An item as the label of a scale gives it.
    static QVariantMap weighed(const Item &item, double quantity)
    {
        QVariantMap map = mapOf(item);
        map["quantity"] = quantity;
        return map;
    }
    void settle()
    {
        for (OpenDocuments *open : {documents->till(), documents->opened()}) {
            bool isSettled = false;
            open->settle().then([&] { isSettled = true; });
            EXPECT_TRUE(comes([&] { return isSettled; }));
        }
    }
    void scan(const Item &item) { documents->till()->addItem(mapOf(item)); }
    OpenDocument *bill() { return documents->till()->current(); }
    /// The quantities of the current bill's lines, once all that was begun is done.
    QList<double> quantities(OpenDocument *bill = nullptr)
    {
        if (!bill)
            bill = this->bill();
        settle();
        EXPECT_TRUE(comes([&] { return bill->lastTurn().isFinished(); }));
        QList<double> quantities;
        for (const Line &line : bill->lines().rows())
            quantities.append(line.quantity);
        return quantities;
    }

    const std::unique_ptr<QTemporaryDir> m_folder; ///< none where the folder is given: whoever is killed there would leave it
    const ProgramFolders m_folders;
    Messages messages{nullptr};
    Forms forms{nullptr};
    Session session{m_folders};
    DocumentsList *documents = nullptr;
    int answer = 0;                                   ///< to every question
    std::function<int(const QVariantMap &)> answerTo; ///< where they get different ones
    QList<QVariantMap> questions;
    int dialogs = 0;
    std::function<QVariant(Line)> edit; ///< what line editors answer; without one they are closed

private:
    QJSEngine m_engine;
};
