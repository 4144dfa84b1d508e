#include "printing/documentpapers.h"
#include "ledger/stock.h"
#include "printing/reportblocks.h"

using namespace paper;

/// Of a draft, what the balance will be once it counts.
static BalanceChange balanceAround(DatabaseService &db, const Document &document)
{
    const QString client = document.client->id;
    const QHash<QString, BalanceChange> known = readBalanceChanges(db, {client}, {document.id});
    if (!known.isEmpty())
        return *known.begin();
    const double now = readClientBalances(db, {client}).value(client);
    return {now, toAmount(now + signedTotal(document))};
}

StockBefore readStockBefore(DatabaseService &db, const Document &count)
{
    StockBefore stock;
    if (!rulesOf(count.type).setsStock)
        return stock;
    QHash<QString, QStringList> items; // by inventory
    for (const Line &line : count.lines)
        items[line.inventory.id].append(line.itemId);
    for (auto inventory = items.cbegin(); inventory != items.cend(); ++inventory) {
        const QHash<QString, double> there = readStock(db, inventory.key(), *inventory, count.inventoryDate);
        for (const QString &item : *inventory)
            stock.insert({inventory.key(), item}, there.value(item));
    }
    return stock;
}

DocumentFacts readDocumentFacts(DatabaseService &db, const Document &document)
{
    DocumentFacts facts{.stock = readStockBefore(db, document)};
    if (document.client && !document.client->id.isEmpty())
        facts.balance = balanceAround(db, document);
    return facts;
}

/// What a payment was made by. What is taken off the others was given back.
static QString wayOf(const Payment &payment) { return payment.value < 0 ? qtTrId("change to give") : ownName(payment.method.title); }

/// The document's parts, in the order in which every paper has them. Only their looks differ between a sheet and a roll.
class DocumentPaper
{
public:
    DocumentPaper(const Document &document, const DocumentFacts &facts, const PaperFrame &frame)
        : m_document(document), m_facts(facts), m_frame(frame), m_rules(rulesOf(document.type)), m_figures(figuresOf(document)),
          m_isRoll(frame.isRoll()), m_showsSums(frame.showsCosts || !m_rules.changesCosts())
    {}

    Printout printout() const
    {
        Printout printout{.title = documentTitle(m_document), .paper = m_frame.paper()};
        if (m_isRoll) {
            printout.body = column({m_frame.companyBlock(), divider({.height = 4, .thickness = 0.5, .inset = 64}), m_frame.stationHeader(4),
                                    content(gap(8)), m_frame.rollFooter()});
            return printout;
        }
        printout.body = content(stretch());
        printout.header = [frame = m_frame](int page) {
            return page > 1 ? gap(20) : column({frame.companyBlock(), divider({.height = 8}), frame.stationHeader(8)});
        };
        printout.footer = [frame = m_frame](int page, int pages) { return frame.sheetFooter(page, pages); };
        return printout;
    }

    /// Without what stands on every paper. `space` is above its last words.
    Block content(const Block &space) const
    {
        std::vector<Block> blocks{head(), gap(8)};
        addRows(blocks);
        if (m_isRoll)
            blocks.insert(blocks.end(), {gap(8), totals(), space, balances(), notes(), divider({.height = 4}), payments()});
        else
            blocks.insert(blocks.end(), {gap(20), row({stretch(3), column({totals(), payments()}).shared(2)}), space, balances(), notes()});
        return column(std::move(blocks));
    }

private:
    Block head() const
    {
        const Settings &settings = m_frame.settings;
        const bool isNumbered = m_document.number && (settings.showBillNumber || !m_rules.isBill());
        const bool isOrdered = m_rules.isBill() && m_document.orderNumber && settings.showOrderNumber;
        const QString by = m_document.by.fullName(), date = m_frame.time(m_document.date.isValid() ? m_document.date : m_frame.now);
        const QString createdBy = labelled(qtTrId("createdBy")), createdDate = labelled(qtTrId("createdDate"));
        return heading({documentTitleRow(qtTrId(m_rules.labelKey), isNumbered ? m_document.number : std::nullopt,
                                         isOrdered ? m_document.orderNumber : std::nullopt),
                        standing(), gap(8), party(), gap(4),
                        m_isRoll ? column({row({createdBy, stretch(), createdDate}), row({by, stretch(), date})})
                                 : row({createdBy + u' ' + by, stretch(), createdDate + u' ' + date}, Arrange::Start, {.size = 11}),
                        gap(4),
                        m_rules.hasLines()
                            ? row({labelled(qtTrId("Total items quantity")), gap(5), formatTrimmedDecimal(m_figures.quantity)})
                            : Block()});
    }

    /// Nobody may take a paper that doesn't count for one that does.
    Block standing() const
    {
        const bool isDeleted = m_document.deletedAt.isValid();
        if (m_document.submittedAt.isValid() && !isDeleted)
            return {};
        const TextStyle style{.size = m_isRoll ? 13.0 : 16.0, .isBold = true, .align = Align::Centre};
        return column({gap(4), box(text(isDeleted ? qtTrId("deleted") : qtTrId("draft"), style), {.border = 1})});
    }

