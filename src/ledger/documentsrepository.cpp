#include "ledger/documentsrepository.h"
#include "data/carriedsums.h"
#include "data/writerecords.h"
#include "ledger/ledgersql.h"
#include "ledger/shifts.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"

/// The catalogue's items of lines, each read once. A draft takes their costs of today.
static void addItems(DatabaseService &db, QList<Document> &documents)
{
    QSet<QString> ids;
    for (const Document &document : std::as_const(documents))
        for (const Line &line : document.lines)
            ids.insert(line.itemId);
    QHash<QString, Maybe<Item>> items;
    for (const Item &item : readByIds<Item>(db, ids.values()))
        items.insert(item.id, item);
    for (Document &document : documents)
        for (Line &line : document.lines) {
            line.item = items.value(line.itemId);
            if (!line.item)
                continue;
            if (line.name.isEmpty())
                line.name = line.item->name;
            if (!document.submittedAt.isValid())
                line.costPrice = line.item->costPrice;
        }
}

/// What a bill that counts was paid by a voucher that no longer does, it wasn't.
static void dropUndonePayments(DatabaseService &db, QList<Document> &documents)
{
    QStringList paid;
    for (const Document &document : std::as_const(documents))
        if (!document.paymentDetails.isEmpty() && !document.deletedAt.isValid())
            paid.append(document.id);
    if (paid.isEmpty())
        return;
    QSet<QString> undone;
    for (Statement row = db.selectWithArguments(
             "SELECT detail.id FROM PaymentsDetails detail JOIN Payments ON Payments.id = paymentId JOIN Documents voucher ON"
             " voucher.id = voucherId WHERE referenceId IN (SELECT value FROM json_each(?)) AND voucher.deletedAt IS NOT NULL",
             paid);
         row.next();)
        undone.insert(row.text(0));
    for (Document &document : documents)
        document.paymentDetails.removeIf([&](const PaymentDetail &detail) { return undone.contains(detail.id); });
}

QList<Document> readDocuments(DatabaseService &db, const QStringList &ids)
{
    QList<Document> documents = readByIds<Document>(db, ids);
    addItems(db, documents);
    dropUndonePayments(db, documents);
    const PagePlaces places(documents);
    QList<Document> inOrder;
    for (const QString &id : ids)
        if (const auto place = places.byId.constFind(id); place != places.byId.constEnd())
            inOrder.append(documents[*place]);
    return inOrder;
}

static int nextNumber(DatabaseService &db, DocumentType type)
{
    Statement row = db.selectWithArguments("SELECT max(number) FROM Documents WHERE type IS ?", type);
    row.next();
    return int(row.integer(0)) + 1;
}

/// Counts anew for each type when a shift has ended. The highest number is among the newest, however long nobody has closed one. An end that
/// is still ahead is that of a wrong clock: all orders would be the first.
static int nextOrderNumber(DatabaseService &db, DocumentType type)
{
    Statement row = db.selectWithArguments("SELECT max(orderNumber) FROM (SELECT orderNumber, date FROM Documents WHERE type IS ?"
                                           " ORDER BY number DESC LIMIT 100) WHERE date >= (SELECT ifnull(max(endDate), '') FROM Shifts"
                                           " WHERE endDate <= ?)",
                                           type, QDateTime::currentDateTime());
    row.next();
    return int(row.integer(0)) + 1;
}

static void refuseTransferToItself(const Document &document)
{
    const auto isGoal = [](const auto &goal) { return [&](const auto &place) { return !goal.id.isEmpty() && place.id == goal.id; }; };
    if (std::any_of(document.lines.begin(), document.lines.end(),
                    [&](const Line &line) { return isGoal(document.inventory)(line.inventory); }))
        throw Failure(QStringLiteral("SAME_INV_TRANSFER"));
    if (std::any_of(document.payments.begin(), document.payments.end(),
                    [&](const Payment &payment) { return isGoal(document.toFundAccount)(payment.fundAccount); }))
        throw Failure(QStringLiteral("Funds can't be transferred within the same account"));
}

