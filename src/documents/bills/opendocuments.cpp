#include "documents/bills/opendocuments.h"
#include "base/soundcues.h"
#include "documents/lists/documentslist.h"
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
                       [](const OpenDocument *document) { return document->changed(); }); // also while somebody is asked how it is paid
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
    const OpenDocument *leaving = m_documents[size_t(row)];
    const bool hasHeritage = isAwaited(leaving->key());
    // What is scanned next must not come to a bill that waits for its money.
    const auto isFree = [&](const OpenDocument *other) {
        return m_last == MayClose || (other != leaving && !other->stored() && !(hasHeritage && other->lineCount() > 0));
    };
    const int next = row + 1 < count() ? row + 1 : row - 1;
    if (next >= 0 && isFree(m_documents[size_t(next)]))
        return m_documents[size_t(next)];
    if (m_last == MayClose)
        return nullptr;
    const auto free = std::find_if(m_documents.begin(), m_documents.end(), isFree);
    return free != m_documents.end() ? *free
                                     : add(newDocument(DocumentType::Sale, m_session.user() ? Author(*m_session.user()) : Author()));
}

void OpenDocuments::close(const QString &key)
{
    OpenDocument *document = find(key);
    if (!document)
        return;
    const int row = indexOf(document);
    OpenDocument *successor = document == m_current || isAwaited(key) ? successorOf(row) : nullptr;
    passOn(key, successor);
    m_taken.remove(key);
    if (document == m_current)
        setCurrent(successor);
    beginRemoveRows({}, row, row);
    m_documents.erase(m_documents.begin() + row);
    endRemoveRows();
    emit countChanged();
    emit currentChanged();   // its index
    document->deleteLater(); // views may still look at it
}

OpenDocument *OpenDocuments::take(const QString &key)
{
    OpenDocument *document = find(key);
    if (!document || document->busy() || m_taken.contains(key))
        return nullptr;
    m_taken.insert(key);
    return document;
}

void OpenDocuments::giveBack(const QString &key)
{
    if (!m_taken.remove(key))
        return;
    for (Pick &pick : m_picks)
        if (pick.key == key)
            pick.isForNext = false;
    goOnAdding();
}

void OpenDocuments::askToClose(const QString &key) { perform(doAskToClose(key)); }

QCoro::Task<> OpenDocuments::doAskToClose(QString key)
{
    const QPointer document = take(key);
    if (!document)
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
    const Messages::Reply reply = co_await whileAlive(this, Messages::instance()->choose(question));
    if (!document || document->busy() || reply.answer != 0) {
        giveBack(key);
        co_return;
    }
    const std::optional<Document> known = document->loaded();
    close(key);
    if (known && known->type == DocumentType::Sale && m_session.settings().enableKitchenConfirm) {
        Document nothing = *known;
        nothing.lines.clear();
        launch(Printing::of(m_session).printKitchenTickets(nothing, known)); // the deletion must not wait for a printer
    }
    if (mayErase && reply.content.toBool())
        co_await documents.erase(key);
}

void OpenDocuments::pick(std::optional<QVariantMap> item, int scan)
{
    if (!m_current)
        return;
    const QString key = m_current->key();
    m_picks.push_back({key, m_taken.contains(key), std::move(item), scan});
    m_picks.back().done.start();
    goOnAdding();
}

void OpenDocuments::expectItem(int scan) { pick({}, scan); }

void OpenDocuments::addItem(const QVariantMap &item, int scan)
{
    const auto expected =
        std::find_if(m_picks.begin(), m_picks.end(), [&](const Pick &pick) { return scan != 0 && pick.scan == scan && !pick.item; });
    if (expected == m_picks.end()) {
        pick(item, scan);
        return;
    }
    expected->item = item;
    goOnAdding();
}

void OpenDocuments::expectNoMore(int scan)
{
    std::erase_if(m_picks, [&](const Pick &pick) { return pick.scan == scan && !pick.item; });
    goOnAdding();
}

bool OpenDocuments::isAwaited(const QString &key) const
{
    return std::any_of(m_picks.begin(), m_picks.end(), [&](const Pick &pick) { return pick.key == key; });
}

/// What waits for a document that closes.
void OpenDocuments::passOn(const QString &key, const OpenDocument *heir)
{
    if (m_last == MayClose) { // the next one is about something else
        std::erase_if(m_picks, [&](const Pick &pick) { return pick.key == key; });
        return;
    }
    for (Pick &pick : m_picks) {
        if (pick.key != key)
            continue;
        pick.key = heir->key();
        pick.isForNext = m_taken.contains(pick.key);
    }
}

/// The document that can take the first item now.
OpenDocument *OpenDocuments::receiver() const
{
    if (m_picks.empty() || !m_picks.front().item || m_picks.front().isForNext)
        return nullptr;
    OpenDocument *document = find(m_picks.front().key);
    return document && !document->busy() ? document : nullptr;
}

void OpenDocuments::goOnAdding()
{
    if (!m_adding && receiver())
        launch(addWaiting());
}

/// False when the document was closed or saved meanwhile. What can't be added for another reason is told and forgotten.
static QCoro::Task<bool> add(OpenDocument *document, QVariantMap item)
{
    try {
        co_return co_await document->addItem(item);
    } catch (const GivenUp &) {
        co_return false;
    } catch (const std::exception &e) {
        Messages::instance()->showErrorToast(messageOf(e));
    }
    co_return true;
}

QCoro::Task<> OpenDocuments::addWaiting()
{
    m_adding = true;
    while (OpenDocument *document = receiver()) {
        const QString key = document->key();
        const bool isDone = co_await whileAlive(this, ::add(document, *m_picks.front().item));
        if (isDone && !m_picks.empty() && m_picks.front().key == key) // else it was closed, and another one gets the item
            m_picks.pop_front();
    }
    m_adding = false;
}

QCoro::Task<> OpenDocuments::settle(QString key)
{
    const auto last = std::find_if(m_picks.rbegin(), m_picks.rend(), [&](const Pick &pick) { return pick.key == key && !pick.isForNext; });
    if (last != m_picks.rend())
        co_await whileAlive(this, last->done.future());
    if (const OpenDocument *document = find(key))
        co_await whileAlive(this, document->lastTurn());
}

QVariant OpenDocuments::data(const QModelIndex &index, int role) const
{
    return role == DocumentRole && checkIndex(index, CheckIndexOption::IndexIsValid) ? QVariant::fromValue(m_documents[size_t(index.row())])
                                                                                     : QVariant();
}
