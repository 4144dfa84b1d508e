#pragma once
#include "lists/pagedlist.h"
#include "printing/printing.h"
#include "records/reminders.h"
#include "ui/messages.h"
#include <QJSValue>

class Session;

/// What the shop runs short of, the latest first. Whoever notes a shortage does it here.
class ShortagesList : public PagedList<Shortage>
{
    Q_OBJECT
    Q_PROPERTY(int asked READ asked NOTIFY askedChanged)            ///< items at their minimum that wait for a yes to be noted here
    Q_PROPERTY(bool visited MEMBER m_visited NOTIFY visitedChanged) ///< its page is open
public:
    ShortagesList(const RecordKind &kind, Session &session);

    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;
    QVariantMap record(const QString &id) const override;
    /// Notes who has saved it, and when.
    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override;

    /// What the user may know of a description.
    QString knownPart(const QString &description) const;

    /// Adds many. Ends when all are stored.
    QCoro::Task<> addAll(QList<Shortage> shortages);

    int asked() const { return m_asked; }
    void setAsked(int items);

    /// Notes an item by its name. One that is on the list is noted again only after a yes.
    Q_INVOKABLE void addItem(const QString &name);
    /// Calls the function with whether to add a shortage: there is none that says the same, or the user wants one more.
    Q_INVOKABLE void checkNew(const QString &title, const QString &description, const QJSValue &onChecked);

    Q_INVOKABLE void preview(const QStringList &ids);
    Q_INVOKABLE void print(const QStringList &ids); ///< on a station that the user picks

signals:
    void askedChanged();
    void visitedChanged();

protected:
    PagedRowsOf<Shortage> *makeRows() override;

private:
    QCoro::Task<bool> isWanted(QString title, QString description, Messages::Question question);
    QCoro::Task<> doAddItem(QString name);
    QCoro::Task<> doCheckNew(QString title, QString description, QJSValue onChecked);
    QCoro::Task<Report> report(QStringList ids);
    QCoro::Task<> doPreview(QStringList ids);
    QCoro::Task<> doPrint(QStringList ids);

    Session &m_session;
    int m_asked = 0;
    bool m_visited = false;
};