static KitchenNote noteOf(DatabaseService &db, const KitchenNote &note)
{
    const QList<KitchenNote> known = readRecords<KitchenNote>(db, "WHERE value IS ?", note.value);
    return known.isEmpty() ? insertRecord(db, note) : known.first();
}

QList<KitchenNote> KitchenNotesRepository::readAll(DatabaseService &db) const
{
    return readRecords<KitchenNote>(db, "WHERE deletedAt IS NULL");
}

KitchenNote KitchenNotesRepository::insert(DatabaseService &db, const KitchenNote &note) const
{
    db.execute("UPDATE KitchenNotes SET deletedAt = NULL WHERE value IS ?", note.value);
    return noteOf(db, note);
}

std::optional<KitchenNote> KitchenNotesRepository::remove(DatabaseService &db, const KitchenNote &note) const
{
    db.execute("UPDATE KitchenNotes SET deletedAt = ? WHERE id IS ?", QDateTime::currentDateTime(), note.id);
    return {};
}

/// Says what is refused, and why.
static Failure refusal(const Failure::Piece &name, const char *reason, const QString &number = {})
{
    return Failure({Failure::fixed(QStringLiteral("\u2068")), name, Failure::fixed(number + QStringLiteral("\u2069: ")),
                    Failure::key(QString::fromLatin1(reason))});
}

static Failure refusal(const Document &document, const char *reason)
{
    return refusal(document.title.isEmpty() ? Failure::key(documentTypeLabelKey(document.type)) : Failure::fixed(document.title), reason,
                   document.number ? QStringLiteral(" (%1)").arg(*document.number) : QString());
}

/// Has a record that a document names. One that was deleted meanwhile comes back, unless nothing but its id is known any more.
template <class Record> static void findAgain(DatabaseService &db, Record &named, QStringList &broughtBack)
{
    const QByteArray table = Record::table;
    Statement row = db.selectWithArguments("SELECT deletedAt IS NULL FROM " + table + " WHERE id = ?", named.id);
    const bool isStored = row.next(), isNew = named.id.isEmpty();
    if (isStored ? row.integer(0) != 0 : nameOf(named).isEmpty())
        return;
    if constexpr (requires { Record::takenText; }) // somebody may have made it anew
        if (const QList<Record> same = readRecords<Record>(db, "WHERE title = ?", nameOf(named)); !isStored && !same.isEmpty()) {
            named = same.first();
            return;
        }
    named.deletedAt = {};
    if (isStored)
        db.execute("UPDATE " + table + " SET deletedAt = NULL WHERE id = ?", named.id);
    else
        named = insertRecord(db, named);
    if (!isNew)
        broughtBack.append(nameOf(named));
}

/// Sees to it that all is there that a document stands on: nobody would owe its money else, or that would lie nowhere. Stores are never
/// deleted, and a line has its price for itself.
static void findNamed(DatabaseService &db, Document &document, QStringList &broughtBack)
{
    if (document.client) {
        Client client = *document.client;
        findAgain(db, client, broughtBack);
        document.client = client;
    }
    const auto findAccount = [&](FundAccount &account) {
        findAgain(db, account, broughtBack);
        if (!account.id.isEmpty() && account.title.isEmpty())
            throw refusal(document, QT_TRID_NOOP("its fund account is gone"));
    };
    findAccount(document.toFundAccount);
    for (Payment &payment : document.payments) {
        findAgain(db, payment.method, broughtBack);
        findAccount(payment.fundAccount);
    }
    for (Line &line : document.lines)
        for (KitchenNote &note : line.kitchenNotes)
            if (note.id.isEmpty())
                note = noteOf(db, note);
}

/// The discounts of a line may not take more than it comes to.
static void demandSoundLines(const Document &document)
{
    for (const Line &line : document.lines)
        if (isBelowZero(line))
            throw refusal(Failure::fixed(line.name),
                          QT_TRID_NOOP("It is not possible to enter a discount that makes the price value negative"));
}

