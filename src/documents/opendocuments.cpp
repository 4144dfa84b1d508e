#include "documents/opendocuments.h"
#include "base/outcome.h"
#include "base/soundcues.h"
#include "documents/documentslist.h"
#include "printing/printing.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QPointer>

OpenDocuments::OpenDocuments(Last last, Session &session, QObject *parent) : QAbstractListModel(parent), m_last(last), m_session(session)
{
    connect(this, &OpenDocuments::currentChanged, this, &OpenDocuments::goOnAdding);
}

int OpenDocuments::indexOf(const OpenDocument *document) const
{
    const auto found = std::find(m_documents.begin(), m_documents.end(), document);
    return found == m_documents.end() ? -1 : int(found - m_documents.begin());
}

OpenDocument *OpenDocuments::find(const QString &key) const
{
    const auto found =
        std::find_if(m_documents.begin(), m_documents.end(), [&](const OpenDocument *document) { return document->key() == key; });
    return found == m_documents.end() ? nullptr : *found;
}

bool OpenDocuments::hasUnsaved() const
{
    return std::any_of(m_documents.begin(), m_documents.end(),
                       [](const OpenDocument *document) { return document->changed() && !document->busy(); });
}

void OpenDocuments::setCurrent(OpenDocument *document)
{
    if (m_current == document)
        return;
    m_current = document;
    emit currentChanged();
}

void OpenDocuments::setCurrentIndex(int index) { setCurrent(index >= 0 && index < count() ? m_documents[size_t(index)] : nullptr); }

OpenDocument *OpenDocuments::add(const Document &document)
{
    if (OpenDocument *found = find(document.key))
        return found;
    auto *added = new OpenDocument(document, m_session, this);
    connect(added, &OpenDocument::stateChanged, this, &OpenDocuments::goOnAdding);
    beginInsertRows({}, count(), count());
    m_documents.push_back(added);
    endInsertRows();
    emit countChanged();
    return added;
}

OpenDocument *OpenDocuments::open(const Document &document)
{
    OpenDocument *opened = add(document);
    setCurrent(opened);
    return opened;
}

OpenDocument *OpenDocuments::openNew(DocumentType type, const QDateTime &date)
{
    return open(newDocument(type, m_session.user() ? Author(*m_session.user()) : Author(), date));
}

OpenDocument *OpenDocuments::successorOf(int row)
{
    const int next = row + 1 < count() ? row + 1 : row - 1;
    OpenDocument *neighbour = next < 0 ? nullptr : m_documents[size_t(next)];
    if (m_last == MayClose || (neighbour && !neighbour->stored()))
        return neighbour;
    // What is scanned next must not come to a bill that waits for its money.
    const OpenDocument *leaving = m_documents[size_t(row)];
    const auto fresh = std::find_if(m_documents.begin(), m_documents.end(),
                                    [&](const OpenDocument *other) { return other != leaving && !other->stored(); });
    return fresh != m_documents.end() ? *fresh
                                      : add(newDocument(DocumentType::Sale, m_session.user() ? Author(*m_session.user()) : Author()));
}

void OpenDocuments::close(const QString &key)
{
    OpenDocument *document = find(key);
    if (!document)
        return;
    const int row = indexOf(document);
    if (document == m_current)
        setCurrent(successorOf(row));
    beginRemoveRows({}, row, row);
    m_documents.erase(m_documents.begin() + row);
    endRemoveRows();
    emit countChanged();
    emit currentChanged();   // its index
    document->deleteLater(); // views may still look at it
}

QCoro::Task<> OpenDocuments::doAskToClose(QString key)
{
    const QPointer self = this;
    const QPointer document = find(key);
    if (!document || document->busy())
        co_return;
    Messages::Question question{.text = qtTrId("Are you sure you want to close the bill?"),
                                .answers = {Messages::yes(), Messages::no(qtTrId("cancel"))}};
    DocumentsList &documents = DocumentsList::of(m_session);
    const bool mayErase = document->stored() && !document->confirmed() && documents.can(DocumentsList::Erase, false, true);
    if (mayErase) {
        question.content = QStringLiteral("Ui/CheckRow");
        question.properties = {{QStringLiteral("text"), qtTrId("delete_from_database")}, {QStringLiteral("checked"), true}};
    }
    SoundCues::instance().play(SoundCues::Warning);
    const QFuture<Messages::Reply> asking = Messages::instance()->choose(question);
    const Messages::Reply reply = co_await asking;
    if (!self || !document || document->busy() || reply.answer != 0)
        co_return;
    const std::optional<Document> known = document->loaded();
    close(key);
    if (known && known->type == DocumentType::Sale && m_session.settings().enableKitchenConfirm) {
        Document nothing = *known;
        nothing.lines.clear();
        const QCoro::Task<bool> cancelling = Printing::of(m_session).printKitchenTickets(nothing, known);
        co_await cancelling;
    }
    if (self && mayErase && reply.content.toBool())
        perform(documents.erase(key));
}

void OpenDocuments::addItem(const QVariantMap &item)
{
    m_waiting.enqueue(item);
    goOnAdding();
}

void OpenDocuments::goOnAdding()
{
    if (!m_adding && !m_waiting.isEmpty() && m_current && !m_current->busy())
        launch(addWaiting());
}

QCoro::Task<> OpenDocuments::addWaiting()
{
    const QPointer self = this;
    m_adding = true;
    QPromise<void> ending; // ends with this flow
    ending.start();
    m_added = ending.future();
    while (self && !m_waiting.isEmpty() && m_current && !m_current->busy()) {
        bool isDone = true; // also when it fails
        try {
            isDone = co_await m_current->addItem(m_waiting.head());
        } catch (const GivenUp &) { // the document was closed
            isDone = false;
        } catch (const std::exception &e) {
            Messages::instance()->showErrorToast(messageOf(e));
        }
        if (!self)
            co_return;
        if (isDone)
            m_waiting.dequeue();
    }
    if (self)
        m_adding = false;
}

QCoro::Task<> OpenDocuments::settle()
{
    const QPointer self = this;
    const QFuture<void> lookUps = m_session.worker().runOnDatabaseWorker([](DatabaseService &) {}); // behind those of the scanned codes
    co_await lookUps;
    if (!self)
        co_return;
    const QFuture<void> added = m_added;
    co_await added;
    if (!self || !m_current)
        co_return;
    const QFuture<void> lastTurn = m_current->lastTurn();
    co_await lastTurn;
}

QVariant OpenDocuments::data(const QModelIndex &index, int role) const
{
    return role == DocumentRole && checkIndex(index, CheckIndexOption::IndexIsValid) ? QVariant::fromValue(m_documents[size_t(index.row())])
                                                                                     : QVariant();
}
