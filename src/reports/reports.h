#pragma once
#include "printing/printing.h"
#include "reports/reportrequest.h"
#include "session/sessionpart.h"
#include <QObject>
#include <QVariantList>
#include <qqmlintegration.h>
#include <span>

/// What the signed-in user may ask the shop, and the answers.
class Reports : public QObject, public SessionPart<Reports>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// The kinds whose names hold the text, by their groups: objects with `title`, `icon` and `kinds`, which have `kind` and `name`.
    Q_INVOKABLE QVariantList groups(const QString &text) const;
    /// The form for a kind: its `name`, what it has `offered` to narrow it by, each under the name of its value, the `values` that it
    /// begins with, and `option`, the text of what it can show beside.
    Q_INVOKABLE QVariantMap form(const QString &kind) const;
    /// Shows a report. What it is about has the names of a `DocumentFilter`, with "expensesCategories", "shift" for its record and
    /// "option".
    Q_INVOKABLE void show(const QString &kind, const QVariantMap &values);
    /// The same for what a form has answered, which the next one may begin with.
    Q_INVOKABLE void showChosen(const QString &kind, const QVariantMap &values);
    /// Those that are made over a shift.
    Q_INVOKABLE QVariantList shiftKinds() const;

    /// To look at, to print or to save. Reading it fails for those who may not see it.
    Report report(const ReportRequest &request) { return report(request, true); }
    /// About everything, as a file for those to whom the shop mails it. It holds nothing back: who may set that up has decided it.
    QFuture<QByteArray> mailed(ReportKind kind);

private:
    friend SessionPart;
    explicit Reports(Session &session);
    static ReportRequest requestOf(const QString &kind, const QVariantMap &values);
    QVariantList offered(std::span<const ReportKind> kinds, const QString &text = {}) const;
    bool isAllowed(ReportKind kind) const;
    Report report(const ReportRequest &request, bool isForUser);

    Session &m_session;
    QVariantMap m_chosen; ///< for the report before, where the next form may begin with it
};
