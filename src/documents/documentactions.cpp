#include "documents/documentactions.h"
#include "base/outcome.h"
#include "catalogue/purchasepricing.h"
#include "data/readrecords.h"
#include "documents/voucherchecks.h"
#include "printing/printing.h"
#include "records/recordjson.h"
#include "session/navigation.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QMetaEnum>

DocumentsList &DocumentActions::list() { return *static_cast<DocumentsList *>(Session::instance()->lists().list("documents")); }

QStringList DocumentActions::offered(bool isConfirmed, bool isDeleted)
{
    QStringList names;
    const auto actions = QMetaEnum::fromType<DocumentsList::Action>();
    for (int i = 0; i < actions.keyCount(); ++i)
        if (list().can(DocumentsList::Action(actions.value(i)), isConfirmed, isDeleted))
            names.append(QString::fromLatin1(actions.key(i)));
    return names;
}

QCoro::Task<> DocumentActions::told(QCoro::Task<> action, const char *introduction)
{
    const QPointer stillSignedIn = &list();
    const Outcome<void> done = co_await outcomeOf(std::move(action));
    if (!done.error.isEmpty() && stillSignedIn)
        Messages::instance()->showErrorToast((introduction ? qtTrId(introduction) : QString()) + done.error);
}

static void demand(DocumentsList::Action action, bool isConfirmed, bool isDeleted, const DocumentsList &list)
{
    if (!list.can(action, isConfirmed, isDeleted))
        throw Failure(QStringLiteral("no permission"));
}

static void demand(DocumentsList::Action action, const Document &document, const DocumentsList &list)
{
    demand(action, document.submittedAt.isValid(), document.deletedAt.isValid(), list);
}

static void close(DocumentsList &list, const QString &key)
{
    list.opened()->close(key);
    list.till()->close(key);
}

/// A confirmed document is edited no more. What was bought may change costs and prices.
static void finish(DocumentsList &list, const Document &confirmed)
{
    close(list, confirmed.id);
    if (rulesOf(confirmed.type).changesCosts())
        offerItemPricing(confirmed);
}

static QFuture<bool> askFinalConfirmation()
{
    return Messages::instance()->ask({
        .text = qtTrId("Are you sure you want to confirm the invoice permanently?"),
        .icon = QStringLiteral("warning"),
        .title = qtTrId("Final Confirmation"),
        .detail = qtTrId("You will not be able to edit the invoice after confirming it!"),
        .answers = {Messages::yes(qtTrId("confirm")), Messages::no(qtTrId("cancel"))},
    });
}

QCoro::Task<Document> DocumentActions::load(QString id)
{
    const QFuture<QList<Document>> loading = DocumentsRepository(Session::instance()->worker()).load({id});
    const QList<Document> documents = co_await loading;
    if (documents.isEmpty())
        throw Failure(QString::fromLatin1(Document::notFoundText));
    co_return documents.first();
}

/// A bill that is open at the till is edited there, where its latest changes are.
static void edit(DocumentsList &list, const Document &document)
{
    const bool isAtTill = list.till()->find(document.id) && Session::instance()->navigation()->open(QStringLiteral("posPage"));
    (isAtTill ? list.till() : list.opened())->open(document);
}

QCoro::Task<> DocumentActions::doOpenNew(DocumentType type)
{
    const QPointer list = &DocumentActions::list();
    Session &session = *Session::instance();
    Document document = newDocument(type, Author(*session.user()), QDateTime::currentDateTime());
    if (rulesOf(type).party == DocumentParty::FundAccount) {
        const QFuture<std::optional<FundAccount>> reading = session.worker().readOnDatabaseWorker(
            [usual = session.settings().defaultFundAccount](DatabaseService &db) { return readById<FundAccount>(db, usual); });
        document.toFundAccount = (co_await reading).value_or(FundAccount());
    }
    if (list)
        list->opened()->open(document);
}

