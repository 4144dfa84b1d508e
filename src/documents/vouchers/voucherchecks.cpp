#include "documents/vouchers/voucherchecks.h"
#include "base/numbers.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "ledger/balances.h"
#include "records/recordjson.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>

static Messages::Answer cancel() { return Messages::no(qtTrId("cancel")); }

QCoro::Task<Client> askForClient(Document document)
{
    const QVariantMap properties{{QStringLiteral("title"), documentTitle(document)},
                                 {QStringLiteral("reason"), qtTrId("You must have to specify the client")}};
    const QVariant answer = co_await Forms::instance()->show(QStringLiteral("Documents/BillClientDialog"), properties);
    if (!answer.isValid())
        throw GivenUp();
    co_return fromJson<Client>(Json::fromVariant(answer));
}

QCoro::Task<bool> askZeroPayments(QList<Payment> payments)
{
    const bool isNothing = sumOfAmounts(payments, &Payment::value) == 0;
    if (!isNothing && std::none_of(payments.begin(), payments.end(), [](const Payment &payment) { return payment.value == 0; }))
        co_return true;
    co_return co_await Messages::instance()->ask({
        .text = isNothing ? qtTrId("The total value is zero. Do you want to continue?")
                          : qtTrId("One or more payments have zero value. Do you want to continue?"),
        .icon = "warning",
        .title = qtTrId("warning"),
        .answers = {Messages::yes(qtTrId("confirm")), cancel()},
    });
}

static QHash<QString, double> readBalancesWithout(DatabaseService &db, const QStringList &ids)
{
    QHash<QString, double> balances = readFundBalances(db);
    for (const Document &gone : readByIds<Document>(db, ids)) {
        if (gone.deletedAt.isValid()) // it counts no more
            continue;
        for (const Payment &payment : gone.payments) {
            balances[payment.fundAccount.id] -= fundSign(rulesOf(gone.type)) * payment.value;
            balances[gone.toFundAccount.id] -= payment.value;
        }
    }
    return balances;
}

QCoro::Task<bool> checkFundBalances(QList<Payment> payments, QStringList replaced)
{
    const auto reading =
        Session::instance()->worker().readOnDatabaseWorker([replaced](DatabaseService &db) { return readBalancesWithout(db, replaced); });
    const QHash<QString, double> balances = co_await reading;
    const char *text = Session::instance()->hasPermission(PermissionKey::canShowFundBalance)
                           ? QT_TRID_NOOP("The selected accounts balance is insufficient")
                           : QT_TRID_NOOP("insufficient balance, not shown");
    QStringList shortfalls;
    for (const Payment &payment : payments) {
        const double balance = balances.value(payment.fundAccount.id);
        if (toAmount(payment.value) > toAmount(balance))
            shortfalls.append(Translator::filled(qtTrId(text), {{"accountTitle", qtTrId(payment.fundAccount.title.toUtf8().constData())},
                                                                {"balance", formatNumberTrimmed(balance)},
                                                                {"value", formatNumberTrimmed(payment.value)}}));
    }
    if (shortfalls.isEmpty())
        co_return true;
    if (shortfalls.size() > 1)
        shortfalls.prepend(qtTrId("Multiple accounts have insufficient balance"));
    SoundCues::instance().play(SoundCues::Warning);
    co_return co_await Messages::instance()->ask({
        .text = shortfalls.join('\n'),
        .icon = "warning",
        .title = qtTrId("warning"),
        .detail = qtTrId("Are you sure you want to continue?"),
        .answers = {Messages::yes(qtTrId("Continue")), cancel()},
    });
}
