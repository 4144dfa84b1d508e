#pragma once
#include "documents/opendocument.h"
#include <QAbstractListModel>
#include <QQueue>
#include <vector>

/// The documents that are open side by side, each known by its key, and the current one. The till and the documents page have one
/// each, `Session.lists.documents.till` and `.opened`, until the user signs out.
class OpenDocuments : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("of a DocumentsList")
    Q_PROPERTY(OpenDocument *current READ current NOTIFY currentChanged)                       ///< null for none
    Q_PROPERTY(int currentIndex READ currentIndex WRITE setCurrentIndex NOTIFY currentChanged) ///< -1 for none
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    enum Role { DocumentRole = Qt::UserRole }; ///< `document`
    /// Whether there is always a bill: a new sale follows the last one that is closed, stored ones aside.
    enum Last { MayClose, IsReplaced };

    OpenDocuments(Last last, Session &session, QObject *parent = nullptr);

    int count() const { return int(m_documents.size()); }
    OpenDocument *current() const { return m_current; }
    int currentIndex() const { return indexOf(m_current); }
    void setCurrentIndex(int index);
    Q_INVOKABLE OpenDocument *find(const QString &key) const; ///< null when it isn't open
    bool hasUnsaved() const;                                  ///< something that was typed or scanned would be lost

    /// Opens a document beside the current one. One that is open already stays as it was edited.
    OpenDocument *add(const Document &document);
    /// Makes it the current one, too.
    OpenDocument *open(const Document &document);
    /// A new one by the user. Without a time it gets that of its first save, as sales do.
    OpenDocument *openNew(DocumentType type, const QDateTime &date = {});
    /// Closes without a question: after paying, confirming or deleting it. The next one, else the one before, becomes current.
    Q_INVOKABLE void close(const QString &key);
    /// Asks first, also whether a draft is deleted with it.
    Q_INVOKABLE void askToClose(const QString &key) { launch(doAskToClose(key)); }

    /// Adds an item to the current document, in the order of the scans, however long a question or a save takes meanwhile.
    Q_INVOKABLE void addItem(const QVariantMap &item);
    /// Waits until what was scanned and pressed before has come to the current document, as its user takes for granted.
    QCoro::Task<> settle();

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{DocumentRole, "document"}}; }

signals:
    void currentChanged();
    void countChanged();

private:
    void setCurrent(OpenDocument *document);
    OpenDocument *successorOf(int row); ///< the current one when that row is closed
    int indexOf(const OpenDocument *document) const;
    QCoro::Task<> doAskToClose(QString key);
    void goOnAdding();
    QCoro::Task<> addWaiting();

    const Last m_last;
    Session &m_session;
    std::vector<OpenDocument *> m_documents;
    OpenDocument *m_current = nullptr;
    QQueue<QVariantMap> m_waiting;
    bool m_adding = false;
    QFuture<void> m_added = QtFuture::makeReadyFuture(); ///< when the adding ends
};
