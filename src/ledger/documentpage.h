#pragma once
#include "data/where.h"
#include "records/documentfilter.h"

/// What a list shows of a document.
struct DocumentSummary
{
    QString id;
    DocumentType type = DocumentType::Sale;
    std::optional<int> number;
    QString title;
    QDateTime date, submittedAt, deletedAt;
    QString authorName, clientName, toFundAccount;
    double subtotal = 0; ///< before the discount of a bill
    double total = 0;
};

/// The conditions of a filter on the table Documents.
Where documentWhere(const DocumentFilter &filter);

/// Some documents of a list, newest first. Refuses a period that ends before it starts.
QList<DocumentSummary> readDocumentPage(DatabaseService &db, const DocumentFilter &filter, int limit, int offset = 0);

/// All that a report is about, the latest confirmed first, for readDocuments().
QStringList readDocumentIds(DatabaseService &db, const DocumentFilter &filter);
