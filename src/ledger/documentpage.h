#pragma once
#include "data/where.h"
#include "records/documentfilter.h"

/// What a list shows of a document.
struct DocumentSummary : BaseRecord
{
    DocumentType type = DocumentType::Sale;
    std::optional<int> number;
    QString title;
    QDateTime date, submittedAt;
    QString authorName, clientName, toFundAccount;
    double subtotal = 0;  ///< before the discount of a bill
    double total = 0;     ///< of a stock document, what its goods have cost
    double paid = 0;      ///< of a bill
    bool isStray = false; ///< money that nobody has paid in or got, because the bills for it are deleted
    bool operator==(const DocumentSummary &) const = default;

    static constexpr const char *table = "Documents";
    static constexpr const char *notFoundText = "document not found";
    static constexpr bool softDeleted = true;
    static constexpr auto fields = storedFields(
        field("type", &DocumentSummary::type), field("number", &DocumentSummary::number), field("title", &DocumentSummary::title),
        field("date", &DocumentSummary::date), field("submittedAt", &DocumentSummary::submittedAt),
        field("authorName", &DocumentSummary::authorName, MapOnly), field("clientName", &DocumentSummary::clientName, MapOnly),
        field("toFundAccount", &DocumentSummary::toFundAccount, MapOnly), field("subtotal", &DocumentSummary::subtotal, MapOnly),
        field("total", &DocumentSummary::total, MapOnly), field("paid", &DocumentSummary::paid, MapOnly),
        field("isStray", &DocumentSummary::isStray, MapOnly));
};

/// The conditions of a filter on the table Documents.
Where documentWhere(const DocumentFilter &filter);

/// Some documents of a list, newest first. Refuses a period that ends before it starts.
QList<DocumentSummary> readDocumentPage(DatabaseService &db, const DocumentFilter &filter, int limit, int offset = 0);

/// All that a report is about, the latest confirmed first, for readDocuments().
QStringList readDocumentIds(DatabaseService &db, const DocumentFilter &filter);