    /// With whom, or where to.
    Block party() const
    {
        switch (m_rules.party) {
        case DocumentParty::None: return {};
        case DocumentParty::FundAccount: return row({labelled(qtTrId("toFundAccount")), gap(4), ownName(m_document.toFundAccount.title)});
        case DocumentParty::Inventory: return row({labelled(qtTrId("to")), gap(4), ownName(m_document.inventory.name)});
        default: return m_document.client ? row({labelled(qtTrId(m_rules.partyKey())), gap(4), m_document.client->name}) : Block();
        }
    }

    void addRows(std::vector<Block> &blocks) const
    {
        if (m_rules.isVoucher())
            return addTables(blocks, m_document.payments, paymentColumns());
        addTables(blocks, m_document.lines, m_rules.isBill() ? billColumns() : stockColumns());
    }

    /// On a roll, long documents are cut into pages that a person can handle.
    template <class Row> void addTables(std::vector<Block> &blocks, const QList<Row> &rows, const std::vector<Column<Row>> &columns) const
    {
        constexpr qsizetype rowsOnRollPage = 50;
        const qsizetype step = m_isRoll ? rowsOnRollPage : std::max<qsizetype>(rows.size(), 1);
        TableLook look = m_isRoll ? receiptTable : TableLook{.headerSize = 14};
        look.nameAboveUpTo = m_rules.hasLines() ? narrowRoll : 0;
        for (qsizetype from = 0; from == 0 || from < rows.size(); from += step) {
            if (from > 0)
                blocks.push_back(pageBreak());
            look.firstNumber = m_frame.settings.numberItemsInReports && !m_rules.isVoucher() ? int(from) + 1 : 0;
            blocks.push_back(table<Row>(rows.mid(from, step), columns, look));
        }
    }

    std::vector<Column<Line>> billColumns() const
    {
        return {{.title = qtTrId("name"), .cell = &Line::name, .share = 2.5, .align = Align::Start},
                {.title = qtTrId("qty"), .cell = [](const Line &line) { return formatTrimmedDecimal(line.quantity); }},
                {.title = qtTrId("price"),
                 .cell = [](const Line &line) { return correctedAmount(line.price ? line.price->value : 0, unitPrice(line), {}); },
                 .isShown = m_showsSums},
                {.title = qtTrId("sum"),
                 .cell = [](const Line &line) { return correctedAmount(lineSum(line).gross, lineSum(line).net, {}); },
                 .isShown = m_showsSums}};
    }

    std::vector<Column<Line>> stockColumns() const
    {
        const auto before = [stock = m_facts.stock](const Line &line) {
            return formatTrimmedDecimal(stock.value({line.inventory.id, line.itemId}));
        };
        const auto quantity = [](const Line &line) { return formatTrimmedDecimal(line.quantity); };
        const auto corrected = [=](const Line &line) {
            return column({text(before(line), {.size = 8, .line = TextStyle::Through}), quantity(line)});
        };
        const bool showsBefore = m_rules.setsStock && m_frame.showsStock;
        const double share = m_isRoll ? 0 : 1;
        return {{.title = qtTrId("name"), .cell = &Line::name, .share = 2.5, .align = Align::Start},
                {.title = qtTrId("inventory"),
                 .cell = [](const Line &line) { return ownName(line.inventory.name); },
                 .share = share,
                 .align = Align::Centre},
                {.title = qtTrId("from"), .cell = before, .share = share, .isShown = showsBefore && !m_isRoll},
                {.title = qtTrId("qty"),
                 .cell = showsBefore && m_isRoll ? std::function<Block(const Line &)>(corrected) : quantity,
                 .share = share}};
    }

    std::vector<Column<Payment>> paymentColumns() const
    {
        return {{.title = qtTrId("methode"), .cell = wayOf, .align = Align::Start},
                {.title = qtTrId("FundAccount"),
                 .cell = [](const Payment &payment) { return ownName(payment.fundAccount.title); },
                 .share = 0,
                 .align = Align::Centre,
                 .isShown = m_rules.party == DocumentParty::FundAccount},
                {.title = qtTrId("value"), .cell = [](const Payment &payment) { return amountText(payment.value); }, .share = 0}};
    }

    Block totals() const
    {
        if ((!m_rules.isBill() && !m_rules.isVoucher()) || !m_showsSums)
            return {};
        const TextStyle style{.size = m_isRoll ? 13.0 : 20.0, .isBold = true, .align = Align::End};
        const Block total = row({text(qtTrId("total"), style), gap(8),
                                 correctedAmount(m_figures.subtotal, m_figures.total, style, m_isRoll ? 13 : 12).shared()});
        const Block rule = divider({.height = 3, .colour = Qt::black});
        return m_isRoll ? total : column({total, rule, rule, gap(4)});
    }

    Block balances() const
    {
        const bool isShown = m_frame.showsBalances && m_showsSums && m_rules.hasClient() && m_document.client;
        return isShown && m_facts.balance ? column({balanceRows(*m_facts.balance), gap(8)}) : Block();
    }