void demandConfirmable(const Document &document)
{
    const DocumentRules &rules = rulesOf(document.type);
    if (rules.isBill() && document.lines.isEmpty())
        throw refusal(document, QT_TRID_NOOP("document without lines"));
    demandSoundLines(document);
    if (figuresOf(document).total < 0)
        throw refusal(document, QT_TRID_NOOP("It is not possible to enter a discount that makes the price value negative"));
    // A copy may have the moment of a count that a clock ahead has dated.
    if (rules.setsStock && document.original.isEmpty() && document.inventoryDate > QDateTime::currentDateTime())
        throw refusal(document, QT_TRID_NOOP("stock date ahead"));
}

/// Gives a document that is being confirmed its places behind the closed shifts and among all that has moved.
static void confirm(DatabaseService &db, Document &document, const QDateTime &now)
{
    demandConfirmable(document);
    document.submittedAt = readConfirmationTime(db, document.submittedAt);
    if (rulesOf(document.type).hasLines() && !document.inventoryDate.isValid())
        document.inventoryDate = readStockMoment(db, document, now);
}

/// The clock's time, also where the confirmation had to be put behind a closed shift.
static QDateTime clockTime(const Document &document)
{
    const QDateTime now = QDateTime::currentDateTime();
    // As texts, since a time in the hour that comes twice may be either of them.
    const bool isBefore = document.submittedAt.isValid() && toDateTimeText(document.submittedAt) < toDateTimeText(now);
    return isBefore ? document.submittedAt : now;
}

static Document addDocument(DatabaseService &db, Document document, QStringList &broughtBack)
{
    const QDateTime now = clockTime(document); // one moment for all dates
    demandSoundLines(document);
    if (document.submittedAt.isValid())
        confirm(db, document, now);
    document.id = document.key;
    document.number = nextNumber(db, document.type);
    if (rulesOf(document.type).isBill())
        document.orderNumber = nextOrderNumber(db, document.type);
    if (!document.date.isValid())
        document.date = now;
    document.complete();
    refuseTransferToItself(document);
    findNamed(db, document, broughtBack);
    return insertRecord(db, std::move(document));
}

/// What somebody says that his goods have cost isn't replaced by the catalogue's cost of today.
static void keepTypedCosts(Document &draft, const Document &edited)
{
    const PagePlaces places(draft.lines);
    for (const Line &line : edited.lines)
        if (const auto place = places.byId.constFind(line.id);
            place != places.byId.constEnd() && line.item && line.item->canChangeCost && line.costPrice != line.item->costPrice)
            draft.lines[*place].costPrice = line.costPrice;
}

static Document changeDocument(DatabaseService &db, const Document &stored, const Document &document, const std::optional<Document> &loaded,
                               QStringList &broughtBack)
{
    if (document.type != stored.type)
        throw refusal(stored, "edit document, documents types mismatch");
    if (!document.id.isEmpty() && stored.number && document.number != stored.number)
        throw refusal(stored, "edit document, document number changed");

    QList current{stored};
    addItems(db, current);
    Document changed = loaded ? withChanges(current.first(), *loaded, document) : document;
    if (!stored.submittedAt.isValid())
        keepTypedCosts(changed, document);
    changed.id = stored.id;
    changed.number = stored.number;
    changed.orderNumber = stored.orderNumber;
    // An open document doesn't know what was done to it from a list.
    changed.deletedAt = stored.deletedAt;
    if (stored.submittedAt.isValid())
        changed.submittedAt = stored.submittedAt;
    if (!changed.date.isValid())
        changed.date = stored.date;
    changed.complete();
    if (changed == current.first())
        return changed;
    if (stored.deletedAt.isValid())
        throw refusal(stored, QT_TRID_NOOP("document deleted meanwhile"));
    if (stored.submittedAt.isValid() && loaded && !loaded->submittedAt.isValid())
        throw refusal(stored, QT_TRID_NOOP("document confirmed meanwhile"));
    if (!stored.submittedAt.isValid()) {
        demandSoundLines(changed);
        if (changed.submittedAt.isValid())
            confirm(db, changed, clockTime(changed));
    }
    refuseTransferToItself(changed);
    findNamed(db, changed, broughtBack);
    writeChanges(db, changed, stored);
    return changed;
}