QCoro::Task<> DocumentActions::doOpen(QString id)
{
    const QPointer list = &DocumentActions::list();
    const Document document = co_await load(id);
    if (!list)
        co_return;
    if (list->can(DocumentsList::Edit, document.submittedAt.isValid(), document.deletedAt.isValid()))
        ::edit(*list, document);
    else
        Printing::of(*Session::instance()).preview(document);
}

QCoro::Task<> DocumentActions::doEdit(QString id)
{
    const QPointer list = &DocumentActions::list();
    const Document document = co_await load(id);
    if (!list)
        co_return;
    demand(DocumentsList::Edit, document, *list);
    ::edit(*list, document);
}

/// What a sale costs for those who may change neither prices nor discounts, whatever it was copied from.
static void takeCataloguePrices(Document &sale)
{
    sale.discount = {};
    for (Line &line : sale.lines) {
        line.discount = {};
        if (!line.item || !line.price)
            continue;
        const QList<ItemPrice> &prices = line.item->salePriceList;
        const auto same = std::find_if(prices.begin(), prices.end(), [&](const ItemPrice &price) {
            return price.price.id == line.price->price.id && !price.deletedAt.isValid();
        });
        line.price = same == prices.end() ? line.item->defaultSalePrice : *same;
    }
}

QCoro::Task<> DocumentActions::doCopy(QString id)
{
    const QPointer list = &DocumentActions::list();
    const Document document = co_await load(id);
    if (!list)
        co_return;
    Document copy = copyOf(document, QDateTime::currentDateTime());
    if (rulesOf(copy.type).isSaleOrReturn() && !Session::instance()->hasPermission(PermissionKey::canEditSalePrices))
        takeCataloguePrices(copy);
    list->opened()->open(copy);
}

QCoro::Task<> DocumentActions::doRemove(QString id)
{
    const QPointer list = &DocumentActions::list();
    demand(DocumentsList::Delete, false, false, *list);
    const QFuture<bool> asking = Messages::instance()->askForDeletion();
    const bool isSure = co_await asking;
    if (!isSure || !list)
        co_return;
    co_await list->setDeleted(id, true);
    if (list)
        close(*list, id);
}

QCoro::Task<> DocumentActions::doRestore(QString id)
{
    const QPointer list = &DocumentActions::list();
    co_await list->setDeleted(id, false);
    if (list)
        Messages::instance()->showSuccessToast(qtTrId("Document restored successfully"), Messages::Footer());
}

QCoro::Task<> DocumentActions::doErase(QString id)
{
    const QPointer list = &DocumentActions::list();
    demand(DocumentsList::Erase, false, true, *list);
    const QFuture<bool> asking = Messages::instance()->ask({
        .text = qtTrId("Are you sure you want to delete the selected documents forever?"),
        .icon = QStringLiteral("trash"),
        .detail = qtTrId("You will not be able to recover the document after deleting it"),
        .answers = {Messages::yes(), Messages::no(qtTrId("cancel"))},
    });
    const bool isSure = co_await asking;
    if (isSure && list)
        co_await list->erase(id);
}

QCoro::Task<> DocumentActions::doConfirm(QString id)
{
    const QPointer list = &DocumentActions::list();
    for (const OpenDocuments *page : {list->opened(), list->till()})
        if (OpenDocument *open = page->find(id)) { // as it was edited there
            co_await doConfirmOpen(open);
            co_return;
        }
    demand(DocumentsList::Confirm, false, false, *list);
    const QFuture<bool> asking = askFinalConfirmation();
    const bool isSure = co_await asking;
    if (!isSure || !list)
        co_return;
    const Document confirmed = co_await list->confirm(id);
    if (list)
        finish(*list, confirmed);
}

QCoro::Task<> DocumentActions::doPreview(QString id)
{
    const QPointer list = &DocumentActions::list();
    const Document document = co_await load(id);
    if (list)
        Printing::of(*Session::instance()).preview(document);
}

