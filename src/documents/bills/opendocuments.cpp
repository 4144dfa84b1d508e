#include "documents/bills/opendocuments.h"
#include "base/numbers.h"
#include "base/soundcues.h"
#include "documents/lists/documentslist.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QPointer>
#include <QPromise>
#include <QScopeGuard>

/// What a user does with a document.
struct OpenDocuments::Deed
{
    QString key; ///< of the document. When that has gone before its turn: of the next customer's
    Kind kind = Picks;
    std::optional<QVariantMap> item = {}; ///< none while it is being looked up
    int scan = 0;
    QPointer<const QObject> looks = {};
    QPromise<void> turn = {}; ///< ends when all before it is done

    bool isExpected(int number) const { return number != 0 && scan == number && !item; }
};

OpenDocuments::~OpenDocuments()
{
    for (const auto &deed : m_deeds)
        deed->turn.finish(); // who waits for it gives up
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

static auto isCalled(const QString &key)
{
    return [key](const auto &leaving) { return leaving.document->key() == key; };
}

bool OpenDocuments::holds(const QString &key) const { return find(key) || std::any_of(m_leaving.begin(), m_leaving.end(), isCalled(key)); }

/// Whether something that its user has begun is still to come to a document.
bool OpenDocuments::isAwaited(const QString &key) const
{
    return std::any_of(m_deeds.begin(), m_deeds.end(), [&](const auto &deed) { return deed->key == key; });
}

QStringList OpenDocuments::unsaved() const
{
    QStringList names;
    const auto addName = [&](const OpenDocument *document) {
        const QString name = document->displayTitle();
        names.append(document->total() == 0 ? name : name + u' ' + formatNumberTrimmed(document->total(), 3));
    };
    for (const OpenDocument *document : m_documents) // also while somebody is asked how it is paid, or its goods are looked up
        if (document->changed() || isAwaited(document->key()))
            addName(document);
    for (const Leaving &leaving : m_leaving)
        addName(leaving.document);
    return names;
}

bool OpenDocuments::isStoring() const
{
    return !m_leaving.empty() || std::any_of(m_documents.begin(), m_documents.end(), std::mem_fn(&OpenDocument::busy));
}

/// Where a user leaves a bill that is being paid, what he has begun for each of the next customers gets its own: he may come back and press
/// "pay" once more, for what he sees.
void OpenDocuments::partFrom(const OpenDocument *finished)
{
    if (!finished || m_last == MayClose)
        return;
    const QString left = finished->key();
    QString key = left;
    bool isPaid = false;
    for (const auto &deed : m_deeds) {
        if (deed->key != left)
            continue;
        if (isPaid)
            key = freeBill()->key();
        deed->key = key;
        isPaid = deed->kind == Finishes;
    }
}

void OpenDocuments::setCurrent(OpenDocument *document, bool waits)
{
    const bool isSame = m_current == document && m_waiting == waits;
    m_current = document;
    m_waiting = waits;
    if (!isSame)
        emit currentChanged();
}

void OpenDocuments::setCurrentIndex(int index)
{
    partFrom(m_current);
    setCurrent(index >= 0 && index < count() ? m_documents[size_t(index)] : nullptr);
}

OpenDocument *OpenDocuments::add(const Document &document)
{
    if (OpenDocument *found = find(document.key))
        return found;
    auto *added = new OpenDocument(document, m_session, this);
    if (DocumentsList::of(m_session).isOnlyToPay(document))
        added->lock();
    connect(added, &OpenDocument::stateChanged, this, &OpenDocuments::goOn);
    insert(count(), added);
    return added;
}

void OpenDocuments::insert(int row, OpenDocument *document)
{
    beginInsertRows({}, row, row);
    m_documents.insert(m_documents.begin() + row, document);
    endInsertRows();
    emit countChanged();
    emit currentChanged(); // its index
}

OpenDocument *OpenDocuments::open(const Document &document)
{
    partFrom(m_current);
    OpenDocument *opened = add(document);
    setCurrent(opened);
    return opened;
}

static Document begun(const Session &session, DocumentType type, const QDateTime &date = {})
{
    return newDocument(type, session.user() ? Author(*session.user()) : Author(), date);
}

OpenDocument *OpenDocuments::openNew(DocumentType type, const QDateTime &date) { return open(begun(m_session, type, date)); }

/// Whether a sale says nothing yet, so that anybody can have it.
bool OpenDocuments::isFree(const OpenDocument &bill) const
{
    const Document document = bill.document();
    Document blank = newDocument(DocumentType::Sale, document.by);
    blank.key = document.key;
    return document == blank && !isAwaited(blank.key);
}

/// One that the next customer can have, beside the current one.
OpenDocument *OpenDocuments::freeBill()
{
    const auto found = std::find_if(m_documents.begin(), m_documents.end(),
                                    [this](const OpenDocument *bill) { return bill != m_current && isFree(*bill); });
    return found == m_documents.end() ? add(begun(m_session, DocumentType::Sale)) : *found;
}

/// What was picked for the next customer meanwhile comes to a free bill.
void OpenDocuments::takeOut(OpenDocument *document)
{
    const QString key = document->key();
    const auto isAboutIt = [&](const auto &deed) { return deed->key == key; };
    const auto done = std::find_if(m_deeds.begin(), m_deeds.end(), [&](const auto &deed) {
        return isAboutIt(deed) && deed->kind != Picks && deed->turn.future().isFinished();
    });
    if (done != m_deeds.end())
        m_deeds.erase(done); // it has come to its end
    if (m_last == MayClose)
        std::erase_if(m_deeds, isAboutIt); // the next one is about something else
    const int row = indexOf(document), next = row + 1 < count() ? row + 1 : row - 1;
    const bool isCurrent = document == m_current, hasMore = isAwaited(key); // what its user has begun since
    OpenDocument *successor = next < 0 ? nullptr : m_documents[size_t(next)];
    if (m_last == IsReplaced && (!successor || hasMore))
        successor = freeBill();
    const bool isFresh = successor && isFree(*successor);
    for (const auto &deed : m_deeds)
        if (isAboutIt(deed))
            deed->key = successor->key();
    if (isCurrent)
        setCurrent(successor, m_last == IsReplaced && !isFresh);
    beginRemoveRows({}, row, row);
    m_documents.erase(m_documents.begin() + row);
    endRemoveRows();
    emit countChanged();
    emit currentChanged(); // its index
    goOn();
}

void OpenDocuments::close(const QString &key)
{
    OpenDocument *document = find(key);
    if (document) {
        takeOut(document);
    } else if (const auto leaving = std::find_if(m_leaving.begin(), m_leaving.end(), isCalled(key)); leaving != m_leaving.end()) {
        document = leaving->document;
        m_leaving.erase(leaving);
        emit countChanged(); // it is held no more
    }
    if (document)
        document->deleteLater(); // views may still look at it
}

void OpenDocuments::sendOff(const QString &key)
{
    if (OpenDocument *document = find(key)) {
        m_leaving.push_back({document, indexOf(document)}); // first, because it is held all the time
        takeOut(document);
    }
}

OpenDocument *OpenDocuments::takeBack(const QString &key)
{
    const auto found = std::find_if(m_leaving.begin(), m_leaving.end(), isCalled(key));
    if (found == m_leaving.end())
        return nullptr;
    const Leaving back = *found;
    m_leaving.erase(found);
    OpenDocument *const next = m_current;
    const bool isNextFree = isFree(*next);
    insert(std::min(back.row, count()), back.document);
    if (m_waiting || isNextFree)
        setCurrent(back.document, true);
    if (isNextFree)
        close(next->key());
    return back.document;
}

void OpenDocuments::merge(const Document &stored)
{
    OpenDocument *document = find(stored.key);
    if (document && !document->busy()) // else it is being stored itself
        document->merge(stored);
}

std::shared_ptr<OpenDocuments::Deed> OpenDocuments::begin(const QString &key, Kind kind)
{
    const auto last = std::find_if(m_deeds.rbegin(), m_deeds.rend(), [&](const auto &deed) { return deed->key == key; });
    if (last != m_deeds.rend() && (*last)->kind >= kind)
        return nullptr;
    m_deeds.push_back(std::make_shared<Deed>(key, kind));
    return m_deeds.back();
}

QCoro::Task<OpenDocument *> OpenDocuments::reach(std::shared_ptr<Deed> deed)
{
    goOn();
    co_await whileAlive(this, deed->turn.future());
    if (const OpenDocument *document = find(deed->key))
        co_await whileAlive(this, document->lastTurn());
    OpenDocument *document = find(deed->key);
    if (!document || document->busy()) { // somebody may have closed it
        end(deed);
        throw GivenUp();
    }
    co_return document;
}

void OpenDocuments::end(const std::shared_ptr<Deed> &deed)
{
    std::erase(m_deeds, deed);
    goOn();
}

QCoro::Task<> OpenDocuments::settle()
{
    const auto deed = std::make_shared<Deed>(); // not behind a payment, which may be about to ask something
    m_deeds.insert(std::find_if(m_deeds.begin(), m_deeds.end(), [](const auto &other) { return other->kind != Picks; }), deed);
    goOn();
    co_await whileAlive(this, deed->turn.future());
    end(deed);
}

void OpenDocuments::askToClose(const QString &key) { perform(doAskToClose(key)); }

QCoro::Task<> OpenDocuments::doAskToClose(QString key)
{
    const auto deed = begin(key, Finishes);
    if (!deed)
        co_return;
    const QPointer document = co_await reach(deed);
    const auto letGo = qScopeGuard([self = QPointer(this), deed] {
        if (self)
            self->end(deed);
    });
    if (document->key() != key) // it has been paid
        co_return;
    Messages::Question question{.text = qtTrId("Are you sure you want to close the bill?"),
                                .answers = {Messages::yes(), Messages::no(qtTrId("cancel"))}};
    DocumentsList &documents = DocumentsList::of(m_session);
    const bool mayErase =
        document->stored() && !document->confirmed() && !document->locked() && documents.can(DocumentsList::Erase, false, true);
    if (mayErase) {
        question.content = QStringLiteral("Ui/CheckRow");
        question.properties = {{QStringLiteral("text"), qtTrId("delete_from_database")}, {QStringLiteral("checked"), true}};
    }
    SoundCues::instance().play(SoundCues::Warning);
    const Messages::Reply reply = co_await whileAlive(this, Messages::instance()->choose(question));
    if (!document || document->busy() || reply.answer != 0)
        co_return;
    if (mayErase && reply.content.toBool())
        co_await whileAlive(this, documents.erase(key));
    else if (m_last == IsReplaced && document->stored())
        co_await whileAlive(this, documents.cancelInKitchens(key));
    close(key); // where that fails it stays
}

void OpenDocuments::pick(std::optional<QVariantMap> item, int scan, const QObject *looks)
{
    if (m_waiting || (m_current && m_current->locked()))
        setCurrent(freeBill());
    if (!m_current)
        return;
    m_deeds.push_back(std::make_shared<Deed>(m_current->key(), Picks, std::move(item), scan, looks));
    goOn();
}

void OpenDocuments::expectItem(int scan, const QObject *looks) { pick({}, scan, looks); }

void OpenDocuments::addItem(const QVariantMap &item, int scan)
{
    const auto expected = std::find_if(m_deeds.begin(), m_deeds.end(), [&](const auto &deed) { return deed->isExpected(scan); });
    if (expected == m_deeds.end()) {
        pick(item, scan);
        return;
    }
    (*expected)->item = item;
    goOn();
}

void OpenDocuments::expectNoMore(int scan)
{
    std::erase_if(m_deeds, [&](const auto &deed) { return deed->isExpected(scan); });
    goOn();
}

/// The document that can take the first item now.
OpenDocument *OpenDocuments::receiver() const
{
    OpenDocument *document = m_deeds.empty() || !m_deeds.front()->item ? nullptr : find(m_deeds.front()->key);
    return document && !document->busy() ? document : nullptr;
}

/// Whose turn has come.
void OpenDocuments::goOn()
{
    std::erase_if(m_deeds, [](const auto &deed) { return deed->scan != 0 && !deed->item && !deed->looks; }); // its page was left
    if (!m_deeds.empty())
        m_deeds.front()->turn.finish();
    if (!m_adding && receiver())
        launch(addWaiting());
}

/// False when the document was closed or saved meanwhile. What can't be added for another reason is told and forgotten.
static QCoro::Task<bool> add(OpenDocument *document, QVariantMap item, std::function<bool()> isFollowed)
{
    try {
        co_return co_await document->addItem(item, isFollowed);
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
        const auto deed = m_deeds.front();
        const QString key = deed->key;
        const auto isFollowed = [this, deed] {
            return std::any_of(m_deeds.begin(), m_deeds.end(),
                               [&](const auto &other) { return other != deed && other->kind == Picks && other->key == deed->key; });
        };
        const bool isDone = co_await whileAlive(this, ::add(document, *deed->item, isFollowed));
        if (isDone && deed->key == key) // else it was closed, and another one gets the item
            end(deed);
    }
    m_adding = false;
}

QVariant OpenDocuments::data(const QModelIndex &index, int role) const
{
    return role == DocumentRole && checkIndex(index, CheckIndexOption::IndexIsValid) ? QVariant::fromValue(m_documents[size_t(index.row())])
                                                                                     : QVariant();
}