Document saveDocument(DatabaseService &db, const Document &document, const std::optional<Document> &loaded, QStringList *broughtBack)
{
    QStringList unasked;
    QStringList &names = broughtBack ? *broughtBack : unasked;
    // Until it is stored a document is known by its key, which is then its id.
    if (const std::optional<Document> stored = readById<Document>(db, document.id.isEmpty() ? document.key : document.id))
        return changeDocument(db, *stored, document, loaded, names);
    if (!document.id.isEmpty())
        throw refusal(document, "document not found");
    return addDocument(db, document, names);
}

ChangedElsewhere::ChangedElsewhere(const Document &bill) : Failure(QStringLiteral("bill changed elsewhere")), stored(bill) {}

/// Whether two versions of a bill sell the same for the same money.
static bool isSameDeal(const Document &one, const Document &other)
{
    const auto goodsOf = [](const Document &bill) {
        QMap<QString, double> goods;
        for (const Line &line : bill.lines)
            goods[line.itemId] = roundTo3Decimals(goods.value(line.itemId) + line.quantity);
        return goods;
    };
    return figuresOf(one).total == figuresOf(other).total && goodsOf(one) == goodsOf(other);
}

PaidBill payBill(DatabaseService &db, Document bill, const QList<Payment> &payments, const Author &by,
                 const std::optional<Document> &loaded)
{
    const std::optional<Document> stored = readById<Document>(db, bill.key);
    if (stored && stored->submittedAt.isValid() && !stored->paymentDetails.isEmpty() && unpaidOf(*stored) <= 0)
        return {readDocuments(db, {stored->id}).first()};

    PaidBill paid;
    const QDateTime now = readConfirmationTime(db, QDateTime::currentDateTime());
    findNamed(db, bill, paid.broughtBack);
    Document voucher = newDocument(rulesOf(bill.type).clientSign < 0 ? DocumentType::PaymentIn : DocumentType::PaymentOut, by);
    std::copy_if(payments.begin(), payments.end(), std::back_inserter(voucher.payments),
                 [](const Payment &payment) { return payment.value != 0; });
    voucher.client = bill.client;
    voucher.submittedAt = now;
    if (!voucher.payments.isEmpty()) {
        paid.voucher = saveDocument(db, voucher, {}, &paid.broughtBack);
        for (const Payment &payment : std::as_const(paid.voucher->payments))
            bill.paymentDetails.append({{}, payment.value, payment});
    }
    bill.submittedAt = now;
    bill.by = by;
    paid.bill = saveDocument(db, bill, loaded, &paid.broughtBack);
    if (stored && !isSameDeal(paid.bill, bill)) {
        QList current{*stored};
        addItems(db, current);
        throw ChangedElsewhere(current.first());
    }
    return paid;
}

static QStringList readTexts(Statement row)
{
    QStringList texts;
    while (row.next())
        texts.append(row.text(0));
    return texts;
}

/// Sees to it that the payments of some bills name the client of those that they pay now: one may stand in another one's place.
static void nameClients(DatabaseService &db, const QStringList &bills)
{
    db.execute(R"(
        WITH paid AS MATERIALIZED (
            SELECT payment.voucherId, bill.client FROM PaymentsDetails known JOIN Payments ON Payments.id = known.paymentId
            JOIN Payments payment ON payment.voucherId = Payments.voucherId JOIN PaymentsDetails detail ON detail.paymentId = payment.id
            JOIN Documents bill ON bill.id = detail.referenceId AND bill.deletedAt IS NULL
            WHERE known.referenceId IN (SELECT value FROM json_each(?))
            GROUP BY payment.voucherId HAVING count(DISTINCT ifnull(bill.client, '')) = 1)
        UPDATE Documents SET client = paid.client FROM paid WHERE Documents.id = voucherId AND Documents.client IS NOT paid.client)",
               bills);
}

void markDeleted(DatabaseService &db, const QStringList &ids)
{
    // Each document looks for the sums that it takes away. So many would keep a sale waiting for seconds, and hardly a sum would stay.
    const bool areMany = ids.size() > 10'000;
    if (areMany)
        dropCarriedSums(db);
    db.execute("UPDATE Documents SET deletedAt = ? WHERE id IN (SELECT value FROM json_each(?)) AND deletedAt IS NULL",
               QDateTime::currentDateTime(), ids);
    nameClients(db, ids);
    if (areMany)
        bringCarriedSumsUpToDate(db);
}

