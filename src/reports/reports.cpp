/*
 * Lists the kinds of reports that a user may open and turns the values of a form into a printed
 * preview or a mailed PDF. The values become a ReportRequest, `report` wraps it in a Report whose
 * `read` runs on the session's database worker, and Printing takes it from there. `m_chosen`
 * carries the choices of one form into the next. Rights are checked when kinds are listed and
 * again when a report for a user is read.
 */
#include "reports/reports.h"
#include "base/searchtext.h"
#include "ledger/documentpage.h"
#include "printing/paperformats.h"
#include "records/cash.h"
#include "records/recordjson.h"
#include "reports/readreport.h"
#include "reports/reportkinds.h"

Reports::Reports(Session &session) : QObject(&session), m_session(session)
{
    // What one user chose must not fill the forms of the next.
    connect(&session, &Session::userChanged, this, [this] { m_chosen.clear(); });
}

bool Reports::isAllowed(ReportKind kind) const
{
    return m_session.hasPermission(PermissionKey::canShowReports) && m_session.hasPermission(rulesOf(kind).right);
}

/// Those of some kinds that the user may see and whose names hold a text.
QVariantList Reports::offered(std::span<const ReportKind> kinds, const QString &text) const
{
    const SearchText wanted(text);
    QVariantList offered;
    // The text is sought in the translated name, the one that people read, and not in the stored
    // text of the kind.
    for (const ReportKind kind : kinds)
        if (const QString name = qtTrId(enumText(kind).toUtf8().constData()); isAllowed(kind) && wanted.isIn(name))
            offered.append(QVariantMap{{QStringLiteral("kind"), enumText(kind)}, {QStringLiteral("name"), name}});
    return offered;
}

QVariantList Reports::groups(const QString &text) const
{
    using enum ReportGroup;
    static constexpr std::tuple<ReportGroup, const char *, const char *> looks[] = {
        {Profits, QT_TRID_NOOP("sales profits"), "trend-up"},
        {Quantities, QT_TRID_NOOP("quantities"), "package"},
        {Financial, QT_TRID_NOOP("financial reports"), "wallet"},
        {Documents, QT_TRID_NOOP("documents reports"), "files"},
        {Expenses, QT_TRID_NOOP("expenses reports"), "money"}};
    QVariantList groups;
    // The order of `looks` is the order of the groups, and a group with no kind left after the
    // rights and the text is dropped.
    for (const auto &[group, title, icon] : looks) {
        std::vector<ReportKind> kinds;
        for (const ReportRules &rules : reportRules)
            if (rules.group == group)
                kinds.push_back(rules.kind);
        if (const QVariantList found = offered(kinds, text); !found.isEmpty())
            groups.append(QVariantMap{
                {QStringLiteral("title"), qtTrId(title)}, {QStringLiteral("icon"), QLatin1String(icon)}, {QStringLiteral("kinds"), found}});
    }
    return groups;
}

QVariantList Reports::shiftKinds() const
{
    using enum ReportKind;
    static constexpr std::array kinds{ItemsProfit,
                                      InvoicesProfit,
                                      NetProfit,
                                      TradedQuantitiesReport,
                                      DetailedTradedQuantitiesReport,
                                      CommercialTransactions,
                                      FinancialReport,
                                      FinancialReportSummary,
                                      ExpensesReport};
    return offered(kinds);
}

