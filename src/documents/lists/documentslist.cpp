#include "documents/lists/documentslist.h"
#include "base/translator.h"
#include "data/deleterecords.h"
#include "ledger/payments.h"
#include "printing/printing.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "upkeep/prefs.h"

DocumentsList::DocumentsList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<DocumentSummaries>(), kind), m_session(session)
{}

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

// Preferences of each shop with ids: of the stored bills that lie open at the till, and of those among them that were handed over to it.
static const QString openBills = QStringLiteral("openBills "), handedBills = QStringLiteral("handedBills ");

QStringList DocumentsList::kept(const QString &list) const
{
    return m_session.prefs().value(list + m_session.shopId()).toVariant().toStringList();
}

void DocumentsList::keep(const QString &list, const QStringList &ids)
{
    m_session.prefs().set(list + m_session.shopId(), Json::fromVariant(ids));
}

void DocumentsList::forgetClosed()
{
    for (const QString &list : {openBills, handedBills}) {
        QStringList ids = kept(list);
        if (ids.removeIf([this](const QString &id) { return !m_till.holds(id); }) > 0)
            keep(list, ids);
    }
}

bool DocumentsList::isAtTill(const QString &id) const { return m_till.holds(id) || kept(openBills).contains(id); }

bool DocumentsList::isOnlyToPay(const Document &draft) const { return kept(handedBills).contains(draft.id) && !can(Edit, draft); }

/// Those that are still drafts.
static QList<Document> readDrafts(DatabaseService &db, const QStringList &ids)
{
    QList<Document> drafts = readDocuments(db, ids);
    drafts.removeIf([](const Document &draft) { return draft.submittedAt.isValid() || draft.deletedAt.isValid(); });
    return drafts;
}

