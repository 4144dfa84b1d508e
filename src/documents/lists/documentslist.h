#pragma once
#include "documents/bills/opendocuments.h"
#include "ledger/documentsrepository.h"
#include "lists/pagedlist.h"
#include "printing/kitchen.h"
#include <QJSValue>

class Session;

/// The documents of the shop. Whatever changes one does it here: those who show documents, stock or balances learn of it by
/// `added`, `edited` and `removed`. A list deletes softly, and `edited` tells of that, too.
class DocumentsList : public PagedList<DocumentSummary>
{
    Q_OBJECT
    Q_PROPERTY(OpenDocuments *till READ till CONSTANT)     ///< the bills at the point of sale
    Q_PROPERTY(OpenDocuments *opened READ opened CONSTANT) ///< what is open on the documents page
public:
    enum Action { Edit, Confirm, Delete, Erase, Restore, Copy };
    Q_ENUM(Action)

    DocumentsList(const RecordKind &kind, Session &session);
    static DocumentsList &of(const Session &session);

    OpenDocuments *till();
    OpenDocuments *opened() { return &m_opened; }
    /// Names what would be lost if the user left; empty for nothing. Whoever asks waits for `stored` first.
    Q_INVOKABLE QString losses() const;
    /// Ends when what is being stored now is stored, or open again.
    QFuture<void> stored() const;
    /// Calls the function, where something would be lost only after a yes.
    Q_INVOKABLE void leave(const QJSValue &go) { launch(doLeave(go)); }

    /// Whether the user may do that to a document as it is. Controls ask it, and whatever they do asks again.
    Q_INVOKABLE bool can(DocumentsList::Action action, bool isConfirmed, bool isDeleted) const;
    bool can(Action action, const Document &document) const
    {
        return can(action, document.submittedAt.isValid(), document.deletedAt.isValid());
    }
    /// Whether the user may store a document that was like `loaded` before, or new. A draft that stays as it is can be confirmed without
    /// the right to edit it. Selling at the till takes no right of its own, but `isOnlyToPay` holds there, too.
    bool canStore(const Document &document, const std::optional<Document> &loaded, bool confirms) const;

    /// Whether the shop sells on credit, if that is what a sale with these payments does.
    bool mayBeOwed(const Document &sale, const QList<Payment> &payments = {}) const;
    void demandPaid(const Document &sale, const QList<Payment> &payments = {}) const; ///< throws where it may not

    /// `where` has the values of a `DocumentFilter`.
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;

    /// Stores a new document, or what was changed in one since it was loaded, and deletes those in whose place it stands. The view may go
    /// meanwhile.
    QCoro::Task<Document> saveDocument(Document document, std::optional<Document> loaded = {}, QStringList replaced = {});
    /// The same for an order that the kitchens are to begin with.
    QCoro::Task<Document> sendToKitchens(Document order, std::optional<Document> loaded = {});
    /// Tells the kitchens that nobody waits for an order any more. It stays as it is stored.
    QCoro::Task<> cancelInKitchens(QString id);
    /// Stores a bill as paid by these payments, of which the user is the author, and deletes those in whose place it stands.
    QCoro::Task<PaidBill> pay(Document bill, QList<Payment> payments, std::optional<Document> loaded = {}, QStringList replaced = {});
    /// Marks documents as deleted, and closes them where they are open. `DocumentActions::askToDelete` comes before it. What goes together
    /// with them is deleted by `others`: all of it or nothing.
    QCoro::Task<> markDeleted(QStringList ids, std::function<void(DatabaseService &)> others = {});
    void remove(const QStringList &ids) override;
    /// Takes that back, with the payment or the bill that went in the same step. Gives the ids of all.
    QCoro::Task<QStringList> restore(QString id);
    /// Deletes the same for good, and others with it.
    QCoro::Task<> erase(QString id, QStringList others = {});
    /// What those are called that are open in a tab.
    QStringList openAmong(const QStringList &ids) const;
    void close(const QString &key); ///< wherever it is open
    /// Hands a bill over to the till, as it is stored or new.
    void handToTill(const Document &bill);
    /// Whether a draft lies open at the till, or will when somebody goes there.
    bool isAtTill(const QString &id) const;
    /// Whether a draft was handed over to the till, and the user may not edit it: he only has it paid.
    bool isOnlyToPay(const Document &draft) const;

private:
    QCoro::Task<> doLeave(QJSValue go);
    Author user() const;
    Waiter waiter() const;
    QCoro::Task<Document> doSave(Document document, std::optional<Document> loaded, bool isOrdered, QStringList replaced);
    /// Emits what others follow the documents by.
    template <class Emission> void tell(const QStringList &touched, Emission emission);
    struct Marked
    {
        QStringList ids, tied, touched;
    };
    /// What was deleted before takes no right.
    static Marked replace(DatabaseService &db, const QStringList &ids, const QString &successor, bool mayDelete);
    void tellMarked(const Marked &marked);
    void closeMarked(const Marked &marked);
    void tellBroughtBack(const QStringList &names);
    void tellStored(const Document &document, bool isNew, const QStringList &touched);

    // A bill that was sent to the kitchen, or handed over, is paid later: after the program has ended, or by another cashier.
    QCoro::Task<> reopenDrafts();
    QStringList kept(const QString &list) const;
    void keep(const QString &list, const QStringList &ids);
    void forgetClosed();

    Session &m_session;
    int m_leaveQuestions = 0;
    OpenDocuments m_till{OpenDocuments::IsReplaced, m_session};
    OpenDocuments m_opened{OpenDocuments::MayClose, m_session};
};
