#pragma once
#include "documents/bills/opendocument.h"
#include <QAbstractListModel>
#include <deque>
#include <memory>
#include <vector>

/// The documents that are open side by side, each known by its key, and the current one. The till and the documents page have one
/// each, `Session.lists.documents.till` and `.opened`, until the user signs out.
///
/// At the till there is always one. A bill that was put aside and comes up because another one has closed only waits there: what is
/// scanned or paid next is the next customer's, until somebody turns to it.
class OpenDocuments : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("of a DocumentsList")
    Q_PROPERTY(OpenDocument *current READ current NOTIFY currentChanged)                       ///< null for none
    Q_PROPERTY(int currentIndex READ currentIndex WRITE setCurrentIndex NOTIFY currentChanged) ///< -1 for none
    Q_PROPERTY(bool waiting READ waiting NOTIFY currentChanged) ///< whether nobody has turned to the current one yet
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    enum Role { DocumentRole = Qt::UserRole }; ///< `document`
    enum Last { MayClose, IsReplaced };        ///< by a new sale, at the till
    struct Deed;

    OpenDocuments(Last last, Session &session, QObject *parent = nullptr);
    ~OpenDocuments() override;

    int count() const { return int(m_documents.size()); }
    OpenDocument *current() const { return m_current; }
    int currentIndex() const { return indexOf(m_current); }
    void setCurrentIndex(int index);
    bool waiting() const { return m_waiting; }
    Q_INVOKABLE void turnToCurrent() { setCurrent(m_current); }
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
    /// takes meanwhile. What is picked while that one is finished comes to the next.
    ///
    /// A code that was scanned has to be looked up first: it is expected, and the item comes with the number of its scan.
    Q_INVOKABLE void addItem(const QVariantMap &item, int scan = 0);
    Q_INVOKABLE void expectItem(int scan);
    Q_INVOKABLE void expectNoMore(int scan); ///< whether it was found or not
    /// Waits until what was picked before has come to its document, as its user takes for granted.
    QCoro::Task<> settle();

    /// Begins to finish a document, by paying or closing it. Null when its user has just begun the same: he has pressed twice.
    std::shared_ptr<Deed> take(const QString &key, const QString &ending);
    /// Waits for its turn behind all that was picked and pressed before, and gives the document: the next customer's, when the one that
    /// was current is paid by then.
    QCoro::Task<OpenDocument *> reach(std::shared_ptr<Deed> deed);
    void end(const std::shared_ptr<Deed> &deed); ///< lets go on what came after it. Closing the document does that, too

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{DocumentRole, "document"}}; }

signals:
    void currentChanged();
    void countChanged();

private:
    void setCurrent(OpenDocument *document, bool waits = false);
    int indexOf(const OpenDocument *document) const;
    QCoro::Task<> doAskToClose(QString key);
    void pick(std::optional<QVariantMap> item, int scan);
    OpenDocument *receiver() const;
    void goOn();
    QCoro::Task<> addWaiting();

    const Last m_last;
    Session &m_session;
    std::vector<OpenDocument *> m_documents;
    OpenDocument *m_current = nullptr;
    bool m_waiting = false;
    std::deque<std::shared_ptr<Deed>> m_deeds; ///< in the order in which the user did them
    bool m_adding = false;
};
