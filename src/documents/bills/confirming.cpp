#include "documents/bills/confirming.h"
#include "base/dateformat.h"
#include "base/numbers.h"
#include "base/translator.h"
#include "documents/vouchers/voucherchecks.h"
#include "ledger/documentsrepository.h"
#include "ledger/stock.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>

static Failure missing(const char *field)
{
    return Failure({Failure::key(QStringLiteral("Please complete required fields: ")), Failure::key(QString::fromLatin1(field))});
}

QCoro::Task<bool> isVoucherSound(Document voucher, bool isFinal, QStringList replaced)
{
    const DocumentRules &rules = rulesOf(voucher.type);
    if (!rules.isVoucher())
        co_return true;
    if (rules.party == DocumentParty::FundAccount && voucher.toFundAccount.id.isEmpty())
        throw missing("toFundAccount");
    if (std::any_of(voucher.payments.begin(), voucher.payments.end(),
                    [](const Payment &payment) { return payment.fundAccount.id.isEmpty(); }))
        throw missing("fund account"); // its money would be nowhere
    const bool takesMoney = rules.clientSign <= 0;
    if (isFinal && takesMoney && !co_await checkFundBalances(voucher.payments, replaced))
        co_return false;
    co_return co_await askZeroPayments(voucher.payments);
}

/// How much the stock of a count's lines has changed since their quantities were typed, as texts.
static QStringList readChanges(DatabaseService &db, const Document &count)
{
    // What lies further ahead was there before: it was dated by a clock that has been put back.
    const QDateTime now = QDateTime::currentDateTime().addSecs(1);
    QStringList changes;
    for (const Line &line : count.lines) {
        const QDateTime typed = countTimeOf(line);
        const auto stock = [&](const QDateTime &before) {
            return readStock(db, line.inventory.id, {line.itemId}, before).value(line.itemId);
        };
        if (const double change = stock(typed < now ? now : QDateTime()) - stock(typed); qAbs(change) > 1e-6)
            changes.append(line.name + QStringLiteral(": ") + // whose language leads the line
                           Translator::isolated((change > 0 ? QStringLiteral("+") : QString()) + formatNumberTrimmed(change)));
    }
    return changes;
}

/// Names what was sold or bought while it was counted: the count would undo it. One of an earlier moment doesn't.
static QCoro::Task<bool> askAboutChanges(Document count)
{
    if (!rulesOf(count.type).setsStock || count.inventoryDate.isValid())
        co_return true;
    QStringList changes =
        co_await Session::instance()->worker().readOnDatabaseWorker([count](DatabaseService &db) { return readChanges(db, count); });
    if (changes.isEmpty())
        co_return true;
    constexpr int most = 12; // what a question has room for
    if (changes.size() > most)
        changes = changes.first(most) + QStringList{QStringLiteral("…")};
    const Messages::Question question{
        .text = qtTrId("stock changed while counting"),
        .icon = QStringLiteral("warning"),
        .title = qtTrId("warning"),
        .detail = changes.join(u'\n'),
        .answers = {{.text = qtTrId("Continue"), .icon = QStringLiteral("check"), .colour = QStringLiteral("good")},
                    Messages::no(qtTrId("correct quantities"))}, // which has the focus
    };
    co_return co_await Messages::instance()->ask(question);
}

static QFuture<bool> askFinalConfirmation(const Document &document)
{
    const DocumentRules &rules = rulesOf(document.type);
    const bool isBill = rules.isBill();
    QString text = isBill ? qtTrId("Are you sure you want to confirm the invoice permanently?") : qtTrId("confirm permanently?");
    if (rules.party == DocumentParty::Supplier && !document.client)
        text.prepend(qtTrId("no supplier is named") + u'\n');
    QString detail =
        isBill ? qtTrId("You will not be able to edit the invoice after confirming it!") : qtTrId("no editing after confirming");
    if (document.inventoryDate.isValid()) {
        const QString time = formatDateTime(document.inventoryDate, Translator::instance().locale(), QStringLiteral("yMMMMd jm"));
        const QString moment = rules.setsStock ? qtTrId("counted as of {time}") : qtTrId("moved as of {time}");
        detail += u'\n' + Translator::filled(moment, {{QStringLiteral("time"), time}});
    }
    return Messages::instance()->ask({
        .text = text,
        .icon = QStringLiteral("warning"),
        .title = qtTrId("Final Confirmation"),
        .detail = detail,
        .answers = {Messages::yes(qtTrId("confirm")), Messages::no(qtTrId("cancel"))},
    });
}

QCoro::Task<std::optional<Document>> askToConfirm(Document document, QStringList replaced)
{
    demandConfirmable(document);
    document.by = Author(*Session::instance()->user());
    if (!co_await isVoucherSound(document, true, replaced))
        co_return std::nullopt;
    if (needsClient(document))
        document.client = co_await askForClient(document);
    if (!co_await askAboutChanges(document) || !co_await askFinalConfirmation(document))
        co_return std::nullopt;
    document.submittedAt = QDateTime::currentDateTime();
    co_return document;
}
