#include "cash/shifts/shiftholder.h"
#include "base/outcome.h"
#include "cash/shifts/shiftfigures.h"
#include "ledger/shifts.h"
#include "session/session.h"

using enum DocumentType;

static QVariantList toList(const NamedAmounts &amounts)
{
    QVariantList list;
    for (const auto &[name, value] : amounts)
        list.append(QVariantMap{{"name", qtTrId(name.toUtf8().constData())}, {"value", value}});
    return list;
}

static QVariantMap toMap(const ShiftFigures &figures, const Session &session)
{
    const bool showsAccounts = session.hasPermission(PermissionKey::canShowFundBalance);
    const auto bills = [&](std::initializer_list<std::pair<DocumentType, const char *>> types) {
        QVariantList lines;
        for (const auto &[type, title] : types)
            if (!rulesOf(type).changesCosts() || session.hasPermission(PermissionKey::canShowCostPrices))
                lines.append(QVariantMap{{"title", qtTrId(title)}, {"total", figures[type].total}, {"discount", figures[type].discount}});
        return lines;
    };
    const auto moved = [&](DocumentType type, const MoneyMoved &money, const char *tone) {
        return QVariantMap{{"title", qtTrId(type == MoneyTransfer ? rulesOf(type).labelKey : rulesOf(type).pluralKey)},
                           {"icon", rulesOf(type).icon},
                           {"tone", tone},
                           {"total", money.total},
                           {"accounts", showsAccounts ? toList(money.accounts) : QVariantList()},
                           {"methods", toList(money.methods)}};
    };
    QVariantList outgoing = bills({{Purchase, QT_TRID_NOOP("purchases")}, {SaleReturn, QT_TRID_NOOP("salesReturn")}});
    if (session.hasPermission(PermissionKey::canShowExpensesValue))
        outgoing.append(QVariantMap{{"title", qtTrId("expenses")}, {"total", figures.expenses}});
    return {{"userId", figures.userId},
            {"name", figures.userName},
            {"documents", figures.documents},
            {"incoming", bills({{Sale, QT_TRID_NOOP("sales")}, {PurchaseReturn, QT_TRID_NOOP("purchaseReturn")}})},
            {"outgoing", outgoing},
            {"moved", QVariantList{moved(PaymentIn, figures.paidIn, "good"), moved(MoneyTransfer, figures.transferred, "primary"),
                                   moved(PaymentOut, figures.paidOut, "bad")}},
            {"balance", showsAccounts ? figures.balance : QVariant()},
            {"accounts", showsAccounts ? toList(figures.accounts) : QVariantList()}};
}

ShiftHolder::ShiftHolder(QObject *parent) : QObject(parent) { connect(this, &ShiftHolder::endChanged, this, &ShiftHolder::load); }

QVariantMap ShiftHolder::whereDocuments(const QString &userId) const
{
    QVariantMap where{{"shiftEnd", toDateTimeText(m_to)}, {"onlySubmitted", true}};
    if (!userId.isEmpty())
        where.insert("users", QStringList{userId});
    return where;
}

QCoro::Task<> ShiftHolder::doLoad()
{
    m_request = std::make_unique<QObject>();
    const QPointer request = m_request.get();
    Session &session = *Session::instance();
    if (!session.hasPermission(PermissionKey::canShowShiftsDetails))
        co_return;
    const QDateTime closed = m_end.isEmpty() ? QDateTime() : parseDateTimeText(m_end);
    struct Answer
    {
        PeriodBounds bounds;
        QList<ShiftFigures> figures;
        int deletedSince = 0;
    };
    const Outcome<Answer> answer = co_await outcomeOf(session.worker().readOnDatabaseWorker(
        [closed](DatabaseService &db) {
            const QDateTime end = closed.isValid() ? closed : readOpenShiftEnd(db, QDateTime::currentDateTime());
            return Answer{readShiftBounds(db, end), readShiftFigures(db, end), closed.isValid() ? countDeletedSince(db, end) : 0};
        },
        request));
    if (!request)
        co_return;
    m_error = answer.error;
    m_parts.clear();
    if (m_error.isEmpty()) {
        m_from = answer.value.bounds.from;
        m_to = answer.value.bounds.to;
        m_deletedSince = answer.value.deletedSince;
        QVariantList parts;
        for (const ShiftFigures &part : answer.value.figures)
            parts.append(toMap(part, session));
        m_parts = parts;
    }
    emit changed();
}
