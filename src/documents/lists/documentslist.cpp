#include "documents/lists/documentslist.h"
#include "base/translator.h"
#include "data/deleterecords.h"
#include "ledger/payments.h"
#include "printing/printing.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/messages.h"
#include "upkeep/prefs.h"

DocumentsList::DocumentsList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<DocumentSummaries>(), kind), m_session(session)
{
    connect(&m_till, &OpenDocuments::countChanged, this, [this] { keepDrafts(m_drafts); });
}

DocumentsList &DocumentsList::of(const Session &session)
{
    return dynamic_cast<DocumentsList &>(*session.lists().list(QStringLiteral("documents")));
}

OpenDocuments *DocumentsList::till()
{
    if (m_till.count() == 0) {
        m_till.openNew(DocumentType::Sale);
        perform(reopenDrafts());
    }
    return &m_till;
}

QString DocumentsList::draftsKey() const { return QStringLiteral("openBills ") + m_session.shopId(); }

QStringList DocumentsList::storedDrafts() const { return m_session.prefs().value(draftsKey()).toVariant().toStringList(); }

void DocumentsList::keepDrafts(QStringList ids)
{
    ids.removeIf([this](const QString &id) { return !m_till.holds(id); });
    if (std::exchange(m_drafts, ids) != ids)
        m_session.prefs().set(draftsKey(), Json::fromVariant(ids));
}

/// Those that are still drafts.
static QList<Document> readDrafts(DatabaseService &db, const QStringList &ids)
{
    QList<Document> drafts = readDocuments(db, ids);
    drafts.removeIf([](const Document &draft) { return draft.submittedAt.isValid() || draft.deletedAt.isValid(); });
    return drafts;
}

QCoro::Task<> DocumentsList::reopenDrafts()
{
    const QStringList ids = storedDrafts();
    if (ids.isEmpty())
        co_return;
    const QList<Document> drafts = co_await whileAlive(
        this, m_session.worker().readOnDatabaseWorker([ids](DatabaseService &db) { return readDrafts(db, ids); }, this));
    for (const Document &draft : drafts)
        m_till.add(draft);
    keepDrafts(m_drafts + ids);
}

bool DocumentsList::can(Action action, bool isConfirmed, bool isDeleted) const
{
    const bool isDraft = !isConfirmed && !isDeleted;
    switch (action) {
    case Edit: return isDraft && isAllowed(QStringLiteral("canEditDocuments"));
    case Confirm: return isDraft && isAllowed(QStringLiteral("canConfirmDocuments"));
    case Delete: return !isDeleted && canDelete();
    case Erase: return isDeleted && isAllowed(QStringLiteral("canDeletePermanently"));
    case Restore: return isDeleted;
    case Copy: return true;
    }
    return false;
}

bool DocumentsList::canStore(const Document &document, const std::optional<Document> &loaded, bool confirms) const
{
    const bool mayWrite = document.id.isEmpty() ? canAdd() : can(Edit, loaded.value_or(Document()));
    return m_till.holds(document.key) || (mayWrite && (!confirms || can(Confirm, false, false)));
}

bool DocumentsList::mayBeOwed(const Document &sale, const QList<Payment> &payments) const
{
    return m_session.settings().debtAllowed || !isOnCredit(sale, payments);
}

void DocumentsList::demandPaid(const Document &sale, const QList<Payment> &payments) const
{
    if (!mayBeOwed(sale, payments))
        throw Failure(QStringLiteral("no selling on credit"));
}

RowsQuery DocumentsList::query(const QVariantMap &where, const QString &searchText) const
{
    auto filter = fromJson<DocumentFilter>(Json::fromVariant(where));
    filter.searchText = searchText;
    return {documentWhere(filter), {"date", "rowid"}, true};
}

Author DocumentsList::user() const { return m_session.user() ? Author(*m_session.user()) : Author(); }

template <class Emission> void DocumentsList::tell(const QStringList &touched, Emission emission)
{
    m_touched = touched;
    emission();
    m_touched.reset();
}

void DocumentsList::tellStored(const Document &document, bool isNew, const QStringList &touched)
{
    for (OpenDocuments *open : {&m_till, &m_opened})
        open->merge(document);
    if (!isNew)
        return tell(touched, [&] { refresh({document.id}); });
    load();
    if (!document.submittedAt.isValid())
        keepDrafts(m_drafts + QStringList{document.id});
    tell(touched, [&] { emit added(document.id); });
}

/// Shows and names what was deleted before and is there again, because a document stands on it.
void DocumentsList::tellBroughtBack(const QStringList &names)
{
    if (names.isEmpty())
        return;
    for (const char *list : {"clients", "fundAccounts", "paymentMethods"})
        m_session.lists().list(QString::fromLatin1(list))->load();
    QStringList shown;
    for (const QString &name : names)
        shown.append(Translator::isolated(qtTrId(name.toUtf8().constData())));
    Messages::instance()->showInfoFlash(
        Translator::filled(qtTrId("brought back: {names}"), {{QStringLiteral("names"), shown.join(QStringLiteral(", "))}}),
        Messages::Action());
}

