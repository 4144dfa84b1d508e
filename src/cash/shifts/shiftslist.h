#pragma once
#include "cash/shifts/shiftsrepository.h"
#include "lists/recordlist.h"
#include <QUrl>

class Session;

/// The closed shifts, the latest last. The open one has no record: it began with the end of the latest, and ends when it is closed.
class ShiftsList : public ListHolder<Shift>
{
    Q_OBJECT
    Q_PROPERTY(bool canClose READ canClose NOTIFY rightsChanged)
    Q_PROPERTY(bool closing READ isClosing NOTIFY closingChanged) ///< the user is being asked, or it is being stored
    /// How much of its documents has been read for that, in percent; -1 while that takes no time.
    Q_PROPERTY(int closingProgress MEMBER m_closingProgress NOTIFY closingProgressChanged)
    Q_PROPERTY(QUrl reportsButton MEMBER m_reportsButton CONSTANT)
public:
    ShiftsList(const RecordKind &kind, Session &session);

    bool canClose() const { return isAllowed(QStringLiteral("canAddShifts")); }
    bool canSave(const QString &id) const override { return id.isEmpty() ? canClose() : canEdit(); }
    bool isClosing() const { return m_isClosing; }
    /// When a shift began; null where that isn't known: the shop's clock was ahead when its program was new.
    Q_INVOKABLE QVariant startOf(const QString &id) const;
    /// Closes the open shift as of this moment, after the user's yes: what is confirmed meanwhile belongs to the next one.
    Q_INVOKABLE void closeShift();
    /// Begins a money transfer out of the till.
    Q_INVOKABLE void transferMoney();

    /// A shift is stored with its fingerprint.
    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override;

    /// What the summary of a shift shows to lead to its reports: a button in a file of its own, `pageUrl("Reports/…")`. It gets
    /// `shiftEnd` (as the record has it) and `userId`, which is empty for all users. It is enabled while there is something to report.
    void setReportsButton(const QUrl &button) { m_reportsButton = button; }

signals:
    void closed(const Shift &shift); ///< as it was stored
    void closingChanged();
    void closingProgressChanged();

private:
    QCoro::Task<> doCloseShift(QDateTime now);
    QCoro::Task<> doTransferMoney();
    void setClosing(bool closing);
    void setClosingProgress(int percent);

    Session &m_session;
    const ShiftsRepository &m_shifts;
    QUrl m_reportsButton;
    bool m_isClosing = false;
    int m_closingProgress = -1;
};
