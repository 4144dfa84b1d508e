#include "pos/handout.h"
#include "base/flow.h"
#include "printing/printing.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>

static QCoro::Task<> print(Session &session, Document document)
{
    const QCoro::Task<bool> printing = Printing::of(session).printDirectly(document);
    co_await printing;
}

static QCoro::Task<> tellKitchen(Session &session, Document sale, std::optional<Document> known)
{
    const QCoro::Task<bool> printing = Printing::of(session).printKitchenTickets(sale, known);
    co_await printing;
}

/// One after the other, because each may ask for its printer. A shop that has none yet isn't asked at every sale.
static QCoro::Task<> printAll(Session &session, QList<Document> documents)
{
    const QFuture<bool> looking = session.worker().readOnDatabaseWorker(
        [](DatabaseService &db) { return db.selectWithArguments("SELECT 1 FROM PrintStations LIMIT 1").next(); });
    const bool canPrint = co_await looking;
    if (!canPrint)
        co_return;
    for (const Document &document : documents) {
        const QCoro::Task<> printing = print(session, document);
        co_await printing;
    }
}

void handOut(Session &session, const PaidBill &paid, const std::optional<Document> &known)
{
    QList<Document> documents{paid.bill};
    if (paid.voucher)
        documents.prepend(*paid.voucher);
    const Settings &settings = session.settings();
    if (settings.enableKitchenConfirm && paid.bill.type == DocumentType::Sale)
        launch(tellKitchen(session, paid.bill, known));
    const QList<Payment> payments = paid.voucher ? paid.voucher->payments : QList<Payment>();
    const bool isWanted = payments.isEmpty() ||
                          std::any_of(payments.begin(), payments.end(), [](const Payment &payment) { return payment.method.printReceipt; });
    if (settings.printBillDirectly && isWanted)
        launch(printAll(session, documents));
    if (!settings.showSuccessMessage)
        return;
    for (const Document &document : std::as_const(documents)) {
        const QString text = QStringLiteral("%1 %2").arg(qtTrId("print"), qtTrId(rulesOf(document.type).labelKey));
        Messages::instance()->showSuccessToast(
            qtTrId("saved successfully"),
            Messages::Footer{text, QStringLiteral("printer"), [&session, document] { launch(print(session, document)); }});
    }
}