QCoro::Task<Document> DocumentsList::saveDocument(Document document, std::optional<Document> loaded)
{
    const bool confirms = document.submittedAt.isValid();
    demand(canStore(document, loaded, confirms));
    if (confirms && !(loaded && loaded->submittedAt.isValid()))
        demandPaid(document);
    const QPointer self = this;
    const auto [stored, touched, broughtBack] = co_await m_session.worker().runOnDatabaseWorker([document, loaded](DatabaseService &db) {
        QStringList broughtBack;
        const Document stored = ::saveDocument(db, document, loaded, &broughtBack);
        return std::tuple(stored, readTouched(db, {stored.id}), broughtBack);
    });
    if (self) {
        tellStored(stored, document.id.isEmpty(), touched);
        tellBroughtBack(broughtBack);
    }
    co_return stored;
}

QCoro::Task<PaidBill> DocumentsList::pay(Document bill, QList<Payment> payments, std::optional<Document> loaded)
{
    demand(canStore(bill, loaded, true));
    demandPaid(bill, payments);
    const QPointer self = this;
    const auto [paid, touched] = co_await m_session.worker().runOnDatabaseWorker([=, by = user()](DatabaseService &db) {
        const PaidBill paid = payBill(db, bill, payments, by, loaded);
        return std::pair(paid, readTouched(db, {paid.bill.id, paid.voucher ? paid.voucher->id : QString()}));
    });
    if (self) {
        if (paid.voucher)
            tellStored(*paid.voucher, true, touched);
        tellStored(paid.bill, bill.id.isEmpty(), touched);
        tellBroughtBack(paid.broughtBack);
    }
    co_return paid;
}

QStringList DocumentsList::openAmong(const QStringList &ids) const
{
    QStringList titles;
    for (const QString &id : ids)
        for (const OpenDocuments *open : {&m_till, &m_opened})
            if (const OpenDocument *document = open->find(id))
                titles.append(Translator::isolated(document->displayTitle()));
    return titles;
}

QString DocumentsList::losses() const
{
    const QStringList names = m_till.unsaved() + m_opened.unsaved();
    return names.isEmpty()
               ? QString()
               : Translator::filled(qtTrId("not saved yet: {names}"), {{QStringLiteral("names"), names.join(QStringLiteral(", "))}});
}

void DocumentsList::close(const QString &key)
{
    m_opened.close(key);
    m_till.close(key);
}

/// Shows documents that were deleted or restored, and with them those that are paid or not paid by that.
void DocumentsList::tellMarked(const Marked &marked)
{
    QStringList shown = marked.ids + marked.tied;
    shown.removeDuplicates();
    tell(marked.touched, [&] { refresh(shown); });
}

QCoro::Task<> DocumentsList::markDeleted(QStringList ids, std::function<void(DatabaseService &)> others)
{
    demand(ids.isEmpty() || canDelete());
    QStringList atTill = storedDrafts(); // which takes them back from the kitchens when it closes them
    atTill.removeIf([&](const QString &id) { return !ids.contains(id); });
    const auto [marked, orders] = co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([=](DatabaseService &db) {
        const QList<Document> orders = readDrafts(db, atTill);
        ::markDeleted(db, ids);
        const Marked marked{ids, readTied(db, ids), readTouched(db, ids)};
        if (others)
            others(db);
        return std::pair(marked, orders);
    }));
    for (const Document &order : orders)
        Printing::of(m_session).cancelInKitchens(order);
    for (const QString &id : ids)
        close(id);
    if (!ids.isEmpty())
        tellMarked(marked);
}

void DocumentsList::remove(const QStringList &ids) { perform(markDeleted(ids)); }

QCoro::Task<> DocumentsList::restore(QString id)
{
    const auto [marked, broughtBack] = co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([id](DatabaseService &db) {
        const auto [ids, broughtBack] = restoreDocument(db, id);
        return std::pair(Marked{ids, readTied(db, ids), readTouched(db, ids)}, broughtBack);
    }));
    tellMarked(marked);
    tellBroughtBack(broughtBack);
}

QCoro::Task<> DocumentsList::erase(QString id, QStringList others)
{
    demand(can(Erase, false, true));
    const Marked gone = co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([id, others](DatabaseService &db) {
        const QStringList ids = readDeletedWith(db, id) + others;
        const Marked gone{ids, {}, readTouched(db, ids)};
        for (const QString &one : ids)
            deleteRecord<Document>(db, one);
        return gone;
    }));
    for (const QString &one : gone.ids) {
        close(one);
        take(one);
    }
    tell(gone.touched, [&] {
        for (const QString &one : gone.ids)
            emit removed(one);
    });
}

void DocumentsList::handToTill(const Document &bill)
{
    m_opened.close(bill.key);
    till()->open(bill);
    if (!bill.id.isEmpty())
        keepDrafts(m_drafts + QStringList{bill.id});
}
