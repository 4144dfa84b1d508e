#include "documents/lists/documentactions.h"
#include "base/translator.h"
#include "catalogue/prices/purchasepricing.h"
#include "data/readrecords.h"
#include "documents/bills/confirming.h"
#include "ledger/balances.h"
#include "ledger/shifts.h"
#include "printing/printing.h"
#include "records/recordjson.h"
#include "session/navigation.h"
#include "session/session.h"
#include <QMetaEnum>

static DocumentsList &documents() { return DocumentsList::of(*Session::instance()); }

QStringList DocumentActions::offered(bool isConfirmed, bool isDeleted)
{
    QStringList names;
    const auto actions = QMetaEnum::fromType<DocumentsList::Action>();
    for (int i = 0; i < actions.keyCount(); ++i)
        if (documents().can(DocumentsList::Action(actions.value(i)), isConfirmed, isDeleted))
            names.append(QString::fromLatin1(actions.key(i)));
    return names;
}

static void demand(bool isAllowed)
{
    if (!isAllowed)
        throw Failure(QStringLiteral("no permission"));
}

/// Asks the database, and ends with its flow when the user leaves.
template <class Question> static auto read(Question question)
{
    return whileAlive(&documents(), Session::instance()->worker().readOnDatabaseWorker(question));
}

static QCoro::Task<QList<Document>> load(QStringList ids)
{
    co_return co_await read([ids](DatabaseService &db) { return readDocuments(db, ids); });
}

static QCoro::Task<Document> load(QString id)
{
    const QList<Document> found = co_await load(QStringList{id});
    if (found.isEmpty())
        throw Failure(QString::fromLatin1(Document::notFoundText));
    co_return found.first();
}

/// A bill that waits at the till goes on there, where its latest changes are.
static bool openAtTill(DocumentsList &list, const Document &document)
{
    const bool isThere = list.isAtTill(document.id) && Session::instance()->navigation()->open(QStringLiteral("posPage"));
    if (isThere)
        list.till()->open(document);
    return isThere;
}

static void openToEdit(DocumentsList &list, const Document &document)
{
    if (!openAtTill(list, document))
        list.opened()->open(document);
}

QCoro::Task<> DocumentActions::doOpenNew(DocumentType type)
{
    DocumentsList &list = documents();
    Session &session = *Session::instance();
    Document document = newDocument(type, Author(*session.user()), QDateTime::currentDateTime());
    if (rulesOf(type).party == DocumentParty::FundAccount) {
        const QFuture<FundAccount> finding = session.worker().readOnDatabaseWorker(
            [till = session.settings().defaultFundAccount](DatabaseService &db) { return readTransferGoal(db, till); });
        document.toFundAccount = co_await whileAlive(&list, finding);
    }
    list.opened()->open(document);
}

QCoro::Task<> DocumentActions::doOpen(QString id)
{
    const Document document = co_await load(id);
    if (documents().can(DocumentsList::Edit, document))
        openToEdit(documents(), document);
    else
        Printing::of(*Session::instance()).preview(document);
}

QCoro::Task<> DocumentActions::doEdit(QString id)
{
    const Document document = co_await load(id);
    demand(documents().can(DocumentsList::Edit, document));
    openToEdit(documents(), document);
}

/// What a sale costs for those who may choose neither prices nor discounts, whatever it was copied from.
static void takeCataloguePrices(Document &sale)
{
    sale.discount = {};
    for (Line &line : sale.lines) {
        line.discount = {};
        if (line.item && line.price)
            line.price = line.item->defaultSalePrice;
    }
}

QCoro::Task<> DocumentActions::doCopy(QString id)
{
    const Document document = co_await load(id);
    Document copy = copyOf(document, QDateTime::currentDateTime());
    if (rulesOf(copy.type).isSaleOrReturn() && !Session::instance()->hasPermission(PermissionKey::canEditSalePrices))
        takeCataloguePrices(copy);
    documents().opened()->open(copy);
}

/// Says what is to be said where documents lie in a closed shift; else nothing.
static QCoro::Task<QString> closedShiftOf(QStringList ids)
{
    const bool isInClosedShift = co_await read([ids](DatabaseService &db) { return ::isInClosedShift(db, ids); });
    co_return isInClosedShift ? qtTrId("figures of a closed shift will change") : QString();
}

/// Below each other, without those that say nothing.
static QString linesOf(QStringList texts)
{
    texts.removeAll({});
    return texts.join(u'\n');
}

static QString naming(const QString &text, const QStringList &names)
{
    return names.isEmpty() ? QString() : Translator::filled(text, {{QStringLiteral("names"), names}});
}
static QString naming(const QString &text, const Document &document)
{
    return Translator::filled(text, {{QStringLiteral("document"), documentLabel(document.type, document.number)}});
}

