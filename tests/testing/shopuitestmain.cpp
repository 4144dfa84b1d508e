/*
 * Runs the QML tests named shop in a signed-in shop that has two notifications. The base setup
 * provides the session, whose worker then inserts both records. The list is loaded only after that
 * has finished, so that the load can find them.
 */
#include "data/heavyrecords.h"
#include "records/reminders.h"
#include "session/recordlists.h"
#include "testing/shopuitest.h"
#include <QtQuickTest>

/// A shop that was told of two things: "Rent is due", which leads to the documents, and "Milk has run out".
class ToldShopSetup : public ShopTestSetup
{
    Q_OBJECT
public slots:
    void applicationAvailable() override
    {
        ShopTestSetup::applicationAvailable();
        m_session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                Notification rent;
                rent.title = QStringLiteral("Rent is due");
                rent.body = QStringLiteral("To the landlord, before noon");
                rent.createdAt = QDateTime::currentDateTime();
                // Only this notification gets an action; the other one has neither an action nor a
                // body.
                rent.actions = {{QStringLiteral("move_to_documents_page"), NotificationActionType::Navigate,
                                 Json::Object{{QStringLiteral("route"), Json(QStringLiteral("/bill"))}}}};
                insertRecord(db, rent);
                Notification milk;
                milk.title = QStringLiteral("Milk has run out");
                // Both carry the same time, so the time alone does not settle their order.
                milk.createdAt = rent.createdAt;
                insertRecord(db, milk);
            })
            .waitForFinished();
        m_session->lists().list(QStringLiteral("notifications"))->load();
    }
};

QUICK_TEST_MAIN_WITH_SETUP(shop, ToldShopSetup)
#include "shopuitestmain.moc"
