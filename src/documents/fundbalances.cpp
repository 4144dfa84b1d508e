#include "documents/fundbalances.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "ledger/balances.h"
#include "records/documentfigures.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>

struct Shortfall
{
    Payment payment;
    double balance;
};

/// Each payment is compared with the whole balance of its account.
static QList<Shortfall> findShortfalls(DatabaseService &db, const QList<Payment> &payments)
{
    QList<Shortfall> found;
    for (const Payment &payment : payments)
        if (const double balance = readFundBalance(db, payment.fundAccount.id); payment.value > toAmount(balance))
            found.append({payment, balance});
    return found;
}

static QString textOf(const Shortfall &shortfall, bool isBalanceShown)
{
    const char *key = isBalanceShown ? QT_TRID_NOOP("The selected accounts balance is insufficient") : QT_TRID_NOOP("insufficient balance, not shown");
    return Translator::filled(qtTrId(key), {{QStringLiteral("accountTitle"), qtTrId(shortfall.payment.fundAccount.title.toUtf8().constData())},
                                            {QStringLiteral("balance"), amountText(shortfall.balance)}, {QStringLiteral("value"), amountText(shortfall.payment.value)}});
}

QCoro::Task<bool> confirmFundBalances(Session &session, QList<Payment> payments)
{
    const QFuture<QList<Shortfall>> looking = session.worker().readOnDatabaseWorker([payments](DatabaseService &db) { return findShortfalls(db, payments); });
    const QList<Shortfall> shortfalls = co_await looking;
    if (shortfalls.isEmpty())
        co_return true;

    QStringList texts;
    for (const Shortfall &shortfall : shortfalls)
        texts.append(textOf(shortfall, session.hasPermission(PermissionKey::canShowFundBalance)));
    Messages::Question question{.text = texts.first(), .icon = QStringLiteral("warning"), .title = qtTrId("Warning"),
                                .detail = qtTrId("Are you sure you want to continue?"), .answers = {Messages::yes(qtTrId("Continue")), Messages::no(qtTrId("cancel"))}};
    if (texts.size() > 1) {
        question.text = qtTrId("Multiple accounts have insufficient balance");
        question.detail = texts.join(u'\n') + QStringLiteral("\n\n") + question.detail;
    }
    SoundCues::instance().play(SoundCues::Warning);
    const QFuture<bool> asking = Messages::instance()->ask(question);
    co_return co_await asking;
}