static QString namingCopy(const QList<Document> &copies)
{
    return copies.isEmpty() ? QString() : naming(qtTrId("its copy {document} counts, too"), copies.first());
}

/// Whether the first answer was given. The third one, if there is one, gives up what it was asked for.
static QCoro::Task<bool> askOrGiveUp(Messages::Question question)
{
    const Messages::Reply reply = co_await Messages::instance()->choose(question);
    if (reply.answer > 1)
        throw GivenUp();
    co_return reply.answer == 0;
}

/// Whether payments go with the bills that they have paid, or bills with their payment. Who closes the question gives up the whole.
static QCoro::Task<bool> askAboutLeftovers(QStringList leftovers)
{
    const Document document = co_await load(leftovers.first());
    const bool isBill = !rulesOf(document.type).isVoucher();
    const Messages::Question question{
        .text = isBill ? qtTrId("delete its bill too?") : qtTrId("delete its payment too?"),
        .icon = QStringLiteral("files"),
        .title = leftovers.size() == 1 ? documentTitle(document) : QString(),
        .detail = linesOf({isBill            ? qtTrId("a bill that nobody owes would stay")
                           : document.client ? qtTrId("money would stay on the client's account")
                                             : qtTrId("money without a bill would stay"),
                           co_await closedShiftOf(leftovers)}),
        .answers = Messages::yesNoOrCancel(),
    };
    co_return co_await whileAlive(&documents(), askOrGiveUp(question));
}

static QCoro::Task<QStringList> leftoversOf(QStringList ids)
{
    co_return co_await read([ids](DatabaseService &db) { return readLeftovers(db, ids); });
}

/// Whether documents are to go. The question says what that changes.
static QCoro::Task<bool> agreeToDelete(QStringList ids, Messages::Question question)
{
    DocumentsList &list = documents();
    if (ids.isEmpty() || !list.canDelete())
        co_return false;
    const QStringList expenses = co_await read([ids](DatabaseService &db) { return readPaidExpenses(db, ids); });
    question.detail = linesOf({question.detail, co_await closedShiftOf(ids), naming(qtTrId("expense that it pays: {names}"), expenses),
                               naming(qtTrId("open and would close: {names}"), list.openAmong(ids))});
    co_return co_await whileAlive(&list, askOrGiveUp(question));
}

QCoro::Task<QStringList> DocumentActions::askToDelete(QStringList ids, Messages::Question question)
{
    if (!co_await agreeToDelete(ids, question))
        co_return QStringList();
    const QStringList leftovers = co_await leftoversOf(ids);
    if (!leftovers.isEmpty() && co_await askAboutLeftovers(leftovers))
        ids += leftovers;
    co_return ids;
}

QCoro::Task<> DocumentActions::markDeleted(QStringList ids, std::function<void(DatabaseService &)> others)
{
    co_await documents().markDeleted(ids, others);
    offerItemPricing(ids);
}

QCoro::Task<> DocumentActions::doRemove(QString id)
{
    demand(documents().can(DocumentsList::Delete, false, false));
    const Document document = co_await load(id);
    co_await markDeleted(co_await askToDelete({id}, Messages::deletionOf(documentTitle(document))));
}

QCoro::Task<> DocumentActions::doRestore(QString id)
{
    const Document document = co_await load(id);
    const auto [ids, copies] =
        co_await read([document](DatabaseService &db) { return std::pair(readDeletedWith(db, document.id), readCopies(db, document)); });
    Messages::Question question{.text = qtTrId("restore it all the same?"),
                                .icon = QStringLiteral("warning"),
                                .title = documentTitle(document),
                                .detail = linesOf({namingCopy(copies), co_await closedShiftOf(ids)})};
    question.answers.first().enter = copies.isEmpty();
    if (!question.detail.isEmpty() && !co_await whileAlive(&documents(), Messages::instance()->ask(question)))
        co_return;
    const QStringList back = co_await documents().restore(id);
    Messages::instance()->showSuccessToast(qtTrId("Document restored successfully"));
    offerItemPricing(back);
}

QCoro::Task<> DocumentActions::doErase(QString id)
{
    DocumentsList &list = documents();
    demand(list.can(DocumentsList::Erase, false, true));
    const Document document = co_await load(id);
    const Messages::Question question{
        .text = qtTrId("Are you sure you want to delete the selected documents forever?"),
        .icon = QStringLiteral("trash"),
        .title = documentTitle(document),
        .detail = qtTrId("You will not be able to recover the document after deleting it"),
        .answers = {Messages::yes(), Messages::no(qtTrId("cancel"))},
    };
    if (!co_await whileAlive(&list, Messages::instance()->ask(question)))
        co_return;
    QStringList leftovers = co_await leftoversOf({id}); // it may have been deleted without its payment
    if (!leftovers.isEmpty() && !(list.canDelete() && co_await askAboutLeftovers(leftovers)))
        leftovers.clear();
    co_await list.erase(id, leftovers);
}

