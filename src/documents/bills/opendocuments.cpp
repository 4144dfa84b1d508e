#include "documents/bills/opendocuments.h"
#include "base/soundcues.h"
#include "documents/lists/documentslist.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QPointer>
#include <QPromise>

/// What a user does with a document: he adds an item to it, or finishes it.
struct OpenDocuments::Deed
{
    QString key;                          ///< of the document. When that has closed before its turn: of the next customer's
    QString ending = {};                  ///< what finishes it; empty for an item
    std::optional<QVariantMap> item = {}; ///< none while it is being looked up
    int scan = 0;
    QPromise<void> turn = {}; ///< ends when all before it is done

    bool isExpected(int number) const { return number != 0 && scan == number && !item; }
};

OpenDocuments::OpenDocuments(Last last, Session &session, QObject *parent) : QAbstractListModel(parent), m_last(last), m_session(session) {}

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

bool OpenDocuments::hasUnsaved() const
{
    return std::any_of(m_documents.begin(), m_documents.end(),
                       [](const OpenDocument *document) { return document->changed(); }); // also while somebody is asked how it is paid
}

void OpenDocuments::setCurrent(OpenDocument *document, bool waits)
{
    const bool isSame = m_current == document && m_waiting == waits;
    m_current = document;
    m_waiting = waits;
    if (!isSame)
        emit currentChanged();
}

void OpenDocuments::setCurrentIndex(int index) { setCurrent(index >= 0 && index < count() ? m_documents[size_t(index)] : nullptr); }

OpenDocument *OpenDocuments::add(const Document &document)
{
    if (OpenDocument *found = find(document.key))
        return found;
    auto *added = new OpenDocument(document, m_session, this);
    connect(added, &OpenDocument::stateChanged, this, &OpenDocuments::goOn);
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

static Document begun(const Session &session, DocumentType type, const QDateTime &date = {})
{
    return newDocument(type, session.user() ? Author(*session.user()) : Author(), date);
}

OpenDocument *OpenDocuments::openNew(DocumentType type, const QDateTime &date) { return open(begun(m_session, type, date)); }

/// Whether a sale says nothing yet, so that anybody can have it.
static bool isBlank(const OpenDocument &bill)
{
    const Document document = bill.document();
    Document blank = newDocument(DocumentType::Sale, document.by);
    blank.key = document.key;
    return document == blank;
}

void OpenDocuments::close(const QString &key)
{
    OpenDocument *document = find(key);
    if (!document)
        return;
    const auto isAboutIt = [&](const auto &deed) { return deed->key == key; };
    if (!m_deeds.empty() && isAboutIt(m_deeds.front()) && !m_deeds.front()->ending.isEmpty())
        m_deeds.pop_front(); // it has come to its end
    if (m_last == MayClose)
        std::erase_if(m_deeds, isAboutIt); // the next one is about something else
    const int row = indexOf(document), next = row + 1 < count() ? row + 1 : row - 1;
    const bool isAwaited = std::any_of(m_deeds.begin(), m_deeds.end(), isAboutIt);
    OpenDocument *successor = next < 0 || isAwaited ? nullptr : m_documents[size_t(next)];
    if (!successor && m_last == IsReplaced)
        successor = add(begun(m_session, DocumentType::Sale));
    for (const auto &deed : m_deeds)
        if (isAboutIt(deed))
            deed->key = successor->key();
    if (document == m_current)
        setCurrent(successor, m_last == IsReplaced && !isBlank(*successor));
    beginRemoveRows({}, row, row);
    m_documents.erase(m_documents.begin() + row);
    endRemoveRows();
    emit countChanged();
    emit currentChanged(); // its index
    goOn();
    document->deleteLater(); // views may still look at it
}

std::shared_ptr<OpenDocuments::Deed> OpenDocuments::take(const QString &key, const QString &ending)
{
    const auto last = std::find_if(m_deeds.rbegin(), m_deeds.rend(), [&](const auto &deed) { return deed->key == key; });
    if (last != m_deeds.rend() && (*last)->ending == ending)
        return nullptr;
    m_deeds.push_back(std::make_shared<Deed>(key, ending));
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
    m_deeds.insert(std::find_if(m_deeds.begin(), m_deeds.end(), [](const auto &other) { return !other->ending.isEmpty(); }), deed);
    goOn();
    co_await whileAlive(this, deed->turn.future());
    end(deed);
}

void OpenDocuments::askToClose(const QString &key) { perform(doAskToClose(key)); }

QCoro::Task<> OpenDocuments::doAskToClose(QString key)
{
    const auto deed = take(key, QStringLiteral("close"));
    if (!deed)
        co_return;
    const QPointer document = co_await reach(deed);
    if (document->key() != key) { // it has been paid
        end(deed);
        co_return;
    }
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
        end(deed);
        co_return;
    }
    const bool isPutAside = m_last == IsReplaced && document->stored();
    close(key);
    if (mayErase && reply.content.toBool())
        co_await documents.erase(key);
    else if (isPutAside)
        co_await documents.cancelInKitchens(key);
}

void OpenDocuments::pick(std::optional<QVariantMap> item, int scan)
{
    if (m_waiting)
        openNew(DocumentType::Sale);
    if (!m_current)
        return;
    m_deeds.push_back(std::make_shared<Deed>(m_current->key(), QString(), std::move(item), scan));
    goOn();
}

void OpenDocuments::expectItem(int scan) { pick({}, scan); }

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
    if (!m_deeds.empty())
        m_deeds.front()->turn.finish();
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
        const auto deed = m_deeds.front();
        const QString key = deed->key;
        const bool isDone = co_await whileAlive(this, ::add(document, *deed->item));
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
