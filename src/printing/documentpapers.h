#pragma once
#include "ledger/balances.h"
#include "printing/paperframe.h"
#include "records/document.h"

class DatabaseService;

/// What was thought to be there of each counted item, by its inventory and its id. Documents that count nothing have none.
using StockBefore = QHash<std::pair<QString, QString>, double>;

/// What a document's paper says beside what the document itself holds.
struct DocumentFacts
{
    std::optional<BalanceChange> balance; ///< its client's
    StockBefore stock;
};
// These run on a thread of the database, inside a task.
StockBefore readStockBefore(DatabaseService &db, const Document &count);
DocumentFacts readDocumentFacts(DatabaseService &db, const Document &document);

/// A bill, a stock document or a voucher as its station prints it: as sheets or on a roll. Throws for a type that has no paper.
paper::Printout documentPrintout(const Document &document, const DocumentFacts &facts, const PaperFrame &frame);

/// The same among others: without what stands on every paper.
paper::Block documentBlock(const Document &document, const DocumentFacts &facts, const PaperFrame &frame);

/// What a kitchen or a bar has to prepare: the lines of a sale that concern the station, with their notes and without prices.
/// Negative quantities cancel.
paper::Printout kitchenTicket(const Document &sale, const PaperFrame &frame);

/// Shows what a station's settings do.
paper::Printout testPage(const PaperFrame &frame);
