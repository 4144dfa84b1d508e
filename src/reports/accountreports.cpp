/*
 * Builds three reports on clients' accounts: a statement of each document, a summary by kind of
 * document, and a list of who owes what. Each reader queries the database at once and returns a
 * function that owns the results and lays them out for a `PaperFrame`. Both statements go through
 * `readAccounts` and `accountsPaper`, while the list of debts adds up grouped figures on its own.
 * What the frame does not allow to be shown is withheld while drawing, not while reading.
 */
#include "base/orderedgroups.h"
#include "ledger/figures.h"
#include "records/money.h"
#include "reports/reportbodies.h"

using namespace paper;

/// What a client's documents come to. Balances are positive when the shop owes.
struct ClientAccount
{
    QString id, name;
    struct Entry
    {
        DocumentType type;
        std::optional<int> number;
        // `value` is the document's total without the sign it has for the client; only the step
        // from `before` to `after` shows the direction.
        double value = 0, before = 0, after = 0;
    };
    QList<Entry> entries; ///< oldest first
    // Relies on the last entry being the latest, as each `after` already contains all that came
    // before.
    double balance() const { return entries.isEmpty() ? 0 : entries.last().after; }
};

// Purchases tell what the shop pays, and so do the balances around them.
static bool isKnown(DocumentType type, const PaperFrame &frame) { return frame.showsCosts || !rulesOf(type).changesCosts(); }
// One unknown document hides the balances of the whole account, since 100 before and 150 after
// would give away its total of 50. An account without entries passes.
static bool showsBalances(const ClientAccount &account, const PaperFrame &frame)
{
    return frame.showsBalances && std::all_of(account.entries.begin(), account.entries.end(),
                                              [&](const ClientAccount::Entry &entry) { return isKnown(entry.type, frame); });
}

/// Of the clients of a report's documents. Each begins with nothing.
static QList<ClientAccount> readAccounts(const ReportSource &source)
{
    QList<DocumentFigures> documents = readDocumentFigures(source.db, source.filter);
    documents.removeIf([](const DocumentFigures &document) { return document.client.isEmpty() || !rulesOf(document.type).hasClient(); });
    const QHash<QString, QString> names = readClientNames(source.db);
    OrderedGroups<ClientAccount> accounts;
    // Runs before the sort, so that the accounts are first met in the order in which the documents
    // were read, not by time.
    for (const DocumentFigures &document : std::as_const(documents))
        accounts[document.client].name = names.value(document.client);
    // The running balance needs this order: each entry starts from the `after` of the one before
    // it.
    sortByTime(documents, &DocumentFigures::submittedAt);
    for (const DocumentFigures &document : std::as_const(documents)) {
        ClientAccount &account = accounts[document.client];
        // `before` has to be taken ahead of the append, because `balance()` then reads the new
        // entry.
        const double value = document.figures.total, before = account.balance();
        // With 100 before, a value of 30 and a `clientSign` of -1, the balance after is 70.
        // `toAmount` is applied at each step, and its result is carried on.
        account.entries.append(
            {document.type, document.number, value, before, toAmount(before + rulesOf(document.type).clientSign * value)});
    }
    return accounts.all();
}

/// One account below the other. On a roll each begins a page, and they are sorted to be found.
static Block accountsPaper(QList<ClientAccount> accounts, const PaperFrame &frame, std::function<Block(const ClientAccount &)> content)
{
    const bool isRoll = frame.isRoll();
    // Works on the function's own copy. Clients with the same name keep their order, and a sheet
    // keeps the order of reading.
    if (isRoll)
        std::stable_sort(accounts.begin(), accounts.end(), [](const ClientAccount &a, const ClientAccount &b) { return a.name < b.name; });
    const TextStyle heading{.size = isRoll ? 0.0 : 14.0, .isBold = true, .align = isRoll ? Align::Centre : Align::Start, .isHeading = true};
    // Captures by value, so the block stays usable after this function has returned.
    const auto block = [=](int index) {
        // The break stands before each account but the first; otherwise the roll would begin with
        // an empty page.
        return column({isRoll && index > 0 ? pageBreak() : Block(), gap(isRoll ? 8 : 15),
                       indented(text(accounts[index].name, heading), 5, 5), gap(5), content(accounts[index])});
    };
    return accounts.isEmpty() ? Block() : column(int(accounts.size()), block);
}

ReportBody readAccountStatement(const ReportSource &source)
{
    using Entry = ClientAccount::Entry;
    // The accounts are read here, once, in the capture. The returned function keeps them but not
    // `source`, so it does not depend on how long that lives.
    return [accounts = readAccounts(source)](const PaperFrame &frame) {
        // Makes the cell function for one member of an entry, so that the total and both balances
        // are hidden and written by the same rule.
        const auto amount = [frame](double Entry::*value) {
            return [=](const Entry &entry) {
                return !isKnown(entry.type, frame) ? QStringLiteral("-")
                       : frame.isRoll()            ? frame.money(entry.*value)
                                                   : amountText(entry.*value);
            };
        };
        return accountsPaper(accounts, frame, [=](const ClientAccount &account) {
            // Decided for each account, so one account may have the balance columns while the next
            // lacks them.
            const bool hasBalances = showsBalances(account, frame);
            const std::vector<Column<Entry>> columns{
                {.title = qtTrId("BillNumber"),
                 .cell = [](const Entry &entry) { return documentLabel(entry.type, entry.number); },
                 .share = 2.5,
                 .align = Align::Start},
                {.title = qtTrId("total"), .cell = amount(&Entry::value)},
                {.title = qtTrId("previousBalance"), .cell = amount(&Entry::before), .isShown = hasBalances},
                {.title = qtTrId("currentBalance"), .cell = amount(&Entry::after), .isShown = hasBalances}};
            return reportRows(frame, account.entries, columns, wideTable(frame));
        });
    };
}