QVariantMap Reports::form(const QString &kind) const
{
    static constexpr auto choices = std::to_array<std::pair<const char *, ReportChoice>>({{"clients", ByClients},
                                                                                          {"tags", ByTags},
                                                                                          {"groups", ByGroups},
                                                                                          {"items", ByItems},
                                                                                          {"ids", ByBills},
                                                                                          {"types", ByTypes},
                                                                                          {"expensesCategories", ByExpenseCategories}});
    const ReportRules &rules = rulesOf(enumFromStoredText<ReportKind>(kind));
    QVariantMap offered, values = m_chosen;
    // Works on a copy, so `m_chosen` itself stays whole. Types kept from a traded quantities
    // report, for example, are removed for ItemsProfit, which has no ByTypes. Values that are not
    // in this table, such as a period, pass unchanged.
    for (const auto &[name, choice] : choices) {
        const bool isOffered = (rules.choices & choice) != 0;
        offered.insert(QLatin1String(name), isOffered);
        if (!isOffered)
            values.remove(QLatin1String(name)); // nobody could take it back
    }
    return {{QStringLiteral("name"), qtTrId(kind.toUtf8().constData())},
            {QStringLiteral("option"), rules.optionTitle ? qtTrId(rules.optionTitle) : QString()},
            {QStringLiteral("offered"), offered},
            {QStringLiteral("values"), values}};
}

ReportRequest Reports::requestOf(const QString &kindName, const QVariantMap &values)
{
    const auto kind = enumFromStoredText<ReportKind>(kindName);
    ReportRequest request{.kind = kind,
                          .filter = fromJson<DocumentFilter>(Json::fromVariant(values)),
                          .expenseCategories = values.value(QStringLiteral("expensesCategories")).toStringList()};
    // Only the end of the shift is taken over, as that is what identifies it in the filter.
    if (const QVariantMap shift = values.value(QStringLiteral("shift")).toMap(); !shift.isEmpty())
        request.filter.shiftEnd = fromJson<Shift>(Json::fromVariant(shift)).endDate;
    if (request.filter.shiftEnd.isValid())
        request.filter.from = request.filter.to = {}; // a shift is a period by its own rule
    // The one "option" of the form lands in a different field for each sort of report:
    // showsZeroStock for the inventory, showsLines for documents. Kinds without an option have a
    // null pointer here, which must not be followed.
    if (const auto option = rulesOf(kind).option)
        request.*option = values.value(QStringLiteral("option")).toBool();
    return request;
}

void Reports::show(const QString &kind, const QVariantMap &values) { Printing::of(m_session).preview(report(requestOf(kind, values))); }

void Reports::showChosen(const QString &kind, const QVariantMap &values)
{
    const ReportRequest request = requestOf(kind, values);
    m_chosen = values;
    // The option means something else in another kind, so it is not carried over.
    m_chosen.remove(QStringLiteral("option"));
    Report shown = report(request);
    if (!(rulesOf(request.kind).choices & KeepsChoices))
        shown.read = [this, read = shown.read](bool forPreview, const QObject *page) {
            // With `this` as the context, the continuation runs on the thread of this object,
            // where `m_chosen` is used. A read that fails or is cancelled skips it, so the choices
            // are still there for the next form.
            return read(forPreview, page).then(this, [this](const Report::Make &make) {
                m_chosen.clear(); // what was too much, or given up, is asked for again in other words
                return make;
            });
        };
    Printing::of(m_session).preview(shown);
}

/// How many rows stand on the pages of a report, at most. Those of a few pages at any rate have none here.
static qint64 countRows(DatabaseService &db, const ReportRequest &request)
{
    DocumentFilter filter = request.filter;
    filter.onlySubmitted = true;
    const auto number = [](Statement row) { return row.next() ? row.integer(0) : 0; };
    const auto documents = [&] { return number(documentWhere(filter).select(db, "SELECT count(*) FROM Documents")); };
    // The last argument closes the bracket of the inner select, behind the conditions that are put
    // between.
    const auto lines = [&] {
        return number(documentWhere(filter).select(
            db, "SELECT count(*) FROM DocumentItems WHERE documentId IN (SELECT Documents.id FROM Documents", ")"));
    };
    const auto items = [&] {
        return request.filter.items.isEmpty() ? number(db.selectWithArguments("SELECT count(*) FROM Items WHERE deletedAt IS NULL"))
                                              : request.filter.items.size();
    };
    const ReportRules &rules = rulesOf(request.kind);
    // The lambdas hold `filter` by reference, so this must come before the first of them is
    // called. Without chosen types, profit reports are counted by sales and returns alone.
    if (rules.group == ReportGroup::Profits && filter.types.isEmpty())
        filter.types = documentTypesWhere(&DocumentRules::isSaleOrReturn);
    switch (rules.rows) {
    case ReportRows::Few: return 0;
    case ReportRows::Documents: return request.showsLines ? documents() + lines() : documents();
    case ReportRows::Lines: return documents() + lines();
    // A sold item needs at least one line and has one row, so neither count can be exceeded: 500
    // lines of 80 items make at most 80 rows.
    case ReportRows::SoldItems: return std::min(lines(), items());
    case ReportRows::AllItems: return items();
    }
    Q_UNREACHABLE();
}