OpenDocument *DocumentActions::begin(const QString &type)
{
    Session &session = *Session::instance();
    return new OpenDocument(newDocument(enumFromStoredText<DocumentType>(type), Author(*session.user()), QDateTime::currentDateTime()),
                            session);
}

QVariantMap DocumentActions::recordOf(const OpenDocument *document) { return toJson(document->document()).toVariant().toMap(); }

void DocumentActions::previewOpen(OpenDocument *document) { Printing::of(*Session::instance()).preview(document->document()); }

void DocumentActions::printOpen(OpenDocument *document) { launch(doPrint(document->document())); }

QCoro::Task<> DocumentActions::doPrint(Document document)
{
    Printing &printing = Printing::of(*Session::instance());
    const std::optional<PrintStation> station = co_await printing.pickStation();
    if (station)
        co_await printing.printDocument(document, *station);
}

static Failure missing(const char *field)
{
    return Failure({Failure::key(QStringLiteral("Please complete required fields: ")), Failure::key(QString::fromLatin1(field))});
}

/// Vouchers need to know where the money goes, and their users what is odd about it.
static QCoro::Task<bool> isVoucherSound(Document voucher, bool isFinal)
{
    const DocumentRules &rules = rulesOf(voucher.type);
    if (!rules.isVoucher())
        co_return true;
    if (rules.party == DocumentParty::FundAccount && voucher.toFundAccount.id.isEmpty())
        throw missing("toFundAccount");
    if (std::any_of(voucher.payments.begin(), voucher.payments.end(),
                    [](const Payment &payment) { return payment.fundAccount.id.isEmpty(); }))
        throw missing("fund account"); // its money would be nowhere
    if (const bool takesMoney = rules.clientSign <= 0; isFinal && takesMoney) {
        const bool isThere = co_await checkFundBalances(voucher.payments);
        if (!isThere)
            co_return false;
    }
    co_return co_await askZeroPayments(voucher.payments);
}

/// Stores an open document as it stands in its editor, which takes no changes meanwhile.
static QCoro::Task<Document> store(QPointer<DocumentsList> list, QPointer<OpenDocument> open, Document document)
{
    open->setBusy(true);
    const Outcome<Document> stored = co_await outcomeOf(list->saveDocument(document, open->loaded()));
    if (open)
        open->setBusy(false);
    if (!stored.error.isEmpty())
        throw Failure({Failure::fixed(stored.error)});
    if (open)
        open->replace(stored.value);
    co_return stored.value;
}

/// What saving takes: a new document is added, a stored one edited.
static void demandSaving(const OpenDocument &open, const DocumentsList &list)
{
    if (open.stored() ? !list.can(DocumentsList::Edit, open.confirmed(), open.deleted()) : !list.canAdd())
        throw Failure(QStringLiteral("no permission"));
}

QCoro::Task<> DocumentActions::doSaveOpen(QPointer<OpenDocument> open)
{
    const QPointer list = &DocumentActions::list();
    if (!open->editable())
        co_return;
    demandSaving(*open, *list);
    const bool isSound = co_await isVoucherSound(open->document(), false);
    if (isSound && list && open && open->editable())
        co_await store(list.get(), open, open->document());
}

QCoro::Task<> DocumentActions::doConfirmOpen(QPointer<OpenDocument> open)
{
    const QPointer list = &DocumentActions::list();
    if (!open->editable())
        co_return;
    demandSaving(*open, *list);
    demand(DocumentsList::Confirm, false, false, *list);
    const bool isSound = co_await isVoucherSound(open->document(), true);
    if (!isSound || !list || !open)
        co_return;
    const QFuture<bool> asking = askFinalConfirmation();
    const bool isSure = co_await asking;
    if (!isSure || !list || !open || !open->editable())
        co_return;
    Document document = open->document();
    document.submittedAt = QDateTime::currentDateTime();
    document.by = Author(*Session::instance()->user());
    const Document confirmed = co_await store(list.get(), open, document);
    if (list)
        finish(*list, confirmed);
}
