#include "cash/shifts/shiftslist.h"
#include "ledger/balances.h"
#include "records/documenttype.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QScopeGuard>

ShiftsList::ShiftsList(const RecordKind &kind, Session &session)
    : ListHolder(session.repository<ShiftsRepository>(), kind), m_session(session), m_shifts(session.repository<ShiftsRepository>())
{
    selection()->setKeepsEdited(true); // its summary is what the user looks at
    connect(this, &RecordList::added, this, [this](const QStringList &ids) { emit closed(rows()[find(ids.first())]); });
}

QVariant ShiftsList::startOf(const QString &id) const
{
    const int row = find(id);
    if (row < 0)
        return {};
    const QDateTime end = rows()[row].endDate;
    QDateTime start;
    for (const Shift &shift : rows())
        if (shift.endDate < end && (!start.isValid() || shift.endDate > start))
            start = shift.endDate;
    if (!start.isValid())
        start = m_session.settings().createdAt;
    return start < end ? start : QVariant();
}

void ShiftsList::setClosing(bool closing)
{
    m_isClosing = closing;
    emit closingChanged();
}

void ShiftsList::setClosingProgress(int percent)
{
    m_closingProgress = percent;
    emit closingProgressChanged();
}

void ShiftsList::closeShift()
{
    if (canClose() && !m_isClosing)
        perform(doCloseShift(QDateTime::currentDateTime()));
}

QCoro::Task<> ShiftsList::doCloseShift(QDateTime now)
{
    setClosing(true);
    const auto finish = qScopeGuard([self = QPointer(this)] {
        if (self)
            self->setClosing(false);
    });
    const QDateTime end = co_await whileAlive(this, m_shifts.openShiftEnd(now));
    const bool isEmpty = co_await whileAlive(this, m_shifts.isEmpty(end));
    const QVariantMap properties{
        {"list", QVariant::fromValue<RecordList *>(this)}, {"preset", QVariantMap{{"endDate", toDateTimeText(end)}}}, {"isEmpty", isEmpty}};
    const QVariant stored = co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Cash/CloseShiftDialog"), properties));
    if (!stored.isValid() || !isAllowed(QStringLiteral("canAddDocuments")))
        co_return;
    if (co_await whileAlive(this, Messages::instance()->ask({.text = qtTrId("Do you want to transfer money ?"),
                                                             .icon = QStringLiteral("arrows-left-right"),
                                                             .detail = qtTrId("a transfer counts in the new shift")})))
        transferMoney();
}

QCoro::Task<QVariantMap> ShiftsList::saveChanges(QVariantMap values, QVariantMap loaded)
{
    if (values.value(QStringLiteral("id")).toString().isEmpty()) {
        demand(canClose());
        const QDateTime end = parseDateTimeText(values.value(QStringLiteral("endDate")).toString());
        const auto onProgress = [self = QPointer(this)](int percent) {
            if (self)
                self->setClosingProgress(percent);
        };
        const auto atEnd = qScopeGuard([onProgress] { onProgress(-1); });
        values.insert(QStringLiteral("hash"), co_await whileAlive(this, m_shifts.fingerprint(end, this, onProgress)));
    }
    co_return co_await ListHolder::saveChanges(values, loaded);
}

void ShiftsList::transferMoney() { perform(doTransferMoney()); }

QCoro::Task<> ShiftsList::doTransferMoney()
{
    const QFuture<FundAccount> finding = m_session.worker().readOnDatabaseWorker(
        [till = m_session.settings().defaultFundAccount](DatabaseService &db) { return readTransferGoal(db, till); });
    const FundAccount goal = co_await whileAlive(this, finding);
    Forms::instance()->show(QStringLiteral("Documents/VoucherDialog"),
                            {{"type", enumText(DocumentType::MoneyTransfer)}, {"toFundAccount", toJson(goal).toVariant()}});
}
