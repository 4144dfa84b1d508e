#include "pos/handout.h"
#include "base/flow.h"
#include "printing/printing.h"
#include "records/documentfigures.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/basetypes.h"
#include "ui/forms.h"
#include "ui/messages.h"

/// A shop that has no printer yet hears of it at its first sale, and is not asked for one at every other.
static QCoro::Task<> print(Session &session, QList<Document> documents)
{
    const auto [hasStation, isFirstSale] = co_await whileAlive(&session, session.worker().answerOnDatabaseWorker([](DatabaseService &db) {
        const auto count = [&](const char *from) {
            Statement row = db.selectWithArguments(QByteArray("SELECT count(*) FROM (SELECT 1 FROM ") + from + " LIMIT 2)");
            row.next();
            return row.integer(0);
        };
        return std::pair(count("PrintStations") > 0, count("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL") == 1);
    }));
    if (hasStation) {
        co_await Printing::of(session).printDirectly(documents);
    } else if (isFirstSale && documents.last().type == DocumentType::Sale) {
        RecordList *stations = session.lists().list(QStringLiteral("printStations"));
        const Messages::Footer add{qtTrId("add print station"), QStringLiteral("printer"),
                                   [stations] { Forms::instance()->open(stations, {}); }, true};
        Messages::instance()->showInfoFlash(qtTrId("no receipt without a print station"), {},
                                            stations->canAdd() ? add : Messages::Footer());
    }
}

static QString money(double amount, const Settings &settings)
{
    const QString sign = !settings.currencySymbol.isEmpty() ? settings.currencySymbol
                         : !settings.currencyCode.isEmpty() ? settings.currencyCode
                                                            : qtTrId(settings.currencyName.toUtf8().constData());
    return NumberFormats::withUnit(amount, 3, sign).replace(u' ', QChar::Nbsp); // both in one line
}

/// What has changed hands, and what that leaves on whose account. Whether he owes anything now not everybody may see.
static QString newsOf(const PaidBill &paid, const Settings &settings)
{
    QStringList news;
    const double unpaid = unpaidOf(paid.bill);
    if (paid.voucher || unpaid == 0)
        news.append(Translator::filled(
            qtTrId("saved successfully: {amount}"),
            {{QStringLiteral("amount"), money(paid.voucher ? figuresOf(*paid.voucher).total : figuresOf(paid.bill).total, settings)}}));
    if (paid.bill.client && unpaid != 0) {
        const bool isDebt = rulesOf(paid.bill.type).clientSign * unpaid < 0;
        news.append(Translator::filled(
            isDebt ? qtTrId("charged to {client}: {amount}") : qtTrId("credited to {client}: {amount}"),
            {{QStringLiteral("client"), paid.bill.client->name}, {QStringLiteral("amount"), money(std::abs(unpaid), settings)}}));
    }
    return news.join(u'\n');
}

void handOut(Session &session, const PaidBill &paid)
{
    const Settings &settings = session.settings();
    const QList<Payment> payments = paid.voucher ? paid.voucher->payments : QList<Payment>();
    const bool isWanted = payments.isEmpty() ||
                          std::any_of(payments.begin(), payments.end(), [](const Payment &payment) { return payment.method.printReceipt; });
    if (settings.printBillDirectly && isWanted)
        launch(print(session, paid.voucher ? QList{*paid.voucher, paid.bill} : QList{paid.bill}));
}

void tellUnbooked(Session &session, const Document &bill, bool isOpen, const std::exception &reason)
{
    const QString amount = money(figuresOf(bill).total, session.settings());
    Messages::instance()->showErrorToast(
        Translator::filled(isOpen ? qtTrId("not booked, open again: {amount}") : qtTrId("not booked: {amount}"),
                           {{QStringLiteral("amount"), amount}}) +
        u'\n' + messageOf(reason));
}

void tellBooked(Session &session, const PaidBill &paid)
{
    const Settings &settings = session.settings();
    if (!settings.showSuccessMessage || !session.user()) // who has left can't print any more
        return;
    const QString label =
        Translator::filled(qtTrId("print {document}"), {{QStringLiteral("document"), qtTrId(rulesOf(paid.bill.type).labelKey).toLower()}});
    Messages::instance()->showSuccessToast(newsOf(paid, settings),
                                           Messages::Footer{label, QStringLiteral("printer"), [&session, bill = paid.bill] {
                                                                launch(Printing::of(session).printDirectly({bill}, true));
                                                            }});
}