/// The vouchers that have paid the documents ?1, and the bills that these have paid.
#define TIED_SQL                                                                                                                             \
    "(SELECT voucherId FROM PaymentsDetails JOIN Payments ON Payments.id = paymentId WHERE referenceId IN (SELECT value FROM json_each(?1))" \
    " UNION SELECT referenceId FROM Payments JOIN PaymentsDetails ON paymentId = Payments.id WHERE voucherId IN (SELECT value FROM"          \
    " json_each(?1)))"

QList<Document> readBillsPaidBy(DatabaseService &db, const QStringList &ids)
{
    QList<Document> bills = readDocuments(db, readTied(db, ids));
    bills.removeIf([](const Document &bill) { return bill.deletedAt.isValid(); });
    return bills;
}

/// Lets a bill be paid by what has paid others and nothing else that counts, unless it was paid anew.
static void takePayments(DatabaseService &db, const QStringList &others, const Document &bill)
{
    if (!bill.paymentDetails.isEmpty())
        return;
    for (const Document &voucher : readByIds<Document>(db, readLeftovers(db, others)))
        for (const Payment &payment : voucher.payments)
            insertRecord(db, PaymentDetail{{}, payment.value, payment}, "referenceId", bill.id);
    nameClients(db, {bill.id});
}

void replaceDocuments(DatabaseService &db, const QStringList &ids, const QString &successor)
{
    db.execute("UPDATE Expenses SET voucher = ? WHERE voucher IN (SELECT value FROM json_each(?))", successor, ids);
    // Unless somebody has typed another cost.
    db.execute("UPDATE DocumentItems SET costPrice = old.costPrice FROM DocumentItems old JOIN Items ON Items.id = old.itemId"
               " WHERE old.documentId IN (SELECT value FROM json_each(?)) AND DocumentItems.documentId = ?"
               " AND DocumentItems.itemId = old.itemId AND DocumentItems.costPrice = Items.costPrice",
               ids, successor);
    markDeleted(db, ids);
    std::optional<Document> document = readById<Document>(db, successor);
    // What has the very moment of the old one stays in the shift as well: the payment of an expense, or what somebody has dated to that day.
    // So does what is paid anew for it.
    const QList<Document> replaced = readByIds<Document>(db, ids);
    const auto former = std::find_if(replaced.begin(), replaced.end(), [&](const Document &old) {
        return document && old.submittedAt.isValid() && old.date == document->date;
    });
    if (former != replaced.end()) {
        db.execute("UPDATE Documents SET submittedAt = ? WHERE id = ?", former->submittedAt, successor);
        for (const Document &old : readByIds<Document>(db, readDeletedWith(db, former->id)))
            if (rulesOf(old.type).isVoucher() && rulesOf(document->type).isBill())
                db.execute("UPDATE Documents SET date = ?, submittedAt = ? WHERE id IN (SELECT voucherId FROM Payments"
                           " JOIN PaymentsDetails ON paymentId = Payments.id WHERE referenceId = ?)",
                           old.date, old.submittedAt, successor);
    }
    if (document && rulesOf(document->type).isBill())
        takePayments(db, ids, *document);
    if (!document || document->payments.isEmpty())
        return;
    QList<Document> bills = readBillsPaidBy(db, ids);
    bills.removeIf(
        [&](const Document &bill) { return unpaidOf(bill) <= 0 || referencedId(bill.client) != referencedId(document->client); });
    for (const Document &bill : std::as_const(bills)) {
        double unpaid = unpaidOf(bill);
        for (Payment &payment : document->payments) {
            // The last one gets the rest, with what was paid too much and the change.
            const double share = bill.id == bills.last().id ? payment.value : std::clamp(payment.value, 0.0, unpaid);
            if (share != 0)
                insertRecord(db, PaymentDetail{{}, share, payment}, "referenceId", bill.id);
            unpaid = toAmount(unpaid - share);
            payment.value = toAmount(payment.value - share);
        }
    }
}