QCoro::Task<> DocumentActions::doPreview(QString id)
{
    const Document document = co_await load(id);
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

void DocumentActions::printOpen(OpenDocument *document) { perform(doPrint(document->document())); }

QCoro::Task<> DocumentActions::doPrint(Document document)
{
    Printing &printing = Printing::of(*Session::instance());
    const std::optional<PrintStation> station = co_await whileAlive(&documents(), printing.pickStation());
    if (station)
        co_await printing.printDocument(document, *station);
}

/// Stores an open document as it stands in its editor, which takes no changes meanwhile.
static QCoro::Task<Document> store(QPointer<OpenDocument> open, Document document, QStringList replaced = {})
{
    open->setBusy(true);
    const auto release = qScopeGuard([open] {
        if (open)
            open->setBusy(false);
    });
    const Document stored = co_await documents().saveDocument(document, open->loaded(), replaced);
    if (open)
        open->replace(stored);
    co_return stored;
}

/// Waits for the items and quantities that its user has picked and pressed before: they would come too late.
static QCoro::Task<> settle(QPointer<OpenDocument> open)
{
    co_await whileAlive(open, documents().opened()->settle());
    co_await whileAlive(open, open->lastTurn());
}

QCoro::Task<> DocumentActions::doSaveOpen(QPointer<OpenDocument> open)
{
    co_await settle(open);
    if (!open->editable())
        co_return;
    demand(documents().canStore(open->document(), open->loaded(), false));
    const bool isSound = co_await whileAlive(open, isVoucherSound(open->document(), false));
    if (!isSound || !open->editable())
        co_return;
    co_await store(open, open->document());
    Messages::instance()->showInfoFlash(qtTrId("saved as a draft"));
}

/// A bill is settled as it was where nobody has to be asked.
enum class Settlement { AsItWas, AtTill, OnAccount };

/// How a sale is settled that names nobody who could owe it.
static QCoro::Task<Settlement> askForSettlement(Document document)
{
    const bool mayBeOwed = documents().mayBeOwed(document);
    if (!rulesOf(document.type).isSaleOrReturn() || (mayBeOwed && !needsClient(document)) ||
        !Session::instance()->navigation()->canOpen(QStringLiteral("posPage")))
        co_return Settlement::AsItWas;
    demandConfirmable(document);
    Messages::Question question;
    question.text = qtTrId("how is this bill settled?");
    question.icon = QStringLiteral("cash-register");
    question.title = documentTitle(document);
    question.answers = {
        {.text = qtTrId("at the till"), .icon = QStringLiteral("cash-register"), .colour = QStringLiteral("good"), .enter = true},
        {.text = qtTrId("on a client's account"), .icon = QStringLiteral("user"), .colour = QStringLiteral("primary")},
        {.text = qtTrId("cancel"), .harmless = true}};
    if (!mayBeOwed)
        question.answers.removeAt(1);
    const Messages::Reply reply = co_await whileAlive(&documents(), Messages::instance()->choose(question));
    if (reply.answer == question.answers.size() - 1)
        throw GivenUp();
    co_return reply.answer == 0 ? Settlement::AtTill : Settlement::OnAccount;
}

/// Whether a copy stands for an original that was deleted before. Nothing depends on that where it was money that has paid neither a bill
/// nor an expense. Who has confirmed another copy of it is told, and Enter doesn't count both.
static QCoro::Task<bool> askToSucceed(Document original, QStringList inShifts, QString detail)
{
    const auto [expenses, paysBills, copies] = co_await read([original](DatabaseService &db) {
        return std::tuple(readPaidExpenses(db, {original.id}), !readBillsPaidBy(db, {original.id}).isEmpty(), readCopies(db, original));
    });
    if (expenses.isEmpty() && !paysBills && copies.isEmpty() && rulesOf(original.type).isVoucher())
        co_return false;
    Messages::Question question{.text = naming(qtTrId("is it instead of the deleted {document}?"), original),
                                .icon = QStringLiteral("files"),
                                .detail = linesOf({namingCopy(copies), naming(qtTrId("expense that it pays: {names}"), expenses), detail,
                                                   co_await closedShiftOf(inShifts)}),
                                .answers = Messages::yesNoOrCancel()};
    question.answers.first().enter = copies.isEmpty();
    co_return co_await askOrGiveUp(question);
}

QCoro::Task<DocumentActions::Successor> DocumentActions::askToReplace(QPointer<OpenDocument> copy, bool isSettledAnew)
{
    Successor successor{copy->document()};
    Document &document = successor.document;
    if (document.original.isEmpty()) // as in nearly every sale
        co_return successor;
    const std::optional<Document> found =
        co_await whileAlive(copy, read([id = document.original](DatabaseService &db) { return readById<Document>(db, id); }));
    if (!found)
        co_return successor;
    const Document &original = *found;
    const QStringList payments = rulesOf(original.type).isBill() ? co_await whileAlive(copy, leftoversOf({original.id})) : QStringList();
    const QStringList going = isSettledAnew && documents().canDelete() ? payments : QStringList();
    QString ofPayments;
    if (!going.isEmpty() || (!payments.isEmpty() && !isSettledAnew)) {
        const QList<Document> vouchers = co_await whileAlive(copy, load(payments));
        const double paid = sumOfAmounts(vouchers, [](const Document &voucher) { return figuresOf(voucher).total; });
        ofPayments = Translator::filled(isSettledAnew ? qtTrId("what has paid it is deleted") : qtTrId("what has paid it pays the copy"),
                                        {{QStringLiteral("paid"), amountText(paid)}});
    }
    const QString detail = linesOf({ofPayments, countingDay(document, original)});
    bool isReplaced = false;
    if (original.deletedAt.isValid()) {
        const bool comesBack = document.date == original.date; // into its shift: that day was picked before it was deleted
        isReplaced = co_await whileAlive(copy, askToSucceed(original, comesBack ? QStringList{original.id} + going : going, detail));
    } else {
        const Messages::Question question{
            .text = naming(qtTrId("does it replace {document}?"), original),
            .icon = QStringLiteral("files"),
            .detail = detail,
            .answers = {{.text = qtTrId("replace the original"), .icon = QStringLiteral("trash"), .colour = QStringLiteral("bad")},
                        {.text = qtTrId("both count"), .icon = QStringLiteral("files"), .colour = QStringLiteral("primary")},
                        {.text = qtTrId("cancel"), .harmless = true}}};
        isReplaced = co_await whileAlive(copy, agreeToDelete(QStringList{original.id} + going, question));
    }
    if (!isReplaced)
        co_return successor;
    successor.replaced = QStringList{original.id} + going;
    if (document.externalNumber.isEmpty())
        document.externalNumber = original.externalNumber;
    if (!document.inventoryDate.isValid())
        document.inventoryDate = original.inventoryDate;
    co_return successor;
}

/// The same for a voucher that corrects another one. It has no choice, but the figures of a closed shift don't change unseen.
static QCoro::Task<DocumentActions::Successor> askToCorrect(QPointer<OpenDocument> open)
{
    const DocumentActions::Successor successor{open->document(), {open->corrected()}};
    const Messages::Question question{.text = qtTrId("Are you sure you want to continue?"),
                                      .icon = QStringLiteral("warning"),
                                      .detail = co_await closedShiftOf(successor.replaced)};
    if (!question.detail.isEmpty() && !co_await Messages::instance()->ask(question))
        throw GivenUp();
    co_return successor;
}

QCoro::Task<> DocumentActions::doConfirmOpen(QPointer<OpenDocument> open)
{
    co_await settle(open);
    if (!open->editable())
        co_return;
    demand(documents().canStore(open->document(), open->loaded(), true));
    const Settlement settlement = co_await whileAlive(open, askForSettlement(open->document()));
    if (!open->editable())
        co_return;
    if (settlement == Settlement::AtTill) {
        Document bill = open->document();
        if (open->stored() && open->changed())
            bill = co_await store(open, bill); // with what was changed in the draft
        documents().handToTill(bill);
        Session::instance()->navigation()->open(QStringLiteral("posPage"));
        co_return;
    }
    const Successor successor = co_await whileAlive(
        open, open->corrected().isEmpty() ? askToReplace(open, settlement == Settlement::OnAccount) : askToCorrect(open));
    const std::optional<Document> agreed = co_await whileAlive(open, askToConfirm(successor.document, successor.replaced));
    if (!agreed || !open->editable())
        co_return;
    const Document confirmed = co_await store(open, *agreed, successor.replaced);
    documents().close(confirmed.id); // it is edited no more
    offerItemPricing(QStringList{confirmed.id} + successor.replaced);
}

QCoro::Task<> DocumentActions::doConfirm(QString id)
{
    DocumentsList &list = documents();
    if (OpenDocument *open = list.opened()->find(id)) { // as it was edited there
        co_await doConfirmOpen(open);
        co_return;
    }
    demand(list.can(DocumentsList::Confirm, false, false));
    const Document document = co_await load(id);
    if (openAtTill(list, document))
        co_return;
    const QPointer unseen = new OpenDocument(document, *Session::instance(), &list);
    const auto forget = qScopeGuard([unseen] {
        if (unseen)
            unseen->deleteLater();
    });
    co_await doConfirmOpen(unseen);
}
