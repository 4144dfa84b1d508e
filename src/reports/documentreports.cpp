/*
 * Builds the reports that list documents, divided by client, type or user or not at all, either as
 * tables of totals or with each document in full. `readData` reads and groups everything once, and
 * adds the whole documents only if lines are asked for. The function that `readDocumentsReport`
 * returns draws from this data for any frame. `summary` and `details` both take the groups through
 * `inOrder` and set them apart with `oneAfterAnother`.
 */
#include "base/orderedgroups.h"
#include "ledger/documentsrepository.h"
#include "ledger/figures.h"
#include "printing/documentpapers.h"
#include "reports/reportbodies.h"

using namespace paper;

/// Documents that stand together, the oldest first. There is one group without a title where they are not divided.
struct DocumentsGroup
{
    QString key, title;
    QList<DocumentFigures> documents;
};

// All that drawing needs, so that the database is not asked again. `whole` and `facts` stay empty
// in a report without lines.
struct DocumentsData
{
    QList<DocumentsGroup> groups; ///< that of the latest document first
    QHash<QString, QString> clients;
    QHash<QString, Document> whole; ///< by id, where every line is shown
    QHash<QString, DocumentFacts> facts;
};

/// By what the documents of a kind are divided.
static std::pair<QString, QString> groupOf(ReportKind kind, const DocumentFigures &document, const QHash<QString, QString> &clients,
                                           const QHash<QString, QString> &users)
{
    // Trimmed, so that a name of mere spaces counts as none.
    const QString client = clients.value(document.client).trimmed(), user = users.value(document.user).trimmed();
    // Gives the key that decides which documents stand together, and the title above them.
    switch (kind) {
    case ReportKind::DocumentsReportByClient:
        // Documents without a client and those whose client has no name share the empty key, and
        // so one group.
        return client.isEmpty() ? std::pair(QString(), qtTrId("without client")) : std::pair(document.client, client);
    case ReportKind::DocumentsReportByType: return {enumText(document.type), qtTrId(rulesOf(document.type).pluralKey)};
    case ReportKind::DocumentsReportByUser:
        // The key stays the user's id even when the name is missing, so two unknown users make two
        // groups with the same title.
        return {document.user, labelled(qtTrId("user")) + u' ' + (user.isEmpty() ? qtTrId("unknown") : user)};
    // The same empty key for every document puts them all into one group, and the empty title
    // leaves out its heading.
    default: return {};
    }
}

/// The documents with all their lines, without the catalogue's items, of which papers need nothing.
static void readWholeDocuments(DatabaseService &db, const QList<DocumentFigures> &documents, DocumentsData &data)
{
    // Limits how many documents one call reads: 450 ids are read as 200, 200 and 50.
    constexpr qsizetype atOnce = 200;
    // Stands before the reading, so that a refusal comes before that work is done.
    demandPrintable(documents.size());
    QStringList ids;
    // A set, so that each client is asked for once however many documents they have.
    QSet<QString> clients;
    for (const DocumentFigures &document : documents) {
        ids.append(document.id);
        if (!document.client.isEmpty())
            clients.insert(document.client);
    }
    const QHash<QString, BalanceChange> balances = readBalanceChanges(db, clients.values(), ids);
    for (qsizetype from = 0; from < ids.size(); from += atOnce)
        for (Document &document : readDocuments(db, ids.mid(from, atOnce))) {
            // Dropped before the document is kept, so that `data` does not hold an item for every
            // line of the report.
            for (Line &line : document.lines)
                line.item = {};
            data.facts[document.id].stock = readStockBefore(db, document);
            // Without a balance change the facts keep the balance they start with.
            if (const auto balance = balances.constFind(document.id); balance != balances.cend())
                data.facts[document.id].balance = *balance;
            // Has to come last: the steps above still read `document`, which is given up by the
            // move.
            data.whole.insert(document.id, std::move(document));
        }
}

static DocumentsData readData(const ReportSource &source)
{
    DocumentsData data{.clients = readClientNames(source.db)};
    // Not kept in `data`, unlike the clients' names, because users appear only in the titles made
    // below.
    const QHash<QString, QString> users = readUserNames(source.db);
    const QList<DocumentFigures> documents = readDocumentFigures(source.db, source.filter);
    OrderedGroups<DocumentsGroup> groups;
    for (const DocumentFigures &document : documents) {
        const auto [key, title] = groupOf(source.request.kind, document, data.clients, users);
        DocumentsGroup &group = groups[key];
        // Set again for each document, but the same key always brings the same title.
        group.title = title;
        group.documents.append(document);
    }
    data.groups = groups.all();
    // Only the documents within a group are sorted here. `inOrder` relies on it when it takes the
    // first one for the oldest; there always is a first, as a group is made only for a document
    // that is then added.
    for (DocumentsGroup &group : data.groups)
        sortByTime(group.documents, &DocumentFigures::date);
    if (source.request.showsLines)
        readWholeDocuments(source.db, documents, data);
    return data;
}