// A row of the summary: the documents of one kind within one account.
struct TypeSum
{
    QString type; ///< in words
    double value = 0;
};

// Takes the same accounts as the full statement, but adds up the values of each kind instead of
// listing the documents.
ReportBody readSummaryAccountStatement(const ReportSource &source)
{
    return [accounts = readAccounts(source)](const PaperFrame &frame) {
        const std::vector<Column<TypeSum>> columns{
            {.title = qtTrId("document types"), .cell = &TypeSum::type, .share = frame.isRoll() ? 1.5 : 2.5, .align = Align::Start},
            {.title = qtTrId("total"),
             .cell = [frame](const TypeSum &sum) { return frame.isRoll() ? frame.money(sum.value) : amountText(sum.value); }}};
        return accountsPaper(accounts, frame, [=](const ClientAccount &account) {
            OrderedGroups<TypeSum> sums;
            for (const ClientAccount::Entry &entry : account.entries) {
                // Here an unknown kind has no row at all, whereas the full statement shows a dash
                // for it.
                if (!isKnown(entry.type, frame))
                    continue;
                // The key is the translated name, so types that share their words also share a
                // row. The sum is without sign, and therefore the rows need not add up to the
                // balance.
                double &sum = sums[qtTrId(rulesOf(entry.type).pluralKey)].value;
                sum = toAmount(sum + entry.value);
            }
            // Built in any case but placed only if `showsBalances` agrees. Then no entry was
            // skipped above, as that demands that all of them be known.
            const Block balance =
                row({labelled(qtTrId("Current Balance")), gap(5), amountText(account.balance())}, Arrange::End, {.isBold = true});
            return column({table<TypeSum>(sums.all(), columns, reportTable(frame)), gap(5),
                           showsBalances(account, frame) ? indented(balance, 5, 5) : Block(), gap(10)});
        });
    };
}

/// Who owes whom.
struct ClientDebt
{
    QString id, name;
    bool isCustomer = true;
    double balance = 0;
    // A balance of -30 gives 30 here and 0 in `uponUs`; one of 30 gives the reverse.
    double forUs() const { return std::max(-balance, 0.0); }
    double uponUs() const { return std::max(balance, 0.0); }
};

ReportBody readCustomersAccounts(const ReportSource &source)
{
    const QHash<QString, QString> names = readClientNames(source.db);
    // Read once for all, so the loop needs no query per client. Whoever is not found here counts
    // as a customer, including a client whose `isCustomer` is NULL in the table.
    QSet<QString> onlySuppliers;
    for (Statement row = source.db.selectWithArguments("SELECT id FROM Clients WHERE NOT isCustomer"); row.next();)
        onlySuppliers.insert(row.text(0));
    OrderedGroups<ClientDebt> debts;
    // A client can have several groups, as each has a document type; they all add to the same
    // debt.
    for (const GroupFigures &group : readFigures(source.db, source.filter, By::Client)) {
        if (group.id.isEmpty() || !rulesOf(group.type).hasClient())
            continue;
        ClientDebt &debt = debts[group.id];
        debt.name = names.value(group.id);
        debt.isCustomer = !onlySuppliers.contains(group.id);
        // Totals of 100 with the sign -1 and 40 with the sign 1 come to -60, which `forUs` shows
        // as 60.
        debt.balance = toAmount(debt.balance + rulesOf(group.type).clientSign * group.figures.total);
    }
    return [clients = debts.all()](const PaperFrame &frame) {
        // Asked while drawing, since it is the frame that carries the permission. The message
        // replaces the whole table.
        if (!frame.showsBalances)
            return text(qtTrId("no permission"), {.align = Align::Centre});
        // `side` is a pointer to `forUs` or `uponUs`, which `std::invoke` calls on the client of
        // the row.
        const auto amount = [frame](auto side) { return [=](const ClientDebt &client) { return frame.money(std::invoke(side, client)); }; };
        // The two sides are totalled separately and not set off against each other: balances of
        // -60 and 20 give 60 and 20 in the last row.
        const std::vector<Column<ClientDebt>> columns{
            {.title = qtTrId("client"), .cell = &ClientDebt::name, .share = 2.5, .align = Align::Start, .total = qtTrId("total")},
            {.title = qtTrId("clientType"),
             .cell = [](const ClientDebt &client) { return qtTrId(client.isCustomer ? "customer" : "supplier"); },
             .align = Align::Centre},
            {.title = qtTrId("forUs"), .cell = amount(&ClientDebt::forUs), .total = frame.money(sumOfAmounts(clients, &ClientDebt::forUs))},
            {.title = qtTrId("uponUs"),
             .cell = amount(&ClientDebt::uponUs),
             .total = frame.money(sumOfAmounts(clients, &ClientDebt::uponUs))}};
        return clients.isEmpty() ? Block() : reportRows(frame, clients, columns, wideTable(frame));
    };
}