QList<Document> readCopies(DatabaseService &db, const Document &original)
{
    return readRecords<Document>(db,
                                 "WHERE deletedAt IS NULL AND id IN (WITH RECURSIVE copies(id) AS (SELECT ? UNION SELECT d.id FROM copies"
                                 " JOIN Documents d ON d.original = copies.id AND d.submittedAt >= ?) SELECT id FROM copies)",
                                 original.id, original.submittedAt);
}

QStringList readPaidExpenses(DatabaseService &db, const QStringList &documentIds)
{
    return readTexts(db.selectWithArguments(
        "SELECT title FROM Expenses WHERE voucher IN (SELECT value FROM json_each(?)) AND deletedAt IS NULL", documentIds));
}

QStringList readTied(DatabaseService &db, const QStringList &ids)
{
    return readTexts(db.selectWithArguments("SELECT id FROM Documents WHERE id IN " TIED_SQL, ids));
}

QStringList readDeletedWith(DatabaseService &db, const QString &id)
{
    return readTexts(db.selectWithArguments("SELECT id FROM Documents WHERE id = ?2 OR (id IN " TIED_SQL
                                            " AND deletedAt = (SELECT deletedAt FROM Documents WHERE id = ?2))",
                                            QStringList{id}, id));
}

RestoredDocuments restoreDocument(DatabaseService &db, const QString &id)
{
    RestoredDocuments restored{readDeletedWith(db, id)};
    for (const QString &payment : readTied(db, {id})) // it may have gone with a bill that stood in the place of this one
        if (readDeletedWith(db, payment).size() > 1 && !restored.ids.contains(payment))
            restored.ids.append(payment);
    for (Document &document : readByIds<Document>(db, restored.ids))
        findNamed(db, document, restored.broughtBack);
    db.execute("UPDATE Documents SET deletedAt = NULL WHERE id IN (SELECT value FROM json_each(?))", restored.ids);
    nameClients(db, restored.ids);
    return restored;
}

QStringList readLeftovers(DatabaseService &db, const QStringList &ids)
{
    return readTexts(db.selectWithArguments(
        "WITH gone AS MATERIALIZED (SELECT value AS id FROM json_each(?1)) SELECT id FROM Documents d WHERE id IN " TIED_SQL
        " AND id NOT IN gone AND deletedAt IS NULL AND (client IS NULL OR type IN " +
            typesSql(&DocumentRules::isVoucher) +
            ") AND NOT EXISTS (SELECT 1 FROM Payments JOIN PaymentsDetails ON paymentId = Payments.id JOIN Documents other ON"
            " other.id = referenceId WHERE voucherId = d.id AND other.id NOT IN gone AND other.deletedAt IS NULL)"
            " AND NOT EXISTS (SELECT 1 FROM Expenses WHERE voucher = d.id)",
        ids));
}

QStringList readTouched(DatabaseService &db, const QStringList &documentIds)
{
    QStringList touched;
    Statement row = db.selectWithArguments(R"(
        WITH changed AS MATERIALIZED (SELECT id, client, toFundAccount FROM Documents WHERE id IN (SELECT value FROM json_each(?)))
        SELECT itemId FROM DocumentItems WHERE documentId IN (SELECT id FROM changed)
        UNION SELECT client FROM changed UNION SELECT toFundAccount FROM changed
        UNION SELECT fundAccount FROM Payments WHERE voucherId IN (SELECT id FROM changed)
        UNION SELECT id FROM Expenses WHERE voucher IN (SELECT id FROM changed))",
                                           documentIds);
    while (row.next())
        if (!row.isNull(0))
            touched.append(row.text(0));
    return touched;
}

QList<DocumentSummary> DocumentSummaries::readSome(DatabaseService &db, const QStringList &ids) const
{
    DocumentFilter filter;
    filter.ids = ids;
    filter.deletedStatus = DeletedStatus::NotSpecified;
    return ids.isEmpty() ? QList<DocumentSummary>() : readDocumentPage(db, filter, int(ids.size()));
}