static Block summaryTable(const DocumentsGroup &group, const DocumentsData &data, bool isByClient, const PaperFrame &frame)
{
    const bool isRoll = frame.isRoll();
    const auto name = [=](const DocumentFigures &document) {
        return column({documentLabel(document.type, document.number),
                       text(frame.time(document.date), {.size = isRoll ? 6.0 : 9.0, .colour = dividerGrey})});
    };
    // Falls back to a dash for a document without a client or with a nameless one.
    const auto client = [clients = data.clients](const DocumentFigures &document) {
        const QString name = clients.value(document.client).trimmed();
        return name.isEmpty() ? QStringLiteral("-") : name;
    };
    const auto quantity = [](const DocumentFigures &document) {
        return rulesOf(document.type).hasLines() ? formatTrimmedDecimal(document.figures.quantity) : QStringLiteral("-");
    };
    // A document that would tell costs stays in the list, and only its total becomes a dash.
    const auto total = [=](const DocumentFigures &document) {
        const bool isShown = frame.showsCosts || !rulesOf(document.type).changesCosts();
        return isShown ? frame.money(document.figures.total) : QStringLiteral("-");
    };
    // The client's column is left out where the heading of the group already names the client.
    return reportRows<DocumentFigures>(frame, group.documents,
                                       {{.title = qtTrId("BillNumber"), .cell = name, .share = isRoll ? 2 : 2.5, .align = Align::Start},
                                        {.title = qtTrId("client"), .cell = client, .align = Align::Centre, .isShown = !isByClient},
                                        {.title = qtTrId("itemsCount"), .cell = quantity},
                                        {.title = qtTrId("total"), .cell = total, .share = isRoll ? 0.0 : 1.0}},
                                       reportTable(frame));
}

/// On a roll, what stands together begins a page of its own.
static Block oneAfterAnother(std::vector<Block> groups, const PaperFrame &frame)
{
    const Block between = frame.isRoll() ? pageBreak() : gap(12);
    std::vector<Block> blocks;
    for (Block &group : groups) {
        // Puts the break between groups only, so neither the first page of a roll nor the top of a
        // sheet is left empty.
        if (!blocks.empty())
            blocks.push_back(between);
        blocks.push_back(std::move(group));
    }
    return column(std::move(blocks));
}

/// A sheet begins with the group of the latest document, a roll with that of the oldest.
static QList<DocumentsGroup> inOrder(QList<DocumentsGroup> groups, const PaperFrame &frame)
{
    // Sorts the function's own copy by the oldest document of each group. Groups of equal date
    // keep their order, and so do all groups on a sheet.
    if (frame.isRoll())
        std::stable_sort(groups.begin(), groups.end(),
                         [](const auto &a, const auto &b) { return a.documents.first().date < b.documents.first().date; });
    return groups;
}

static Block summary(const DocumentsData &data, bool isByClient, const PaperFrame &frame)
{
    std::vector<Block> groups;
    for (const DocumentsGroup &group : inOrder(data.groups, frame)) {
        const Block heading = text(group.title, {.size = frame.isRoll() ? 0.0 : 13.0, .isBold = true, .isHeading = true});
        const Block table = summaryTable(group, data, isByClient, frame);
        // An undivided report has no title, so its table stands without heading and gap.
        groups.push_back(group.title.isEmpty() ? table : column({heading, gap(4), table}));
    }
    return oneAfterAnother(std::move(groups), frame);
}

/// Each document as on its own paper. On a roll it has a page of its own, which can be torn off.
static Block details(const DocumentsData &data, const PaperFrame &frame)
{
    std::vector<Block> groups;
    for (const DocumentsGroup &group : inOrder(data.groups, frame)) {
        const Block heading = group.title.isEmpty()
                                  ? Block()
                                  : column({box(text(group.title, {.size = frame.isRoll() ? 0.0 : 13.0, .isBold = true, .isHeading = true}),
                                                {.padding = 4, .border = 1, .colour = dividerGrey, .radius = 2}),
                                            gap(8)});
        const Block between = frame.isRoll() ? pageBreak() : divider({.height = 30});
        // Documents have the even places and separators the odd ones: 3 documents make 2 * 3 - 1 =
        // 5 entries, and entry 4 is the document at 4 / 2 = 2. The last entry is thus a document
        // and not a separator.
        const auto entry = [=](int index) {
            if (index % 2)
                return between;
            const QString id = group.documents[index / 2].id;
            const Block document = documentBlock(data.whole.value(id), data.facts.value(id), frame);
            // The heading is joined to the first document in one entry, so no separator comes
            // between them.
            return index == 0 && heading ? column({heading, document}) : document;
        };
        groups.push_back(column(2 * int(group.documents.size()) - 1, entry));
    }
    return oneAfterAnother(std::move(groups), frame);
}

ReportBody readDocumentsReport(const ReportSource &source)
{
    // Shared and constant, so copying the returned function or drawing several frames does not
    // copy the documents.
    const auto data = std::make_shared<const DocumentsData>(readData(source));
    // Taken out of the request now, because the returned function keeps these two values and not
    // `source`.
    const bool isByClient = source.request.kind == ReportKind::DocumentsReportByClient, isDetailed = source.request.showsLines;
    return [=](const PaperFrame &frame) {
        return data->groups.isEmpty() ? Block() : isDetailed ? details(*data, frame) : summary(*data, isByClient, frame);
    };
}
