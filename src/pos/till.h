#pragma once
#include "records/document.h"
#include <QCoroTask>
#include <QVariant>
#include <qqmlintegration.h>

class DocumentsList;
class Session;
template <class Record> class ListHolder;

/// What the buttons beside the bill do: take its money, send it to the kitchen, open the drawer.
///
/// A bill takes part in one action at a time, and in no changes meanwhile: however often a button is pressed, its money is booked
/// once. What has begun to be booked is booked, whatever happens to the page.
class Till : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    // The payment methods as buttons: `id`, `title`, `icon` and `shortcut`
    Q_PROPERTY(QVariant methods READ methods NOTIFY methodsChanged)
    Q_PROPERTY(QVariant defaultMethod READ defaultMethod NOTIFY methodsChanged) ///< null without one
public:
    explicit Till(QObject *parent = nullptr);

    QVariant methods() const { return m_methods; }
    QVariant defaultMethod() const { return m_defaultMethod; }

    Q_INVOKABLE void openSale();
    Q_INVOKABLE void openReturn();
    /// Takes all that the current bill comes to by one method; without an id by those among which the user divides it.
    Q_INVOKABLE void pay(const QString &methodId = {});
    /// Leaves the client of the current bill to owe it.
    Q_INVOKABLE void submitUnpaid();
    /// Stores the current sale as a draft and tells the kitchen what is new.
    Q_INVOKABLE void confirm();
    Q_INVOKABLE void openDrawer();
    /// Takes away what was said about the last sale, which would lie on the lines of the next.
    Q_INVOKABLE void closeNews();

signals:
    void methodsChanged();
    void finished(); ///< with the current bill, which is being booked: the next one is there

private:
    class Action;

    QList<PaymentMethod> offeredMethods() const;
    const FundAccount *usualAmong(const QList<FundAccount> &accounts) const;
    void showMethods();
    QCoro::Task<> doPay(QString methodId);
    QCoro::Task<> doSubmitUnpaid();
    QCoro::Task<> doConfirm();

    // These give up when the user closes a question.
    QCoro::Task<FundAccount> askForAccount(QList<FundAccount> accounts); ///< one of these, or any where there are none
    QCoro::Task<QList<Payment>> payWhole(PaymentMethod method, double total);
    QCoro::Task<QList<Payment>> split(DocumentType type, double total);
    QCoro::Task<> book(Document bill, std::optional<Document> known, QList<Payment> payments, QStringList replaced);

    Session &m_session;
    DocumentsList &m_documents;
    ListHolder<PaymentMethod> &m_allMethods;
    QVariant m_methods, m_defaultMethod;
};
