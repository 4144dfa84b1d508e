#pragma once
#include "documents/lists/documentslist.h"
#include "ui/messages.h"

/// What users do with documents, from lists and from the pages where they are edited. Each action asks whatever there is to ask, and
/// says by a message how it went. The view that started it may go meanwhile.
///
/// A stored document is known by its id. One that is open somewhere closes when it can no longer be edited.
class DocumentActions : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// Asks whether documents are to go, and says what that changes. Every page that deletes some asks so. The answer is all that is to go, with
    /// the payments and bills that would say nothing without it: nothing after a no, or when the user may not delete documents. The third
    /// answer of a question gives up whatever the documents were to go with.
    static QCoro::Task<QStringList> askToDelete(QStringList ids, Messages::Question question);

    /// Deletes what was answered to that, and asks what goods cost without it. `others` are deleted in the same step.
    static QCoro::Task<> markDeleted(QStringList ids, std::function<void(DatabaseService &)> others = {});

    /// A document as it is confirmed, and what no longer counts then: the original in whose place it stands, and the payments in whose place
    /// it is settled.
    struct Successor
    {
        Document document;
        QStringList replaced = {};
    };
    /// Asks whether an open document that was copied replaces its original. Then it has the external number of that, and its goods move when
    /// those did. What has paid a bill pays its copy, too, unless that is settled anew.
    static QCoro::Task<Successor> askToReplace(QPointer<OpenDocument> copy, bool isSettledAnew);

    /// The names of `DocumentsList::Action` that the user may do to a document as it is.
    Q_INVOKABLE static QStringList offered(bool isConfirmed, bool isDeleted);

    Q_INVOKABLE void openNew(const QString &type) { perform(doOpenNew(enumFromStoredText<DocumentType>(type))); }
    Q_INVOKABLE void edit(const QString &id) { perform(doEdit(id)); }
    /// Opens a document for whatever the user may do: to edit it, else to look at it.
    Q_INVOKABLE void open(const QString &id) { perform(doOpen(id)); }
    /// Opens a new document that says the same.
    Q_INVOKABLE void copy(const QString &id) { perform(doCopy(id), QT_TRID_NOOP("Failed to copy document: ")); }
    Q_INVOKABLE void remove(const QString &id) { perform(doRemove(id)); }
    Q_INVOKABLE void restore(const QString &id) { perform(doRestore(id), QT_TRID_NOOP("Failed to restore document: ")); }
    Q_INVOKABLE void erase(const QString &id) { perform(doErase(id)); }
    /// A bill that waits at the till opens there: its money is still to be taken.
    Q_INVOKABLE void confirm(const QString &id) { perform(doConfirm(id)); }
    Q_INVOKABLE void preview(const QString &id) { perform(doPreview(id)); }

    /// A new document that is open nowhere else.
    Q_INVOKABLE static OpenDocument *begin(const QString &type);
    Q_INVOKABLE static QVariantMap recordOf(const OpenDocument *document);

    // of an open document, with what was changed in it
    Q_INVOKABLE void saveOpen(OpenDocument *document) { perform(doSaveOpen(document)); }
    Q_INVOKABLE void confirmOpen(OpenDocument *document) { perform(doConfirmOpen(document)); }
    Q_INVOKABLE void previewOpen(OpenDocument *document);
    Q_INVOKABLE void printOpen(OpenDocument *document);

private:
    static QCoro::Task<> doOpenNew(DocumentType type);
    static QCoro::Task<> doOpen(QString id);
    static QCoro::Task<> doEdit(QString id);
    static QCoro::Task<> doCopy(QString id);
    static QCoro::Task<> doRemove(QString id);
    static QCoro::Task<> doRestore(QString id);
    static QCoro::Task<> doErase(QString id);
    static QCoro::Task<> doConfirm(QString id);
    static QCoro::Task<> doPreview(QString id);
    static QCoro::Task<> doPrint(Document document);
    static QCoro::Task<> doSaveOpen(QPointer<OpenDocument> open);
    static QCoro::Task<> doConfirmOpen(QPointer<OpenDocument> open);
};