QCoro::Task<> DocumentsList::reopenDrafts()
{
    const QList<Document> drafts = co_await whileAlive(
        this, m_session.worker().readOnDatabaseWorker([ids = kept(openBills)](DatabaseService &db) { return readDrafts(db, ids); }, this));
    for (const Document &draft : drafts)
        m_till.add(draft);
    connect(&m_till, &OpenDocuments::countChanged, this, &DocumentsList::forgetClosed);
    forgetClosed();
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

/// Whether nothing differs from a draft but what its confirmation says of it, which may give it the number and the moment of the document
/// that it replaces.
static bool isAsDrafted(Document confirmed, const Document &draft)
{
    confirmed.by = draft.by;
    confirmed.submittedAt = draft.submittedAt;
    if (draft.externalNumber.isEmpty())
        confirmed.externalNumber.clear();
    if (!draft.client)
        confirmed.client = {};
    if (!draft.inventoryDate.isValid())
        confirmed.inventoryDate = {};
    return confirmed == draft;
}

bool DocumentsList::canStore(const Document &document, const std::optional<Document> &loaded, bool confirms) const
{
    const Document before = loaded.value_or(Document());
    if (m_till.holds(document.key))
        return !isOnlyToPay(before) || isAsDrafted(document, before);
    const bool mayWrite = document.id.isEmpty() ? canAdd() : can(Edit, before) || (confirms && isAsDrafted(document, before));
    return mayWrite && (!confirms || can(Confirm, before));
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

Waiter DocumentsList::waiter() const
{
    const Settings &settings = m_session.settings();
    return {settings.enableKitchenConfirm, user(), settings.defaultPrintStation};
}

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
    tell(touched, [&] { emit added({document.id}); });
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
        shown.append(qtTrId(name.toUtf8().constData()));
    Messages::instance()->showInfoFlash(Translator::filled(qtTrId("brought back: {names}"), {{QStringLiteral("names"), shown}}));
}

/// Prints what a task has told the kitchens. Where it doesn't come to that, the next start does it.
static void print(Session &session, Waiter::Answer answer)
{
    if (answer == Waiter::HasTickets)
        launch(Printing::of(session).printKitchenTickets());
}

DocumentsList::Marked DocumentsList::replace(DatabaseService &db, const QStringList &ids, const QString &successor, bool mayDelete)
{
    if (ids.isEmpty()) // as in nearly every sale
        return {};
    static constexpr char stillThere[] = "SELECT 1 FROM Documents WHERE id IN (SELECT value FROM json_each(?)) AND deletedAt IS NULL";
    demand(mayDelete || !db.selectWithArguments(stillThere, ids).next());
    replaceDocuments(db, ids, successor);
    Waiter::passOn(db, ids, successor);
    return {ids, readTied(db, ids), readTouched(db, ids)};
}

QCoro::Task<Document> DocumentsList::doSave(Document document, std::optional<Document> loaded, bool isOrdered, QStringList replaced)
{
    const bool confirms = document.submittedAt.isValid();
    demand(canStore(document, loaded, confirms));
    if (confirms && !(loaded && loaded->submittedAt.isValid()))
        demandPaid(document);
    if (document.id.isEmpty() && !confirms && m_till.holds(document.key))
        keep(openBills, kept(openBills) + QStringList{document.key}); // before it is stored: the power may fail behind that
    const QPointer self = this;
    const QPointer session = &m_session;
    const auto [stored, touched, broughtBack, gone, answer] =
        co_await m_session.worker().runOnDatabaseWorker([=, waiter = waiter(), mayDelete = canDelete()](DatabaseService &db) {
            QStringList broughtBack;
            const Document stored = ::saveDocument(db, document, loaded, &broughtBack);
            const Marked gone = replace(db, replaced, stored.id, mayDelete);
            const Waiter::Answer answer = isOrdered ? waiter.order(db, stored) : waiter.follow(db, {stored.id});
            return std::tuple(stored, readTouched(db, {stored.id}), broughtBack, gone, answer);
        });
    if (self) {
        tellStored(stored, document.id.isEmpty(), touched);
        tellBroughtBack(broughtBack);
        closeMarked(gone);
    }
    const bool isSaid = loaded && kitchenChanges(loaded->lines, stored.lines).isEmpty(); // when it was sent before
    if (session && isOrdered) // also where nothing is new: what waits is tried again
        launch(Printing::of(*session).printKitchenTickets(answer == Waiter::NobodyTakesIt && !isSaid));
    else if (session)
        print(*session, answer);
    co_return stored;
}

QCoro::Task<Document> DocumentsList::saveDocument(Document document, std::optional<Document> loaded, QStringList replaced)
{
    return doSave(document, loaded, false, replaced);
}

QCoro::Task<Document> DocumentsList::sendToKitchens(Document order, std::optional<Document> loaded)
{
    return doSave(order, loaded, true, {});
}

QCoro::Task<> DocumentsList::cancelInKitchens(QString id)
{
    print(m_session, co_await whileAlive(this, m_session.worker().runOnDatabaseWorker(
                                                   [id, waiter = waiter()](DatabaseService &db) { return waiter.cancel(db, {id}); })));
}

QCoro::Task<PaidBill> DocumentsList::pay(Document bill, QList<Payment> payments, std::optional<Document> loaded, QStringList replaced)
{
    demand(canStore(bill, loaded, true));
    demandPaid(bill, payments);
    const QPointer self = this;
    const QPointer session = &m_session;
    const auto [paid, touched, gone, answer] =
        co_await m_session.worker().runOnDatabaseWorker([=, waiter = waiter(), mayDelete = canDelete()](DatabaseService &db) {
            const PaidBill paid = payBill(db, bill, payments, waiter.user, loaded);
            const Marked gone = replace(db, replaced, paid.bill.id, mayDelete);
            return std::tuple(paid, readTouched(db, {paid.bill.id, paid.voucher ? paid.voucher->id : QString()}), gone,
                              waiter.order(db, paid.bill));
        });
    if (self) {
        if (paid.voucher)
            tellStored(*paid.voucher, true, touched);
        tellStored(paid.bill, bill.id.isEmpty(), touched);
        tellBroughtBack(paid.broughtBack);
        closeMarked(gone);
    }
    if (session)
        print(*session, answer);
    co_return paid;
}

QStringList DocumentsList::openAmong(const QStringList &ids) const
{
    QStringList titles;
    for (const QString &id : ids)
        for (const OpenDocuments *open : {&m_till, &m_opened})
            if (const OpenDocument *document = open->find(id))
                titles.append(document->displayTitle());
    return titles;
}

QString DocumentsList::losses() const
{
    const QStringList names = m_till.unsaved() + m_opened.unsaved();
    return names.isEmpty() ? QString() : Translator::filled(qtTrId("not saved yet: {names}"), {{QStringLiteral("names"), names}});
}

QFuture<void> DocumentsList::stored() const
{
    return m_till.isStoring() || m_opened.isStoring() ? m_session.worker().sendWorkerTask([](DatabaseService *) {}) // comes behind it
                                                      : QtFuture::makeReadyFuture();
}

QCoro::Task<> DocumentsList::doLeave(QJSValue go)
{
    const int question = ++m_leaveQuestions;
    co_await whileAlive(this, stored());
    if (question == m_leaveQuestions) // else he has pressed again meanwhile
        Forms::instance()->leave(go, losses());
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
    DatabaseWorker &worker = m_session.worker();
    const QFuture<Marked> reading = worker.readOnDatabaseWorker([ids](DatabaseService &db) { // there may be thousands, and sales go on
        return Marked{ids, readTied(db, ids), readTouched(db, ids)};
    });
    const Waiter::Answer answer = co_await whileAlive(this, worker.runOnDatabaseWorker([=, waiter = waiter()](DatabaseService &db) {
        ::markDeleted(db, ids);
        if (others)
            others(db);
        return waiter.follow(db, ids);
    }));
    print(m_session, answer);
    closeMarked(co_await whileAlive(this, reading));
}

void DocumentsList::closeMarked(const Marked &marked)
{
    for (const QString &id : marked.ids)
        close(id);
    if (!marked.ids.isEmpty())
        tellMarked(marked);
}

void DocumentsList::remove(const QStringList &ids) { perform(markDeleted(ids)); }

QCoro::Task<QStringList> DocumentsList::restore(QString id)
{
    const auto [marked, broughtBack, answer] =
        co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([id, waiter = waiter()](DatabaseService &db) {
            const QStringList before = readTouched(db, readTied(db, {id})); // its payment may have named another client
            const auto [ids, broughtBack] = restoreDocument(db, id);
            return std::tuple(Marked{ids, readTied(db, ids), before + readTouched(db, ids)}, broughtBack, waiter.follow(db, ids));
        }));
    print(m_session, answer);
    tellMarked(marked);
    tellBroughtBack(broughtBack);
    co_return marked.ids;
}

QCoro::Task<> DocumentsList::erase(QString id, QStringList others)
{
    demand(can(Erase, false, true));
    const auto [gone, answer] =
        co_await whileAlive(this, m_session.worker().runOnDatabaseWorker([=, waiter = waiter()](DatabaseService &db) {
            const QStringList ids = readDeletedWith(db, id) + others;
            const Marked gone{ids, {}, readTouched(db, ids)};
            const Waiter::Answer answer = waiter.cancel(db, ids);
            for (const QString &one : ids)
                deleteRecord<Document>(db, one);
            return std::pair(gone, answer);
        }));
    print(m_session, answer);
    for (const QString &one : gone.ids)
        close(one);
    take(gone.ids);
    tell(gone.touched, [&] { emit removed(gone.ids); });
}

void DocumentsList::handToTill(const Document &bill)
{
    m_opened.close(bill.key);
    OpenDocuments *bills = till();
    keep(handedBills, kept(handedBills) + QStringList{bill.key}); // by which it will be stored
    if (!bill.id.isEmpty())
        keep(openBills, kept(openBills) + QStringList{bill.id});
    bills->add(bill); // at once: whatever closes or opens another one would forget it
    bills->open(bill);
}