    Block notes() const { return m_document.notes.isEmpty() ? Block() : column({qtTrId("notes"), m_document.notes, gap(4)}); }

    Block payments() const
    {
        if (m_document.paymentDetails.isEmpty() || !m_showsSums)
            return {};
        std::vector<Block> rows;
        for (const PaymentDetail &detail : m_document.paymentDetails)
            rows.push_back(row({wayOf(detail.payment), stretch(), amountText(detail.value)}));
        rows.insert(m_isRoll ? rows.end() : rows.begin(), divider({.height = 4}));
        return column(std::move(rows));
    }

    const Document m_document;
    const DocumentFacts m_facts;
    const PaperFrame m_frame;
    const DocumentRules &m_rules;
    const Figures m_figures;
    const bool m_isRoll;
    const bool m_showsSums;
};

Printout documentPrintout(const Document &document, const DocumentFacts &facts, const PaperFrame &frame)
{
    if (rulesOf(document.type).rows == DocumentRows::None)
        throw Failure(QStringLiteral("bill type not supported yet !!!"));
    return DocumentPaper(document, facts, frame).printout();
}

Block documentBlock(const Document &document, const DocumentFacts &facts, const PaperFrame &frame)
{
    return DocumentPaper(document, facts, frame).content(gap(8));
}

Printout kitchenTicket(const Document &sale, const PaperFrame &frame)
{
    const Settings &settings = frame.settings;
    const auto name = [](const Line &line) {
        std::vector<Block> blocks{line.name};
        for (const KitchenNote &note : line.kitchenNotes)
            blocks.push_back(text(QStringLiteral("* ") + note.value, {.line = TextStyle::Under}));
        return column(std::move(blocks));
    };
    TableLook look = receiptTable;
    look.firstNumber = settings.numberItemsInReports ? 1 : 0;
    Paper paper = frame.paper();
    paper.fontSize = Paper::roll().fontSize;
    paper.isBold = true;
    return {.title = qtTrId("kitchen ticket"),
            .paper = paper,
            .body = column(
                {frame.stationHeader(4), gap(4), frame.station.name, gap(4), divider({.thickness = 0.5, .inset = 64}),
                 documentTitleRow(qtTrId("kitchen ticket"), settings.showBillNumber ? sale.number : std::nullopt,
                                  settings.showOrderNumber ? sale.orderNumber : std::nullopt),
                 gap(8), sale.client ? row({labelled(qtTrId("client")), gap(4), sale.client->name}) : Block(), gap(8),
                 table<Line>(
                     sale.lines,
                     {{.title = qtTrId("name"), .cell = name, .align = Align::Start},
                      {.title = qtTrId("qty"), .cell = [](const Line &line) { return formatTrimmedDecimal(line.quantity); }, .share = 0}},
                     look),
                 gap(8), sale.notes.isEmpty() ? Block() : column({qtTrId("notes"), sale.notes}), gap(8),
                 row({sale.by.fullName(), stretch(), frame.time(sale.date)}), makerLine(8),
                 frame.station.footer.isEmpty() ? Block() : column({divider({.height = 4}), frame.station.footer})})};
}

Printout testPage(const PaperFrame &frame)
{
    const QString number = QStringLiteral("TEST-%1").arg(frame.now.toMSecsSinceEpoch() % 10000);
    const auto money = [](double amount) { return QStringLiteral("$%1").arg(amount, 0, 'f', 2); };
    Paper paper = frame.paper();
    paper.direction = frame.station.direction;
    TableLook look = frame.isRoll() ? receiptTable : TableLook{.padding = 4};
    look.nameAboveUpTo = narrowRoll;
    return {
        .title = qtTrId("Print test page"),
        .paper = paper,
        .body = column(
            {frame.companyBlock(), divider(), frame.station.header, gap(8),
             row({text(QStringLiteral("Invoice: (%1)").arg(number), {.isBold = true}), stretch(),
                  box(text(QStringLiteral("1"), {.size = 15}), {.border = 1, .horizontalPadding = 6})}),
             divider(),
             table<int>(
                 QList<int>{1, 2, 3},
                 {{.title = "Item", .cell = [](int n) { return QStringLiteral("Test Item %1").arg(n); }, .share = 2, .align = Align::Start},
                  {.title = "Price", .cell = [=](int n) { return money(10 * n); }},
                  {.title = "Qty", .cell = [](int n) { return shortestDecimal(n); }},
                  {.title = "Total", .cell = [=](int n) { return money(10 * n * n); }}},
                 look),
             gap(4), row({"Total", stretch(), money(82.6)}, Arrange::Start, {.isBold = true}), frame.isRoll() ? divider() : Block(), gap(4),
             row({"CASH", stretch(), money(82.6)}), frame.isRoll() ? gap(8) : stretch(),
             text(frame.station.footer, {.align = Align::Centre}), divider(),
             row({"admin", stretch(), QStringLiteral("Date: ") + frame.now.toString(QStringLiteral("yyyy-MM-dd HH:mm"))}), makerLine(8)})};
}
