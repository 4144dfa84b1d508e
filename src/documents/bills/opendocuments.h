#pragma once
#include "documents/bills/opendocument.h"
#include <QAbstractListModel>
#include <QPromise>
#include <QSet>
#include <deque>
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
    Q_INVOKABLE void askToClose(const QString &key);

    /// Adds an item to the document that was current when it was picked, in the order of the picks, however long a question or a save
    /// takes meanwhile. What is picked while that one is taken comes to the next.
    ///
    /// A code that was scanned has to be looked up first: it is expected, and the item comes with the number of its scan.
    Q_INVOKABLE void addItem(const QVariantMap &item, int scan = 0);
    Q_INVOKABLE void expectItem(int scan);
    Q_INVOKABLE void expectNoMore(int scan); ///< whether it was found or not

    /// Begins to finish a document, by paying or closing it. Null when it isn't there or somebody does that already.
    OpenDocument *take(const QString &key);
    void giveBack(const QString &key); ///< it stays after all
    /// Waits until what was picked and pressed before has come to a document, as its user takes for granted.
    QCoro::Task<> settle(QString key);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{DocumentRole, "document"}}; }

signals:
    void currentChanged();
    void countChanged();

private:
    struct Pick
    {
        QString key;                     ///< of the document that gets it
        bool isForNext;                  ///< or the one after that
        std::optional<QVariantMap> item; ///< none while it is being looked up
        int scan;
        QPromise<void> done = {}; ///< ends with the pick
    };

    void setCurrent(OpenDocument *document);
    OpenDocument *successorOf(int row); ///< the current one when that row is closed
    int indexOf(const OpenDocument *document) const;
    QCoro::Task<> doAskToClose(QString key);
    void pick(std::optional<QVariantMap> item, int scan);
    bool isAwaited(const QString &key) const; ///< by something that was picked for it, or for the one after it
    void passOn(const QString &key, const OpenDocument *heir);
    OpenDocument *receiver() const;
    void goOnAdding();
    QCoro::Task<> addWaiting();

    const Last m_last;
    Session &m_session;
    std::vector<OpenDocument *> m_documents;
    OpenDocument *m_current = nullptr;
    QSet<QString> m_taken; ///< keys
    std::deque<Pick> m_picks;
    bool m_adding = false;
};
