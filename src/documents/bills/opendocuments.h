#pragma once
#include "documents/bills/opendocument.h"
#include <QAbstractListModel>
#include <deque>
#include <memory>
#include <vector>

/// The documents that are open side by side, each known by its key, and the current one. The till and the documents page have one
/// each, `Session.lists.documents.till` and `.opened`, until the user signs out.
///
/// What a user does belongs to the document that he sees, in the order in which he does it, however long a question or a save takes. At
/// the till, where there is always one, this means:
///
/// - An item's window opens only for the one that was picked last: the next one is an Enter for those before it.
/// - A bill leaves as soon as nothing more is asked about its payment. The next one is there, and what comes is the next customer's. So is
///   what came since somebody pressed "pay".
/// - Where it can't be stored after all it comes back as it was: in the place of the next one, or beside that when it has begun. Its user
///   doesn't leave before that is known.
/// - A bill that comes up by itself, because it came back or another one has gone, only waits there until somebody turns to it. What is
///   picked before begins a new one, and nothing is paid.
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
    enum Kind { Picks, Stores, Finishes };     ///< what somebody does with a document: adds an item, saves it, pays or closes it
    struct Deed;

    OpenDocuments(Last last, Session &session) : m_last(last), m_session(session) {}
    ~OpenDocuments() override;

    int count() const { return int(m_documents.size()); }
    OpenDocument *current() const { return m_current; }
    int currentIndex() const { return indexOf(m_current); }
    void setCurrentIndex(int index);
    bool waiting() const { return m_waiting; }
    Q_INVOKABLE void turnToCurrent() { setCurrent(m_current); }
    Q_INVOKABLE OpenDocument *find(const QString &key) const; ///< null when it isn't open
    bool holds(const QString &key) const;                     ///< also while it is being stored and may come back
    QStringList unsaved() const;                              ///< the names of those of which something would be lost
    bool isStoring() const;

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
    /// Closes a bill of the till while it is being stored. Then it is closed for good, or comes back.
    void sendOff(const QString &key);
    OpenDocument *takeBack(const QString &key);
    void merge(const Document &stored); ///< see `OpenDocument`

    /// Adds an item to the document that is current. A code that was scanned has to be looked up first: it is expected, for as long as there
    /// is somebody who `looks` for it, and the item comes with the number of its scan.
    Q_INVOKABLE void addItem(const QVariantMap &item, int scan = 0);
    Q_INVOKABLE void expectItem(int scan, const QObject *looks);
    Q_INVOKABLE void expectNoMore(int scan); ///< whether it was found or not
    /// Waits until what was picked before has come to its document, as its user takes for granted.
    QCoro::Task<> settle();

    /// Begins to store or to finish a document. Null when its user has just begun that: he has pressed twice.
    std::shared_ptr<Deed> begin(const QString &key, Kind kind);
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
    struct Leaving
    {
        OpenDocument *document;
        int row; ///< where it stood
    };
    void partFrom(const OpenDocument *finished);
    void setCurrent(OpenDocument *document, bool waits = false);
    bool isAwaited(const QString &key) const;
    bool isFree(const OpenDocument &bill) const;
    OpenDocument *freeBill();
    void insert(int row, OpenDocument *document);
    void takeOut(OpenDocument *document);
    int indexOf(const OpenDocument *document) const;
    QCoro::Task<> doAskToClose(QString key);
    void pick(std::optional<QVariantMap> item, int scan, const QObject *looks = nullptr);
    OpenDocument *receiver() const;
    void goOn();
    QCoro::Task<> addWaiting();

    const Last m_last;
    Session &m_session;
    std::vector<OpenDocument *> m_documents;
    std::vector<Leaving> m_leaving; ///< which are being stored
    OpenDocument *m_current = nullptr;
    bool m_waiting = false;
    std::deque<std::shared_ptr<Deed>> m_deeds; ///< in the order in which the user did them
    bool m_adding = false;
};