Report Reports::report(const ReportRequest &request, bool isForUser)
{
    // Holds for previews only: 2000 rows are shown and 2001 are refused.
    constexpr int mostRowsShown = 2000;
    const bool isAboutExpenses = rulesOf(request.kind).group == ReportGroup::Expenses;
    const auto read = [this, request, isForUser](bool forPreview, const QObject *page) -> QFuture<Report::Make> {
        // Checked when the reading starts, not when the report is made, so the rights of that
        // moment decide. The refusal is a failed future, and callers meet it in the same way as a
        // failure of the worker.
        if (isForUser && !isAllowed(request.kind))
            return QtFuture::makeExceptionalFuture<Report::Make>(std::make_exception_ptr(Failure(QStringLiteral("no permission"))));
        // The settings are copied here, before the work goes to the worker. The inner lambda holds
        // values only and does not touch `this`.
        return m_session.worker().reportOnDatabaseWorker(
            [request, forPreview, settings = m_session.settings()](DatabaseService &db) -> Report::Make {
                // Counting comes first, so that a report too long to preview is refused before all
                // of it is read.
                if (forPreview && countRows(db, request) > mostRowsShown)
                    throw paper::PageLimitExceeded(paper::previewPageLimit);
                return readReport(db, request, settings);
            },
            page);
    };
    return {.title = reportTitle(request),
            .read = read,
            .steps = {qtTrId("Loading ..."), isAboutExpenses ? qtTrId("Get expenses") : qtTrId("get documents")}};
}

QFuture<QByteArray> Reports::mailed(ReportKind kind)
{
    // Nothing is chosen but the kind, and `false` leaves out the check of the user's rights, since
    // the report is not made for the one who is signed in.
    Report whole = report({.kind = kind}, false);
    whole.read = [read = whole.read](bool forPreview, const QObject *page) {
        return read(forPreview, page).then([](const Report::Make &make) -> Report::Make {
            // The frame is taken by value, so the flags are raised on a copy. The plain station
            // has no say in them: whatever it sets, every figure is shown.
            return [make](PaperFrame frame) {
                frame.showsCosts = frame.showsPrices = frame.showsBalances = frame.showsFunds = frame.showsExpenses = frame.showsStock =
                    true;
                return make(frame);
            };
        });
    };
    // A QPromise cannot be copied, and both handlers need it after this function has returned, so
    // they share it.
    const auto promise = std::make_shared<QPromise<QByteArray>>();
    promise->start();
    Printing::of(m_session)
        .pdfOf(whole, plainStation(PageSize::A4Portrait))
        .then(
            [promise](const QByteArray &pdf) {
                promise->addResult(pdf);
                promise->finish();
            },
            [promise](const std::exception &error) {
                // The error is passed on as a Failure that carries its message as fixed text. Both
                // handlers must finish the promise, or whoever waits for the future would wait for
                // ever.
                promise->setException(std::make_exception_ptr(Failure({Failure::fixed(messageOf(error))})));
                promise->finish();
            });
    return promise->future();
}
